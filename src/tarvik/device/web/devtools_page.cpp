#include "tarvik/device/web/devtools_page.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/host.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/sleep.h"
#include "tarvik/device/web/browser_session.h"
#include "tarvik/http/errors.h"
#include "tarvik/http/url.h"
#include "tarvik/logging/logger.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// Seconds.
constexpr double LOOK_AGAIN = 1;
constexpr double PICTURE_PATIENCE = 3; // meanwhile nothing else is done; the next try is not far
constexpr double SILENCE_TO_TELL = 10;
constexpr double MAX_SILENCE = 300;
constexpr double DRIVER_PATIENCE = 60; // its scripts end after 30
constexpr double INPUT_PATIENCE = 20;  // with a page that answers all else meanwhile

// Runs before the scripts of a page, which no longer find the function that tells the message.
constexpr const char* ANSWER_MESSAGES = R"(
    if (window.tarvikTell) {
        const tell = window.tarvikTell;
        delete window.tarvikTell;
        for (const [name, answer] of [["alert"], ["confirm", false], ["prompt", null]])
            window[name] = (text = "") => { tell(`${name}:${text}`); return answer; };
        window.print = () => {
            tell("print:Print...");
            for (const name of ["beforeprint", "afterprint"])
                window.dispatchEvent(new Event(name));
        };
    })";

struct Preparation
{
    const char* command;
    ValueMap parameters;
};

// Also of each frame that has a process of its own. The function that the scripts need must be there before
// them, and later pages would not get it without the first commands.
const std::vector<Preparation>& preparations()
{
    static const std::vector<Preparation> all{
        {"Page.enable", {}},
        {"Inspector.enable", {}},
        {"Runtime.enable", {}},
        {"Runtime.addBinding", {{"name", "tarvikTell"}}},
        {"Page.addScriptToEvaluateOnNewDocument", {{"source", ANSWER_MESSAGES}}},
        {"Runtime.evaluate", {{"expression", ANSWER_MESSAGES}}},
        {"Runtime.addBinding", {{"name", PageActivity::TIMERS_TOLD}}},
        {"Page.addScriptToEvaluateOnNewDocument", {{"source", PageActivity::WATCH_TIMERS}}},
        {"Runtime.evaluate", {{"expression", PageActivity::WATCH_TIMERS}}},
        {"Network.enable", {{"maxTotalBufferSize", 0}, {"maxResourceBufferSize", 0}}},
        {"Animation.enable", {}},
        {"Target.setAutoAttach",
         {{"autoAttach", true}, {"waitForDebuggerOnStart", false}, {"flatten", true}}},
    };
    return all;
}

Logger& logger()
{
    static Logger& logger = get_logger("core.DevtoolsPage");
    return logger;
}

}

DevtoolsPage::DevtoolsPage(const std::string& browser_address, std::string window)
    : connection_(browser_address, window), browser_(browser_address), window_(std::move(window))
{
    address_ = run("Page.getFrameTree", {}, MAX_SILENCE)["frameTree"]["frame"]["url"].as_text();
    for (const auto& [command, parameters] : preparations())
        run(command, parameters, MAX_SILENCE);
}

// Pages refuse much while they go away.
template <class Ask>
auto DevtoolsPage::of_a_page_that_stays(Ask ask)
{
    constexpr int TRIES = 20;
    for (int i = 1, page = pages_;; ++i, page = pages_)
        try {
            return ask();
        } catch (const WebDriverError&) {
            take_messages(LOOK_AGAIN);
            if (i == TRIES || (pages_ == page && !is_loading_))
                throw;
        }
}

Value DevtoolsPage::run(const std::string& command, const ValueMap& parameters, double patience)
{
    return of_a_page_that_stays([&] {
        while (!is_answered(connection_.send(command, parameters), patience))
            continue;
        if (const Value& error = (*answer_)["error"]; !error.is_null())
            throw WebDriverError("devtools", fmt::format("{}: {}", command, error["message"].as_text()));
        return std::move((*answer_)["result"]);
    });
}

bool DevtoolsPage::is_answered(int id, double patience, double patience_while_alive)
{
    awaited_ = id;
    answer_.reset();
    const double end = monotonic_time() + patience;
    double alive_since = monotonic_time();
    for (int page = pages_; !answer_ && pages_ == page;) {
        take_messages(LOOK_AGAIN);
        if (answer_)
            break;
        tarvik_sleep(0);
        const bool is_lost = has_answered_after(alive_since + patience_while_alive);
        if (silence() > 0)
            alive_since = monotonic_time();
        if (monotonic_time() > end)
            give_up(patience);
        if (is_lost)
            throw TimeoutError(fmt::format("The browser did not pass an input on to its page within {} "
                                           "seconds. Look what the page shows before trying again.",
                                           patience_while_alive));
    }
    return answer_.has_value();
}

void DevtoolsPage::take_messages(double seconds)
{
    for (auto message = connection_.receive(seconds); message; message = connection_.receive(0)) {
        const Value& id = (*message)["id"];
        if (id.is_null())
            take_event((*message)["method"].as_text(), (*message)["params"],
                       (*message)["sessionId"].is_text() ? (*message)["sessionId"].as_text() : "");
        else if (id == question_)
            question_ = 0;
        else if (id == awaited_)
            answer_ = std::move(message);
    }
}

void DevtoolsPage::take_event(const std::string& name, const Value& event, const std::string& session)
{
    if (name == "Runtime.bindingCalled" && event["name"] == "tarvikTell") {
        const std::string message = event["payload"].as_text();
        const std::size_t end = message.find(':');
        return take_message(message.substr(0, end), message.substr(end + 1));
    }
    activity_.take_event(name, event, session);
    if (name == "Page.javascriptDialogOpening")
        return take_dialog(event, session);
    if (name == "Target.attachedToTarget") {
        for (const auto& [command, parameters] : preparations())
            connection_.send(command, parameters, event["sessionId"].as_text());
    } else if (name == "Target.detachedFromTarget") {
        activity_.forget_session(event["sessionId"].as_text());
    } else if (!session.empty()) {
        return; // the rest is the page's own
    } else if (name == "Page.frameNavigated" && event["frame"]["parentId"].is_null()) {
        activity_.begin_page();
        address_ = event["frame"]["url"].as_text();
        ++pages_;
        question_ = 0;
    } else if (name == "Page.frameStartedLoading" && event["frameId"] == window_) {
        is_loading_ = true;
    } else if (name == "Page.frameStoppedLoading" && event["frameId"] == window_) {
        is_loading_ = false;
    } else if (name == "Page.screencastFrame") {
        pictures_.push_back(event["data"].as_text());
        connection_.send("Page.screencastFrameAck", {{"sessionId", event["sessionId"]}});
    } else if (name == "Page.screencastVisibilityChanged") {
        is_in_front_ = event["visible"].as_bool();
    } else if (name == "Inspector.targetCrashed") {
        has_lost_browser_ = true; // its driver works no page any more either
        throw ConnectionError(this->name() + " has crashed.");
    }
}

// The question whether to leave a page is answered as by the user whose input leads away from it. All others
// are of a page from before the start.
void DevtoolsPage::take_dialog(const Value& event, const std::string& session)
{
    const bool is_leaving = event["type"] == "beforeunload";
    connection_.send("Page.handleJavaScriptDialog", {{"accept", is_leaving}}, session);
    if (is_leaving)
        logger().warning(name() + " asked whether to leave it without saving. It was left.");
    else
        take_message(event["type"].as_text(), event["message"].as_text());
}

void DevtoolsPage::take_message(const std::string& function, const std::string& text)
{
    logger().warning("A message of the page was closed as with Cancel: " + printed(text));
    if (function == "confirm" || function == "prompt")
        question_asked_ = {function, text};
}

bool DevtoolsPage::has_dealt_with_input(const VisibleEffect& effect)
{
    take_messages();
    return activity_.has_dealt_with_input(effect, is_loading_);
}

double DevtoolsPage::silence()
{
    take_messages();
    const double seconds = monotonic_time() - asked_;
    if (question_ != 0 && seconds >= LOOK_AGAIN) {
        host().report_trouble(name() + " does not answer.");
        if (seconds >= SILENCE_TO_TELL && monotonic_time() - looked_at_browser_ >= SILENCE_TO_TELL)
            check_browser();
        if (seconds >= SILENCE_TO_TELL && !std::exchange(is_silence_told_, true))
            logger().warning(
                fmt::format("{} does not answer. Waiting up to {} seconds...", name(), MAX_SILENCE));
        return seconds;
    }
    if (question_ == 0 && seconds >= LOOK_AGAIN) {
        host().report_trouble({});
        is_silence_told_ = false;
        question_ = connection_.send("Runtime.evaluate", {{"expression", "1"}});
        asked_ = monotonic_time();
    }
    return 0;
}

// While a page hangs, its browser goes on.
void DevtoolsPage::check_browser()
{
    try {
        HttpClient({.connect = 5, .inactivity = 5}).send({.url = "http://" + browser_ + "/json/version"});
        looked_at_browser_ = monotonic_time();
    } catch (const HttpConnectionError&) {
        has_lost_browser_ = true;
        throw ConnectionError("The browser does not answer any more.");
    }
}

bool DevtoolsPage::has_answered_after(double time)
{
    take_messages();
    return question_ == 0 && asked_ > time;
}

void DevtoolsPage::check_life(int seconds)
{
    const bool is_lost = seconds > 1 && !is_loading_ && has_answered_after(last_excuse_ + DRIVER_PATIENCE);
    const double silent_for = silence();
    if (silent_for >= MAX_SILENCE)
        give_up(MAX_SILENCE);
    if (seconds <= 1 || silent_for > 0 || is_loading_)
        last_excuse_ = monotonic_time();
    if (!is_lost)
        return;
    has_lost_browser_ = true; // its driver would keep the next commands waiting, too
    throw ConnectionError(fmt::format("The browser has not ended a command for {} seconds, though its page "
                                      "answers. The next step starts another browser.",
                                      DRIVER_PATIENCE));
}

bool DevtoolsPage::answers(double patience)
{
    try {
        run("Runtime.evaluate", {{"expression", "1"}}, patience);
        return true;
    } catch (const TimeoutError&) {
        return false;
    }
}

void DevtoolsPage::stop_script()
{
    logger().warning(name() + " does not answer. Its script is stopped, since another page is opened.");
    question_ = 0;
    connection_.send("Runtime.terminateExecution");
}

void DevtoolsPage::give_up_browser()
{
    has_lost_browser_ = true; // its driver waits for the page
    throw ConnectionError(name() + " hangs, and keeps the browser from opening another one.");
}

void DevtoolsPage::give_up(double patience)
{
    if (patience < MAX_SILENCE)
        throw TimeoutError(name() + " does not answer.");
    question_ = 0;
    connection_.send("Runtime.terminateExecution");
    throw TimeoutError(fmt::format("{} did not answer for {} seconds. The script that held it was stopped.",
                                   name(), patience));
}

std::string DevtoolsPage::name() const
{
    constexpr std::size_t LONGEST = 200;
    return fmt::format("The page '{}'", url_for_messages(address_).substr(0, LONGEST));
}

std::string DevtoolsPage::take_picture()
{
    new_pictures(); // older ones

    const PageView view = this->view(PICTURE_PATIENCE);
    is_below_list_ = view.is_below_list;
    if (!view.is_visible) // a page that nobody sees may be drawn minutes later
        run("Page.bringToFront", {}, PICTURE_PATIENCE);
    return run("Page.captureScreenshot", {{"optimizeForSpeed", true}}, PICTURE_PATIENCE)["data"].as_text();
}

PageView DevtoolsPage::view()
{
    return view(MAX_SILENCE);
}

PageView DevtoolsPage::view(double patience)
{
    auto ask = [&](const std::string& command, const ValueMap& parameters) {
        return run(command, parameters, patience);
    };
    return of_a_page_that_stays([&] {
        if (auto view = view_of_window(window_, ask))
            return *view;
        throw WebDriverError("devtools", name() + " does not tell which part of it the window shows.");
    });
}

// It is not sent again: who had it may be gone just because of it.
void DevtoolsPage::send_input(const std::string& command, const ValueMap& parameters)
{
    const int id = connection_.send(command, parameters);
    try {
        is_answered(id, MAX_SILENCE, INPUT_PATIENCE);
    } catch (const ConnectionError&) {
        if (has_lost_browser_)
            throw;
        // The window closed itself.
    }
}

bool DevtoolsPage::is_loading()
{
    take_messages();
    return is_loading_;
}

// When the answer was lost with a page or came too late, the browser may be at it already, and refuse to
// start.
bool DevtoolsPage::start_pictures()
{
    pictures_.clear();
    is_in_front_ = true;
    connection_.send("Page.stopScreencast");
    const int start = connection_.send("Page.startScreencast", {{"format", "png"}});
    return is_answered(start, PICTURE_PATIENCE) && (*answer_)["error"].is_null();
}

void DevtoolsPage::stop_pictures()
{
    run("Page.stopScreencast", {}, PICTURE_PATIENCE);
}

std::vector<std::string> DevtoolsPage::new_pictures()
{
    take_messages();
    return std::exchange(pictures_, {});
}

}
