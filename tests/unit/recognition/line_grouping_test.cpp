#include "support/word_boxes.h"
#include "tarvik/recognition/line_grouping.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;

std::vector<std::string> lines_of(const std::vector<BoundBox>& words,
                                  const std::vector<BoundBox>& elements = {},
                                  bool return_unmatched_words = true)
{
    return texts_of(
        LineGroupingService::create_lines(words, elements, return_unmatched_words, UiSize(1920, 1080)));
}

std::vector<std::string> phrases_of(const std::string& text)
{
    std::vector<BoundBox> lines = LineGroupingService::create_lines(words_in_row(text));
    EXPECT_EQ(texts_of(lines), std::vector{text});
    std::vector<std::string> phrases;
    for (const BoundBox& box : lines.at(0).text_boxes)
        if (box.text_type == "line")
            phrases.push_back(box.text);
    return phrases;
}

TEST(LineGrouping, JoinsWordsThatStandTogether)
{
    struct
    {
        const char* what;
        BoundBox first, second;
        bool is_line;
    } const CASES[] = {
        {"big, near", word("aaa", 0, 0, 40, 20), word("bbb", 57, 0, 90, 20), true},
        {"big, far", word("aaa", 0, 0, 40, 20), word("bbb", 58, 0, 90, 20), false},
        {"small, near", word("aaa", 0, 0, 20, 10), word("bbb", 30, 0, 50, 10), true},
        {"small, far", word("aaa", 0, 0, 20, 10), word("bbb", 31, 0, 50, 10), false},
        {"a little lower", word("aaa", 0, 0, 40, 20), word("bbb", 45, 4, 90, 24), true},
        {"lower", word("aaa", 0, 0, 40, 20), word("bbb", 45, 5, 90, 25), false},
        {"much smaller word", word("aaa", 0, 0, 40, 20), word("bb", 45, 0, 60, 8), false},
        {"much smaller sign", word("aaa", 0, 0, 40, 20), word("b", 45, 0, 55, 8), true},
    };
    for (const auto& [what, first, second, is_line] : CASES)
        EXPECT_EQ(lines_of({second, first}).size(), is_line ? 1u : 2u) << what;
    EXPECT_THAT(lines_of({word("aaa", 0, 0, 40, 20), word("bbb", 58, 0, 90, 20)}, {}, false),
                testing::IsEmpty());
}

TEST(LineGrouping, DropsWhatIsNoText)
{
    EXPECT_THAT(lines_of({
                    word("\u2630", 0, 0, 20, 20),    // a menu icon
                    word("\u20ac", 100, 0, 120, 20), // EUR is a text
                    word("l", 0, 100, 300, 103),     // a ruled line
                    word("OK", 0, 200, 300, 400),    // a picture
                    word("twice", 0, 500, 50, 520),
                    word("twice", 0, 500, 50, 520),
                }),
                ElementsAre("\u20ac", "twice"));
    EXPECT_THROW(lines_of({word("", 0, 0, 9, 9)}), RuntimeError);
    EXPECT_THROW(LineGroupingService::create_lines(words_in_row("a"), words_in_row("b")), RuntimeError);
}

TEST(LineGrouping, FindsPhrasesBetweenPunctuation)
{
    EXPECT_THAT(phrases_of("Name : John Smith"), ElementsAre("John Smith"));
    EXPECT_THAT(phrases_of("Price ( incl . VAT ) EUR"), ElementsAre("Price ( incl . VAT )", "incl . VAT"));
    EXPECT_THAT(phrases_of("( a : b )"), ElementsAre("a : b"));
    EXPECT_THAT(phrases_of("A - B"), ElementsAre("A - B"));
    EXPECT_THAT(phrases_of("Total amount 1250"), ElementsAre("Total amount"));
    EXPECT_THAT(phrases_of("Total amount"), ElementsAre());
}

// The gaps in front of the sizes are as wide as a letter is high, or no wider than a blank.
TEST(LineGrouping, KeepsTheColumnsOfAListApart)
{
    const std::vector<BoundBox> list = {
        word("Type", 100, 0, 130, 13),  word("Size", 200, 0, 230, 13),   word("plain", 100, 40, 130, 53),
        word("text", 135, 40, 188, 53), word("1", 201, 40, 207, 53),     word("byte", 212, 40, 240, 53),
        word("Web", 100, 60, 130, 73),  word("page", 135, 60, 195, 73),  word("4", 200, 60, 208, 73),
        word("kB", 213, 60, 230, 73),   word("plain", 100, 80, 130, 93), word("text", 135, 80, 188, 93),
        word("10", 201, 80, 215, 93),   word("bytes", 220, 80, 250, 93)};
    EXPECT_THAT(lines_of(list), ElementsAre("plain text", "1 byte", "Web page", "4 kB", "plain text",
                                            "10 bytes", "Type", "Size"));

    // Amounts end at the same place, and the widest ones stand close together.
    EXPECT_THAT(
        lines_of({word("70,93", 40, 0, 80, 12), word("\u20ac", 86, 0, 94, 12), word("5,10", 150, 0, 180, 12),
                  word("\u20ac", 186, 0, 194, 12), word("1", 15, 20, 22, 32), word("109,47", 28, 20, 80, 32),
                  word("\u20ac", 86, 20, 94, 32), word("31", 104, 20, 116, 32),
                  word("777,10", 122, 20, 180, 32), word("\u20ac", 186, 20, 194, 32)}),
        ElementsAre("70,93 \u20ac", "5,10 \u20ac", "1 109,47 \u20ac", "31 777,10 \u20ac"));

    // A sentence may have a word between two columns far above and below, and blanks that differ a little.
    EXPECT_THAT(lines_of({word("Name", 100, 0, 130, 13), word("Size", 200, 0, 230, 13),
                          word("Nothing", 100, 20, 150, 33), word("to", 155, 20, 167, 33),
                          word("be", 172, 20, 194, 33), word("shown", 200, 20, 240, 33),
                          word("Sum", 100, 90, 130, 103), word("Total", 200, 90, 230, 103)}),
                ElementsAre("Nothing to be shown", "Name", "Size", "Sum", "Total"));
}

// Its heads stand in the middle, and the lines between its cells are no gaps.
TEST(LineGrouping, KeepsTheCellsOfANarrowTableApart)
{
    EXPECT_THAT(lines_of({word("All", 10, 10, 30, 19), word("our", 34, 10, 54, 19),
                          word("good", 58, 10, 86, 19), word("customers", 90, 10, 150, 19),
                          word("zip", 347, 40, 365, 49), word("credit", 390, 40, 426, 49),
                          word("01067", 338, 65, 374, 74), word("1234.56", 383, 65, 429, 74),
                          word("01069", 338, 90, 374, 99), word("80", 383, 90, 397, 99),
                          word("60200", 338, 115, 374, 124), word("0", 383, 115, 390, 124)}),
                ElementsAre("All our good customers", "zip", "credit", "01067", "1234.56", "01069", "80",
                            "60200", "0"));
}

// The digit below begins close to where the second word does.
// The upper entry ends where the first word of the lower one does.
TEST(LineGrouping, KeepsTheWordsOfAMenuEntryTogether)
{
    EXPECT_THAT(lines_of({word("Save", 34, 104, 67, 114), word("Ctrl", 278, 103, 302, 114),
                          word("Save", 34, 125, 67, 135), word("As", 72, 125, 89, 135),
                          word(".", 90, 125, 92, 135), word(".", 95, 125, 97, 135),
                          word(".", 100, 125, 102, 135), word("Shift", 235, 124, 266, 135)}),
                testing::Contains("Save As . . ."));
}

TEST(LineGrouping, KeepsTheWordsOfAButtonTogether)
{
    EXPECT_THAT(
        lines_of({word("Main", 426, 10, 456, 21), word("Street", 460, 10, 506, 21),
                  word("5", 511, 10, 518, 21), word("Add", 281, 40, 308, 51), word("row", 314, 40, 338, 51),
                  word("1", 276, 65, 282, 76), word("2", 313, 65, 320, 76)}),
        ElementsAre("Main Street 5", "Add row", "1", "2"));
}

TEST(LineGrouping, CutsALineWhereElementsEnd)
{
    std::vector<BoundBox> words = words_in_row("Save changes Discard changes");
    EXPECT_THAT(lines_of(words), ElementsAre("Save changes Discard changes"));

    BoundBox save(5, 5, 135, 35, TarvikCoreElementLabels::BUTTON_ELEMENT),
        discard(137, 5, 300, 35, TarvikCoreElementLabels::BUTTON_ELEMENT);
    EXPECT_THAT(lines_of(words, {discard, save}), ElementsAre("Save changes", "Discard changes"));
}

TEST(LineGrouping, KeepsTheCaptionsOfIconsApart)
{
    // The gap after "files" is 17 pixels: enough for a line, too much for a caption.
    std::vector<BoundBox> words = {word("My", 10, 50, 30, 70), word("files", 40, 50, 90, 70),
                                   word("Trash", 107, 50, 157, 70)};
    EXPECT_THAT(lines_of(words), ElementsAre("My files Trash"));
    BoundBox icon(63, 10, 103, 48, TarvikCoreElementLabels::ICON_ELEMENT);
    EXPECT_THAT(lines_of(words, {icon}), ElementsAre("My files", "Trash"));
}

}
}
