# What ctest runs (see tests/README.md): a program for each room, and the Lua files that play the whole client.

set(TEST_ENVIRONMENT "LSAN_OPTIONS=suppressions=${PROJECT_SOURCE_DIR}/cmake/leaks.txt")

# Tests are compiled far more often than their speed matters.
function(compile_as_test target)
  target_compile_options(${target} PRIVATE -O0)
  target_link_libraries(${target} PUBLIC GTest::gmock GTest::gtest)
endfunction()

# The main function of all test programs, and their shared headers.
function(test_support)
  file(GLOB sources CONFIGURE_DEPENDS tests/support/*.cpp)
  add_library(test-support OBJECT ${sources})
  target_link_libraries(test-support PUBLIC engine-base)
  target_precompile_headers(test-support PRIVATE <tests/support/precompiled.h>)
  compile_as_test(test-support)
endfunction()

function(test_entry name program)
  add_test(NAME ${name} COMMAND ${program} ${ARGN} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
  set_tests_properties(${name} PROPERTIES TIMEOUT 600 ENVIRONMENT ${TEST_ENVIRONMENT})
endfunction()

# The test program of a room. For ctest it is one entry, but for the modules: there each folder is one.
function(room_tests folder library)
  set(program ${library}-test)
  add_executable(${program} ${ARGN})
  target_link_libraries(${program} PUBLIC ${library} test-support)
  compile_as_test(${program})
  if(NOT folder STREQUAL modules)
    target_precompile_headers(${program} REUSE_FROM test-support)
    test_entry(${folder} ${program})
    return()
  endif()

  target_precompile_headers(${program} PRIVATE <tests/support/precompiled.h> <modules/precompiled.h>)
  foreach(source ${ARGN})
    file(RELATIVE_PATH source ${PROJECT_SOURCE_DIR} ${source})
    string(REGEX MATCH "^[^/]+/[^/]+" module ${source})
    if(NOT TEST ${module})
      test_entry(${module} ${program} --folder=${module})
    endif()
  endforeach()
endfunction()

# A played test of random acts, once for each of its first seeds. tools/seeds plays more. Further
# arguments are set in its environment.
function(seeded_test name file count)
  foreach(seed RANGE 1 ${count})
    test_entry(${name}/${seed} harvoqn-drive ${file} ${seed} --time=2000000000)
    set_tests_properties(${name}/${seed} PROPERTIES LABELS played)
    set_property(TEST ${name}/${seed} APPEND PROPERTY ENVIRONMENT ${ARGN})
  endforeach()
endfunction()

# Each Lua file in tests/, and each *_test.lua beside a module, is an entry that bears the file's path. Its pictures
# are in the build's folder "shots".
function(played_tests)
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/shots)
  file(GLOB whole CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} tests/*.lua)
  file(GLOB_RECURSE single CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} modules/*_test.lua mods/*_test.lua)
  foreach(file ${whole} ${single})
    add_test(NAME ${file} COMMAND harvoqn-drive ${PROJECT_SOURCE_DIR}/${file}
      WORKING_DIRECTORY ${CMAKE_BINARY_DIR}/shots)
    # The search for memory errors keeps little of what was freed, or the client would seem to grow.
    set_tests_properties(${file} PROPERTIES TIMEOUT 600 LABELS played
      ENVIRONMENT "${TEST_ENVIRONMENT};ASAN_OPTIONS=quarantine_size_mb=8")
  endforeach()

  # Both versions, each begun in a game and before one. The calls make widgets hold each other, which is a leak.
  seeded_test(wrong-calls tests/drive/wrong_calls.lua 4 ASAN_OPTIONS=detect_leaks=0)
  # Three versions, and a quarter of their windows in each run.
  seeded_test(wrong-messages tests/drive/wrong_messages.lua 12)
  # Both versions.
  seeded_test(hasty-player tests/drive/hasty_player.lua 4)
endfunction()

# The figures of the whole client, among the benchmarks.
function(played_benchmarks)
  add_custom_target(client-figures
    COMMAND harvoqn-drive tests/benchmarks/game_start.lua
    COMMAND harvoqn-drive tests/benchmarks/at_rest.lua --live
    COMMAND harvoqn-drive tests/benchmarks/crowd.lua
    COMMAND harvoqn-drive tests/benchmarks/long_hunt.lua
    COMMAND harvoqn --measure-start
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} USES_TERMINAL)
  add_dependencies(client-figures benchmark-programs game-data)
  add_dependencies(benchmarks client-figures)
endfunction()
