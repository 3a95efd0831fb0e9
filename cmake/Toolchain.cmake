# Compiler cache, a fast linker and the warnings that every target shares.
find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
  # Paths below the checkout are kept relative, so that what one checkout compiled serves the others.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=true
      CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# A name that nobody defines fails here, not when a program opens the library.
string(APPEND CMAKE_SHARED_LINKER_FLAGS " -Wl,-z,defs")
string(APPEND CMAKE_MODULE_LINKER_FLAGS " -Wl,-z,defs")

add_compile_options(-Wall -Wextra -Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
  # g++ 12 sees overlaps and overruns in std::string that cannot be
  add_compile_options(-Wno-restrict -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread)
endif()
if(TARVIK_WERROR)
  add_compile_options(-Werror)
endif()
# Debug information for traces at a third of the size.
add_compile_options($<$<CONFIG:RelWithDebInfo>:-g1>)
# Some libraries ask for these. With them everywhere, all sources can share precompiled headers.
add_compile_options(-pthread)
add_compile_definitions(FMT_SHARED _LARGEFILE64_SOURCE)
