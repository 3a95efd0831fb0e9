/*
 * Translates the specs of a remote desktop into a list of FreeRDP options. OptionList gathers them
 * through overloads of add, one for each kind of spec, and leaves out connection values that are
 * empty. The order matters to apply_options: the server or connection file comes first, and the
 * extra options come last.
 */
#include "tarvik/device/rdp/freerdp_options.h"

#include "tarvik/base/files.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

class OptionList
{
public:
    void add(std::string option) { options_.push_back(std::move(option)); }
    void add_given(const std::string& prefix, const std::string& value)
    {
        if (!value.empty())
            add(prefix + value);
    }

    void add(const RDPDeviceSpecsV2::Connection& connection, const FreerdpConnectionOptions& prefixes)
    {
        // Host "pc" with port 3390 gives "/v:pc:3390". Without a host the port is dropped as well,
        // so an unused gateway adds nothing.
        bool has_port = connection.port && !connection.host.empty();
        add_given(prefixes.connect,
                  has_port ? fmt::format("{}:{}", connection.host, *connection.port) : connection.host);
        add_given(prefixes.username, connection.username);
        add_given(prefixes.password, connection.password);
        add_given(prefixes.domain, connection.domain);
    }

    void add(const RDPDeviceSpecsV2::ConnectionFile& file, const FreerdpConnectionOptions& prefixes)
    {
        // Stands without a prefix, as FreeRDP expects a connection file. weakly_canonical also
        // accepts a path that does not exist, so a missing file does not fail here.
        add(std::filesystem::weakly_canonical(std::filesystem::absolute(expand_home(file.path))).string());
        add_given(prefixes.username, file.username);
        add_given(prefixes.password, file.password);
    }

    void add(const RDPDeviceSpecsV2::SharedFolder& folder)
    {
        if (!folder.path)
            return;
        std::filesystem::path path = *folder.path;
        // With a slash at the end the path has no file name: "/srv/docs/" then takes "docs" from
        // its parent path. An alias goes before this name.
        std::string name = (path.has_filename() ? path : path.parent_path()).filename();
        add(fmt::format("/drive:{},{}", folder.alias.value_or(name), path.string()));
    }

    std::vector<std::string> take() { return std::move(options_); }

private:
    std::vector<std::string> options_;
};

}

std::vector<std::string> freerdp_options_iterator(const RDPDeviceSpecsV2& specs)
{
    OptionList options;
    // The variant's type picks the overload. This call must stay first, because a connection file
    // is recognized only at the front.
    std::visit([&](const auto& server) { options.add(server, SERVER_CONNECTION_OPTIONS); }, specs.server);
    options.add(specs.gateway, GATEWAY_CONNECTION_OPTIONS);
    options.add(specs.shared_folder);
    options.add(fmt::format("/w:{}", specs.display.width));
    options.add(fmt::format("/h:{}", specs.display.height));
    options.add(fmt::format("/bpp:{}", specs.display.bitrate));
    if (specs.enable_auto_reconnect)
        options.add("+auto-reconnect");
    if (specs.enable_unicode)
        options.add("/kbd:unicode:on");
    // Last, so that they can overrule what the specs say: a "/size:" here makes apply_options drop
    // the /w and /h added above.
    for (const std::string& option : specs.extra_options)
        options.add(option);
    return options.take();
}

}
