#pragma once

#include <libxml/HTMLparser.h>
#include <memory>
#include <string>

namespace tarvik {

using HtmlParser = std::unique_ptr<htmlParserCtxt, void (*)(htmlParserCtxt*)>;

// For HTML in UTF-8 that others wrote: it reads on behind mistakes, loads nothing, and loses nothing however
// many elements are open inside each other. Null for an empty text, which must live as long as the parser.
HtmlParser html_parser(const std::string& html, int more_options = 0);

}
