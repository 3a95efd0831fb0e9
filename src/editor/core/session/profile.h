#pragma once

#include "editor/core/block/menu.h"
#include "tarvik/record/record.h"

#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace tarvik::editor {

#define EDITOR_ROBOT_TYPES(X) X(NONE, "none") X(DESKTOP, "desktop") X(WEB, "web") X(RDP, "rdp")
TARVIK_TEXT_ENUMERATION(RobotType, EDITOR_ROBOT_TYPES)

// Which robot a scenario works with, as the user described it. One file each in the folder of profiles.
struct DesktopProfile
{
    std::string name;
    RobotType type = RobotType::DESKTOP;
    int monitor_id = 1;

    static const RecordType& record_type();
};

struct WebProfile
{
    std::string name;
    RobotType type = RobotType::WEB;
    std::optional<std::string> chromedriver_path; // nothing: found by itself
    std::vector<std::string> additional_options;

    static const RecordType& record_type();
};

struct RDPProfile
{
    std::string name;
    RobotType type = RobotType::RDP;
    std::string address, username;
    std::optional<std::string> password; // in the credential store, not in the file
    std::string domain;
    std::optional<int> port;
    std::optional<std::string> shared_folder_path, shared_folder_name;
    std::optional<std::string> gateway_address, gateway_username, gateway_password, gateway_domain;
    std::optional<int> gateway_port;
    bool enable_auto_reconnect = false;
    bool enable_unicode = true;
    std::optional<std::string> connection_file;
    std::vector<std::string> extra_options;

    static const RecordType& record_type();
};

using RunProfile = std::variant<DesktopProfile, WebProfile, RDPProfile>;

RunProfile profile_from(const Value& stored); // by its "type"; throws ValidationError
RobotType robot_type(const RunProfile& profile);
ActionRobotAvailability availability_for(RobotType robot); // of blocks; ALL where there is no robot
const std::string& profile_name(const RunProfile& profile);

}
