#include "tarvik/device/desktop/desktop_device.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/constants/environment.h"
#include "tarvik/device/complete_driver.h"
#include "tarvik/device/factory.h"
#include "tarvik/device/line_break.h"
#include "tarvik/device/paste.h"
#include "tarvik/device/place_for_wheel.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <fmt/format.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr double POINTER_STEP = 0.01;      // seconds between two positions of a moving pointer
constexpr double PAUSE = 0.1;              // seconds that a program gets to notice a click
constexpr double SHORT_PAUSE = 0.02;       // seconds between two looks at what comes at once
constexpr double PATIENCE_WITH_PASTE = 2;  // seconds for a busy program to take the text
constexpr double PATIENCE_WITH_KEYS = 2;   // seconds for it to show what was typed
constexpr double PATIENCE_WITH_FOCUS = 5;  // seconds for a program to show its window
constexpr double PATIENCE_WITH_DIALOG = 1; // seconds for it to close one
constexpr double PATIENCE_WITH_MENU = 3;   // seconds for it to close one when asked to
constexpr double TIME_TO_MARK = 0.5;       // seconds for a program to show what is marked
constexpr double TIME_TO_CLEAR = 0.3;      // seconds for it to show what was deleted
constexpr double TIME_TO_COPY = 1;         // seconds for it to copy what is marked
constexpr double TIME_TO_CLOSE = 0.3;      // seconds in which a menu goes that has done its work
constexpr double TIME_TO_OPEN = 0.4;       // seconds in which the pointer alone opens the next menu
constexpr double TIME_TO_FILL = 0.5;       // seconds for a program to deal with the field that was left
constexpr double TIME_TO_PRESS = 0.35;     // seconds for which an Enter may hold a button down

// Seconds without a change, after the last one and where none came. Less will do for a program that tells
// that it has taken the input.
constexpr double IDLE_REST = 0.3;
constexpr double IDLE_TIME_TO_REACT = 1.5, TIME_TO_REACT = 2.5;

constexpr const char* WITHOUT_FIELD =
    "Nothing was deleted, because there is no text cursor: the keys might clear a whole table or list. Name "
    "the field, or click into it first. The cell of a table may need a double-click.";

constexpr const char* WITHOUT_TEXT =
    "What has the focus takes no text: it has taken nothing from the clipboard, and the keys have changed "
    "nothing on the screen. Click into the field first. Where typed text never shows, give "
    "per_char_sleep_time.";

constexpr const char* WITHOUT_EFFECT =
    "The text shows nowhere on the screen. What has the focus may be read-only, or take no such text. Click "
    "into the field first. Where typed text never shows, give per_char_sleep_time.";

const bool REGISTERED = register_device(
    DeviceConstants::DESKTOP, [](const std::string& robot_id, const DeviceSpecs& specs, const RunFolder&) {
        return std::make_unique<DesktopDevice>(robot_id, std::get<DesktopDeviceSpecs>(specs));
    });

// Other keys may call the desktop itself, and so may these together with others.
bool is_for_windows(const KeyChain& key)
{
    using enum BaseKey;
    constexpr BaseKey KEYS[] = {ENTER,   TAB,       SPACE,      BACKSPACE,   DELETE,   HOME,      END,
                                PAGE_UP, PAGE_DOWN, LEFT_ARROW, RIGHT_ARROW, UP_ARROW, DOWN_ARROW};
    return std::ranges::any_of(KEYS, [&](BaseKey other) { return key == KeyChain(other); });
}

[[noreturn]] void throw_behind(const std::string& dialog)
{
    throw RuntimeError(fmt::format("The window behind the dialog{} takes no clicks. Close the dialog first.",
                                   dialog.empty() ? "" : " '" + dialog + "'"));
}

std::string clipboard_text_or_nothing(DesktopPlatform& platform)
{
    try {
        return platform.clipboard_text();
    } catch (const TimeoutError&) { // the program that owns it hangs
        return "";
    }
}

}

DesktopDevice::DesktopDevice(std::string robot_id, const DesktopDeviceSpecs& specs)
    : BaseDevice(std::move(robot_id)), specs_(specs), display_id_(specs.display_id)
{
    logger().debug("initialized");
}

DesktopPlatform& DesktopDevice::platform() const
{
    if (!platform_)
        throw ValueError("Client was not initialized");
    return *platform_;
}

void DesktopDevice::start()
{
    logger().debug("Starting device");
    platform_ = open_desktop();
    try {
        switch_display(display_id_);
    } catch (const std::exception&) {
        platform_.reset();
        throw;
    }
}

void DesktopDevice::close()
{
    platform_.reset();
}

void DesktopDevice::switch_display(int display_id)
{
    std::vector<Monitor> monitors = platform().monitors();
    if (display_id < 0 || display_id > static_cast<int>(monitors.size()))
        throw ValueError(fmt::format("Display with ID - {} is not available. Available displays '{}'",
                                     display_id, printed(sent(monitors))));
    Monitor monitor = display_id == 0 ? around(monitors) : monitors[static_cast<std::size_t>(display_id - 1)];
    view_ = view_of(monitor, SYSTEM_NAME);
    logger().debug(fmt::format("Display {} is {}, pointer scale {}", display_id,
                               printed(to_value(view_.monitor)), view_.scale));
    monitors_ = std::move(monitors);
    display_id_ = display_id;
}

Screen DesktopDevice::get_screen()
{
    if (platform().monitors() != monitors_) // another resolution, or a monitor more or less
        switch_display(display_id_);
    return platform().capture(view_.monitor);
}

// What a program does may take it several steps, with pauses in which it looks idle.
bool DesktopDevice::has_dealt_with_input(const VisibleEffect& effect)
{
    text_place(); // notes the window that the click has led to
    switch (platform().program_state(effect.sent)) {
    case ProgramState::busy:
        return false;
    case ProgramState::idle:
        return effect.is_settled(IDLE_REST, IDLE_TIME_TO_REACT);
    default:
        return effect.is_settled(USUAL_REST, TIME_TO_REACT);
    }
}

void DesktopDevice::check_free(const Point& place) const
{
    if (platform().is_under_hidden_window(place))
        throw RuntimeError(
            "The window of the editor or terminal that started the robot covers this place of the screen, "
            "so the robot can't reach what is behind it. Move that window away.");
}

void DesktopDevice::move_over(const BoundBox& box, int offset_x, int offset_y)
{
    Point target = view_.pointer_position(box.center_point().move(offset_x, offset_y));
    log_mouse_event("move-over", target, box, offset_x, offset_y);
    check_free(target);
    place_for_wheel_ = place_for_wheel(box);
    Point start = platform().pointer();
    // What lies between would notice the pointer: an open menu gives way to the next one in its bar. Only a
    // drag needs the whole way.
    if (!is_holding_ && start != target)
        start = target.move(-1, 0);
    // The last pixel of a drag is kept for when the program follows.
    const Point way = target.move(is_holding_ ? -1 : 0, 0) - start;
    int steps = std::max(static_cast<int>(specs_.mouse_speed / POINTER_STEP), 1);
    for (int step = 1; step <= steps; ++step) {
        platform().move_pointer(start + way * (static_cast<double>(step) / steps));
        tarvik_sleep(specs_.mouse_speed / steps);
    }
    if (is_holding_) {
        tarvik_sleep(TIME_TO_DRAG);
        platform().move_pointer(target);
    }
}

bool DesktopDevice::close_menus_before(const BoundBox& target, int offset_x, int offset_y)
{
    if (target.label == TarvikCoreElementLabels::AREA_TYPE_BOX)
        return false;
    const Point place = view_.pointer_position(target.center_point().move(offset_x, offset_y));
    std::size_t open = platform().menus_before(place);
    if (open == 0)
        return false;
    const auto wait_for_fewer = [&](double patience) {
        const std::size_t before = open;
        for (const double end = monotonic_time() + patience; open >= before && monotonic_time() < end;
             open = platform().menus_before(place))
            tarvik_sleep(SHORT_PAUSE);
        return open < before;
    };
    wait_for_fewer(TIME_TO_CLOSE); // a key too many might close the dialog behind it
    while (open > 0) {
        logger().info("An open menu or list would take the click, so it is closed first");
        press_together(BaseKey::ESCAPE, 0);
        if (!wait_for_fewer(PATIENCE_WITH_MENU))
            throw RuntimeError(
                "An open menu or list takes the click, and Escape doesn't close it. Choose one "
                "of its entries or close it first.");
    }
    return true;
}

void DesktopDevice::close_menus()
{
    const Screen screen = get_screen();
    const int x = screen.width() - 1, y = screen.height() - 1; // where none of them is
    close_menus_before(BoundBox(x - 1, y - 1, x, y), 0, 0);
}

void DesktopDevice::go_to_click(const BoundBox& box, int offset_x, int offset_y)
{
    move_over(box, offset_x, offset_y);
    if (box.label == TarvikCoreElementLabels::AREA_TYPE_BOX)
        return;
    const Point target = view_.pointer_position(box.center_point().move(offset_x, offset_y));
    for (const double end = monotonic_time() + PATIENCE_WITH_DIALOG;; tarvik_sleep(PAUSE)) {
        const auto dialog = platform().dialog_before(target);
        if (!dialog)
            return;
        if (monotonic_time() > end)
            throw_behind(*dialog);
    }
}

void DesktopDevice::press_and_release(MouseButton button)
{
    platform().press_button(button);
    tarvik_sleep(TIME_OF_CLICK);
    platform().release_button(button);
}

void DesktopDevice::click_button(MouseButton button)
{
    focus_without_paste_.reset();
    clicked_.reset();
    place_ = {};
    const bool may_be_taken = platform().watch_click(platform().pointer());
    press_and_release(button);
    const double clicked = monotonic_time();
    while (may_be_taken) {
        const ProgramState state = platform().program_state(clicked); // before the question, to miss nothing
        if (const auto dialog = platform().dialog_that_took_click())
            throw_behind(*dialog);
        if (state == ProgramState::idle || monotonic_time() > clicked + PATIENCE_WITH_MENU ||
            (state == ProgramState::unknown && monotonic_time() > clicked + PATIENCE_WITH_DIALOG))
            break;
        tarvik_sleep(SHORT_PAUSE);
    }
    for (; const auto dialog = platform().dialog_that_keeps_focus(); tarvik_sleep(SHORT_PAUSE))
        if (monotonic_time() > clicked + PATIENCE_WITH_MENU)
            throw_behind(*dialog);
}

// Some programs miss a press that comes right behind the pointer, and close the menu again with a later one.
bool DesktopDevice::opens_next_menu(const Point& entry, std::size_t menus)
{
    for (const double end = monotonic_time() + TIME_TO_OPEN; menus > 0 && monotonic_time() < end;
         tarvik_sleep(SHORT_PAUSE))
        if (platform().menus_at(entry) > menus)
            return true;
    return false;
}

void DesktopDevice::click(const BoundBox& box, int offset_x, int offset_y, bool hold)
{
    log_mouse_event(hold ? "click-and-hold" : "click", std::nullopt, box, offset_x, offset_y);
    const Point place = view_.pointer_position(box.center_point().move(offset_x, offset_y));
    const std::size_t menus = hold ? 0 : platform().menus_at(place);
    go_to_click(box, offset_x, offset_y);
    typed_fields_.click(box, is_text_field(box) ? get_screen() : Screen());
    is_holding_ = hold;
    if (opens_next_menu(place, menus))
        return;
    if (!hold) {
        click_button(MouseButton::left);
        if (is_one_line(box))
            place_ = {.line = box};
        return;
    }
    focus_without_paste_.reset();
    clicked_.reset();
    place_ = {};
    platform().press_button(MouseButton::left);
}

void DesktopDevice::release()
{
    logger().debug("release event");
    platform().release_button(MouseButton::left);
    is_holding_ = false;
}

void DesktopDevice::double_click(const BoundBox& box, int offset_x, int offset_y)
{
    log_mouse_event("double-click", std::nullopt, box, offset_x, offset_y);
    go_to_click(box, offset_x, offset_y);
    press_and_release(MouseButton::left);
    tarvik_sleep(BETWEEN_CLICKS);
    click_button(MouseButton::left);
}

void DesktopDevice::right_click(const BoundBox& box, int offset_x, int offset_y)
{
    log_mouse_event("right-click", std::nullopt, box, offset_x, offset_y);
    go_to_click(box, offset_x, offset_y);
    click_button(MouseButton::right);
}

void DesktopDevice::scroll(int count)
{
    if (auto place = place_for_wheel_)
        move_over(*place, 0, 0);
    check_free(platform().pointer());
    platform().turn_wheel(count);
}

void DesktopDevice::scroll_up(int count)
{
    scroll(count);
}

void DesktopDevice::scroll_down(int count)
{
    scroll(-count);
}

void DesktopDevice::click_into(const BoundBox& place, const BoundBox& element)
{
    log_element_event("click-into", element);
    go_to_click(place, 0, 0);
    const Screen before = get_screen();
    typed_fields_.click(element, before);
    click_button(MouseButton::left);
    const double clicked = monotonic_time();
    cursor_ = wait_for_text_cursor({
        .element = element,
        .place = place.center_point(),
        .before = before,
        .look = [this] { return get_screen(); },
        .is_busy = [&] { return platform().program_state(clicked) == ProgramState::busy; },
        .takes_keys = [this] { return platform().is_in_terminal() || platform().has_open_menu(); },
    });
    // What is left by the click may fill this field, too.
    while (platform().program_state(clicked) == ProgramState::busy &&
           monotonic_time() < clicked + TIME_TO_FILL)
        tarvik_sleep(SHORT_PAUSE);
    clicked_ = element;
    if (is_one_line(element))
        place_ = {.window = platform().window(), .line = element};
}

void DesktopDevice::go_to_end(const AddedText& text)
{
    if (platform().is_in_terminal() || platform().has_open_menu())
        return;
    if (const auto keys = keys_to_end(cursor_, text))
        press_together(*keys, 0);
}

void DesktopDevice::clear_element(const std::optional<BoundBox>& element)
{
    log_element_event("clear-element", element);
    if (element)
        click_into(*element, *element);
    wait_for_focus();
    const bool is_in_field = (clicked_ && is_text_field(*clicked_)) || has_text_cursor();
    TextPlace place = text_place();
    const Screen before = is_in_field && !place.line ? Screen() : get_screen();
    if (place.line)
        mark_line();
    else
        hot_key({BaseKey::LEFT_CONTROL, platform().marks_all_by_slash() ? BaseKey::SLASH : BaseKey::KEY_A});
    if (is_in_field || has_marked_line(before))
        press_key(BaseKey::BACKSPACE);
    if (place.line)
        mark_rest(*place.line, before);
    place.is_cleared = true;
    place_ = place;
}

// Some programs keep the key for themselves that deletes what is marked. What is typed next replaces it.
void DesktopDevice::mark_rest(const BoundBox& line, const Screen& before)
{
    if (!holds_text(before, line))
        return;
    Screen now = get_screen();
    for (const double end = monotonic_time() + TIME_TO_CLEAR; monotonic_time() < end; now = get_screen()) {
        if (!holds_text(now, line))
            return;
        tarvik_sleep(SHORT_PAUSE);
    }
    if (!has_other_text(before, now, line))
        mark_line();
}

// Marked text hides the cursor, and some stop to blink after a while, until there is a key. An arrow does no
// harm, and leads to another cell where a table has the focus.
bool DesktopDevice::has_text_cursor()
{
    const auto look = [this] { return get_screen(); };
    if (platform().is_in_terminal() || has_blinking_cursor(look))
        return true;
    const Screen before = get_screen();
    press_together(BaseKey::RIGHT_ARROW, 0);
    if (has_blinking_cursor(look))
        return true;
    const Screen now = get_screen();
    if (now == before || has_changed_cursor(before, now))
        return now != before;
    press_together(BaseKey::LEFT_ARROW, 0);
    throw RuntimeError(WITHOUT_FIELD);
}

// In a list the keys that mark the text of a field mark all entries, and the next one would delete them.
bool DesktopDevice::has_marked_line(const Screen& before)
{
    constexpr int LINE_HEIGHT = 40; // pixels, more than any line of a field has
    tarvik_sleep(TIME_TO_MARK);
    const Screen now = get_screen();
    if (now == before)
        return false;
    if (now.image().size() != before.image().size() ||
        cv::boundingRect(differing_pixels(before.image(), now.image())).height > LINE_HEIGHT)
        throw RuntimeError(WITHOUT_FIELD);
    return true;
}

void DesktopDevice::type_text(const std::optional<BoundBox>& element, const std::string& text, bool secret)
{
    log_element_event("type-text", element);
    if (element)
        click_into(*element, *element);
    const std::optional<BoundBox> clicked = std::exchange(clicked_, {});
    const bool is_behind_paste = std::exchange(place_.is_behind_paste, false);
    const bool is_cleared = std::exchange(place_.is_cleared, false);
    place_.is_pasted = false;
    if (text.empty())
        return;
    typed_fields_.type(text, secret);
    wait_for_focus();
    if (platform().is_in_terminal())
        return type(text);
    if (focus_without_paste_ == platform().focus())
        return type_visibly(text);

    // Actions look into a named field themselves. A single sign may look like a text cursor.
    const bool has_to_show = !secret && !is_cleared && !(clicked && is_text_field(*clicked)) &&
                             text.find_first_not_of(' ') != text.npos && text.size() > 1;
    const Screen before = has_to_show ? get_screen() : Screen();
    const double typed = monotonic_time();
    const std::string former = secret ? clipboard_text_or_nothing(platform()) : "";
    bool is_taken = false;
    try {
        is_taken = paste(text, secret);
    } catch (const std::exception&) {
        if (secret)
            platform().set_clipboard_text(former, false);
        throw;
    }
    if (secret)
        platform().set_clipboard_text(former, false);
    place_.is_pasted = is_taken;
    if (is_taken && has_to_show && !shows_text(before, typed))
        throw RuntimeError(WITHOUT_EFFECT);
    if (is_taken)
        return;
    platform().withhold_clipboard_text(); // a program that hangs would still paste it, beside the keys
    if (is_behind_paste)
        throw RuntimeError("Behind the line break, what has the focus takes no text from the clipboard, so "
                           "the rest was not typed. Type each text in a step of its own.");
    if (clicked && clicked->label == TarvikCoreElementLabels::TEXT_ELEMENT)
        throw RuntimeError(fmt::format(
            "'{}' takes no text from the clipboard. It may be a menu or a list, where keys start something, "
            "so nothing was typed. Name the field, or click into it first. Where keys are meant, give "
            "per_char_sleep_time.",
            clicked->text));
    logger().info("What has the focus takes no text from the clipboard, so it gets the text key by key");
    focus_without_paste_ = platform().focus();
    type_visibly(text);
}

bool DesktopDevice::shows_text(const Screen& before, double typed)
{
    for (const double end = monotonic_time() + PATIENCE_WITH_KEYS; !has_new_text(before, get_screen());
         tarvik_sleep(SHORT_PAUSE))
        if (monotonic_time() > end && platform().program_state(typed) != ProgramState::busy)
            return false;
    return true;
}

bool DesktopDevice::paste(const std::string& text, bool secret)
{
    return tarvik::paste({
        .readings = [this] { return platform().clipboard_readings(); },
        .copy = [&] { platform().set_clipboard_text(text, secret); },
        .press_keys =
            [this] {
                press_together({BaseKey::LEFT_CONTROL, BaseKey::KEY_V}, 0);
            },
        .patience = PATIENCE_WITH_PASTE,
    });
}

void DesktopDevice::type_keys(const std::optional<BoundBox>& element, const std::string& text, bool secret)
{
    log_element_event("type-keys", element);
    if (element)
        click_into(*element, *element);
    typed_fields_.type(text, secret);
    wait_for_focus();
    type(text);
}

// The cell of a table takes a pasted text without being edited, and passes the Enter behind it on to the
// button that a dialog offers. Keys begin to edit it.
void DesktopDevice::type_line(const std::string& text, bool secret)
{
    if (text.starts_with(' ') || !is_in_unedited_cell())
        return type_text({}, text, secret);
    place_.is_pasted = place_.is_behind_paste = false;
    wait_for_focus();
    type_visibly(text);
}

bool DesktopDevice::is_in_unedited_cell()
{
    const TextPlace place = text_place();
    if (clicked_ || place.line || place.is_cleared || platform().is_in_terminal())
        return false;
    const Standing standing = platform().standing_of({platform().pointer()}).front();
    return standing.depth != Standing::REST && !standing.is_in_menu &&
           !has_blinking_cursor([this] { return get_screen(); });
}

void DesktopDevice::wait_for_focus()
{
    platform().leave_focus();
    for (const double end = monotonic_time() + PATIENCE_WITH_FOCUS; !platform().has_focus();
         tarvik_sleep(PAUSE))
        if (monotonic_time() > end)
            throw RuntimeError("No window takes the keys, so they would go nowhere. Click into one first, or "
                               "wait until the program shows it.");
}

// A text that was not pasted may have met a button, a list or a tab, which has no use for it. A blank would
// press it, so the first word has to show before.
void DesktopDevice::type_visibly(const std::string& text)
{
    const std::size_t blank = text.find(' ');
    const bool is_known = place_.focus_with_keys == platform().focus();
    if (is_known || blank == text.npos || text.find_first_not_of(' ') == text.npos) {
        type_and_look(text);
    } else {
        if (blank == 0)
            throw RuntimeError(WITHOUT_TEXT);
        type_and_look(text.substr(0, blank));
        const bool had_menu = platform().has_open_menu();
        type(text.substr(blank));
        if (!had_menu && platform().has_open_menu())
            throw RuntimeError(
                "A blank in the text has opened a menu or list. Choose its entry with a click.");
    }
    place_.focus_with_keys = platform().focus();
}

void DesktopDevice::type_and_look(const std::string& text)
{
    const Screen before = get_screen();
    const double start = monotonic_time();
    type(text);
    for (const double end = monotonic_time() + PATIENCE_WITH_KEYS; !has_more_than_frame(before, get_screen());
         tarvik_sleep(PAUSE))
        if (monotonic_time() > end && platform().program_state(start) != ProgramState::busy)
            throw RuntimeError(WITHOUT_TEXT);
}

void DesktopDevice::type(const std::string& text)
{
    // Terminals alone keep up with any speed.
    platform().type(text, platform().is_in_terminal() ? 0 : specs_.typing_speed);
}

std::string DesktopDevice::copy_line()
{
    constexpr const char* NOTHING_COPIED = "(nothing copied)";
    const std::string former = clipboard_text_or_nothing(platform());
    if (former.empty()) // it may be a picture
        return "";
    const TextPlace place = place_; // to which the keys lead back
    platform().set_clipboard_text(NOTHING_COPIED, false);
    mark_line();
    hot_key({BaseKey::LEFT_CONTROL, BaseKey::KEY_C});
    std::string text = NOTHING_COPIED;
    for (const double end = monotonic_time() + TIME_TO_COPY; text == NOTHING_COPIED && monotonic_time() < end;
         tarvik_sleep(SHORT_PAUSE))
        text = clipboard_text_or_nothing(platform());
    hot_key(BaseKey::END);
    platform().set_clipboard_text(former, false);
    place_ = place;
    return text == NOTHING_COPIED ? "" : text;
}

bool DesktopDevice::bring_to_front(const BoundBox& target)
{
    return platform().bring_to_front(view_.pointer_position(target.center_point()));
}

std::optional<int> DesktopDevice::count_windows()
{
    return platform().count_windows();
}

std::vector<Area> DesktopDevice::get_tooltips()
{
    std::vector<Area> tooltips = platform().tooltips();
    for (Area& place : tooltips)
        place = Area::from_points(view_.pixel_at(place.upper_left_point()),
                                  view_.pixel_at(place.bottom_right_point()));
    return tooltips;
}

std::vector<Standing> DesktopDevice::get_standing(const std::vector<Area>& places)
{
    std::vector<Point> points;
    for (const Area& place : places)
        points.push_back(view_.pointer_position(place.center_point()));
    std::vector<Standing> standing = platform().standing_of(points);
    if (!typed_fields_.is_empty())
        typed_fields_.tell(get_screen(), places, standing);
    return standing;
}

void DesktopDevice::press_key(const KeyChain& key)
{
    if (is_for_windows(key) && !platform().is_holding_keys())
        wait_for_focus();
    key_down(key);
    key_up(key);
}

// The window of a click may get the focus only after it.
DesktopDevice::TextPlace DesktopDevice::text_place()
{
    const std::uint32_t window = platform().window();
    if (place_.window == 0)
        place_.window = window;
    return place_.window == window ? place_ : TextPlace{.window = window};
}

// What follows would go to another window, or to the next page of this one.
std::string DesktopDevice::end_line(bool goes_on, bool)
{
    if (!goes_on || platform().is_in_terminal())
        return BaseDevice::end_line(goes_on, true);
    const std::uint32_t window = platform().window();
    TextPlace place = text_place();
    const Screen before = place.line ? get_screen() : Screen();
    press_key(BaseKey::ENTER);
    const double pressed = monotonic_time();
    const auto is_busy = [&] { return platform().program_state(pressed) == ProgramState::busy; };
    std::string fault;
    if (place.line) {
        EnterInField enter{*place.line, before, [this] { return get_screen(); }, is_busy};
        fault = wait_for_enter(enter);
        place.line = enter.field;
    } else {
        // Some programs hold a button down for a moment before they do what it says. A window that has taken
        // one Enter as the end of a line does so with the next.
        const double end = pressed + (place.steady_window == window ? 0 : TIME_TO_PRESS);
        while (is_busy() || monotonic_time() < end)
            tarvik_sleep(SHORT_PAUSE);
    }
    if (platform().window() != window)
        return line_break::HAS_LEFT;
    place.steady_window = window;
    place.is_behind_paste = place.is_pasted && !place.line;
    place_ = place;
    return fault;
}

void DesktopDevice::key_down(const KeyChain& key)
{
    clicked_.reset();
    place_ = {};
    typed_fields_.press(key);
    platform().leave_focus();
    platform().press_key(keyboard_[key]);
}

void DesktopDevice::key_up(const KeyChain& key)
{
    platform().release_key(keyboard_[key]);
}

void DesktopDevice::hot_key(const KeyChain& keys)
{
    clicked_.reset();
    place_ = {};
    typed_fields_.press(keys);
    platform().leave_focus();
    press_together(keys, specs_.typing_speed);
}

void DesktopDevice::press_together(const KeyChain& keys, double pause)
{
    std::vector<std::string> names = keyboard_.translate(keys);
    for (const std::string& name : names) {
        platform().press_key(name);
        tarvik_sleep(pause);
    }
    while (!names.empty()) {
        platform().release_key(names.back());
        names.pop_back();
        if (!names.empty())
            tarvik_sleep(pause);
    }
}

std::string DesktopDevice::get_clipboard_value()
{
    return platform().clipboard_text();
}

void DesktopDevice::set_clipboard_value(const std::string& text)
{
    platform().set_clipboard_text(text, false);
}

TARVIK_DRIVER_WITHOUT(DesktopDevice, "open_website", "get_current_website", "execute_script", "open_new_tab",
                      "close_tab", "switch_tab", "get_tab_id", "transfer_files_from_guests_clipboard",
                      "transfer_files_to_guests_clipboard", "get_clipboard_transfer_finished")

}
