# ccache and mold, where they are installed. Included before project(), which reads the launcher.

find_program(CCACHE ccache)
if(CCACHE)
  # Relative paths and the loose checks that precompiled headers need, so that every checkout shares one cache.
  set(CMAKE_CXX_COMPILER_LAUNCHER
      env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# A program loads only the shared libraries that it calls: a test of the base starts without the sound system.
add_link_options(-Wl,--as-needed)
