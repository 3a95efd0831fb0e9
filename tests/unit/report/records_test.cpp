/*
 * Checks how Markdown in log messages becomes HTML, and how log entries and sections behave as
 * records. The conversion keeps simple formatting and links but escapes markup and replaces
 * addresses with unwanted schemes by "#". Entries derive their title and HTML from status and
 * messages when written.
 */
#include "tarvik/report/markdown.h"
#include "tarvik/report/records.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Markdown, BecomesHtmlThatCannotHarm)
{
    // The colon in ?a=1:2 comes after the path and marks no scheme, so that link stays.
    // JAVA&#83;cript&colon;x reads as JAVAScript:x once its entities are decoded, so the scheme
    // must be judged after decoding and without regard to case. Quotes in a title or plain text
    // must not end an attribute. The outer paragraph tags are left to the caller.
    const std::pair<const char*, const char*> CASES[] = {
        {"**Invoice** registered", "<strong>Invoice</strong> registered"},
        {"<script>alert(1)</script>", "&lt;script&gt;alert(1)&lt;/script&gt;"},
        {"[a](https://h/?a=1:2) [b](page.html)",
         R"(<a href="https://h/?a=1:2">a</a> <a href="page.html">b</a>)"},
        {"[a](javascript:alert(1)) [b](JAVA&#83;cript&colon;x)", R"(<a href="#">a</a> <a href="#">b</a>)"},
        {"![a](data:text/html;base64,x)", R"(<img src="#" alt="a">)"},
        {R"(![a](x " src="): ![b](y/onerror=alert(1)//))",
         R"(<img src="x" alt="a" title=" src=">: <img src="y/onerror=alert(1)//" alt="b">)"},
        {" href=\"javascript:x\"", "href=&quot;javascript:x&quot;"},
        {"a\n\nb", "a</p>\n<p>b"},
    };
    for (auto [markdown, html] : CASES)
        EXPECT_EQ(convert_markdown_to_safe_html(markdown), html);
}

TEST(Report, EntriesCarryTheirTitleAndHtml)
{
    auto entry =
        from_json<LogEntry>(R"({"status": 30, "message": "*late*", "timestamp": "2026-03-01T10:00:00Z"})");
    entry.add_sub_message("one").add_sub_message(std::vector<std::string>{"two", "three"});
    // The sub-messages added after reading appear in html_sub_messages as well, so that list
    // cannot be settled while reading.
    EXPECT_EQ(to_json(entry), R"({"status": 30, "status_text": ")" + default_title(LogStatus::WARNING) +
                                  R"(", "message": "*late*", "sub_messages": ["one", "two", "three"], )"
                                  R"("timestamp": "2026-03-01T10:00:00Z", "html_message": "<em>late</em>", )"
                                  R"("html_sub_messages": ["one", "two", "three"]})");
    EXPECT_THROW(from_json<LogEntry>(R"({"status": 30, "message": "", "timestamp": "2026-03-01T10:00:00"})"),
                 ValueError);
}

TEST(Report, SectionsShareTheirEntries)
{
    ReportSection section{.title = "Invoices", .log_entries = {std::make_shared<LogEntry>()}};
    // Copies the pointers and not the entries, so a later change shows in both sections.
    ReportSection copy = section;
    section.log_entries[0]->message = "changed later";
    EXPECT_EQ(copy.log_entries[0]->message, "changed later");
    EXPECT_THROW(from_json<ReportSection>(R"({"title": ""})"), ValueError);
}

}
}
