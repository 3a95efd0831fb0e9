/*
 * Describes how each form of device specs is read and checked: its fields, which of them are
 * required or secret, and their limits. Each `record_type` builds its description on the first
 * call and returns the same static object afterwards. The device forms start from `specs_type`,
 * which adds the check of `device_type`; the nested RDP parts have no such field and start from a
 * plain builder. `to_v1` turns the newer RDP form into the flat one, and `device_type` reads the
 * kind out of whichever form is held.
 */
#include "tarvik/device/specs.h"

namespace tarvik {

namespace {

// The field that tells the forms apart when they are read.
template <class Specs>
RecordBuilder<Specs> specs_type(const char* name)
{
    RecordBuilder<Specs> builder(name);
    builder.field("device_type", &Specs::device_type)
        .check([](const DeviceConstants& type, Problems& problems) {
            // A default-constructed form supplies the expected value, so each form needs its own
            // constant as the member's default. Both RDP versions have the same one, so this check
            // cannot tell them apart.
            DeviceConstants own = Specs{}.device_type;
            if (type != own)
                problems.expected("'" + enum_text(own) + "'", enum_text(type));
        });
    return builder;
}

}

// clang-format off
const RecordType& DesktopDeviceSpecs::record_type()
{
    static const RecordType type = specs_type<DesktopDeviceSpecs>("DesktopDeviceSpecs")
        .field("display_id", &DesktopDeviceSpecs::display_id).required()
        .fields(TARVIK_MEMBERS(DesktopDeviceSpecs, mouse_speed, typing_speed));
    return type;
}

const RecordType& WebDeviceSpecs::record_type()
{
    static const RecordType type = specs_type<WebDeviceSpecs>("WebDeviceSpecs")
        .fields(TARVIK_MEMBERS(WebDeviceSpecs, driver_path, browser_settings, keep_alive, desired_capabilities,
                               driver_type, start_page));
    return type;
}

const RecordType& RemoteWebDeviceSpecs::record_type()
{
    static const RecordType type = specs_type<RemoteWebDeviceSpecs>("RemoteWebDeviceSpecs")
        .fields(TARVIK_MEMBERS(RemoteWebDeviceSpecs, driver_url, session_id)).required();
    return type;
}

const RecordType& RDPDeviceSpecsV1::record_type()
{
    static const RecordType type = specs_type<RDPDeviceSpecsV1>("RDPDeviceSpecsV1")
        .fields(TARVIK_MEMBERS(RDPDeviceSpecsV1, host, username)).required()
        .field("password", &RDPDeviceSpecsV1::password).required().secret()
        .field("domain", &RDPDeviceSpecsV1::domain).required()
        .fields(TARVIK_MEMBERS(RDPDeviceSpecsV1, enable_auto_reconnect, monitor_width, monitor_height, bitrate,
                               shared_folder_path, shared_folder_name, port));
    return type;
}

const RecordType& RDPDeviceSpecsV2::Connection::record_type()
{
    // Nothing is required here, unlike in version 1: empty texts mean not set, and the same type
    // describes the gateway. A port of 0 or 65536 is refused.
    static const RecordType type = RecordBuilder<Connection>("Connection")
        .fields(TARVIK_MEMBERS(Connection, host, username))
        .field("password", &Connection::password).secret()
        .field("domain", &Connection::domain)
        .field("port", &Connection::port).min(1).max(65535);
    return type;
}

const RecordType& RDPDeviceSpecsV2::ConnectionFile::record_type()
{
    // The file supplies the address, so the path alone is required.
    static const RecordType type = RecordBuilder<ConnectionFile>("ConnectionFile")
        .field("path", &ConnectionFile::path).required()
        .field("username", &ConnectionFile::username)
        .field("password", &ConnectionFile::password).secret();
    return type;
}
// clang-format on

const RecordType& RDPDeviceSpecsV2::SharedFolder::record_type()
{
    static const RecordType type =
        RecordBuilder<SharedFolder>("SharedFolder").fields(TARVIK_MEMBERS(SharedFolder, path, alias));
    return type;
}

// clang-format off
const RecordType& RDPDeviceSpecsV2::Display::record_type()
{
    static const RecordType type = RecordBuilder<Display>("Display")
        .fields(TARVIK_MEMBERS(Display, width, height, bitrate)).min(1);
    return type;
}

const RecordType& RDPDeviceSpecsV2::record_type()
{
    static const RecordType type = specs_type<RDPDeviceSpecsV2>("RDPDeviceSpecsV2")
        .fields(TARVIK_MEMBERS(RDPDeviceSpecsV2, server, display, shared_folder, gateway, enable_auto_reconnect,
                               enable_unicode, extra_options));
    return type;
}
// clang-format on

RDPDeviceSpecsV1 RDPDeviceSpecsV2::to_v1() const
{
    // Null when `server` holds a `ConnectionFile`, whose address is not known here.
    auto* connection = std::get_if<Connection>(&server);
    if (!connection)
        throw TypeError("RDP connection file is not supported in version 1");
    // A display of 1280 by 720 becomes `monitor_width` 1280 and `monitor_height` 720. `gateway`,
    // `enable_unicode` and `extra_options` have no counterpart and are dropped. The initializers
    // must keep the order in which the members are declared.
    return {
        .host = connection->host,
        .username = connection->username,
        .password = connection->password,
        .domain = connection->domain,
        .enable_auto_reconnect = enable_auto_reconnect,
        .monitor_width = display.width,
        .monitor_height = display.height,
        .bitrate = display.bitrate,
        .shared_folder_path = shared_folder.path,
        .shared_folder_name = shared_folder.alias,
        .port = connection->port,
    };
}

const RecordType& StaticSpecs::record_type()
{
    static const RecordType type = specs_type<StaticSpecs>("StaticSpecs");
    return type;
}

const RecordType& ProxySpecs::record_type()
{
    static const RecordType type = specs_type<ProxySpecs>("ProxySpecs");
    return type;
}

DeviceConstants device_type(const DeviceSpecs& specs)
{
    // Returns the stored member, not a constant of the type. Every alternative of the variant must
    // have a `device_type`, or this does not compile.
    return std::visit([](const auto& content) { return content.device_type; }, specs);
}

}
