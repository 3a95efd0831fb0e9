#include "tarvik/robot/actions/remote_session.h"

#include "tarvik/robot/actions/masks.h"
#include "tarvik/robot/actions/stream.h"
#include "tarvik/robot/actions/waits.h"
#include "tarvik/search/combinators.h"
#include "tarvik/search/elements.h"

#include <fmt/format.h>

namespace tarvik {

namespace fs = std::filesystem;

namespace {

using SharedFolder = RDPDeviceSpecsV2::SharedFolder;

SharedFolder shared_folder(const DeviceSpecs& specs)
{
    if (auto* flat = std::get_if<RDPDeviceSpecsV1>(&specs))
        return {flat->shared_folder_path, flat->shared_folder_name};
    if (auto* rdp = std::get_if<RDPDeviceSpecsV2>(&specs))
        return rdp->shared_folder;
    return {};
}

fs::path complete(const fs::path& path) // without ".." and without a slash at the end
{
    fs::path normal = fs::absolute(path).lexically_normal();
    return normal.has_filename() ? normal : normal.parent_path();
}

// The path as seen from the folder; nothing when it leads out of it.
std::optional<fs::path> path_inside(const fs::path& folder, const fs::path& path)
{
    fs::path relative = complete(path).lexically_relative(folder);
    if (relative.empty() || *relative.begin() == "..")
        return {};
    return relative == "." ? fs::path() : relative;
}

}

std::optional<fs::path> GetLocalSharedFolder::execute(ServiceFactory& services) const
{
    logger().info("-> Get local shared folder");
    return shared_folder(services.runner_manager()->specs()).path;
}

std::string GetRemoteSharedFolder::execute(ServiceFactory& services) const
{
    logger().info("-> Get remote shared folder");
    const SharedFolder shared = shared_folder(services.runner_manager()->specs());
    if (!shared.path)
        throw RuntimeError("Cannot get shared folder path. Shared folder wasn't initialized.");
    const fs::path folder = complete(*shared.path);
    std::string remote = "\\\\tsclient\\" + shared.alias.value_or(folder.filename().string());
    if (!local_path)
        return remote;

    const fs::path path = folder / *local_path; // a complete path stays itself
    std::optional<fs::path> inside = path_inside(folder, path);
    if (local_path->is_absolute()) {
        if (!fs::exists(path))
            throw FileNotFoundError(fmt::format("File or directory '{}' doesn't exist", path.string()));
        if (!inside)
            throw ValueError(fmt::format("'{}' is not in the shared folder '{}'. Copy it there first.",
                                         path.string(), folder.string()));
    } else if (!inside || !fs::exists(path)) {
        throw FileNotFoundError(
            fmt::format("File or directory '{}' doesn't exist in the shared folder", local_path->string()));
    }
    for (const fs::path& part : *inside)
        remote += "\\" + part.string();
    return remote;
}

SearchTarget WaitUntilReady::default_element()
{
    return And({Text(""), Icon("")});
}

void WaitUntilReady::execute(ServiceFactory& services) const
{
    logger().info("-> Wait until ready");
    AddMaskWindowsTaskbar{.position = position, .mask_group = "__windows_taskbar"}(services);
    SetAsStreamSource{}(services);
    WaitForElements{.elements = {element.value_or(default_element())}, .timeout = timeout}(services);
}

TARVIK_NO_ARGUMENTS(GetLocalSharedFolder)
TARVIK_PLAIN_RECORD(GetRemoteSharedFolder, local_path)
TARVIK_PLAIN_RECORD(WaitUntilReady, element, timeout, position)

}
