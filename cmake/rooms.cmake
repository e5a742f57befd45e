# A room is a folder of code: one library, and beside its code its own tests (*_test.cpp) and benchmarks
# (*_bench.cpp). What it needs is named once; a lower room never needs a higher one.
#
#   room(engine/script NEEDS engine/base engine/system LIBRARIES luajit)
#
# FOLDERS: further folders whose code belongs to the same library. A main.cpp belongs to a program and not to the room.

# With -DFUZZ=ON -DCMAKE_CXX_COMPILER=clang++-16, each *_fuzz.cpp is a program of its own that looks for texts and
# messages which break what reads them: `engine-system-markup_fuzz -max_total_time=60`. Older ones lack parts of C++20;
# nothing else needs this compiler, so it is not in tools/packages.txt.
option(FUZZ "Build the fuzzers too; needs clang-16 and libclang-rt-16-dev" OFF)
if(FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link,address,undefined -fno-sanitize-recover=undefined)
  add_link_options(-fsanitize=address,undefined)
endif()

find_package(fmt REQUIRED)
find_package(Boost 1.81 REQUIRED)
find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(PkgConfig REQUIRED)

add_custom_target(benchmark-programs)
add_custom_target(benchmarks)  # runs them, one after the other

# packages(SOUND sdl2 ...) finds libraries for PkgConfig::SOUND. Their own definitions are left out: the shared headers
# are compiled once and must fit every room.
function(packages name)
  pkg_check_modules(${name} REQUIRED IMPORTED_TARGET GLOBAL ${ARGN})
  set_target_properties(PkgConfig::${name} PROPERTIES INTERFACE_COMPILE_OPTIONS "" INTERFACE_COMPILE_DEFINITIONS "")
endfunction()

function(room folder)
  cmake_parse_arguments(ARG "" "" "NEEDS;LIBRARIES;FOLDERS" ${ARGN})
  string(REPLACE "/" "-" name ${folder})
  list(TRANSFORM ARG_NEEDS REPLACE "/" "-")

  set(patterns ${folder} ${ARG_FOLDERS})
  list(TRANSFORM patterns APPEND /*.cpp)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${patterns})
  # A room within this one, named before, keeps its own.
  get_property(inner GLOBAL PROPERTY ROOMS)
  list(FILTER inner INCLUDE REGEX "^${folder}/")
  foreach(room ${inner})
    list(FILTER sources EXCLUDE REGEX "/${room}/")
  endforeach()
  set_property(GLOBAL APPEND PROPERTY ROOMS ${folder})
  set(tests ${sources})
  set(benches ${sources})
  set(fuzzers ${sources})
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER benches INCLUDE REGEX "_bench\\.cpp$")
  list(FILTER fuzzers INCLUDE REGEX "_fuzz\\.cpp$")
  list(FILTER sources EXCLUDE REGEX "(_(test|bench|fuzz)|/main)\\.cpp$")

  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
  target_link_libraries(${name} PUBLIC ${ARG_NEEDS} ${ARG_LIBRARIES} Threads::Threads)
  # Written as <path>, a header gets no full path: with an apostrophe in that, Ninja would build everything each time.
  if(EXISTS ${PROJECT_SOURCE_DIR}/${folder}/precompiled.h)
    target_precompile_headers(${name} PRIVATE <${folder}/precompiled.h>)
  else()
    shared_headers(${name})
  endif()

  if(tests)
    room_tests(${folder} ${name} ${tests})
  endif()
  if(benches)
    add_executable(${name}-bench EXCLUDE_FROM_ALL ${benches} tests/benchmarks/main.cpp)
    target_link_libraries(${name}-bench ${name} benchmark::benchmark)
    if(folder STREQUAL modules)
      target_precompile_headers(${name}-bench REUSE_FROM modules)
    else()
      shared_headers(${name}-bench)
    endif()
    add_dependencies(benchmark-programs ${name}-bench)
    add_custom_target(${name}-figures COMMAND ${name}-bench WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} USES_TERMINAL)
    add_dependencies(${name}-figures benchmark-programs game-data)
    add_dependencies(benchmarks ${name}-figures)
  endif()
  if(FUZZ)
    foreach(fuzzer ${fuzzers})
      get_filename_component(what ${fuzzer} NAME_WE)
      add_executable(${name}-${what} ${fuzzer})
      target_link_libraries(${name}-${what} ${name} -fsanitize=fuzzer)
      shared_headers(${name}-${what})
    endforeach()
  endif()
endfunction()

# The headers that nearly every file reads are compiled once. A room with a precompiled.h has more of them.
function(shared_headers target)
  target_precompile_headers(${target} REUSE_FROM engine-base)
endfunction()
