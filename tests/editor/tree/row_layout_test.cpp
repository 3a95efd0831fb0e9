/*
 * Checks how layouts share out a given room. Each test builds a layout from small elements, lets
 * it write one rectangle per element id into a result, and compares these with rectangles worked
 * out by hand. The elements have no text, so no font can change the numbers.
 */
#include "editor/ui/tree/row_layout.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace tarvik::editor {

namespace {

// A text without letters: 10 high on one line, and 20 when it has less room than it wants.
class Wide final : public ILayoutElement
{
public:
    Wide(int id, int least, int most) : id_(id), least_(least), most_(most) {}

    int get_min_width() const override { return least_; }
    int get_max_width() const override { return most_; }
    int get_height_for_width(int width) const override { return width < most_ ? 20 : 10; }
    void layout_elements(const QRect& place, LayoutResult& result) const override { result[id_] = place; }

private:
    const int id_, least_, most_;
};

LayoutElements elements(std::initializer_list<std::pair<int, int>> widths)
{
    LayoutElements elements;
    // The size is read before the element is added, so the ids count up from 0.
    for (const auto& [least, most] : widths)
        elements.push_back(std::make_shared<Wide>(static_cast<int>(elements.size()), least, most));
    return elements;
}

std::vector<QRect> places(const ILayoutElement& layout, const QRect& room)
{
    LayoutResult result;
    layout.layout_elements(room, result);
    std::vector<QRect> places;
    for (const auto& [id, place] : result)
        places.push_back(place);
    return places;
}

TEST(RowLayout, LeavesTheRestOfTheWidthToThoseThatNeedIt)
{
    const HorizontalLM three(elements({{40, 40}, {80, 500}, {60, 100}}));
    // The first takes 40 and the last at most 100, so the middle one gets 300 - 40 - 100 = 160,
    // which is below its 500 and makes it 20 high.
    EXPECT_THAT(places(three, {0, 0, 300, 20}),
                ElementsAre(QRect(0, 0, 40, 10), QRect(40, 0, 160, 20), QRect(200, 0, 100, 10)));
    // The least widths add up to 180, so the row runs 80 past its room of 100.
    EXPECT_THAT(places(three, {0, 0, 100, 20}),
                ElementsAre(QRect(0, 0, 40, 10), QRect(40, 0, 80, 20), QRect(120, 0, 60, 20)))
        << "nobody gets less than the least";
}

TEST(RowLayout, StaysOnOneLineAsLongAsEverythingFits)
{
    const HybridLM two(elements({{30, 100}, {20, 50}}), 0, 3);
    // 100 + 3 + 50 is just 153.
    EXPECT_EQ(two.get_height_for_width(153), 10);
    EXPECT_THAT(places(two, {0, 0, 153, 10}), ElementsAre(QRect(0, 0, 100, 10), QRect(103, 0, 50, 10)));
    // One less than needed moves the second below the first: 10 + 3 + 10 = 23.
    EXPECT_EQ(two.get_height_for_width(152), 23);
    EXPECT_THAT(places(two, {0, 0, 152, 23}), ElementsAre(QRect(0, 0, 100, 10), QRect(0, 13, 50, 10)));
}

TEST(RowLayout, PutsIconsInTheMiddle)
{
    const HorizontalLM icon({std::make_shared<RectItem>(0, QSize(16, 16))}, 6);
    // Half of 43 - 16 = 27, rounded down, is 13.
    EXPECT_THAT(places(icon, {0, 0, 100, 43}), ElementsAre(QRect(6, 13, 16, 16)));
    EXPECT_THAT(places(icon, {0, 0, 100, 25}), ElementsAre(QRect(6, 4, 16, 13)))
        << "as much as there is room for";
}

}
}
