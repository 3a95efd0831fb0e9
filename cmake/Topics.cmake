# One folder below src/tarvik is one topic: an object library that may include only the topics named
# in USES, and what those use. All topics are linked into the one shared library `tarvik`.
#
#   tarvik_topic(text USES base LINKS ICU::uc)
#
function(tarvik_topic name)
  cmake_parse_arguments(TOPIC "" "" "USES;LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${name}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/device/[^/]+/") # the drivers, see below
  add_library(tarvik_${name} OBJECT ${sources})
  target_include_directories(tarvik_${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  list(TRANSFORM TOPIC_USES PREPEND tarvik_)
  target_link_libraries(tarvik_${name} PUBLIC ${TOPIC_USES} ${TOPIC_LINKS})
  set_property(GLOBAL APPEND PROPERTY TARVIK_TOPICS ${name})
endfunction()

# A topic that few programs need: a shared library of its own, so that the others do not load what it links.
#
#   tarvik_library(database USES run LINKS soci_core)
#
function(tarvik_library name)
  cmake_parse_arguments(LIBRARY "" "" "USES;LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${name}/*.cpp)
  add_library(tarvik_${name} SHARED ${sources})
  target_link_libraries(tarvik_${name} PUBLIC tarvik ${LIBRARY_LINKS})
  set_target_properties(tarvik_${name} PROPERTIES VERSION ${PROJECT_VERSION} SOVERSION 1)
  install(TARGETS tarvik_${name} LIBRARY DESTINATION ${CMAKE_INSTALL_LIBDIR})
endfunction()

# One folder below src/tarvik/device is the driver of one kind of robot: a module of its own, which a capture
# process opens when it needs it. So what the driver links is never loaded into a program that uses tarvik.
# Tests link the object library tarvik_driver_<name>.
#
#   tarvik_driver(desktop LINKS PkgConfig::XCB)
#
function(tarvik_driver name)
  cmake_parse_arguments(DRIVER "" "" "USES;LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/device/${name}/*.cpp)
  add_library(tarvik_driver_${name} OBJECT ${sources})
  target_link_libraries(tarvik_driver_${name} PUBLIC tarvik ${DRIVER_LINKS})
  add_library(tarvik_${name}_device MODULE)
  add_dependencies(run_time tarvik_${name}_device)
  target_link_libraries(tarvik_${name}_device PRIVATE tarvik_driver_${name})
  set_target_properties(tarvik_${name}_device PROPERTIES LINKER_LANGUAGE CXX)
  install(TARGETS tarvik_${name}_device LIBRARY DESTINATION ${CMAKE_INSTALL_LIBDIR})
endfunction()
