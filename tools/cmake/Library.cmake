# Every test program that the preset runs.
add_custom_target(tests)

# zendrik_library(NAME [USES libraries...])
# A library is its folder: every .cpp below it but main.cpp, with the tests in Tests/ as one test program NAME.Tests.
function(zendrik_library name)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/Tests/|/main\\.cpp$")
  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/Tests/*.cpp)

  if(sources)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARG_USES})
    # Linked whole: a class that only content names registers itself in a file that no code refers to.
    target_link_options(${name} INTERFACE "LINKER:--whole-archive,$<TARGET_FILE:${name}>,--no-whole-archive")
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} INTERFACE ${ARG_USES})
  endif()

  if(tests)
    find_package(GTest REQUIRED)
    include(GoogleTest)
    add_executable(${name}.Tests ${tests})
    target_link_libraries(${name}.Tests PRIVATE ${name} GTest::gmock GTest::gtest_main)
    # ThreadSanitizer has nothing to find in a library without threads.
    if(NOT ZENDRIK_SANITIZE STREQUAL "thread" OR "Threads::Threads" IN_LIST ARG_USES)
      add_dependencies(tests ${name}.Tests)
      gtest_discover_tests(${name}.Tests
        WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} DISCOVERY_MODE PRE_TEST PROPERTIES TIMEOUT 300)
    endif()
  endif()
endfunction()
