#pragma once

#include "editor/core/session/tarvik_service.h"
#include "tarvik/device/device.h"

#include <deque>
#include <functional>
#include <memory>
#include <mutex>

namespace tarvik::editor {

// What the user does with mouse and keyboard on the picture of the robot's screen, on its way to the robot:
// one input after the other, in their order. What comes while a run works with the robot is dropped.
class RemoteInput : public std::enable_shared_from_this<RemoteInput>
{
public:
    using Operation = std::function<void(BaseDevice&)>;

    explicit RemoteInput(std::shared_ptr<TarvikService> service) : service_(std::move(service)) {}

    void send(Operation operation);
    void move_over(const BoundBox& place); // only the last of several that wait

private:
    struct Input
    {
        Operation operation;
        bool is_move = false;
    };

    void add(Input input);
    void work();
    bool take(Input& input); // false: there is none

    const std::shared_ptr<TarvikService> service_;
    std::mutex mutex_; // guards what follows
    std::deque<Input> waiting_;
    bool is_working_ = false;
};

}
