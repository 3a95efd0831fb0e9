#pragma once

#include <cstdlib>
#include <memory>
#include <string>
#include <string_view>
#include <xcb/xcb.h>

namespace tarvik {

struct FreeMemory
{
    void operator()(void* memory) const { std::free(memory); }
};
template <class T>
using XMessage = std::unique_ptr<T, FreeMemory>; // an answer or event of the X server

// The display that the environment names. Whatever the server refuses is a RuntimeError; once the connection
// is lost, everything is a ConnectionError. A server that does not answer is a TimeoutError.
class X11Connection
{
public:
    X11Connection(); // throws ConnectionError

    operator xcb_connection_t*() const { return connection_.get(); }
    const xcb_screen_t& screen() const { return *screen_; }
    xcb_window_t root() const { return screen_->root; }
    bool is_alive() const { return !xcb_connection_has_error(*this); }

    //   connection.answer(xcb_query_pointer_reply, xcb_query_pointer(connection, window))
    template <class Answer, class Request>
    XMessage<Answer> answer(Answer* (*)(xcb_connection_t*, Request, xcb_generic_error_t**), Request request)
    {
        return XMessage<Answer>(static_cast<Answer*>(answer_to(request.sequence)));
    }
    void check(xcb_void_cookie_t request); // of a request that was sent to be checked; waits until it is done
    XMessage<xcb_generic_event_t> next_event(); // of those that have come; nothing when there is none
    bool has(xcb_extension_t& extension) const;
    xcb_atom_t atom(std::string_view name);
    std::string name_of(xcb_atom_t atom);

private:
    void* answer_to(unsigned request);
    [[noreturn]] void fail(XMessage<xcb_generic_error_t> error) const;

    struct Disconnect
    {
        void operator()(xcb_connection_t* connection) const { xcb_disconnect(connection); }
    };
    std::unique_ptr<xcb_connection_t, Disconnect> connection_;
    xcb_screen_t* screen_ = nullptr;
};

}
