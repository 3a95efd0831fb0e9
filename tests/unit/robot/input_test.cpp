#include "support/fake_robot.h"
#include "support/recording_handler.h"
#include "tarvik/logging/image.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"
#include <fmt/format.h>
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const Scene FORM =
    Scene().text(40, 107, "Name").element(Scene::INPUT_ELEMENT, 100, 100).button(100, 200, "Save");

std::vector<std::string> typed(const FakeDevice& device) // "abc", "into 120,105" or "<press_key>"
{
    std::vector<std::string> pieces;
    for (const DeviceCall& call : device.calls) {
        if (call.name == "type_text" || call.name == "type_keys") {
            pieces.push_back((call.name == "type_keys" ? "keys " : "") + call.argument<std::string>(1));
        } else if (call.name == "click_into") {
            const auto place = call.argument<BoundBox>(0);
            pieces.push_back(fmt::format("into {},{}", place.x_min, place.y_min));
        } else {
            pieces.push_back("<" + call.name + ">");
        }
    }
    return pieces;
}

TEST(Input, ClicksEachElementOnTheScreenThatTheOneBeforeLeft)
{
    FakeRobot robot;
    robot.services->show(FORM);
    Screen saved = robot.services->know(Scene().button(400, 300, "Close"));
    robot.device().on_call = [&](const DeviceCall&) { robot.device().screens = {saved}; };

    robot->click({.elements = {Button("Save"), Button("Close")}, .offset_x = 3});
    ASSERT_THAT(robot.device().called(), ElementsAre("click", "click"));
    EXPECT_EQ(robot.device().calls[0].argument<BoundBox>(0), (Area{100, 200, 200, 230}));
    EXPECT_EQ(robot.device().calls[1].argument<BoundBox>(0), (Area{400, 300, 500, 330}));
    EXPECT_EQ(robot.device().calls[1].argument<int>(1), 3);
}

TEST(Input, PrefersTheOpenMenu)
{
    FakeRobot robot;
    robot.services->show(Scene().button(100, 50, "Save").text(40, 100, "Save").text(40, 130, "Close"));
    robot->click({.elements = {Text("Save")}});
    robot.device().standing = [](const Area& place) {
        return Standing{.depth = place.is_inside(Area(30, 80, 200, 300)) ? 0 : Standing::REST};
    };
    robot->click({.elements = {Text("Save")}});
    robot->click({.elements = {Text("Save", FindMethod::AUTO, 0)}});
    std::vector<int> tops;
    for (const DeviceCall& call : robot.device().calls)
        if (call.name == "click")
            tops.push_back(call.argument<BoundBox>(0).y_min / 50);
    EXPECT_THAT(tops, ElementsAre(1, 2, 1)) << "the last one was asked for by its number";
}

TEST(Input, TellsWhatWasMissingAndShowsTheScreenInTheLog)
{
    FakeRobot robot;
    Screen screen = robot.services->show(FORM);
    RecordingHandler log;
    try {
        robot->click({.elements = {Button("Save"), Button("Delete")}, .wait = false});
        FAIL();
    } catch (const SearchObjectError& error) {
        EXPECT_THAT(error.message(), testing::HasSubstr("Delete"));
        EXPECT_EQ(error.screen(), screen);
    }
    EXPECT_THAT(robot.device().called(), ElementsAre("click"));
    auto failure = std::ranges::find_if(log.records(), [](const LogRecord& record) {
        return record.message.starts_with("[result] click failed: ") && record.image;
    });
    ASSERT_NE(failure, log.records().end());
    EXPECT_EQ(failure->image->screen(), screen);
}

TEST(Input, RefusesPlacesOutsideOfTheScreen)
{
    FakeRobot robot;
    robot.services->show(FORM);
    const Area outside(990, 300, 1011, 310);
    EXPECT_THROW(robot->click({.elements = {outside}}), ValueError);
    EXPECT_THROW(robot->click({.elements = {Button("Save")}, .offset_x = -151}), ValueError);
    EXPECT_THROW(robot->drag({.start = Button("Save"), .end = outside}), ValueError);
    EXPECT_THROW(robot->type_text({.element = outside, .text_to_type = "abc"}), ValueError);
    EXPECT_THAT(robot.device().called(), IsEmpty());

    robot->click({.elements = {Button("Save")}, .offset_x = -150, .offset_y = 384}); // the lower left corner
    EXPECT_THAT(robot.device().called(), ElementsAre("click"));
}

TEST(Input, TypesKeysBetweenTexts)
{
    struct Case
    {
        std::string text;
        int sleep_time;
        double per_char_sleep_time;
        std::vector<std::string> pieces;
        std::vector<double> slept;
    };
    for (const Case& c : std::vector<Case>{
             {"ab", 0, 0, {"into 100,100", "ab"}, {}},
             {"ab\ncd", 1, 0, {"into 100,100", "ab", "<press_key>", "cd"}, {1, 1, 1}},
             {"\ta", 0, 0, {"into 100,100", "<press_key>", "a"}, {}},
             {"aéb", 0, 0.5, {"into 100,100", "keys a", "keys é", "keys b"}, {0.5, 0.5}},
         }) {
        SCOPED_TRACE(c.text);
        FakeRobot robot;
        robot->type_text({.element = Area(100, 100, 300, 130),
                          .text_to_type = c.text,
                          .wait = false,
                          .sleep_time = c.sleep_time,
                          .per_char_sleep_time = c.per_char_sleep_time});
        EXPECT_EQ(typed(robot.device()), c.pieces);
        EXPECT_EQ(robot.services->time.slept, c.slept);
    }
}

TEST(Input, LeavesAFieldAloneForATextThatCannotBeTyped)
{
    FakeRobot robot;
    robot.services->show(FORM);
    robot.device().missing_letter = "ü";
    EXPECT_THROW(robot->clear_and_type({.element = Input("Name"), .text_to_type = "A\nGrüße"}),
                 ClipboardException);
    EXPECT_THAT(robot.device().called(), IsEmpty());
}

TEST(Input, TypesWithOrWithoutAnElement)
{
    FakeRobot robot;
    robot.services->show(FORM);
    Value input =
        Opaque{std::make_shared<SearchObjectPtr>(std::make_shared<Input>("Name")), &typeid(SearchObjectPtr)};
    robot.call("type_text", {"a", nullptr, false});
    robot.call("type_text", {input, "b"}, {{"wait", false}});
    robot.call("type_text", {}, {{"text_to_type", "c"}, {"element", input}, {"wait", false}});
    robot.call("clear_and_type", {nullptr, "d"}, {{"wait", false}});
    robot.call("clear_text", {input}, {{"wait", false}});
    EXPECT_THAT(typed(robot.device()),
                ElementsAre("a", "into 100,100", "b", "into 100,100", "c", "<clear_element>", "d",
                            "into 100,100", "<clear_element>"));
    EXPECT_THROW(robot.call("type_text", {nullptr, "e"}), TypeError);
    EXPECT_THROW(robot.call("type_text", {input}), TypeError);
    EXPECT_THROW(robot.call("type_text", {5}), TypeError);
}

// Number fields have buttons in them, often in the middle.
TEST(Input, ClicksWhereTheTextOfAFieldStandsAndOnlyOnce)
{
    const Scene empty = Scene()
                            .text(40, 107, "Amount")
                            .element(Scene::INPUT_ELEMENT, 100, 100, 120)
                            .element(Scene::ICON_ELEMENT, 150, 105, 20, 20)
                            .element(Scene::ICON_ELEMENT, 190, 105, 20, 20);
    for (const auto& [scene, place] : std::vector<std::pair<Scene, Area>>{
             {empty, {100, 100, 150, 130}},
             {Scene(empty).text(105, 107, "45"), {119, 100, 121, 130}},
             {Scene(FORM).text(105, 107, "Ann Lee").text(260, 107, "kg"), {157, 100, 159, 130}},
             {FORM, {100, 100, 300, 130}},
             {Scene()
                  .element(Scene::TEXT_AREA_ELEMENT, 100, 100, 200, 80)
                  .text(105, 104, "one line")
                  .text(105, 124, "end"),
              {127, 124, 129, 140}},
         }) {
        FakeRobot robot;
        robot.services->show(scene);
        robot->clear_and_type({.element = Input() | TextArea(), .text_to_type = "12", .wait = false});
        ASSERT_THAT(robot.device().called(), ElementsAre("click_into", "clear_element", "type_text"));
        EXPECT_EQ(robot.device().calls[0].argument<BoundBox>(0), place);
    }
}

// A click puts the cursor there alone where the whole text shows, and doesn't end with a letter that a click
// can hardly meet.
TEST(Input, AddsATextToWhatAFieldHolds)
{
    struct Case
    {
        std::string held, typed;
        int end; // of the letter that is clicked
        AddedText added;
    };
    for (const Case& c : std::vector<Case>{
             {"12 kg", "5", 121, {.is_number = true, .is_whole = true}},
             {"12 kg", " net", 142, {.is_whole = true}},
             {"5%", "0", 113, {.is_number = true, .is_whole = true}},
             {"lamp", "s", 137, {.is_whole = true}},
             {"Tea & sun", " Ltd", 171, {.is_whole = true}},
             {"sun &", " sea", 127, {}}, // a sign at the end may as well be a button
             {"Mill", "s", 126, {}},
             {"A long text that has no end", "s", 298, {}},
             {"Annika de Silva Fernandes", "s", 283, {}}, // behind it there is no room for a text cursor
             {"", "s", 300, {.is_first = true}},
         }) {
        SCOPED_TRACE(c.held + " + " + c.typed);
        FakeRobot robot;
        robot.services->show(c.held.empty() ? FORM : Scene(FORM).text(105, 107, c.held));
        robot->type_text({.element = Input("Name"), .text_to_type = c.typed, .wait = false});
        EXPECT_NEAR(robot.device().calls[0].argument<BoundBox>(0).x_max, c.end, 3);
        ASSERT_TRUE(robot.device().added);
        EXPECT_EQ(to_value(*robot.device().added), to_value(c.added));
    }
}

TEST(Input, ChoosesFromAListWhatItHasTypedToFindIt)
{
    const Scene searched = Scene(FORM).text(110, 107, "Novak");
    FakeRobot robot;
    const Screen empty = robot.services->know(searched),
                 found = robot.services->know(Scene(searched).text(40, 307, "Novak"));
    robot.device().standing = [](const Area& place) {
        return Standing{.is_typed = place.is_inside(Area(100, 100, 300, 130))};
    };
    const auto clicked = [&](const std::vector<Screen>& screens, const Text& text) {
        robot.device().screens = screens;
        robot.device().calls.clear();
        robot->click({.elements = {text}, .wait = false});
        return robot.device().calls.back().argument<BoundBox>(0).y_min;
    };
    EXPECT_EQ(clicked({found}, Text("Novak")), 307);
    EXPECT_EQ(clicked({found}, Text("Novak", FindMethod::AUTO, 0)), 107) << "it was asked for by its number";
    std::vector<Screen> late(10, empty);
    late.push_back(found);
    EXPECT_EQ(clicked(late, Text("Novak")), 307);
    EXPECT_EQ(clicked({empty}, Text("Novak")), 107) << "it stands nowhere else";
    robot.device().screens = {found};
    robot.device().calls.clear();
    robot->drag({.start = Text("Novak"), .end = Area(500, 300, 600, 400), .wait = false});
    EXPECT_EQ(robot.device().calls.at(0).argument<BoundBox>(0).y_min, 307);

    // Where a field of a former window was, another text stands now. A field may complete what was typed.
    for (const auto& [typed, y] : {std::pair("milk, bread", 107), std::pair("nov", 307)}) {
        robot.device().standing = [&](const Area& place) {
            return Standing{.is_typed = place.is_inside(Area(100, 100, 300, 130)), .typed_text = typed};
        };
        EXPECT_EQ(clicked({found}, Text("Novak")), y) << typed;
    }
}

TEST(Input, KeepsSecretsOutOfTheLog)
{
    FakeRobot robot;
    Screen before = robot.services->show(FORM);
    Screen readable = robot.services->know(Scene().text(100, 100, "hunter2"));
    robot.device().on_call = [&](const DeviceCall&) { robot.device().screens = {readable}; };
    RecordingHandler log;
    robot->type_text({.element = Input("Name"), .text_to_type = Secret("hunter2")});
    robot.device().screens = {before};
    robot->type_text({.element = Input("Name"), .text_to_type = "hunter2", .sensitive_data = true});
    robot->set_clipboard_text({.value = Secret("hunter2")});
    robot.device().results["get_clipboard_value"] = "hunter2";
    EXPECT_EQ(robot->get_clipboard_text(), "hunter2");
    EXPECT_THROW(robot.call("type_text", {nullptr, "hunter2"}), TypeError);

    EXPECT_EQ(robot.device().calls[1].argument<std::string>(1), "hunter2");
    EXPECT_TRUE(robot.device().calls[1].argument<bool>(2));
    for (const LogRecord& record : log.records()) {
        EXPECT_EQ(record.message.find("hunter2"), std::string::npos) << record.message;
        EXPECT_FALSE(record.image && record.image->screen() == readable) << record.message;
    }
}

TEST(Input, ReleasesTheButtonWhenADragFails)
{
    FakeRobot robot;
    robot.device().on_call = [](const DeviceCall& call) {
        if (call.name == "move_over")
            throw RuntimeError("The mouse is gone.");
    };
    EXPECT_THROW(robot->drag({.start = Area(0, 0, 10, 10), .end = Area(50, 0, 60, 10)}), RuntimeError);
    EXPECT_THAT(robot.device().called(), ElementsAre("click", "move_over", "release"));
}

TEST(Input, CopiesMarkedTextAndNeverAnOldOne)
{
    FakeRobot robot;
    std::string clipboard = "old";
    bool copies = true;
    robot.device().on_call = [&](const DeviceCall& call) {
        if (call.name == "set_clipboard_value")
            clipboard = call.argument<std::string>(0);
        if (call.name == "hot_key" && copies)
            clipboard = "marked";
        robot.device().results["get_clipboard_value"] = clipboard;
    };
    EXPECT_EQ(robot->highlight_and_copy_text({.element = Area(100, 10, 101, 20)}), "marked");
    EXPECT_EQ(robot.device().calls[0].argument<int>(1), -6); // 11 pixels wide with the padding
    EXPECT_EQ(robot.device().calls[1].argument<int>(1), 5);

    copies = false;
    EXPECT_EQ(robot->highlight_and_copy_text({.element = Area(100, 10, 101, 20)}), "");

    // At the left edge of a window, which the pointer would move.
    cv::Mat window(600, 1000, CV_8UC3, cv::Scalar(250, 250, 250));
    cv::rectangle(window, {0, 0}, {97, 600}, {90, 60, 30}, cv::FILLED);
    robot.device().screens = {Screen(window)};
    robot.device().calls.clear();
    robot->highlight_and_copy_text({.element = Area(100, 10, 120, 20)});
    auto box = robot.device().calls[0].argument<BoundBox>(0);
    EXPECT_EQ(box, Area(98, 10, 125, 20));
}

TEST(Input, MovesAwayFromElementsAndMasks)
{
    FakeRobot robot;
    Screen screen = robot.services->show(FORM);
    SettingScope masked(robot->set({.masks = Mask{.element = Area(0, 300, 1000, 600)}}));
    robot.services->know(FORM, robot.services->mask_service()->apply_masks(screen));
    robot->click({.elements = {Area(0, 0, 10, 10)}, .wait = false, .move_away = true});
    ASSERT_THAT(robot.device().called(), ElementsAre("click", "move_over"));
    auto free = robot.device().calls[1].argument<BoundBox>(0);
    EXPECT_LE(free.y_max, 300);
}

}
}
