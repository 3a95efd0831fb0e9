#pragma once

#include "editor/core/python/reference.h"
#include "editor/core/session/profile.h"
#include "tarvik/base/errors.h"
#include "tarvik/robot/robots.h"

#include <functional>
#include <memory>
#include <semaphore>
#include <string>

namespace tarvik::editor {

// A remote desktop that can't be reached: the message is for the user, the detail for whoever helps them.
class RDPConnectionError : public virtual ConnectionError
{
public:
    explicit RDPConnectionError(std::string detail);
    const std::string& detail() const { return detail_; }
    const std::string& fingerprint() const { return fingerprint_; } // of a certificate that can be trusted

private:
    const std::string detail_, fingerprint_;
};

// Who runs a scenario hears of what its robot does, on the thread of the run.
struct RunWatch
{
    std::function<void()> waits = [] {}; // ten times a second; may throw, which ends the wait
    std::function<void()> begins_input = [] {};
};

// The robot that the editor works with; there is at most one. Runs and single inputs take turns: who works
// with it holds its permit.
class TarvikService
{
public:
    // Starts the robot and waits for its first picture, which may take minutes: not on the GUI thread.
    static std::shared_ptr<TarvikService> open(const RunProfile& profile);
    explicit TarvikService(std::shared_ptr<DynamicRobot> robot, RobotType type);
    ~TarvikService();

    RobotType robot_type() const { return type_; }
    const std::shared_ptr<DynamicRobot>& robot() const { return robot_; }

    PyRef create_runner_robot(RunWatch watch) const; // for one run, as scripts see it

    bool try_lock() { return permit_.try_acquire(); }
    void lock() { permit_.acquire(); }
    void unlock() { permit_.release(); }

    void close();

private:
    const std::shared_ptr<DynamicRobot> robot_;
    const RobotType type_;
    std::binary_semaphore permit_{1};
};

// The driver that the user named, else that of the configuration, else the first on PATH. Throws
// FileNotFoundError "Chromedriver not found".
std::filesystem::path find_chromedriver(const std::optional<std::string>& user_path);

}
