/*
 * Queues inputs and hands them to the robot's device one by one on a background thread. add
 * appends an input and starts work if no worker is active; work goes on until take finds the queue
 * empty, and needs the service's permit for each input.
 */
#include "editor/core/session/remote_input.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/python/background_threads.h"
#include "tarvik/robot/service_factory.h"

namespace tarvik::editor {

void RemoteInput::send(Operation operation)
{
    add({std::move(operation)});
}

void RemoteInput::move_over(const BoundBox& place)
{
    add({[place](BaseDevice& device) { device.move_over(place, 0, 0); }, true});
}

void RemoteInput::add(Input input)
{
    std::lock_guard lock(mutex_);
    // Moves A and B followed by a click leave B and the click; a click between the two moves keeps
    // both.
    if (input.is_move && !waiting_.empty() && waiting_.back().is_move)
        waiting_.pop_back();
    waiting_.push_back(std::move(input));
    if (!std::exchange(is_working_, true))
        background_threads().start([self = shared_from_this()] { self->work(); });
}

bool RemoteInput::take(Input& input)
{
    std::lock_guard lock(mutex_);
    // Cleared under the mutex that add holds, so an input that comes later starts a new worker
    // instead of relying on one that is leaving.
    is_working_ = !waiting_.empty();
    if (is_working_) {
        input = std::move(waiting_.front());
        waiting_.pop_front();
    }
    return is_working_;
}

void RemoteInput::work()
{
    for (Input input; take(input);) {
        if (!service_->try_lock())
            continue;
        try {
            input.operation(*service_->robot()->ser_fact()->device_service());
        } catch (const std::exception& error) {
            get_editor_logger("input").warning(std::string("The robot took no input: ") + error.what());
        }
        service_->unlock();
    }
}

}
