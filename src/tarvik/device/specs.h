#pragma once

#include "tarvik/constants/services.h"
#include "tarvik/record/record.h"

#include <filesystem>
#include <optional>
#include <string>
#include <variant>
#include <vector>

// What a robot acts on. The capture process gets this description and builds the driver from it.
namespace tarvik {

struct DesktopDeviceSpecs
{
    DeviceConstants device_type = DeviceConstants::DESKTOP;
    int display_id = DesktopDeviceConstants::DEFAULT_MONITOR; // 0 = the rectangle around all monitors
    double mouse_speed = DesktopDeviceConstants::DEFAULT_MOUSE_SPEED;
    double typing_speed = DesktopDeviceConstants::DEFAULT_TYPING_SPEED;

    static const RecordType& record_type();
};

#define TARVIK_WEB_DRIVERS(X) X(CHROME, "chrome") X(EDGE, "edge") X(FIREFOX, "firefox") X(SAFARI, "safari")
TARVIK_ENUMERATION(SupportedWebDrivers, TARVIK_WEB_DRIVERS)

struct WebDeviceSpecs
{
    DeviceConstants device_type = DeviceConstants::WEB;
    std::optional<std::string> driver_path;    // nothing = found by itself
    std::vector<std::string> browser_settings; // the browser's command-line arguments
    bool keep_alive = false;                   // leaves the browser open
    ValueMap desired_capabilities;
    SupportedWebDrivers driver_type = SupportedWebDrivers::CHROME;
    std::string start_page = "about:blank";

    static const RecordType& record_type();
};

// A browser session that runs already.
struct RemoteWebDeviceSpecs
{
    DeviceConstants device_type = DeviceConstants::REMOTE_WEB;
    std::string driver_url;
    std::string session_id;

    static const RecordType& record_type();
};

// The older, flat form.
struct RDPDeviceSpecsV1
{
    DeviceConstants device_type = DeviceConstants::RDP;
    std::string host, username, password, domain;
    bool enable_auto_reconnect = false;
    int monitor_width = RDPDeviceConstants::DEFAULT_WIDTH;
    int monitor_height = RDPDeviceConstants::DEFAULT_HEIGHT;
    int bitrate = RDPDeviceConstants::DEFAULT_BITRATE;
    std::optional<std::filesystem::path> shared_folder_path;
    std::optional<std::string> shared_folder_name;
    std::optional<int> port;

    static const RecordType& record_type();
};

struct RDPDeviceSpecsV2
{
    struct Connection // empty texts = not set
    {
        std::string host, username, password, domain;
        std::optional<int> port;

        static const RecordType& record_type();
    };
    struct ConnectionFile // an .rdp file, which has the address, domain and port
    {
        std::filesystem::path path;
        std::string username, password;

        static const RecordType& record_type();
    };
    struct SharedFolder
    {
        std::optional<std::filesystem::path> path;
        std::optional<std::string> alias; // its name in the session; nothing = the folder's own

        static const RecordType& record_type();
    };
    struct Display
    {
        int width = RDPDeviceConstants::DEFAULT_WIDTH;
        int height = RDPDeviceConstants::DEFAULT_HEIGHT;
        int bitrate = RDPDeviceConstants::DEFAULT_BITRATE;

        static const RecordType& record_type();
    };

    DeviceConstants device_type = DeviceConstants::RDP;
    std::variant<ConnectionFile, Connection> server = Connection{};
    Display display;
    SharedFolder shared_folder;
    Connection gateway;
    bool enable_auto_reconnect = false;
    bool enable_unicode = true;
    std::vector<std::string> extra_options; // FreeRDP's own, passed on as they are

    RDPDeviceSpecsV1 to_v1() const; // TypeError for a connection file; drops what the older form has not

    static const RecordType& record_type();
};

struct StaticSpecs
{
    DeviceConstants device_type = DeviceConstants::STATIC;

    static const RecordType& record_type();
};

struct ProxySpecs
{
    DeviceConstants device_type = DeviceConstants::PROXY;

    static const RecordType& record_type();
};

using DeviceSpecs = std::variant<DesktopDeviceSpecs, WebDeviceSpecs, RemoteWebDeviceSpecs, RDPDeviceSpecsV1,
                                 RDPDeviceSpecsV2, StaticSpecs, ProxySpecs>;

DeviceConstants device_type(const DeviceSpecs& specs);

}
