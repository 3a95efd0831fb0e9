#pragma once

#include "tarvik/constants/environment.h"
#include "tarvik/device/specs.h"
#include "tarvik/robot/robots.h"

#include <array>

// Makes robots, ready to work. All of them log what they connect to, never a password. Without a global
// context they use the one of the process. A robot that does not start is closed with its context.
namespace tarvik {

struct DesktopRobotOptions
{
    int display_id = DesktopDeviceConstants::DEFAULT_MONITOR;
    bool pause = false;
    std::shared_ptr<GlobalContext> global_context;

    static const RecordType& record_type();
};
std::shared_ptr<DesktopRobot> create_desktop_robot(const DesktopRobotOptions& options = {});

struct WebRobotOptions
{
    bool headless = false;
    std::array<int, 2> resolution{1920, 1080}; // this and the scale count only without a window
    double scale_factor = 1;
    std::optional<std::vector<std::string>> additional_args;
    bool keep_alive = false;
    std::string page_load_strategy = "normal"; // or "eager", "none"
    bool pause = false;
    std::optional<std::filesystem::path> webdriver_path;
    std::string webdriver_type = "chrome"; // or "firefox", "edge", "safari"
    std::shared_ptr<GlobalContext> global_context;

    static const RecordType& record_type();
};
std::shared_ptr<WebRobot> create_web_robot(const WebRobotOptions& options = {});

// A browser session that runs already.
struct WebDriverSession
{
    std::string url;
    std::string session_id;

    static const RecordType& record_type();
};
struct RemoteWebRobotOptions
{
    Required<WebDriverSession> web_driver;
    std::shared_ptr<GlobalContext> global_context;

    static const RecordType& record_type();
};
std::shared_ptr<WebRobot> connect_to_webdriver(const RemoteWebRobotOptions& options);

struct StaticRobotOptions
{
    std::shared_ptr<GlobalContext> global_context;

    static const RecordType& record_type();
};
std::shared_ptr<StaticRobot> create_static_robot(const StaticRobotOptions& options = {});

struct RDPRobotOptions
{
    using Specs = RDPDeviceSpecsV2;

    Required<std::variant<Specs::ConnectionFile, Specs::Connection>> server;
    std::optional<Specs::SharedFolder> shared_folder; // is created when it is missing
    std::optional<Specs::Connection> gateway;
    bool enable_auto_reconnect = true;
    bool enable_unicode = true;
    bool pause = false;
    std::optional<std::vector<std::string>> options;
    std::shared_ptr<GlobalContext> global_context;

    static const RecordType& record_type();
};
std::shared_ptr<RDPRobot> create_rdp_robot_v2(const RDPRobotOptions& options);

// Deprecated: the older, flat form.
struct RDPRobotOptionsV1
{
    Required<std::string> remote_address;
    Required<std::string> username;
    Required<MaybeSecret> password;
    Required<std::string> domain;
    std::optional<int> port;
    bool auto_reconnect = true;
    Value shared_folder; // a path, or a list of a path and its alias
    bool pause = false;
    std::shared_ptr<GlobalContext> global_context;

    static const RecordType& record_type();
};
std::shared_ptr<RDPRobot> create_rdp_robot(const RDPRobotOptionsV1& options);

// From the arguments of one of the functions above, by name. Desktops, browsers and remote desktops only.
struct RobotOfTypeOptions
{
    Required<DeviceConstants> robot_type;
    Required<ValueMap> robot_data;
    std::shared_ptr<GlobalContext> global_context;

    static const RecordType& record_type();
};
std::shared_ptr<BaseRobot> create_robot_by_type(const RobotOfTypeOptions& options);

// The same from an environment variable, a JSON object with the type under "robot_type".
struct EnvRobotOptions
{
    std::string env_variable_name{RobotEnv::ENV_VARIABLE_NAME};
    std::shared_ptr<GlobalContext> global_context;

    static const RecordType& record_type();
};
std::shared_ptr<BaseRobot> create_env_robot(const EnvRobotOptions& options = {});

// All of them as scripts call them.
struct RobotFunction
{
    std::string doc; // one line
    Signature signature;
    std::shared_ptr<BaseRobot> (*run)(const void* arguments);

    std::shared_ptr<BaseRobot> operator()(const ValueList& positional = {}, const ValueMap& named = {}) const
    {
        return run(signature.bind(positional, named).get());
    }
};
const std::vector<RobotFunction>& robot_functions();

}
