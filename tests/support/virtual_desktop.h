/*
 * Gives tests an X server and a clipboard of their own, used through real child processes. A
 * VirtualDesktop has to exist first, because xclip finds the server through DISPLAY. Servers and
 * clipboard owners can also be stopped, to show how a program copes when they don't answer.
 */
#pragma once

#include "support/processes.h"
#include "support/waiting.h"
#include "tarvik/base/errors.h"
#include "tarvik/ipc/channel.h"
#include "tarvik/ipc/child_process.h"

#include <csignal>
#include <cstdlib>
#include <sys/socket.h>
#include <unistd.h>

namespace tarvik {

// An X server without a real screen, on a free display number, that DISPLAY names until its end.
class VirtualDesktop
{
public:
    explicit VirtualDesktop(std::string size = "800x600x24", std::vector<std::string> options = {})
    {
        auto [here, there] = connected_sockets(SOCK_STREAM);
        // With -displayfd the server picks a free number itself and writes it to the socket once
        // it is ready, so the constructor needs no other waiting.
        std::vector<std::string> arguments{
            "-displayfd", std::to_string(HELPER_SOCKET), "-screen", "0", size, "-noreset", "-nolisten",
            "tcp"};
        arguments.insert(arguments.end(), options.begin(), options.end());
        server_ = std::make_unique<ChildProcess>(ProgramStart{"Xvfb", arguments, "", there.number()});
        // While this process held the server's end too, the read below would wait forever if Xvfb
        // ended without a number.
        there.close();
        std::string number;
        // Ends at the line break or when the socket closes: "42" and a line break make DISPLAY
        // ":42".
        for (char sign = 0; read(here.number(), &sign, 1) == 1 && sign != '\n';)
            number += sign;
        setenv("DISPLAY", (":" + number).c_str(), 1);
    }
    ~VirtualDesktop()
    {
        end();
        unsetenv("DISPLAY");
    }

    void hang(bool hangs = true) { kill(server_->id(), hangs ? SIGSTOP : SIGCONT); }
    void end()
    {
        server_->terminate();
        server_->wait(10);
    }

private:
    std::unique_ptr<ChildProcess> server_;
};

// The clipboard as other programs see it.
inline std::string clipboard()
{
    // An owner that hangs would keep xclip waiting, so it is ended after 5 seconds.
    return output_of("timeout 5 xclip -out -selection clipboard");
}

inline void wait_for_clipboard(const std::string& text)
{
    if (!comes_true([&] { return clipboard() == text; }))
        throw TimeoutError("The clipboard holds '" + clipboard() + "', not '" + text + "'");
}

// Another program copied a text, and hangs.
class HangingOwner
{
public:
    HangingOwner()
    {
        // Stopped any earlier, xclip might not own the clipboard yet. The here-document adds the
        // line break.
        wait_for_clipboard("unreachable\n");
        kill(program_.id(), SIGSTOP);
    }
    ~HangingOwner()
    {
        program_.kill();
        program_.wait(10);
    }

private:
    // The exec puts xclip in the place of the shell, and -quiet keeps it in the foreground, so the
    // id belongs to the process that must stop.
    const ChildProcess program_{
        {"sh", {"-c", "exec xclip -quiet -in -selection clipboard 2>/dev/null <<END\nunreachable\nEND"}}};
};

// Another program copies a text.
inline void copy(const std::string& text)
{
    // The text is the format of printf inside single quotes: a backslash and an n become a line
    // break, a percent sign must be doubled and a single quote can't occur. xclip stays behind to
    // serve the clipboard, so its output goes elsewhere and doesn't hold the pipe open.
    output_of("printf '" + text + "' | xclip -in -selection clipboard >/dev/null");
    wait_for_clipboard(text);
}

}
