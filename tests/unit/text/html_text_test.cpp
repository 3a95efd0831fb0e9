#include "tarvik/text/html_text.h"

#include <gtest/gtest.h>

namespace tarvik {
namespace {

TEST(HtmlText, KeepsWhatAReaderSees)
{
    struct Case
    {
        std::string html, text;
    };
    for (const auto& [html, text] : std::vector<Case>{
             {"", ""},
             {" plain ", "plain"},
             {"<p>Dobr&yacute; den,<br>posílám <b>fakturu</b> &amp; smlouvu.</p>&nbsp;\n",
              "Dobrý den,\nposílám fakturu & smlouvu."},
             {"one<BR/>two", "onetwo"},
             {"<p>a</p>\n<p>b", "a\nb"},
             {"<head><style>p {}</style><script>if (a < b) c();</script></head><body>x<!-- y --></body>",
              "x"},
             {"<meta charset='iso-8859-1'>žluť", "žluť"},
             {"</i></b>a < b <<c>", "a < b <"},
         })
        EXPECT_EQ(extract_text_from_html(html), text) << html;

    std::string deep;
    for (int i = 0; i < 100000; ++i)
        deep += "<div>";
    extract_text_from_html(deep + "x");
}

}
}
