#include "editor/ui/window/run_saver.h"

#include "editor/core/log/editor_log.h"

namespace tarvik::editor {

constexpr std::size_t MOST_WAITING = 50; // they hold their pictures in memory

RunSaver::RunSaver(std::chrono::milliseconds pause)
{
    next_attempt_.setSingleShot(true);
    next_attempt_.setInterval(pause);
    on(&next_attempt_, &QTimer::timeout, this, &RunSaver::save_next);
}

void RunSaver::save(std::function<void()> write)
{
    waiting_.push_back(std::move(write));
    if (waiting_.size() == 1)
        return save_next();
    if (waiting_.size() > MOST_WAITING) {
        waiting_.erase(waiting_.begin() + 1); // the first one may be being written
        get_editor_logger("main").error("The oldest run that could not be saved is given up");
    }
}

void RunSaver::save_next()
{
    saving_.run(
        waiting_.front(),
        [this] {
            waiting_.pop_front();
            if (std::exchange(has_failed_, false))
                get_editor_logger("main").info("The run that could not be saved has been saved now");
            if (!waiting_.empty())
                save_next();
            Q_EMIT saved();
        },
        [this](std::exception_ptr failure) { on_failure(failure); });
}

// Told once, however often it fails.
void RunSaver::on_failure(std::exception_ptr failure)
{
    next_attempt_.start();
    if (!std::exchange(has_failed_, true))
        report_failure(failure);
}

}

#include "moc_run_saver.cpp"
