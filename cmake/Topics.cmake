# One folder below src/tarvik is one topic: an object library that may include only the topics named
# in USES, and what those use. All topics are linked into the one shared library `tarvik`.
#
#   tarvik_topic(text USES base LINKS ICU::uc)
#
function(tarvik_topic name)
  cmake_parse_arguments(TOPIC "" "" "USES;LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${name}/*.cpp)
  if(sources)
    add_library(tarvik_${name} OBJECT ${sources})
    set(scope PUBLIC)
  else()
    add_library(tarvik_${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(tarvik_${name} ${scope} ${CMAKE_SOURCE_DIR}/src)
  list(TRANSFORM TOPIC_USES PREPEND tarvik_)
  target_link_libraries(tarvik_${name} ${scope} ${TOPIC_USES} ${TOPIC_LINKS})
  set_property(GLOBAL APPEND PROPERTY TARVIK_TOPICS ${name})
endfunction()
