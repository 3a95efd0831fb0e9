#include "tarvik/device/web/browser.h"

#include "tarvik/constants/environment.h"

#include <algorithm>
#include <unistd.h>

namespace tarvik {

namespace {

using enum SupportedWebDrivers;

constexpr int PAGE_LOAD_TIMEOUT = 300000; // milliseconds

bool is_chromium(SupportedWebDrivers type)
{
    return type == CHROME || type == EDGE;
}

void add_missing(ValueList& arguments, std::string_view name, std::string_view value = {})
{
    for (const Value& argument : arguments)
        if (argument.is_text() && argument.as_text().starts_with(name))
            return;
    arguments.push_back(std::string(name) + std::string(value));
}

void suit_to(const Surroundings& surroundings, SupportedWebDrivers type, ValueList& arguments)
{
    if (!surroundings.has_display && type == FIREFOX)
        add_missing(arguments, "-headless");
    if (!surroundings.has_display && is_chromium(type)) {
        add_missing(arguments, "--headless");
        add_missing(arguments, "--window-size=", "1920,1080");
    }
    if (surroundings.is_root && is_chromium(type)) // it does not start otherwise
        add_missing(arguments, "--no-sandbox");
}

}

const Browser& browser_of(SupportedWebDrivers type)
{
    static const Browser browsers[] = {
        {CHROME, "chrome", "goog", "goog:chromeOptions", "chromedriver"},
        {EDGE, "MicrosoftEdge", "ms", "ms:edgeOptions", "msedgedriver"},
        {FIREFOX, "firefox", "moz", "moz:firefoxOptions", "geckodriver"},
        {SAFARI, "safari", "safari", "", "safaridriver"},
    };
    return *std::ranges::find(browsers, type, &Browser::type);
}

Surroundings Surroundings::here()
{
    Environment environment = process_environment();
    bool has_display = !environment["DISPLAY"].empty() || !environment["WAYLAND_DISPLAY"].empty();
    return {SYSTEM_NAME != "linux" || has_display, geteuid() == 0};
}

ValueMap new_session(const WebDeviceSpecs& specs, const Surroundings& surroundings)
{
    const Browser& browser = browser_of(specs.driver_type);
    ValueMap capabilities{{"browserName", browser.name},
                          {"timeouts", ValueMap{{"pageLoad", PAGE_LOAD_TIMEOUT}}}};
    for (const auto& [name, value] : specs.desired_capabilities)
        capabilities.set(name, value);

    if (!browser.options.empty()) {
        Value& options = capabilities[browser.options];
        ValueList arguments = options["args"].is_list() ? options["args"].as_list() : ValueList();
        arguments.insert(arguments.end(), specs.browser_settings.begin(), specs.browser_settings.end());
        suit_to(surroundings, specs.driver_type, arguments);
        if (!options.is_map())
            options = ValueMap();
        options.as_map()["args"] = std::move(arguments);
    }
    return {{"capabilities", ValueMap{{"alwaysMatch", std::move(capabilities)}}}};
}

}
