#include "support/fake_robot.h"
#include "support/recording_handler.h"
#include "tarvik/logging/image.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using testing::ThrowsMessage;

const Scene PAGE = Scene().button(100, 100, "Save").button(300, 100, "Save").button(100, 300, "Close");

TEST(Get, ShapesWhatItFinds)
{
    FakeRobot robot;
    robot.services->show(PAGE);
    EXPECT_EQ(std::get<BoundBox>(robot->get({.elements = {Button("Close")}})).y_min, 300);
    EXPECT_EQ(std::get<std::vector<BoundBox>>(robot->get({.elements = {Button("Save")}})).size(), 2);
    auto lists = std::get<ManyBoxes>(robot->get({.elements = {Button("Delete"), Button("Save")}}));
    EXPECT_THAT(lists, ElementsAre(IsEmpty(), testing::SizeIs(2)));
    EXPECT_EQ(robot->get({.elements = {Button("Delete")}}).index(), 0);
    EXPECT_EQ(robot->get({}).index(), 0);
}

TEST(See, NamesTheFirstElementThatIsNotAsExpected)
{
    FakeRobot robot;
    robot.services->show(PAGE);
    auto see = [&](std::vector<SearchTarget> elements, bool assert_not) {
        return
            [&robot, elements, assert_not] { robot->see({.elements = elements, .assert_not = assert_not}); };
    };
    see({Button("Save"), Button("Close")}, false)();
    see({Button("Delete")}, true)();
    EXPECT_THAT(see({Button("Save"), Text("Undo"), Text("Redo")}, false),
                ThrowsMessage<CheckCommandError>("Can't see " + Text("Undo").text_form()));
    EXPECT_THAT(see({Text("Undo"), Button("Close")}, true),
                ThrowsMessage<CheckCommandError>("See " + Button("Close").text_form()));

    EXPECT_TRUE(robot->see_any_element({.types = UIElementType::BUTTON_ELEMENT}));
    EXPECT_FALSE(robot->see_any_element({.types = UIElementType::INPUT_ELEMENT}));
    EXPECT_FALSE(robot->see_any_element({.exclude_texts = {{"Save", "Close"}}}));
    auto [texts, elements] = robot->get_raw_elements({.ui_elements = true});
    EXPECT_THAT(texts, testing::SizeIs(3)); // known from before
    EXPECT_THAT(elements, testing::SizeIs(3));
}

TEST(Wait, EndsWithTheScreenThatShowsTheElement)
{
    FakeRobot robot;
    robot.services->show(Scene());
    Screen later = robot.services->know(PAGE);
    ScopedSleep appear([&](double seconds) {
        robot.services->time.now += seconds;
        if (robot.services->time.now >= 1006)
            robot.device().screens = {later};
    });
    EXPECT_EQ(std::get<BoundBox>(robot->wait_for({.elements = {Button("Close")}, .timeout = 20})).x_min, 100);
    EXPECT_EQ(robot.services->time.now, 1006);
}

TEST(Wait, SaysWhatItMissedAndForHowLong)
{
    FakeRobot robot;
    robot.services->show(PAGE);
    const std::string save = Button("Save").text_form(), undo = Text("Undo").text_form();
    EXPECT_THAT(
        [&] {
            robot->wait_for({.elements = {Button("Save"), Text("Undo")}, .timeout = 4});
        },
        ThrowsMessage<SearchObjectError>("Search-objects " + save + " && " + undo +
                                         " not found in 4 seconds."));
    EXPECT_THAT([&] { robot->wait_until_disappear({.elements = {Button("Save")}, .timeout = 4}); },
                ThrowsMessage<SearchObjectError>("Some of the search-objects " + save +
                                                 " didn't disappear in 4 seconds"));
    EXPECT_THAT(
        [&] {
            robot->wait_for({.elements = {Text("Undo")},
                             .timeout = 0,
                             .exception_to_raise = CustomException::of_type<KeyError>()});
        },
        ThrowsMessage<KeyError>("Search-objects " + undo + " not found in 0 seconds."));
    EXPECT_THROW(robot->wait_for({.timeout = -1}), ValueError);
    EXPECT_THROW(robot->wait_until_disappear({.elements = {Area()}}), TypeError);

    EXPECT_EQ(
        robot->wait_for({.elements = {Text("Undo")}, .timeout = 0, .ignore_timeout_exception = true}).index(),
        0);
    EXPECT_EQ(robot->wait_until_disappear({.elements = {Text("Undo")}}).index(), 0);
    auto left = robot->wait_until_disappear(
        {.elements = {Button("Save")}, .timeout = 0, .ignore_timeout_exception = true});
    EXPECT_EQ(std::get<std::vector<BoundBox>>(left).size(), 2);
}

TEST(Wait, LastsNoLongerWhereTheScreenNeverSettles)
{
    FakeRobot robot;
    robot.services->show(PAGE);
    robot.services->manager().settles = false; // a spinner turns
    EXPECT_EQ(std::get<BoundBox>(robot->wait_for({.elements = {Button("Close")}, .timeout = 3})).y_min, 300);
    EXPECT_LE(robot.services->time.now, 1004);

    robot.services->time.now = 1000;
    EXPECT_THAT([&] { robot->wait_for({.elements = {Text("Undo")}, .timeout = 3}); },
                ThrowsMessage<SearchObjectError>(HasSubstr("not found in 3 seconds")));
    EXPECT_THROW(robot->wait_until_disappear({.elements = {Button("Close")}, .timeout = 3}),
                 SearchObjectError);
    EXPECT_LE(robot.services->time.now, 1008);
}

TEST(Searches, TellTheLogTheNextStep)
{
    FakeRobot robot;
    robot.services->show(
        Scene().button(100, 100, "Save").button(300, 100, "Save").text(100, 300, "Your name"));
    auto log_of = [&](const SearchTarget& searched) {
        RecordingHandler log;
        EXPECT_THROW(robot->click({.elements = {searched}}), SearchObjectError);
        return log.messages();
    };
    const auto hints = HasSubstr("that is most like");
    EXPECT_THAT(log_of(Button("Svae")), Contains(HasSubstr("that is most like 'Svae' is 'Save'")));
    EXPECT_THAT(log_of(OnTheRight(Button("Save"), Text("Your nmae"))),
                Contains(HasSubstr("that is most like 'Your nmae' is 'Your name'")));
    EXPECT_THAT(log_of(Text("Undo")), Not(Contains(hints))) << "nothing is like it";
    EXPECT_THAT(
        log_of(OnTheRight(Text("name"), Button("Save"))),
        AllOf(Contains(HasSubstr("Choose one of the 2 elements with element_index")), Not(Contains(hints))));
}

TEST(Searches, TellTheLogWhatTheScriptsOwnExceptionHides)
{
    FakeRobot robot;
    Screen screen = robot.services->show(PAGE);
    const auto own = CustomException::of_type<KeyError>();
    const SearchTarget lost = Button("Save") & Text("Undo");
    for (const std::function<void()>& search : std::vector<std::function<void()>>{
             [&] { robot->get({.elements = {lost}, .exception_to_raise = own}); },
             [&] { robot->wait_for({.elements = {lost}, .timeout = 0, .exception_to_raise = own}); },
             [&] { robot->get_by_scroll({.elements = {lost}, .exception_to_raise = own}); },
         }) {
        RecordingHandler log;
        EXPECT_THROW(search(), KeyError);
        const LogRecord& last = log.records().back();
        EXPECT_THAT(last.message, HasSubstr(" failed: "));
        ASSERT_TRUE(last.image);
        EXPECT_EQ(last.image->screen(), screen);
    }
}

TEST(ScrollSearch, ScrollsUntilTheElementComesOrThePageEnds)
{
    FakeRobot robot;
    robot.services->show(Scene());
    Screen second = robot.services->know(Scene().button(100, 500, "Next"));
    Screen third = robot.services->know(PAGE);
    std::vector<Screen> below{second, third};
    robot.device().on_call = [&](const DeviceCall&) {
        if (!below.empty()) {
            robot.device().screens = {below.front()};
            below.erase(below.begin());
        }
    };
    EXPECT_EQ(robot->get_by_scroll({.elements = {Button("Close")}}).index(), 1);
    ASSERT_THAT(robot.device().called(), ElementsAre("scroll_down", "scroll_down"));
    EXPECT_EQ(robot.device().calls[0].argument<int>(0), 4);

    robot.services->show(Scene());
    robot.device().on_call = {};
    robot.services->manager().on_wait = [&](ScreenEvent event) {
        if (event == ScreenEvent::stable_transition)
            robot.device().screens = {third};
    };
    EXPECT_EQ(robot->get_by_scroll({.elements = {Button("Close")}}).index(), 1) << "the list follows later";

    robot.device().calls.clear();
    EXPECT_THAT(
        [&] {
            robot->get_by_scroll({.elements = {Text("Undo")}, .scroll_function = ScrollOption::PAGE_DOWN});
        },
        ThrowsMessage<ScrollEndException>("Screens didn't change after scroll. Probably the end of page."));
    EXPECT_THAT(robot.device().called(), ElementsAre("press_key"));
    EXPECT_THAT([&] { robot->get_by_scroll({.elements = {Text("Undo")}, .max_scrolls = 0}); },
                ThrowsMessage<ScrollEndException>("Couldn't find the element(s) after max_scroll=0."));
    EXPECT_THAT(
        [&] {
            robot.call("get_by_scroll", {}, {{"scroll_function", 5}});
        },
        ThrowsMessage<ValueError>("Supplied scroll function is of the wrong type"));
}

// "Save" in a sentence is no button, and a button that looks like text is one only when no other comes.
TEST(ScrollSearch, PrefersAButtonFurtherOnToAText)
{
    const Scene sentence = Scene().text(40, 100, "Save your work before you go on"),
                caption = Scene(sentence).text(40, 300, "Save"), end = Scene().text(40, 100, "Imprint");
    struct Case
    {
        std::vector<Scene> pages;
        std::optional<int> top; // of what is found
        std::vector<std::string> scrolls;
    };
    for (const Case& c : std::vector<Case>{
             {{caption, end, Scene().button(40, 500, "Save")}, 500, {"scroll_down", "scroll_down"}},
             {{caption, end}, 300, {"scroll_down", "scroll_down", "scroll_up"}},
             {{sentence}, {}, {"scroll_down"}},
         }) {
        FakeRobot robot;
        std::size_t page = 0;
        robot.services->show(c.pages.front());
        robot.device().on_call = [&](const DeviceCall& call) {
            page = call.name == "scroll_down" ? std::min(page + 1, c.pages.size() - 1) : page - 1;
            robot.services->show(c.pages[page]);
        };
        if (c.top)
            EXPECT_EQ(std::get<BoundBox>(robot->get_by_scroll({.elements = {Button("Save")}})).y_min, *c.top);
        else
            EXPECT_THROW(robot->get_by_scroll({.elements = {Button("Save")}}), ScrollEndException);
        EXPECT_EQ(robot.device().called(), c.scrolls);
    }
}

TEST(ScrollSearch, WaitsBeforeItScrollsAndAtTheEndOfThePageOnly)
{
    FakeRobot robot;
    robot.services->options.set_implicit_wait(30);
    robot.services->show(Scene());
    robot.device().on_call = [&, y = 100](const DeviceCall&) mutable {
        robot.services->show(y < 600 ? Scene().button(100, y += 100, "Next") : PAGE);
    };
    const double start = robot.services->time.now;
    EXPECT_EQ(robot->get_by_scroll({.elements = {Button("Close")}}).index(), 1);
    EXPECT_THAT(robot.device().called(), testing::SizeIs(6));
    EXPECT_LT(robot.services->time.now - start, 40);

    robot.device().on_call = {};
    robot.services->manager().on_wait = [&, waits = 0](ScreenEvent event) mutable {
        if (event == ScreenEvent::stable && ++waits == 20)
            robot.services->show(Scene().button(100, 100, "Undo"));
    };
    EXPECT_EQ(robot->get_by_scroll({.elements = {Button("Undo")}}).index(), 1)
        << "more of the page came late";
}

TEST(ScrollSearch, WaitsForWhatStillMoves)
{
    FakeRobot robot;
    robot.services->options.set_implicit_wait(30);
    robot.services->show(Scene());
    std::vector<Screen> sliding_in;
    for (int x = 100; x <= 800; x += 20)
        sliding_in.push_back(robot.services->know(Scene().button(x, 100, "Close")));
    robot.device().on_call = [&](const DeviceCall&) { robot.device().screens = sliding_in; };
    EXPECT_EQ(std::get<BoundBox>(robot->get_by_scroll({.elements = {Button("Close")}})).x_min, 800);
    EXPECT_THAT(robot.device().called(), testing::SizeIs(1));
}

TEST(Checks, FailWithWhatWasExpected)
{
    FakeRobot robot;
    const Area a(0, 0, 100, 50), below(0, 60, 100, 110), right(120, 0, 220, 50);
    using Check = std::function<void(bool assert_not)>;
    struct Case
    {
        Check check;
        std::string holds_not; // the message when the check does not hold, without "Element(s) ... "
    };
    // Each check holds. With `assert_not` it fails, without the "not".
    for (const Case& c : std::vector<Case>{
             {[&](bool n) {
                  robot->check_are_inside(
                      {.elements = {a}, .container = Area(0, 0, 300, 300), .assert_not = n});
              },
              "are inside of <BoundBox"},
             {[&](bool n) {
                  robot->check_are_similar_size(
                      {.elements = {a, below}, .max_delta_x = 0, .max_delta_y = 0, .assert_not = n});
              },
              "do have similar size"},
             {[&](bool n) {
                  robot->check_have_size({.elements = {a}, .height = 50, .width = 100, .assert_not = n});
              },
              "do have expected size"},
             {[&](bool n) {
                  robot->check_have_aspect_ratio({.elements = {a}, .expected_ratio = 2, .assert_not = n});
              },
              "do have expected ratio"},
             {[&](bool n) {
                  robot->check_are_in_column(
                      {.elements = {a, below}, .anchor = LayoutAnchor::LEFT, .assert_not = n});
              },
              "are in column"},
             {[&](bool n) {
                  robot->check_are_in_row(
                      {.elements = {a, right}, .anchor = LayoutAnchor::TOP, .assert_not = n});
              },
              "are in row"},
             {[&](bool n) {
                  robot->check_are_in_columns(
                      {.elements = {a, right}, .number_of_columns = 2, .max_delta_x = 20, .assert_not = n});
              },
              "are in 2 columns"},
             {[&](bool n) {
                  robot->check_are_in_rows(
                      {.elements = {a, below}, .number_of_rows = 2, .max_delta_y = 10, .assert_not = n});
              },
              "are in 2 rows"},
             {[&](bool n) {
                  robot->check_are_in_grid({.elements = {a, right},
                                            .number_of_rows = 1,
                                            .number_of_columns = 2,
                                            .max_delta_x = 20,
                                            .max_delta_y = 0,
                                            .assert_not = n});
              },
              "are in 1x2 grid"},
             {[&](bool n) {
                  robot->check_is_positioned({.element = a,
                                              .reference = right,
                                              .direction_type = LayoutPositions::IS_LEFT_OF,
                                              .assert_not = n});
              },
              "are in specified position"},
             {[&](bool n) {
                  robot->check_are_within_distance({.first_element = a,
                                                    .second_element = below,
                                                    .max_delta_x = 100,
                                                    .max_delta_y = 10,
                                                    .assert_not = n});
              },
              "are within distance"},
             {[&](bool n) {
                  robot->check_are_intersecting({.elements = {a, Area(50, 0, 150, 50)}, .assert_not = n});
              },
              "are intersecting"},
             {[&](bool n) {
                  robot->check_elements_color(
                      {.elements = {a}, .expected_color = Color(250, 250, 250), .assert_not = n});
              },
              "do have expected color"},
         }) {
        SCOPED_TRACE(c.holds_not);
        EXPECT_NO_THROW(c.check(false));
        EXPECT_THAT([&] { c.check(true); }, ThrowsMessage<CheckCommandError>(HasSubstr(" " + c.holds_not)));
    }
    RecordingHandler log;
    robot->check_is_positioned(
        {.element = a, .reference = right, .direction_type = LayoutPositions::IS_LEFT_OF});
    robot->see_color({.expected_color = Color(250, 250, 250)});
    EXPECT_THAT(log.messages(), Contains(StartsWith("-> CheckIsPositioned direction_type=IS_LEFT_OF ")));
    EXPECT_THAT(log.messages(), Contains(AllOf(StartsWith("-> CheckColor "), EndsWith(" assert_not=False"))));
    EXPECT_THAT([&] { robot->see_color({.expected_color = Color(0, 250, 0)}); },
                ThrowsMessage<CheckCommandError>("Element is not color present"));
    EXPECT_THAT(
        [&] {
            robot->check_are_in_row({.elements = {a, below}, .anchor = LayoutAnchor::TOP});
        },
        ThrowsMessage<CheckCommandError>("Element(s) " + a.text_form() + ", " + below.text_form() +
                                         " are not in row"));
    EXPECT_THROW(robot->check_have_aspect_ratio({.elements = {a}, .expected_ratio = 2.01}),
                 CheckCommandError);
    EXPECT_THROW(robot->check_elements_color({.elements = {a}, .expected_color = Color(250, 250, 251)}),
                 CheckCommandError);
    robot->check_elements_color(
        {.elements = {a}, .expected_color = Color(248, 250, 251), .threshold = Color(2, 2, 2)});
}

}
}
