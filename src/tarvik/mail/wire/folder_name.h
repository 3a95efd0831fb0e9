#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// Names of folders travel in an alphabet of their own: "Entw&APw-rfe" is "Entwürfe".
std::string to_imap_name(std::string_view name);
std::string from_imap_name(std::string_view name); // what is none of that alphabet stays

}
