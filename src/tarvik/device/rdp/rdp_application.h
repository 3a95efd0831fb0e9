#pragma once

#include "tarvik/geometry/area.h"
#include "tarvik/image/screen.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik {

class RDPClipboard;
class RDPSession;

// A FreeRDP client. Points are pixels of the session's picture, keys are the codes of RDPKeyboard. While
// FreeRDP looks for the lost server, the picture throws ReconnectingError and input ConnectionError.
class RDPApplication
{
public:
    static std::string version();
    // FreeRDP writes its log into the folder. The level is a name as "DEBUG".
    static void initialize_logging(const std::filesystem::path& folder, std::string_view level);
    static void silence_logging(); // it would fill the terminal

    RDPApplication();
    ~RDPApplication();

    void set_freerdp_cli_args(std::vector<std::string> options) { options_ = std::move(options); }
    // ConnectionError says what is in the way. Who `comes_back` after a loss may meet a server that was just
    // started, see RDPSession.
    void start(bool comes_back = false);
    void stop();
    bool is_running() const; // also while it reconnects
    bool is_reconnecting() const;

    void check_refusal() const; // see RDPSession

    Screen get_display();
    bool has_seen_input() const; // see RDPSession
    bool take_lost_input();

    void left_mouse_down(const Point& position);
    void left_mouse_up(const Point& position);
    void right_mouse_down(const Point& position);
    void right_mouse_up(const Point& position);
    void mouse_move(const Point& position);
    void mouse_scroll(const Point& position, bool down);
    void key_down(int code);
    void key_up(int code);
    void hotkey(const std::vector<int>& codes); // pressed in order, released in reverse order
    bool can_type(const std::string& text);     // has it keys for all of it, or takes Unicode
    void check_keys(const std::string& text);   // ValueError when it can't
    void type_text(const std::string& text);

    // The session's clipboard; ClipboardException when it does not answer.
    void wait_for_clipboard();
    std::string load_clipboard_text();
    std::string clipboard_text_to_restore(); // empty, too, where the session does not tell it soon
    void save_clipboard_text(const std::string& text);
    int clipboard_readings() const; // how often the session has taken a text
    void load_clipboard_files(const std::filesystem::path& folder);
    void save_clipboard_files(const std::filesystem::path& path);
    bool is_file_transfer_finished() const; // of the files that were saved last

private:
    RDPSession& session() const;
    void send_mouse(int flags, const Point& position);
    void send_key(int code, bool down);
    bool uses_unicode() const;
    void type_unicode(char32_t character);

    std::vector<std::string> options_;
    const std::unique_ptr<RDPClipboard> clipboard_;
    std::unique_ptr<RDPSession> session_;
};

}
