/*
 * Browser actions that hand their work to the device service and then make the robot wait for the
 * screen. Opening an address runs inside a DynamicWaitContext, while closing a tab and running a
 * script force the wait afterwards. Both address actions share check_url, called from their
 * check(), and log the address only through url_for_messages.
 */
#include "tarvik/robot/actions/web.h"

#include "tarvik/http/url.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

// "localhost:8080" reads as a scheme and a path. A browser would take it and stay where it is.
bool begins_with_port(std::string_view after_colon)
{
    std::string_view port = after_colon.substr(0, after_colon.find_first_of("/?#"));
    return !port.empty() && port.find_first_not_of("0123456789") == port.npos;
}

void check_url(const std::string& url)
{
    // Without a colon find() gives npos, and npos + 1 wraps to 0, so substr stays in range and
    // takes the whole text.
    if (!validate_url(url) || begins_with_port(std::string_view(url).substr(url.find(':') + 1)))
        throw ValueError(fmt::format("URL '{}' is not in valid format", url_for_messages(url)));
}

}

void GoToUrl::check() const
{
    check_url(url);
}

void GoToUrl::execute(ServiceFactory& services) const
{
    // Made before the page is opened because its text belongs in the log line; the opening itself
    // then runs inside after().
    DynamicWaitContext waiting(services.image_collector_service(), {}, wait);
    logger().info(fmt::format("-> Go to url '{}' {}", url_for_messages(url.get()), waiting.text_form()));
    waiting.after([&] { services.device_service()->open_website(url); });
}

std::string GetCurrentUrl::execute(ServiceFactory& services) const
{
    logger().info("-> Get current url");
    return services.device_service()->get_current_website();
}

void GoToUrlInNewTab::check() const
{
    check_url(url);
}

void GoToUrlInNewTab::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Go to url '{}' in new tab", url_for_messages(url.get())));
    auto device = services.device_service();
    int tab_id = device->open_new_tab();
    DynamicWaitContext waiting(services.image_collector_service());
    waiting.after([&] {
        // The switch has to come first: open_website takes no tab id, so it would otherwise load
        // the page in the old tab.
        device->switch_tab(tab_id);
        device->open_website(url);
    });
}

void CloseTab::execute(ServiceFactory& services) const
{
    logger().info("-> Close tab");
    services.device_service()->close_tab();
    services.image_collector_service()->force_wait_for_screen();
}

std::shared_ptr<BaseContextSetter> SwitchTab::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Switch to tab {}", tab_id.get()));
    return switch_tab(services, tab_id);
}

Value ExecuteScript::execute(ServiceFactory& services) const
{
    logger().info("-> Execute script: " + script.get());
    // Kept in a variable so that the wait for the screen is over before the caller gets the value.
    Value result = services.device_service()->execute_script(script);
    services.image_collector_service()->force_wait_for_screen(); // it may have changed the page
    return result;
}

TARVIK_PLAIN_RECORD(GoToUrl, url, wait)
TARVIK_NO_ARGUMENTS(GetCurrentUrl)
TARVIK_PLAIN_RECORD(GoToUrlInNewTab, url)
TARVIK_NO_ARGUMENTS(CloseTab)
TARVIK_PLAIN_RECORD(SwitchTab, tab_id)
TARVIK_PLAIN_RECORD(ExecuteScript, script)

}
