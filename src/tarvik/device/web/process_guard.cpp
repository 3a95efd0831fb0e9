#include "tarvik/device/web/process_guard.h"

#include "tarvik/ipc/channel.h"

#include <fmt/format.h>
#include <sys/socket.h>

namespace tarvik {

namespace {

constexpr double MAX_END = 10; // seconds

// Reads numbers until the other side is gone. The last one says whom to kill; a negative one is a group.
// Who stops a service sends SIGTERM to all of its processes, and this one still has to clean up.
constexpr const char* SCRIPT = R"(
trap '' HUP INT TERM
while read -r number <&3; do target=$number; done
[ -z "$target" ] || kill -9 "$target"
case $target in
[0-9]*) ;;
*) rm -rf "$0" || { sleep 1; rm -rf "$0"; } ;;
esac)";

}

ProcessGuard::ProcessGuard(const std::filesystem::path& folder)
{
    auto [here, there] = connected_sockets(SOCK_STREAM);
    process_ = std::make_unique<ChildProcess>(ProgramStart{.program = "sh",
                                                           .arguments = {"-c", SCRIPT, folder.string()},
                                                           .title = "tarvik_guard",
                                                           .helper_socket = there.number(),
                                                           .is_silent = true});
    connection_ = std::move(here);
}

void ProcessGuard::kill_group_at_end(int group)
{
    tell(-group);
}

void ProcessGuard::kill_only_at_end(int process)
{
    tell(process);
}

void ProcessGuard::tell(int target)
{
    std::string line = fmt::format("{}\n", target);
    send(connection_.number(), line.data(), line.size(), MSG_NOSIGNAL);
}

bool ProcessGuard::end()
{
    connection_.close();
    if (process_->wait(MAX_END))
        return true;
    process_->kill();
    process_->wait(MAX_END);
    return false;
}

}
