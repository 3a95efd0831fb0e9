/*
 * Operates a browser by its picture: boxes found in a screenshot become points of the page, and
 * clicks, wheel turns and keys go to these points. Where a devtools address is known, pictures,
 * mouse and waiting use that connection, elsewhere the driver has to do for them. What may change
 * the page asks browser() for the session, and this drops the remembered picture and the notes
 * about the last typing. Such notes carry state from one call to the next, as from clear_element
 * to type and from there to press_key or check_kept_text, so they are copied before a call of
 * browser() and set behind the last one. The two devices at the end differ in who starts and ends
 * the browser.
 */
#include "tarvik/device/web/web_device.h"

#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/complete_driver.h"
#include "tarvik/device/factory.h"
#include "tarvik/device/place_for_wheel.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/device/web/browser.h"
#include "tarvik/device/web/browser_list.h"
#include "tarvik/device/web/held_choices.h"
#include "tarvik/device/web/page_control.h"
#include "tarvik/device/web/page_standing.h"
#include "tarvik/device/web/pressed_element.h"
#include "tarvik/device/web/shown_controls.h"
#include "tarvik/device/web/text_focus.h"
#include "tarvik/device/web/typed_text.h"
#include "tarvik/image/encoding.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <numeric>

namespace tarvik {

namespace {

// The patience with a veil also holds for open menus. The one with a single key may be short, as
// its end just leads to the rest of the word being typed, while the end of the one with several
// keys is an error.
constexpr double PATIENCE_WITH_VEIL = 2, PATIENCE_WITH_PAGE = 3, LOOK_AGAIN = 0.1, SHORT_PAUSE = 0.02,
                 PATIENCE_WITH_KEY = 0.1, PATIENCE_WITH_KEYS = 0.5; // seconds
constexpr double PATIENCE_WITH_REQUESTS = 60;                       // some pages never stop asking
// The oldest goes first. Secrets are not among them, see type.
constexpr std::size_t MOST_TEXTS = 20;                              // that are remembered
constexpr int SCROLL_STEP = 53;                                     // pixels of the page
// The callback of one frame runs before that frame is drawn, so a second one inside it shows that
// the first has passed. A promise settles once: whichever of frames and timer comes later does
// nothing.
constexpr const char* NEXT_FRAMES =                                 // a page that nobody sees has none
    "return new Promise(done => { requestAnimationFrame(() => requestAnimationFrame(() => done())); "
    "setTimeout(done, 200); })";

// Or a date, or a time.
bool is_number(const std::string& text)
{
    // True for "12:30" and "3.11.2026", false for "12 €". An empty text holds no other character
    // either and so counts as a number, which is why type looks first whether there are any keys.
    return text.find_first_not_of("0123456789.,:/- ") == text.npos;
}

// Before anything has changed.
void check_crosses(const HeldChoices& held, const std::string& text)
{
    // A former choice goes by a click on its cross, as take_out does it. One without a cross is
    // accepted just where the new text stands for the same choice, because then it may stay.
    for (const std::string& name : held.names())
        if (!held.cross_of(name) && !is_choice(name, text))
            throw RuntimeError(fmt::format("The field holds choices, which a text does not replace: {}. Take "
                                           "them out first, or add another one with type_text.",
                                           fmt::join(held.names(), ", ")));
}

// std::get picks the specs by their type, so a device has to be registered together with the specs
// that belong to it. The run folder is not used.
template <class Device, class Specs>
std::unique_ptr<BaseDevice> make(const std::string& robot_id, const DeviceSpecs& specs, const RunFolder&)
{
    return std::make_unique<Device>(robot_id, std::get<Specs>(specs));
}

// Its initialization does the registering. The second device is registered only if the first call
// returned true.
const bool REGISTERED =
    register_device(DeviceConstants::WEB, make<WebDevice, WebDeviceSpecs>) &&
    register_device(DeviceConstants::REMOTE_WEB, make<RemoteWebDevice, RemoteWebDeviceSpecs>);

}

// Takes over the session and finds the position of its tab: with the windows a, b, c and the
// session in b, tab_id_ becomes 1. A window that isn't in the list counts as 0. join_page comes
// last, as it needs both members that are set before it.
void BaseWebDevice::begin(std::unique_ptr<BrowserSession> session, std::string devtools)
{
    logger().debug("Starting device");
    auto windows = session->windows();
    auto current = std::ranges::find(windows, session->window());
    tab_id_ = current == windows.end() ? 0 : static_cast<int>(current - windows.begin());
    session_ = std::move(session);
    devtools_ = std::move(devtools);
    join_page();
}

// Mouse and feed were built on the page, so they go before it. The caller becomes the owner of the
// session, and from then on browser() throws.
std::unique_ptr<BrowserSession> BaseWebDevice::end()
{
    mouse_.reset();
    feed_.reset();
    page_.reset();
    return std::move(session_);
}

// A DevtoolsPage belongs to one window, so this has to run again behind each change of the tab. A
// reference that mouse() gave before is no longer valid afterwards.
void BaseWebDevice::join_page()
{
    feed_.reset();
    page_.reset();
    // The former watch asks page_, which is gone here, so it has to be taken away before the
    // session does anything else.
    session_->set_watch({});
    if (devtools_.empty()) {
        mouse_ = std::make_unique<DriverMouse>(*session_);
        return;
    }
    page_ = std::make_unique<DevtoolsPage>(devtools_, session_->window());
    feed_ = std::make_unique<PageFeed>(*page_);
    mouse_ = std::make_unique<DevtoolsMouse>(*page_, held_keys_);
    session_->set_watch([this](int seconds) { page_->check_life(seconds); });
}

// The driver knows when a page counts as loaded; before, it does no command.
void BaseWebDevice::wait_until_loaded()
{
    if (!page_ || !page_->is_loading())
        return;
    // The address isn't used: the command is sent because its answer comes when the driver takes
    // the page for loaded. It goes to session_ directly, so that the notes which browser() drops
    // are kept.
    session_->address();
    page_->forget_loading();
}

// Whoever asks for the session here may change the page, so everything noted about its former
// state goes. Methods that still need has_typed_number_, has_closed_list_ or has_cleared_ copy
// them before their first call of this, and set them behind the last one.
BrowserSession& BaseWebDevice::browser()
{
    // So it is before a start and after end().
    if (!session_)
        throw ValueError("Driver was not initialized");
    if (feed_)
        feed_->forget();
    has_typed_number_.reset();
    has_closed_list_ = has_cleared_ = false;
    browser_list_.reset();
    return *session_;
}

WebMouse& BaseWebDevice::mouse()
{
    // Called for what it forgets and for its check that there is a session; the session itself
    // isn't needed.
    browser();
    wait_until_loaded();
    return *mouse_;
}

Screen BaseWebDevice::get_screen()
{
    std::string picture = take_picture();
    // The same picture keeps the same image, and with it the same data pointer.
    // has_dealt_with_input and wait_for_page rely on this when they compare pointers to see
    // whether anything has changed.
    if (picture != picture_) {
        screen_ = Screen(decode_image(from_base64(picture)));
        picture_ = std::move(picture);
        // With another picture the browser's own list may have opened, closed or moved, so its
        // place has to be asked again.
        browser_list_.reset();
    }
    return screen_;
}

bool BaseWebDevice::has_dealt_with_input(const VisibleEffect& effect)
{
    if (!page_)
        return BaseDevice::has_dealt_with_input(effect);
    if (!page_->has_dealt_with_input(effect))
        return false;
    // The picture must be younger than the last change and than the moment since which the page is
    // quiet. With quiet since 10.0, a change at 10.2 and a picture from 10.1 this is false; a
    // picture from 10.3 would do.
    auto shows_all = [&] {
        return feed_->last_screenshot() >
               std::max(page_->quiet_since(), effect.last_change.value_or(effect.sent));
    };
    if (shows_all())
        return true;
    // A new picture is taken at once. If it differs from the one shown so far, the answer is no
    // for this time. The page is asked again as well, because it may have begun something while
    // the picture was taken.
    feed_->forget();
    const void* shown = screen_.image().data;
    // What it shows else comes with the next frame.
    return get_screen().image().data == shown && page_->has_dealt_with_input(effect) && shows_all();
}

// An empty text means no doubt. For a question of `confirm` the advice is to run "window.confirm =
// () => true", for one of `prompt` "window.prompt = () => 'the text'".
std::string BaseWebDevice::take_doubt()
{
    const auto question = page_ ? page_->take_question() : std::nullopt;
    if (!question)
        return {};
    const bool wants_text = question->function == "prompt";
    return fmt::format("The page asked '{}' and was answered with Cancel. To have it answered with {}, run "
                       "`robot.execute_script(\"window.{} = () => {}\")` before this step.",
                       question->text, wants_text ? "a text" : "OK", question->function,
                       wants_text ? "'the text'" : "true");
}

// Both only look, so the last picture stays true.
std::optional<ControlState> BaseWebDevice::control_at(const BoundBox& box, bool wants_switch)
{
    // No value means that nothing could be looked at. An entry of the browser's own list gives a
    // default state instead, as the page can't tell anything about what lies there.
    if (!session_ || screen_.empty())
        return {};
    wait_until_loaded();
    const Point point = page_point(box.center_point(), screen_.width(), view());
    if (is_in_browser_list(box, point))
        return ControlState();
    return PageControl(*session_).look(point, wants_switch);
}

bool BaseWebDevice::has_control_reacted()
{
    return !session_ || PageControl(*session_).has_reacted();
}

std::string BaseWebDevice::take_picture()
{
    // Two rounds at most. The first may meet a page that is just loading, or a tab that is gone;
    // the second returns its picture even while the page loads, and passes its error on.
    for (bool is_again = false;; is_again = true)
        try {
            wait_until_loaded();
            std::string picture = feed_ ? feed_->latest() : browser().screenshot();
            if (is_again || !page_ || !page_->is_loading())
                return picture;
            feed_->forget(); // it may show one half of a new page
        } catch (const Error& error) {
            auto* refused = dynamic_cast<const WebDriverError*>(&error);
            // The driver names a closed tab by this code, while the devtools connection simply
            // breaks. Since that can also mean the end of the browser, the other windows are asked
            // for only if it is still running.
            bool is_gone = refused ? refused->code() == "no such window"
                                   : dynamic_cast<const ConnectionError*>(&error) != nullptr;
            auto windows = is_gone && is_running() ? browser().windows() : std::vector<std::string>();
            if (windows.empty() || is_again)
                throw;
            logger().warning("The page closed its own tab");
            // The tab that has moved up to this position is taken, or the last one if there is
            // none.
            go_to_tab(tab_id_, windows);
        }
}

PageView BaseWebDevice::view()
{
    // Without a devtools page this goes through browser() and drops its notes, so a caller that
    // has to keep them must ask the session itself, as get_standing does.
    return page_ ? page_->view() : browser().view();
}

// The offsets are added behind the conversion, so they count in units of the page and not in
// pixels of the picture. The place for the wheel is noted for a later scroll.
Point BaseWebDevice::find(const BoundBox& box, int offset_x, int offset_y)
{
    // The width of the picture is needed for the conversion.
    if (screen_.empty())
        get_screen();
    Point point = page_point(box.center_point(), screen_.width(), view()).move(offset_x, offset_y);
    log_mouse_event("move-to", point, box, offset_x, offset_y);
    place_for_wheel_ = place_for_wheel(box);
    return point;
}

Point BaseWebDevice::find_to_click(const BoundBox& box, int offset_x, int offset_y)
{
    const Point point = find(box, offset_x, offset_y);
    // A plain area is clicked whatever lies in front of it.
    if (box.label == TarvikCoreElementLabels::AREA_TYPE_BOX)
        return point;
    // A veil may be about to vanish, so it gets a moment. The page is looked at before the time
    // is, so a free point returns without any pause.
    for (const double end = monotonic_time() + PATIENCE_WITH_VEIL; is_behind_veil(browser(), point);
         tarvik_sleep(LOOK_AGAIN))
        if (monotonic_time() > end)
            throw RuntimeError("Something in front of the page takes the clicks on what is behind it, as a "
                               "dialog does. Close it first.");
    return point;
}

// Returns true only behind a click that has made the list go, which tells the caller that the page
// may look different now. Where no list is in the way, nothing is clicked.
bool BaseWebDevice::close_menus_before(const BoundBox& target, int offset_x, int offset_y)
{
    if (!session_ || screen_.empty() || target.label == TarvikCoreElementLabels::AREA_TYPE_BOX)
        return false;
    wait_until_loaded();
    const Point point = page_point(target.center_point(), screen_.width(), view()).move(offset_x, offset_y);
    // Asks session_ itself, so that a mere look keeps the notes about the last typing.
    if (!is_behind_list(*session_, point))
        return false;
    logger().info("An open menu or list would take the click, so it is closed first");
    // The list lies in front of this point, so the click meets the list and not the target. The
    // target still needs its own click afterwards.
    click_at(point);
    for (const double end = monotonic_time() + PATIENCE_WITH_VEIL; is_behind_list(browser(), point);
         tarvik_sleep(LOOK_AGAIN))
        if (monotonic_time() > end)
            throw RuntimeError(
                "An open menu or list takes the click. Choose one of its entries or close it first.");
    return true;
}

void BaseWebDevice::click_at(Point point)
{
    WebMouse& mouse = this->mouse();
    mouse.move_to(point);
    // Made behind the move, which may already change the page, and before the press, which may
    // shift the element. A browser gives an element its click only if press and release both meet
    // it, so the mouse follows to the new place before it lets go.
    PressedElement pressed(browser(), point);
    mouse.press();
    if (auto place = pressed.new_place())
        mouse.move_to(*place);
    mouse.release();
}

// The outer optional tells whether the browser was asked since the last change, the inner one
// whether it shows a list. A failed question isn't noted, so the next call asks again.
std::optional<Area> BaseWebDevice::browser_list()
{
    if (!browser_list_)
        try {
            browser_list_ = BrowserList(*session_).place();
        } catch (const WebDriverError&) { // the page is going away
            return {};
        }
    return *browser_list_;
}

// The page itself tells of its fields and switches, so they lie behind.
bool BaseWebDevice::is_in_browser_list(const BoundBox& box, Point point)
{
    using enum TarvikCoreElementLabels;
    const bool is_told = is_text_field(box) || box.label == CHECK_BOX_ELEMENT ||
                         box.label == RADIO_BUTTON_ELEMENT || box.label == TOGGLE_ELEMENT;
    // The list is looked up only for boxes the page doesn't tell of. The point counts as an area
    // of one unit: 300, 200 becomes 300 to 301 and 200 to 201, which has to lie inside the list.
    return !is_told && browser_list() &&
           Area(point.x, point.y, point.x + 1, point.y + 1).is_inside(*browser_list());
}

bool BaseWebDevice::choose_in_browser_list(const BoundBox& box, int offset_x, int offset_y)
{
    wait_until_loaded();
    const Point point = find(box, offset_x, offset_y);
    if (!is_in_browser_list(box, point))
        return false;
    // A copy, because browser() in the next line drops the noted place.
    const Area list = *browser_list();
    // With an offset the point may lie on something other than the text of the box, so then the
    // text isn't given.
    BrowserList(browser()).choose(offset_x == 0 && offset_y == 0 ? box.text : "", list, point);
    return true;
}

void BaseWebDevice::click(const BoundBox& box, int offset_x, int offset_y, bool hold)
{
    log_mouse_event(hold ? "click-and-hold" : "click", {}, box, offset_x, offset_y);
    // The browser's own list comes first, since its entries aren't elements of the page under the
    // mouse. `hold` makes no difference there: the entry is chosen and no button stays down.
    if (choose_in_browser_list(box, offset_x, offset_y))
        return;
    const Point point = find_to_click(box, offset_x, offset_y);
    if (!hold)
        return click_at(point);
    WebMouse& mouse = this->mouse();
    mouse.move_to(point);
    mouse.press();
}

void BaseWebDevice::release()
{
    logger().debug("release event");
    mouse().release();
}

void BaseWebDevice::double_click(const BoundBox& box, int offset_x, int offset_y)
{
    log_mouse_event("double-click", {}, box, offset_x, offset_y);
    if (choose_in_browser_list(box, offset_x, offset_y))
        return;
    WebMouse& mouse = this->mouse();
    mouse.move_to(find_to_click(box, offset_x, offset_y));
    // The second click carries the count 2, which makes the browser report a double click. The
    // first one has to come before it as a single click.
    mouse.click();
    mouse.click(WebMouse::Button::left, 2);
}

void BaseWebDevice::right_click(const BoundBox& box, int offset_x, int offset_y)
{
    log_mouse_event("right-click", {}, box, offset_x, offset_y);
    if (is_in_browser_list(box, find(box, offset_x, offset_y))) {
        // Closed before the throw, so that the next step doesn't meet the list again.
        BrowserList(browser()).close();
        throw RuntimeError("An open list of the browser takes no such click, so it was closed.");
    }
    WebMouse& mouse = this->mouse();
    mouse.move_to(find_to_click(box, offset_x, offset_y));
    mouse.click(WebMouse::Button::right);
}

void BaseWebDevice::move_over(const BoundBox& box, int offset_x, int offset_y)
{
    log_mouse_event("move-over", {}, box, offset_x, offset_y);
    mouse().move_to(find(box, offset_x, offset_y));
}

void BaseWebDevice::scroll(int steps)
{
    WebMouse& mouse = this->mouse();
    // A copy, since find() sets place_for_wheel_ anew while it still reads the box it was given.
    if (auto place = place_for_wheel_)
        mouse.move_to(find(*place));
    const Point point = mouse.point() ? *mouse.point() : middle();
    // Single turns instead of a long one: scroll_up(3) arrives as -3 and gives three turns of -53.
    // A mouse that has no point yet turns its wheel over the middle of the page.
    for (int step = 0; step < std::abs(steps); ++step)
        mouse.turn_wheel(point, steps > 0 ? SCROLL_STEP : -SCROLL_STEP);
    browser().run_script(NEXT_FRAMES); // with them the page itself knows that it was scrolled
}

Point BaseWebDevice::middle()
{
    if (screen_.empty())
        get_screen();
    return page_point({screen_.width() / 2, screen_.height() / 2}, screen_.width(), view());
}

void BaseWebDevice::scroll_up(int count)
{
    scroll(-count);
}

void BaseWebDevice::scroll_down(int count)
{
    scroll(count);
}

// `place` is what gets clicked, `element` the whole field it belongs to. What was noted about
// choices belongs to the field before, so it goes first; otherwise check_choices would take out
// choices in the wrong field.
void BaseWebDevice::click_into(const BoundBox& place, const BoundBox& element)
{
    log_element_event("click-into", element);
    former_choices_.clear();
    replaces_choices_ = false;
    line_.reset();
    Point point = find_to_click(place);
    TextFocus focus(browser());
    if (is_text_field(element)) {
        // Both corners are converted, so that the point and the field's area are in the same units
        // when a point beside the held choices is looked for.
        const PageView view = this->view();
        const Point begin = page_point({element.x_min, element.y_min}, screen_.width(), view),
                    end = page_point({element.x_max, element.y_max}, screen_.width(), view);
        point = focus.place_beside_choices(point, Area(begin.x, begin.y, end.x, end.y));
    } else
        focus.check_target(point);
    if (focus.enter_shown_list(point))
        return;
    click_at(point);
    // The first click may have met something beside the field. Then a second one goes to the
    // field, before the focus is checked.
    if (auto field = is_text_field(element) ? focus.field_beside_click() : std::nullopt)
        click_at(*field);
    focus.check_click();
}

void BaseWebDevice::go_to_end(const AddedText& text)
{
    if (TextFocus(browser()).go_to_end(text.is_number))
        browser().perform(InputActions().strike(keyboard_[BaseKey::END]));
}

void BaseWebDevice::clear_element(const std::optional<BoundBox>& element)
{
    log_element_event("clear-element", element);
    std::string control = keyboard_[BaseKey::LEFT_CONTROL], remove = keyboard_[BaseKey::DELETE];
    // Without an element, what has the focus is cleared.
    if (element)
        click_into(*element, *element);
    TextFocus(browser()).check();
    // Lists and held choices come before the keys, because they don't hold a text that could be
    // marked and deleted.
    if (TypedText field(browser()); field.is_in_list()) {
        BrowserList(browser()).close();
        return field.clear_list();
    }
    if (const HeldChoices held(browser()); !held.names().empty()) {
        // All crosses are checked before the first click, so that a choice that can't go doesn't
        // leave the field half emptied.
        check_crosses(held, "");
        take_out(held.names());
        return close_list_of_choices();
    }
    browser().perform(InputActions().key_down(control).strike("a").key_up(control).strike(remove));
    // Set behind the last call of browser(), which would drop it. It is for clearing by keys
    // alone, as that is what type can take back with Ctrl+Z.
    has_cleared_ = true;
}

void BaseWebDevice::type_text(const std::optional<BoundBox>& element, const std::string& text, bool secret)
{
    type(element, text, secret, false);
}

void BaseWebDevice::type_keys(const std::optional<BoundBox>& element, const std::string& text, bool secret)
{
    type(element, text, secret, true);
}

void BaseWebDevice::type(const std::optional<BoundBox>& element, const std::string& text, bool secret,
                         bool by_key)
{
    log_element_event("type-text", element);
    // Read before click_into and browser() drop it. With an element the text belongs to a new
    // click, so an earlier clearing doesn't count.
    const bool goes_on = by_key && !element, was_cleared = !element && has_cleared_;
    if (element)
        click_into(*element, *element);
    const std::string typed = replace_all(text, "\r", ""); // which presses no key
    if (typed.find_first_of("\t\n") != typed.npos)         // these may lead to another field or page
        return browser().perform(InputActions().type(typed));
    TextFocus focus(browser());
    // Text that is typed by single keys isn't checked first: it goes to whatever has the focus.
    const auto taker = by_key ? TextFocus::Taker::field : focus.check(typed);
    // Each letter may choose another entry of a list.
    if (DrawnList list(browser()); !by_key && list.has_focus() && choose_entry(list, typed, secret))
        return;
    TypedText field(browser());
    TypedText::Form own_form;
    try {
        own_form = field.begin(typed, secret, goes_on);
    } catch (const RuntimeError&) {
        // The field refuses the text before any key was struck, so Ctrl+Z takes back the clearing.
        // Without a clearing right before, it would undo something else.
        if (const std::string control = keyboard_[BaseKey::LEFT_CONTROL]; was_cleared) // gets its text back
            browser().perform(InputActions().key_down(control).strike("z").key_up(control));
        throw;
    }
    if (!secret) {
        typed_texts_.push_back(typed);
        if (typed_texts_.size() > MOST_TEXTS)
            typed_texts_.pop_front();
    }
    const std::string& keys = own_form.keys;
    if (own_form.entry)
        click_at(*own_form.entry);
    else if (taker == TextFocus::Taker::field || own_form.is_list) {
        if (!keys.empty())
            browser().perform(InputActions().type(keys));
    } else {
        type_to_page(focus, keys, taker);
        focus.check_entry(keys, secret);
    }
    // The exchange lets the replacing hold for one text: the next entry is added to this one.
    if (own_form.is_list)
        field.choose(std::exchange(replaces_choices_, false));
    field.check();
    // These two come last, as every call of browser() above drops them. A list that was open needs
    // no Enter, so press_key leaves the next one out.
    has_closed_list_ = own_form.was_open;
    // Three states: empty if nothing was typed, false behind words, true behind a number.
    // "2.895,30 €" is none because of its last character, but the keys 2895.30 made from it are,
    // so it counts as one.
    has_typed_number_ = is_number(typed) || (!keys.empty() && is_number(keys));
}

// Letters and an Enter would do something else in some lists than to choose the entry.
bool BaseWebDevice::choose_entry(DrawnList& list, const std::string& text, bool secret)
{
    wait_for_page(); // its entries may come late
    const DrawnList::Entry entry = list.entry(text, secret);
    // Without a place and not chosen yet, the entry doesn't exist, and the caller may type the
    // letters instead. One that is chosen already needs no click, which is why a missing place
    // alone is no failure.
    if (!entry.place && !entry.is_chosen)
        return false;
    log_element_event("choose-entry", {});
    if (entry.place)
        click_at(*entry.place);
    // Also drops the notes of an earlier text where no click has done so. The flag has to follow
    // it.
    browser();
    has_closed_list_ = true;
    return true;
}

bool BaseWebDevice::is_typing_into_list()
{
    return session_ && (DrawnList(*session_).has_focus() || TypedText(*session_).is_in_list() ||
                        !HeldChoices(*session_).names().empty());
}

// What was chosen before goes when the new choice is there, so that nothing is lost where the list hasn't it.
bool BaseWebDevice::replaces_former(const std::string& text)
{
    if (DrawnList(browser()).has_focus())
        wait_for_page(); // its list, which may tell what was chosen
    const HeldChoices held(browser());
    former_choices_ = held.names();
    // Read by type when it chooses in a `<select>`. Choices with crosses are taken out in
    // check_choices instead, which uses former_choices_.
    replaces_choices_ = true;
    if (!former_choices_.empty()) {
        check_crosses(held, text);
        // Without the line break the text would only stand in the field and choose nothing, so the
        // former choices would have no successor.
        if (!text.ends_with('\n') && !DrawnList(browser()).has_focus())
            throw RuntimeError(fmt::format("The field holds choices: {}. Type a line break behind the text, "
                                           "which chooses it in place of them.",
                                           fmt::join(former_choices_, ", ")));
        return true;
    }
    return is_typing_into_list() || TypedText(browser()).select_former_entry(text);
}

void BaseWebDevice::take_out(const std::vector<std::string>& choices)
{
    constexpr double TIME_TO_GO = 1; // seconds
    for (const std::string& name : choices) {
        // The crosses are looked up anew for each choice, because the others move when one goes. A
        // choice that has gone meanwhile has no cross and isn't held, so it passes.
        if (const auto cross = HeldChoices(browser(), true).cross_of(name))
            click_at(*cross);
        for (const double end = monotonic_time() + TIME_TO_GO; HeldChoices(browser(), true).holds(name);
             tarvik_sleep(LOOK_AGAIN))
            if (monotonic_time() > end)
                throw RuntimeError(
                    fmt::format("The field keeps its former choice '{}'. Take it out with a click.", name));
    }
}

// It stays open behind one of them, in front of the next field. A click would meet what has moved to its
// place.
void BaseWebDevice::close_list_of_choices()
{
    if (HeldChoices(browser(), true).takes_escape())
        browser().perform(InputActions().strike(keyboard_[BaseKey::ESCAPE]));
}

void BaseWebDevice::check_choices()
{
    // Both notes are taken out first, so that an error here doesn't leave them to the next field.
    const auto line = std::exchange(line_, {});
    const auto former = std::exchange(former_choices_, {});
    if (!line && former.empty())
        return;
    wait_for_page();
    // An error needs both: the text isn't held, and the choices are the same as before. If "Ber"
    // has turned into a new choice "Berlin", the names have changed and the line is accepted.
    if (const HeldChoices held(browser(), true);
        line && !held.holds(line->text) && held.names() == line->before)
        throw RuntimeError(line->is_secret ? "The list has no such entry."
                                           : fmt::format("The list has no entry '{}'.", line->text));
    close_list_of_choices();
    if (former.empty())
        return;
    // Reached only when the line has passed the check above. The clicks on the crosses may open
    // the list again, so it is closed a second time.
    take_out(former);
    close_list_of_choices();
}

void BaseWebDevice::type_line(const std::string& text, bool secret)
{
    // The calls of browser() below drop the flag, but type needs it to give a refused field its
    // text back, so it is set again right before.
    const bool has_cleared = has_cleared_;
    if (const HeldChoices held(browser()); !held.names().empty()) {
        line_ = {text, secret, held.names()};
        // A former choice that is typed again stays: with Berlin and Bonn held and "Bonn" typed,
        // only Berlin is taken out later.
        std::erase_if(former_choices_, [&](const std::string& name) { return is_choice(name, text); });
        if (held.holds(text)) { // to choose it again would take it out
            // The Enter behind the line is left out, as nothing has to be chosen.
            has_closed_list_ = true;
            return;
        }
    }
    DrawnList list(browser());
    if (!list.has_focus()) {
        TypedText(browser()).select_former_entry(text);
        has_cleared_ = has_cleared;
        return type({}, text, secret, false);
    }
    if (!choose_entry(list, text, secret))
        type({}, text, secret, false);
}

void BaseWebDevice::close_menus()
{
    constexpr double TIME_TO_CLOSE = 0.5; // seconds
    BrowserList(browser()).close();
    DrawnList list(browser());
    DrawnList::Opened opened = list.opened();
    // Looks until the list is closed or the time is up. `opened` holds the latest look, and the
    // last condition of this method goes by it.
    const auto is_closed = [&] {
        for (const double end = monotonic_time() + TIME_TO_CLOSE; monotonic_time() < end && opened.is_open;
             opened = list.opened())
            tarvik_sleep(LOOK_AGAIN);
        return !opened.is_open;
    };
    if (opened.field) { // a key might close the dialog around it
        mouse().move_to(*opened.field);
        mouse().click();
        if (is_closed())
            return;
    }
    // In a dialog the Escape is left out, since it might close the dialog instead of the list.
    if (opened.is_open && !opened.is_in_dialog)
        browser().perform(InputActions().strike(keyboard_[BaseKey::ESCAPE]));
}

// The first key may open a field for the others, a moment later. A blank might press what takes no text, so
// it waits until a word was taken. Letters that come late lead to another entry of a list.
void BaseWebDevice::type_to_page(TextFocus& focus, const std::string& text, TextFocus::Taker taker)
{
    using Taker = TextFocus::Taker;
    const Screen before = taker == Taker::picture ? get_screen() : Screen();
    const auto is_taken = [&](double patience) {
        for (const double end = monotonic_time() + patience; !focus.has_taken_key();
             tarvik_sleep(SHORT_PAUSE)) {
            // A remembered picture would hide what the key has changed.
            if (feed_)
                feed_->forget();
            if (taker == Taker::picture && has_more_than_frame(before, get_screen()))
                return true;
            if (monotonic_time() > end)
                return false;
        }
        return true;
    };
    // The end of the first word, behind any leading blanks: 3 for " ab cd". Without a further
    // blank it is the whole text.
    const std::size_t word = std::min(text.find(' ', text.find_first_not_of(' ')), text.size());
    // One character, counted in bytes, so that none is torn apart: for "über alles" this is 2, and
    // the word ends at 5. A list gets the whole text at once.
    std::size_t typed =
        taker == Taker::list ? text.size() : to_utf8(to_code_points(text).substr(0, 1)).size();
    browser().perform(InputActions().type(text.substr(0, typed)));
    // For "Hello world", "H" goes first. If nothing shows it within the short patience, "ello"
    // follows, since some pages react to more than one letter. Once they are taken, the rest goes
    // in one piece.
    if (typed < word && !is_taken(PATIENCE_WITH_KEY)) {
        browser().perform(InputActions().type(text.substr(typed, word - typed)));
        typed = word;
    }
    if (!is_taken(PATIENCE_WITH_KEYS))
        throw RuntimeError("What has the focus takes no text: the keys have changed nothing on the page. "
                           "Click into the field "
                           "first. Where typed text never shows, give per_char_sleep_time.");
    if (typed == text.size())
        return;
    // A field that the first keys have opened may still be on its way. It must hold them before
    // the rest is typed, or the rest would end somewhere else.
    wait_for_page();
    focus.check_taken(text.substr(0, typed));
    browser().perform(InputActions().type(text.substr(typed)));
}

std::vector<Standing> BaseWebDevice::get_standing(const std::vector<Area>& places)
{
    if (session_ && !screen_.empty())
        try {
            // Not by view(), which may go through browser() and drop the notes about typing for a
            // mere look.
            const PageView view = page_ ? page_->view() : session_->view();
            std::vector<Point> points;
            for (const Area& place : places)
                points.push_back(page_point(place.center_point(), screen_.width(), view));
            std::vector<Standing> all =
                standing_in_page(*session_, points, {typed_texts_.begin(), typed_texts_.end()});
            // An open list of the browser lies in front of the whole page: places inside it get
            // depth 0, and the others move back by one, as from 0 to 1. REST is no real depth and
            // stays. Without a list the loop doesn't run.
            for (std::size_t i = 0; browser_list() && i < all.size(); ++i)
                if (is_in_browser_list(BoundBox::from_area(places[i]), points[i]))
                    all[i] = {.depth = 0, .takes_click = true, .is_value = true, .is_in_menu = true};
                else if (all[i].depth != Standing::REST)
                    ++all[i].depth;
            return all;
        } catch (const WebDriverError&) { // the page is going away
        }
    return BaseDevice::get_standing(places);
}

std::vector<BoundBox> BaseWebDevice::get_shown_controls()
{
    if (!session_ || screen_.empty())
        return {};
    try {
        const PageView view = this->view();
        std::vector<BoundBox> controls = controls_shown_by(*session_, view, screen_.width());
        if (const auto list = browser_list()) {
            // From the page back to the picture: with a picture of 2000 pixels, a view 1000 wide
            // and its left at 100, x = 350 becomes (350 - 100) * 2 = 500. Heights use the same
            // scale.
            const double scale = screen_.width() / view.width;
            const auto pixel = [&](int side, double begin) {
                return static_cast<int>((side - begin) * scale);
            };
            controls.emplace_back(pixel(list->x_min, view.left), pixel(list->y_min, view.top),
                                  pixel(list->x_max, view.left), pixel(list->y_max, view.top),
                                  TarvikCoreElementLabels::WINDOW);
        }
        return controls;
    } catch (const WebDriverError&) { // the page is going away
        return {};
    }
}

void BaseWebDevice::press_key(const KeyChain& key)
{
    // Copied, as browser() drops it. As a condition it tells that a text was typed at all; just
    // the comparison with true asks for a number.
    const std::optional<bool> is_number = has_typed_number_;
    if (has_closed_list_ && key == KeyChain(BaseKey::ENTER)) { // which was meant to choose the entry
        // This one Enter is left out, as the list is closed and the key would reach something
        // else. browser() drops the note, so the next Enter is struck.
        browser();
        return;
    }
    if (auto entry =
            is_number && key == KeyChain(BaseKey::ENTER) ? TypedText(browser()).entry() : std::nullopt)
        return click_at(*entry);
    browser().perform(InputActions().strike(keyboard_[key]));
    if (is_number && key == KeyChain(BaseKey::TAB))
        TypedText(browser()).check("Tab");
    else if (is_number == true && key == KeyChain(BaseKey::ENTER)) // words may stand for an entry
        TypedText(browser()).check("Enter");
}

// An Enter takes the first proposal of a field, which may come a moment after the text.
std::string BaseWebDevice::end_line(bool goes_on, bool may_send)
{
    // Both are needed by press_key below, but the questions to the focus go through browser() and
    // drop them.
    const auto typed_number = has_typed_number_;
    const bool has_closed_list = has_closed_list_;
    TextFocus focus(browser());
    TextFocus::Line line = focus.begin_line(goes_on, {});
    if (line == TextFocus::Line::one) {
        // The field is asked again once the page has come to rest, because late proposals may
        // change what an Enter does.
        wait_for_page();
        line = focus.begin_line(goes_on, may_send);
    }
    has_typed_number_ = typed_number;
    has_closed_list_ = has_closed_list;
    press_key(BaseKey::ENTER);
    // Where the field has begun a line of its own as well, Delete takes away what then stands
    // behind the cursor.
    if (line == TextFocus::Line::several && focus.has_begun_line_by_itself())
        browser().perform(InputActions().strike(keyboard_[BaseKey::DELETE]));
    // An empty text means no fault. The Enter is judged only where more text is to follow in a
    // field of one line.
    if (!goes_on || line != TextFocus::Line::one)
        return "";
    wait_for_page();
    return focus.fault_of_enter();
}

void BaseWebDevice::check_kept_text()
{
    check_typed_text();
    check_choices();
}

void BaseWebDevice::check_typed_text()
{
    TypedText field(browser());
    const auto question = field.question();
    if (question == TypedText::Question::none)
        return;
    if (question == TypedText::Question::behind_enter)
        wait_for_page();
    if (const std::string text = field.check_when_left(); !text.empty()) {
        const std::string control = keyboard_[BaseKey::LEFT_CONTROL];
        // With everything marked, the text replaces what the field holds instead of following it.
        // Control is let go first, or the letters would act as shortcuts.
        browser().perform(InputActions().key_down(control).strike("a").key_up(control).type(text));
    }
}

void BaseWebDevice::wait_for_page()
{
    const double start = monotonic_time();
    // The pictures have to stay the same for USUAL_REST. Changes later than PATIENCE_WITH_PAGE no
    // longer prolong this, so that something that moves forever can't hold it up.
    if (!page_) { // only its pictures tell
        double last_change = start;
        for (Screen last = get_screen(); monotonic_time() < last_change + USUAL_REST;
             tarvik_sleep(LOOK_AGAIN)) {
            Screen now = get_screen();
            if (now.image().data != last.image().data && monotonic_time() < start + PATIENCE_WITH_PAGE)
                last_change = monotonic_time();
            last = std::move(now);
        }
        return;
    }
    // Asks as if an input had been sent at the start, so that work of the page since then counts.
    const auto is_at_work = [&] {
        wait_until_loaded();
        return !page_->has_dealt_with_input(
            {.begun = start, .sent = start, .last_picture = monotonic_time(), .last_change = start});
    };
    // When the time is up the step simply goes on: a page that keeps asking its server is no
    // error.
    while (is_at_work() && monotonic_time() < start + PATIENCE_WITH_REQUESTS)
        tarvik_sleep(SHORT_PAUSE);
}

void BaseWebDevice::key_down(const KeyChain& key)
{
    browser().perform(InputActions().key_down(keyboard_[key]));
    // Noted behind the command, so that a failed one leaves no key in the list. A key pressed
    // twice stands there twice, and key_up removes both.
    held_keys_.insert(held_keys_.end(), key.begin(), key.end());
}

void BaseWebDevice::key_up(const KeyChain& key)
{
    browser().perform(InputActions().key_up(keyboard_[key]));
    for (BaseKey released : key)
        std::erase(held_keys_, released);
}

void BaseWebDevice::hot_key(const KeyChain& keys)
{
    std::vector<std::string> codes = keyboard_.translate(keys);
    InputActions actions;
    for (const std::string& code : codes)
        actions.key_down(code);
    // Let go in reverse, as fingers do: Control, Shift, T go down and T, Shift, Control come up.
    // Nothing stays pressed, so held_keys_ isn't touched.
    for (auto code = codes.rbegin(); code != codes.rend(); ++code)
        actions.key_up(*code);
    browser().perform(actions);
}

std::vector<BaseKey> BaseWebDevice::supported_modifier_keys() const
{
    return keyboard_.supported_modifier_keys();
}

void BaseWebDevice::open_website(const std::string& url)
{
    // Has to come before the open, which the driver wouldn't carry out while the page hangs.
    leave_hung_page();
    browser().open(url);
}

// The driver does nothing while a page hangs, which nobody needs any more.
void BaseWebDevice::leave_hung_page()
{
    constexpr double PATIENCE = 20, TIME_TO_STOP = 5; // seconds; a busy page may have something to complete
    if (!page_ || page_->answers(PATIENCE))
        return;
    page_->stop_script();
    // The page gets a short time to answer without its script, and the browser is given up only if
    // that fails too.
    if (!page_->answers(TIME_TO_STOP)) // it hangs without a script
        page_->give_up_browser();
}

std::string BaseWebDevice::get_current_website()
{
    return browser().address();
}

Value BaseWebDevice::execute_script(const std::string& script)
{
    return browser().run_script(script);
}

int BaseWebDevice::open_new_tab()
{
    browser().run_script("window.open('');");
    auto windows = browser().windows();
    go_to_tab(tab_id_, windows); // the new one came to the front
    // The last position: with two tabs before, there are three windows now and the new tab is 2.
    return static_cast<int>(windows.size()) - 1;
}

void BaseWebDevice::close_tab()
{
    // The last tab stays and gets an empty page, because the session would end with its only
    // window.
    if (browser().windows().size() == 1)
        return browser().open("about:blank");
    browser().close_window();
    // The session has no window until it switches. Behind tab 2 of 0 to 2 this leads to 1, behind
    // tab 0 to the one that has moved up to 0.
    go_to_tab(tab_id_, browser().windows());
}

void BaseWebDevice::switch_tab(int tab_id)
{
    auto windows = browser().windows();
    // Checked here, as go_to_tab would quietly take the nearest tab instead.
    if (tab_id < 0 || tab_id >= static_cast<int>(windows.size())) {
        std::vector<std::size_t> ids(windows.size());
        std::iota(ids.begin(), ids.end(), 0);
        throw ValueError(fmt::format("Tab with ID - {} is not available. Available tabs: [{}]", tab_id,
                                     fmt::join(ids, ", ")));
    }
    go_to_tab(tab_id, windows);
}

void BaseWebDevice::go_to_tab(int tab_id, const std::vector<std::string>& windows)
{
    // A position behind the last tab becomes the last: 4 of three windows leads to 2. With no
    // windows it is -1, which turns into a huge index, and at() throws.
    int nearest = std::min(tab_id, static_cast<int>(windows.size()) - 1);
    browser().switch_to(windows.at(static_cast<std::size_t>(nearest)));
    tab_id_ = nearest;
    // Behind the switch, since it joins the window the session is in now.
    join_page();
}

int BaseWebDevice::get_tab_id()
{
    return tab_id_;
}

WebDevice::WebDevice(std::string robot_id, WebDeviceSpecs specs)
    : BaseWebDevice(std::move(robot_id)), specs_(std::move(specs))
{
}

void WebDevice::start()
{
    const Browser& kind = browser_of(specs_.driver_type);
    // Stays a local variable until everything has worked: if a later line throws, the driver
    // program goes with it and driver_ remains as it was.
    auto driver = std::make_unique<DriverProgram>(specs_.driver_path.value_or(kind.driver));
    auto [id, devtools] = create_session(driver->url(), new_session(specs_));
    auto session = std::make_unique<BrowserSession>(driver->url(), id, kind.maker);
    session->open(specs_.start_page);
    begin(std::move(session), devtools);
    if (specs_.keep_alive)
        driver->spare_browser();
    driver_ = std::move(driver);
}

void WebDevice::close()
{
    if (specs_.keep_alive)
        return;
    // Asked before end(), which takes the session away from this object.
    const bool is_healthy = is_running();
    auto session = end();
    if (is_healthy && !session->is_busy()) { // otherwise nobody would hear the request
        logger().debug("Closing driver");
        try {
            session->quit();
            logger().debug("Driver closed");
        } catch (const Error& error) {
            // Only noted in the log, because the driver program below still has to go. It goes
            // last, as the request to quit passes through it.
            logger().exception("The browser does not end by itself", error);
        }
    }
    driver_.reset();
}

RemoteWebDevice::RemoteWebDevice(std::string robot_id, RemoteWebDeviceSpecs specs)
    : BaseWebDevice(std::move(robot_id)), specs_(std::move(specs))
{
}

void RemoteWebDevice::start()
{
    try {
        begin(std::make_unique<BrowserSession>(specs_.driver_url, specs_.session_id));
    } catch (const WebDriverError& error) {
        // Tells of a failed connection instead of a driver's error, with the address in the form
        // that is meant for messages.
        throw ConnectionError(fmt::format("The browser session at '{}' cannot be joined: {}",
                                          url_for_messages(specs_.driver_url), error.message()));
    }
}

void RemoteWebDevice::close()
{
    // The session was begun elsewhere, so no request to quit is sent, unlike in WebDevice::close.
    end();
}

TARVIK_DRIVER_WITHOUT(WebDevice, "switch_display", "get_display_id", "get_clipboard_value",
                      "set_clipboard_value", "transfer_files_from_guests_clipboard",
                      "transfer_files_to_guests_clipboard", "get_clipboard_transfer_finished")
TARVIK_DRIVER_WITHOUT(RemoteWebDevice, "switch_display", "get_display_id", "get_clipboard_value",
                      "set_clipboard_value", "transfer_files_from_guests_clipboard",
                      "transfer_files_to_guests_clipboard", "get_clipboard_transfer_finished")

}
