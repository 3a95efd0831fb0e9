#include "editor/ui/window/run_saver.h"

namespace tarvik::editor {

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
        save_next();
}

void RunSaver::save_next()
{
    saving_.run(
        waiting_.front(),
        [this] {
            waiting_.pop_front();
            has_failed_ = false;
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
