/*
 * Starts a desktop, web or remote desktop robot for a profile, keeps it until it is closed, and
 * lends it to runs. The type of the profile picks the start function, and a remote desktop that
 * fails to start ends in an RDPConnectionError, whose message is worked out from the library's
 * text. For a run, create_runner_robot builds a second robot over the same session; the manager
 * between them passes commands on and cuts waits into slices, so that a RunWatch can end them by
 * throwing.
 */
#include "editor/core/session/tarvik_service.h"

#include "editor/core/python/robots.h"
#include "editor/core/texts/translation.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/device/device.h"
#include "tarvik/robot/robot_factory.h"
#include "tarvik/robot/service_factory.h"

#include <QStandardPaths>

#include <array>
#include <cstdlib>
#include <regex>

namespace tarvik::editor {

namespace {

constexpr double SLICE = 0.1; // seconds after which a wait looks whether it shall go on

// What people can do about the texts that remote desktops and their libraries fail with; the first that fits.
struct KnownError
{
    // Must be lower case, because message_for looks for them in a text that it has made lower
    // case.
    std::vector<const char*> words;
    const char* message;
};

// The runtime tells with which option a certificate is trusted that nobody vouches for.
std::string fingerprint_in(const std::string& detail)
{
    // The last character must be a hex digit, so a colon that follows the fingerprint in a
    // sentence is left out: "/cert:fingerprint:sha256:ab:cd: ..." gives "sha256:ab:cd".
    static const std::regex option("/cert:fingerprint:(sha256:[0-9a-fA-F:]*[0-9a-fA-F])");
    std::smatch found;
    return std::regex_search(detail, found, option) ? found[1].str() : "";
}

std::string message_for(const std::string& detail)
{
    // The order decides when several rows fit. "Login timed out" holds "login" and "timed out" and
    // becomes "Invalid credentials", as that row comes first. A new row with common words belongs
    // further down, or it hides the ones after it.
    static const std::array<KnownError, 8> KNOWN{{
        {{"authentication", "login", "logon", "credentials", "password", "username"}, "Invalid credentials"},
        {{"timeout", "timed out"}, "Connection timeout"},
        {{"refused", "denied", "rejected"}, "Connection refused - check if RDP is enabled"},
        {{"unreachable", "host not found", "no route", "dns", "name not found"},
         "Target computer is unreachable"},
        {{"port", "3389", "connection reset"}, "Port 3389 is closed or blocked by firewall"},
        {{"certificate", "ssl", "tls", "cert"},
         "Certificate issue - try enabling 'Trust Server Certificate'"},
        {{"protocol", "version", "handshake"}, "Protocol error - incompatible version"},
        {{"network"}, "Network error - check IP address and port"},
    }};
    const std::string prefix = T("EditorRDPRobot", "RDP connection failed:").toStdString();
    if (!fingerprint_in(detail).empty()) // whatever words the names of servers hold
        return prefix + " " +
               T("EditorRDPRobot", "Nobody vouches for the certificate of this computer").toStdString();
    const std::string text = ascii_lower(detail);
    for (const KnownError& known : KNOWN)
        for (const char* word : known.words)
            if (text.find(word) != text.npos)
                return prefix + " " + T("EditorRDPRobot", known.message).toStdString();
    // A text that fits no row reaches the user as the library wrote it, behind the prefix.
    return prefix + " " + detail;
}

std::shared_ptr<DynamicRobot> start(const DesktopProfile& profile)
{
    return create_desktop_robot(
        {.display_id = profile.monitor_id, .global_context = GlobalContext::instance()});
}

// Of two arguments that contradict each other a browser takes the last one, which is the user's.
std::vector<std::string> browser_arguments(const WebProfile& profile)
{
    std::vector<std::string> arguments{"--headless", "--window-size=1920,1080",
                                       "--force-device-scale-factor=1.0", "--high-dpi-support=1.0"};
    arguments.insert(arguments.end(), profile.additional_options.begin(), profile.additional_options.end());
    return arguments;
}

std::shared_ptr<DynamicRobot> start(const WebProfile& profile)
{
    return create_web_robot({.additional_args = browser_arguments(profile),
                             .webdriver_path = find_chromedriver(profile.chromedriver_path),
                             .global_context = GlobalContext::instance()});
}

std::shared_ptr<DynamicRobot> start(const RDPProfile& profile)
{
    using Specs = RDPDeviceSpecsV2;
    RDPRobotOptions options{
        .enable_auto_reconnect = profile.enable_auto_reconnect,
        .enable_unicode = profile.enable_unicode,
        .options = profile.extra_options,
        .global_context = GlobalContext::instance(),
    };
    std::string password = profile.password.value_or("");
    // With a connection file, only the user name and password are passed on beside it; address,
    // domain and port of the profile go unused.
    if (profile.connection_file)
        options.server = Specs::ConnectionFile{*profile.connection_file, profile.username, password};
    else
        options.server =
            Specs::Connection{profile.address, profile.username, password, profile.domain, profile.port};
    if (profile.shared_folder_path)
        options.shared_folder = Specs::SharedFolder{*profile.shared_folder_path, profile.shared_folder_name};
    if (profile.gateway_address)
        options.gateway = Specs::Connection{*profile.gateway_address, profile.gateway_username.value_or(""),
                                            profile.gateway_password.value_or(""),
                                            profile.gateway_domain.value_or(""), profile.gateway_port};
    try {
        return create_rdp_robot_v2(options);
    } catch (const std::exception& error) {
        throw RDPConnectionError(error.what()); // a nested one would lose its message
    }
}

// Whether the target gets something that must be completed, such as a text, or a button that is held down.
bool is_input(std::string_view operation)
{
    static constexpr std::array<std::string_view, 4> OTHERS{"get_", "is_", "move_", "scroll_"};
    // A name must be an operation of the device and begin with none of these four. One that begins
    // with "move_" therefore doesn't count as input, although it acts on the device, and neither
    // does a name that the device doesn't have.
    return find_operation(device_operations(), operation) &&
           std::ranges::none_of(OTHERS, [&](std::string_view name) { return operation.starts_with(name); });
}

// The session's own manager, but for its waits.
class InterruptibleRunnerManager final : public BaseRunnerManager
{
public:
    // The base is initialised before the members, so manager still holds its object while id,
    // specs and streaming manager are read from it; it is moved only afterwards.
    InterruptibleRunnerManager(std::shared_ptr<BaseRunnerManager> manager, RunWatch watch)
        : BaseRunnerManager(manager->robot_id(), manager->specs(), manager->streaming_manager()),
          manager_(std::move(manager)), watch_(std::move(watch))
    {
    }

    bool is_started() const override { return manager_->is_started(); }
    void start(bool, const std::optional<std::filesystem::path>&) override {} // the session does, and ends it
    void close() override {}
    void pause() override { manager_->pause(); }
    void unpause() override { manager_->unpause(); }
    Value mediate_command(std::string_view name, const ValueList& arguments) override
    {
        // Comes first: if it throws, the command never reaches the robot and no input is
        // announced.
        watch_.waits();
        if (is_input(name))
            watch_.begins_input();
        return manager_->mediate_command(name, arguments);
    }
    CapturedScreen last_image() override { return manager_->last_image(); }
    std::string trouble() const override { return manager_->trouble(); }
    void forget(ScreenEvent event) override { manager_->forget(event); }
    bool wait(ScreenEvent event, std::optional<double> timeout) override
    {
        // A timeout of 0.25 gives waits of about 0.1, 0.1 and 0.05 seconds, with a call of the
        // watch before each. A timeout of 0 still looks once for the event. Without a timeout, end
        // isn't used, and the loop runs until the event comes or the watch throws.
        for (double end = monotonic_time() + timeout.value_or(0);;) {
            watch_.waits();
            double rest = timeout ? end - monotonic_time() : SLICE;
            // The watch may take longer than what is left of the time, which makes rest negative;
            // the clamp turns that into one last look without waiting.
            if (manager_->wait(event, std::clamp(rest, 0.0, SLICE)))
                return true;
            if (timeout && monotonic_time() >= end)
                return false;
        }
    }

private:
    const std::shared_ptr<BaseRunnerManager> manager_;
    const RunWatch watch_;
};

std::shared_ptr<DynamicRobot> robot_over(std::shared_ptr<ServiceFactory> services, RobotType type)
{
    switch (type) {
    case RobotType::WEB:
        return std::make_shared<WebRobot>(std::move(services));
    case RobotType::RDP:
        return std::make_shared<RDPRobot>(std::move(services));
    default:
        return std::make_shared<DesktopRobot>(std::move(services));
    }
}

}

// fingerprint_ is read from detail_, not from the parameter, which has been moved from by then.
// This relies on the class declaring detail_ before fingerprint_.
RDPConnectionError::RDPConnectionError(std::string detail)
    : detail_(std::move(detail)), fingerprint_(fingerprint_in(detail_))
{
    set_message(message_for(detail_));
}

std::shared_ptr<TarvikService> TarvikService::open(const RunProfile& profile)
{
    // Chooses among the three start functions by the type that the profile holds. If one throws,
    // no service comes into being and the error goes to the caller.
    auto robot = std::visit([](const auto& profile) { return start(profile); }, profile);
    return std::make_shared<TarvikService>(std::move(robot), editor::robot_type(profile));
}

TarvikService::TarvikService(std::shared_ptr<DynamicRobot> robot, RobotType type)
    : robot_(std::move(robot)), type_(type)
{
}

TarvikService::~TarvikService()
{
    // Dropping the last reference is enough to end the robot. After an explicit close this calls
    // the robot's close once more.
    close();
}

PyRef TarvikService::create_runner_robot(RunWatch watch) const
{
    const std::shared_ptr<ServiceFactory>& own = robot_->ser_fact();
    // Shares the manager of the session instead of starting another robot. Since the wrapper's
    // start and close do nothing, a script that closes its robot leaves the editor's one running.
    auto manager = std::make_shared<InterruptibleRunnerManager>(own->runner_manager(), std::move(watch));
    auto services = std::make_shared<ServiceFactory>(std::move(manager), own->global_context());
    // The type is passed on so that the run gets a robot of the same kind as the session's, with
    // the operations of that kind.
    return python_robot(robot_over(std::move(services), type_));
}

void TarvikService::close()
{
    robot_->close();
}

std::filesystem::path find_chromedriver(const std::optional<std::string>& user_path)
{
    std::vector<std::filesystem::path> places;
    if (user_path && !user_path->empty())
        places.push_back(user_path->starts_with("~/") ? std::getenv("HOME") + user_path->substr(1)
                                                      : *user_path);
    if (auto configured = GlobalContext::instance()->tarvik_config()->webdriver_path())
        places.push_back(*configured);
    if (QString found = QStandardPaths::findExecutable("chromedriver"); !found.isEmpty())
        places.push_back(found.toStdString());
    // A place that doesn't exist is passed over, also the one that the user named: with a wrong
    // path there and a driver on PATH, the one on PATH is taken without an error.
    for (const std::filesystem::path& place : places)
        if (std::filesystem::exists(place))
            return place;
    throw FileNotFoundError("Chromedriver not found");
}

}
