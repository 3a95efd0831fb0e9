#include "tarvik/device/web/web_device.h"

#include "tarvik/base/text.h"
#include "tarvik/device/factory.h"
#include "tarvik/device/web/browser.h"
#include "tarvik/image/encoding.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <numeric>

namespace tarvik {

namespace {

constexpr int SCROLL_STEP = 53; // pixels of the page

template <class Device, class Specs>
std::unique_ptr<BaseDevice> make(const std::string& robot_id, const DeviceSpecs& specs, const RunFolder&)
{
    return std::make_unique<Device>(robot_id, std::get<Specs>(specs));
}

const bool REGISTERED =
    register_device(DeviceConstants::WEB, make<WebDevice, WebDeviceSpecs>) &&
    register_device(DeviceConstants::REMOTE_WEB, make<RemoteWebDevice, RemoteWebDeviceSpecs>);

}

Point page_point(const Point& pixel, int screenshot_width, const PageView& view)
{
    double scale = view.width / screenshot_width;
    return {static_cast<int>(view.left + pixel.x * scale), static_cast<int>(view.top + pixel.y * scale)};
}

void BaseWebDevice::begin(std::unique_ptr<BrowserSession> session, bool has_feed)
{
    logger().debug("Starting device");
    auto windows = session->windows();
    auto current = std::ranges::find(windows, session->window());
    std::unique_ptr<PageFeed> feed;
    if (has_feed)
        feed = std::make_unique<PageFeed>(*session);
    tab_id_ = current == windows.end() ? 0 : static_cast<int>(current - windows.begin());
    session_ = std::move(session);
    feed_ = std::move(feed);
}

std::unique_ptr<BrowserSession> BaseWebDevice::end()
{
    feed_.reset();
    return std::move(session_);
}

BrowserSession& BaseWebDevice::browser()
{
    if (!session_)
        throw ValueError("Driver was not initialized");
    if (feed_)
        feed_->forget();
    return *session_;
}

Screen BaseWebDevice::get_screen()
{
    std::string picture = take_picture();
    if (picture != picture_) {
        screen_ = Screen(decode_image(from_base64(picture)));
        picture_ = std::move(picture);
    }
    return screen_;
}

std::string BaseWebDevice::take_picture()
{
    for (bool is_again = false;; is_again = true)
        try {
            return feed_ ? feed_->latest() : browser().take_picture(browser().view());
        } catch (const WebDriverError& error) {
            auto windows =
                error.code() == "no such window" ? browser().windows() : std::vector<std::string>();
            if (windows.empty() || is_again)
                throw;
            logger().warning("The page closed its own tab");
            go_to_tab(tab_id_, windows);
        }
}

Point BaseWebDevice::find(const BoundBox& box, int offset_x, int offset_y)
{
    if (screen_.empty())
        get_screen();
    Point point = page_point(box.center_point(), screen_.width(), browser().view()).move(offset_x, offset_y);
    log_mouse_event("move-to", point, box, offset_x, offset_y);
    return point;
}

InputActions BaseWebDevice::click_on(const std::optional<BoundBox>& element)
{
    return element ? InputActions().move_to(find(*element)).click() : InputActions();
}

void BaseWebDevice::click(const BoundBox& box, int offset_x, int offset_y, bool hold)
{
    log_mouse_event(hold ? "click-and-hold" : "click", {}, box, offset_x, offset_y);
    InputActions actions;
    actions.move_to(find(box, offset_x, offset_y));
    browser().perform(hold ? actions.press() : actions.click());
    is_holding_ = hold;
}

void BaseWebDevice::release()
{
    logger().debug("release event");
    browser().perform(InputActions().release());
    is_holding_ = false;
}

void BaseWebDevice::double_click(const BoundBox& box, int offset_x, int offset_y)
{
    log_mouse_event("double-click", {}, box, offset_x, offset_y);
    browser().perform(InputActions().move_to(find(box, offset_x, offset_y)).click().click());
}

void BaseWebDevice::right_click(const BoundBox& box, int offset_x, int offset_y)
{
    log_mouse_event("right-click", {}, box, offset_x, offset_y);
    browser().perform(
        InputActions().move_to(find(box, offset_x, offset_y)).click(InputActions::Button::right));
}

void BaseWebDevice::move_over(const BoundBox& box, int offset_x, int offset_y)
{
    log_mouse_event("move-over", {}, box, offset_x, offset_y);
    Point point = find(box, offset_x, offset_y);
    if (is_holding_)
        browser().drag_to(point);
    else
        browser().perform(InputActions().move_to(point));
}

void BaseWebDevice::scroll(int steps)
{
    browser().run_script(fmt::format("window.scrollBy(0, {})", steps * SCROLL_STEP));
}

void BaseWebDevice::scroll_up(int count)
{
    scroll(-count);
}

void BaseWebDevice::scroll_down(int count)
{
    scroll(count);
}

void BaseWebDevice::clear_element(const std::optional<BoundBox>& element)
{
    log_element_event("clear-element", element);
    std::string control = keyboard_[BaseKey::LEFT_CONTROL], remove = keyboard_[BaseKey::DELETE];
    browser().perform(click_on(element).key_down(control).strike("a").key_up(control).strike(remove));
}

void BaseWebDevice::type_text(const std::optional<BoundBox>& element, const std::string& text, bool)
{
    log_element_event("type-text", element);
    browser().perform(click_on(element).type(text));
}

void BaseWebDevice::press_key(const KeyChain& key)
{
    browser().perform(InputActions().strike(keyboard_[key]));
}

void BaseWebDevice::key_down(const KeyChain& key)
{
    browser().perform(InputActions().key_down(keyboard_[key]));
}

void BaseWebDevice::key_up(const KeyChain& key)
{
    browser().perform(InputActions().key_up(keyboard_[key]));
}

void BaseWebDevice::hot_key(const KeyChain& keys)
{
    std::vector<std::string> codes = keyboard_.translate(keys);
    InputActions actions;
    for (const std::string& code : codes)
        actions.key_down(code);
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
    browser().open(url);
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
    return static_cast<int>(windows.size()) - 1;
}

void BaseWebDevice::close_tab()
{
    if (browser().windows().size() == 1)
        return browser().open("about:blank");
    browser().close_window();
    go_to_tab(tab_id_, browser().windows());
}

void BaseWebDevice::switch_tab(int tab_id)
{
    auto windows = browser().windows();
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
    int nearest = std::min(tab_id, static_cast<int>(windows.size()) - 1);
    browser().switch_to(windows.at(static_cast<std::size_t>(nearest)));
    tab_id_ = nearest;
    if (feed_)
        feed_ = std::make_unique<PageFeed>(*session_);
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
    auto driver = std::make_unique<DriverProgram>(specs_.driver_path.value_or(kind.driver));
    std::string id = create_session(driver->url(), new_session(specs_));
    auto session = std::make_unique<BrowserSession>(driver->url(), id, kind.maker);
    session->open(specs_.start_page);
    begin(std::move(session), specs_.driver_type == SupportedWebDrivers::CHROME);
    if (specs_.keep_alive)
        driver->spare_browser();
    driver_ = std::move(driver);
}

void WebDevice::close()
{
    if (specs_.keep_alive)
        return;
    if (auto session = end(); session && session->is_alive()) {
        logger().debug("Closing driver");
        try {
            session->quit();
            logger().debug("Driver closed");
        } catch (const Error& error) {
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
        begin(std::make_unique<BrowserSession>(specs_.driver_url, specs_.session_id), false);
    } catch (const WebDriverError& error) {
        throw ConnectionError(fmt::format("The browser session at '{}' cannot be joined: {}",
                                          url_for_messages(specs_.driver_url), error.message()));
    }
}

void RemoteWebDevice::close()
{
    end();
}

}
