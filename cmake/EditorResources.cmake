# What the editor carries within itself. Each file below resources/editor lies under its own name in Qt's resource
# system: icons/gear.svg is :/icons/gear.svg.
set(EDITOR_RESOURCES ${CMAKE_SOURCE_DIR}/resources/editor)

# The German and Czech texts, as :/i18n/app_de.qm and :/i18n/app_cs.qm.
function(add_catalogues target)
  find_program(LRELEASE lrelease REQUIRED HINTS ${QT6_INSTALL_PREFIX}/${QT6_INSTALL_BINS})
  file(GLOB sources CONFIGURE_DEPENDS ${EDITOR_RESOURCES}/i18n/*.ts)
  set(catalogues)
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    set(catalogue ${CMAKE_CURRENT_BINARY_DIR}/i18n/${name}.qm)
    add_custom_command(OUTPUT ${catalogue} DEPENDS ${source} VERBATIM
      COMMAND ${CMAKE_COMMAND} -E make_directory ${CMAKE_CURRENT_BINARY_DIR}/i18n
      COMMAND ${LRELEASE} -silent ${source} -qm ${catalogue})
    list(APPEND catalogues ${catalogue})
  endforeach()
  qt_add_resources(${target} rc_i18n PREFIX / BASE ${CMAKE_CURRENT_BINARY_DIR} FILES ${catalogues})
endfunction()

# Icons, fonts and logos, and resource_paths.h, which names each: icons/tool-02.svg is Rc_IconsPaths::TOOL_02.
function(add_pictures_and_fonts target)
  set(all)
  foreach(folder icons fonts logos)
    file(GLOB files CONFIGURE_DEPENDS RELATIVE ${EDITOR_RESOURCES}
      ${EDITOR_RESOURCES}/${folder}/*.svg ${EDITOR_RESOURCES}/${folder}/*.png ${EDITOR_RESOURCES}/${folder}/*.ttf)
    list(APPEND all ${files})
    set(${folder})
    foreach(file ${files})
      get_filename_component(name ${file} NAME_WE)
      string(TOUPPER ${name} name)
      string(REPLACE "-" "_" name ${name})
      string(APPEND ${folder} " \\\n    X(${name}, \":/${file}\")")
    endforeach()
  endforeach()
  configure_file(core/resources/resource_paths.h.in editor/core/resources/resource_paths.h @ONLY)
  list(TRANSFORM all PREPEND ${EDITOR_RESOURCES}/)
  qt_add_resources(${target} rc_resources PREFIX / BASE ${EDITOR_RESOURCES} FILES ${all})
endfunction()
