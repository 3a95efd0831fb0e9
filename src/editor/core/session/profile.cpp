/*
 * Describes how the three kinds of profile map to stored values, and picks the kind by its "type".
 * Each record_type() is built once, on its first call, and lists the fields with their converters.
 * profile_from() turns a stored value into the variant, which robot_type() and profile_name() then
 * visit whatever it holds.
 */
#include "editor/core/session/profile.h"

#include "tarvik/base/text.h"

namespace tarvik::editor {

namespace {

void trimmed_name(Value& name, Problems& problems)
{
    // What is not a text stays as it is, and no problem is added for it here. " Office " becomes
    // "Office", while a name of blanks ends up empty and is a problem.
    if (!name.is_text())
        return;
    name = trim(name.as_text());
    if (name.as_text().empty())
        problems.add("Name cannot be empty");
}

void one_text_or_many(Value& options, Problems&)
{
    // The text "a b" becomes a list of "a" and "b"; a value that is already a list passes
    // unchanged.
    if (!options.is_text())
        return;
    ValueList list;
    for (const std::string& option : split(options.as_text(), " "))
        list.push_back(option);
    options = std::move(list);
}

}

// clang-format off
const RecordType& DesktopProfile::record_type()
{
    static const RecordType type = RecordBuilder<DesktopProfile>("DesktopProfile")
        .field("name", &DesktopProfile::name).required().convert(trimmed_name)
        .field("type", &DesktopProfile::type)
        .field("monitor_id", &DesktopProfile::monitor_id).required();
    return type;
}

const RecordType& WebProfile::record_type()
{
    static const RecordType type = RecordBuilder<WebProfile>("WebProfile")
        .field("name", &WebProfile::name).required().convert(trimmed_name)
        .fields(TARVIK_MEMBERS(WebProfile, type, chromedriver_path))
        .field("additional_options", &WebProfile::additional_options).convert(one_text_or_many);
    return type;
}

const RecordType& RDPProfile::record_type()
{
    // The passwords are secret and not required, because ProfileStore empties them before it
    // writes a file and fills them in after reading.
    static const RecordType type = RecordBuilder<RDPProfile>("RDPProfile")
        .field("name", &RDPProfile::name).required().convert(trimmed_name)
        .field("type", &RDPProfile::type)
        .fields(TARVIK_MEMBERS(RDPProfile, address, username)).required()
        .field("password", &RDPProfile::password).secret()
        .field("domain", &RDPProfile::domain).required()
        .fields(TARVIK_MEMBERS(RDPProfile, port, shared_folder_path, shared_folder_name, gateway_address,
                               gateway_username))
        .field("gateway_password", &RDPProfile::gateway_password).secret()
        .fields(TARVIK_MEMBERS(RDPProfile, gateway_domain, gateway_port, enable_auto_reconnect, enable_unicode,
                               connection_file, extra_options));
    return type;
}
// clang-format on

RunProfile profile_from(const Value& stored)
{
    const Value& type = stored["type"];
    // The comparison is exact, so the type must be in lower case by now. What is neither "web" nor
    // "rdp" is read as a DesktopProfile.
    if (type == Value("web"))
        return from_value<WebProfile>(stored);
    return type == Value("rdp") ? RunProfile(from_value<RDPProfile>(stored))
                                : from_value<DesktopProfile>(stored);
}

RobotType robot_type(const RunProfile& profile)
{
    return std::visit([](const auto& profile) { return profile.type; }, profile);
}

ActionRobotAvailability availability_for(RobotType robot)
{
    switch (robot) {
    case RobotType::DESKTOP:
        return ActionRobotAvailability::DESKTOP;
    case RobotType::WEB:
        return ActionRobotAvailability::WEB;
    case RobotType::RDP:
        return ActionRobotAvailability::RDP;
    default:
        return ActionRobotAvailability::ALL;
    }
}

const std::string& profile_name(const RunProfile& profile)
{
    // The return type is spelled out because the lambda would otherwise return a copy, and the
    // reference would dangle. The result is valid as long as the profile is.
    return std::visit([](const auto& profile) -> const std::string& { return profile.name; }, profile);
}

}
