/*
 * Hands our text to other programs and fetches theirs through the X selection protocol, with a
 * tiny input-only window as both owner and asker. set_text only stores the text and claims the
 * selection; the bytes leave later, when a request arrives as an event and handle passes it to
 * hand_out and write_to. Reading runs the other way: ask_owner has the owner write into a property
 * of our window, and wait_for collects the notices about it while still handling other events.
 * After set_text, serve must run whenever the descriptor can be read, or programs that ask get no
 * answer.
 */
#include "tarvik/device/desktop/x11_clipboard.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/desktop/x11_focus.h"
#include "tarvik/ipc/file_descriptor.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr std::size_t REQUEST_HEAD = 32;
constexpr double TIME_TO_ANSWER = 2; // seconds for a part of another program's text

template <class T>
const T& as(const xcb_generic_event_t& event)
{
    return reinterpret_cast<const T&>(event);
}

// The top bit marks events that a program sent, as owners send their selection notices: 0x9f
// becomes 0x1f, which is XCB_SELECTION_NOTIFY.
std::uint8_t type_of(const xcb_generic_event_t& event)
{
    return event.response_type & 0x7f;
}

// Property changes are selected because the later parts of a long text are announced by nothing
// else.
xcb_window_t make_window(X11Connection& connection)
{
    xcb_window_t window = xcb_generate_id(connection);
    std::uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE;
    connection.check(xcb_create_window_checked(connection, 0, window, connection.root(), 0, 0, 1, 1, 0,
                                               XCB_WINDOW_CLASS_INPUT_ONLY, XCB_COPY_FROM_PARENT,
                                               XCB_CW_EVENT_MASK, &events));
    return window;
}

}

X11Clipboard::X11Clipboard()
    : window_(make_window(connection_)), clipboard_(connection_.atom("CLIPBOARD")),
      answer_(connection_.atom("TARVIK_CLIPBOARD")), forms_(connection_.atom("TARGETS")),
      text_form_(connection_.atom("UTF8_STRING")), text_mime_(connection_.atom("text/plain;charset=utf-8")),
      parts_(connection_.atom("INCR")), secrecy_(connection_.atom("x-kde-passwordManagerHint"))
{
}

xcb_window_t X11Clipboard::owner()
{
    return connection_
        .answer(xcb_get_selection_owner_reply, xcb_get_selection_owner(connection_, clipboard_))
        ->owner;
}

void X11Clipboard::set_text(std::string text, bool secret)
{
    // The library counts in units of four bytes: 65535 units make 262140 bytes, less 32 for the
    // head 262108. The text has to fit because write_to sends it in a single request.
    std::size_t limit = std::size_t(4) * xcb_get_maximum_request_length(connection_) - REQUEST_HEAD;
    if (text.size() > limit)
        throw ValueError(fmt::format("A text of {} bytes is too long for the clipboard, which takes {}.",
                                     text.size(), limit));
    text_ = std::move(text);
    is_secret_ = secret;
    is_withheld_ = false;
    connection_.check(xcb_set_selection_owner_checked(connection_, window_, clipboard_, XCB_CURRENT_TIME));
    is_owner_ = true;
}

std::string X11Clipboard::text()
{
    xcb_window_t owner = this->owner();
    // Our own text comes back whole, even while it is withheld from the program with the focus.
    if (owner == window_)
        return text_;
    if (owner == XCB_NONE)
        return "";
    if (auto text = ask_owner(text_form_))
        return valid_utf8(*text); // some hand a picture out as a text
    std::string latin_1 = ask_owner(XCB_ATOM_STRING).value_or("");
    std::u32string signs;
    // A Latin-1 byte is its own code point. Without the cast a signed char above 127 would turn
    // negative: 0xE9 has to become U+00E9.
    for (char sign : latin_1)
        signs += static_cast<std::uint8_t>(sign);
    return to_utf8(signs);
}

std::optional<std::string> X11Clipboard::ask_owner(xcb_atom_t form)
{
    // What an earlier request left in the property must not pass for this answer.
    xcb_delete_property(connection_, window_, answer_);
    xcb_convert_selection(connection_, window_, clipboard_, form, answer_, XCB_CURRENT_TIME);
    auto notice =
        wait_for([](const xcb_generic_event_t& event) { return type_of(event) == XCB_SELECTION_NOTIFY; });
    if (as<xcb_selection_notify_event_t>(*notice).property == XCB_NONE)
        return std::nullopt;
    auto [type, text] = take_answer();
    if (type != parts_)
        return text;

    text.clear();
    // The blank only gets the loop started and is never appended: parts "ab", "c" and "" give
    // "abc". Each take_answer deletes the property, which tells the owner to write the next part;
    // the empty one ends the text. Deleting brings a notice too, hence the test for a new value.
    for (std::string part = " "; !part.empty(); text += part) {
        wait_for([&](const xcb_generic_event_t& event) {
            return type_of(event) == XCB_PROPERTY_NOTIFY &&
                   as<xcb_property_notify_event_t>(event).atom == answer_ &&
                   as<xcb_property_notify_event_t>(event).state == XCB_PROPERTY_NEW_VALUE;
        });
        part = take_answer().second;
    }
    return text;
}

X11Clipboard::Event
X11Clipboard::wait_for(const std::function<bool(const xcb_generic_event_t& event)>& is_awaited)
{
    xcb_flush(connection_);
    // The time counts for each call, so a text in parts gets two fresh seconds for every part.
    for (double end = monotonic_time() + TIME_TO_ANSWER;;) {
        // Empty the queue before sleeping: events that xcb has already read no longer make the
        // descriptor readable.
        while (auto event = connection_.next_event()) {
            if (is_awaited(*event))
                return event;
            handle(*event);
        }
        int number = descriptor();
        if (!wait_readable({&number, 1}, std::max(end - monotonic_time(), 0.0)))
            throw TimeoutError("The program that owns the clipboard does not hand its text out.");
    }
}

std::pair<xcb_atom_t, std::string> X11Clipboard::take_answer()
{
    // The length is in units of four bytes, so this asks for the whole property at once. The
    // server deletes it only when nothing of it remains unread.
    constexpr std::uint32_t ALL = ~0u / 4;
    auto answer =
        connection_.answer(xcb_get_property_reply, xcb_get_property(connection_, true, window_, answer_,
                                                                    XCB_GET_PROPERTY_TYPE_ANY, 0, ALL));
    const char* text = static_cast<const char*>(xcb_get_property_value(answer.get()));
    return {answer->type,
            std::string(text, static_cast<std::size_t>(xcb_get_property_value_length(answer.get())))};
}

void X11Clipboard::serve()
{
    while (auto event = connection_.next_event())
        handle(*event);
}

void X11Clipboard::handle(const xcb_generic_event_t& event)
{
    if (type_of(event) == XCB_SELECTION_REQUEST)
        hand_out(as<xcb_selection_request_event_t>(event));
    if (type_of(event) == XCB_SELECTION_CLEAR)
        is_owner_ = owner() == window_; // it may have come back since
}

void X11Clipboard::hand_out(const xcb_selection_request_event_t& request)
{
    xcb_selection_notify_event_t done{};
    done.response_type = XCB_SELECTION_NOTIFY;
    done.time = request.time;
    done.requestor = request.requestor;
    done.selection = request.selection;
    done.target = request.target;
    // Only a text counts as a reading, not a question about forms. A withheld text counts as well,
    // since write_to reports the empty one as written.
    const bool is_text = request.target == text_form_ || request.target == text_mime_;
    const bool is_written = write_to(request);
    // A refusal is answered too, with no property; otherwise the other program would wait in vain.
    done.property = is_written ? request.property : XCB_NONE;
    static_assert(sizeof done <= 32);
    // xcb sends 32 bytes whatever the event, and this one is shorter, so the rest is filled with
    // zeros.
    char event[32]{};
    std::copy_n(reinterpret_cast<const char*>(&done), sizeof done, event);
    xcb_send_event(connection_, false, request.requestor, 0, event);
    // Asked afterwards: with the answer the event has been delivered, too, before any key that follows.
    if (has_focus(connection_, request.requestor) && is_text && is_written)
        ++readings_;
}

// Whether there is anything in the wanted form.
bool X11Clipboard::write_to(const xcb_selection_request_event_t& request)
{
    auto write = [&](xcb_atom_t type, std::uint8_t bits, std::size_t count, const void* content) {
        xcb_change_property(connection_, XCB_PROP_MODE_REPLACE, request.requestor, request.property, type,
                            bits, static_cast<std::uint32_t>(count), content);
        return true;
    };
    if (text_.empty() || request.property == XCB_NONE)
        return false;
    if (request.target == forms_) {
        const xcb_atom_t forms[]{forms_, text_form_, text_mime_, secrecy_};
        // The mark of secrecy stands last, so that a count of 3 leaves it out for an ordinary
        // text.
        return write(XCB_ATOM_ATOM, 32, is_secret_ ? 4 : 3, forms);
    }
    if (request.target == secrecy_ && is_secret_)
        return write(secrecy_, 8, 6, "secret");
    if (request.target != text_form_ && request.target != text_mime_)
        return false;
    const bool is_withheld = is_withheld_ && has_focus(connection_, request.requestor);
    return write(request.target, 8, is_withheld ? 0 : text_.size(), text_.data());
}

}
