/*
 * Checks the arithmetic of areas and points and the order in which areas are read. An area is
 * never empty, so each way of making one ends in the same check. Reading order goes by tops first,
 * but tops that lie near each other count as one line, which is then read from left to right.
 */
#include "tarvik/geometry/reading_order.h"

#include <gmock/gmock.h>
#include <random>

namespace tarvik {
namespace {

TEST(Area, RefusesEmptyRectanglesHoweverTheyAreMade)
{
    // Looks only at the first problem reported, so each case is made to fail on one axis before
    // the other matters.
    auto message_of = [](auto make) -> std::string {
        try {
            make();
            return "accepted";
        } catch (const ValidationError& error) {
            return error.problems().at(0).message;
        }
    };
    EXPECT_EQ(message_of([] { Area(5, 9, 5, 9); }), "x_min=5 must be less than x_max=5");
    EXPECT_EQ(message_of([] { Area::from_points({1, 7}, {3, 7}); }), "y_min=7 must be less than y_max=7");
    EXPECT_EQ(message_of([] {
                  // The areas touch at x = 10, so the common part would have no width. Callers who
                  // expect this have to use overlap, which gives nullopt instead of throwing.
                  Area(0, 0, 10, 10).intersection({10, 0, 20, 10});
              }),
              "x_min=10 must be less than x_max=10");
    EXPECT_EQ(message_of([] { from_json<Area>(R"({"x_min": 4, "y_min": 0, "x_max": 3, "y_max": 1})"); }),
              "x_min=4 must be less than x_max=3");
    EXPECT_THROW(from_json<Area>(R"({"x_min": 0.5, "y_min": 0, "x_max": 3, "y_max": 1})"), ValueError);
    EXPECT_THROW(from_json<Area>(R"({"x_min": 0, "y_min": 0, "x_max": 3})"), ValueError);
    EXPECT_THROW(UiSize(3, 0), ValueError);
}

TEST(Area, TouchingAreasIntersectButShareNothing)
{
    Area left(0, 0, 10, 10), right(10, 0, 20, 10);
    // Sharing an edge counts as intersecting unless the strict form is asked for with true;
    // is_inside follows the same rule for an area within itself.
    EXPECT_TRUE(left.is_intersecting(right));
    EXPECT_FALSE(left.is_intersecting(right, true));
    EXPECT_EQ(left.iou(right), 0.0);
    EXPECT_EQ(left.overlap(right), std::nullopt);
    EXPECT_TRUE(left.is_inside(left));
    EXPECT_FALSE(left.is_inside(left, true));
    EXPECT_EQ(left.iou(left), 1.0);

    Area shifted(5, 0, 20, 10);
    // The common part is 5 by 10 = 50 and the union 100 + 150 - 50 = 200, which gives 0.25. The
    // next ratio divides the same 50 by the 100 of the left area.
    EXPECT_EQ(left.iou(shifted), 0.25);
    EXPECT_EQ(left.area_inside_to_full_ratio(shifted), 0.5);
    EXPECT_EQ(left.axes_inside_to_reference_ratio(shifted), std::pair(0.5, 1.0));
    // Both ratios are 0 although the heights agree fully, because nothing is shared along x.
    EXPECT_EQ(left.axes_inside_to_reference_ratio(right), std::pair(0.0, 0.0));
}

TEST(Area, MiddlesAndScaledPointsRoundEachTheirWay)
{
    EXPECT_EQ(Area(0, 0, 5, 5).center_point(), (Point{2, 2}));
    // Middles round down, so -2.5 becomes -3. Scaling a point cuts towards zero instead: -3 * 0.5
    // is -1.5 and becomes -1.
    EXPECT_EQ(Area(-5, -5, 0, 0).center_point(), (Point{-3, -3}));
    EXPECT_EQ((Point{3, 4} * 0.5), (Point{1, 2}));
    EXPECT_EQ((Point{-3, 4}.scale(0.5, 2)), (Point{-1, 8}));
    EXPECT_EQ((Point{1, 1}.distance_to({4, 5})), 5);
    EXPECT_EQ(Area(10, 20, 110, 60).text_form(), "<Area [10, 20],[110, 60]/>");
}

std::vector<int> left_edges(std::vector<Area> areas)
{
    std::vector<int> edges;
    for (const Area& area : in_reading_order(std::move(areas)))
        edges.push_back(area.x_min);
    return edges;
}

TEST(ReadingOrder, TakesAreasWithNearTopsAsOneLine)
{
    using testing::ElementsAre;
    // Tops run from 98 to 102, and a difference of 4 is still one line, so only the left edges
    // count.
    EXPECT_THAT(left_edges({{50, 100, 60, 110}, {10, 102, 20, 110}, {30, 98, 40, 110}}),
                ElementsAre(10, 30, 50));
    // Tops 96 and 103 are too far apart, so 30 comes before 10 in spite of its left edge. The area
    // at 50 is near both and follows by its left edge.
    EXPECT_THAT(left_edges({{50, 100, 60, 110}, {10, 103, 20, 110}, {30, 96, 40, 110}}),
                ElementsAre(30, 10, 50));
    EXPECT_THAT(left_edges({{1, 106, 60, 110}, {90, 100, 95, 110}}), ElementsAre(90, 1));
    // With equal corners at the top left, the smaller right edge decides.
    EXPECT_TRUE(reads_before({0, 0, 5, 5}, {0, 0, 6, 5}));
}

// Tops that drift by less than the tolerance give circles: a before b before c before a.
TEST(ReadingOrder, LosesNothingOnSlantedLinesAndIsStable)
{
    // The fixed seed gives the same areas on every run, so a failure can be repeated.
    std::mt19937 random(7);
    std::vector<Area> areas;
    for (int i = 0; i < 2000; ++i) {
        int x = static_cast<int>(random() % 1900), y = static_cast<int>(random() % 60);
        areas.emplace_back(x, y, x + 10, y + 8);
    }
    auto sorted = in_reading_order(areas);
    EXPECT_THAT(sorted, testing::UnorderedElementsAreArray(areas));
    // Sorting a sorted list must change nothing, even where the comparison has no consistent order
    // to offer.
    EXPECT_EQ(in_reading_order(sorted), sorted);
}

}
}
