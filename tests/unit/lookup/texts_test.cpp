/*
 * Lays out rows of words as recognition would report them, groups them into lines and runs the
 * text search over the groups. The helper screen() makes the groups, and found() turns the matches
 * back into plain texts that a test can compare. A search may add a found phrase to the group it
 * was found in, so groups that are used again carry state from one search to the next, while the
 * search service is made anew for each call.
 */
#include "support/word_boxes.h"
#include "tarvik/lookup/text_pattern.h"
#include "tarvik/lookup/texts.h"
#include "tarvik/recognition/line_grouping.h"
#include "tarvik/recognition/text_matching.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using enum FindMethod;
using testing::ElementsAre;
using testing::IsEmpty;

// The groups of a screen that shows these rows.
std::vector<UIGroupPtr> screen(const std::vector<std::string>& rows)
{
    std::vector<BoundBox> words;
    int y = 10;
    for (const std::string& row : rows) {
        for (const BoundBox& word : words_in_row(row, 10, y))
            words.push_back(word);
        // Rows start 40 pixels apart, so that each should come out as a line of its own.
        y += 40;
    }
    return ObjectTextMatchingService::convert_ocr_data_to_ui_groups(LineGroupingService::create_lines(words));
}

// Gives the texts of the found boxes in the order of the matches. The vector is const but holds
// pointers, so the search can still change the groups behind it.
std::vector<std::string> found(const std::vector<UIGroupPtr>& groups, const std::string& text,
                               FindMethod method, const UserConfig& config = {})
{
    std::vector<std::string> texts;
    // A match names a group and scores. The boxes come from asking that group with the same method
    // that the search used.
    for (const TextMatch& match : SearchTextService("robot", config).find_element(text, groups, method))
        for (const BoundBox& box : match.group->get_bound_box_with_text(match.scores, method))
            texts.push_back(box.text);
    return texts;
}

TEST(TextSearch, FindsTextsAsPeopleReadThem)
{
    // AUTO forgives what recognition tends to confuse and little else: it takes 22I304 for 221304,
    // but not 221301, which differs by a real digit. SIMILAR accepts that one. The rows with
    // EXCLUSIVE want the whole line, and SUBSTRING returns the whole word around the part, so
    // "name" finds "Username".
    struct
    {
        const char* what;
        std::vector<std::string> rows;
        std::string text;
        FindMethod method;
        // In the order of finding. An empty list means that nothing may be found.
        std::vector<std::string> expected;
    } const CASES[] = {
        {"a phrase in a line", {"Save changes now"}, "Save changes", AUTO, {"Save changes"}},
        {"one word of a line", {"Save changes now"}, "changes", AUTO, {"changes"}},
        {"two equal buttons", {"Save", "Save"}, "save", AUTO, {"Save", "Save"}},
        {"joined by recognition",
         {"Please enter firstname here"},
         "enter first name",
         AUTO,
         {"enter firstname"}},
        {"joined, and nothing else there", {"firstname"}, "first name", AUTO, {"firstname"}},
        {"split by recognition", {"user name"}, "username", AUTO, {"user name"}},
        {"misread by recognition", {"Pasword", "Passage"}, "Password", AUTO, {"Pasword"}},
        {"a capital that looks like a small letter", {"Insurance", "lnsured"}, "Insured", AUTO, {"lnsured"}},
        {"a digit that looks like a letter", {"Item 2", "Item l"}, "Item 1", AUTO, {"Item l"}},
        {"letters that look different", {"Mall"}, "Mail", AUTO, {}},
        {"a sign that may be anything", {"I agree"}, "1", AUTO, {}},
        {"the state, not the button that leads to it", {"Save", "Unsaved"}, "Saved", AUTO, {}},
        {"a misread word in a line", {"Total amounl of the invoice"}, "total amount", AUTO, {"Total amounl"}},
        {"accents",
         {"Celkov\u00e1 \u010d\u00e1stka"},
         "celkova castka",
         AUTO,
         {"Celkov\u00e1 \u010d\u00e1stka"}},
        {"nothing like it", {"Save changes"}, "Delete", AUTO, {}},
        {"another number", {"Total: 0.00"}, "Total: 49.00", AUTO, {}},
        {"the misread number, not the similar one",
         {"Order 221301", "Order 22I304"},
         "Order 221304",
         AUTO,
         {"Order 22I304"}},
        {"a similar number for who wants it", {"221301"}, "221304", SIMILAR, {"221301"}},
        {"the best of two", {"Account", "Accounts"}, "Accounts", SIMILAR, {"Accounts"}},

        {"equal means all of it", {"Save changes"}, "Save changes", EQUAL | EXCLUSIVE, {"Save changes"}},
        {"only a word of it", {"Save changes"}, "Save", EQUAL | EXCLUSIVE, {}},
        {"letter case", {"save", "Save"}, "Save", EQUAL | CASE_SENSITIVE, {"Save"}},
        {"part of a word", {"Username"}, "name", SUBSTRING, {"Username"}},
        {"the whole before a part", {"names name"}, "name", SUBSTRING, {"name"}},
        {"a sign that no text has", {"Save", "Delete"}, "\u2605", SUBSTRING, {}},

        {"a pattern over punctuation",
         {"Invoice no.: 2023/11-042"},
         R"(no\.:\d+/\d+-\d+)",
         REGEX,
         {"Invoice no.: 2023/11-042"}},
        {"the text that is all pattern", {"Total 1250 EUR"}, R"(\d+)", REGEX, {"1250"}},
        {"every number", {"1 of 20"}, R"(^\d+$)", REGEX | GLOBAL, {"1", "20"}},
        {"patterns mind the letter case", {"total"}, "Total", REGEX, {}},
        {"a pattern without accents", {"\u010c\u00e1stka"}, "^Castka$", REGEX, {"\u010c\u00e1stka"}},
        {"a pattern with accents",
         {"Castka", "\u010c\u00e1stka"},
         "(??UNICODE)^\u010c\u00e1stka$",
         REGEX,
         {"\u010c\u00e1stka"}},
    };
    // Every case gets a new screen, so a phrase kept by one search cannot help the next.
    for (const auto& [what, rows, text, method, expected] : CASES)
        EXPECT_EQ(found(screen(rows), text, method), expected) << what;
}

TEST(TextSearch, KeepsAFoundPhraseForLaterSearches)
{
    auto groups = screen({"Save changes now"});
    // Counted before the first search, since that search is what adds the phrase.
    std::size_t texts = groups[0]->text_boxes().size();
    // The second round has to find the kept phrase and must not store it again, which the count
    // below would show as texts + 2.
    for (int i = 0; i < 2; ++i)
        EXPECT_THAT(found(groups, "Save changes", AUTO), ElementsAre("Save changes"));
    ASSERT_EQ(groups[0]->text_boxes().size(), texts + 1);
    const BoundBox& phrase = groups[0]->text_boxes().back();
    EXPECT_EQ(phrase.text_type, "line");
    // The phrase is made of the boxes of "Save" and "changes" and ends where the second one ends,
    // so "now" stays outside.
    EXPECT_EQ(phrase.text_boxes.size(), 2u);
    EXPECT_EQ(phrase.x_max, phrase.text_boxes[1].x_max);
}

TEST(TextSearch, FollowsTheUsersSettings)
{
    auto groups = screen({"Save changes"});
    UserConfig config;
    // AUTO takes its methods from the settings. "hang" is a part of "changes", so SUBSTRING finds
    // it and EQUAL, set next, does not.
    config.set_text_find_strategy({SUBSTRING});
    EXPECT_THAT(found(groups, "hang", AUTO, config), ElementsAre("Save changes"));
    config.set_text_find_strategy({EQUAL});
    EXPECT_THAT(found(groups, "hang", AUTO, config), IsEmpty());

    // A method given by name does not ask the strategy, which is still EQUAL here. "changed"
    // differs from "changes" in one letter of seven, enough for the default threshold and too much
    // for 0.99.
    EXPECT_THAT(found(groups, "changed", SIMILAR, config), ElementsAre("changes"));
    config.set_text_similarity_threshold(0.99);
    EXPECT_THAT(found(groups, "changed", SIMILAR, config), IsEmpty());

    // Without a function in the settings, the flag changes nothing.
    EXPECT_THAT(found(groups, "Save", EQUAL | USER_NORMALIZATION, config), ElementsAre("Save"));
    // The function makes "changes" compare as "Save", but the result still carries the text of the
    // screen. Without the flag, in the last search, the function is not used.
    config.set_text_normalization([](const std::string& text) { return text == "changes" ? "Save" : text; });
    EXPECT_THAT(found(groups, "Save", EQUAL | USER_NORMALIZATION | GLOBAL, config),
                ElementsAre("Save", "changes"));
    EXPECT_THAT(found(groups, "Save", EQUAL | GLOBAL, config), ElementsAre("Save"));
}

TEST(TextPattern, FindsItsGroupsInARecognisedText)
{
    // The named group counts as number 1, so the plain one after it is number 2.
    auto match = TextPattern(R"((?P<year>\d+)/\d+-(\d+))").search("Faktura \u010d. 2023/11-042");
    ASSERT_TRUE(match);
    EXPECT_EQ(match->group("year"), "2023");
    EXPECT_EQ(match->group(2), "042");
    // The prefix keeps accents in the comparison. Without it, a pattern written with plain letters
    // finds the accented word, as a case above shows.
    EXPECT_FALSE(TextPattern("(??UNICODE)Castka").search("\u010c\u00e1stka"));
}

TEST(TextSearch, RefusesWhatItCannotDo)
{
    // GLOBAL says how many to find but not how to compare, so it is refused alone. A broken
    // pattern gives the same kind of error, while an empty screen or an empty text simply finds
    // nothing.
    EXPECT_THROW(found(screen({"a"}), "a", GLOBAL), ValueError);
    EXPECT_THROW(found(screen({"a"}), "(a", REGEX), ValueError);
    EXPECT_THAT(found({}, "a", AUTO), IsEmpty());
    EXPECT_THAT(found(screen({"a"}), "", AUTO), IsEmpty());
}

}
}
