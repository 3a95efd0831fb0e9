#pragma once

#include <string>
#include <utility>
#include <vector>

namespace tarvik {

// A framed table for logs and terminals: keys at the left, values at the right of their columns.
std::string framed_table(const std::string& title, const std::pair<std::string, std::string>& headings,
                         const std::vector<std::pair<std::string, std::string>>& rows);

}
