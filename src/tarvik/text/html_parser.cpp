/*
 * Sets up a libxml2 parser context over a text in memory, but does not start it. The encoding is
 * fixed to UTF-8 and whatever the page declares is ignored, as the text has been converted before.
 */
#include "tarvik/text/html_parser.h"

#include <libxml/parserInternals.h>

namespace tarvik {

HtmlParser html_parser(const std::string& html, int more_options)
{
    HtmlParser parser(htmlCreateMemoryParserCtxt(html.data(), static_cast<int>(html.size())),
                      htmlFreeParserCtxt);
    if (!parser)
        return parser;
    xmlSwitchToEncoding(parser.get(), xmlFindCharEncodingHandler("UTF-8"));
    htmlCtxtUseOptions(parser.get(), HTML_PARSE_RECOVER | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING |
                                         HTML_PARSE_NONET | HTML_PARSE_IGNORE_ENC | more_options);
    parser->options |= XML_PARSE_HUGE; // or it drops whatever follows the 255th open element
    return parser;
}

}
