# Makes topics_list.cpp and routes_list.cpp, which make every topic of the practice world and all routes of its web
# service: one object for each file in practice/topics/ and practice/routes/.

function(practice_list target folder header class maker)
  file(GLOB sources CONFIGURE_DEPENDS practice/${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "_(test|bench|fuzz)\\.cpp$")
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    string(APPEND declared "Ref<${class}> make${class}_${name}();\n")
    string(APPEND made "      make${class}_${name}(),\n")
  endforeach()
  file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/${folder}_list.cpp @ONLY CONTENT [[
#include "practice/@header@"

namespace qn::practice {

@declared@
std::vector<Ref<@class@>> @maker@() {
  return {
@made@  };
}

}  // namespace qn::practice
]])
  target_sources(${target} PRIVATE ${PROJECT_BINARY_DIR}/${folder}_list.cpp)
endfunction()

function(topics_list target)
  practice_list(${target} topics topic.h Topic makeAllTopics)
  practice_list(${target} routes routes.h Routes makeAllRoutes)
endfunction()
