option(ZENDRIK_BENCHMARKS "Build the benchmarks" OFF)
option(ZENDRIK_JOIN "Compile the sources of a folder as one translation unit" ON)
set(ZENDRIK_SANITIZE "" CACHE STRING "Sanitizers to build with: empty, address or thread")

# Client and server must get exactly the same results from the same calculations. So the compiler may not combine operations on
# floating-point numbers, and integers that grow too large wrap around.
add_compile_options(-fwrapv -ffp-contract=off)
add_compile_options(-Wall -Wextra -Wpedantic -Wshadow -Woverloaded-virtual -Wimplicit-fallthrough)
# These are errors only up to clang 19, with which the game is developed. A newer compiler may warn of more, and still has to
# build the game.
add_compile_options($<$<VERSION_LESS:$<CXX_COMPILER_VERSION>,20>:-Werror>)
# std::stable_sort itself calls a function that is marked as deprecated.
add_compile_options(-Wno-deprecated-declarations)
# Stack traces name the file and line of each function. libdw finds all of them only in DWARF 4 with an index of addresses.
add_compile_options(-gdwarf-4 -gdwarf-aranges $<IF:$<CONFIG:Debug>,-g,-gline-tables-only>)
add_link_options(-fuse-ld=lld)
# Thin archives only refer to their object files instead of copying them.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcS --thin <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

if(ZENDRIK_SANITIZE STREQUAL "address")
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  # The standard library's own checks also find what no sanitizer sees, such as the use of an empty std::optional.
  add_compile_definitions(_GLIBCXX_ASSERTIONS)
  add_link_options(-fsanitize=address,undefined)
elseif(ZENDRIK_SANITIZE STREQUAL "thread")
  add_compile_options(-fsanitize=thread -fno-omit-frame-pointer)
  add_link_options(-fsanitize=thread)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # ccache fails if it can't write its files, for instance because the home folder is read-only. So it is tried first.
  file(WRITE ${PROJECT_BINARY_DIR}/Empty.cpp "")
  execute_process(COMMAND ${CCACHE} ${CMAKE_CXX_COMPILER} -c Empty.cpp WORKING_DIRECTORY ${PROJECT_BINARY_DIR}
    RESULT_VARIABLE CCACHE_FAILURE OUTPUT_QUIET ERROR_QUIET)
endif()
if(CCACHE AND CCACHE_FAILURE EQUAL 0)
  # ccache also stores precompiled headers. For this, they must not contain the time at which they were compiled.
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
  # CCACHE_DEPEND compares the bytes of all headers. By default, ccache compares the output of the preprocessor, in which
  # comments don't count; but a precompiled header only works with exactly the headers from which it was made. The namespace
  # keeps results apart that were stored in the default way.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_NAMESPACE=depend CCACHE_SLOPPINESS=pch_defines,time_macros
    ${CCACHE})
endif()
