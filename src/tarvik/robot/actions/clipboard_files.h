#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"

#include <filesystem>

namespace tarvik {

// Saves the files on the clipboard of the remote machine in a folder here.
struct TransferFilesFromGuestsClipboard : BaseRobotAction<TransferFilesFromGuestsClipboard, "core.device_rdp">
{
    Required<std::filesystem::path> folder_path;
    bool copy = false; // what is marked there first

    std::vector<std::filesystem::path> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Puts a file or folder on the clipboard of the remote machine.
struct TransferFilesToGuestsClipboard : BaseRobotAction<TransferFilesToGuestsClipboard, "core.device_rdp">
{
    Required<std::filesystem::path> file_path;
    bool paste = false;
    bool blocking = false; // only with `paste`, else ValueError
    int timeout = 600;     // seconds

    void check() const;
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

// Waits until the remote machine has received all files.
struct WaitForClipboardFileTransfer : BaseRobotAction<WaitForClipboardFileTransfer, "core.device_rdp">
{
    int timeout = 600; // seconds; 0 = asks once

    void execute(ServiceFactory& services) const; // throws TimeoutError
    static const RecordType& record_type();
};

}
