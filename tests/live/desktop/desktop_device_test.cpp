/*
 * Drives a DesktopDevice on a virtual X desktop and checks its effects from outside: through the
 * events a helper window reports, pixels of screenshots, the clipboard and the X protocol. The
 * fixture holds the desktop, the window and a device that stays empty until start(), so that a
 * test can first prepare clipboard, keyboard layout, monitors or environment. Input arrives
 * asynchronously, so tests wait with gets() or comes_true(), or call settle() before they read the
 * list of events. Later tests add windows over their own X11Connection, many under a window
 * manager, to check which clicks are refused and where keys go.
 */
#include "support/desktop_window.h"
#include "support/fast_time.h"
#include "support/message_of.h"
#include "support/recording_handler.h"
#include "support/virtual_desktop.h"
#include "tarvik/constants/beside_editor.h"
#include "tarvik/device/desktop/desktop_device.h"
#include "tarvik/device/desktop/x11_connection.h"
#include "tarvik/device/desktop/x11_focus.h"
#include "tarvik/device/line_break.h"

#include <atomic>
#include <chrono>
#include <fmt/format.h>
#include <future>
#include <gmock/gmock.h>
#include <list>
#include <opencv2/core.hpp>
#include <thread>

namespace tarvik {

namespace {

using testing::AllOf;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::Ge;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Le;
using testing::Not;
using enum BaseKey;

// The numbers are left, top, right and bottom. AREA therefore has its centre at (200, 150), and
// the offsets given to the mouse calls count from there: 30 and -5 lead to (230, 145).
const BoundBox FIELD(0, 0, 400, 100), AREA(0, 100, 400, 200); // of the window

cv::Vec3b colour_at(const Screen& screen, int x, int y)
{
    // OpenCV wants the row before the column, hence y comes first.
    return screen.image().at<cv::Vec3b>(y, x);
}

// An 800 x 600 desktop with the window, and a started device.
class DesktopDeviceTest : public testing::Test
{
protected:
    // emplace() destroys an earlier device before it builds the new one, so a test may call this
    // repeatedly. Whatever the window reported until then is dropped, so that event lists begin
    // with the test's own actions.
    void start(double mouse_speed = 0)
    {
        device.emplace("desktop-1",
                       DesktopDeviceSpecs{.display_id = 1, .mouse_speed = mouse_speed, .typing_speed = 0});
        device->start();
        window.forget();
    }

    void settle() // the window has seen everything
    {
        // The click goes to x 200 - 100 = 100 and y 150. Its release comes behind all earlier
        // input, so once the window reports it, the earlier events are there as well. The click
        // itself stays in the list as one press and one release.
        device->click(AREA, -100, 0, false);
        EXPECT_TRUE(window.gets("up 1 100 150"));
    }

    std::vector<std::string> events_without_moves()
    {
        // This is a copy, so the window's own list keeps the moves.
        auto events = window.events();
        std::erase_if(events, [](const std::string& event) { return event.starts_with("move"); });
        return events;
    }

    // Members are destroyed in reverse order: the device goes first and the desktop, which the
    // other two need, goes last.
    VirtualDesktop desktop;
    DesktopWindow window;
    std::optional<DesktopDevice> device;
};

}

TEST_F(DesktopDeviceTest, ShowsTheDesktopAsItIsNow)
{
    start();
    Screen before = device->get_screen();
    EXPECT_EQ(before.image().size(), cv::Size(800, 600));
    EXPECT_EQ(colour_at(before, 200, 150), cv::Vec3b(0x30, 0x20, 0x10));
    // Equal data pointers mean that both screenshots share one pixel buffer, so nothing was copied
    // for the second.
    EXPECT_EQ(device->get_screen().image().data, before.image().data) << "a still screen costs nothing";

    device->click(AREA, 0, 0, false);
    // The click makes the window paint the area green. The screenshot has to wait for the window's
    // report, or it might still show the old colour.
    ASSERT_TRUE(window.gets("green"));
    EXPECT_EQ(colour_at(device->get_screen(), 200, 150), cv::Vec3b(0, 0xff, 0));
    // The earlier Screen must keep its old pixels, so a changed desktop may not be written into a
    // buffer that has been handed out.
    EXPECT_EQ(colour_at(before, 200, 150), cv::Vec3b(0x30, 0x20, 0x10));
}

TEST_F(DesktopDeviceTest, UsesTheMouse)
{
    start();
    device->click(AREA, 30, -5, false);
    device->right_click(AREA, 0, 0);
    // With true as the last argument the button stays down. It goes up only in release(), after
    // the move, which is why the expected list has down at 200 and up at 250.
    device->click(AREA, 0, 0, true);
    device->move_over(AREA, 50, 0);
    device->release();
    device->double_click(AREA, 80, 0);
    device->scroll_up(1);
    device->scroll_down(2);
    settle();
    auto events = events_without_moves();
    std::erase(events, "green");
    // settle() has added one press and one release at the end, and these two entries are cut off.
    events.resize(events.size() - 2); // of settling
    // X reports the wheel as buttons 4 (up) and 5 (down), with a press and a release for each
    // step, so scroll_down(2) gives two pairs. They carry x 280 because the double click, 80 right
    // of the centre, left the pointer there.
    EXPECT_THAT(events, ElementsAre("down 1 230 145", "up 1 230 145", "down 3 200 150", "up 3 200 150",
                                    "down 1 200 150", "up 1 250 150", "down 1 280 150", "up 1 280 150",
                                    "double 1 280 150", "up 1 280 150", "down 4 280 150", "up 4 280 150",
                                    "down 5 280 150", "up 5 280 150", "down 5 280 150", "up 5 280 150"));
}

TEST_F(DesktopDeviceTest, MovesThePointerAsSlowlyAsWantedAndTouchesNothingBetween)
{
    start(0.2);
    // Puts the pointer at (5, 5), far from AREA, so that the next move has a long way to go.
    device->move_over(BoundBox(0, 0, 10, 10), 0, 0);
    double taken = 0;
    std::vector<int> way;
    // Receives the sleeps of the device. It adds up their length and asks over a separate
    // connection where the pointer stands at that moment, which gives samples of its way.
    ScopedSleep sleep([&](double seconds) {
        taken += seconds;
        way.push_back(open_desktop()->pointer().x);
    });
    device->move_over(AREA, 0, 0);
    EXPECT_NEAR(taken, 0.2, 0.001);
    // Though the pointer comes from x 5, it is seen only at 199 or 200 during the waits: it jumps
    // next to its target and spends the time there.
    EXPECT_THAT(way, Each(AllOf(Ge(199), Le(200)))) << "an open menu would give way to its neighbour";
    EXPECT_EQ(way.back(), 200);

    // Holding the button turns the next move into a drag, for which the opposite is expected: from
    // x 200 to 300 the samples must rise steadily, with more than three of them strictly between
    // 210 and 290.
    device->click(AREA, 0, 0, true);
    way.clear();
    device->move_over(AREA, 100, 0);
    EXPECT_TRUE(std::ranges::is_sorted(way));
    EXPECT_GT(std::ranges::count_if(way, [](int x) { return x > 210 && x < 290; }), 3) << "a drag needs it";
    device->release();
}

TEST_F(DesktopDeviceTest, TellsWhereAMenuIsOpen)
{
    start();
    // The first place lies inside the menu created below, which covers x 420 to 540 and y 50 to
    // 250. The second lies outside it, so its depth stays at REST throughout.
    const std::vector<Area> places{{430, 60, 440, 70}, {10, 60, 20, 70}};
    auto depths = [&] {
        std::vector<int> depths;
        for (const Standing& standing : device->get_standing(places))
            depths.push_back(standing.depth);
        return depths;
    };
    EXPECT_THAT(depths(), ElementsAre(Standing::REST, Standing::REST));
    X11Connection connection;
    const xcb_window_t menu = xcb_generate_id(connection);
    // Sets override-redirect, which tells a window manager to leave the window alone, as is usual
    // for menus.
    const std::uint32_t unmanaged = 1;
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, menu, connection.root(), 420, 50, 120, 200, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, XCB_CW_OVERRIDE_REDIRECT,
                      &unmanaged);
    // The checked request waits for the server's verdict, so the menu is mapped before the device
    // is asked about it.
    connection.check(xcb_map_window_checked(connection, menu));
    const auto set_type = [&](const char* type) {
        const xcb_atom_t kind = connection.atom(type);
        connection.check(xcb_change_property_checked(connection, XCB_PROP_MODE_REPLACE, menu,
                                                     connection.atom("_NET_WM_WINDOW_TYPE"), XCB_ATOM_ATOM,
                                                     32, 1, &kind));
    };
    for (const char* type : {"_NET_WM_WINDOW_TYPE_MENU", "_NET_WM_WINDOW_TYPE_POPUP_MENU"}) {
        set_type(type);
        EXPECT_THAT(depths(), ElementsAre(0, Standing::REST)) << type;
    }

    const BoundBox entry(430, 60, 440, 70), beside(10, 60, 20, 70);
    // The window type alone makes the depth 0, but without a pointer grab a click beside the menu
    // reaches its target, so nothing has to be closed.
    EXPECT_FALSE(device->close_menus_before(beside, 0, 0)) << "it takes no clicks from others";
    // Toolkits usually grab the pointer while a menu is open. From here on a click beside the menu
    // would go to this connection instead of the window below.
    auto grab = connection.answer(
        xcb_grab_pointer_reply, xcb_grab_pointer(connection, true, menu, 0, XCB_GRAB_MODE_ASYNC,
                                                 XCB_GRAB_MODE_ASYNC, XCB_NONE, XCB_NONE, XCB_CURRENT_TIME));
    ASSERT_EQ(grab->status, XCB_GRAB_STATUS_SUCCESS);
    // The entry belongs to the menu itself, so the menu must stay open for this click.
    EXPECT_FALSE(device->close_menus_before(entry, 0, 0));
    // The test's menu doesn't react to keys. The device therefore finds it still open after Escape
    // and has to report that.
    EXPECT_THAT(message_of([&] { device->close_menus_before(beside, 0, 0); }),
                HasSubstr("Escape doesn't close it"));

    set_type("_NET_WM_WINDOW_TYPE_NORMAL"); // as many lists of proposals have
    // With an ordinary window type the grab alone is enough to count as an open menu. Once it is
    // released too, the same window has depth REST although it is still mapped.
    EXPECT_THAT(depths(), ElementsAre(0, Standing::REST));
    EXPECT_THROW(device->close_menus_before(beside, 0, 0), RuntimeError);
    connection.check(xcb_ungrab_pointer_checked(connection, XCB_CURRENT_TIME));
    EXPECT_THAT(depths(), ElementsAre(Standing::REST, Standing::REST)) << "a picture on the desktop";
    connection.check(xcb_unmap_window_checked(connection, menu));
    EXPECT_THAT(depths(), ElementsAre(Standing::REST, Standing::REST));
}

// A press right behind the pointer may be missed, and a late one closes what the pointer has opened.
TEST_F(DesktopDeviceTest, LetsThePointerOpenTheNextMenu)
{
    start();
    X11Connection connection;
    // Maps a 100 x 100 menu at the given x that reports when the pointer enters it and when a
    // button is pressed in it.
    const auto open_menu = [&](std::int16_t x) {
        const xcb_window_t menu = xcb_generate_id(connection);
        // X reads the values in ascending order of their mask bits, so override-redirect has to
        // stand before the event mask.
        const std::uint32_t values[] = {1, XCB_EVENT_MASK_ENTER_WINDOW | XCB_EVENT_MASK_BUTTON_PRESS};
        xcb_create_window(connection, XCB_COPY_FROM_PARENT, menu, connection.root(), x, 250, 100, 100, 0,
                          XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
                          XCB_CW_OVERRIDE_REDIRECT | XCB_CW_EVENT_MASK, values);
        const xcb_atom_t kind = connection.atom("_NET_WM_WINDOW_TYPE_MENU");
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, menu, connection.atom("_NET_WM_WINDOW_TYPE"),
                            XCB_ATOM_ATOM, 32, 1, &kind);
        connection.check(xcb_map_window_checked(connection, menu));
    };
    open_menu(420);
    // In the first round the program answers the pointer's arrival by opening a second menu, and
    // the device must then leave out its press. In the second round nothing opens, so exactly one
    // press has to arrive.
    for (const bool has_next : {true, false}) {
        std::atomic<bool> is_done = false;
        int presses = 0;
        std::jthread program([&] {
            for (bool is_last = false; !is_last;) {
                // The flag is read before the queue is emptied. When it turns out to be set, the
                // queue is still drained once more, so a press sent just before the end isn't
                // missed.
                is_last = is_done;
                while (auto event = connection.next_event()) {
                    // The top bit only marks events sent by another client and has to be masked
                    // out before the type is compared.
                    const int type = event->response_type & 0x7f;
                    presses += type == XCB_BUTTON_PRESS;
                    if (type == XCB_ENTER_NOTIFY && has_next) {
                        std::this_thread::sleep_for(std::chrono::milliseconds(100));
                        open_menu(530);
                    }
                }
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
            }
        });
        device->click(BoundBox(430, 260, 440, 270), 0, 0, false);
        is_done = true;
        // presses is a plain int written by the thread, so it may be read only after the join.
        program.join();
        EXPECT_EQ(presses, has_next ? 0 : 1);
    }
}

TEST_F(DesktopDeviceTest, LeavesTimeWithinAndBetweenTheClicksOfADoubleClick)
{
    start();
    X11Connection connection;
    double held = 0, taken = 0;
    ScopedSleep sleep([&](double seconds) {
        // Asks at each sleep whether the left button is down and books the seconds accordingly.
        // held is the time with the button pressed, and taken - held is the time with it up, which
        // includes the pause between the two clicks.
        const auto pointer =
            connection.answer(xcb_query_pointer_reply, xcb_query_pointer(connection, connection.root()));
        held += pointer->mask & XCB_BUTTON_MASK_1 ? seconds : 0;
        taken += seconds;
    });
    device->double_click(AREA, 0, 0);
    EXPECT_GT(held, 0.03) << "some programs keep the mouse when it is up before they have looked";
    EXPECT_GT(taken - held, 0.01) << "browsers take clicks of the same moment for one";
    EXPECT_LT(taken, 0.2) << "desktops take clicks far apart for two";
}

TEST_F(DesktopDeviceTest, HasEveryKeyInEveryLayout)
{
    // These are keysym names in the order of the BaseKey members. Caps_Lock is pressed on the way,
    // which is why q to p are small and the letters behind it are capitals.
    const std::string expected =
        "Escape F1 F2 F3 F4 F5 F6 F7 F8 F9 F10 F11 F12 grave 1 2 3 4 5 6 7 8 9 0 minus equal BackSpace Tab "
        "q w e r t y u i o p bracketleft bracketright Return Caps_Lock A S D F G H J K L semicolon "
        "apostrophe Shift_L "
        "Z X C V B N M comma period slash Shift_R backslash Control_L Super_L Alt_L space Alt_R Menu Super_R "
        "Control_R "
        "Insert Delete Home End Prior Next Left Right Up Down Num_Lock "
        "KP_0 KP_1 KP_2 KP_3 KP_4 KP_5 KP_6 KP_7 KP_8 KP_9 KP_Decimal KP_Divide KP_Multiply KP_Subtract "
        "KP_Add Return ";
    struct Layout
    {
        std::string names;
        int switches; // to the next one
    };
    // The number of switches leads to the last layout of the list: two steps from us pass ru and
    // end at de. The expected names stay the same, even for cz, whose digit row carries other
    // signs.
    for (const Layout& layout :
         {Layout{"us", 0}, Layout{"cz", 0}, Layout{"us,cz", 1}, Layout{"us,ru,de", 2}}) {
        // The layout is set before start(), while the switching below happens with the device
        // already running, so it also has to cope with a group that changes later.
        output_of("setxkbmap -option grp:shifts_toggle " + layout.names);
        start();
        for (int i = 0; i < layout.switches; ++i)
            device->hot_key({LEFT_SHIFT, RIGHT_SHIFT});
        settle(); // the keys do not go to the field, where they have a meaning
        window.forget();
        // Casting the counter to BaseKey relies on the members having the values 0, 1, 2 and so on
        // without gaps.
        for (std::size_t key = 0; key < enum_type(BaseKey{}).members.size(); ++key)
            device->press_key(static_cast<BaseKey>(key));
        settle();
        std::string pressed;
        for (const std::string& event : window.events())
            if (event.starts_with("press"))
                pressed += event.substr(6) + " ";
        // Layouts with a third level, such as cz and de, give the right Alt key this other name.
        // Replacing it lets one expected string serve for all rounds.
        EXPECT_EQ(replace_all(pressed, "ISO_Level3_Shift", "Alt_R"), expected) << layout.names;
        // The loop has left Caps Lock on. It is switched off here, or the next round would begin
        // with capitals.
        device->press_key(CAPS_LOCK);
    }
}

TEST_F(DesktopDeviceTest, PressesShortcutsAndReleasesWhatIsStillHeld)
{
    start();
    // The keys go down in the given order and come up in reverse. With Shift held, the window
    // reports the letter as a capital B.
    device->hot_key({LEFT_CONTROL, LEFT_SHIFT, KEY_B});
    device->key_down(LEFT_ALT);
    device->reset_modifier_keys();
    device->key_down(RIGHT_CONTROL);
    // The right Control key is still down here, and close() has to release it, or it would stay
    // pressed for other programs. The left Alt key was already released by reset_modifier_keys().
    device->close();
    ASSERT_TRUE(window.gets("release Control_R"));
    EXPECT_THAT(window.events(), ElementsAre("press Control_L", "press Shift_L", "press B", "release B",
                                             "release Shift_L", "release Control_L", "press Alt_L",
                                             "release Alt_L", "press Control_R", "release Control_R"));
}

TEST_F(DesktopDeviceTest, TypesThroughTheClipboardAndGivesItBack)
{
    copy("before");
    start();
    // The text has letters that a plain us layout lacks and one character beyond the 16-bit range,
    // so it tests more than simple key strokes could give.
    device->type_text(FIELD, "P\u0159\u00edli\u0161 \u017elu\u0165ou\u010dk\u00fd \U0001F40E", false);
    EXPECT_TRUE(window.gets("text P\u0159\u00edli\u0161 \u017elu\u0165ou\u010dk\u00fd \U0001F40E"));
    EXPECT_EQ(clipboard(), "P\u0159\u00edli\u0161 \u017elu\u0165ou\u010dk\u00fd \U0001F40E");
    device->clear_element(FIELD);
    EXPECT_TRUE(window.gets("text "));

    copy("of another program");
    EXPECT_EQ(device->get_clipboard_value(), "of another program");
    copy("\x89PNG");
    // The byte 0x89 can't begin a UTF-8 character, so it comes back as the replacement character,
    // while the valid rest is kept.
    EXPECT_EQ(device->get_clipboard_value(), "\uFFFDPNG");
    device->close();
    // close() restores what was there before the typing, even though other texts have been copied
    // since.
    EXPECT_EQ(clipboard(), "before");
}

// Here the field has lost the focus, so nothing pastes. Programs that keep a history read the text all the
// same. A blank might press a button.
TEST_F(DesktopDeviceTest, StrikesTheKeysOfATextThatIsNotPasted)
{
    start();
    settle();
    // Caps Lock is switched on by purpose, to see that the device turns it off for the strokes and
    // on again afterwards.
    device->press_key(CAPS_LOCK);
    ASSERT_TRUE(window.gets("release Caps_Lock"));
    window.forget();
    // Plays a program that reads each new clipboard text. The device may not take such a read as
    // proof that the text was pasted.
    auto history = std::async(std::launch::async, [&] {
        while (clipboard() != "aB\u0159\u0158 x") // until the robot has put it there
            tarvik_sleep(0.01);
    });
    EXPECT_THAT(message_of<RuntimeError>([&] { device->type_text({}, "aB\u0159\u0158 x", false); }),
                HasSubstr("What has the focus takes no text"));
    settle();
    auto events = window.events();
    std::erase_if(events, [](const std::string& event) { return !event.starts_with("press"); });
    // Control and V are the attempt to paste. After it the characters are struck one by one up to
    // the blank, which is left out together with the x behind it. The last Caps_Lock restores the
    // state from before.
    EXPECT_THAT(events,
                ElementsAre("press Control_L", "press V", "press Caps_Lock", "press a", "press Shift_L",
                            "press B", "press U0159", "press U0158", "press Caps_Lock"));
    device->press_key(CAPS_LOCK);
}

// As in a menu, where letters choose an entry.
TEST_F(DesktopDeviceTest, StrikesNoKeysWhereOnlyATextWasFound)
{
    start();
    // The label says that only a text was recognised here, not a field. Its text is what the error
    // message quotes.
    BoundBox caption(0, 100, 400, 200, TarvikCoreElementLabels::TEXT_ELEMENT);
    caption.text = "Translation";
    EXPECT_THAT(message_of<RuntimeError>([&] { device->type_text(caption, "abc", false); }),
                HasSubstr("'Translation' takes no text"));
    settle();
    // That the key is absent means something only after settle(), since a stroke could otherwise
    // still be on its way.
    EXPECT_THAT(window.events(), Not(Contains("press a")));
}

TEST_F(DesktopDeviceTest, TypesOnlyWhereTheClickBringsTheTextCursor)
{
    using enum TarvikCoreElementLabels;
    DesktopWindow form("fields_window.py");
    // A height above 24 makes the box a text area: field(130, 100) spans y 130 to 230, while
    // field(10) is an input from 10 to 34.
    const auto field = [](int top, int height = 24) {
        return BoundBox(410, top, 710, top + height, height > 24 ? TEXT_AREA_ELEMENT : INPUT_ELEMENT);
    };
    start();
    // Clearing clicks into the field and leaves the text cursor there, so the following
    // type_text() with an empty box can type without a click.
    device->clear_element(field(10));
    device->type_text({}, "Bob", false);
    EXPECT_TRUE(form.gets("Bob|shut|fixed|one/two"));
    device->type_text(field(10), "x", false); // where the cursor is already
    EXPECT_TRUE(form.gets("Bobx|shut|fixed|one/two"));
    // Neither field gets a text cursor from a click. Pasting, striking keys and clearing all have
    // to stop with the same message, and the form's later report shows "shut" and "fixed"
    // unchanged.
    for (const BoundBox& closed : {field(50), field(90)})
        for (const auto& typing : std::vector<std::function<void()>>{
                 [&] { device->type_text(closed, "a", true); },
                 [&] { device->type_keys(closed, "a", false); },
                 [&] { device->clear_element(closed); },
             })
            EXPECT_THAT(message_of<RuntimeError>(typing), HasSubstr("brought no text cursor into the field"));
    device->clear_element(field(130, 100));
    device->type_text({}, "all new", false);
    EXPECT_TRUE(form.gets("Bobx|shut|fixed|all new"));
    // The label is again a plain text, but this time the box has a caption, so the message names
    // it instead of speaking of the field.
    BoundBox head(730, 10, 760, 28, TEXT_ELEMENT);
    head.text = "Title";
    EXPECT_THAT(message_of<RuntimeError>([&] { device->type_text(head, "a", false); }),
                HasSubstr("brought no text cursor into 'Title'"));
}

TEST_F(DesktopDeviceTest, TellsIntoWhichFieldItHasTyped)
{
    using enum TarvikCoreElementLabels;
    const BoundBox field(410, 10, 710, 34, INPUT_ELEMENT), area(410, 130, 710, 230, TEXT_AREA_ELEMENT);
    start();
    // The first of the pair stands for the input, the second for the text area.
    const auto are_typed = [&] {
        const std::vector<Standing> standing = device->get_standing({field, area});
        return std::pair(standing[0].is_typed, standing[1].is_typed);
    };
    {
        // The inner block limits the life of the form, so that its window is closed before the
        // next check.
        DesktopWindow form("fields_window.py");
        device->click(field, 0, 0, false);
        // A click alone doesn't count as typing. The mark appears only after type_text(), and
        // typing into the second field doesn't take it from the first.
        EXPECT_EQ(are_typed(), std::pair(false, false));
        device->type_text({}, "x", false);
        EXPECT_EQ(are_typed(), std::pair(true, false));
        device->click_into(area, area);
        device->type_text({}, "x", false);
        EXPECT_EQ(are_typed(), std::pair(true, true));
    }
    EXPECT_EQ(are_typed(), std::pair(false, false)) << "the window was closed";
    // This window has the same fields in the same places, so the marks can't be kept by position
    // alone: they must belong to the window in which the typing took place.
    DesktopWindow next("fields_window.py");
    EXPECT_EQ(are_typed(), std::pair(false, false)) << "another one has the same fields";
}

TEST_F(DesktopDeviceTest, TellsThatATextShowsNowhere)
{
    DesktopWindow form("fields_window.py");
    start();
    // Since this field takes the focus, the keys have a receiver and the failure can be noticed
    // only by looking for the text afterwards.
    device->click(BoundBox(410, 90, 710, 114), 0, 0, false); // read-only, and takes the focus
    EXPECT_THAT(message_of<RuntimeError>([&] { device->type_text({}, "31.12.2026", false); }),
                HasSubstr("The text shows nowhere"));
}

// Where the program takes one entry after the other, closes its window, shows another page, or does nothing.
TEST_F(DesktopDeviceTest, TellsWhereALineBreakHasLedAwayFromItsField)
{
    start();
    const BoundBox field(510, 60, 710, 84, TarvikCoreElementLabels::INPUT_ELEMENT);
    // Opens a fresh window for each word, so that no case depends on what the one before has done.
    // The word typed selects how the program reacts to the line break, and end_line() returns an
    // empty text when there is nothing to report.
    const auto fault_in = [&](const char* text) {
        DesktopWindow entries("entry_window.py");
        device->click_into(field, field);
        device->type_text({}, text, false);
        return device->end_line(true, true);
    };
    EXPECT_EQ(fault_in("add"), "");
    EXPECT_EQ(fault_in("keep"), line_break::HAS_NO_EFFECT);
    EXPECT_EQ(fault_in("close"), line_break::HAS_LEFT);
    EXPECT_EQ(fault_in("page"), line_break::HAS_LEFT);
    EXPECT_EQ(fault_in("nothing"), line_break::HAS_NO_EFFECT);
}

TEST_F(DesktopDeviceTest, ClearsALineWithoutKeysThatMayBelongToTheProgram)
{
    start();
    DesktopWindow entries("entry_window.py");
    const BoundBox field(510, 60, 710, 84, TarvikCoreElementLabels::INPUT_ELEMENT);
    // Two words are used so that clearing only the last one would show: the field would then not
    // read just "one" at the end.
    device->type_text(field, "two words", false);
    device->clear_element(field);
    device->type_text({}, "one", false);
    EXPECT_TRUE(entries.gets("text one"));
    // The window has already reported the later text, so an "all" caused by the clearing would be
    // in the list by now.
    EXPECT_THAT(entries.events(), Not(Contains("all")));
}

TEST_F(DesktopDeviceTest, TypesOnceIntoAProgramThatHangs)
{
    start();
    // The window is stopped for three seconds while the device types, so the device gets no sign
    // that its text has arrived. A second attempt would leave the text in the field twice.
    window.stop();
    auto hanging = std::async(std::launch::async, [&] {
        tarvik_sleep(3);
        window.go_on();
    });
    device->type_text(FIELD, "late", false);
    hanging.get();
    // The r lands behind the pasted text, and "late" becomes "later" only if the text was inserted
    // exactly once.
    device->press_key(KEY_R); // behind all that went before
    EXPECT_TRUE(window.gets("text later"));
    EXPECT_EQ(clipboard(), "late");
}

TEST_F(DesktopDeviceTest, TypesNothingWhereNoWindowGetsTheKeys)
{
    start();
    device->click(BoundBox(600, 400, 610, 410), 0, 0, false); // the bare desktop
    X11Connection connection;
    auto give_focus = [&](xcb_window_t window) {
        connection.check(
            xcb_set_input_focus_checked(connection, XCB_INPUT_FOCUS_POINTER_ROOT, window, XCB_CURRENT_TIME));
    };
    // These are three ways of having no receiver: no focus at all, the focus on the root window,
    // and the focus that follows the pointer while the pointer is over the bare desktop.
    for (const xcb_window_t none :
         {xcb_window_t(XCB_NONE), connection.root(), xcb_window_t(XCB_INPUT_FOCUS_POINTER_ROOT)}) {
        give_focus(none);
        FastTime time(50);
        EXPECT_THAT(message_of<RuntimeError>([&] { device->type_text({}, "lost", false); }),
                    HasSubstr("No window takes the keys"));
        // A plain key such as Enter is refused like a text, whereas the shortcut and F12 below
        // must pass without an error.
        EXPECT_THROW(device->press_key(ENTER), RuntimeError);
        device->hot_key({LEFT_ALT, TAB}); // which may call the desktop itself
        device->press_key(F12);
    }
    // The focus still follows the pointer from the last round. The click into FIELD moves the
    // pointer over the window, which thereby gets the keys.
    device->type_text(FIELD, "found", false); // the keys go where the pointer is
    EXPECT_TRUE(window.gets("text found"));
}

TEST_F(DesktopDeviceTest, TypesKeysIntoAFieldWhenAskedTo)
{
    copy("before");
    start();
    // The accented letters, digits and braces must arrive as they stand. The clipboard keeps its
    // old text, as it isn't used for this way of typing.
    device->type_keys(FIELD, "P\u0159\u00cd 1.234,56 {@}", false);
    EXPECT_TRUE(window.gets("text P\u0159\u00cd 1.234,56 {@}"));
    EXPECT_EQ(clipboard(), "before");
}

TEST_F(DesktopDeviceTest, LeavesNoSecretOnTheClipboard)
{
    copy("before");
    start();
    // A busy program takes the text late.
    window.stop();
    auto busy = std::async(std::launch::async, [&] {
        tarvik_sleep(0.7);
        window.go_on();
    });
    device->type_text(FIELD, "my password", true);
    // Both checks belong together: the old text must be back as soon as type_text() returns, and
    // yet the window, which was stopped for 0.7 seconds, must have received the whole password.
    EXPECT_EQ(clipboard(), "before");
    EXPECT_TRUE(window.gets("text my password"));
}

TEST_F(DesktopDeviceTest, GoesOnWhenTheOwnerOfTheClipboardHangs)
{
    HangingOwner owner;
    start();
    // Reading needs an answer from the owner and ends in a timeout. Typing must still work,
    // although the old content can't be fetched to be given back later.
    EXPECT_THAT(message_of<TimeoutError>([&] { device->get_clipboard_value(); }), HasSubstr("does not hand"));
    device->type_text(FIELD, "typed", true);
    EXPECT_TRUE(window.gets("text typed"));
}

TEST_F(DesktopDeviceTest, GivesUpOnProgramsThatHang)
{
    start();
    // Finds the child process of this test that holds the clipboard for the device. It is then
    // stopped, not killed, so it still exists but no longer answers.
    const std::string holder = output_of(fmt::format("pgrep -P {} -f ^tarvik_clipboard", getpid()));
    kill(std::stoi(holder), SIGSTOP);
    {
        FastTime time(50);
        EXPECT_THAT(message_of<TimeoutError>([&] { device->set_clipboard_value("text"); }),
                    HasSubstr("The program that holds the clipboard did not react"));
    }
    // The holder is never continued, so this call can succeed only if the device no longer depends
    // on the stopped process.
    device->set_clipboard_value("text");
    EXPECT_EQ(clipboard(), "text");

    desktop.hang();
    FastTime time(50);
    EXPECT_THAT(message_of<TimeoutError>([&] { device->get_screen(); }),
                HasSubstr("has not answered for 20 seconds"));
    // The desktop has to answer again before the fixture takes down the window and the device.
    desktop.hang(false);
}

TEST_F(DesktopDeviceTest, TakesLongTextsFromAndToOthers)
{
    start();
    std::string text(16'777'180, 'x'); // the longest for this server
    device->set_clipboard_value(text);
    // One byte above the limit must raise an error and not be cut off silently. The text set
    // before stays on the clipboard, as the file shows.
    EXPECT_THROW(device->set_clipboard_value(text + "x"), ValueError);
    TemporaryFolder folder;
    std::string file = folder.path() / "text";
    output_of("xclip -out -selection clipboard > " + file);
    EXPECT_EQ(read_file(file).size(), text.size());
    // Puts something else on the clipboard, so that the long text read at the end can only have
    // come from xclip.
    device->set_clipboard_value("short");
    // xclip stays in the background to serve the selection. Its output is redirected because it
    // would otherwise hold the pipe open on which output_of() waits.
    output_of("xclip -in -selection clipboard " + file + " >/dev/null");
    EXPECT_TRUE(comes_true([&] { return device->get_clipboard_value() == text; }));
}

TEST_F(DesktopDeviceTest, WorksOneOfTwoMonitors)
{
    // Splits the 800 pixels into a left monitor of 500 and a right one of 300 that begins at x
    // 500.
    output_of(
        "xrandr --setmonitor left 500/100x600/100+0+0 screen --setmonitor right 300/100x600/100+500+0 none");
    start();
    EXPECT_EQ(device->get_screen().width(), 500);
    device->switch_display(2);
    EXPECT_EQ(device->get_screen().width(), 300);
    device->move_over(BoundBox(10, 20, 30, 40), 1, 2);
    // Coordinates count from the corner of the chosen monitor. The box has its centre at (20, 30),
    // the offset makes it (21, 32), and the monitor adds 500 to x.
    EXPECT_EQ(open_desktop()->pointer(), Point(521, 32));
    EXPECT_EQ(
        message_of<ValueError>([&] { device->switch_display(5); }),
        "Display with ID - 5 is not available. Available displays '[{'left': 0, 'top': 0, 'width': 500, "
        "'height': 600}, {'left': 500, 'top': 0, 'width': 300, 'height': 600}]'");
    // The failed switch must leave the chosen display as it was.
    EXPECT_EQ(device->get_display_id(), 2);
    // Zero stands for the whole desktop, across both monitors.
    device->switch_display(0);
    EXPECT_EQ(device->get_screen().width(), 800);

    device->switch_display(1);
    output_of("xrandr --delmonitor left --delmonitor right");
    // Display 1 was 500 wide a moment ago. The device has to notice by itself that the monitors
    // are gone, without another switch_display().
    EXPECT_EQ(device->get_screen().width(), 800) << "the monitor has changed";
}

TEST_F(DesktopDeviceTest, NoticesTheEndOfTheDesktop)
{
    start();
    EXPECT_TRUE(device->is_running());
    desktop.end();
    EXPECT_THAT(message_of<ConnectionError>([&] { device->get_screen(); }), HasSubstr("is lost"));
    EXPECT_FALSE(device->is_running());
    // Closing must also work when there is no server left to talk to.
    device->close();
    // DISPLAY is still set here, so the failure comes from the missing server. Once the variable
    // is removed, the message has to name that cause instead.
    EXPECT_THAT(message_of<ConnectionError>([&] { device->start(); }), HasSubstr("no X server runs there"));
    unsetenv("DISPLAY");
    EXPECT_THAT(message_of<ConnectionError>([&] { device->start(); }), HasSubstr("DISPLAY is not set"));
    EXPECT_EQ(message_of<ValueError>([&] { device->get_screen(); }), "Client was not initialized");
}

TEST(DesktopDevice, SaysWhenNothingCanHoldItsClipboard)
{
    VirtualDesktop desktop("800x600x24", {"-maxclients", "64"});
    std::list<X11Connection> others;
    // The loop has no other way out than the exception thrown when the server accepts no more
    // clients. The list keeps the connections open until then.
    auto connect_all = [&] {
        while (true)
            others.emplace_back();
    };
    EXPECT_THROW(connect_all(), ConnectionError);
    // Frees a single place: enough for the device's own connection, but not for the one that holds
    // the clipboard.
    others.pop_back();
    DesktopDevice device("desktop-1", {.display_id = 1});
    std::string failure;
    // The server may notice the closed connection a little late. Until then start() fails because
    // it can't connect at all, so it is repeated until the failure is a different one.
    comes_true([&] { // once the server has seen that there is room for one more
        failure = message_of<ConnectionError>([&] { device.start(); });
        return failure.find("no X server") == failure.npos;
    });
    EXPECT_THAT(failure, HasSubstr("holds the clipboard"));
}

TEST(DesktopDevice, ManagesWithAPlainServer)
{
    // Without shared memory, damage reports and RANDR the device has to take its pictures and find
    // its display with the core protocol. The second picture must still show the change.
    VirtualDesktop desktop("800x600x24",
                           {"-extension", "MIT-SHM", "-extension", "DAMAGE", "-extension", "RANDR"});
    DesktopWindow window;
    DesktopDevice device("desktop-1", {.display_id = 1});
    device.start();
    EXPECT_EQ(colour_at(device.get_screen(), 200, 150), cv::Vec3b(0x30, 0x20, 0x10));
    device.click(AREA, 0, 0, false);
    ASSERT_TRUE(window.gets("green"));
    EXPECT_EQ(colour_at(device.get_screen(), 200, 150), cv::Vec3b(0, 0xff, 0));
}

namespace {

struct StartedByEditor
{
    // The variable belongs to the whole process, so the tests create this object before start()
    // and its destructor removes the variable for those that follow.
    StartedByEditor() { setenv(BESIDE_EDITOR_KEY, "1", true); }
    ~StartedByEditor() { unsetenv(BESIDE_EDITOR_KEY); }
};

// A white window of a program that marks it as the editor does, or is a terminal and has started the robot.
class MarkedWindow
{
public:
    MarkedWindow(int left, int top, bool is_managed, bool is_terminal = false)
    {
        // The values follow the order of the mask bits: the background first, then
        // override-redirect, which is 1 when the window is not to be managed.
        const std::uint32_t values[]{connection_.screen().white_pixel, !is_managed};
        connection_.check(xcb_create_window_checked(
            connection_, XCB_COPY_FROM_PARENT, window_, connection_.root(), static_cast<std::int16_t>(left),
            static_cast<std::int16_t>(top), 100, 50, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT,
            XCB_CW_BACK_PIXEL | XCB_CW_OVERRIDE_REDIRECT, values));
        constexpr std::uint32_t YES = 1;
        // WM_CLASS consists of two strings, each ended by a null byte. The length of 12 is given
        // explicitly because it counts both: 5 + 1 + 5 + 1.
        constexpr std::string_view NAMES("xterm\0XTerm", 12);
        if (is_terminal)
            connection_.check(xcb_change_property_checked(connection_, XCB_PROP_MODE_REPLACE, window_,
                                                          XCB_ATOM_WM_CLASS, XCB_ATOM_STRING, 8, NAMES.size(),
                                                          NAMES.data()));
        else
            connection_.check(xcb_change_property_checked(connection_, XCB_PROP_MODE_REPLACE, window_,
                                                          connection_.atom(EDITOR_WINDOW), XCB_ATOM_CARDINAL,
                                                          32, 1, &YES));
        // The window is mapped only after its mark is set, so nobody sees it unmarked.
        connection_.check(xcb_map_window_checked(connection_, window_));
    }

    // Under a window manager this is only a request, which may be carried out later, so tests wait
    // until the effect shows.
    void move(std::uint32_t left, std::uint32_t top)
    {
        const std::uint32_t place[]{left, top};
        connection_.check(xcb_configure_window_checked(connection_, window_,
                                                       XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y, place));
    }
    void lower()
    {
        constexpr std::uint32_t BELOW = XCB_STACK_MODE_BELOW;
        connection_.check(
            xcb_configure_window_checked(connection_, window_, XCB_CONFIG_WINDOW_STACK_MODE, &BELOW));
    }
    bool has_focus() { return window_with_focus(connection_) == window_; }
    xcb_window_t id() const { return window_; }

private:
    X11Connection connection_;
    // The id comes from connection_, which therefore has to be declared first. When the connection
    // closes, the server destroys the window.
    const xcb_window_t window_ = xcb_generate_id(connection_);
};

class WindowManager
{
public:
    WindowManager()
    {
        // openbox runs its startup command once it is working, and that command creates the file
        // waited for here. Windows mapped earlier might not be managed.
        EXPECT_TRUE(comes_true([&] { return exists(is_ready_); }));
    }

private:
    // The order matters: the path needs the folder and the process needs the path. At the end the
    // process goes first, while its folder still exists.
    const TemporaryFolder folder_;
    const std::filesystem::path is_ready_ = folder_.path() / "ready";
    const ChildProcess process_{{"openbox", {"--startup", "touch " + is_ready_.string()}}};
};

// A window as toolkits make them; with an `owner` a modal dialog.
xcb_window_t show_window(X11Connection& connection, const Area& place, xcb_window_t owner = XCB_NONE)
{
    const xcb_window_t window = xcb_generate_id(connection);
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, connection.root(), 0, 0,
                      static_cast<std::uint16_t>(place.width()), static_cast<std::uint16_t>(place.height()),
                      0, XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    auto set = [&](std::string_view name, xcb_atom_t type, std::vector<std::uint32_t> values) {
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, window, connection.atom(name), type, 32,
                            static_cast<std::uint32_t>(values.size()), values.data());
    };
    // This flag says that the user chose the position in the two numbers behind it, which makes
    // window managers respect it instead of placing the window themselves.
    constexpr std::uint32_t ASKED_BY_USER = 1;
    set("WM_NORMAL_HINTS", XCB_ATOM_WM_SIZE_HINTS,
        {ASKED_BY_USER, std::uint32_t(place.x_min), std::uint32_t(place.y_min)});
    // An owner makes the window a modal dialog with the title "Question", which the tests look for
    // in error messages. Without one, neither title nor state is set.
    if (owner) {
        set("WM_TRANSIENT_FOR", XCB_ATOM_WINDOW, {owner});
        set("_NET_WM_STATE", XCB_ATOM_ATOM, {connection.atom("_NET_WM_STATE_MODAL")});
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, window, XCB_ATOM_WM_NAME, XCB_ATOM_STRING, 8,
                            8, "Question");
    }
    connection.check(xcb_map_window_checked(connection, window));
    return window;
}

// PLAIN is the grey that screenshots show in place of windows the device hides, and OF_WINDOW is
// the helper window's colour before a click turns it green.
const cv::Vec3b PLAIN(128, 128, 128), OF_WINDOW(0x30, 0x20, 0x10);

}

TEST_F(DesktopDeviceTest, NeitherSeesNorWorksTheEditorThatStartedIt)
{
    const StartedByEditor start_of_robot;
    start();
    // The editor covers x 250 to 350 and y 120 to 170. The point (300, 140) is therefore hidden by
    // it, while (200, 140) still shows the helper window.
    MarkedWindow editor(250, 120, false);
    EXPECT_EQ(colour_at(device->get_screen(), 300, 140), PLAIN);
    EXPECT_EQ(colour_at(device->get_screen(), 200, 140), OF_WINDOW);
    const BoundBox behind(290, 130, 310, 150);
    EXPECT_THAT(message_of([&] { device->click(behind, 0, 0, false); }), HasSubstr("Move that window away"));
    // The refused click must not have reached the window below either.
    EXPECT_EQ(events_without_moves(), std::vector<std::string>());

    editor.move(20, 120);
    EXPECT_EQ(colour_at(device->get_screen(), 300, 140), OF_WINDOW);
    EXPECT_EQ(colour_at(device->get_screen(), 60, 140), PLAIN);
    // With the editor moved to x 20 to 120 the same box is free, and the click goes through.
    device->click(behind, 0, 0, false);
    EXPECT_TRUE(window.gets("up 1 300 140"));
    editor.lower();
    // The editor now lies below the helper window, so its place shows the green left by the click
    // and no longer the grey.
    EXPECT_TRUE(comes_true([&] { return colour_at(device->get_screen(), 60, 140) == cv::Vec3b(0, 0xff, 0); }))
        << "what stands before the editor is seen";
}

TEST_F(DesktopDeviceTest, GivesNoKeysToTheEditorThatStartedIt)
{
    const StartedByEditor start_of_robot;
    const WindowManager manager;
    start();
    MarkedWindow editor(500, 300, true);
    ASSERT_TRUE(comes_true([&] { return editor.has_focus(); }));
    // Moves the window from wherever the manager placed it to a known spot. The point (550, 305)
    // then lies on the frame, which has to be hidden like the content.
    editor.move(500, 300);
    EXPECT_TRUE(comes_true([&] { return colour_at(device->get_screen(), 550, 305) == PLAIN; }))
        << "its frame is a part of it";
    // No box is given and the editor has the focus, so the device has to see to it that the keys
    // go to the helper window instead.
    device->type_text({}, "Hello", false);
    EXPECT_TRUE(window.gets("text Hello"));
}

TEST_F(DesktopDeviceTest, NeitherSeesNorWorksTheTerminalInWhichItWasStarted)
{
    const WindowManager manager;
    MarkedWindow terminal(500, 300, true, true);
    ASSERT_TRUE(comes_true([&] { return terminal.has_focus(); }));
    terminal.move(500, 300);
    start();
    device->type_text({}, "Hello", false);
    EXPECT_TRUE(window.gets("text Hello"));

    // The environment variable isn't set in this test, so the editor's mark has no effect and its
    // white stays visible.
    MarkedWindow editor(500, 400, true);
    ASSERT_TRUE(comes_true([&] { return editor.has_focus(); }));
    editor.move(500, 400);
    const cv::Vec3b white(255, 255, 255);
    EXPECT_TRUE(comes_true([&] {
        // Both points are read from one screenshot, so that the grey terminal and the white editor
        // are seen at the same moment.
        const Screen screen = device->get_screen();
        return colour_at(screen, 550, 335) == PLAIN && colour_at(screen, 550, 435) == white;
    })) << "a script sees the editor as any other program";
}

TEST_F(DesktopDeviceTest, KnowsItsTerminalWithoutAWindowManager)
{
    MarkedWindow terminal(500, 300, true, true);
    start();
    X11Connection connection;
    // Without a manager the focus is set to follow the pointer, which is then placed over the
    // terminal. has_focus() must find the window under the pointer in that case.
    connection.check(xcb_set_input_focus_checked(connection, XCB_INPUT_FOCUS_POINTER_ROOT,
                                                 XCB_INPUT_FOCUS_POINTER_ROOT, XCB_CURRENT_TIME));
    connection.check(xcb_warp_pointer_checked(connection, XCB_NONE, connection.root(), 0, 0, 0, 0, 550, 320));
    EXPECT_TRUE(terminal.has_focus());
    EXPECT_EQ(colour_at(device->get_screen(), 550, 335), PLAIN);
    device->type_text({}, "Hello", false);
    EXPECT_TRUE(window.gets("text Hello"));
}

// Its server has no parent, and the program runs on a terminal of its own.
TEST_F(DesktopDeviceTest, KnowsItsTerminalBehindAMultiplexer)
{
    const TemporaryFolder folder;
    const std::string socket = (folder.path() / "socket").string(), id = (folder.path() / "id").string();
    MarkedWindow terminal(500, 300, true, true);
    // script provides the terminal on which tmux can run. Inside, the shell writes its process id
    // to the file, and exec lets sleep take over the same id, so that the number stays valid.
    const ChildProcess look{{"sh",
                             {"-c", "script -qc \"TERM=xterm tmux -S " + socket + " new 'echo \\$\\$ >" + id +
                                        "; exec sleep 60'\" /dev/null >/dev/null"}}};
    // The shell creates the file before it writes to it, so its existence alone isn't enough.
    ASSERT_TRUE(comes_true([&] { return exists(std::filesystem::path(id)) && !read_file(id).empty(); }));
    X11Connection connection;
    const auto program = static_cast<std::uint32_t>(std::stoul(read_file(id)));
    EXPECT_EQ(terminal_of(connection, program), terminal.id());
    // The tmux server runs detached from its starter and has to be ended explicitly.
    output_of("tmux -S " + socket + " kill-server");
    // Process 1 was started from no terminal window, so the search must end without a result.
    EXPECT_EQ(terminal_of(connection, 1), XCB_NONE);
}

TEST_F(DesktopDeviceTest, EditsACellWhoseTextEndsWithAnEnter)
{
    const WindowManager manager;
    start();
    DesktopWindow table("cell_window.py");
    device->click(BoundBox(470, 70, 660, 90), 0, 0, false);
    device->type_line("2027", false);
    // The cell must have its value while the window stays open, so an Enter that the text already
    // contained may not be followed by one that reaches the table.
    device->end_line(false, true);
    EXPECT_TRUE(table.gets("text 2027"));
    EXPECT_THAT(table.events(), Not(Contains("closed")));
}

TEST_F(DesktopDeviceTest, KnowsTheDialogInFront)
{
    const WindowManager manager;
    start();
    X11Connection connection;
    const xcb_window_t main = show_window(connection, {100, 250, 700, 550});
    // All three boxes lie over the main window. Once the dialog is shown, the second falls on its
    // content and the third on the title bar that the manager adds at its top.
    const BoundBox behind(150, 400, 160, 410), in_dialog(400, 400, 410, 410), title(400, 305, 410, 310);
    auto standing = [&] { return device->get_standing({behind, in_dialog, title}); };
    EXPECT_THAT(standing(), Each(Standing()));
    const xcb_window_t dialog = show_window(connection, {300, 300, 600, 500}, main);
    // The place behind keeps the default standing. The title bar belongs to the front dialog too
    // but doesn't count as a place to click.
    const std::vector<Standing> expected{{}, {.depth = 0}, {.title_depth = 0, .takes_click = false}};
    EXPECT_TRUE(comes_true([&] { return standing() == expected; }));

    device->click(in_dialog, 0, 0, false);
    EXPECT_THAT(message_of([&] { device->click(behind, 0, 0, false); }), HasSubstr("the dialog 'Question'"));
    connection.check(xcb_unmap_window_checked(connection, dialog));
    // With the dialog unmapped, the click that was refused before has to pass.
    device->click(behind, 0, 0, false);
}

TEST_F(DesktopDeviceTest, KnowsTheCornerOfAWindowThatDrawsItsTitle)
{
    const WindowManager manager;
    start();
    X11Connection connection;
    const xcb_window_t window = show_window(connection, {100, 250, 700, 550});
    // Both boxes have the same height on the screen, but only the first is near the right edge of
    // the window, which ends at x 700.
    const BoundBox corner(685, 272, 695, 282), button(400, 272, 410, 282);
    const auto are_in_corner = [&] {
        const auto standing = device->get_standing({corner, button});
        return std::pair(standing[0].is_in_corner, standing[1].is_in_corner);
    };
    const BoundBox title(400, 255, 410, 260);
    // Waits for the manager's frame: the title bar takes no click, whereas the bare window would.
    ASSERT_TRUE(comes_true([&] { return device->get_standing({title})[0].takes_click == false; }));
    EXPECT_EQ(are_in_corner(), std::pair(false, false));
    // The first number says that the field for decorations is valid, and its value 0 asks for no
    // frame. The content then reaches the top edge, so the box on the right counts as being in the
    // corner.
    const std::uint32_t no_frame[]{2, 0, 0, 0, 0};
    const xcb_atom_t hints = connection.atom("_MOTIF_WM_HINTS");
    connection.check(xcb_change_property_checked(connection, XCB_PROP_MODE_REPLACE, window, hints, hints, 32,
                                                 5, no_frame));
    EXPECT_TRUE(comes_true([&] { return are_in_corner() == std::pair(true, false); }));
}

TEST_F(DesktopDeviceTest, KnowsADialogToWhichItsProgramReturns)
{
    const WindowManager manager;
    start();
    const DesktopWindow program("dialog_window.py");
    // This box lies on the dialog, so the click must pass, while the next one, at (105, 305),
    // falls on the window behind and must be refused by name.
    EXPECT_NO_THROW(device->click(BoundBox(495, 300, 505, 310), 0, 0, false));
    EXPECT_THAT(message_of([&] { device->click(BoundBox(100, 300, 110, 310), 0, 0, false); }),
                HasSubstr("the dialog 'Question'"));
}

// Programs that take the focus by themselves leave it there, and tell nobody that they do.
TEST_F(DesktopDeviceTest, KnowsADialogThatKeepsTheFocus)
{
    const WindowManager manager;
    start();
    X11Connection connection;
    const auto set = [&](xcb_window_t window, xcb_atom_t name, xcb_atom_t type,
                         const std::vector<std::uint32_t>& values) {
        connection.check(xcb_change_property_checked(connection, XCB_PROP_MODE_REPLACE, window, name, type,
                                                     32, static_cast<std::uint32_t>(values.size()),
                                                     values.data()));
    };
    // The dialog is created without an owner, so show_window() doesn't make it modal. It gets only
    // the link to its main window, and at first both can be clicked.
    const xcb_window_t main = show_window(connection, {100, 250, 700, 550}),
                       dialog = show_window(connection, {300, 300, 600, 500});
    set(dialog, XCB_ATOM_WM_TRANSIENT_FOR, XCB_ATOM_WINDOW, {main});
    const BoundBox behind(150, 400, 160, 410), in_dialog(400, 400, 410, 410);
    const auto is_dialog_in_front = [&] { return device->get_standing({in_dialog})[0].depth == 0; };
    ASSERT_TRUE(comes_true(is_dialog_in_front));
    device->click(in_dialog, 0, 0, false);
    device->click(behind, 0, 0, false);

    // The flag marks the input field behind it as valid, and that field is 0: the window asks not
    // to be given the focus. Together with WM_TAKE_FOCUS this means that the program would take it
    // by itself, which this one never does.
    constexpr std::uint32_t TELLS_OF_INPUT = 1;
    set(main, XCB_ATOM_WM_HINTS, XCB_ATOM_WM_HINTS, {TELLS_OF_INPUT, 0, 0, 0, 0, 0, 0, 0, 0});
    set(main, connection.atom("WM_PROTOCOLS"), XCB_ATOM_ATOM, {connection.atom("WM_TAKE_FOCUS")});
    device->click(in_dialog, 0, 0, false);
    // The window manager updates this property with a delay. The next click has to wait until the
    // dialog is the active window again.
    ASSERT_TRUE(comes_true([&] {
        return numbers_of(connection, connection.root(), connection.atom("_NET_ACTIVE_WINDOW")) ==
               std::vector<std::uint32_t>{dialog};
    }));
    EXPECT_THAT(message_of([&] { device->click(behind, 0, 0, false); }), HasSubstr("Close the dialog first"));
}

// Its program has named no window for it, or one that never shows.
TEST_F(DesktopDeviceTest, KnowsWhichWindowsAMessageOfTheWholeProgramBlocks)
{
    const WindowManager manager;
    start();
    // Two connections count as two programs, as the message must block only windows of its own.
    X11Connection program, other_program;
    const auto show = [](X11Connection& connection, int x, int y, xcb_window_t owner = XCB_NONE) {
        const xcb_window_t window = show_window(connection, {0, 0, 160, 100}, owner);
        const std::uint32_t corner[]{std::uint32_t(x), std::uint32_t(y)};
        // The position is requested again in each attempt until the window is there. The middle of
        // the 160 x 100 window is compared, with 30 pixels of tolerance for the frame.
        EXPECT_TRUE(comes_true([&] { // the window manager has a place of its own for it at first
            connection.check(xcb_configure_window_checked(connection, window,
                                                          XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y, corner));
            const auto at =
                connection.answer(xcb_translate_coordinates_reply,
                                  xcb_translate_coordinates(connection, window, connection.root(), 80, 50));
            return std::abs(at->dst_x - x - 80) < 30 && std::abs(at->dst_y - y - 50) < 30;
        }));
        return window;
    };
    // Gives a box of 4 x 4 pixels around the middle of a window shown at that position: middle(20,
    // 250) is centred on (100, 300).
    const auto middle = [](int x, int y) { return BoundBox(x + 78, y + 48, x + 82, y + 52); };
    const xcb_window_t hidden = xcb_generate_id(program);
    xcb_create_window(program, XCB_COPY_FROM_PARENT, hidden, program.root(), 0, 0, 10, 10, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    show(program, 20, 250);
    show(other_program, 20, 420);
    // The root window as owner names no particular window, and hidden is an owner that is never
    // mapped. Both have to be treated alike.
    for (const xcb_window_t owner : {program.root(), hidden}) {
        const xcb_window_t message = show(program, 220, 250, owner);
        const xcb_window_t newer = show(program, 420, 250);
        // The message itself, a window its program opened later and a window of the other program
        // stay usable. Only the window that was there before the message is blocked.
        for (const BoundBox& box : {middle(220, 250), middle(420, 250), middle(20, 420)})
            EXPECT_NO_THROW(device->click(box, 0, 0, false));
        EXPECT_THAT(message_of([&] { device->click(middle(20, 250), 0, 0, false); }),
                    HasSubstr("the dialog 'Question'"));
        program.check(xcb_unmap_window_checked(program, message));
        EXPECT_NO_THROW(device->click(middle(20, 250), 0, 0, false));
        // Clears the place for the next round, which opens its own newer window there.
        program.check(xcb_destroy_window_checked(program, newer));
    }
}

}
