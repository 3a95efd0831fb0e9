#pragma once

#include "tarvik/ipc/child_process.h"

#include <filesystem>
#include <memory>

namespace tarvik {

// Kills processes and removes their files once this object is gone, or this process, however it ended.
class ProcessGuard
{
public:
    explicit ProcessGuard(const std::filesystem::path& folder);
    ~ProcessGuard() { end(); }

    void kill_group_at_end(int group);  // and removes the folder
    void kill_only_at_end(int process); // and leaves the folder to those who live on
    bool end();                         // whether it could do its work; otherwise it hung, and was killed

private:
    void tell(int target);

    FileDescriptor connection_; // its end is the sign
    std::unique_ptr<ChildProcess> process_;
};

}
