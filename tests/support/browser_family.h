#pragma once

#include "support/waiting.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

namespace tarvik {

// Sees what the browsers that start during its life leave behind, as processes and as files.
class BrowserFamily
{
public:
    BrowserFamily()
    {
        char name[] = "/tmp/tarvik-test-XXXXXX";
        folder_ = mkdtemp(name);
        setenv("TMPDIR", name, 1);
    }
    ~BrowserFamily()
    {
        unsetenv("TMPDIR");
        std::error_code ignored;
        std::filesystem::remove_all(folder_, ignored);
    }
    BrowserFamily(const BrowserFamily&) = delete;
    BrowserFamily& operator=(const BrowserFamily&) = delete;

    // Driver and browser, without those who watch over them.
    std::vector<int> members() const { return processes_in(folder_ / "tarvik-web-"); }
    std::vector<int> members_and_guards() const { return processes_in(folder_); }
    // A process that was told to end needs a moment to do so.
    bool is_gone() const
    {
        return comes_true(
            [this] { return members_and_guards().empty() && std::filesystem::is_empty(folder_); });
    }

private:
    // By the start of their folder for temporary files.
    static std::vector<int> processes_in(const std::filesystem::path& start)
    {
        std::vector<int> found;
        for (const auto& entry : std::filesystem::directory_iterator("/proc")) {
            std::ifstream file(entry.path() / "environ");
            std::string environment{std::istreambuf_iterator(file), {}};
            if (environment.find("TMPDIR=" + start.string()) != std::string::npos)
                found.push_back(std::stoi(entry.path().filename()));
        }
        return found;
    }

    std::filesystem::path folder_;
};

}
