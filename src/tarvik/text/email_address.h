#pragma once

#include <string_view>

namespace tarvik {

// Whether a mail server could take it: "ann@example.com", without a name around it.
bool is_email_address(std::string_view text);

}
