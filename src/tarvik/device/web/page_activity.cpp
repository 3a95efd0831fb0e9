#include "tarvik/device/web/page_activity.h"

#include "tarvik/base/sleep.h"
#include "tarvik/http/url.h"
#include "tarvik/logging/logger.h"

#include <fmt/format.h>
#include <regex>

namespace tarvik {

namespace {

// Seconds.
constexpr double TIME_TO_DRAW = 0.05;  // what the last answer has brought
constexpr double MOMENT = 0.1;         // a page at rest that stays so long as it is shows everything
constexpr double TIME_TO_REACT = 1;    // of pages that show no effect
constexpr double TIME_WHEN_IDLE = 0.3; // the same, where nothing is open that could bring one
constexpr double TIME_TO_NOTICE = 1.3; // the same, where the page itself looks every second what has changed
constexpr double TIME_WITH_MOTION = 0.3; // the same, where other motion would hide an effect
constexpr double MAX_SILENCE = 10;       // of a server, while nothing moves on the page
constexpr double MAX_POLL = 2;           // the same, where an address tells that it may answer much later
constexpr double MAX_REQUEST = 60;       // whatever moves
constexpr double SLOW_ANSWER = 5, AT_ONCE = 0.05;
constexpr double SOON = 1;             // enough where an address tells that it may be for news
constexpr double MAX_MESSAGE = 2;      // some servers never answer what is sent over a socket
constexpr double MAX_TIMER = 2;        // some pages always have one
constexpr double MAX_ANIMATION = 3;    // the same
constexpr double LONG_ANIMATION = 1.5; // not worth a wait: its pictures tell
constexpr double MAX_MOTION = 1;       // that begins with the input, and that only the page itself could end
constexpr double MAX_SPINNER = 10;     // the same, where somebody else could
constexpr double MAX_TICKER = 2;      // the same, where messages come so often that they are the likely cause
constexpr double BETWEEN_TICKS = 0.3; // on average

constexpr double BETWEEN_POLLS = 5; // at most, of a page that asks again and again for the same
constexpr int LEAST_POLLS = 3;      // in a row

constexpr char SHORT_TIMER = '2', LONG_TIMER = '1', REPEATED_TIMER = 'r';

// Streams and what no user waits for have other types.
const std::set<std::string> AWAITED_TYPES{"Document",   "XHR",   "Fetch", "Script",
                                          "Stylesheet", "Image", "Font"};

// The ways in which libraries ask servers for news, where nothing better can be had.
bool is_for_news(const std::string& url)
{
    for (const char* mark : {"transport=polling", "transport=longPolling", "xhr_streaming", "cometd"})
        if (url.find(mark) != std::string::npos)
            return true;
    return false;
}

// Less sure marks: "/poll/5" may as well be a question to the users.
bool may_be_for_news(const std::string& url)
{
    static const std::regex marks(
        "long-?poll|[/_-](poll|comet|subscribe|listen)(ing)?\\b|[?&](timeout|wait)=[0-9]|"
        "(events|changes|updates|notifications)[^?]*\\?(.*&)?since=[0-9]",
        std::regex::icase);
    return std::regex_search(url, marks);
}

// Without the time of the day, which many add so that no cache answers, and the number of the last event that
// is known already.
std::string without_time(const std::string& url)
{
    static const std::regex time("[0-9]{9,}|([?&]since=)[0-9]+");
    return std::regex_replace(url, time, "$1#");
}

}

// Only functions that run once and soon are worth a wait, and those that draw something step by step for a
// moment, such as a menu that fades in. Others would never end: intervals, and functions that a timer has
// started which was itself started by one, or a message that comes again and again. All may still find out
// late what an input has changed. The page's own functions stay in place behind proxies, which look like
// them.
const char* const PageActivity::WATCH_TIMERS = R"((() => {
    const tell = window.tarvikTimers;
    if (!tell) return;
    delete window.tarvikTimers;
    const due = new Map(), repeated = new Set(), call = Reflect.apply, later = queueMicrotask;
    const once = window.setTimeout;
    let depth = 0, told = "0", willTell = false, lastTick = 0;
    const isTick = () => {
        if (!(window.event?.target instanceof WebSocket)) return false;
        const before = lastTick;
        lastTick = performance.now();
        return lastTick - before < 300;
    };
    const tellSoon = () => {
        if (willTell) return;
        willTell = true;
        later(() => {
            willTell = false;
            let state = "0";
            for (const isShort of due.values())
                if (isShort || state == "0") state = isShort ? "2" : "1";
            if (repeated.size) state += "r";
            if (state != told) tell(told = state);
        });
    };
    window.setTimeout = new Proxy(window.setTimeout, {apply(set, self, all) {
        const [work, time, ...rest] = all, ownDepth = depth + 1;
        if (typeof work != "function") return call(set, self, all);
        const id = call(set, self, [function () {
            depth = ownDepth;
            try {
                return call(work, this, rest);
            } finally {
                later(() => depth = 0);
                if (due.delete(id) || repeated.delete(id)) tellSoon();
            }
        }, time]);
        if (time >= 20 && time <= 10000) {
            ownDepth > 2 || isTick() ? repeated.add(id) : due.set(id, time <= 1000);
            tellSoon();
        }
        return id;
    }});
    window.setInterval = new Proxy(window.setInterval, {apply(set, self, all) {
        const id = call(set, self, all);
        if (all[1] > 0 && all[1] <= 50 && !isTick()) {
            due.set(id, true);
            call(once, self, [() => {
                if (due.delete(id)) { repeated.add(id); tellSoon(); }
            }, 1000]);
        } else {
            repeated.add(id);
        }
        tellSoon();
        return id;
    }});
    const frames = new Map(); // each with the course of the drawing that it belongs to
    let course = null;
    const endFrame = id => {
        const own = frames.get(id);
        if (frames.delete(id) && --own.open == 0 && due.delete(own)) tellSoon();
    };
    window.requestAnimationFrame = new Proxy(window.requestAnimationFrame, {apply(ask, self, all) {
        const [work] = all;
        if (typeof work != "function") return call(ask, self, all);
        const now = performance.now();
        const own = course ?? {begun: now, open: 0, isTick: window.event?.target instanceof WebSocket};
        const id = call(ask, self, [function (...told) {
            course = own;
            try {
                return call(work, this, told);
            } finally {
                course = null;
                endFrame(id);
            }
        }]);
        ++own.open;
        frames.set(id, own);
        const isShort = now - own.begun < 1000;
        if (course && !own.isTick && due.has(own) != isShort) {
            isShort ? due.set(own, true) : due.delete(own);
            tellSoon();
        }
        return id;
    }});
    window.cancelAnimationFrame = new Proxy(window.cancelAnimationFrame, {apply(cancel, self, all) {
        endFrame(all[0]);
        return call(cancel, self, all);
    }});
    for (const name of ["clearTimeout", "clearInterval"])
        window[name] = new Proxy(window[name], {apply(clear, self, all) {
            if (due.delete(all[0]) || repeated.delete(all[0])) tellSoon();
            return call(clear, self, all);
        }});
})())";

void PageActivity::begin_page()
{
    requests_.clear();
    sockets_.clear();
    animations_.clear();
    spinners_.clear();
    polls_.clear();
    page_since_ = quiet_since_ = monotonic_time();
}

void PageActivity::forget_session(const std::string& session)
{
    std::erase_if(requests_, [&](const auto& entry) { return entry.second.session == session; });
    std::erase_if(timers_, [&](const auto& entry) { return entry.first.starts_with(session + ' '); });
    workers_.erase(session);
}

void PageActivity::take_event(const std::string& name, const Value& event, const std::string& session)
{
    const double now = monotonic_time();
    if (name == "Network.requestWillBeSent") {
        take_request(event, session);
    } else if (name == "Network.responseReceived") {
        take_answer(event);
    } else if (name == "Network.loadingFinished" || name == "Network.loadingFailed") {
        if (auto found = requests_.find(event["requestId"].as_text()); found != requests_.end()) {
            if (name == "Network.loadingFinished") // news are asked for again at once
                news_.erase(without_time(found->second.url));
            if (!is_known_poll(found->second))
                quiet_since_ = now;
            if (found->second.is_poll)
                polls_[without_time(found->second.url)].last_answered = found->second.start;
            requests_.erase(found);
        }
    } else if (name == "Network.webSocketCreated") {
        sockets_[event["requestId"].as_text()] = {};
    } else if (name == "Network.webSocketFrameSent") {
        sockets_[event["requestId"].as_text()].last_sent = now;
    } else if (name == "Network.webSocketFrameReceived") {
        Socket& socket = sockets_[event["requestId"].as_text()];
        socket.between_messages += (std::min(now - socket.last_received, 1.0) - socket.between_messages) / 8;
        socket.last_received = now;
        socket.answers = true;
    } else if (name == "Network.webSocketClosed") {
        sockets_.erase(event["requestId"].as_text());
    } else if (name == "Animation.animationStarted") {
        take_animation(event["animation"]);
    } else if (name == "Animation.animationCanceled") {
        animations_.erase(event["id"].as_text());
        spinners_.erase(event["id"].as_text());
    } else if (name == "Runtime.bindingCalled") {
        std::string& state = timers_[fmt::format("{} {}", session, event["executionContextId"].as_integer())];
        std::string next = event["payload"].as_text();
        if (state.empty() || state.front() != next.front())
            last_timer_ = now;
        state = std::move(next);
    } else if (name == "Runtime.executionContextDestroyed") {
        timers_.erase(fmt::format("{} {}", session, event["executionContextId"].as_integer()));
    } else if (name == "Runtime.executionContextsCleared") {
        std::erase_if(timers_, [&](const auto& entry) { return entry.first.starts_with(session + ' '); });
    } else if (name == "Page.frameDetached" && event["reason"] != "swap") {
        // Nothing tells the end of what it was loading, as in a frame that closes itself on an answer.
        if (std::erase_if(requests_,
                          [&](const auto& entry) { return event["frameId"] == entry.second.frame; }))
            quiet_since_ = now;
    } else if (name == "Target.attachedToTarget") {
        const Value& target = event["targetInfo"];
        if (target["type"] != "iframe")
            workers_.insert(event["sessionId"].as_text());
        // The frame's own process tells from now on what it loads.
        std::erase_if(requests_, [&](const auto& entry) { return target["targetId"] == entry.second.frame; });
    }
}

void PageActivity::take_request(const Value& event, const std::string& session)
{
    const std::string type = event["type"].is_text() ? event["type"].as_text() : "";
    const std::string url = event["request"]["url"].as_text();
    const bool is_stream = type == "EventSource";
    if ((!AWAITED_TYPES.contains(type) && !is_stream) || url.starts_with("blob:") || url.starts_with("data:"))
        return;
    const std::string address = url.substr(0, url.find('?'));
    const double now = event["timestamp"].as_number(); // by the browser's clock
    // Whoever asks again at once after a slow answer waits for news. A robot could not be that quick.
    auto last = last_news_.find(address);
    const bool asks_again =
        last != last_news_.end() && now - last->second < (may_be_for_news(url) ? SOON : AT_ONCE);
    const bool can_be_news =
        event["request"]["method"] == "GET"; // others may ask for anything at one address
    if (asks_again && can_be_news)
        news_.insert(without_time(url));
    const bool is_awaited =
        !is_stream && !asks_again && !news_.contains(without_time(url)) && !is_for_news(url);
    Poll& poll = polls_[without_time(url)];
    poll.count = now - std::exchange(poll.last_request, now) < BETWEEN_POLLS ? poll.count + 1 : 1;
    Request request{.url = url,
                    .session = session,
                    .frame = event["frameId"].is_text() ? event["frameId"].as_text() : "",
                    .browser_start = now,
                    .start = monotonic_time(),
                    .is_awaited = is_awaited,
                    .can_be_news = can_be_news,
                    .is_poll = can_be_news && poll.count > LEAST_POLLS};
    requests_.try_emplace(event["requestId"].as_text(),
                          std::move(request)); // one that is sent on stays the same
}

void PageActivity::take_answer(const Value& event)
{
    auto found = requests_.find(event["requestId"].as_text());
    if (found == requests_.end())
        return;
    Request& request = found->second;
    request.is_awaited &= event["response"]["mimeType"] != "text/event-stream";
    const double time = event["timestamp"].as_number();
    if (!request.is_awaited || time - request.browser_start > SLOW_ANSWER)
        last_news_[request.url.substr(0, request.url.find('?'))] = time;
}

void PageActivity::take_animation(const Value& animation)
{
    const Value& course = animation["source"];
    if (!course["iterations"].is_number() || !course["duration"].is_number())
        return void(spinners_[animation["id"].as_text()] = monotonic_time());
    const double milliseconds =
        course["delay"].as_number() + course["duration"].as_number() * course["iterations"].as_number();
    if (milliseconds <= 1000 * LONG_ANIMATION)
        animations_[animation["id"].as_text()] = monotonic_time() + milliseconds / 1000;
}

bool PageActivity::has_dealt_with_input(const VisibleEffect& effect, bool is_loading)
{
    const double now = monotonic_time();
    input_begun_ = effect.begun;
    if (is_loading || is_at_work(effect, now)) {
        quiet_since_ = now;
        return false;
    }
    quiet_since_ =
        std::max({quiet_since_, last_message(effect), std::min(last_timer_, effect.sent + MAX_TIMER)});
    const double rest_begun = std::max(quiet_since_, effect.sent);
    if (effect.last_picture < rest_begun + TIME_TO_DRAW)
        return false;
    if (effect.was_restless && !effect.wanted_rest)
        return effect.last_picture >= effect.sent + TIME_WITH_MOTION;
    if (!effect.last_change && page_since_ < effect.begun &&
        effect.last_picture < effect.sent + time_to_react())
        return false;
    if (effect.still_for() >= effect.wanted_rest.value_or(MOMENT) &&
        (effect.wanted_rest || !has_new_spinner(effect)))
        return true;
    return !effect.wanted_rest && effect.last_picture >= rest_begun + time_to_rest(now);
}

bool PageActivity::is_at_work(const VisibleEffect& effect, double now)
{
    std::erase_if(animations_, [&](const auto& entry) { return entry.second <= now; });
    const double age = now - effect.sent;
    return awaits_request(effect, now) || awaits_message(effect, now) ||
           (age < MAX_ANIMATION && !animations_.empty()) || (age < MAX_TIMER && has_timers(SHORT_TIMER));
}

bool PageActivity::awaits_request(const VisibleEffect& effect, double now)
{
    const double last_sign = effect.was_restless ? 0 : effect.last_change.value_or(0);
    for (auto& [id, request] : requests_) {
        if (!request.is_awaited || is_known_poll(request))
            continue;
        const double patience = request.can_be_news && may_be_for_news(request.url) ? MAX_POLL : MAX_SILENCE;
        // What was open that long before the input is no answer to it.
        const bool is_older = request.can_be_news && effect.begun - request.start > patience;
        if (!is_older && now - std::max(effect.sent, last_sign) <= patience &&
            now - effect.sent <= MAX_REQUEST)
            return true;
        get_logger("core.PageActivity")
            .info(fmt::format("The page still waits for an answer from '{}'. Going on.",
                              url_for_messages(request.url)));
        request.is_awaited = false;
        if (request.can_be_news)
            news_.insert(without_time(request.url));
    }
    return false;
}

// Of what a page asks for again and again, the first that it asks for after an input may show what came of
// it.
bool PageActivity::is_known_poll(const Request& request) const
{
    auto poll = request.is_poll ? polls_.find(without_time(request.url)) : polls_.end();
    return poll != polls_.end() && poll->second.last_answered > input_begun_;
}

bool PageActivity::awaits_message(const VisibleEffect& effect, double now)
{
    for (auto& [id, socket] : sockets_) {
        if (!socket.answers || socket.last_sent < effect.begun || socket.last_received >= socket.last_sent)
            continue;
        if (now - std::max(socket.last_sent, effect.sent) < MAX_MESSAGE)
            return true;
        socket.answers = false;
    }
    return false;
}

// What comes over sockets by itself is no answer, and may never pause.
double PageActivity::last_message(const VisibleEffect& effect) const
{
    double last = 0;
    for (const auto& [id, socket] : sockets_)
        if (socket.last_sent >= effect.begun)
            last = std::max(last, std::min(socket.last_received, effect.sent + MAX_MESSAGE));
    return last;
}

bool PageActivity::has_timers(char kind) const
{
    return std::ranges::any_of(timers_, [&](const auto& entry) { return entry.second.starts_with(kind); });
}

// One that came with the input, and something that may end it. Few pictures of it may all look the same.
bool PageActivity::has_new_spinner(const VisibleEffect& effect) const
{
    return (has_timers(LONG_TIMER) || !workers_.empty()) &&
           std::ranges::any_of(spinners_, [&](const auto& entry) { return entry.second >= effect.begun; });
}

double PageActivity::time_to_rest(double now) const
{
    const bool has_ticker = std::ranges::any_of(sockets_, [&](const auto& entry) {
        return entry.second.between_messages < BETWEEN_TICKS && now - entry.second.last_received < 1;
    });
    return has_ticker ? MAX_TICKER : may_hear_something() ? MAX_SPINNER : MAX_MOTION;
}

double PageActivity::time_to_react() const
{
    if (std::ranges::any_of(timers_,
                            [](const auto& entry) { return entry.second.ends_with(REPEATED_TIMER); }))
        return TIME_TO_NOTICE;
    return may_hear_something() ? TIME_TO_REACT : TIME_WHEN_IDLE;
}

// Whether anything is open that could end the motion of a page at rest.
bool PageActivity::may_hear_something() const
{
    return !requests_.empty() || !sockets_.empty() || !workers_.empty() || has_timers(LONG_TIMER);
}

}
