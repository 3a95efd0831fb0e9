/*
 * Turns the macro TARVIK_VERSION into a constant that other code can link against.
 */
#include "tarvik/base/version.h"

namespace tarvik {

const char* const VERSION = TARVIK_VERSION;

}
