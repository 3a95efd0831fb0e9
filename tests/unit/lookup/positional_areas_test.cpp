/*
 * Checks two stages of a search relative to a reference box, each called by itself with hand-made
 * boxes on a blank screen. setup_working_area_by_reference_box cuts the screen down to one side of
 * the reference, and process_positional_object then filters and orders candidate boxes by row,
 * column or distance. The second stage does not repeat the work of the first, so a box on the
 * wrong side of the reference can remain in its results. The fixture turns the results into an
 * area or a short word of indexes, which keeps the expectations readable.
 */
#include "tarvik/lookup/positional_areas.h"

#include "tarvik/image/screen.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::HasSubstr;

// OpenCV takes rows before columns, so this is 1920 wide and 1080 high.
const Screen FULL_HD(cv::Mat::zeros(1080, 1920, CV_8UC3));
const BoundBox REFERENCE(300, 500, 400, 520); // its centre: 350, 510

using ObjectPtr = std::shared_ptr<const PositionalSearchObject>;

template <class Kind, class... Options>
ObjectPtr relative(Options... options)
{
    return std::make_shared<const Kind>(Text(), Text("Name"), options...);
}

struct Positional : testing::Test
{
    // The positions of the boxes that remain, as a word: "20" is the third, then the first.
    std::string order(const ObjectPtr& object, const std::vector<BoundBox>& boxes,
                      const std::vector<BoundBox>& texts = {})
    {
        // Hands out the boxes on the first call and nullopt on later ones, which tells the service
        // that there are no more batches. The lambda has to be mutable because is_done is its own
        // state.
        Candidates candidates = [&, is_done = false]() mutable {
            return std::exchange(is_done, true) ? std::nullopt : std::optional(boxes);
        };
        std::string order;
        // Looks each result up by equality, so the boxes of a case must differ from one another,
        // and there may be at most ten for one digit to mean one box.
        for (const BoundBox& box :
             service.process_positional_object(FULL_HD, object, REFERENCE, candidates, texts))
            order += std::to_string(std::ranges::find(boxes, box) - boxes.begin());
        return order;
    }

    Area side(const ObjectPtr& object, const BoundBox& reference = REFERENCE,
              const std::optional<BoundBox>& area = {})
    {
        return *service.setup_working_area_by_reference_box(FULL_HD, object, {reference}, area).working_area;
    }

    PositionalSearchObjectService service{"robot"};
};

TEST_F(Positional, LooksOnOneSide)
{
    // Above and Below are cut at the centre of the reference, y = 510. The sides reach 10 px into
    // it: 300 + 10 = 310 on the left, 400 - 10 = 390 on the right.
    EXPECT_EQ(side(relative<Above>()), Area(0, 0, 1920, 510));
    EXPECT_EQ(side(relative<Below>()), Area(0, 510, 1920, 1080));
    EXPECT_EQ(side(relative<OnTheLeft>()), Area(0, 0, 310, 1080));
    EXPECT_EQ(side(relative<OnTheRight>()), Area(390, 0, 1920, 1080));

    // A given area is intersected with the side. On the right, x from 390 and from 350 leaves 390
    // to 600; on the left, the side ends at 310 before the area begins at 350, so nothing is left
    // and the call throws.
    BoundBox area(350, 400, 600, 600);
    EXPECT_EQ(side(relative<OnTheRight>(), REFERENCE, area), Area(390, 400, 600, 600));
    EXPECT_THROW(side(relative<OnTheLeft>(), REFERENCE, area), WorkingAreaError);
    EXPECT_EQ(side(relative<ClosestElement>(), REFERENCE, area), area);

    // A reference that lies off the screen, before its origin or past its far corner, must still
    // give an area within the screen.
    for (const ObjectPtr& object :
         {relative<Above>(), relative<Below>(), relative<OnTheLeft>(), relative<OnTheRight>()})
        for (const BoundBox& outside : {BoundBox(-50, -50, -20, -20), BoundBox(2000, 1200, 2100, 1300)})
            EXPECT_TRUE(side(object, outside).is_inside(Area(0, 0, 1920, 1080))) << object->text_form();
}

TEST_F(Positional, NeedsOneReference)
{
    // Tells by prefix which of the two errors came. Without an error the result is empty, which
    // matches neither expectation.
    auto failure = [&](const std::vector<BoundBox>& references) -> std::string {
        try {
            service.setup_working_area_by_reference_box(FULL_HD, relative<Above>(), references, {});
        } catch (const ReferenceElementError& error) {
            return "missing: " + error.message();
        } catch (const TooManyElementsError& error) {
            return "too many: " + error.message();
        }
        return "";
    };
    EXPECT_THAT(failure({}), HasSubstr("missing: Reference element <Above"));
    EXPECT_THAT(failure({REFERENCE, REFERENCE}),
                HasSubstr("too many: Too many elements (2) found for <Text 'Name'"));
}

TEST_F(Positional, FollowsTheRow)
{
    std::vector<BoundBox> boxes{{900, 500, 950, 520},
                                {450, 490, 500, 511},
                                {600, 511, 650, 540},
                                {450, 300, 500, 310},
                                {20, 505, 60, 530}};
    // The row is sorted from left to right, by x 20, 450, 900. Box 4 stands left of the reference
    // and still remains, since sides are the matter of the working area.
    EXPECT_EQ(order(relative<OnTheRight>(), boxes), "410") << "the third begins below the centre line";
    EXPECT_EQ(order(relative<OnTheLeft>(), boxes), "014");
    // The index counts from zero in the sorted row "014", so 1 picks its second box. With the row
    // rule off, as in the next line, the boxes keep the order they came in.
    EXPECT_EQ(order(relative<OnTheLeft>(true, 1), boxes), "1");
    EXPECT_EQ(order(relative<OnTheRight>(false), boxes), "01234");
    EXPECT_EQ(order(relative<ClosestElement>(), boxes), "1");
}

// REFERENCE ends at 520.
TEST_F(Positional, TakesWhatStandsALittleLowerWhereNothingElseIsBeside)
{
    // Seen from the reference's end at 520, these overlap it by 10, 9 and 8 px. Its height is 20,
    // and half of that is just enough.
    const BoundBox lower(900, 510, 950, 540), much_lower(700, 511, 750, 541), too_low(600, 512, 640, 560);
    EXPECT_EQ(order(relative<OnTheRight>(), {too_low, lower, REFERENCE}), "1");
    EXPECT_EQ(order(relative<OnTheRight>(), {too_low, much_lower}), "");
    // The second box covers the centre line and therefore wins, although the lower one would have
    // been taken if alone.
    EXPECT_EQ(order(relative<OnTheRight>(), {lower, {800, 490, 850, 515}}), "1");
    EXPECT_EQ(order(relative<OnTheRight>(), {{900, 480, 950, 510}}), "0") << "or higher";
}

// REFERENCE goes from 500 to 520, the other lines of entries right below and above it.
TEST_F(Positional, TakesWhatStandsInTheMiddleOfAnEntryOfTwoLines)
{
    // Together with the line below, the entry spans 500 to 542 and has its middle at 521, close to
    // the 522 of the middle box. The box of_next has its centre at 534, within the second line.
    const BoundBox below(300, 526, 380, 542), above(300, 478, 380, 494), middle(900, 518, 912, 526),
        of_next(900, 531, 912, 537), dots_above(900, 491, 912, 494);
    EXPECT_EQ(order(relative<OnTheRight>(), {of_next, middle}, {below}), "1");
    // With the line above, the entry spans 478 to 520, so its middle is 499 and the box at 493 to
    // 501 belongs to it.
    EXPECT_EQ(order(relative<OnTheRight>(), {{900, 493, 912, 501}}, {above}), "0") << "from its lower line";
    EXPECT_EQ(order(relative<OnTheRight>(), {middle}), "") << "where there is but one line";
    EXPECT_EQ(order(relative<OnTheRight>(), {of_next, dots_above}, {above, below}), "") << "of other rows";
    // A box that is beside the reference itself goes before one in the middle of the entry.
    EXPECT_EQ(order(relative<OnTheRight>(), {middle, {700, 505, 712, 517}}, {below}), "1");
}

TEST_F(Positional, FollowsTheColumn)
{
    std::vector<BoundBox> boxes{
        {305, 700, 360, 720}, // left edge 5 px off, centre 18
        {303, 600, 500, 620}, // 3 px off, centre 51
        {700, 540, 760, 560}, // another column
        {330, 560, 370, 580}, // 30 px off, centre 0
    };
    using enum TableAnchor;
    struct Case
    {
        TableAnchor alignment;
        std::string below, above;
    };
    // For LEFT the nearest edge is 3 px off, so anything under 3 + 15.36 = 18.36 px stays: boxes 0
    // and 1, but not box 3 at 30 px. Below sorts them downwards and Above upwards. With DISTANCE
    // the order is the same for both.
    for (const auto& [alignment, below, above] : std::vector<Case>{
             {LEFT, "10", "01"}, // what differs by less than 15.36 px from the nearest
             {MIDDLE, "3", "3"},
             {RIGHT, "30", "03"}, // 30 and 40 px off
             {LEFT | THRESHOLD, "10", "01"},
             {RIGHT | THRESHOLD, "", ""},     // nothing within 19.2 px
             {MIDDLE | DISTANCE, "30", "30"}, // then the column of the nearest
             {NONE, "0123", "0123"},
         }) {
        SCOPED_TRACE(printed(alignment));
        EXPECT_EQ(order(relative<Below>(alignment), boxes), below);
        EXPECT_EQ(order(relative<Above>(alignment), boxes), above);
    }
}

TEST_F(Positional, GoesOnWhereOnlyTheReferenceWasFound)
{
    // Batches are taken from the back, so the reference comes alone first. It is dropped as its
    // own neighbour, and the service must then ask for the next batch instead of ending with
    // nothing.
    std::vector<std::vector<BoundBox>> lists{{{410, 500, 450, 520}}, {REFERENCE}};
    Candidates candidates = [&]() -> std::optional<std::vector<BoundBox>> {
        if (lists.empty())
            return {};
        auto next = lists.back();
        lists.pop_back();
        return next;
    };
    auto found =
        service.process_positional_object(FULL_HD, relative<ClosestElement>(), REFERENCE, candidates);
    EXPECT_THAT(found, testing::ElementsAre(Area(410, 500, 450, 520)));
}

}
}
