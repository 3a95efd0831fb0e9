/*
 * Queues handlers for the application's thread, and builds the pause that ends in an exception
 * once its work is told to stop.
 */
#include "editor/ui/support/background.h"

#include <QCoreApplication>

#include <condition_variable>
#include <mutex>

namespace tarvik::editor {

void Background::post(std::function<void()> handler)
{
    if (QObject* application = QCoreApplication::instance())
        QMetaObject::invokeMethod(application, std::move(handler), Qt::QueuedConnection);
}

SleepFunction Background::sleep_until(std::stop_token stop)
{
    return [stop](double seconds) {
        struct NobodyWaits // no failure, so that no work mends it with a further attempt
        {
        };
        std::mutex mutex;
        std::unique_lock lock(mutex);
        // Nothing notifies this local condition, so the wait lasts for the full time unless a stop
        // is requested.
        std::condition_variable_any().wait_for(lock, stop, std::chrono::duration<double>(seconds),
                                               [] { return false; });
        if (stop.stop_requested())
            throw NobodyWaits();
    };
}

}
