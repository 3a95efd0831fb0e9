/*
 * Runs the lookup of screen elements against fake services, from a single search to waiting and
 * validation. A test queues scenes as coming captures, the services search them, and the cross
 * validation compares a found box with a newer capture before trusting its position. Time is faked
 * too: sleeps are recorded in services.time.slept, which shows whether and how long a call waited.
 * Captures are used up as a test proceeds, so the scenes must be set before each call.
 */
#include "tarvik/lookup/lookup_service.h"

#include "support/fake_services.h"
#include "support/recording_handler.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Only the button depends on x; the text stays, so a moving form changes in one place.
Scene form(int x)
{
    return Scene().button(x, 100, "Save").text(40, 300, "Ready");
}

struct Lookup : testing::Test
{
    // Each capture shows the next scene; the last one stays.
    void show(const std::vector<Scene>& scenes)
    {
        std::vector<Screen> screens;
        for (const Scene& scene : scenes)
            screens.push_back(services.know(scene));
        services.device().screens = screens;
    }

    // Returns the message when the screen does not settle, or an empty string on success. Other
    // exceptions pass through.
    std::string failure(const std::function<void()>& action)
    {
        try {
            action();
            return "";
        } catch (const ScreenNotStableError& error) {
            return error.message();
        }
    }

    FakeServices services;
    const SearchTarget save = Button("Save"), missing = Text("Nowhere");
};

TEST_F(Lookup, NamesWhatItFoundInstead)
{
    // No text here matches exactly: two targets are part of a longer text, and one differs by the
    // spelling "recieved", which has to stay as it is.
    show({Scene().button(100, 100, "Don't Save").text(40, 300, "Order 1042 recieved")});
    RecordingHandler log(get_logger(), log_level::WARNING);
    services.lookup_service()->lookup({save, Text("Order 1042 received"), Text("Order 1042")});
    EXPECT_THAT(
        log.messages(),
        ElementsAre(
            "\t-> <Button 'Save' FindMethod.AUTO/> was found in the longer text 'Don't Save'",
            "\t-> <Text 'Order 1042 received' FindMethod.AUTO/> was not found, but the similar text 'Order "
            "1042 recieved'",
            "\t-> <Text 'Order 1042' FindMethod.AUTO/> was found in the longer text 'Order 1042 recieved'"));
    // An exact match adds no warning, so the count remains at the three from above.
    services.lookup_service()->lookup({Button("Don't Save")});
    EXPECT_THAT(log.records(), SizeIs(3));
}

TEST_F(Lookup, SearchesAgainWhatHasMoved)
{
    // The button is found at 100, but the next capture has it at 200. The search is repeated
    // there, and the third scene confirms it; position and screen both come from the later search.
    show({form(100), form(200), form(200)});
    FoundBoxes found = services.cross_validation_service()->find_and_validate_search_objects_as_list({save});
    EXPECT_THAT(found.boxes, ElementsAre(ElementsAre(Area(200, 100, 300, 130))));
    EXPECT_EQ(found.screen, form(200).screen());

    // The clock lies outside the button's box, and just the box is compared, so the first position
    // holds.
    show({form(100), form(100).text(600, 500, "12:00")});
    found = services.cross_validation_service()->find_and_validate_search_objects_as_list({save});
    EXPECT_THAT(found.boxes, ElementsAre(ElementsAre(Area(100, 100, 200, 130))))
        << "only a clock has changed";
}

TEST_F(Lookup, GivesUpOnWhatKeepsMoving)
{
    std::vector<Scene> moving;
    // Gives 35 positions from 100 to 780. The last scene would stay and count as stable, so there
    // must be more of them than the tries can use up.
    for (int x = 100; x < 800; x += 20)
        moving.push_back(form(x));
    auto tries = [&](std::optional<int> retries) {
        show(moving);
        return failure([&] {
            services.cross_validation_service()->find_and_validate_search_objects_as_list(
                {save}, {.cross_validation_retries = retries});
        });
    };
    // No value and 0 both lead to the default of 3 tries, while a negative number still gets one.
    EXPECT_EQ(tries({}), "One of results is moving couldn't pinpoint exact position after 3 tries");
    EXPECT_EQ(tries(0), "One of results is moving couldn't pinpoint exact position after 3 tries");
    EXPECT_EQ(tries(-5), "One of results is moving couldn't pinpoint exact position after 1 tries");

    // Without validation the first position is accepted, so the same moving scenes raise no error.
    services.cross_validation_service()->enabled = false;
    EXPECT_EQ(tries({}), "");
}

TEST_F(Lookup, TakesAreasWithoutASearch)
{
    services.device().screens = {Scene().screen()}; // nobody knows what is on it
    BoundBox box(1, 2, 3, 4, TarvikCoreElementLabels::BUTTON_ELEMENT);
    // The targets are already positions, so they come back at once despite the time-out of 30. The
    // BoundBox keeps its label, and the plain Area is given AREA_TYPE_BOX.
    auto [screen, boxes] = services.lookup_service()->lookup({box, Area(5, 6, 7, 8)}, 30);
    EXPECT_THAT(boxes, ElementsAre(box, BoundBox(5, 6, 7, 8, TarvikCoreElementLabels::AREA_TYPE_BOX)));
    EXPECT_THAT(services.time.slept, IsEmpty());
}

TEST_F(Lookup, SearchesOnceWithoutATimeOut)
{
    show({form(100)});
    // A missing target leaves an empty optional in its place, so results keep the order of the
    // targets.
    EXPECT_THAT(services.lookup_service()->lookup({save, missing}).second,
                ElementsAre(Area(100, 100, 200, 130), std::nullopt));
    // Half of the combination is on the screen, which is not enough for an "and". The call below
    // passes true as its last argument and gets an empty list instead of the exception.
    EXPECT_THROW(services.lookup_service()->lookup({save, missing.object() & save.object()}),
                 AndElementError);
    EXPECT_THAT(services.lookup_service()->lookup_as_list({missing.object() & save.object()}, 0, true).boxes,
                ElementsAre(IsEmpty()));
    EXPECT_THAT(services.time.slept, IsEmpty());
}

TEST_F(Lookup, WaitsForEverything)
{
    Scene empty;
    show({empty, empty, empty, form(100)});
    // No time-out is passed to the lookup below, so the implicit wait is what carries it over the
    // three empty scenes.
    services.options.set_implicit_wait(10);
    EXPECT_THAT(services.lookup_service()->lookup({save, Text("Ready")}).second,
                Each(testing::Ne(std::nullopt)));
    EXPECT_FALSE(services.time.slept.empty());

    // The wait above has left its sleeps in the list, which would spoil the exact comparison
    // below.
    services.time.slept.clear();
    show({form(100)});
    EXPECT_THAT(services.lookup_service()->lookup_as_list({save, missing}, 5).boxes,
                ElementsAre(SizeIs(1), IsEmpty()))
        << "the error shall name what is missing";
    // After two sleeps 4 of the 5 seconds are gone, so a third follows and the wait ends at 6.
    EXPECT_THAT(services.time.slept, ElementsAre(2, 2, 2)) << "the time-out counts only after a look";
}

TEST_F(Lookup, LooksAgainAtAScreenWhoseElementsMoved)
{
    // While the form is searched it moves; then it stands where it stood at first.
    show({form(100), form(160), form(220), form(280), form(340), form(400), form(100)});
    EXPECT_THAT(services.lookup_service()->lookup_as_list({save}, 10).boxes, ElementsAre(SizeIs(1)));
}

TEST_F(Lookup, WaitsUntilSomethingIsGone)
{
    // The absence of one target is not enough: "missing" is gone from the start, yet the wait goes
    // on while the button is visible. Success leaves the boxes unset, and a time-out gives a list
    // with one empty entry.
    auto wait = [&](std::vector<Scene> scenes) {
        show(scenes);
        return DisappearElementCondition("fake-1", services.image_collector_service(),
                                         services.cross_validation_service(), {save, missing})
            .evaluate_in_cycle(5)
            .boxes;
    };
    EXPECT_EQ(wait({form(100), form(100), form(100), Scene()}), std::nullopt);
    EXPECT_THAT(wait({form(100)}), testing::Optional(ElementsAre(IsEmpty())));
}

TEST_F(Lookup, LetsADerivedServiceWaitInItsOwnWay)
{
    // Looks once and ignores the seconds it is given.
    struct Impatient : SeeElementCondition
    {
        using SeeElementCondition::SeeElementCondition;
        ConditionResult evaluate_in_cycle(double) override { return one_evaluation(); }
    };
    struct ImpatientLookup : LookUpService
    {
        using LookUpService::LookUpService;
        // lookup_as_list obtains its condition from this virtual method, so replacing it changes
        // the waiting without touching the lookup itself. The absence of sleeps under a time-out
        // of 60 proves that the override is used.
        std::unique_ptr<BaseCondition> see_condition(const std::vector<SearchTarget>& objects) const override
        {
            return std::make_unique<Impatient>(robot_id(), image_collector_, cross_validation_, objects);
        }
    };
    show({form(100)});
    ImpatientLookup lookup("fake-1", services.image_collector_service(), services.cross_validation_service(),
                           services.options);
    EXPECT_THAT(lookup.lookup_as_list({missing}, 60).boxes, ElementsAre(IsEmpty()));
    EXPECT_THAT(services.time.slept, IsEmpty());
}

TEST_F(Lookup, FindsFreeSpaceThatStaysFree)
{
    show({form(100)});
    auto [screen, space] = services.cross_validation_service()->find_and_validate_empty_space({});
    EXPECT_EQ(space.label, TarvikCoreElementLabels::EMPTY_SPACE);

    std::vector<Screen> flickering;
    for (int i = 0; i < 12; ++i) {
        // Each screen has its own shade and thus its own hash, so it has to be stored separately
        // as a known screen without elements. The whole area changes between captures, which makes
        // any free space invalid, and twelve screens outlast the three tries.
        flickering.emplace_back(cv::Mat(100, 100, CV_8UC3, cv::Scalar(i, i, i)));
        services.recognition_service()->state()->store(flickering.back().sha1(), {true, true, {}, {}});
    }
    services.device().screens = flickering;
    EXPECT_EQ(failure([&] { services.cross_validation_service()->find_and_validate_empty_space({}); }),
              "Couldn't find empty space after 3 tries, due to moving elements.");
}

}
}
