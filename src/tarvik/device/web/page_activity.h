#pragma once

#include "tarvik/device/visible_effect.h"
#include "tarvik/record/value.h"

#include <map>
#include <set>
#include <string>

namespace tarvik {

// What a page has under way, as its browser tells: requests, messages to servers, animations, and timers that
// wait for a pause in typing and the like. The events of frames that are processes of their own come with
// their session.
class PageActivity
{
public:
    // Runs before the scripts of a page. It tells of the page's timers.
    static const char* const WATCH_TIMERS;
    static constexpr const char* TIMERS_TOLD = "tarvikTimers"; // the function that it tells them with

    void take_event(const std::string& name, const Value& event, const std::string& session);
    void begin_page(); // another one has come to the window
    void forget_session(const std::string& session);

    bool has_dealt_with_input(const VisibleEffect& effect, bool is_loading);
    double quiet_since() const { return quiet_since_; } // what ended then may have been drawn a moment later

private:
    struct Request
    {
        std::string url, session, frame;
        double browser_start = 0; // by the browser's clock
        double start = 0;
        bool is_awaited = true;
        bool can_be_news = false;
        bool is_poll = false;
    };
    struct Poll // an address that a page asks again and again
    {
        double last_request = 0; // by the browser's clock
        int count = 0;
        double last_answered = 0; // when that request began
    };
    struct Socket
    {
        double last_sent = 0, last_received = 0;
        double between_messages = 1; // seconds, at most; the last ones count most
        bool answers = true;
    };

    void take_request(const Value& event, const std::string& session);
    void take_answer(const Value& event);
    void take_animation(const Value& animation);
    bool is_at_work(const VisibleEffect& effect, double now);
    bool awaits_request(const VisibleEffect& effect, double now);
    bool is_known_poll(const Request& request) const;
    bool awaits_message(const VisibleEffect& effect, double now);
    double last_message(const VisibleEffect& effect) const;
    bool has_timers(char kind) const;
    bool has_new_spinner(const VisibleEffect& effect) const;
    double time_to_react() const;
    double time_to_rest(double now) const;
    bool may_hear_something() const;

    std::map<std::string, Request> requests_; // those under way
    // Requests whose answer comes when something happens: where the last one came from, and the known ones.
    // Later pages ask for the same.
    std::map<std::string, double> last_news_;
    std::set<std::string> news_;
    std::map<std::string, Poll> polls_;
    std::map<std::string, Socket> sockets_;
    std::map<std::string, double> animations_;  // when they end
    std::map<std::string, double> spinners_;    // animations without an end: when they began
    std::map<std::string, std::string> timers_; // by session and context, see WATCH_TIMERS
    std::set<std::string> workers_;
    double page_since_ = 0, quiet_since_ = 0;
    double last_timer_ = 0, input_begun_ = 0;
};

}
