/*
 * Checks that HTML is reduced to the text a reader would see: blocks and br give line breaks,
 * table cells give tabs, and entities are decoded, while head content, scripts and comments
 * vanish. Broken markup must not cost any text.
 */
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
    for (
        const auto& [html, text] : std::vector<Case>{
            {"", ""},
            {" plain ", "plain"},
            {"<p>Dobr&yacute; den,<br>posílám <b>fakturu</b> &amp; smlouvu.</p>&nbsp;\n",
             "Dobrý den,\nposílám fakturu & smlouvu."},
            {"one<BR/>two <br>\n three", "one\ntwo\nthree"},
            {"<p>a</p>\n<p>b", "a\nb"},
            {"<div>Order 12</div><div>34\n  pieces</div>", "Order 12\n34 pieces"},
            {"<div>a<br></div><div><br></div><div>b</div>", "a\n\nb"},
            {"<title>T</title><table><tr><th>No <th>Name<tr><td><p>7</p></td>\n<td><p>Lamp</p></td></table>x",
             "No\tName\n7\tLamp\nx"},
            {"<ul><li>a<li>b</ul><pre>c\r\n  d</pre>", "a\nb\nc\n  d"},
            {"<head><style>p {}</style><script>if (a < b) c();</script></head><body>x<!-- y --></body>", "x"},
            {"<meta charset='iso-8859-1'>žluť", "žluť"},
            {"</i></b>a < b <<c>", "a < b <"},
        })
        EXPECT_EQ(extract_text_from_html(html), text) << html;
}

TEST(HtmlText, LosesNothingBehindElementsThatNobodyCloses)
{
    constexpr int LINES = 100'000;
    for (const std::string tag : {"div", "b", "font", "blockquote"}) {
        std::string html, text;
        for (int i = 0; i < LINES; ++i) {
            // Nothing closes the tag, so each round may nest one level deeper, down to 100,000
            // levels. Work that recurses per level or stops at a depth limit would crash or lose
            // the end.
            html += "<" + tag + ">Order " + std::to_string(i) + "<br>";
            text += "Order " + std::to_string(i) + "\n";
        }
        // Compared inside EXPECT_TRUE so that a failure prints the tag and not two huge texts.
        EXPECT_TRUE(extract_text_from_html(html + "Total: 3600") == text + "Total: 3600") << tag;
    }
}

}
}
