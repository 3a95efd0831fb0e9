#pragma once

#include "tarvik/base/errors.h"
#include "tarvik/device/web/input_actions.h"
#include "tarvik/device/web/page_view.h"
#include "tarvik/http/http_client.h"

#include <string>
#include <vector>

namespace tarvik {

// The browser refused a command.
class WebDriverError : public virtual RuntimeError
{
public:
    WebDriverError(std::string code, std::string message);

    const std::string& code() const { return code_; } // the protocol's: "no such window"

private:
    std::string code_;
};

struct NewSession
{
    std::string id;
    std::string devtools; // "host:port" where Chromium speaks its own protocol; empty = nowhere
};
NewSession create_session(const std::string& endpoint, const ValueMap& new_session); // starts a browser

// A running browser behind a WebDriver endpoint (https://www.w3.org/TR/webdriver2/). Commands act on its
// current window; a tab is a window too.
//
// An alert on a page makes the browser close it and refuse the next command without having begun it. That
// command is sent again, after a warning.
class BrowserSession
{
public:
    // The maker is the prefix of a browser's own commands, which not all have: "goog", "ms".
    BrowserSession(std::string endpoint, std::string id, std::string maker = "goog");

    const std::string& id() const { return id_; }
    bool is_alive() const { return is_alive_; } // false once a command met no browser any more
    bool is_busy() const { return is_busy_; }   // with a command that nobody waits for any longer
    void quit();                                // ends the browser

    void open(const std::string& address);
    std::string address();
    Value run_script(const std::string& script, ValueList arguments = {});
    void perform(const InputActions& actions);
    void drag_to(Point point); // with the left button down

    std::string window();
    std::vector<std::string> windows();
    void switch_to(const std::string& window); // brings it to the front
    void close_window();                       // then one has to switch to another

    PageView view();
    std::string screenshot(); // a PNG file as Base64

    // Called every second while a command takes its time, with its seconds; what it throws ends the wait.
    void set_watch(std::function<void(int seconds)> watch) { watch_ = std::move(watch); }

    // A command of Chromium's own; null where the browser has none.
    Value run_devtools(const std::string& command, const ValueMap& parameters);

private:
    Value call(const std::string& method, const std::string& path, const Value& parameters = {});

    HttpClient client_;
    std::function<void(int)> watch_;
    std::string status_url_, url_, id_, maker_;
    bool is_alive_ = true, is_busy_ = false;
    bool has_devtools_ = true;
};

}
