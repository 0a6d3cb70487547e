option(ZENDRIK_BENCHMARKS "Build the benchmarks" OFF)
set(ZENDRIK_SANITIZE "" CACHE STRING "Sanitizers to build with: empty, address or thread")

# Client and server have to agree to the last bit on every sum: no fused operations, and integers that wrap.
add_compile_options(-fwrapv -ffp-contract=off)
add_compile_options(-Wall -Wextra -Wpedantic -Wshadow -Woverloaded-virtual -Wimplicit-fallthrough -Werror)
add_link_options(-fuse-ld=lld)

if(ZENDRIK_SANITIZE STREQUAL "address")
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
elseif(ZENDRIK_SANITIZE STREQUAL "thread")
  add_compile_options(-fsanitize=thread -fno-omit-frame-pointer)
  add_link_options(-fsanitize=thread)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  # Paths below the folder that holds the checkout are hashed relative to the build, so that checkouts side by side share one cache.
  cmake_path(GET CMAKE_SOURCE_DIR PARENT_PATH CHECKOUTS)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CHECKOUTS} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()
