/*
 * Looks up the standard phrase for an HTTP status code in a fixed table. The search is linear, so
 * the rows may stand in any order, and the first row with a code wins if it were entered twice. A
 * code without a row gives an empty string and no error.
 */
#include "tarvik/http/status.h"

#include <algorithm>
#include <utility>

namespace tarvik {

std::string reason_phrase(int status)
{
    static constexpr std::pair<int, const char*> PHRASES[] = {
        {100, "Continue"},
        {101, "Switching Protocols"},
        {200, "OK"},
        {201, "Created"},
        {202, "Accepted"},
        {204, "No Content"},
        {206, "Partial Content"},
        {301, "Moved Permanently"},
        {302, "Found"},
        {303, "See Other"},
        {304, "Not Modified"},
        {307, "Temporary Redirect"},
        {308, "Permanent Redirect"},
        {400, "Bad Request"},
        {401, "Unauthorized"},
        {402, "Payment Required"},
        {403, "Forbidden"},
        {404, "Not Found"},
        {405, "Method Not Allowed"},
        {406, "Not Acceptable"},
        {407, "Proxy Authentication Required"},
        {408, "Request Timeout"},
        {409, "Conflict"},
        {410, "Gone"},
        {411, "Length Required"},
        {412, "Precondition Failed"},
        {413, "Content Too Large"},
        {414, "URI Too Long"},
        {415, "Unsupported Media Type"},
        {422, "Unprocessable Content"},
        {423, "Locked"},
        {425, "Too Early"},
        {426, "Upgrade Required"},
        {428, "Precondition Required"},
        {429, "Too Many Requests"},
        {431, "Request Header Fields Too Large"},
        {451, "Unavailable For Legal Reasons"},
        {500, "Internal Server Error"},
        {501, "Not Implemented"},
        {502, "Bad Gateway"},
        {503, "Service Unavailable"},
        {504, "Gateway Timeout"},
        {505, "HTTP Version Not Supported"},
        {507, "Insufficient Storage"},
        {511, "Network Authentication Required"},
    };
    // The projection compares only the code of each row with the status; the phrase plays no part.
    auto found = std::ranges::find(PHRASES, status, &std::pair<int, const char*>::first);
    // The end has to be ruled out before the row is read: 404 finds "Not Found", while 418 has no
    // row and gives "".
    return found == std::end(PHRASES) ? "" : found->second;
}

}
