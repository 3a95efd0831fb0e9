#pragma once

#include "support/support_folder.h"
#include "support/temporary_folder.h"
#include "support/waiting.h"
#include "tarvik/base/files.h"
#include "tarvik/ipc/child_process.h"

#include <algorithm>
#include <csignal>

namespace tarvik {

// The window of tests/support/desktop_window.py at the desktop's upper left corner, 400 x 200 pixels, or that
// of another script which tells its events in the same way.
class DesktopWindow
{
public:
    explicit DesktopWindow(const char* script = "desktop_window.py")
        : program_({"/usr/bin/python3", {support_folder() / script, log_.string()}, "", -1})
    {
        gets("ready");
    }
    ~DesktopWindow()
    {
        program_.kill();
        program_.wait(10);
    }

    // Every event since the last call of `forget`: "press a", "down 1 20 30", "text Hello"...
    std::vector<std::string> events() const
    {
        std::vector<std::string> lines =
            split(std::filesystem::exists(log_) ? read_file(log_).substr(forgotten_) : "", "\n");
        lines.pop_back();
        return lines;
    }
    void forget() { forgotten_ = std::filesystem::file_size(log_); }

    bool gets(const std::string& event) const
    {
        return comes_true([&] { return std::ranges::count(events(), event) > 0; });
    }

    void stop() { kill(program_.id(), SIGSTOP); } // it seems busy
    void go_on() { kill(program_.id(), SIGCONT); }

private:
    const TemporaryFolder folder_;
    const std::filesystem::path log_ = folder_.path() / "events";
    std::uintmax_t forgotten_ = 0;
    ChildProcess program_;
};

}
