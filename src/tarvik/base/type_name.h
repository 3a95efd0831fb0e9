#pragma once

#include <string>
#include <typeinfo>

namespace tarvik {

// The name of a type without its namespaces, as scripts and logs show it: type_name(typeid(*this)).
std::string type_name(const std::type_info& type);

}
