# Makes modules_list.cpp, which adds every module to the loader: each folder under modules/ and mods/ with a source that
# says MODULE(folder, ...). It is written anew only when the list changes.

if(NOT CMAKE_SCRIPT_MODE_FILE)
  function(modules_list target)
    get_target_property(sources ${target} SOURCES)
    set(list ${PROJECT_BINARY_DIR}/modules_list.cpp)
    add_custom_command(OUTPUT ${list} DEPENDS ${sources} ${CMAKE_CURRENT_FUNCTION_LIST_FILE}
      COMMAND ${CMAKE_COMMAND} -DROOT=${PROJECT_SOURCE_DIR} -DLIST=${list} -P ${CMAKE_CURRENT_FUNCTION_LIST_FILE}
      VERBATIM COMMENT "Listing the modules")
    target_sources(${target} PRIVATE ${list})
  endfunction()
  return()
endif()

file(GLOB_RECURSE sources RELATIVE ${ROOT} ${ROOT}/modules/*.cpp ${ROOT}/mods/*.cpp)
foreach(source ${sources})
  file(STRINGS ${ROOT}/${source} found REGEX "^MODULE\\([a-zA-Z0-9_]+,")
  if(found)
    string(REGEX REPLACE "^MODULE\\(([a-zA-Z0-9_]+),.*" "\\1" name "${found}")
    string(REGEX MATCH "^[a-z]+/[^/]+" folder ${source})
    string(APPEND declared "extern \"C\" const ModuleDescriptor module_${name};\n")
    string(APPEND added "  loader.add(module_${name}, \"/${folder}\");\n")
  endif()
endforeach()

file(CONFIGURE OUTPUT ${LIST} @ONLY CONTENT [[
#include "modules/all_modules.h"

namespace qn {

@declared@
void addAllModules(ModuleLoader& loader) {
@added@}

}  // namespace qn
]])
