/*
 * Fills FreeRDP's settings from command-line options. apply_options checks paths, sets defaults,
 * splits the options into those for FreeRDP's parser and those it applies itself, and fixes the
 * check of the server at the end. Because later steps overwrite earlier ones, the order decides
 * which value counts. When the parser refuses the list, the options are tried one by one to name
 * the culprit. wants_unicode reads the Unicode choice separately, since it never reaches the
 * parser.
 */
#include "tarvik/device/rdp/connection_settings.h"

#include "tarvik/base/errors.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <freerdp/client/cmdline.h>
#include <freerdp/locale/keyboard.h>
#include <memory>
#include <optional>
#include <winpr/wlog.h>

namespace tarvik {

namespace {

constexpr UINT32 CONNECT_TIMEOUT = 10000; // milliseconds

// FreeRDP's parser logs the options that it refuses, whatever secrets they hold.
class SilentLog
{
public:
    // The root logger belongs to the whole process, so its messages are muted everywhere while
    // this object lives. The destructor puts the old level back, also after an exception.
    SilentLog() : level_(WLog_GetLogLevel(WLog_GetRoot())) { WLog_SetLogLevel(WLog_GetRoot(), WLOG_OFF); }
    ~SilentLog() { WLog_SetLogLevel(WLog_GetRoot(), level_); }
    SilentLog(const SilentLog&) = delete;
    SilentLog& operator=(const SilentLog&) = delete;

private:
    const DWORD level_;
};

// A bare prefix gives an empty string, not nothing: "/p:" is an empty password, while "/u:me" is
// no password at all.
std::optional<std::string> value_of(const std::string& option, std::string_view prefix)
{
    return option.starts_with(prefix) ? std::optional(option.substr(prefix.size())) : std::nullopt;
}

bool is_about_unicode(const std::string& option)
{
    return option == "/kbd:unicode:on" || option == "/kbd:unicode:off";
}

// The parser could show passwords, and refuses the choice of Unicode.
bool goes_around_parser(const std::string& option)
{
    return option.starts_with("/p:") || option.starts_with("/gp:") || is_about_unicode(option);
}

// The Unicode options arrive here too and match neither branch; wants_unicode evaluates them.
void apply_directly(rdpSettings& settings, const std::string& option)
{
    if (auto password = value_of(option, "/p:")) {
        freerdp_settings_set_string(&settings, FreeRDP_Password, password->c_str());
        freerdp_settings_set_bool(&settings, FreeRDP_AutoLogonEnabled, TRUE);
    } else if (auto gateway_password = value_of(option, "/gp:")) {
        freerdp_settings_set_string(&settings, FreeRDP_GatewayPassword, gateway_password->c_str());
        freerdp_settings_set_bool(&settings, FreeRDP_GatewayUseSameCredentials, FALSE);
    }
}

// Takes a copy, because the parser wants writable strings. The program name goes in before the
// pointers are collected, as the insertion moves the strings.
bool parse(rdpSettings& settings, std::vector<std::string> options)
{
    SilentLog silent;
    options.insert(options.begin(), "tarvik");
    std::vector<char*> arguments;
    for (std::string& option : options)
        arguments.push_back(option.data());
    return freerdp_client_settings_parse_command_line_arguments(&settings, static_cast<int>(arguments.size()),
                                                                arguments.data(), FALSE) == 0;
}

// Tries one option on throwaway settings with a made-up server, so the real settings are not
// touched.
bool is_known(const std::string& option)
{
    std::unique_ptr<rdpSettings, decltype(&freerdp_settings_free)> settings(freerdp_settings_new(0),
                                                                            freerdp_settings_free);
    return parse(*settings, {"/v:any", option});
}

// FreeRDP reads a width after any /size, whatever their order.
void let_size_win(std::vector<std::string>& options)
{
    auto is_size = [](const std::string& option) { return option.starts_with("/size:"); };
    auto is_side = [](const std::string& option) {
        return option.starts_with("/w:") || option.starts_with("/h:");
    };
    // base() points just behind the last /size, so only sides before it go: "/w:800 /size:50%
    // /h:600" keeps "/size:50% /h:600". Without a /size the range is empty and nothing is removed.
    auto end = std::find_if(options.rbegin(), options.rend(), is_size).base();
    options.erase(std::remove_if(options.begin(), end, is_side), end);
}

void check_paths(const std::vector<std::string>& options)
{
    // Only the first option can be a connection file, which is where freerdp_options_iterator puts
    // it.
    if (!options.empty() && options[0].ends_with(".rdp") && !std::filesystem::is_regular_file(options[0]))
        throw FileNotFoundError(fmt::format("There is no RDP connection file '{}'", options[0]));
    for (const std::string& option : options)
        if (auto drive = value_of(option, "/drive:")) {
            // "/drive:docs,/srv/docs" gives "/srv/docs". Without a comma, npos + 1 is 0 and the
            // path is the whole value, but the next condition then skips the check. Values such as
            // "*" and "%" are no plain folders and go to FreeRDP unchecked.
            std::string path = drive->substr(drive->find(',') + 1);
            if (drive->find(',') != std::string::npos && !path.starts_with('*') && path != "%" &&
                !std::filesystem::is_directory(path))
                throw FileNotFoundError(
                    fmt::format("Shared folder path '{}' doesn't exist or isn't a directory", path));
        }
}

}

void apply_options(rdpSettings& settings, const std::vector<std::string>& options)
{
    check_paths(options);
    // These defaults stand before the parser runs, so that a connection file or an option can
    // override them.
    freerdp_settings_set_bool(&settings, FreeRDP_RedirectClipboard, TRUE);
    freerdp_settings_set_uint32(&settings, FreeRDP_TcpConnectTimeout, CONNECT_TIMEOUT);
    freerdp_settings_set_bool(&settings, FreeRDP_UnicodeInput, FALSE); // until the server offers it
    // The keys have their names from this layout; in the session's own one Ctrl+Z may be another shortcut.
    freerdp_settings_set_uint32(&settings, FreeRDP_KeyboardLayout, KBD_US);
    // It has no certificate: who stands between could ask for it and read the password. /sec:rdp allows it.
    freerdp_settings_set_bool(&settings, FreeRDP_RdpSecurity, FALSE);

    std::vector<std::string> for_parser, direct;
    for (const std::string& option : options)
        (goes_around_parser(option) ? direct : for_parser).push_back(option);
    let_size_win(for_parser);
    if (!parse(settings, for_parser)) {
        // Runs only after the whole list has failed. If each option passes alone, the name stays
        // empty.
        auto culprit = std::ranges::find_if_not(for_parser, is_known);
        // Cut at the colon to keep the value out of the message: "/w:abc" is reported as "/w".
        std::string name = culprit == for_parser.end() ? "" : culprit->substr(0, culprit->find(':'));
        throw ValueError(
            fmt::format("FreeRDP does not understand the option '{}' or its value. Correct the extra options "
                        "of the remote desktop.",
                        name));
    }
    // After the parser, so a password given as an option replaces one from a connection file.
    // Among several, the last wins.
    for (const std::string& option : direct)
        apply_directly(settings, option);
    // A connection file can ask for no check of the server; only the options of the robot may.
    freerdp_settings_set_uint32(&settings, FreeRDP_AuthenticationLevel, 2);
}

bool wants_unicode(const std::vector<std::string>& options)
{
    // Searched from the back, so the last choice counts: "on" followed by "off" gives false, and
    // so does no choice at all.
    auto last = std::find_if(options.rbegin(), options.rend(), is_about_unicode);
    return last != options.rend() && last->ends_with("on");
}

}
