/*
 * Measures events as they pass through notify, and logs those that take longer than NOTICEABLE.
 * Events sent while another is handled count as part of it, unless they run in a nested event
 * loop.
 */
#include "editor/ui/support/watched_application.h"

#include "editor/core/log/editor_log.h"

#include <QElapsedTimer>
#include <QThread>

#include <ctime>
#include <fmt/format.h>
#include <utility>

namespace tarvik::editor {

namespace {

constexpr qint64 NOTICEABLE = 50; // ms

}

double worked_ms()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1e3 * static_cast<double>(time.tv_sec) + 1e-6 * static_cast<double>(time.tv_nsec);
}

bool WatchedApplication::notify(QObject* receiver, QEvent* event)
{
    const int level = QThread::currentThread() == thread() ? thread()->loopLevel() : -1;
    if (level <= level_) // part of an event that is measured, or of another thread
        return QApplication::notify(receiver, event);

    const int outer_level = std::exchange(level_, level);
    has_opened_loop_ = false;
    const char* name = receiver->metaObject()->className(); // while it is there
    const int type = event->type();
    const double start = worked_ms();
    QElapsedTimer time;
    time.start();
    const bool result = QApplication::notify(receiver, event);
    level_ = outer_level;
    if (!has_opened_loop_) {
        // The maximum counts processor time, while the log goes by elapsed time and so includes
        // waiting.
        longest_work_ = std::max(longest_work_, worked_ms() - start);
        if (time.elapsed() > NOTICEABLE)
            get_editor_logger("ui").debug(fmt::format("The window stood still for {} ms, by event {} of {}",
                                                      time.elapsed(), type, name));
    }
    // Tells the outer event that a loop ran inside it. A dialog's event at level 2 sets this for
    // the one at level 1, which then goes unmeasured.
    has_opened_loop_ = outer_level >= 0;
    return result;
}

}
