#pragma once

#include <string>
#include <string_view>

namespace tarvik {

// The one written form of an http or https address: lower-case scheme and host, no default port, at least "/"
// as path. Throws ValueError for anything else; the message does not quote the text, which may hold a
// password.
std::string normalized_http_url(std::string_view text);

}
