#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"

#include <filesystem>

namespace tarvik {

// The folder of this machine that the remote one sees; nothing when there is none.
struct GetLocalSharedFolder : BaseRobotAction<GetLocalSharedFolder, "core.device_rdp">
{
    std::optional<std::filesystem::path> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// The shared folder, or a file in it, as the remote machine names it: \\tsclient\share\file.txt
struct GetRemoteSharedFolder : BaseRobotAction<GetRemoteSharedFolder, "core.device_rdp">
{
    std::optional<std::filesystem::path> local_path; // complete, or as seen from the shared folder

    std::string execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Waits until a fresh session shows its desktop. The task bar stays masked for the life of the robot.
struct WaitUntilReady : BaseRobotAction<WaitUntilReady, "core.device_rdp">
{
    std::optional<SearchTarget> element = default_element(); // nothing = the default, too
    int timeout = 120;                                       // seconds
    std::string position = "bottom";                         // of the task bar

    static SearchTarget default_element(); // any text and any icon
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
