/*
 * Demangles a type's name and cuts it behind the last "::", so a::b::C gives C.
 */
#include "tarvik/base/type_name.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace tarvik {

std::string type_name(const std::type_info& type)
{
    int status = 0;
    // The demangler allocates with malloc, hence std::free.
    std::unique_ptr<char, void (*)(void*)> demangled(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    // If demangling fails, the raw name serves.
    std::string name = status == 0 ? demangled.get() : type.name();
    auto colon = name.rfind("::");
    return colon == std::string::npos ? name : name.substr(colon + 2);
}

}
