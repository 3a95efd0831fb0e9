/*
 * Presents a remote desktop as a screen, mouse, keyboard and clipboard. Pictures and input go
 * through session(), which throws when nothing is connected, while the state queries accept a
 * missing session. The clipboard object lives as long as the application and is lent to each new
 * session. Text is checked in full before it is typed, then sent as key strokes or, where both the
 * server and the options allow it, as Unicode.
 */
#include "tarvik/device/rdp/rdp_application.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/device/keyboard.h"
#include "tarvik/device/rdp/connection_settings.h"
#include "tarvik/device/rdp/key_stroke.h"
#include "tarvik/device/rdp/rdp_clipboard.h"
#include "tarvik/device/rdp/rdp_session.h"
#include "tarvik/device/rdp/utf16.h"

#include <algorithm>
#include <cstdlib>
#include <freerdp/input.h>
#include <winpr/wlog.h>

namespace tarvik {

namespace {

constexpr int WHEEL_STEP = 0x78;

// A name that is not listed gives TRACE, the most talkative level.
DWORD freerdp_level(std::string_view level)
{
    if (level == "DEBUG")
        return WLOG_DEBUG;
    if (level == "INFO")
        return WLOG_INFO;
    if (level == "WARNING")
        return WLOG_WARN;
    if (level == "ERROR")
        return WLOG_ERROR;
    return level == "CRITICAL" ? WLOG_FATAL : WLOG_TRACE;
}

}

std::string RDPApplication::version()
{
    return freerdp_get_version_string();
}

void RDPApplication::initialize_logging(const std::filesystem::path& folder, std::string_view level)
{
    wLog* log = WLog_GetRoot();
    std::string path = folder, name = "freerdp.log";
    // The appender must exist before it can be configured, and must know folder and file name
    // before it is opened. The || stops at the first failure.
    if (!WLog_SetLogAppenderType(log, WLOG_APPENDER_FILE) ||
        !WLog_ConfigureAppender(WLog_GetLogAppender(log), "outputfilepath", path.data()) ||
        !WLog_ConfigureAppender(WLog_GetLogAppender(log), "outputfilename", name.data()) ||
        !WLog_OpenAppender(log))
        throw RuntimeError("FreeRDP cannot write its log into " + path);
    WLog_SetLogLevel(log, freerdp_level(level));
}

void RDPApplication::silence_logging()
{
    // A level set in the environment is respected, even an empty one.
    if (!std::getenv("WLOG_LEVEL")) // by which FreeRDP's own programs are asked for it
        WLog_SetLogLevel(WLog_GetRoot(), WLOG_OFF);
}

RDPApplication::RDPApplication() : clipboard_(std::make_unique<RDPClipboard>()) {}
// Stands here because the header only declares the two classes, and unique_ptr needs them complete
// to delete them. The session is the later member, so it goes before the clipboard it was given.
RDPApplication::~RDPApplication() = default;

void RDPApplication::start(bool comes_back)
{
    // Ends the old session before the new one is built; otherwise both would use the same
    // clipboard for a while. If the new one throws, no session is left.
    stop();
    session_ = std::make_unique<RDPSession>(options_, *clipboard_, comes_back);
}

void RDPApplication::stop()
{
    session_.reset();
}

bool RDPApplication::is_running() const
{
    return session_ && session_->is_running();
}

bool RDPApplication::is_reconnecting() const
{
    return session_ && session_->is_reconnecting();
}

void RDPApplication::check_refusal() const
{
    if (session_)
        session_->check_refusal();
}

// The common gate for what needs a connection. A caller that should work without one tests
// session_ itself.
RDPSession& RDPApplication::session() const
{
    if (!session_)
        throw ConnectionError("The remote desktop is not connected");
    return *session_;
}

Screen RDPApplication::get_display()
{
    return session().picture();
}

bool RDPApplication::has_seen_input() const
{
    // Without a session no input is outstanding, so this is true, unlike the other queries, which
    // give false.
    return !session_ || session_->has_seen_input();
}

bool RDPApplication::take_lost_input()
{
    return session_ && session_->take_lost_input();
}

void RDPApplication::send_mouse(int flags, const Point& position)
{
    session().send_mouse(flags, position);
}

// Some servers press a button where the pointer is, whatever position comes with it.
void RDPApplication::left_mouse_down(const Point& position)
{
    mouse_move(position);
    send_mouse(PTR_FLAGS_DOWN | PTR_FLAGS_BUTTON1, position);
}

// Sends no move of its own: the release carries the position, which ends a drag there.
void RDPApplication::left_mouse_up(const Point& position)
{
    send_mouse(PTR_FLAGS_BUTTON1, position);
}

void RDPApplication::right_mouse_down(const Point& position)
{
    mouse_move(position);
    send_mouse(PTR_FLAGS_DOWN | PTR_FLAGS_BUTTON2, position);
}

void RDPApplication::right_mouse_up(const Point& position)
{
    send_mouse(PTR_FLAGS_BUTTON2, position);
}

void RDPApplication::mouse_move(const Point& position)
{
    send_mouse(PTR_FLAGS_MOVE, position);
}

void RDPApplication::mouse_scroll(const Point& position, bool down)
{
    mouse_move(position);
    // The protocol wants the turn as a nine-bit signed number whose sign is the NEGATIVE flag,
    // 0x100. Down is -120, whose low byte is 0x88, together 0x188; up is plainly 0x78.
    int steps = down ? PTR_FLAGS_WHEEL_NEGATIVE | (-WHEEL_STEP & 0xFF) : WHEEL_STEP;
    send_mouse(PTR_FLAGS_WHEEL | steps, position);
}

void RDPApplication::send_key(int code, bool down)
{
    // The lambda hands back FreeRDP's result, so the session learns whether the event was sent.
    session().send([&](rdpInput& input) {
        return freerdp_input_send_keyboard_event_ex(&input, down, static_cast<UINT32>(code));
    });
}

void RDPApplication::key_down(int code)
{
    send_key(code, true);
}

void RDPApplication::key_up(int code)
{
    send_key(code, false);
}

void RDPApplication::hotkey(const std::vector<int>& codes)
{
    for (int code : codes)
        key_down(code);
    // The reverse order keeps a modifier down until the other key is up: for Ctrl+C, C is released
    // first.
    for (auto code = codes.rbegin(); code != codes.rend(); ++code)
        key_up(*code);
}

bool RDPApplication::uses_unicode() const
{
    // Both are needed: the server's offer and the option. Without a session this throws, and so do
    // can_type and check_keys.
    return session().takes_unicode() && wants_unicode(options_);
}

bool RDPApplication::can_type(const std::string& text)
{
    // With Unicode no character is tested. Otherwise one character without a key is enough for
    // false; an empty text passes.
    return uses_unicode() || std::ranges::all_of(to_code_points(text), [](char32_t character) {
               return key_stroke(character).has_value();
           });
}

// The advice depends on the server: if it takes Unicode, only the option is lacking, else the
// clipboard is the way left.
void RDPApplication::check_keys(const std::string& text)
{
    if (!can_type(text))
        throw ValueError(std::string("The text has characters that the remote keyboard lacks. ") +
                         (session().takes_unicode()
                              ? "Switch on `enable_unicode`."
                              : "This remote desktop takes no others; paste them from its clipboard."));
}

void RDPApplication::type_text(const std::string& text)
{
    // Checked before the first key, so an impossible text leaves nothing half typed. The loop also
    // relies on it when it dereferences key_stroke's result.
    check_keys(text);
    const bool uses_unicode = this->uses_unicode();
    // A Windows line end would otherwise press Enter twice, since "\r" and "\n" are both Enter.
    for (char32_t character : to_code_points(replace_all(text, "\r\n", "\n"))) {
        // Line ends and tabs are pressed as real keys even in Unicode mode.
        bool is_key = character == U'\n' || character == U'\r' || character == U'\t';
        if (uses_unicode && !is_key)
            type_unicode(character);
        else if (KeyStroke key = *key_stroke(character); key.is_shifted)
            hotkey({RDPKeyboard()[BaseKey::LEFT_SHIFT], key.code});
        else
            hotkey({key.code});
    }
}

void RDPApplication::type_unicode(char32_t character)
{
    session().send([&](rdpInput& input) {
        bool is_sent = true;
        // A character beyond the basic plane becomes two units: U+1F600 is sent as D83D and DE00,
        // each pressed and released, four events in all. After the first failure the && skips the
        // rest.
        for (char16_t unit : to_utf16(to_utf8({&character, 1})))
            for (UINT16 flags : {0, KBD_FLAGS_RELEASE})
                is_sent = is_sent && freerdp_input_send_unicode_keyboard_event(&input, flags, unit);
        return is_sent;
    });
}

// This and the methods below go straight to the clipboard object, not through session(), so they
// do not throw ConnectionError here for a missing session.
void RDPApplication::wait_for_clipboard()
{
    clipboard_->wait();
}

std::string RDPApplication::load_clipboard_text()
{
    return clipboard_->load_text();
}

std::string RDPApplication::clipboard_text_to_restore()
{
    return clipboard_->text_to_restore();
}

void RDPApplication::save_clipboard_text(const std::string& text)
{
    clipboard_->save_text(text);
}

// A count of this kind suits Pasting::readings, where a change, not the number itself, shows that
// the text was taken.
int RDPApplication::clipboard_readings() const
{
    return clipboard_->readings();
}

void RDPApplication::load_clipboard_files(const std::filesystem::path& folder)
{
    clipboard_->load_files(folder);
}

void RDPApplication::save_clipboard_files(const std::filesystem::path& path)
{
    clipboard_->save_files(path);
}

bool RDPApplication::is_file_transfer_finished() const
{
    return clipboard_->is_file_transfer_finished();
}

}
