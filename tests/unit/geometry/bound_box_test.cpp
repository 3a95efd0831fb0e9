/*
 * Checks the box that carries a piece of recognised text, from comparing and hashing to reading,
 * writing, printing and merging. Equality covers place, label, text and nested boxes, but not the
 * score, the identifier or the notes around them. Plain JSON drops the identifier while transfer
 * between processes keeps it. Merging words builds a line whose boxes keep their gaps, from which
 * the plain text decides where blanks belong.
 */
#include "tarvik/geometry/bound_box.h"
#include "tarvik/geometry/plain_text.h"
#include "tarvik/record/transfer.h"
#include "tarvik/text/regex.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using Labels = TarvikCoreElementLabels;

// Makes a square of 20 pixels with a score of 0.5, the numbers on which the expected edges and
// heights below rest.
BoundBox word(int x_min, int y_min, const std::string& text)
{
    BoundBox box(x_min, y_min, x_min + 20, y_min + 20, Labels::TEXT_ELEMENT, 0.5);
    box.text = text;
    box.text_type = "word";
    return box;
}

// Caches on disk are keyed by these bytes.
TEST(BoundBox, ComparableTextAndItsHashAreFixed)
{
    BoundBox box = word(10, 20, "abc");
    // The keys are sorted, and the score is left out. A change in the spacing or the order of keys
    // would change the hash and with it the cache keys.
    EXPECT_EQ(box.model_dump_json_comparable(),
              R"({"label": "text", "text": "abc", "text_boxes": [], )"
              R"("text_type": "word", "x_max": 30, "x_min": 10, "y_max": 40, "y_min": 20})");
    EXPECT_EQ(box.sha1_hash(), "8ae543ef8225ce9fe21373ca087ece7d69984df4");
    box.text = "\"é😀";
    // Characters outside ASCII are escaped, those beyond 16 bits as two surrogates, so the hashed
    // text is pure ASCII.
    EXPECT_THAT(box.model_dump_json_comparable(), testing::HasSubstr(R"("text": "\"\u00e9\ud83d\ude00")"));
}

TEST(BoundBox, EqualityIsAboutWhatStandsThere)
{
    BoundBox a = word(10, 20, "abc"), b = word(10, 20, "abc");
    // From here to the notes, b is changed only in fields that equality must ignore.
    b.score = 1;
    b.or_index = 2;
    b.icon_info = IconInfo{IconCategory::CHECK, 1};
    b.extra_data = {{"page_line", "h"}};
    EXPECT_NE(a.identifier, b.identifier);
    EXPECT_EQ(a, b);
    // Equal boxes need equal hashes, or unordered containers would hold both.
    EXPECT_EQ(std::hash<BoundBox>()(a), std::hash<BoundBox>()(b));
    // Against an Area only the coordinates count, which is why b still equals it after its label
    // has changed.
    EXPECT_EQ(a, Area(10, 20, 30, 40));
    b.label = Labels::BUTTON_ELEMENT;
    EXPECT_NE(a, b);
    EXPECT_EQ(b, Area(10, 20, 30, 40));
    b = a;
    b.text_boxes = {word(10, 20, "a")};
    EXPECT_NE(a, b);
}

// The boxes of a picture end with the ink.
TEST(BoundBox, HasThePlainTextOfItsPage)
{
    // Keeps the height of 20 and moves only the right edge, so that the gaps between words can be
    // set exactly.
    auto at = [](int x_min, int x_max, const std::string& text) {
        BoundBox box = word(x_min, 0, text);
        box.x_max = x_max;
        return box;
    };
    // The gaps around the point are 2 pixels and vanish, while the 6 before the currency sign
    // become a blank.
    EXPECT_EQ(
        plain_text(merge_bboxes({at(0, 30, "140"), at(32, 34, "."), at(36, 56, "97"), at(62, 70, "€")})),
        "140.97 €");
    // The colon joins the word before it across 5 pixels, and the 12 behind it make a blank.
    EXPECT_EQ(plain_text(merge_bboxes({at(0, 60, "Total"), at(65, 69, ":"), at(81, 94, "0"), at(98, 102, "."),
                                       at(106, 137, "00")})),
              "Total: 0.00");
    EXPECT_EQ(
        plain_text(merge_bboxes({at(0, 40, "May"), at(48, 58, "5"), at(60, 63, ","), at(70, 110, "2027")})),
        "May 5, 2027");
    EXPECT_EQ(plain_text(merge_bboxes({at(0, 30, "tel"), at(32, 34, "."), at(40, 70, "030")})), "tel. 030");
    EXPECT_EQ(plain_text(merge_bboxes({at(0, 30, "jan"), at(31, 50, "@"), at(51, 90, "example")})),
              "jan@example");
    // Two plain words are kept apart even at a gap of one pixel; only punctuation can close a gap.
    EXPECT_EQ(plain_text(merge_bboxes({at(0, 30, "a"), at(31, 50, "b")})), "a b");
    const int height = word(0, 0, "22").height();
    // Gives 8 for the height of 20, a gap that separates words in other cases.
    const int wide = height * 2 / 5; // as in fonts whose letters are equally wide
    auto number = [&](int before, int after, const char* sign) {
        return plain_text(merge_bboxes({at(0, 20, "22"), at(20 + before, 22 + before, sign),
                                        at(22 + before + after, 60 + before + after, "60")}));
    };
    // Equally wide gaps on both sides come from the font, so the number stays whole. With no gap
    // before the sign and 8 pixels behind it, as in the comma case below, the sign ends a word and
    // a blank follows.
    EXPECT_EQ(number(wide, wide, "."), "22.60");
    EXPECT_EQ(number(wide, height / 5, ","), "22,60");
    EXPECT_EQ(number(0, height / 4, "."), "22.60");
    EXPECT_EQ(number(0, wide, ","), "22, 60");
    // The same gaps around a hyphen do count, as it is no decimal sign.
    EXPECT_EQ(number(wide, wide, "-"), "22 - 60");
    const std::vector<BoundBox> words{at(0, 30, "7"), at(31, 33, "-"), at(34, 60, "8")};
    // The added box repeats two of the words, yet each word is read only once.
    EXPECT_EQ(
        plain_text(merge_bboxes(words, {.additional_text_boxes = {merge_bboxes({words[1], words[2]})}})),
        "7-8");
    BoundBox noted = at(32, 34, "-");
    // The mark outweighs the gap of 2 pixels, which alone is no proof of a blank.
    noted.extra_data.set(FOLLOWS_BLANK, true);
    EXPECT_EQ(plain_text(merge_bboxes({at(0, 30, "a"), noted})), "a -");
    BoundBox own = merge_bboxes({at(0, 30, "a"), at(31, 50, ".")});
    // Text that was set by hand differs from what the words would give, and it is kept as it
    // stands.
    own.text = "Save . as";
    EXPECT_EQ(plain_text(own), "Save . as");
}

TEST(BoundBox, WrittenFormIsReadBackWithItsMatch)
{
    BoundBox line = merge_bboxes({word(40, 0, "Total:"), word(70, 2, "15 €")});
    // The pattern is searched in the text of this very line, so the match has to be made after
    // merging.
    line.regex_match = std::make_shared<RegexMatch>(*Regex(R"((\d+) )").search(line.text));
    line.icon_info = IconInfo{IconCategory::SQUARE, 0.25};
    std::string json = to_json(line);
    EXPECT_THAT(json, testing::StartsWith(
                          R"({"x_min": 40, "y_min": 0, "x_max": 90, "y_max": 22, "label": "text", )"
                          R"("score": 0.0, "text": "Total: 15 €", "text_type": "line", "text_boxes": [{)"));
    EXPECT_THAT(
        json, testing::EndsWith(R"("regex_match": {"string": "Total: 15 €", "pattern": "(\\d+) "}, )"
                                R"("or_index": -1, "icon_info": {"category": "SQUARE", "score": 0.25}, )"
                                R"("normalized_text": "Total : 15", "regex_normalized_text": "Total : 15", )"
                                R"("regex_normalized_unicode_text": "Total : 15 € "})"));
    // The identifier is not part of the written form, so the box read back is equal but has a new
    // one. The match is written as string and pattern and searched again on reading, which is how
    // group 1 is available.
    auto read = from_json<BoundBox>(json);
    EXPECT_EQ(read, line);
    EXPECT_NE(read.identifier, line.identifier);
    EXPECT_EQ(read.regex_match->group(1), "15");
    EXPECT_EQ(read.checkbox_state(), false);
}

TEST(BoundBox, ReadsTheLegacyForm)
{
    // The legacy form nests its coordinates and allows the score as text and unknown keys. The
    // index 1 inside "extra" has to give way to the 2 of the outer "non-comparable".
    auto box = from_json<BoundBox>(R"({"##BoundBox##": 1, "box": {"xmin": 1, "ymin": 2, "xmax": 3, "ymax": 4},
        "label": "text", "score": "0.5", "ignored": 1,
        "extra": {"text": "Hello", "type": "word", "non-comparable": {"or_index": 1},
                  "boxes": [{"##BoundBox##": 1, "box": {"xmin": 1, "ymin": 2, "xmax": 2, "ymax": 4}, "label": "text", "score": 1}]},
        "non-comparable": {"or_index": 2, "icon_info": {"category": "check"}}})");
    EXPECT_EQ(box.text_form(), "<BoundBox TEXT [1, 2],[3, 4] 'Hello' .../>");
    EXPECT_EQ(box.score, 0.5);
    EXPECT_EQ(box.text_type, "word");
    EXPECT_EQ(box.text_boxes.at(0), Area(1, 2, 2, 4));
    EXPECT_EQ(box.or_index, 2);
    EXPECT_EQ(box.checkbox_state(), true);

    // A field of the current form wins over its twin in "extra", and "extra" only fills what is
    // missing, here the type.
    auto named = from_json<BoundBox>(R"({"x_min": 1, "y_min": 2, "x_max": 3, "y_max": 4, "text": "named",
                                        "extra": {"text": "extra", "type": "char"}})");
    EXPECT_EQ(named.text + named.text_type, "namedchar");
}

TEST(BoundBox, RefusesWhatIsNoBox)
{
    const char* coordinates = R"({"x_min": 1, "y_min": 2, "x_max": 3, "y_max": 4, )";
    // Each rest completes the same opened object. The last one repeats x_max, and the 0 has to be
    // noticed, since the earlier 3 would make a valid box.
    for (const char* rest :
         {R"("score": 1.5})", R"("label": "nonsense"})", R"("text_boxes": "a"})", R"("x_max": 0})"})
        EXPECT_THROW(from_json<BoundBox>(std::string(coordinates) + rest), ValueError) << rest;
    EXPECT_THROW(from_json<BoundBox>(std::string(coordinates) + R"("extra": {"boxes": "a"}})"), TypeError);
    EXPECT_THROW(
        from_json<BoundBox>(R"({"##BoundBox##": 1, "box": {"xmin": 1, "ymin": 2, "xmax": 3, "ymax": 4}})"),
        ValueError);
    EXPECT_THROW(BoundBox(0, 0, 1, 1, Labels::DEFAULT, 1.5), ValueError);
    // An unknown icon category is no reason to refuse the box, unlike an unknown label.
    EXPECT_EQ(from_json<BoundBox>(std::string(coordinates) + R"("icon_info": {"category": "none such"}})")
                  .icon_info->category,
              IconCategory::UNKNOWN);
}

TEST(BoundBox, TransferKeepsIdentifiersAndNotes)
{
    BoundBox line = merge_bboxes({word(0, 0, "a"), word(30, 0, "b")});
    line.extra_data = {{"stroke", ValueList{1, 2}}};
    // Goes through JSON text on purpose, so that identifiers, also those of nested boxes, and
    // notes must survive as text and not just in memory.
    BoundBox arrived = received<BoundBox>(parse_json(to_json(sent(line))));
    EXPECT_EQ(arrived, line);
    EXPECT_EQ(arrived.identifier, line.identifier);
    EXPECT_EQ(arrived.text_boxes.at(1).identifier, line.text_boxes.at(1).identifier);
    EXPECT_EQ(arrived.extra_data, line.extra_data);
}

TEST(BoundBox, TheOldCopyChecksAndDrawsANewIdentifier)
{
    BoundBox box = word(10, 20, "abc");
    // Has to start before the copy, because the warning about its removal goes to the error
    // stream.
    testing::internal::CaptureStderr();
    // A null leaves the label as it was, so the copy is still TEXT.
    BoundBox copy = box.copy({{"x_max", 50}, {"label", nullptr}, {"extra", ValueMap{{"text", "changed"}}}});
    // The changes are checked: 5 would lie left of x_min = 10.
    EXPECT_THROW(box.copy({{"x_max", 5}}), ValueError);
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("'copy' will be removed"));
    EXPECT_EQ(copy.text_form(), "<BoundBox TEXT [10, 20],[50, 40] 'changed' .../>");
    EXPECT_NE(copy.identifier, box.identifier);
    EXPECT_EQ(box.translate(1, 1).identifier, box.identifier);
}

TEST(BoundBox, FormatsAsDeepAsAskedFor)
{
    EXPECT_EQ(BoundBox(0, 0, 5, 5).text_form(), "<BoundBox N/A [0, 0],[5, 5] '' .../>");
    BoundBox line = merge_bboxes({word(0, 0, "a")});
    BoundBox block = merge_bboxes({line});
    // The number is the depth to which nested boxes are written out; below it they are cut to
    // dots. The debug form has no such limit and goes down to the word.
    EXPECT_EQ(block.format("1"), "<BoundBox TEXT [0, 0],[20, 20] 'a'\n"
                                 "<BoundBox TEXT [0, 0],[20, 20] 'a' .../>\n"
                                 "/>");
    EXPECT_EQ(block.debug_form(),
              "<BoundBox x_min=0 y_min=0 x_max=20 y_max=20 label=text text=a text_type=line\n"
              "    <BoundBox x_min=0 y_min=0 x_max=20 y_max=20 label=text text=a text_type=line\n"
              "        <BoundBox x_min=0 y_min=0 x_max=20 y_max=20 label=text text=a text_type=word/>\n"
              "    />\n"
              "/>");
}

TEST(BoundBox, MergesWordsToALineAndAlignsThem)
{
    BoundBox right = word(50, 0, "right"), left = word(10, 3, "left");
    // The text follows the order of the arguments, but the boxes are put in reading order. The
    // added box is kept among them without widening the line, whose left edge stays 10 and not 0.
    BoundBox line = merge_bboxes({right, left}, {.additional_text_boxes = {word(0, 0, "first")}});
    EXPECT_EQ(line.text, "right left");
    EXPECT_EQ(line, Area(10, 0, 70, 23));
    EXPECT_THAT(line.text_boxes, testing::ElementsAre(word(0, 0, "first"), left, right));
    // Without nested boxes the line takes over the score of its words; with them it stays 0.0, as
    // the written form above shows.
    EXPECT_EQ(merge_bboxes({right, left}, {.text_boxes = false}).score, 0.5);
    EXPECT_THROW(merge_bboxes({}), ValueError);

    // The first pair leaves y 30 to 40 free between the boxes and is not changed. In the second
    // pair the boxes meet at y = 30, and both are stretched to 10 to 50.
    EXPECT_THAT(align_y_coordinates({word(0, 10, ""), word(0, 40, "")}),
                testing::ElementsAre(word(0, 10, ""), word(0, 40, "")));
    EXPECT_THAT(align_y_coordinates({word(0, 30, ""), word(30, 10, "")}),
                testing::ElementsAre(Area(0, 10, 20, 50), Area(30, 10, 50, 50)));
}

}
}
