#include "tarvik/device/rdp/rdp_device.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/complete_driver.h"
#include "tarvik/device/line_break.h"
#include "tarvik/device/paste.h"
#include "tarvik/device/place_for_wheel.h"
#include "tarvik/device/rdp/freerdp_options.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/device/unreachable.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double PAUSE_AFTER_FILES = 0.5;  // seconds
constexpr double PATIENCE_WITH_PASTE = 10; // seconds
constexpr double BETWEEN_LOOKS = 0.01;     // seconds
constexpr double TIME_TO_SHOW = 5;         // seconds, what was pasted
constexpr double REST = 0.3, LONGEST = 3;  // seconds for what was typed before it to show
constexpr int CURSOR_WIDTH = 4;            // pixels
constexpr int STEPS_OF_DRAG = 10;          // so that lists can follow the pointer

RDPDeviceSpecsV2 newer_form(const RDPDeviceSpecsV1& specs)
{
    return {
        .server = RDPDeviceSpecsV2::Connection{specs.host, specs.username, specs.password, specs.domain,
                                               specs.port},
        .display = {specs.monitor_width, specs.monitor_height, specs.bitrate},
        .shared_folder = {specs.shared_folder_path, specs.shared_folder_name},
        .enable_auto_reconnect = specs.enable_auto_reconnect,
    };
}

// Why a text needs the clipboard.
void with_reason(const std::function<void()>& pasting)
{
    try {
        pasting();
    } catch (const ClipboardException& error) {
        throw ClipboardException(
            fmt::format("The text has characters that the remote keyboard lacks, so it has to be pasted. {}",
                        error.what()));
    }
}

// Such as emojis: xrdp takes a text with one, and gives it to no program.
bool may_get_lost(const std::string& text)
{
    return std::ranges::any_of(to_code_points(text), [](char32_t character) { return character > 0xFFFF; });
}

bool shows_more_than_cursor(const Screen& before, const Screen& now)
{
    return before.image().size() != now.image().size() ||
           std::ranges::any_of(connected_parts(differing_pixels(before.image(), now.image())),
                               [](const cv::Rect& part) { return part.width > CURSOR_WIDTH; });
}

const bool REGISTERED =
    register_device(DeviceConstants::RDP, [](const std::string& robot_id, const DeviceSpecs& specs,
                                             const RunFolder& run_folder) {
        auto* older = std::get_if<RDPDeviceSpecsV1>(&specs);
        return std::make_unique<RDPDevice>(
            robot_id, older ? newer_form(*older) : std::get<RDPDeviceSpecsV2>(specs), run_folder);
    });

}

RDPDevice::RDPDevice(std::string robot_id, const RDPDeviceSpecsV2& specs, const RunFolder& run_folder)
    : BaseDevice(std::move(robot_id))
{
    if (run_folder)
        start_log(*run_folder);
    else
        RDPApplication::silence_logging();
    client_.set_freerdp_cli_args(freerdp_options_iterator(specs));
    logger().debug("initialized with FreeRDP " + RDPApplication::version());
}

void RDPDevice::start_log(const std::filesystem::path& run_folder)
{
    int level = get_logger(RDPDeviceConstants::LOGGER).level();
    try {
        RDPApplication::initialize_logging(run_folder, level_name(level ? level : log_level::INFO));
    } catch (const RuntimeError& error) {
        logger().warning(fmt::format("Failed to initialize logging: {}", error.what()));
    }
}

void RDPDevice::start()
{
    logger().debug("Starting device");
    client_.start();
}

void RDPDevice::close()
{
    client_.stop();
}

RDPApplication& RDPDevice::client()
{
    if (client_.is_reconnecting())
        throw ReconnectingError("RDP is reconnecting");
    if (!client_.is_running())
        throw UnreachableError("The remote desktop is not connected");
    return client_;
}

Screen RDPDevice::get_screen()
{
    return client().get_display();
}

// A picture that stands still may be that of a connection that does.
bool RDPDevice::has_dealt_with_input(const VisibleEffect& effect)
{
    return client_.has_seen_input() && BaseDevice::has_dealt_with_input(effect);
}

std::string RDPDevice::take_doubt()
{
    if (!client_.take_lost_input())
        return "";
    return "The connection to the remote desktop was lost or stood still, and the last input may not have "
           "arrived there. Look at its screen, and go on from there.";
}

void RDPDevice::aim(std::string_view action, const BoundBox& box, int offset_x, int offset_y)
{
    client();
    pointer_ = box.center_point().move(offset_x, offset_y);
    place_for_wheel_ = place_for_wheel(box);
    clicked_ = box;
    log_mouse_event(action, pointer_, box, offset_x, offset_y);
}

void RDPDevice::click_left()
{
    client_.left_mouse_down(pointer_);
    tarvik_sleep(TIME_OF_CLICK);
    client_.left_mouse_up(pointer_);
}

void RDPDevice::move_over(const BoundBox& box, int offset_x, int offset_y)
{
    const Point start = pointer_;
    aim("move-over", box, offset_x, offset_y);
    if (is_holding_) { // the last pixel of a drag is kept for when the program follows
        const Point way = pointer_.move(-1, 0) - start;
        for (int step = 1; step <= STEPS_OF_DRAG; ++step) {
            client_.mouse_move(start + way * (static_cast<double>(step) / STEPS_OF_DRAG));
            tarvik_sleep(TIME_TO_DRAG / STEPS_OF_DRAG);
        }
        tarvik_sleep(TIME_TO_DRAG);
    }
    client_.mouse_move(pointer_);
}

void RDPDevice::click(const BoundBox& box, int offset_x, int offset_y, bool hold)
{
    aim(hold ? "click-and-hold" : "click", box, offset_x, offset_y);
    typed_fields_.click(box, is_text_field(box) ? get_screen() : Screen());
    if (hold)
        client_.left_mouse_down(pointer_);
    else
        click_left();
    is_holding_ = hold;
}

void RDPDevice::release()
{
    logger().debug("release event");
    client().left_mouse_up(pointer_);
    is_holding_ = false;
}

void RDPDevice::double_click(const BoundBox& box, int offset_x, int offset_y)
{
    aim("double-click", box, offset_x, offset_y);
    click_left();
    tarvik_sleep(BETWEEN_CLICKS);
    click_left();
}

void RDPDevice::right_click(const BoundBox& box, int offset_x, int offset_y)
{
    aim("right-click", box, offset_x, offset_y);
    client_.right_mouse_down(pointer_);
    tarvik_sleep(TIME_OF_CLICK);
    client_.right_mouse_up(pointer_);
}

void RDPDevice::scroll(int count, bool down)
{
    client();
    if (auto place = place_for_wheel_)
        move_over(*place, 0, 0);
    for (int step = 0; step < count; ++step)
        client_.mouse_scroll(pointer_, down);
}

void RDPDevice::scroll_up(int count)
{
    scroll(count, false);
}

void RDPDevice::scroll_down(int count)
{
    scroll(count, true);
}

void RDPDevice::click_into(const BoundBox& place, const BoundBox& element)
{
    aim("click-into", place, 0, 0);
    const Screen before = get_screen();
    typed_fields_.click(element, before);
    click_left();
    while (!client_.has_seen_input()) // a connection that stood still would bring the keys with the click
        tarvik_sleep(BETWEEN_LOOKS);
    if (const std::string doubt = take_doubt(); !doubt.empty()) {
        client(); // a lost one comes back, and the robot clicks again
        throw ConnectionError(doubt);
    }
    cursor_ = wait_for_text_cursor(
        {.element = element, .place = pointer_, .before = before, .look = [this] { return get_screen(); }});
}

void RDPDevice::go_to_end(const AddedText& text)
{
    if (const auto keys = keys_to_end(cursor_, text))
        hot_key(*keys);
}

void RDPDevice::clear_element(const std::optional<BoundBox>& element)
{
    client();
    log_element_event("clear-element", element);
    if (element)
        click_into(*element, *element);
    if (clicked_ && is_one_line(*clicked_)) {
        mark_line();
        return press_key(BaseKey::DELETE);
    }
    hot_key({BaseKey::LEFT_CONTROL, BaseKey::KEY_A});
    press_key(BaseKey::DELETE);
    // Many fields don't know Ctrl+A, or take it for the start of the line. What is no field may use other
    // keys in its own way.
    if (!clicked_ || !is_text_field(*clicked_))
        return;
    const bool is_area = clicked_->label == TarvikCoreElementLabels::TEXT_AREA_ELEMENT;
    const KeyChain control = is_area ? BaseKey::LEFT_CONTROL : KeyChain();
    hot_key(control + BaseKey::HOME);
    hot_key(control + BaseKey::LEFT_SHIFT + BaseKey::END);
    press_key(BaseKey::DELETE);
}

// A secret never gets onto a clipboard.
void RDPDevice::type_text(const std::optional<BoundBox>& element, const std::string& text, bool secret)
{
    client();
    log_element_event("type-text", element);
    if (element)
        click_into(*element, *element);
    typed_fields_.type(text, secret);
    if (secret || client_.can_type(text))
        return client_.type_text(text);
    with_reason([&] { paste(text); });
}

void RDPDevice::check_letters(const std::string& letters, bool secret)
{
    if (secret)
        client().check_keys(letters);
    else if (!client().can_type(letters))
        with_reason([this] { client_.wait_for_clipboard(); });
}

// Afterwards the clipboard has its former text, which the scenario may have copied to paste it later.
void RDPDevice::paste(const std::string& text)
{
    const std::string former = client_.clipboard_text_to_restore();
    const Screen before = may_get_lost(text) ? rested_screen() : Screen();
    const bool is_taken = tarvik::paste({
        .readings = [this] { return client_.clipboard_readings(); },
        .copy = [&] { client_.save_clipboard_text(text); },
        .press_keys =
            [this] {
                hot_key({BaseKey::LEFT_CONTROL, BaseKey::KEY_V});
            },
        .patience = PATIENCE_WITH_PASTE,
    });
    client_.save_clipboard_text(former);
    if (!is_taken)
        throw ClipboardException("What has the focus takes nothing from the clipboard.");
    if (!before.empty())
        check_pasted(before);
}

Screen RDPDevice::rested_screen()
{
    Screen screen = get_screen();
    const double begin = monotonic_time();
    for (double same = begin; monotonic_time() < std::min(same + REST, begin + LONGEST);
         tarvik_sleep(BETWEEN_LOOKS))
        if (const Screen next = get_screen(); shows_more_than_cursor(screen, next)) {
            screen = next;
            same = monotonic_time();
        }
    return screen;
}

void RDPDevice::check_pasted(const Screen& before)
{
    const auto look = [this] { return screen_behind("a text that was pasted, which may be missing"); };
    for (const double end = monotonic_time() + TIME_TO_SHOW; !shows_more_than_cursor(before, look());
         tarvik_sleep(BETWEEN_LOOKS))
        if (monotonic_time() > end)
            throw ClipboardException(
                "The remote desktop has taken it, but shows nothing of it. Some lose each "
                "text with a sign such as \U0001F642: leave these signs out.");
}

// Whoever may try again would send the keys twice.
Screen RDPDevice::screen_behind(std::string_view input)
{
    try {
        return get_screen();
    } catch (const ReconnectingError&) {
    } catch (const UnreachableError&) {
    }
    throw ConnectionError(fmt::format("The connection to the remote desktop was lost behind {}. Look at its "
                                      "screen, and go on from there.",
                                      input));
}

std::string RDPDevice::end_line(bool goes_on, bool)
{
    if (!goes_on || !clicked_ || !is_one_line(*clicked_)) {
        press_key(BaseKey::ENTER);
        return "";
    }
    EnterInField enter{
        .field = *clicked_,
        .before = get_screen(),
        .look = [this] { return screen_behind("a line break, so the rest was not typed"); },
        .is_busy = [this] { return !client_.has_seen_input(); },
    };
    press_key(BaseKey::ENTER);
    const std::string fault = wait_for_enter(enter);
    clicked_ = enter.field;
    return fault;
}

void RDPDevice::press_key(const KeyChain& key)
{
    if (key == KeyChain(BaseKey::TAB)) // which leads elsewhere
        clicked_.reset();
    typed_fields_.press(key);
    client().key_down(keyboard_[key]);
    client_.key_up(keyboard_[key]);
}

void RDPDevice::key_down(const KeyChain& key)
{
    client().key_down(keyboard_[key]);
}

void RDPDevice::key_up(const KeyChain& key)
{
    client().key_up(keyboard_[key]);
}

void RDPDevice::hot_key(const KeyChain& keys)
{
    client().hotkey(keyboard_.translate(keys));
}

std::vector<Standing> RDPDevice::get_standing(const std::vector<Area>& places)
{
    std::vector<Standing> standing = BaseDevice::get_standing(places);
    if (!typed_fields_.is_empty())
        typed_fields_.tell(get_screen(), places, standing);
    return standing;
}

std::string RDPDevice::get_clipboard_value()
{
    return client().load_clipboard_text();
}

void RDPDevice::set_clipboard_value(const std::string& text)
{
    client().save_clipboard_text(text);
}

std::vector<std::filesystem::path>
RDPDevice::transfer_files_from_guests_clipboard(const std::filesystem::path& folder)
{
    client().load_clipboard_files(folder);
    tarvik_sleep(PAUSE_AFTER_FILES);
    std::vector<std::filesystem::path> paths;
    if (std::filesystem::is_directory(folder))
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            paths.push_back(entry.path());
    return paths;
}

void RDPDevice::transfer_files_to_guests_clipboard(const std::filesystem::path& path)
{
    client();
    std::filesystem::path resolved =
        std::filesystem::weakly_canonical(std::filesystem::absolute(expand_home(path)));
    if (!std::filesystem::exists(resolved))
        throw FileNotFoundError(
            fmt::format("File or directory with path \"{}\" not found!", resolved.string()));
    client().save_clipboard_files(resolved);
    tarvik_sleep(PAUSE_AFTER_FILES);
}

bool RDPDevice::get_clipboard_transfer_finished()
{
    return client_.is_file_transfer_finished();
}

TARVIK_DRIVER_WITHOUT(RDPDevice, "open_website", "get_current_website", "execute_script", "open_new_tab",
                      "close_tab", "switch_tab", "get_tab_id", "switch_display", "get_display_id")

}
