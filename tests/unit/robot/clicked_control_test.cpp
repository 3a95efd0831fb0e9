#include "support/fake_robot.h"
#include "support/message_of.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::HasSubstr;

// What comes of a click, by the picture that follows.
std::string outcome(const Scene& before, const SearchTarget& target, const cv::Mat& after, Wait wait = {})
{
    FakeRobot robot;
    robot.services->show(before);
    robot.device().on_call = [&](const DeviceCall&) { robot.device().screens = {Screen(after)}; };
    return message_of([&] { robot->click({.elements = {target}, .wait = wait}); });
}

cv::Mat with_mark(const Scene& scene, const cv::Rect& place, const cv::Scalar& colour = {20, 20, 20})
{
    cv::Mat picture = scene.screen().image().clone();
    picture(place).setTo(colour);
    return picture;
}

TEST(ClickedControl, HasToShowWhatTheClickDid)
{
    const Scene scene = Scene().check_box(100, 100, false).text(124, 100, "Newsletter").text(40, 300, "Paid");
    const cv::Mat same = scene.screen().image();
    const std::string fine = outcome(scene, CheckBox("Newsletter"), with_mark(scene, {105, 105, 5, 5}));
    const std::string nothing = "has changed nothing";
    EXPECT_THAT(fine, testing::Not(HasSubstr(nothing)));
    EXPECT_THAT(outcome(scene, CheckBox("Newsletter"), same), HasSubstr(nothing));
    EXPECT_THAT(outcome(scene, CheckBox("Newsletter"), with_mark(scene, {101, 101, 14, 14}, {240, 240, 240})),
                HasSubstr(nothing))
        << "the pointer is over it";
    EXPECT_EQ(outcome(scene, CheckBox("Newsletter"), with_mark(scene, {400, 200, 300, 200})), fine)
        << "it asks first";
    EXPECT_EQ(outcome(scene, CheckBox("Newsletter"), same, false), fine);
    EXPECT_EQ(outcome(scene, Text("Newsletter"), same), fine);
    EXPECT_THAT(outcome(scene, CheckBox("Paid"), same), HasSubstr("not found")) << "a mere text";
}

// The diamonds of old programs, where only the text was recognised.
TEST(ClickedControl, IsNoDiamondThatStaysEmpty)
{
    const Scene scene = Scene().text(124, 100, "Express").text(40, 300, "Paid");
    const auto diamond = [&](int filling) {
        cv::Mat picture = scene.screen().image().clone();
        const std::vector<cv::Point> corners{{106, 102}, {112, 108}, {106, 114}, {100, 108}};
        cv::fillConvexPoly(picture, corners, cv::Scalar::all(filling));
        cv::polylines(picture, corners, true, cv::Scalar::all(130));
        return picture;
    };
    const auto click = [&](int before, int after) {
        FakeRobot robot;
        robot.device().screens = {robot.services->know(scene, Screen(diamond(before)))};
        robot.device().on_call = [&](const DeviceCall&) {
            robot.device().screens = {Screen(diamond(after))};
        };
        return message_of([&] { robot->click({.elements = {RadioButton("Express")}}); });
    };
    EXPECT_THAT(click(255, 255), HasSubstr("has changed nothing"));
    EXPECT_THAT(click(255, 90), testing::Not(HasSubstr("has changed nothing")));
    EXPECT_THAT(click(90, 90), testing::Not(HasSubstr("has changed nothing"))) << "chosen already";
}

// Old programs have no other mark.
TEST(ClickedControl, MayLookPressedIn)
{
    const Scene scene = Scene().check_box(100, 100, false).text(124, 100, "Newsletter").text(40, 300, "Paid");
    const auto raised = [&](int upper, int lower) {
        cv::Mat picture = scene.screen().image().clone();
        picture(cv::Rect(100, 100, 16, 16)).setTo(cv::Scalar::all(lower));
        picture(cv::Rect(100, 100, 15, 15)).setTo(cv::Scalar::all(upper));
        picture(cv::Rect(101, 101, 14, 14)).setTo(cv::Scalar::all(178));
        return picture;
    };
    for (const bool is_pressed : {true, false}) {
        FakeRobot robot;
        robot.device().screens = {robot.services->know(scene, Screen(raised(230, 90)))};
        robot.device().on_call = [&](const DeviceCall&) {
            robot.device().screens = {Screen(is_pressed ? raised(90, 230) : raised(230, 90))};
        };
        const auto click = [&] { robot->click({.elements = {CheckBox("Newsletter")}}); };
        EXPECT_EQ(message_of(click) == "nothing was thrown", is_pressed);
    }
}

// The row of a list that is clicked gets another colour, also where its check box can't be changed.
TEST(ClickedControl, IsNoRowThatIsOnlySelected)
{
    const Scene scene =
        Scene().check_box(100, 100, false).text(124, 100, "Formulas").text(40, 300, "Details");
    const auto selected = [&](bool is_ticked) {
        cv::Mat picture = scene.screen().image().clone();
        picture(cv::Rect(90, 90, 400, 36)).setTo(cv::Scalar(228, 132, 53));
        picture(cv::Rect(100, 100, 16, 16)).setTo(cv::Scalar(240, 240, 240));
        if (is_ticked)
            picture(cv::Rect(105, 105, 6, 6)).setTo(cv::Scalar(20, 20, 20));
        picture(cv::Rect(300, 300, 300, 120)).setTo(cv::Scalar(40, 40, 40)); // what it is
        return picture;
    };
    const std::string nothing = "has changed nothing";
    EXPECT_THAT(outcome(scene, CheckBox("Formulas"), selected(true)), testing::Not(HasSubstr(nothing)));
    EXPECT_THAT(outcome(scene, CheckBox("Formulas"), selected(false)), HasSubstr(nothing));
}

// It gets another title and frame, and hides what was before it, whatever the click does.
TEST(ClickedControl, IsLookedAtOnceItsWindowIsInFront)
{
    const Scene scene = Scene().check_box(100, 100, false).text(124, 100, "Newsletter").text(40, 300, "Paid");
    for (const bool takes_click : {true, false}) {
        cv::Mat picture = with_mark(scene, {300, 200, 300, 200}, {240, 240, 240});
        FakeRobot robot;
        robot.services->show(scene);
        robot.device().on_bring_to_front = [&] {
            robot.device().screens = {Screen(picture.clone())};
            return true;
        };
        robot.device().on_call = [&](const DeviceCall& call) {
            if (call.name == "click" && takes_click)
                picture(cv::Rect(105, 105, 5, 5)).setTo(cv::Scalar(20, 20, 20));
            robot.device().screens = {Screen(picture.clone())};
        };
        const auto click = [&] { robot->click({.elements = {CheckBox("Newsletter")}}); };
        if (takes_click)
            EXPECT_NO_THROW(click());
        else
            EXPECT_THROW(click(), RuntimeError);
    }
}

TEST(ClickedControl, IsAButtonThatMayShowNothingUnlessItIsGrey)
{
    Scene scene = Scene()
                      .button(100, 200, "Save")
                      .button(300, 200, "Delete")
                      .text(40, 40, "Customer")
                      .text(40, 70, "Name");
    cv::Mat picture = scene.screen().image().clone();
    cv::Mat caption = picture(cv::Rect(305, 205, 90, 20));
    caption = caption * 0.3 + cv::Scalar(175, 175, 175);
    FakeRobot robot;
    const Screen screen = robot.services->know(scene, Screen(picture));
    robot.device().screens = {screen};
    EXPECT_NO_THROW(robot->click({.elements = {Button("Save")}}));
    EXPECT_THROW(robot->click({.elements = {Button("Delete")}}), RuntimeError);
    const BoundBox found = std::get<BoundBox>(robot->get({.elements = {Button("Delete")}}));
    EXPECT_THROW(robot->click({.elements = {found}}), RuntimeError);

    // Dots are pale by themselves. Only what can be clicked gets another colour below the pointer.
    for (const bool is_enabled : {true, false}) {
        Scene dots = Scene().button(300, 200, "...").text(40, 40, "Customer").text(40, 70, "Name");
        cv::Mat plain = dots.screen().image().clone();
        cv::Mat pale = plain(cv::Rect(305, 205, 60, 20));
        pale = pale * 0.3 + cv::Scalar(175, 175, 175);
        cv::Mat pointed_at = plain.clone();
        pointed_at(cv::Rect(300, 200, 40, 30)) -= cv::Scalar(6, 6, 6);
        FakeRobot other;
        other.device().screens = {other.services->know(dots, Screen(plain))};
        other.device().on_call = [&](const DeviceCall& call) {
            if (call.name == "move_over" && is_enabled)
                other.device().screens = {other.services->know(dots, Screen(pointed_at))};
        };
        const auto click = [&] { other->click({.elements = {Button("...")}}); };
        if (is_enabled)
            EXPECT_NO_THROW(click());
        else
            EXPECT_THROW(click(), RuntimeError);
    }

    robot.device().tooltips = {Area(300, 240, 520, 320)};
    robot.device().on_call = [&](const DeviceCall&) {
        cv::Mat with_tooltip = picture.clone();
        with_tooltip(cv::Rect(300, 240, 220, 80)).setTo(cv::Scalar(20, 20, 20));
        robot.device().screens = {Screen(with_tooltip)};
    };
    EXPECT_THROW(robot->click({.elements = {Button("Delete")}}), RuntimeError);
    robot.device().screens = {screen};
    robot.device().tooltips.clear();
    EXPECT_NO_THROW(robot->click({.elements = {Button("Delete")}})) << "a dialog";
}

TEST(ClickedControl, IsNothingThatLiesBehindAPanel)
{
    const Scene scene = Scene()
                            .text(40, 40, "Contacts")
                            .text(40, 100, "Groups")
                            .element(TarvikCoreElementLabels::INPUT_ELEMENT, 500, 92)
                            .text(500, 40, "Name");
    cv::Mat veiled = scene.screen().image().clone(), part = veiled(cv::Rect(0, 0, 400, 500));
    part = part * 0.5;
    cv::Mat after = veiled.clone();
    cv::rectangle(veiled, cv::Rect(500, 92, 200, 30), {240, 120, 20}, 2); // which has the focus first
    const auto click = [&](bool takes_click) {
        FakeRobot robot;
        robot.device().screens = {robot.services->know(scene, Screen(veiled))};
        robot.device().on_call = [&](const DeviceCall& call) {
            cv::Mat now = call.name == "click" ? after.clone() : veiled.clone();
            if (call.name == "click" && takes_click)
                now(cv::Rect(100, 200, 200, 40)).setTo(cv::Scalar(20, 20, 20));
            robot.device().screens = {Screen(now)};
        };
        return message_of([&] { robot->click({.elements = {Text("Groups")}}); });
    };
    EXPECT_THAT(click(false), HasSubstr("has changed nothing"));
    EXPECT_EQ(click(true), "nothing was thrown");
}

TEST(ClickedControl, IsNoHeadlineInAStripOfItsOwn)
{
    const Scene scene = Scene().text(110, 107, "Delete").text(40, 300, "Customer");
    const auto click_in = [&](const cv::Rect& frame) {
        cv::Mat picture = scene.screen().image().clone();
        cv::Mat strip = picture(frame);
        strip -= cv::Scalar(25, 25, 25);
        FakeRobot robot;
        robot.device().screens = {robot.services->know(scene, Screen(picture))};
        return message_of([&] { robot->click({.elements = {Button("Delete")}}); });
    };
    EXPECT_THAT(click_in({100, 100, 400, 30}), HasSubstr("no button around it"));
    EXPECT_EQ(click_in({100, 100, 68, 30}), "nothing was thrown");
}

// In lists, fields and menus that tell nothing of themselves, whatever it was searched as.
TEST(ClickedControl, IsAnythingGreyThatShowsNothingAtAll)
{
    const Scene scene = Scene()
                            .text(100, 50, "Equity")
                            .element(TarvikCoreElementLabels::INPUT_ELEMENT, 100, 90)
                            .text(110, 96, "Net 30")
                            .text(40, 300, "Customer");
    const BoundBox found(100, 50, 150, 66, TarvikCoreElementLabels::TEXT_ELEMENT);
    const auto greyed = [&](const cv::Scalar& veil) {
        cv::Mat picture = scene.screen().image().clone(), part = picture(cv::Rect(60, 40, 300, 100));
        part = part * 0.3 + veil;
        return picture;
    };
    const cv::Mat grey = greyed({175, 175, 175}), selected = greyed({160, 90, 30});
    const auto with_lines = [&](const std::vector<cv::Rect>& lines) {
        cv::Mat picture = grey.clone();
        for (const cv::Rect& line : lines)
            picture(line).setTo(cv::Scalar(0, 0, 0));
        return picture;
    };
    const auto with_cursor = [&](int x, int y) { return with_lines({{x, y, 1, 16}}); };
    std::vector<cv::Rect> dots; // of a frame
    for (int x = 500; x < 580; x += 2)
        dots.insert(dots.end(), {{x, 300, 1, 1}, {x, 324, 1, 1}});
    for (int y = 302; y < 324; y += 2)
        dots.insert(dots.end(), {{500, y, 1, 1}, {580, y, 1, 1}});
    struct Case
    {
        const char* what;
        SearchTarget target;
        cv::Mat before, after;
        bool fails;
    };
    for (const auto& [what, target, before, after, fails] : std::vector<Case>{
             {"entry of a list", Text("Equity"), grey, grey, true},
             {"found before", found, grey, grey, true},
             {"field", Input(), grey, grey, true},
             {"a cursor blinks elsewhere", Text("Equity"), grey, with_cursor(500, 300), true},
             {"plain text", Text("Customer"), grey, grey, false},
             {"row that is selected already", Text("Equity"), selected, selected, false},
             {"hint in the field with the focus", Text("Equity"), with_cursor(97, 50), with_cursor(97, 50),
              false},
             {"its cursor blinks", Text("Equity"), grey, with_cursor(97, 50), false},
             {"one with ends", Text("Equity"), grey,
              with_lines({{500, 300, 1, 16}, {498, 300, 5, 1}, {498, 315, 5, 1}}), true},
             {"another text follows", Text("Equity"), grey, with_mark(scene, {500, 300, 12, 12}), false},
             {"a 1 becomes a 7", Text("Equity"), grey, with_lines({{500, 300, 5, 1}, {503, 301, 1, 4}}),
              false},
             {"a 0 becomes a 1", Text("Equity"), grey,
              with_lines({{500, 301, 1, 10}, {503, 301, 1, 10}, {506, 301, 1, 10}}), false},
             {"a button has lost its dotted frame", Text("Equity"), grey, with_lines(dots), true},
         }) {
        SCOPED_TRACE(what);
        FakeRobot robot;
        robot.device().screens = {robot.services->know(scene, Screen(before))};
        robot.device().on_call = [&](const DeviceCall& call) {
            if (call.name == "click")
                robot.device().screens = {Screen(after)};
        };
        const auto click = [&] { robot->click({.elements = {target}}); };
        if (fails)
            EXPECT_THAT(message_of<RuntimeError>(click), HasSubstr("has changed nothing"));
        else
            EXPECT_NO_THROW(click());
    }
}

// As the name of a wizard's last page in the list of its steps.
TEST(ClickedControl, IsNoTextThatWasTakenForAButton)
{
    const Scene scene = Scene().text(100, 50, "Finish").text(100, 80, "Next").text(40, 300, "Customer");
    const cv::Mat plain = scene.screen().image();
    cv::Mat framed = plain.clone();
    cv::rectangle(framed, cv::Rect(80, 42, 100, 32), {190, 190, 190});
    const auto click = [&](const cv::Mat& before, const cv::Mat& below_pointer, const cv::Mat& after) {
        FakeRobot robot;
        robot.device().screens = {robot.services->know(scene, Screen(before))};
        robot.device().on_call = [&](const DeviceCall& call) {
            robot.device().screens = {Screen(call.name == "click" ? after : below_pointer)};
        };
        return message_of([&] { robot->click({.elements = {Button("Finish")}}); });
    };
    const cv::Mat marked = with_mark(scene, {90, 45, 80, 8}, {240, 200, 160});
    const cv::Mat other_unmarked = with_mark(scene, {90, 76, 80, 24}, {240, 240, 210});
    EXPECT_THAT(click(plain, plain, plain), HasSubstr("only a text"));
    EXPECT_THAT(click(other_unmarked, plain, plain), HasSubstr("only a text"));
    EXPECT_THAT(click(plain, with_mark(scene, {160, 70, 180, 20}, {230, 200, 180}), plain),
                HasSubstr("only a text"))
        << "a tooltip in the window";
    const std::string fine = click(plain, marked, marked);
    EXPECT_THAT(fine, testing::Not(HasSubstr("changed nothing")));
    EXPECT_EQ(click(framed, framed, framed), fine);
    EXPECT_EQ(click(plain, plain, with_mark(scene, {500, 300, 12, 12})), fine);
}

TEST(ClickedControl, IsAGreyEntryThatLeavesItsMenuOpen)
{
    const Scene scene = Scene().text(100, 50, "Reconnect").text(100, 80, "Search").text(40, 300, "Customer");
    cv::Mat picture = scene.screen().image().clone();
    cv::Mat entry = picture(cv::Rect(98, 48, 90, 20));
    entry = entry * 0.3 + cv::Scalar(175, 175, 175);
    const auto click = [&](const char* text, bool is_menu, bool closes, bool is_marked = true) {
        FakeRobot robot;
        robot.device().screens = {robot.services->know(scene, Screen(picture))};
        bool is_open = is_menu;
        robot.device().standing = [&](const Area&) { return Standing{.is_in_menu = is_open}; };
        robot.device().on_call = [&](const DeviceCall& call) {
            is_open &= !(closes && call.name == "click");
            if (call.name == "move_over" && is_marked)
                robot.device().screens = {Screen(with_mark(scene, {90, 45, 120, 25}, {240, 200, 160}))};
        };
        return message_of([&] { robot->click({.elements = {Text(text)}}); });
    };
    EXPECT_THAT(click("Reconnect", true, false), HasSubstr("has changed nothing"));
    const std::string fine = click("Reconnect", true, true);
    EXPECT_THAT(fine, testing::Not(HasSubstr("has changed nothing")));
    EXPECT_THAT(click("Reconnect", true, true, false), HasSubstr("greyed out"));
    EXPECT_EQ(click("Search", true, false), fine) << "it may stay open for others";
    EXPECT_EQ(click("Reconnect", false, false), fine);
    entry -= cv::Scalar(15, 85, 145);
    EXPECT_EQ(click("Reconnect", true, true, false), fine) << "the one that is chosen";
}

// Its menu may be gone before anybody sees the mark, and some draw none before those that are off.
TEST(ClickedControl, IsACheckMarkInAMenuThatCloses)
{
    const Scene scene = Scene()
                            .check_box(100, 100, false)
                            .text(124, 100, "Ruler")
                            .text(124, 130, "Grid")
                            .text(124, 160, "Notes");
    cv::Mat picture = scene.screen().image().clone();
    cv::Mat grey = picture(cv::Rect(122, 158, 60, 20));
    grey = grey * 0.3 + cv::Scalar(175, 175, 175);
    const auto click = [&](const char* text, bool closes) {
        FakeRobot robot;
        robot.device().screens = {robot.services->know(scene, Screen(picture))};
        bool is_open = true;
        robot.device().standing = [&](const Area&) { return Standing{.is_in_menu = is_open}; };
        robot.device().on_call = [&](const DeviceCall& call) {
            is_open &= !(closes && call.name == "click");
        };
        return message_of([&] { robot->click({.elements = {CheckBox(text)}}); });
    };
    const std::string fine = click("Ruler", true);
    EXPECT_THAT(fine, testing::Not(HasSubstr("has changed nothing")));
    EXPECT_EQ(click("Grid", true), fine);
    EXPECT_THAT(click("Ruler", false), HasSubstr("has changed nothing"));
    EXPECT_THAT(click("Notes", true), HasSubstr("greyed out"));
}

TEST(ClickedControl, IsWhatThePageTells)
{
    struct Case
    {
        ControlState control;
        bool has_reacted;
        const char* message;
    };
    for (const auto& [control, has_reacted, message] : std::vector<Case>{
             {{.is_switch = true}, true, ""},
             {{.is_switch = true}, false, "has changed nothing"},
             {{.is_switch = true, .is_chosen = true}, false, ""},
             {{.is_switch = true, .is_disabled = true}, false, "is disabled"},
         }) {
        FakeRobot robot;
        robot.services->show(Scene().check_box(100, 100, false).text(124, 100, "Newsletter"));
        robot.device().control = control;
        robot.device().has_reacted = has_reacted;
        const auto click = [&] { robot->click({.elements = {CheckBox("Newsletter")}}); };
        if (*message)
            EXPECT_THAT(message_of<RuntimeError>(click), HasSubstr(message));
        else
            EXPECT_NO_THROW(click());
    }
}

}
}
