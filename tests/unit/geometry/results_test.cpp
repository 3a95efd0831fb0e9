/*
 * Checks how results of differing shape, from nothing to nested lists, are flattened to a list or
 * reduced to a single box, and how distances are measured.
 */
#include "tarvik/base/errors.h"
#include "tarvik/geometry/distance.h"
#include "tarvik/geometry/results.h"

#include <gmock/gmock.h>

using namespace tarvik;
using testing::ElementsAre;

TEST(Results, of_any_shape_become_a_list_or_one_box)
{
    BoundBox a(0, 0, 1, 1), b(0, 0, 2, 2), c(0, 0, 3, 3);
    EXPECT_THAT(convert_get_result_to_list(std::vector<std::vector<BoundBox>>{{a, b}, {c}}),
                ElementsAre(a, b, c));
    EXPECT_THAT(convert_get_result_to_list(b), ElementsAre(b));
    EXPECT_TRUE(convert_get_result_to_list({}).empty());

    // Empty inner lists do not count, so one box is left. Two boxes are refused rather than cut to
    // the first.
    EXPECT_EQ(convert_get_result_to_box(std::vector<std::vector<BoundBox>>{{}, {b}}), b);
    EXPECT_EQ(convert_get_result_to_box({}), std::nullopt);
    EXPECT_THROW(convert_get_result_to_box(std::vector{a, b}), ValueError);
}

TEST(Results, word_boxes_leave_out_characters)
{
    // The sizes differ because boxes compare by content, not by identifier.
    BoundBox word(0, 0, 1, 1), character(0, 0, 2, 2), line(0, 0, 9, 9);
    word.text_type = "word";
    character.text_type = "char";
    line.text_boxes = {word, character, word};
    // Repeated words are kept: two lines with two words each give four.
    EXPECT_THAT(convert_to_word_boxes({line, line}), ElementsAre(word, word, word, word));
}

TEST(Distance, plain_and_as_part_of_the_screen)
{
    EXPECT_EQ(calculate_distance({1, 1}, {4, 5}), 5.0);
    // Each axis is divided by the screen size first, so both parts are 0.1 and the root of 0.02 is
    // 0.1414.
    EXPECT_NEAR(calculate_normalized_distance({0, 0}, {192, 108}, UiSize(1920, 1080)), 0.1414, 0.0001);
}
