/*
 * Checks an HTTP address and brings it to one spelling, so that equal addresses compare equal more
 * often. The text is cut into scheme, user, host, port and rest, each is checked or simplified,
 * and the parts are joined again. Whatever does not fit ends in one ValueError.
 */
#include "tarvik/config/http_url.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <charconv>

namespace tarvik {

namespace {

bool is_port(std::string_view text)
{
    unsigned port = 0;
    auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), port);
    // The whole text must be digits: from_chars takes no sign for an unsigned number, and reports
    // overflow as an error.
    return error == std::errc() && stop == text.data() + text.size() && port <= 65535;
}

}

std::string normalized_http_url(std::string_view text)
{
    auto refuse = []() -> std::string {
        throw ValueError("must be an address that begins with http:// or https:// and names a host");
    };
    std::string url = trim(text);
    // The unsigned parameter keeps the bytes of UTF-8 letters above 0x7F; as negative chars they
    // would count as control characters.
    if (std::ranges::any_of(url, [](unsigned char c) { return c <= ' ' || c == 0x7F || c == '\\'; }))
        return refuse();
    auto marker = url.find("://");
    std::string scheme = ascii_lower(url.substr(0, marker));
    if (marker == url.npos || (scheme != "http" && scheme != "https"))
        return refuse();

    auto start = marker + 3;
    auto end = std::min(url.find_first_of("/?#", start), url.size());
    std::string user, host = url.substr(start, end - start), port;
    // Takes the last "@", so one within the password stays with the user part, whose case is kept.
    if (auto at = host.rfind('@'); at != host.npos) {
        user = host.substr(0, at + 1);
        host.erase(0, at + 1);
    }
    // A colon with a "]" after it belongs to a bracketed IPv6 address, as in "[::1]", and starts
    // no port.
    if (auto colon = host.rfind(':'); colon != host.npos && host.find(']', colon) == host.npos) {
        port = host.substr(colon + 1);
        host.resize(colon);
        if (!port.empty() && !is_port(port))
            return refuse();
    }
    bool bracketed = host.starts_with('[') && host.ends_with(']');
    if (host.empty() || (!bracketed && host.find_first_of("[]:%<>\"^`{|}") != host.npos))
        return refuse();

    // With https, "Host:443?a" ends up as "host/?a": the default port goes, and the path gets its
    // slash.
    if (port == (scheme == "http" ? "80" : "443"))
        port.clear();
    std::string rest = url.substr(end);
    return scheme + "://" + user + ascii_lower(host) + (port.empty() ? "" : ":" + port) +
           (rest.starts_with('/') ? "" : "/") + rest;
}

}
