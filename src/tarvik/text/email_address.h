#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// Whether a mail server could take it: "ann@example.com", without a name around it.
bool is_email_address(std::string_view text);

// The form in which every mail server knows it: "info@xn--mller-kva.de" for "info@müller.de".
std::string with_ascii_domain(const std::string& address);

}
