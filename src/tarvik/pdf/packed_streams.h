#pragma once

#include <string>
#include <string_view>

namespace tarvik::pdf {

extern const std::string STREAM_TOO_LARGE; // for errors

// Throws PDFError for a file in which objects or drawings are packed so small that whoever opens it, or draws
// a page, would fill the memory or take minutes: no library that reads PDF files counts what it unpacks.
void check_packed_streams(std::string_view file);

}
