/*
 * Checks how single characters are put together to words, lines and text, and how recognised words
 * are taken apart into characters again. Small helpers place characters at exact pixels, since
 * gaps between them decide where a word ends and differences of their tops where a line ends.
 * Fonts, punctuation and blanks can split words further, depending on the options. The last part
 * cuts characters out by area.
 */
#include "tarvik/geometry/structured_text.h"

#include "support/message_of.h"
#include "tarvik/base/text.h"
#include "tarvik/geometry/bound_box.h"

#include <gmock/gmock.h>

namespace tarvik::structured {

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Letters of 10 pixels each way, a pixel apart; a blank leaves a gap without a character.
std::vector<Char> letters(int x, int y, const std::string& text, const std::optional<FontInfo>& font = {})
{
    std::vector<Char> chars;
    for (char letter : text) {
        if (letter != ' ')
            chars.push_back({Area(x, y, x + 10, y + 10), std::string(1, letter), 1.0, font});
        x += 11;
    }
    return chars;
}

// Takes the first list by value and appends to the copy, so the operands stay as they were.
std::vector<Char> operator+(std::vector<Char> a, const std::vector<Char>& b)
{
    a.insert(a.end(), b.begin(), b.end());
    return a;
}

std::vector<std::string> texts(const std::vector<Word>& words)
{
    std::vector<std::string> texts;
    for (const Word& word : words)
        texts.push_back(word.text);
    return texts;
}

// Sets both edges freely on a fixed height, for cases where touching or overlapping matters.
Char sign(int x_min, int x_max, const std::string& text)
{
    return {Area(x_min, 0, x_max, 10), text, 1.0, {}};
}

}

TEST(StructuredText, TakesRecognisedWordsApart)
{
    struct Case
    {
        int x_min, x_max;
        std::string text;
        std::vector<std::pair<int, int>> expected;
    };
    // The width is divided without remainder and the last character gets the rest: 10 / 3 is 3, so
    // "abc" ends with a part of 4. Each character takes at least one pixel, which is why "abcd"
    // runs past its box of 2. Characters are counted, not bytes, as the three-letter case with an
    // accent shows.
    const Case CASES[] = {
        {100, 110, "abc", {{100, 103}, {103, 106}, {106, 110}}},
        {0, 2, "abcd", {{0, 1}, {1, 2}, {2, 3}, {3, 4}}}, // narrower than its characters
        {0, 20, "žlu", {{0, 6}, {6, 12}, {12, 20}}},
        {5, 30, "x", {{5, 30}}},
        {5, 30, "", {}},
    };
    for (const Case& c : CASES) {
        BoundBox box(c.x_min, 7, c.x_max, 9, TarvikCoreElementLabels::TEXT_ELEMENT, 0.5);
        box.text = c.text;
        std::vector<std::pair<int, int>> places;
        std::string text;
        for (const Char& part : ocr_boxes_to_chars({box})) {
            places.emplace_back(part.x_min, part.x_max);
            text += part.text;
            EXPECT_EQ(part.y_min, 7);
            EXPECT_EQ(part.score, 0.5);
        }
        EXPECT_EQ(places, c.expected) << c.text;
        EXPECT_EQ(text, c.text);
    }
}

TEST(StructuredText, MakesWordsAndLines)
{
    auto chars = letters(0, 0, "Hello all") + letters(0, 3, "") + letters(0, 20, "next");
    EXPECT_THAT(texts(extract_words(chars)), ElementsAre("Hello", "all", "next"));
    EXPECT_EQ(extract_text(chars), "Hello all\nnext");

    // The tops are 0, 3 and 6. The last is only 3 below its neighbour but 6 below the first word,
    // and the first word is what counts.
    EXPECT_EQ(extract_lines(letters(0, 0, "a") + letters(30, 3, "b") + letters(60, 6, "c")).size(), 2u)
        << "a line begins anew where its first word is left, not from word to word";
    // No gaps here, so words can end only at the blank character or at punctuation. The blank is
    // dropped unless it is asked for.
    auto touching = std::vector{sign(0, 10, "a"), sign(10, 12, ","), sign(12, 22, "b"), sign(22, 24, " "),
                                sign(24, 34, "c")};
    EXPECT_THAT(texts(extract_words(touching)), ElementsAre("a,b", "c"));
    EXPECT_THAT(texts(extract_words(touching, {.split_at_punctuation = true})),
                ElementsAre("a", ",", "b", "c"));
    // A string replaces the usual punctuation, so the comma stays with its word and the "b" stands
    // alone.
    EXPECT_THAT(texts(extract_words(touching, {.split_at_punctuation = "b"})), ElementsAre("a,", "b", "c"));
    EXPECT_THAT(texts(extract_words(touching, {.keep_blank_chars = true})), ElementsAre("a,b c"));
    // A tolerance of -1 is below the gap of 0 between touching characters, so each becomes its own
    // word.
    EXPECT_THAT(texts(extract_words(touching, {.x_tolerance = -1})), ElementsAre("a", ",", "b", "c"));
}

TEST(StructuredText, KeepsFontsApartWhereAsked)
{
    FontInfo plain{"Arial", 10.0, true}, bold{"Arial-Bold", 12.0, true}, turned{"Arial", 10.0, false};
    // The third letter follows one pixel behind the second, so only the font could separate them.
    auto chars = letters(0, 0, "ab", plain) + letters(22, 0, "c", bold);
    auto words = extract_words(chars);
    ASSERT_EQ(words.size(), 1u);
    EXPECT_EQ(words[0].font_info, plain) << "the font of most letters";
    EXPECT_THAT(texts(extract_words(chars, {.extra_attrs = {"size"}})), ElementsAre("ab", "c"));
    // The direction splits a word without being asked for, unlike the size.
    EXPECT_THAT(texts(extract_words(letters(0, 0, "ab", plain) + letters(22, 0, "c", turned))),
                ElementsAre("ab", "c"));
    EXPECT_THAT(message_of<ValueError>([&] { extract_words(chars, {.extra_attrs = {"colour"}}); }),
                HasSubstr("fontname, size and upright"));
}

TEST(StructuredText, KeepsColumns)
{
    auto row = [](int y, int first, int second) { return letters(first, y, "a") + letters(second, y, "b"); };
    // One column is 10 pixels wide: x = 35 falls into column 3 and x = 100 into column 10, so both
    // "b" stand below each other.
    EXPECT_EQ(extract_text(row(0, 0, 100) + row(20, 35, 100), true), "a         b\n   a      b");
    EXPECT_EQ(extract_text(letters(0, 0, "first") + letters(60, 0, "x"), true), "first x") << "never joined";
    EXPECT_EQ(extract_text({}, true), "");
}

TEST(StructuredText, Crops)
{
    auto chars = std::vector{sign(90, 110, "a"), sign(120, 130, "b"), sign(200, 210, "c")};
    Area area(100, 0, 200, 50);
    // With true, the result is measured from the corner of the area: the first character is cut to
    // 100 to 110 and moved to 0 to 10. The last one starts at 200, where the area ends, and drops
    // out.
    auto inside = crop(chars, area, true);
    ASSERT_EQ(inside.size(), 2u);
    EXPECT_EQ(inside[0], Area(0, 0, 10, 10));
    EXPECT_EQ(crop(chars, area)[0], Area(100, 0, 110, 10));
    EXPECT_EQ(within_bbox(chars, area).size(), 2u) << "the centre of the first lies on the edge";
    // Only the last character counts as outside; the first one, which is partly covered, does not.
    EXPECT_EQ(outside_bbox(chars, area).size(), 1u);
}

}
