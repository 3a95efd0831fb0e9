// Holds the texts of a desktop robot on the clipboard, where they belong to a running program. When the robot
// ends, however that happens, the text of before comes back, and stays until another program copies
// something.
#include "tarvik/base/error_registry.h"
#include "tarvik/device/desktop/x11_clipboard.h"
#include "tarvik/ipc/channel.h"
#include "tarvik/ipc/child_process.h"

#include <array>
#include <fcntl.h>
#include <iostream>
#include <unistd.h>

namespace tarvik {

namespace {

// Who reads the output of the robot until its end must not wait for this program.
void leave_terminal()
{
    FileDescriptor nowhere(open("/dev/null", O_RDWR));
    dup2(nowhere.number(), STDOUT_FILENO);
    dup2(nowhere.number(), STDERR_FILENO);
}

Value run(X11Clipboard& clipboard, const Value& command)
{
    if (command.is_map()) {
        clipboard.set_text(command["text"].as_text(), command["secret"].as_bool());
        return {};
    }
    if (command.as_text() == "withhold") {
        clipboard.withhold();
        return {};
    }
    return command.as_text() == "readings" ? Value(clipboard.readings()) : Value(clipboard.text());
}

void serve_robot(Channel& robot, X11Clipboard& clipboard)
{
    while (true) {
        clipboard.serve(); // also what came while a command ran
        wait_readable(std::array{robot.descriptor(), clipboard.descriptor()}, std::nullopt);
        if (!is_readable(robot.descriptor()))
            continue;
        auto command = robot.receive();
        if (!command)
            return;
        try {
            robot.send(ValueList{run(clipboard, command->content)});
        } catch (const ConnectionError&) {
            throw;
        } catch (const Error& error) {
            robot.send(ValueList{error_type_of(error).name, error.what()});
        }
    }
}

std::optional<std::string> text_of(X11Clipboard& clipboard)
{
    try {
        return clipboard.text();
    } catch (const TimeoutError&) {
        return std::nullopt;
    }
}

void put_back(X11Clipboard& clipboard, const std::optional<std::string>& former)
{
    clipboard.withhold(false);
    if (former && text_of(clipboard) != former)
        clipboard.set_text(*former, false);
}

void hold_clipboard()
{
    X11Clipboard clipboard;
    auto former = text_of(clipboard);
    {
        Channel robot{FileDescriptor(HELPER_SOCKET)}; // its end tells the robot that the text is back
        try {
            serve_robot(robot, clipboard);
        } catch (const ConnectionError&) {
            // The robot was killed before its answer came. When the desktop is gone instead, the next line
            // fails.
        }
        put_back(clipboard, former);
    }
    int events = clipboard.descriptor();
    for (clipboard.serve(); clipboard.holds_text(); clipboard.serve())
        wait_readable({&events, 1}, std::nullopt);
}

}

}

int main()
{
    if (fcntl(tarvik::HELPER_SOCKET, F_SETFD, FD_CLOEXEC) != 0) {
        std::cerr << "This program is a part of tarvik, which starts it by itself.\n";
        return 2;
    }
    tarvik::leave_terminal();
    try {
        tarvik::hold_clipboard();
        return 0;
    } catch (const tarvik::ConnectionError&) {
        return 0; // the desktop is gone
    }
}
