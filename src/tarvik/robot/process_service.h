#pragma once

#include "tarvik/actions/arguments.h"
#include "tarvik/ipc/child_process.h"
#include "tarvik/services/service.h"

#include <memory>
#include <mutex>
#include <vector>

namespace tarvik {

std::string text_form(const std::vector<MaybeSecret>& arguments); // ['--user', Secret('********')]

// The programs that a robot starts on this machine.
class ProcessService : public BaseService
{
public:
    explicit ProcessService(std::string robot_id) : BaseService("services", std::move(robot_id)) {}

    // Without a shell; gives the process's number. FileNotFoundError for an unknown program.
    int start(const std::string& program, const std::vector<MaybeSecret>& arguments, bool keep_alive);
    void check(int process);     // RuntimeError when it has ended with a failure
    void terminate(int process); // asks it to end and does not wait; KeyError when it was not started here
    void close() override;       // terminates what is not to be kept alive

private:
    struct Started
    {
        std::string command; // for the log
        int id;
        std::shared_ptr<ChildProcess> process; // nothing once its end was noticed
        bool keep_alive;
    };
    void terminate(const Started& started) const;
    void release_ended();

    std::mutex mutex_;
    std::vector<Started> started_;
};

}
