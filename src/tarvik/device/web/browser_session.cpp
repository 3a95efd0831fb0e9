#include "tarvik/device/web/browser_session.h"

#include "tarvik/base/printed.h"
#include "tarvik/http/errors.h"
#include "tarvik/logging/logger.h"
#include "tarvik/record/json.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// The endpoint answers a command when it is done, which for a page that never loads takes minutes.
constexpr HttpTimeouts TIMEOUTS{.connect = 5, .inactivity = 330};
constexpr HttpTimeouts QUIT_TIMEOUTS{.connect = 5, .inactivity = 10};
constexpr int MAX_ALERTS = 5; // in a row

constexpr int LOOK_AT_DRIVER = 5; // seconds between two looks whether it still lives
constexpr HttpTimeouts STATUS_TIMEOUTS{.connect = 5, .inactivity = 10};

Value send(HttpClient& client, const HttpRequest& request)
{
    HttpResponse response = client.send(request);
    Value answer = response.json();
    const Value& value = answer["value"];
    if (response.ok())
        return value;
    std::string message = value["message"].is_text() ? value["message"].as_text() : response.reason;
    message = message.substr(0, message.find("\n  (Session info"));
    throw WebDriverError(value["error"].is_text() ? value["error"].as_text() : "unknown error", message);
}

HttpRequest command(std::string method, std::string url, const Value& parameters)
{
    HttpRequest request{.method = std::move(method), .url = std::move(url)};
    if (request.method == "POST") {
        request.headers["Content-Type"] = "application/json; charset=utf-8";
        request.body = to_json(parameters, {.compact = true});
    }
    return request;
}

}

WebDriverError::WebDriverError(std::string code, std::string message)
    : Error(std::move(message)), code_(std::move(code))
{
}

NewSession create_session(const std::string& endpoint, const ValueMap& new_session)
{
    HttpClient client(TIMEOUTS);
    Value answer = send(client, command("POST", join_url(endpoint, "session"), new_session));
    NewSession session{answer["sessionId"].as_text(), {}};
    if (answer["capabilities"].is_map())
        for (const auto& [name, options] : answer["capabilities"].as_map())
            if (const Value& address = options["debuggerAddress"]; address.is_text())
                session.devtools = address.as_text();
    return session;
}

// Of some pages that can't be had, such as a missing file, only the browser's own page tells. It tells once:
// a download leaves the page of an earlier failure where it is.
constexpr const char* REASON_FOR_NO_PAGE = R"(
    const page = document.documentElement;
    if (document.documentURI.startsWith('chrome-error:') && !page.dataset.told) {
        page.dataset.told = true;
        return document.querySelector('.error-code')?.textContent || 'it gives no reason';
    }
)";

BrowserSession::BrowserSession(std::string endpoint, std::string id, std::string maker)
    : client_(TIMEOUTS), status_url_(join_url(endpoint, "status")), url_(join_url(endpoint, "session/" + id)),
      id_(std::move(id)), maker_(std::move(maker))
{
}

Value BrowserSession::call(const std::string& method, const std::string& path, const Value& parameters)
{
    HttpRequest request = command(method, url_ + path, parameters);
    request.while_waiting = [this, waited = 0]() mutable {
        if (++waited % LOOK_AT_DRIVER == 0)
            client_.send({.url = status_url_, .timeouts = STATUS_TIMEOUTS});
        if (watch_)
            watch_(waited);
    };
    for (int alerts = 0;; ++alerts)
        try {
            is_busy_ = true; // what interrupts the wait leaves it so
            Value answer = send(client_, request);
            is_busy_ = false;
            return answer;
        } catch (const HttpConnectionError&) {
            is_alive_ = false;
            throw;
        } catch (const WebDriverError& error) {
            is_busy_ = false;
            if (error.code() == "invalid session id" || error.code() == "tab crashed")
                is_alive_ = false;
            if (error.code() == "tab crashed")
                throw ConnectionError("The page has crashed.");
            if (error.code() == "timeout")
                throw TimeoutError("The page did not load in time.");
            if (error.code() != "unexpected alert open" || alerts == MAX_ALERTS)
                throw;
            get_logger("core.BrowserSession")
                .warning(fmt::format("A message of the page was closed as with Cancel: {}",
                                     printed(error.message())));
        }
}

void BrowserSession::quit()
{
    HttpRequest request = command("DELETE", url_, {});
    request.timeouts = QUIT_TIMEOUTS;
    is_alive_ = false;
    send(client_, request);
}

void BrowserSession::open(const std::string& address)
{
    std::string reason;
    try {
        call("POST", "/url", ValueMap{{"url", address}});
    } catch (const WebDriverError& error) {
        if (error.code() == "invalid argument")
            throw ValueError(fmt::format("'{}' is no address that a browser opens; it must look like "
                                         "https://host/path.",
                                         url_for_messages(address)));
        auto start = error.message().find("ERR_");
        if (start == std::string::npos)
            throw;
        reason = error.message().substr(start);
    }
    if (Value told = run_script(REASON_FOR_NO_PAGE); told.is_text() && reason.empty())
        reason = told.as_text();
    if (!reason.empty())
        throw WebDriverError("unknown error", fmt::format("The browser cannot open '{}': {}",
                                                          url_for_messages(address), reason));
}

std::string BrowserSession::address()
{
    return call("GET", "/url").as_text();
}

Value BrowserSession::run_script(const std::string& script, ValueList arguments)
{
    return call("POST", "/execute/sync", ValueMap{{"script", script}, {"args", std::move(arguments)}});
}

void BrowserSession::perform(const InputActions& actions)
{
    call("POST", "/actions", actions.body());
}

// The driver of Chromium forgets from one command to the next which button moves the mouse, and without it
// the browser does not begin to drag an element.
void BrowserSession::drag_to(Point point)
{
    run_devtools(
        "Input.dispatchMouseEvent",
        {{"type", "mouseMoved"}, {"x", point.x}, {"y", point.y}, {"button", "left"}, {"buttons", 1}});
    perform(InputActions().move_to(point));
}

std::string BrowserSession::window()
{
    return call("GET", "/window").as_text();
}

std::vector<std::string> BrowserSession::windows()
{
    Value answer = call("GET", "/window/handles");
    std::vector<std::string> windows;
    for (const Value& window : answer.as_list())
        windows.push_back(window.as_text());
    return windows;
}

void BrowserSession::switch_to(const std::string& window)
{
    call("POST", "/window", ValueMap{{"handle", window}});
}

void BrowserSession::close_window()
{
    call("DELETE", "/window");
}

PageView BrowserSession::view()
{
    auto ask = [this](const std::string& command, const ValueMap& parameters) {
        return run_devtools(command, parameters);
    };
    std::optional<PageView> view;
    if (has_devtools_)
        view = view_of_window(window(), ask);
    while (!view) // nothing, too, when an alert came up meanwhile
        view = view_from(run_script("return " + VIEW_EXPRESSION));
    return *view;
}

std::string BrowserSession::screenshot()
{
    return call("GET", "/screenshot").as_text();
}

Value BrowserSession::run_devtools(const std::string& command, const ValueMap& parameters)
{
    if (!has_devtools_)
        return {};
    try {
        return call("POST", "/" + maker_ + "/cdp/execute",
                    ValueMap{{"cmd", command}, {"params", parameters}});
    } catch (const WebDriverError& error) {
        if (error.code() != "unknown command" && error.code() != "unknown method")
            throw;
        has_devtools_ = false;
        return {};
    }
}

}
