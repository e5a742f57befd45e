# Makes topics_list.cpp, which makes every topic of the practice world: one for each file in practice/topics/.

function(topics_list target)
  file(GLOB sources CONFIGURE_DEPENDS practice/topics/*.cpp)
  list(FILTER sources EXCLUDE REGEX "_(test|bench|fuzz)\\.cpp$")
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    string(APPEND declared "Ref<Topic> makeTopic_${name}();\n")
    string(APPEND made "      makeTopic_${name}(),\n")
  endforeach()
  file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/topics_list.cpp @ONLY CONTENT [[
#include "practice/topic.h"

namespace qn::practice {

@declared@
std::vector<Ref<Topic>> makeAllTopics() {
  return {
@made@  };
}

}  // namespace qn::practice
]])
  target_sources(${target} PRIVATE ${PROJECT_BINARY_DIR}/topics_list.cpp)
endfunction()
