# Builds all test programs.
add_custom_target(tests)

find_package(GTest REQUIRED)
include(GoogleTest)

# The precompiled headers are in tools/cmake/Headers/. Each is compiled twice: for a library's sources, and together with
# Tests.h for its tests.
foreach(header Standard Rules Engine)
  file(CONFIGURE OUTPUT Headers/Empty.cpp CONTENT "")
  foreach(target Header.${header} TestHeader.${header})
    add_library(${target} OBJECT EXCLUDE_FROM_ALL ${PROJECT_BINARY_DIR}/Headers/Empty.cpp)
    target_include_directories(${target} PRIVATE ${PROJECT_SOURCE_DIR})
    target_link_libraries(${target} PRIVATE fmt::fmt)
    target_precompile_headers(${target} PRIVATE ${CMAKE_CURRENT_LIST_DIR}/Headers/${header}.h)
  endforeach()
  target_link_libraries(TestHeader.${header} PRIVATE GTest::gmock)
  target_precompile_headers(TestHeader.${header} PRIVATE ${CMAKE_CURRENT_LIST_DIR}/Headers/Tests.h)
endforeach()

# Joins the sources of each folder into one file, which is compiled much faster. `list` is the name of the list of sources,
# and then contains the joined files. File-local names must therefore be unique in their folder. Only `classes` and
# `services`, the constants by which a file registers its classes and services, may exist in each file.
function(zendrik_join_folders list)
  set(units)
  foreach(source IN LISTS ${list})
    cmake_path(GET source PARENT_PATH folder)
    cmake_path(GET source STEM stem)
    cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${PROJECT_SOURCE_DIR})
    string(REPLACE "/" "." unit ${folder})
    list(APPEND units ${unit})
    string(APPEND text_${unit} "#define classes classesOf${stem}\n#define services servicesOf${stem}\n"
      "#include \"${folder}/${stem}.cpp\"\n#undef classes\n#undef services\n")
  endforeach()
  list(REMOVE_DUPLICATES units)
  foreach(unit IN LISTS units)
    file(CONFIGURE OUTPUT Joined/${unit}.cpp CONTENT "${text_${unit}}")
  endforeach()
  list(TRANSFORM units REPLACE ".+" "${CMAKE_CURRENT_BINARY_DIR}/Joined/\\0.cpp")
  set(${list} ${units} PARENT_SCOPE)
endfunction()

# zendrik_tests(NAME HEADER Standard|Rules|Engine USES libraries... SOURCES files...): adds a program of tests.
function(zendrik_tests name)
  cmake_parse_arguments(ARG "" "HEADER" "USES;SOURCES" ${ARGN})
  # These lists tell tools/programs-of which program contains a test.
  set(sources)
  foreach(source IN LISTS ARG_SOURCES)
    cmake_path(ABSOLUTE_PATH source)
    string(APPEND sources "${source}\n")
  endforeach()
  file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/Tests/${name} CONTENT "${sources}")
  add_executable(${name} ${ARG_SOURCES})
  target_precompile_headers(${name} REUSE_FROM TestHeader.${ARG_HEADER})
  target_link_libraries(${name} PRIVATE ${ARG_USES} GTest::gmock GTest::gtest_main)
  add_dependencies(tests ${name})
  gtest_discover_tests(${name}
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
    DISCOVERY_EXTRA_ARGS --gtest_output=  # otherwise, CMake 4.3 has every program list its tests in the same file there
    NO_PRETTY_VALUES  # they may be bytes and addresses
    PROPERTIES TIMEOUT 900 LABELS ${name})
endfunction()

# zendrik_library(NAME [FOLDER folder] [HEADER Standard|Rules|Engine] [USES libraries...] [LAYERS folders...]
#   [THREADED tests...])
# Adds a library that consists of all .cpp files in a folder, except for main.cpp. Those in folders named Tests become a
# program NAME.Tests.
#   USES      the libraries that this one may include. It may also include what these use.
#   LAYERS    the library's own folders, from the lowest to the highest: a folder only includes those of lower layers. "*"
#             stands for all folders that aren't listed. These may include each other, but not in a circle.
#   THREADED  the files of Tests/ that use several threads. ThreadSanitizer only runs these.
function(zendrik_library name)
  cmake_parse_arguments(ARG "" "FOLDER;HEADER" "USES;LAYERS;THREADED" ${ARGN})
  get_filename_component(folder "${CMAKE_CURRENT_SOURCE_DIR}/${ARG_FOLDER}" ABSOLUTE)
  if(NOT ARG_HEADER)
    set(ARG_HEADER Standard)
  endif()
  # The filters look only at paths within the library, because the project itself may be in a folder named Tests.
  file(GLOB_RECURSE sources RELATIVE ${folder} CONFIGURE_DEPENDS ${folder}/*.cpp)
  set(tests ${sources})
  list(FILTER tests INCLUDE REGEX "(^|/)Tests/")
  list(FILTER sources EXCLUDE REGEX "(^|/)(Tests/|main\\.cpp$)")
  list(TRANSFORM tests PREPEND ${folder}/)
  list(TRANSFORM sources PREPEND ${folder}/)

  cmake_path(RELATIVE_PATH folder BASE_DIRECTORY ${PROJECT_SOURCE_DIR} OUTPUT_VARIABLE allowed)
  foreach(used IN LISTS ARG_USES)
    get_property(below GLOBAL PROPERTY MAY_INCLUDE_${used})
    list(APPEND allowed ${below})
  endforeach()
  list(REMOVE_DUPLICATES allowed)
  set_property(GLOBAL PROPERTY MAY_INCLUDE_${name} ${allowed})

  if(sources)
    if(ZENDRIK_JOIN)
      zendrik_join_folders(sources)
    endif()
    add_library(${name} STATIC ${sources})
    add_custom_command(TARGET ${name} PRE_LINK
      COMMAND tools/check-includes ${allowed} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    if(ARG_LAYERS)
      list(GET allowed 0 own)
      add_custom_command(TARGET ${name} PRE_LINK
        COMMAND tools/check-layers ${own} ${ARG_LAYERS} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} VERBATIM)
    endif()
    target_precompile_headers(${name} REUSE_FROM Header.${ARG_HEADER})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARG_USES})
    # Some classes are only named in content. No code refers to the files that register them, and the linker would leave such
    # files out. So it has to take the whole library.
    target_link_options(${name} INTERFACE
      "SHELL:-Wl,--whole-archive \"$<TARGET_FILE:${name}>\" -Wl,--no-whole-archive")
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} INTERFACE ${ARG_USES})
  endif()

  if(ZENDRIK_SANITIZE STREQUAL "thread")
    list(TRANSFORM ARG_THREADED REPLACE ".+" "${folder}/Tests/\\0.cpp" OUTPUT_VARIABLE tests)
  endif()
  if(tests)
    zendrik_tests(${name}.Tests HEADER ${ARG_HEADER} USES ${name} SOURCES ${tests})
  endif()
endfunction()

# What the tests of a library need besides the library; they may reach upwards.
function(zendrik_tests_use name)
  if(TARGET ${name}.Tests)
    target_link_libraries(${name}.Tests PRIVATE ${ARGN})
  endif()
endfunction()

# The programs that they start.
function(zendrik_tests_run name)
  if(TARGET ${name}.Tests)
    add_dependencies(${name}.Tests ${ARGN})
  endif()
endfunction()
