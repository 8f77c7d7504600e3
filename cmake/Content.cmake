# The sources in content/ become what the game loads, in the folder content/ beside the program, and the numbers of
# their pictures become headers: content/manifest/chip.txt makes "resid/chip.h".
function(add_content)
  foreach(unit unit-tools-pack unit-tools-pack-art unit-tools-pack-paint unit-tools-pack-music unit-tools-pack-people unit-tools-pack-solids)
    target_compile_options(${unit} PRIVATE -O2) # it runs in every build
  endforeach()
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS content/*)
  file(GLOB_RECURSE tool CONFIGURE_DEPENDS tools/pack/*)
  # pack sees for itself which sources have changed, but not that it has changed itself.
  set(cleared ${CMAKE_BINARY_DIR}/content.cleared)
  add_custom_command(
    OUTPUT ${cleared}
    COMMAND ${CMAKE_COMMAND} -E rm -rf ${CMAKE_BINARY_DIR}/content
    COMMAND ${CMAKE_COMMAND} -E touch ${cleared}
    DEPENDS ${tool}
    COMMENT "Clearing what an older packer has made"
    VERBATIM)
  set(done ${CMAKE_BINARY_DIR}/content.packed)
  add_custom_command(
    OUTPUT ${done}
    COMMAND pack content ${CMAKE_SOURCE_DIR}/content ${CMAKE_BINARY_DIR}/content
    COMMAND ${CMAKE_COMMAND} -E touch ${done}
    DEPENDS ${sources} ${cleared}
    COMMENT "Packing the content"
    VERBATIM)
  add_custom_target(content ALL DEPENDS ${done})
  add_dependencies(game content)
  add_dependencies(test_tools_pack content)
  target_compile_definitions(unit-tests-tools-pack PRIVATE FRENCH_PACK="${CMAKE_SOURCE_DIR}/tests/tools/pack/fr.csv")
  target_link_libraries(test_tools_pack PRIVATE layer_framework) # which reads the maps
  add_dependencies(test_framework_world content)
  add_dependencies(test_framework_widgets content)

  # The tables, read into the game's own records, against each other, the pictures and the texts.
  target_sources(tool_check_content PRIVATE $<TARGET_OBJECTS:unit-game-data> game/shell/Util.cpp)
  target_link_libraries(tool_check_content PUBLIC layer_framework tool_pack)
  add_custom_command(
    OUTPUT content.checked
    COMMAND check_content ${CMAKE_SOURCE_DIR}/content ${CMAKE_BINARY_DIR}/content
    COMMAND ${CMAKE_COMMAND} -E touch content.checked
    DEPENDS ${done} check_content
    COMMENT "Checking the content"
    VERBATIM)
  add_custom_target(checked_content ALL DEPENDS content.checked)
  add_dependencies(checked_content content)
  add_dependencies(game checked_content)
  add_dependencies(test_tools_check_content content)
  target_compile_definitions(unit-tests-tools-check_content PRIVATE CONTENT_SOURCE="${CMAKE_SOURCE_DIR}/content")

  target_compile_definitions(unit-tests-game-turn PRIVATE CAREERS="${CMAKE_SOURCE_DIR}/tests/game/turn/careers")

  file(GLOB manifests CONFIGURE_DEPENDS content/manifest/*.txt)
  foreach(manifest IN LISTS manifests)
    cmake_path(GET manifest STEM name)
    set(header ${CMAKE_BINARY_DIR}/generated/resid/${name}.h)
    set(script ${CMAKE_SOURCE_DIR}/cmake/ResourceIds.cmake)
    add_custom_command(
      OUTPUT ${header}
      COMMAND ${CMAKE_COMMAND} -DMANIFEST=${manifest} -DHEADER=${header} -P ${script}
      DEPENDS ${manifest} ${script}
      COMMENT "Numbering the pictures of ${name}"
      VERBATIM)
    list(APPEND headers ${header})
  endforeach()
  add_custom_target(resid DEPENDS ${headers})
endfunction()

# No Japanese text of the game's code is without its English one.
function(add_english_check)
  target_link_libraries(tool_english PUBLIC tool_pack)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS game/* content/text/*)
  set(done ${CMAKE_BINARY_DIR}/english.checked)
  add_custom_command(
    OUTPUT ${done}
    COMMAND english ${CMAKE_SOURCE_DIR}
    COMMAND ${CMAKE_COMMAND} -E touch ${done}
    DEPENDS english ${sources}
    COMMENT "Checking the English texts"
    VERBATIM)
  add_custom_target(check_english ALL DEPENDS ${done})
endfunction()
