option(ZENDRIK_BENCHMARKS "Build the benchmarks" OFF)
option(ZENDRIK_JOIN "Compile the sources of a folder as one translation unit" ON)
set(ZENDRIK_SANITIZE "" CACHE STRING "Sanitizers to build with: empty, address or thread")

# Client and server have to agree to the last bit on every sum: no fused operations, and integers that wrap.
add_compile_options(-fwrapv -ffp-contract=off)
add_compile_options(-Wall -Wextra -Wpedantic -Wshadow -Woverloaded-virtual -Wimplicit-fallthrough -Werror)
# The library's own stable_sort calls something that it has marked as deprecated.
add_compile_options(-Wno-deprecated-declarations)
# Stack traces name the file and line of each function. libdw finds all of them only in DWARF 4 with an index of addresses.
add_compile_options(-gdwarf-4 -gdwarf-aranges $<IF:$<CONFIG:Debug>,-g,-gline-tables-only>)
add_link_options(-fuse-ld=lld)
# Thin archives name their objects instead of copying them.
set(CMAKE_CXX_ARCHIVE_CREATE "llvm-ar-19 qcS --thin <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

if(ZENDRIK_SANITIZE STREQUAL "address")
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
elseif(ZENDRIK_SANITIZE STREQUAL "thread")
  add_compile_options(-fsanitize=thread -fno-omit-frame-pointer)
  add_link_options(-fsanitize=thread)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # It fails where it can't write, as in a home folder that is read-only.
  file(WRITE ${PROJECT_BINARY_DIR}/Empty.cpp "")
  execute_process(COMMAND ${CCACHE} ${CMAKE_CXX_COMPILER} -c Empty.cpp WORKING_DIRECTORY ${PROJECT_BINARY_DIR}
    RESULT_VARIABLE CCACHE_FAILURE OUTPUT_QUIET ERROR_QUIET)
endif()
if(CCACHE AND CCACHE_FAILURE EQUAL 0)
  # A precompiled header is cached too, which needs it to be the same whenever its sources are.
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
  # Results go by the bytes of all headers: those that differ in a comment or a macro alone leave the preprocessor alike,
  # and a precompiled header fits only its own. The namespace leaves behind what was stored by the preprocessor's output.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_NAMESPACE=depend CCACHE_SLOPPINESS=pch_defines,time_macros
    ${CCACHE})
endif()
