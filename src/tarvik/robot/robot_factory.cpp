/*
 * Builds robots from option records, called directly or through a table that takes named values.
 * For desktops, browsers and remote machines the options become device specs, which RobotBuilder
 * turns into a runner manager, a service factory and a started robot. The builder has to enter a
 * global context before it builds, since the config and the streaming manager come from there.
 * create_env_robot() parses JSON and passes it to create_robot_by_type(), which picks a function
 * from the table and calls it with the data as named arguments. The record types near the end tell
 * the table which fields a function takes and which of them are secret.
 */
#include "tarvik/robot/robot_factory.h"

#include "tarvik/base/files.h"
#include "tarvik/base/host.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/config/tarvik_config.h"
#include "tarvik/record/json.h"
#include "tarvik/runner/multiprocess_service.h"
#include "tarvik/runner/runner_manager.h"
#include "tarvik/runner/static_runner_manager.h"

#include <cstdlib>
#include <fmt/format.h>

namespace tarvik {

namespace {

// What all robots have in common, with the block in the log that tells what was made.
class RobotBuilder
{
public:
    // Constructing the builder already writes the opening line of the log block, so a create
    // function makes it before it logs any details.
    explicit RobotBuilder(const std::string& kind) : banner_("***** Tarvik/" + kind + " details *****")
    {
        log(banner_);
    }

    void log(const std::string& line) { logger_.info(line); }

    // Has to run before config() and both builds: config() dereferences context_, which is null
    // until then. The context is set first because the streaming manager is looked up with its
    // config.
    void enter(const std::shared_ptr<GlobalContext>& context)
    {
        context_ = create_global_context(context);
        streaming_manager_ = MultiProcessService::instance(config())->streaming_manager();
    }
    const TarvikConfig& config() const { return *context_->tarvik_config(); }

    template <class Robot>
    std::shared_ptr<Robot> build(DeviceSpecs specs, bool pause = false)
    {
        // The id needs the device type, so it is made before specs is moved into the manager.
        std::string robot_id = generate_unique_robot_id(enum_text(device_type(specs)));
        return start<Robot>(std::make_shared<RunnerManager>(std::move(specs), config(), std::move(robot_id),
                                                            streaming_manager_),
                            pause);
    }
    // A static robot has no device specs, so its id comes straight from the STATIC constant and
    // its manager gets neither specs nor config. It is not started paused.
    std::shared_ptr<StaticRobot> build_static()
    {
        std::string robot_id = generate_unique_robot_id(enum_text(DeviceConstants::STATIC));
        return start<StaticRobot>(
            std::make_shared<StaticRunnerManager>(std::move(robot_id), streaming_manager_), false);
    }

private:
    // The common end of both builds. The robot is handed out only after its start() has returned;
    // an exception from there reaches the caller in place of a robot.
    template <class Robot>
    std::shared_ptr<Robot> start(std::shared_ptr<BaseRunnerManager> manager, bool pause)
    {
        // Closes the log block with a line as long as the banner: for "StaticRobot" the banner has
        // 38 characters, so 38 asterisks follow.
        log(std::string(banner_.size(), '*'));
        auto robot = std::make_shared<Robot>(std::make_shared<ServiceFactory>(std::move(manager), context_));
        robot->start(pause);
        return robot;
    }

    Logger& logger_ = get_logger("core.robot");
    const std::string banner_;
    // This and the streaming manager stay null until enter() has run.
    std::shared_ptr<GlobalContext> context_;
    std::shared_ptr<BaseStreamingManager> streaming_manager_;
};

// The name is lowercased before the lookup, so "Chrome" and "chrome" give the same driver. The
// error quotes the name as the caller wrote it.
SupportedWebDrivers driver_type(const std::string& name)
{
    auto* member = enum_type(SupportedWebDrivers{}).with_value(ascii_lower(name));
    if (!member)
        throw ValueError("'" + name + "' is not supported webdriver type");
    return enum_from<SupportedWebDrivers>(member->value);
}

// The order is fixed: the standard arguments, then the caller's own, then those for headless mode,
// and last the one for Docker. Resolution and scale are read only in headless mode, where the
// default resolution gives --window-size=1920,1080.
std::vector<std::string> browser_arguments(const WebRobotOptions& options)
{
    std::vector<std::string> arguments{"--start-maximized", "--disable-infobars", "--disable-gpu"};
    if (options.additional_args)
        arguments.insert(arguments.end(), options.additional_args->begin(), options.additional_args->end());
    if (options.headless) {
        std::string scale = printed(options.scale_factor);
        arguments.insert(arguments.end(),
                         {"--headless",
                          fmt::format("--window-size={},{}", options.resolution[0], options.resolution[1]),
                          "--force-device-scale-factor=" + scale, "--high-dpi-support=" + scale});
    }
    // Chromium's sandbox usually cannot start in a container without extra privileges.
    if (runtime_environment().in_docker())
        arguments.push_back("--no-sandbox");
    return arguments;
}

}

std::shared_ptr<DesktopRobot> create_desktop_robot(const DesktopRobotOptions& options)
{
    RobotBuilder builder("DesktopRobot");
    // Logged before the context is entered, so the log shows the display even when that step
    // throws.
    builder.log(fmt::format("Display id: {}", options.display_id));
    builder.enter(options.global_context);
    return builder.build<DesktopRobot>(DesktopDeviceSpecs{.display_id = options.display_id}, options.pause);
}

std::shared_ptr<WebRobot> create_web_robot(const WebRobotOptions& options)
{
    // Done before the builder exists, so an unknown driver name throws without opening a log
    // block.
    SupportedWebDrivers type = driver_type(options.webdriver_type);
    RobotBuilder builder("WebRobot");
    builder.enter(options.global_context);

    // The caller's path wins over the one in the config. Reading the config is why enter() comes
    // before these log lines. With neither path the log says None and the specs carry no path.
    auto path = options.webdriver_path ? options.webdriver_path : builder.config().webdriver_path();
    builder.log("Webdriver path: " + (path ? path->string() : "None"));
    builder.log("Webdriver type: " + enum_text(type));
    builder.log("Additional args: " + printed(codec<decltype(options.additional_args)>().write(
                                          static_cast<const void*>(&options.additional_args), {})));
    if (options.headless) {
        builder.log("Running in headless mode");
        builder.log(fmt::format("Resolution: {},{}", options.resolution[0], options.resolution[1]));
        builder.log("Scale-factor: " + printed(options.scale_factor));
    }
    // Only these exact lowercase words pass. Unlike the driver type, "Eager" is refused.
    const std::string& strategy = options.page_load_strategy;
    if (strategy != "normal" && strategy != "eager" && strategy != "none")
        throw ValueError("Invalid option for web-driver's page load strategy");
    // The strategy travels to the driver as the WebDriver capability pageLoadStrategy, not as a
    // browser argument.
    return builder.build<WebRobot>(
        WebDeviceSpecs{.driver_path = path ? std::optional(path->string()) : std::nullopt,
                       .browser_settings = browser_arguments(options),
                       .keep_alive = options.keep_alive,
                       .desired_capabilities = {{"pageLoadStrategy", strategy}},
                       .driver_type = type},
        options.pause);
}

// Attaches to a session that exists already, so the specs hold just its url and id. There are no
// browser arguments to build, and the robot starts unpaused because these options have no pause
// field.
std::shared_ptr<WebRobot> connect_to_webdriver(const RemoteWebRobotOptions& options)
{
    const WebDriverSession& session = options.web_driver;
    RobotBuilder builder("Connect WebRobot");
    builder.log("Url: " + session.url);
    builder.log("Session id: " + session.session_id);
    builder.enter(options.global_context);
    return builder.build<WebRobot>(
        RemoteWebDeviceSpecs{.driver_url = session.url, .session_id = session.session_id});
}

std::shared_ptr<StaticRobot> create_static_robot(const StaticRobotOptions& options)
{
    RobotBuilder builder("StaticRobot");
    builder.enter(options.global_context);
    return builder.build_static();
}

std::shared_ptr<RDPRobot> create_rdp_robot_v2(const RDPRobotOptions& options)
{
    // Absent options become default values here, so the code below reads specs alone: an empty
    // gateway host stands for no gateway, and a shared folder without a path for no folder.
    RDPDeviceSpecsV2 specs{.server = options.server,
                           .shared_folder = options.shared_folder.value_or(RDPDeviceSpecsV2::SharedFolder()),
                           .gateway = options.gateway.value_or(RDPDeviceSpecsV2::Connection()),
                           .enable_auto_reconnect = options.enable_auto_reconnect,
                           .enable_unicode = options.enable_unicode,
                           .extra_options = options.options.value_or(std::vector<std::string>())};
    RobotBuilder builder("RDPRobot");
    // The else branch relies on the variant having just two alternatives, as std::get throws for
    // another one. Of a connection only host and domain are logged, not the user name or password.
    if (auto* connection = std::get_if<RDPDeviceSpecsV2::Connection>(&specs.server)) {
        builder.log("Remote Address: " + connection->host);
        builder.log("Domain: " + connection->domain);
    } else {
        builder.log("Connection file: " +
                    std::get<RDPDeviceSpecsV2::ConnectionFile>(specs.server).path.string());
    }
    if (!specs.gateway.host.empty())
        builder.log("Gateway: " + specs.gateway.host);
    if (const auto& [path, alias] = specs.shared_folder; path) {
        builder.log("Shared Folder: " + printed(path->string()) + (alias ? " as " + *alias : ""));
        // Runs before enter() and build(), so a folder that cannot be made throws before a runner
        // manager exists.
        if (!std::filesystem::exists(*path)) {
            // Makes the last part of the path only: for "C:/work/share" the folder "C:/work" has
            // to exist, otherwise this throws.
            std::filesystem::create_directory(*path);
            builder.log("Created shared folder: " + path->string());
        }
    }
    builder.enter(options.global_context);
    return builder.build<RDPRobot>(std::move(specs), options.pause);
}

namespace {

// Reads the loose argument of the older form. "/data" becomes a folder with that path, and the
// list "/data", "docs" becomes the path "/data" with the alias "docs". A value that counts as
// false means no folder, and a list of three throws.
std::optional<RDPDeviceSpecsV2::SharedFolder> shared_folder_from(const Value& given)
{
    if (!given.truth())
        return {};
    if (!given.is_list())
        return from_value<RDPDeviceSpecsV2::SharedFolder>(ValueMap{{"path", given}});
    if (given.as_list().size() != 2)
        throw ValueError("A shared folder is a path, or a pair of a path and its alias.");
    return from_value<RDPDeviceSpecsV2::SharedFolder>(
        ValueMap{{"path", given.as_list()[0]}, {"alias", given.as_list()[1]}});
}

}

// Translates the flat arguments and leaves the logging, the folder and the start to
// create_rdp_robot_v2(). Gateway, unicode and extra options have no counterpart here, so they keep
// the defaults of RDPRobotOptions: no gateway, unicode on, no extra options.
std::shared_ptr<RDPRobot> create_rdp_robot(const RDPRobotOptionsV1& options)
{
    warn_deprecated(
        "create_rdp_robot is deprecated and its arguments will be modified in next major version, use "
        "create_rdp_robot_v2 which has a more flexible interface");
    return create_rdp_robot_v2(
        {.server = RDPDeviceSpecsV2::Connection{.host = options.remote_address,
                                                .username = options.username,
                                                .password = options.password.get().plain_text(),
                                                .domain = options.domain,
                                                .port = options.port},
         .shared_folder = shared_folder_from(options.shared_folder),
         .enable_auto_reconnect = options.auto_reconnect,
         .pause = options.pause,
         .global_context = options.global_context});
}

namespace {

// Picks the table entry for a device type. For RDP it also removes "version" from data, because
// that key chooses between two functions and is a field of neither options record.
const RobotFunction& function_for(DeviceConstants type, ValueMap& data)
{
    // The result of the search is dereferenced unchecked, so a name used below has to be in
    // robot_functions(). The reference stays valid because that table is static.
    auto named = [](std::string_view name) -> const RobotFunction& {
        return *std::ranges::find(robot_functions(), name, [](const RobotFunction& function) {
            return function.signature.function();
        });
    };
    if (type == DeviceConstants::DESKTOP)
        return named("create_desktop_robot");
    if (type == DeviceConstants::WEB)
        return named("create_web_robot");
    if (type != DeviceConstants::RDP)
        throw ValueError("Creating '" + enum_text(type) + "' robot is not supported");

    // Copied before the key is erased. A missing version counts as 1, so data meant for
    // create_rdp_robot_v2() has to say 2.
    Value version = data.contains("version") ? data["version"] : Value(1);
    data.erase("version");
    if (version == Value(1))
        return named("create_rdp_robot");
    if (version == Value(2))
        return named("create_rdp_robot_v2");
    throw ValueError(fmt::format(
        "Unsupported version of rdp robot's configuration, version={}, select 1 or 2", printed(version)));
}

}

std::shared_ptr<BaseRobot> create_robot_by_type(const RobotOfTypeOptions& options)
{
    // A copy, since function_for() may erase a key and the context is added below.
    ValueMap data = options.robot_data;
    const RobotFunction& create = function_for(options.robot_type, data);
    // Replaces a "global_context" that robot_data may hold, so the context from the options wins,
    // even when it is null.
    data["global_context"] = codec<std::shared_ptr<GlobalContext>>().write(
        static_cast<const void*>(&options.global_context), {.objects = true});
    return create({}, data);
}

std::shared_ptr<BaseRobot> create_env_robot(const EnvRobotOptions& options)
{
    // An unset variable and an empty one end in the same error.
    const char* description = std::getenv(options.env_variable_name.c_str());
    if (!description || !*description)
        throw ValueError("Environment variable '" + options.env_variable_name + "' not found");
    Value data;
    try {
        data = parse_json(description);
    } catch (ValueError& error) {
        // Puts the variable's name in front of the parser's message. The error is caught by
        // reference, so the bare throw passes on the changed object.
        error.set_message("Environment variable '" + options.env_variable_name + "': " + error.message());
        throw;
    }
    const std::string key(RobotEnv::ROBOT_TYPE_KEY);
    if (!data.is_map() || !data.as_map().contains(key))
        throw ValueError(fmt::format("Key '{}' not found in the environment variable '{}'", key,
                                     options.env_variable_name));
    // Copied and then taken out of the map, because what remains is passed on as arguments of the
    // create function.
    Value type = data[key];
    data.as_map().erase(key);
    // Checks only that the type is a member of DeviceConstants. STATIC gets past this line and is
    // then refused by function_for().
    if (!enum_type(DeviceConstants{}).with_value(type))
        throw ValueError(fmt::format("'{}' is invalid type of the robot",
                                     type.is_text() ? type.as_text() : printed(type)));
    return create_robot_by_type({.robot_type = enum_from<DeviceConstants>(type),
                                 .robot_data = data.as_map(),
                                 .global_context = options.global_context});
}

// These records have no secret fields. The two for RDP are spelled out below, where secret() can
// follow a single field.
TARVIK_PLAIN_RECORD(DesktopRobotOptions, display_id, pause, global_context)
TARVIK_PLAIN_RECORD(WebRobotOptions, headless, resolution, scale_factor, additional_args, keep_alive,
                    page_load_strategy, pause, webdriver_path, webdriver_type, global_context)
TARVIK_PLAIN_RECORD(WebDriverSession, url, session_id)
TARVIK_PLAIN_RECORD(RemoteWebRobotOptions, web_driver, global_context)
TARVIK_PLAIN_RECORD(StaticRobotOptions, global_context)
TARVIK_PLAIN_RECORD(RobotOfTypeOptions, robot_type, robot_data, global_context)
TARVIK_PLAIN_RECORD(EnvRobotOptions, env_variable_name, global_context)

// No message about them may quote a password.
const RecordType& RDPRobotOptions::record_type()
{
    // secret() applies to the field before it. Server and gateway are marked because both can hold
    // a connection with its password; a new field that can carry one needs its own mark.
    static const RecordType type =
        RecordBuilder<RDPRobotOptions>("RDPRobotOptions")
            .field("server", &RDPRobotOptions::server)
            .secret()
            .field("shared_folder", &RDPRobotOptions::shared_folder)
            .field("gateway", &RDPRobotOptions::gateway)
            .secret()
            .fields(TARVIK_MEMBERS(RDPRobotOptions, enable_auto_reconnect, enable_unicode, pause, options,
                                   global_context));
    return type;
}

const RecordType& RDPRobotOptionsV1::record_type()
{
    // The fields stand in the order of the struct, split in two groups so that the mark falls on
    // the password alone.
    static const RecordType type = RecordBuilder<RDPRobotOptionsV1>("RDPRobotOptionsV1")
                                       .fields(TARVIK_MEMBERS(RDPRobotOptionsV1, remote_address, username))
                                       .field("password", &RDPRobotOptionsV1::password)
                                       .secret()
                                       .fields(TARVIK_MEMBERS(RDPRobotOptionsV1, domain, port, auto_reconnect,
                                                              shared_folder, pause, global_context));
    return type;
}

namespace {

template <auto FUNCTION>
struct Run;

// Takes the robot and options types out of the function pointer, so a table entry needs only the
// function.
template <class Robot, class Options, std::shared_ptr<Robot> (*FUNCTION)(const Options&)>
struct Run<FUNCTION>
{
    static RobotFunction describe(const char* name, const char* doc, bool all_by_name = false)
    {
        // The lambda captures nothing and so converts to the plain pointer in RobotFunction. Its
        // cast is valid because the signature beside it is built from the same Options type.
        return {doc, Signature(name, Options::record_type(), {all_by_name, argument_doc}),
                [](const void* options) -> std::shared_ptr<BaseRobot> {
                    return FUNCTION(*static_cast<const Options*>(options));
                }};
    }
};

}

// The name in the table is the C++ name as text, which function_for() searches for; renaming a
// function means changing it there too.
#define TARVIK_ROBOT_FUNCTION(name, ...) Run<&name>::describe(#name, __VA_ARGS__)

const std::vector<RobotFunction>& robot_functions()
{
    // Built at the first call and then constant, so references to its entries can be kept.
    static const std::vector<RobotFunction> functions{
        TARVIK_ROBOT_FUNCTION(create_desktop_robot, "A robot for a display of this machine."),
        TARVIK_ROBOT_FUNCTION(create_web_robot, "A robot in a new browser."),
        TARVIK_ROBOT_FUNCTION(connect_to_webdriver, "A robot in a browser that a script opened."),
        TARVIK_ROBOT_FUNCTION(create_static_robot, "A robot for pictures."),
        TARVIK_ROBOT_FUNCTION(create_rdp_robot_v2, "A robot on a remote Windows machine.", true),
        TARVIK_ROBOT_FUNCTION(create_rdp_robot, "Deprecated: use create_rdp_robot_v2."),
        TARVIK_ROBOT_FUNCTION(create_env_robot, "The robot that an environment variable describes."),
        TARVIK_ROBOT_FUNCTION(create_robot_by_type, "A robot of any kind from its function's arguments."),
    };
    return functions;
}

}
