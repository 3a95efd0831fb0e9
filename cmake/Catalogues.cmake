# Compiles the message catalogues of resources/locale into build/locale, and installs them beside the other data.
find_program(MSGFMT msgfmt REQUIRED)
set(TARVIK_CATALOGUES ${CMAKE_BINARY_DIR}/locale)
file(GLOB sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/resources/locale
  ${CMAKE_SOURCE_DIR}/resources/locale/*/LC_MESSAGES/messages.po)
set(catalogues)
foreach(source ${sources})
  string(REGEX REPLACE "po$" "mo" catalogue ${TARVIK_CATALOGUES}/${source})
  get_filename_component(folder ${catalogue} DIRECTORY)
  add_custom_command(OUTPUT ${catalogue} VERBATIM
    COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}
    COMMAND ${MSGFMT} --check-format --output-file=${catalogue} ${CMAKE_SOURCE_DIR}/resources/locale/${source}
    DEPENDS ${CMAKE_SOURCE_DIR}/resources/locale/${source})
  list(APPEND catalogues ${catalogue})
endforeach()
add_custom_target(catalogues ALL DEPENDS ${catalogues})
install(DIRECTORY ${TARVIK_CATALOGUES}/ DESTINATION ${CMAKE_INSTALL_DATADIR}/tarvik/locale)
