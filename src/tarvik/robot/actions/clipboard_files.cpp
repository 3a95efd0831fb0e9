#include "tarvik/robot/actions/clipboard_files.h"

#include "tarvik/base/sleep.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik {

std::vector<std::filesystem::path> TransferFilesFromGuestsClipboard::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Transfer files from guest's clipboard to '{}', copy={}",
                              folder_path.get().string(), printed(copy)));
    auto device = services.device_service();
    if (copy) {
        device->hot_key(BaseKey::LEFT_CONTROL + BaseKey::KEY_C);
        tarvik_sleep(0.1);
    }
    std::vector<std::filesystem::path> files = device->transfer_files_from_guests_clipboard(folder_path);
    if (files.empty())
        logger().warning("No files were transferred from guest's clipboard.");
    logger().debug("[result] transfer_files_from_guests_clipboard", {.data = files});
    return files;
}

void TransferFilesToGuestsClipboard::check() const
{
    if (blocking && !paste)
        throw ValueError("Invalid value combination of 'paste' & 'blocking' arguments. If 'blocking' is "
                         "True, also 'paste' must be True");
}

void TransferFilesToGuestsClipboard::execute(ServiceFactory& services) const
{
    logger().info(fmt::format("-> Transfer '{}' to guest's clipboard, paste={}", file_path.get().string(),
                              printed(paste)));
    auto device = services.device_service();
    device->transfer_files_to_guests_clipboard(file_path);
    if (paste)
        device->hot_key(BaseKey::LEFT_CONTROL + BaseKey::KEY_V);
    if (blocking)
        WaitForClipboardFileTransfer{.timeout = timeout}(services);
}

void WaitForClipboardFileTransfer::execute(ServiceFactory& services) const
{
    constexpr int LONGEST_PAUSE = 20; // seconds
    logger().info(fmt::format("-> Wait for file transfer {}", timeout));
    auto device = services.device_service();
    const double start = monotonic_time();
    for (int pause = 1; !device->get_clipboard_transfer_finished(); ++pause) {
        if (monotonic_time() - start >= timeout)
            throw TimeoutError(fmt::format(
                "File transfer didn't finish after {} seconds. Either too large of a file(s) transferred to "
                "client or a GUIprompt is displayed on client and waiting for further instructions.",
                timeout));
        tarvik_sleep(std::min(pause, LONGEST_PAUSE));
    }
}

TARVIK_PLAIN_RECORD(TransferFilesFromGuestsClipboard, folder_path, copy)
TARVIK_PLAIN_RECORD(TransferFilesToGuestsClipboard, file_path, paste, blocking, timeout)
TARVIK_PLAIN_RECORD(WaitForClipboardFileTransfer, timeout)

}
