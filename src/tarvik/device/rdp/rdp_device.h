#pragma once

#include "tarvik/device/device.h"
#include "tarvik/device/factory.h"
#include "tarvik/device/has_doubts.h"
#include "tarvik/device/keyboard.h"
#include "tarvik/device/rdp/rdp_application.h"
#include "tarvik/device/specs.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/device/typed_fields.h"

namespace tarvik {

// A session on another machine, over the Remote Desktop Protocol. While the connection is lost and looked
// for, everything but the questions about the state throws a ReconnectingError, and after the session's end
// an UnreachableError: the caller may try again. An input that was interrupted must not be repeated, so it is
// a ConnectionError.
class RDPDevice : public BaseDevice, public HasDoubts
{
public:
    RDPDevice(std::string robot_id, const RDPDeviceSpecsV2& specs, const RunFolder& run_folder = {});

    void start() override;
    void start_again() override { client_.start(true); }
    void close() override;
    bool is_running() override { return client_.is_running(); }
    bool is_reconnecting() override { return client_.is_reconnecting(); }

    void check_replacement() override { client_.check_refusal(); }

    Screen get_screen() override;
    std::string take_doubt() override;
    bool has_dealt_with_input(const VisibleEffect& effect) override;

    void move_over(const BoundBox& box, int offset_x, int offset_y) override;
    void click(const BoundBox& box, int offset_x, int offset_y, bool hold) override;
    void release() override;
    void double_click(const BoundBox& box, int offset_x, int offset_y) override;
    void right_click(const BoundBox& box, int offset_x, int offset_y) override;
    void scroll_up(int count) override;
    void scroll_down(int count) override;

    void click_into(const BoundBox& place, const BoundBox& element) override;
    void clear_element(const std::optional<BoundBox>& element) override;
    void go_to_end(const AddedText& text) override;
    void check_letters(const std::string& letters, bool secret) override;
    void type_text(const std::optional<BoundBox>& element, const std::string& text, bool secret) override;
    std::string end_line(bool goes_on, bool may_send) override;
    std::vector<Standing> get_standing(const std::vector<Area>& places) override;
    void press_key(const KeyChain& key) override;
    void key_down(const KeyChain& key) override;
    void key_up(const KeyChain& key) override;
    void hot_key(const KeyChain& keys) override;

    std::string get_clipboard_value() override;
    void set_clipboard_value(const std::string& text) override;
    std::vector<std::filesystem::path>
    transfer_files_from_guests_clipboard(const std::filesystem::path& folder) override;
    void transfer_files_to_guests_clipboard(const std::filesystem::path& path) override;
    bool get_clipboard_transfer_finished() override;

private:
    RDPApplication& client(); // ReconnectingError while it reconnects, UnreachableError after its end
    void start_log(const std::filesystem::path& run_folder);
    void scroll(int count, bool down);
    void aim(std::string_view action, const BoundBox& box, int offset_x, int offset_y);
    void click_left();
    void paste(const std::string& text);
    Screen rested_screen();
    void check_pasted(const Screen& before);
    Screen screen_behind(std::string_view input); // for a message about what was lost with the connection

    const RDPKeyboard keyboard_;
    RDPApplication client_;
    Point pointer_;
    bool is_holding_ = false; // the left button
    std::optional<BoundBox> place_for_wheel_;
    std::optional<BoundBox> clicked_;        // until a key leads elsewhere
    FoundCursor cursor_ = FoundCursor::none; // behind `click_into`
    TypedFields typed_fields_;
};

}
