#pragma once

#include "tarvik/device/web/devtools_connection.h"
#include "tarvik/device/web/page_activity.h"
#include "tarvik/device/web/page_view.h"

#include <utility>
#include <vector>

namespace tarvik {

// One window of Chromium with the pages that it shows one after the other. What a page leaves without an
// answer because it goes away is asked again of the next one. A TimeoutError names a page that does not
// answer.
//
// Messages of a page (alert, confirm, prompt) would swallow what the robot types and clicks meanwhile. So
// they never open: they are answered as with Cancel, and the log tells them.
class DevtoolsPage
{
public:
    DevtoolsPage(const std::string& browser_address, std::string window); // throws ConnectionError

    // A PNG file as Base64, also of a tab behind another one. Waits for seconds only.
    std::string take_picture();
    PageView view();

    void send_input(const std::string& command, const ValueMap& parameters); // until the page has taken it
    bool is_loading();
    void forget_loading() { is_loading_ = false; } // somebody else has waited for it

    // The pictures that the browser sends by itself when something changes.
    bool start_pictures(); // false where the page was just going away
    void stop_pictures();
    std::vector<std::string> new_pictures();
    bool is_in_front() const { return is_in_front_; }     // as it told with them
    bool is_below_list() const { return is_below_list_; } // when the last picture was taken

    struct Question
    {
        std::string function, text; // confirm or prompt
    };
    std::optional<Question> take_question() { return std::exchange(question_asked_, {}); } // with Cancel

    bool has_dealt_with_input(const VisibleEffect& effect);
    double quiet_since() const { return activity_.quiet_since(); }

    // How many seconds ago the page should have answered. Who looks every second lets the log know, too.
    double silence();
    bool has_lost_browser() const { return has_lost_browser_; } // which hangs itself, or has crashed here
    // For whoever has waited some seconds for the page. After minutes it stops the script that holds it, and
    // throws; sooner where the page answers, and only its driver doesn't.
    void check_life(int seconds);

    // For whoever doesn't need it any more.
    bool answers(double patience);
    void stop_script();
    [[noreturn]] void give_up_browser(); // throws ConnectionError; the robot starts another one

private:
    Value run(const std::string& command, const ValueMap& parameters, double patience);
    // False where the page went away first. It may answer all else, and never this.
    bool is_answered(int id, double patience,
                     double patience_while_alive = std::numeric_limits<double>::infinity());
    bool has_answered_after(double time); // a question that was asked then
    PageView view(double patience);
    template <class Ask>
    auto of_a_page_that_stays(Ask ask);
    void take_messages(double seconds = 0);
    void take_event(const std::string& name, const Value& event, const std::string& session);
    void take_dialog(const Value& event, const std::string& session);
    void take_message(const std::string& function, const std::string& text);
    void check_browser();
    std::string name() const;
    [[noreturn]] void give_up(double patience);

    DevtoolsConnection connection_;
    const std::string browser_, window_;
    std::string address_;
    PageActivity activity_;
    int pages_ = 0; // that have come to the window
    int awaited_ = 0;
    std::optional<Value> answer_; // to the awaited command
    std::vector<std::string> pictures_;
    std::optional<Question> question_asked_;
    bool is_in_front_ = true, is_below_list_ = false;
    bool is_loading_ = true; // perhaps, at the start

    int question_ = 0; // that any living page answers at once; 0 = it did
    double asked_ = 0;
    double looked_at_browser_ = 0;
    double last_excuse_ = 0; // of a command that takes its time
    bool is_silence_told_ = false;
    bool has_lost_browser_ = false;
};

}
