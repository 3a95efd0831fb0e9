/*
 * Checks how LineGroupingService::create_lines joins word boxes into lines, judging by their
 * positions, by the elements around them and, in two tests, by the pixels of a picture. Words are
 * placed by hand, and lines_of reduces the result to texts, in which the words of a line are
 * joined by blanks. phrases_of looks one level deeper, at the text boxes inside a single line.
 * Where ElementsAre is used, the order of the lines is checked as well.
 */
#include "support/word_boxes.h"
#include "tarvik/recognition/line_grouping.h"

#include <gmock/gmock.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::IsSupersetOf;

// The screen size stays fixed at 1920 by 1080, so the cases differ only in the words, the elements
// and the flag for unmatched words.
std::vector<std::string> lines_of(const std::vector<BoundBox>& words,
                                  const std::vector<BoundBox>& elements = {},
                                  bool return_unmatched_words = true)
{
    return texts_of(
        LineGroupingService::create_lines(words, elements, return_unmatched_words, UiSize(1920, 1080)));
}

std::vector<std::string> phrases_of(const std::string& text)
{
    // The row has to come back as exactly one line, because the phrases are read from that line
    // alone. Should no line come back, at(0) throws instead of reading past the end.
    std::vector<BoundBox> lines = LineGroupingService::create_lines(words_in_row(text));
    EXPECT_EQ(texts_of(lines), std::vector{text});
    std::vector<std::string> phrases;
    // Boxes of another type, such as single words, are passed over, so an empty result means that
    // the line holds no phrase of its own.
    for (const BoundBox& box : lines.at(0).text_boxes)
        if (box.text_type == "line")
            phrases.push_back(box.text);
    return phrases;
}

TEST(LineGrouping, JoinsWordsThatStandTogether)
{
    // The first pairs straddle the limits. At a height of 20, a gap of 17 (40 to 57) joins and 18
    // does not; at a height of 10, a gap of 10 joins and 11 does not, so the limit does not grow
    // in proportion to the height. An offset of 4 pixels still counts as the same row, 5 does not.
    struct
    {
        const char* what;
        // In the last two cases a box 8 high stands beside one 20 high. Two letters of that size
        // are refused, a single one is accepted as a sign.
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
    // The second word goes in first, so a result cannot rest on the input being sorted. A pair
    // that is not joined comes back as two lines.
    for (const auto& [what, first, second, is_line] : CASES)
        EXPECT_EQ(lines_of({second, first}).size(), is_line ? 1u : 2u) << what;
    // The pair "big, far" again: words that joined nothing are now dropped, which leaves no line
    // at all.
    EXPECT_THAT(lines_of({word("aaa", 0, 0, 40, 20), word("bbb", 58, 0, 90, 20)}, {}, false),
                testing::IsEmpty());
}

TEST(LineGrouping, DropsWhatIsNoText)
{
    // Six words go in and two come out. The shapes that are refused are 300 by 3 pixels for one
    // letter and 300 by 200 for two. The equal boxes for "twice" count once.
    EXPECT_THAT(lines_of({
                    word("\u2630", 0, 0, 20, 20),    // a menu icon
                    word("\u20ac", 100, 0, 120, 20), // EUR is a text
                    word("l", 0, 100, 300, 103),     // a ruled line
                    word("OK", 0, 200, 300, 400),    // a picture
                    word("twice", 0, 500, 50, 520),
                    word("twice", 0, 500, 50, 520),
                }),
                ElementsAre("\u20ac", "twice"));
    // An empty text raises an error, unlike the boxes above, which are dropped silently.
    EXPECT_THROW(lines_of({word("", 0, 0, 9, 9)}), RuntimeError);
    // The second argument is for elements; a row of words in that place is refused.
    EXPECT_THROW(LineGroupingService::create_lines(words_in_row("a"), words_in_row("b")), RuntimeError);
}

TEST(LineGrouping, FindsPhrasesBetweenPunctuation)
{
    // "Name" is a part of the line, too, but a single word is not listed as a phrase.
    EXPECT_THAT(phrases_of("Name : John Smith"), ElementsAre("John Smith"));
    // Both readings are kept: the brackets together with the word in front of them, and what they
    // enclose.
    EXPECT_THAT(phrases_of("Price ( incl . VAT ) EUR"), ElementsAre("Price ( incl . VAT )", "incl . VAT"));
    EXPECT_THAT(phrases_of("( a : b )"), ElementsAre("a : b"));
    // A dash does not part the text as a colon does, and here the phrase equals the whole line.
    EXPECT_THAT(phrases_of("A - B"), ElementsAre("A - B"));
    // The number at the end is left off, which makes the rest a phrase. In the next check the same
    // two words are the whole line, and no phrase is added.
    EXPECT_THAT(phrases_of("Total amount 1250"), ElementsAre("Total amount"));
    EXPECT_THAT(phrases_of("Total amount"), ElementsAre());
}

// The gaps in front of the sizes are as wide as a letter is high, or no wider than a blank.
TEST(LineGrouping, KeepsTheColumnsOfAListApart)
{
    // Gaps alone cannot decide here. In "plain text" the blank is 5 pixels wide (130 to 135); the
    // gap to the size is 13 after "text" (188 to 201) but only 5 after "page" (195 to 200). What
    // the rows share is the place where the sizes begin, at 200 or 201.
    const std::vector<BoundBox> list = {
        word("Type", 100, 0, 130, 13),  word("Size", 200, 0, 230, 13),   word("plain", 100, 40, 130, 53),
        word("text", 135, 40, 188, 53), word("1", 201, 40, 207, 53),     word("byte", 212, 40, 240, 53),
        word("Web", 100, 60, 130, 73),  word("page", 135, 60, 195, 73),  word("4", 200, 60, 208, 73),
        word("kB", 213, 60, 230, 73),   word("plain", 100, 80, 130, 93), word("text", 135, 80, 188, 93),
        word("10", 201, 80, 215, 93),   word("bytes", 220, 80, 250, 93)};
    // Lines joined from several words come before the words that stay single, so the heads are
    // last although they stand at the top.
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
    // All words are 9 high. The blanks of the sentence are 4 wide, while the gap from 374 to 383
    // between the cells is 9. The heads begin at 347 and 390, not at 338 and 383 like the cells,
    // so they do not share the left edges of their columns.
    EXPECT_THAT(lines_of({word("All", 10, 10, 30, 19), word("our", 34, 10, 54, 19),
                          word("good", 58, 10, 86, 19), word("customers", 90, 10, 150, 19),
                          word("zip", 347, 40, 365, 49), word("credit", 390, 40, 426, 49),
                          word("01067", 338, 65, 374, 74), word("1234.56", 383, 65, 429, 74),
                          word("01069", 338, 90, 374, 99), word("80", 383, 90, 397, 99),
                          word("60200", 338, 115, 374, 124), word("0", 383, 115, 390, 124)}),
                ElementsAre("All our good customers", "zip", "credit", "01067", "1234.56", "01069", "80",
                            "60200", "0"));
}

// A part of a value may begin where the whole of another one does, or its 1 has more room than other digits.
TEST(LineGrouping, KeepsValuesOfOneColumnWhole)
{
    // "366" begins at 102 and "248" at 103, which looks like the start of a column. But "13" ends
    // at 97, just 6 pixels before "248", and a cut there would tear the value apart.
    EXPECT_THAT(
        lines_of({word("366", 102, 40, 128, 53), word(",", 129, 40, 132, 53), word("06", 133, 40, 151, 53),
                  word("13", 81, 66, 97, 79), word("248", 103, 66, 129, 79), word(",", 130, 66, 133, 79),
                  word("11", 135, 66, 150, 79), word("39", 111, 92, 128, 105), word(",", 129, 92, 132, 105),
                  word("54", 134, 92, 151, 105)}),
        ElementsAre("366 , 06", "13 248 , 11", "39 , 54"));
    // Days begin at 166 and years at 199 in each row, as columns would. The room around the month
    // changes from row to row: 2 pixels before and 3 after "11", but 5 before and 1 after "6".
    EXPECT_THAT(
        lines_of({word("14", 166, 12, 179, 21), word(".", 179, 12, 181, 21), word("11", 183, 12, 193, 21),
                  word(".", 196, 12, 198, 21), word("2029", 199, 12, 225, 21), word("17", 166, 32, 179, 41),
                  word(".", 179, 32, 181, 41), word("6", 186, 32, 192, 41), word(".", 193, 32, 195, 41),
                  word("2023", 199, 32, 225, 41), word("18", 166, 52, 179, 61), word(".", 179, 52, 181, 61),
                  word("11", 183, 52, 193, 61), word(".", 196, 52, 198, 61), word("2021", 199, 52, 225, 61)}),
        ElementsAre("14 . 11 . 2029", "17 . 6 . 2023", "18 . 11 . 2021"));
    // In both rows "351" ends at 135 and the next part begins at 144, a gap of 9 at a height of 10
    // that still belongs to the number. The gaps of 49 and 46 pixels before 250 do part the
    // columns.
    EXPECT_THAT(
        lines_of({word("+", 80, 40, 88, 50), word("49", 89, 40, 107, 50), word("351", 112, 40, 135, 50),
                  word("1834631", 144, 40, 201, 50), word("792", 250, 40, 275, 50), word("+", 80, 64, 88, 74),
                  word("49", 89, 64, 107, 74), word("351", 112, 64, 135, 74),
                  word("1662944", 144, 64, 204, 74), word("290", 250, 64, 276, 74)}),
        ElementsAre("+ 49 351 1834631", "+ 49 351 1662944", "792", "290"));
    // With a single row there are no neighbours to compare. The gaps grow from 3 to 9 and then 16
    // pixels at a height of 18, and the number has to stay whole.
    EXPECT_THAT(lines_of({word("+", 125, 0, 139, 18), word("49", 142, 0, 171, 18),
                          word("351", 180, 0, 220, 18), word("1944172", 236, 0, 342, 18)}),
                ElementsAre("+ 49 351 1944172"));
}

// Their borders leave no more room than a letter has. One column ends at the right, the next begins at the
// left.
TEST(LineGrouping, KeepsTightCellsApart)
{
    // Blanks inside the dates are 5 pixels wide, the gaps between the cells 9 or 10 in the upper
    // row. The first amounts share their left edge at 139 and the second ones their right edge at
    // 220, so both kinds of alignment count.
    EXPECT_THAT(
        lines_of({word("28", 62, 12, 75, 22), word("Feb", 80, 12, 96, 22), word("2024", 101, 12, 129, 22),
                  word("411,40", 139, 12, 175, 22), word("221,99", 184, 12, 220, 22),
                  word("31", 62, 31, 75, 41), word("Dec", 80, 31, 96, 41), word("2026", 101, 31, 129, 41),
                  word("6,42", 139, 31, 163, 41), word("7,37", 196, 31, 220, 41)}),
        ElementsAre("28 Feb 2024", "31 Dec 2026", "411,40", "221,99", "6,42", "7,37"));
}

// Nothing but the lines between the cells parts these amounts. A text cursor parts nothing, nor does the
// border of a single field.
TEST(LineGrouping, CutsALineAtTheBordersOfCells)
{
    // The gaps between the four words are all 5 pixels wide, so their positions alone give no
    // reason for a cut.
    const std::vector<BoundBox> words = {word("80", 10, 10, 24, 20), word("12", 29, 10, 43, 20),
                                         word("75", 48, 10, 62, 20), word("93", 67, 10, 81, 20)};
    cv::Mat picture(60, 100, CV_8UC3, cv::Scalar::all(255));
    // The picture is captured by reference, so each call sees what has been drawn up to then. The
    // steps below build on each other and cannot be reordered.
    auto texts = [&] {
        return texts_of(
            LineGroupingService::create_lines(words, {}, true, UiSize(1920, 1080), words, picture));
    };
    // This line lies in the gap from 24 to 29 but reaches just 3 pixels beyond the words at either
    // end, so it passes for a text cursor.
    cv::line(picture, {26, 7}, {26, 23}, cv::Scalar::all(0));
    EXPECT_THAT(texts(), ElementsAre("80 12 75 93"));
    // Lighter than the cursor, but it runs on to the bottom edge at 59, far beyond the words, and
    // so it parts "12" from "75".
    cv::line(picture, {45, 7}, {45, 59}, cv::Scalar::all(200));
    EXPECT_THAT(texts(), ElementsAre("80 12", "75 93"));
    // The background now differs on the two sides of the border at 64, which still has to be found
    // in the gap from 62 to 67.
    cv::rectangle(picture, {64, 0}, {99, 59}, cv::Scalar(200, 80, 0), cv::FILLED); // a selected cell
    cv::line(picture, {64, 0}, {64, 59}, cv::Scalar::all(0), 2);
    EXPECT_THAT(texts(), ElementsAre("80 12", "75", "93"));
}

// Below and above, the second part of the amount stands beside a name, too, but that is in another cell.
TEST(LineGrouping, KeepsAmountsOfTightCellsWhole)
{
    // "904" begins at 97 just like "231" and "356", which speaks for a column there, and "74" is
    // as close to "Clark" as to "904", 5 pixels each. The border drawn at 69 shows which of the
    // two gaps is the real one.
    const std::vector<BoundBox> words = {word("Baker", 22, 10, 67, 22), word("231", 97, 10, 127, 22),
                                         word("Clark", 25, 30, 67, 42), word("74", 72, 30, 92, 42),
                                         word("904", 97, 30, 127, 42),  word("Davis", 24, 50, 67, 62),
                                         word("356", 97, 50, 127, 62)};
    cv::Mat picture(72, 140, CV_8UC3, cv::Scalar::all(255));
    for (int x : {18, 69, 130})
        cv::line(picture, {x, 0}, {x, 71}, cv::Scalar::all(170));
    // The names are left out of the check, so it does not matter here in which lines they come
    // back.
    EXPECT_THAT(
        texts_of(LineGroupingService::create_lines(words, {}, true, UiSize(1920, 1080), words, picture)),
        IsSupersetOf({"74 904", "231", "356"}));
}

// The digit below begins close to where the second word does.
// The upper entry ends where the first word of the lower one does.
TEST(LineGrouping, KeepsTheWordsOfAMenuEntryTogether)
{
    // Each dot is a word of its own, hence the blanks between them in the expected text. Contains
    // leaves open how the shortcuts are grouped.
    EXPECT_THAT(lines_of({word("Save", 34, 104, 67, 114), word("Ctrl", 278, 103, 302, 114),
                          word("Save", 34, 125, 67, 135), word("As", 72, 125, 89, 135),
                          word(".", 90, 125, 92, 135), word(".", 95, 125, 97, 135),
                          word(".", 100, 125, 102, 135), word("Shift", 235, 124, 266, 135)}),
                testing::Contains("Save As . . ."));
}

TEST(LineGrouping, KeepsTheWordsOfAButtonTogether)
{
    // "row" begins at 314 and the "2" below it at 313, so the left edges alone would suggest a
    // column. The gap in front of "row" is only 6 pixels (308 to 314).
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

    // The buttons are just 2 pixels apart and are handed over from right to left, yet the lines
    // come back from left to right.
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
    // The icon ends 2 pixels above the words and spans 63 to 103: it stands over "files" but ends
    // before "Trash" at 107. Its presence alone brings in the stricter limit for captions.
    BoundBox icon(63, 10, 103, 48, TarvikCoreElementLabels::ICON_ELEMENT);
    EXPECT_THAT(lines_of(words, {icon}), ElementsAre("My files", "Trash"));
}

}
}
