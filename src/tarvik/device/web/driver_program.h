#pragma once

#include "tarvik/device/web/process_guard.h"
#include "tarvik/ipc/free_port.h"

#include <filesystem>
#include <string>

namespace tarvik {

// The program that works a browser, such as chromedriver, on a free port of this machine. With this object or
// this process ends all that it started: the browser with its family and its temporary files.
class DriverProgram
{
public:
    explicit DriverProgram(const std::string& program); // ready for commands
    ~DriverProgram();

    std::string url() const;
    void spare_browser(); // it stays open when the program ends

private:
    void wait_until_ready() const;
    void collect_browser() const;

    const std::string program_;
    const FreePort port_;
    const std::filesystem::path folder_;
    ProcessGuard guard_;
    const ChildProcess process_;
    bool is_browser_spared_ = false;
};

}
