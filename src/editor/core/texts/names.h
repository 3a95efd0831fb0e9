#pragma once

#include <string>
#include <vector>

namespace tarvik::editor {

// A name as a part of a file's name: letters of any script in lower case, digits, and single hyphens. May be
// empty.
std::string slugify(const std::string& text);

// The name itself, or with the first number behind it that makes it a new one: "Copy", "Copy-1", "Copy-2"...
std::string find_new_usable_name(const std::vector<std::string>& taken, const std::string& name,
                                 const std::string& delimiter = "-");

}
