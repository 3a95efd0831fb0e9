#pragma once

#include <string>

namespace tarvik {

std::string reason_phrase(int status); // "Not Found"; empty for a status that no standard names

}
