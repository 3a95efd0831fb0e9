/*
 * Checks text_changes() against Python's difflib on random lists, and generate_diff_html() against
 * results written out by hand. expected() runs difflib itself, so a test needs no second version
 * of its rules.
 */
#include "editor/core/assistant/text_changes.h"

#include "support/variables_test.h"

#include <QRegularExpression>

#include <gmock/gmock.h>

#include <random>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

Value as_value(const QStringList& texts)
{
    ValueList list;
    for (const QString& text : texts)
        list.push_back(text.toStdString());
    return list;
}

using TextChanges = VariablesTest;

// Python's difflib follows the same rules.
std::vector<TextChange> expected(const QStringList& before, const QStringList& after, CommonTexts common)
{
    // No junk function is given. The last argument is autojunk, which is on for BEGIN_NOTHING and
    // off for COUNT.
    const Value operations =
        PyRef::imported("difflib", "SequenceMatcher")
            .call({PyRef(), as_value(before), as_value(after), Value(common == CommonTexts::BEGIN_NOTHING)})
            .attribute("get_opcodes")
            .call()
            .value();
    std::vector<TextChange> changes;
    // An opcode is a tag followed by start and end in before, then start and end in after. Equal
    // stretches are no changes and drop out.
    for (const Value& operation : operations.as_list())
        if (const ValueList& parts = operation.as_list(); parts[0] != Value("equal"))
            changes.push_back(
                {parts[1].as_integer(), parts[2].as_integer(), parts[3].as_integer(), parts[4].as_integer()});
    return changes;
}

TEST_F(TextChanges, AreThoseOfDifflib)
{
    // The fixed seed brings the same lists in each run, so a failure can be repeated.
    std::mt19937 random(1);
    const auto texts = [&](int longest) {
        QStringList texts;
        // Few different texts make repeats likely: for 400 the numbers go from 0 to 41, and about
        // a third of the entries are blanks. The length is at most longest - 1 and can be 0.
        for (int count = static_cast<int>(random() % longest); count > 0; --count)
            texts.push_back(random() % 3 == 0 ? " " : QString::number(random() % (longest / 10 + 2)));
        return texts;
    };
    // The autojunk rule starts at 200 entries, so only the longest lists can tell the two modes
    // apart.
    for (int longest : {6, 30, 400})
        for (int i = 0; i < 60; ++i) {
            const QStringList before = texts(longest), after = texts(longest);
            for (CommonTexts common : {CommonTexts::COUNT, CommonTexts::BEGIN_NOTHING})
                ASSERT_EQ(text_changes(before, after, common), expected(before, after, common))
                    << before.join("").toStdString() << "\n"
                    << after.join("").toStdString();
        }
}

TEST_F(TextChanges, ShowInAText)
{
    const auto diff = [](const char* before, const char* after) {
        // Deletions have to be replaced first: the second pattern fits a span of any style and
        // would show them as additions.
        return generate_diff_html(before, after)
            .replace(QRegularExpression("<span style=\"[^\"]*line-through[^\"]*\">(.*?)</span>"), "-\\1-")
            .replace(QRegularExpression("<span style=\"[^\"]*\">(.*?)</span>"), "+\\1+")
            .toStdString();
    };
    EXPECT_EQ(diff("", ""), "");
    EXPECT_EQ(diff("a <b> & 'c'\n", "a <b> & 'c'\n"), "a&nbsp;&lt;b&gt;&nbsp;&amp;&nbsp;&#x27;c&#x27;<br>");
    EXPECT_EQ(diff("Open mail", "Open new mail"), "Open&nbsp;+new&nbsp;+mail");
    EXPECT_EQ(diff("Open old mail", "Open new mail"), "Open&nbsp;-old-+new+&nbsp;mail");
    // Punctuation is compared apart from the words, so "Yes," loses only its comma.
    EXPECT_EQ(diff("Yes, do!", "Yes do"), "Yes-,-&nbsp;do-!-");
    EXPECT_EQ(diff("", "<b>"), "+&lt;b&gt;+");
}

}
