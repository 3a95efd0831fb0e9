#include "support/fake_robot.h"
#include "support/message_of.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

Scene form(const std::string& name, const std::string& city)
{
    Scene scene;
    scene.text(40, 107, "Name").element(Scene::INPUT_ELEMENT, 100, 100).text(110, 107, name);
    scene.text(40, 157, "City").element(Scene::INPUT_ELEMENT, 100, 150);
    return city.empty() ? scene : scene.text(110, 157, city);
}

// What comes of typing into the field "City", by the screen that follows.
std::string outcome(const Scene& before, const Scene& after, const MaybeSecret& text, Wait wait = {})
{
    FakeRobot robot;
    robot.services->show(before);
    const Screen next = robot.services->know(after);
    robot.device().on_call = [&](const DeviceCall& call) {
        if (call.name == "type_text")
            robot.device().screens = {next};
    };
    return message_of(
        [&] { robot->clear_and_type({.element = Input("City"), .text_to_type = text, .wait = wait}); });
}

TEST(TypedPlace, TellsATextThatHasGoneElsewhere)
{
    const Scene before = form("Ann", "");
    const std::string fine = outcome(before, form("Ann", "Vienna"), "Vienna");
    EXPECT_THAT(outcome(before, form("AnnVienna", ""), "Vienna"),
                StartsWith("The text went into another field, at ["));
    EXPECT_THAT(outcome(before, form("AnnVienna", ""), Secret("Vienna")), HasSubstr("another field"));
    EXPECT_THAT(outcome(before, before, "Vienna"), HasSubstr("doesn't show the text"));
    EXPECT_THAT(outcome(form("Ann", "Graz"), form("Ann", "Graz"), "Vienna"),
                HasSubstr("doesn't show the text"));

    EXPECT_EQ(outcome(before, form("AnnVienna", ""), "Vienna", false), fine) << "nobody waits for it";
    EXPECT_THAT(outcome(before, before, "Vienna\n"), HasSubstr("doesn't show the text"))
        << "an Enter may save a form without it";
    EXPECT_EQ(outcome(form("Ann", "Vienna"), form("Bob", "Vienna"), "Vienna"), fine) << "the same text again";
    EXPECT_EQ(outcome(form("Ann", "Joerg Mueller - Suess"), form("Bob", "Joerg Mueller - Suess"),
                      "Joerg Mueller-Suess"),
              fine);
    EXPECT_EQ(outcome(form("Ann", "*****"), form("Bob", "*****"), Secret("geheim")), fine);
    EXPECT_EQ(outcome(form("Ann", "1/2/2027"), form("Bob", "1/2/2027"), "01.02.2027"), fine);
}

TEST(TypedPlace, TellsATextThatTheFieldRefuses)
{
    const std::string fine = outcome(form("Ann", "Graz"), form("Ann", "Vienna"), "Vienna");
    const auto outcome_in_field = [](const std::string& before, const std::string& after, const char* text) {
        return outcome(form("Ann", before), form("Ann", after), text);
    };
    EXPECT_THAT(outcome_in_field("120", "", "12000"), HasSubstr("doesn't show the text. "));
    EXPECT_THAT(outcome_in_field("120 px", "px", "12000"), HasSubstr("doesn't show the text, but 'px'"));
    EXPECT_THAT(outcome_in_field("50 px", "50 px", "200"), HasSubstr("take no such text"));
    EXPECT_THAT(outcome_in_field("12", "50", "-50"), HasSubstr("but '50'"));
    EXPECT_THAT(outcome_in_field("12", "125", "0.125"), HasSubstr("but '125'"));
    EXPECT_THAT(outcome_in_field("", "annexample.com", "ann@example.com"), HasSubstr("but 'annexample.com'"));
    EXPECT_THAT(outcome_in_field("01/02/2027", "01/02/2027", "12/15/2026"), HasSubstr("take no such text"));
    EXPECT_EQ(outcome_in_field("12/15/26", "12/15/26", "2026-12-15"), fine);
    EXPECT_THAT(outcome_in_field("01/03/27", "02/05/20", "02/05/2027"), HasSubstr("but '02/05/20'"));
    EXPECT_EQ(outcome_in_field("01/03/27", "02/05/27", "02/05/2027"), fine);
    EXPECT_THAT(outcome_in_field("12/11/2027", "12/11/2027", "12/12/2027"), HasSubstr("take no such text"));
    EXPECT_EQ(outcome_in_field("01/03/2027", "2/05/2027", "12/05/2027"), fine) << "its start is out of sight";
    EXPECT_EQ(outcome_in_field("50 %", "50 %", "0.5"), fine);
    EXPECT_EQ(outcome_in_field("Graz West", "Graz", "Graz"), fine);
    EXPECT_EQ(outcome_in_field("12000", "12", "12"), fine);
    EXPECT_EQ(outcome(form("Ann", "Vienna"), form("Ann", "").text(400, 157, "Selected"), "Graz"), fine)
        << "the field has passed it on";
}

TEST(TypedPlace, TellsATextOfWhichTheEndIsLost)
{
    struct Case
    {
        const char *held, *typed, *then;
        bool is_cut = true;
    };
    for (const Case& one :
         {Case{"COBADEFF370", "COBADEFFXXX", "COBADEFF370COBA"},
          Case{"COBADEFFXXX", "COBADEFFXXX", "COBADEFFXXXCOBA"}, Case{"37040044", "370400440", "37040044370"},
          Case{"", "123456789012", "12345678"}, Case{"COBADEFF", "XXX", "COBADEFFXXX", false},
          Case{"Graz", "Vienna", "Vienna", false}, Case{"12", "500.00", "12500", false},
          Case{"", "120 px", "120", false}}) {
        FakeRobot robot;
        robot.services->show(form("Ann", one.held));
        const Scene scene = form("Ann", one.then);
        const Screen next = robot.services->know(scene);
        cv::Mat image = next.image().clone();
        cv::line(image, {280, 156}, {280, 172}, {0, 0, 0});
        const Screen with_cursor = robot.services->know(scene, Screen(image));
        robot.device().on_call = [&](const DeviceCall& call) {
            if (call.name != "type_text")
                return;
            robot.device().screens.clear();
            for (int i = 0; i < 50; ++i)
                std::ranges::copy(std::array{next, with_cursor}, std::back_inserter(robot.device().screens));
        };
        const std::string message =
            message_of([&] { robot->type_text({.element = Input("City"), .text_to_type = one.typed}); });
        EXPECT_THAT(message, HasSubstr(one.is_cut ? "doesn't show the text" : "nothing was thrown"))
            << one.held << " + " << one.typed;
    }
}

// People don't notice that the field ignores a key, and a pasted text is refused as a whole.
TEST(TypedPlace, TypesNumbersWithoutTheSignsThatTheirFieldRefuses)
{
    struct Case
    {
        const char *typed, *taken; // the only text that the field takes
        const char* shown;         // what it makes of that
        std::string held;          // in the end
    };
    for (const Case& one :
         {Case{"2.895,30", "2895,30", "2895,30", "2895,30"},
          Case{"1,234,567", "1234567", "1234567", "1234567"}, Case{"7.5 kg", "7.5", "7.5 kg", "7.5 kg"},
          Case{"2.895,30", "2895,30", "289530", ""}, // another number
          Case{"1.234", "1234", "1234", ""}}) {      // which may be meant as 1,234
        FakeRobot robot;
        std::string held;
        auto show = [&](const std::string& text) {
            held = text;
            const Scene scene = form("Ann", text);
            const Screen plain = robot.services->know(scene);
            cv::Mat image = plain.image().clone();
            cv::line(image, {280, 156}, {280, 172}, {0, 0, 0});
            const Screen with_cursor = robot.services->know(scene, Screen(image));
            robot.device().screens.clear();
            for (int i = 0; i < 50; ++i)
                std::ranges::copy(std::array{plain, with_cursor}, std::back_inserter(robot.device().screens));
        };
        robot.services->show(form("Ann", ""));
        robot.device().on_call = [&](const DeviceCall& call) {
            if (call.name == "clear_element")
                show("");
            else if (call.name == "type_text")
                show(call.argument<std::string>(1) == one.taken ? one.shown : held);
        };
        const std::string message =
            message_of([&] { robot->clear_and_type({.element = Input("City"), .text_to_type = one.typed}); });
        EXPECT_EQ(held, one.held) << one.typed;
        EXPECT_THAT(message, HasSubstr(held.empty() ? "doesn't show the text" : "nothing was thrown"));
    }
}

TEST(TypedPlace, TypesTwoDigitsOfADayWhereTheFieldKeepsItsDate)
{
    const auto typed_into = [](bool keeps_date) {
        FakeRobot robot;
        const Scene scene = form("Ann", "12.11.2025");
        robot.services->show(scene);
        cv::Mat marked = robot.services->know(scene).image().clone();
        const cv::Mat text = marked({108, 155, 90, 18});
        cv::bitwise_not(text, text);
        const Screen cleared =
            keeps_date ? robot.services->know(scene, Screen(marked)) : robot.services->know(form("Ann", ""));
        const Screen next = robot.services->know(form("Ann", "03.04.2027"));
        std::string typed;
        robot.device().on_call = [&](const DeviceCall& call) {
            if (call.name == "clear_element") {
                robot.device().screens = {cleared};
            } else if (call.name == "type_text") {
                typed = call.argument<std::string>(1);
                robot.device().screens = {next};
            }
        };
        robot->clear_and_type({.element = Input("City"), .text_to_type = "3.4.2027"});
        return typed;
    };
    EXPECT_EQ(typed_into(true), "03.04.2027") << "or it goes back to its former date when it is left";
    EXPECT_EQ(typed_into(false), "3.4.2027");
}

TEST(TypedPlace, ReadsWhatAHighFieldShows)
{
    const auto field = [](const std::string& text) {
        return Scene()
            .text(40, 117, "City")
            .element(Scene::INPUT_ELEMENT, 100, 100, 200, 48)
            .text(110, 117, text);
    };
    EXPECT_THAT(outcome(field("Graz"), field("Room B"), "Room 4711 B"), HasSubstr("but 'Room B'"));
    EXPECT_THAT(outcome(field("Graz"), field("Room B"), "Room 4711 B"), HasSubstr("It held 'Graz' before."));
    EXPECT_EQ(outcome(field("Graz"), field("Room 4711 B"), "Room 4711 B"), "nothing was thrown");
}

// Keys only mark an entry there, perhaps another one.
TEST(TypedPlace, ChoosesTheEntryOfAListThatLiesOverItsField)
{
    const auto type_entry = [](const char* entry) {
        FakeRobot robot;
        robot.services->show(form("Ann", "Graz"));
        const Screen list =
            robot.services->know(form("Ann", "Graz").text(110, 187, "Vienna").text(110, 217, "Zurich"));
        std::string chosen;
        robot.device().on_call = [&](const DeviceCall& call) {
            if (call.name == "type_text") {
                robot.device().screens = {list};
                robot.device().standing = [](const Area& place) {
                    return Standing{.is_in_menu = place.is_inside(Area(90, 140, 400, 240))};
                };
            } else if (call.name == "click") {
                chosen = "chose " + call.argument<BoundBox>(0).text;
            }
        };
        const std::string message =
            message_of([&] { robot->type_text({.element = Input("City"), .text_to_type = entry}); });
        return chosen.empty() ? message : chosen;
    };
    EXPECT_EQ(type_entry("Vienna"), "chose Vienna");
    EXPECT_THAT(type_entry("Linz"), HasSubstr("shows no entry 'Linz'"));
}

TEST(TypedPlace, TellsATextThatTheFieldChangesBehindAnEnter)
{
    const auto outcome_of = [](const std::string& held, const std::string& typed, const std::string& then,
                               const char* keys = "\n") {
        FakeRobot robot;
        robot.services->show(form("Ann", held));
        const Screen with_text = robot.services->know(form("Ann", typed)),
                     last = robot.services->know(then == "(closed)" ? Scene().text(110, 157, "100")
                                                                    : form("Ann", then));
        robot.device().on_call = [&](const DeviceCall& call) {
            if (call.name == "type_text")
                robot.device().screens = {with_text};
            else if (call.name == "press_key")
                robot.device().screens = {last};
        };
        return message_of(
            [&] { robot->clear_and_type({.element = Input("City"), .text_to_type = typed + keys}); });
    };
    EXPECT_THAT(outcome_of("03.01.2027", "tomorrow", "03.01.2027"), HasSubstr("shows its former one again"));
    for (const char* key : {"\n", "\t"})
        EXPECT_THAT(outcome_of("5", "150", "100", key), HasSubstr("has not kept the text, and shows '100'"));
    EXPECT_EQ(outcome_of("5", "150", "(closed)"), "nothing was thrown") << "the text is another window's";
    for (const char* then : {"04.01.2027", ""}) // the second one has passed it on
        EXPECT_EQ(outcome_of("03.01.2027", "4.1.27", then), "nothing was thrown");
    EXPECT_EQ(outcome_of("03.01.2027", "3.1.27", "03.01.2027"), "nothing was thrown");
}

TEST(TypedPlace, QuotesNoSecretThatTheFieldHolds)
{
    FakeRobot robot;
    robot.services->show(form("Ann", ""));
    const Screen next = robot.services->know(form("Ann", "hunter2"));
    robot.device().on_call = [&](const DeviceCall& call) {
        if (call.name == "type_text")
            robot.device().screens = {next};
    };
    robot->type_text({.element = Input("City"), .text_to_type = Secret("hunter2")});
    for (const bool clear : {false, true})
        EXPECT_THAT(message_of([&] {
                        clear ? robot->clear_and_type({.element = Input("City"), .text_to_type = "Graz"})
                              : robot->type_text({.element = Input("City"), .text_to_type = "Graz"});
                    }),
                    testing::AllOf(HasSubstr("doesn't show the text"), testing::Not(HasSubstr("hunter2"))));
}

TEST(TypedPlace, TellsSignsThatAFullFieldDoesNotTake)
{
    const auto type_signs = [](const Scene& after) {
        FakeRobot robot;
        robot.services->show(form("Ann", "/"));
        const Screen next = robot.services->know(after);
        robot.device().on_call = [&](const DeviceCall& call) {
            if (call.name == "type_text")
                robot.device().screens = {next};
        };
        return message_of([&] { robot->type_text({.element = Input("City"), .text_to_type = "%"}); });
    };
    EXPECT_THAT(type_signs(form("Ann", "/")), HasSubstr("doesn't show the text, but '/'"));
    EXPECT_EQ(type_signs(form("Ann", "/%")), "nothing was thrown");
}

// What the device gets of a text with line breaks for the field "City", and what the robot says.
std::pair<std::vector<std::string>, std::string> type_lines(const MaybeSecret& text, bool in_dialog,
                                                            const std::string& fault = "")
{
    FakeRobot robot;
    robot.services->show(form("Ann", ""));
    robot.device().line_fault = fault;
    robot.device().standing = [&](const Area&) { return Standing{.depth = in_dialog ? 0 : Standing::REST}; };
    const Screen next = robot.services->know(form("Ann", "Vienna"));
    std::vector<std::string> typed;
    robot.device().on_call = [&](const DeviceCall& call) {
        if (call.name == "type_text") {
            robot.device().screens = {next};
            typed.push_back(call.argument<std::string>(1));
        }
    };
    const std::string message =
        message_of([&] { robot->type_text({.element = Input("City"), .text_to_type = text}); });
    return {typed, message};
}

TEST(TypedLines, GoOnlyWhereTheFirstOneWent)
{
    using Texts = std::vector<std::string>;
    const std::string fine = "nothing was thrown";
    EXPECT_EQ(type_lines("Vienna\nGraz", false), std::pair(Texts{"Vienna", "Graz"}, fine));
    EXPECT_EQ(type_lines("Vienna\nGraz\n", true), std::pair(Texts{"Vienna", "Graz"}, fine));
    EXPECT_EQ(type_lines("Vienna\n", true), std::pair(Texts{"Vienna"}, fine));

    const auto [pasted, refusal] = type_lines("Vienna\nGraz", true);
    EXPECT_EQ(pasted, Texts()) << "the dialog's button would be pressed";
    EXPECT_THAT(refusal, HasSubstr("would press a button of the dialog"));

    const auto [typed, message] = type_lines("Vienna\nGraz\n", false, "has closed it");
    EXPECT_EQ(typed, Texts{"Vienna"});
    EXPECT_THAT(message, StartsWith("The line break behind 'Vienna' has closed it, so the rest was not "
                                    "typed: 'Graz\\n'."));
    EXPECT_THAT(type_lines(Secret("Vienna\nGraz\n"), false, "has closed it").second,
                testing::Not(testing::AnyOf(HasSubstr("Vienna"), HasSubstr("Graz"))));
}

}
}
