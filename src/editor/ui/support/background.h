#pragma once

#include "editor/core/python/background_threads.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/sleep.h"

#include <QObject>
#include <QPointer>

#include <functional>
#include <memory>
#include <stop_token>
#include <utility>

namespace tarvik::editor {

// Work that would hold up the window runs on the thread pool. Its answer comes back through the event loop,
// but only for the newest request, and only while the owner lives:
//
//   profiles_.run([folder] { return read_profiles(folder); }, [this](Profiles found) { show(found); });
//
class Background
{
public:
    // What becomes of work whose answer nobody waits for any more. To stop means at its next pause, as
    // between two attempts to reach a server, and is for work that changes nothing.
    enum Outdated
    {
        GOES_ON,
        STOPS,
    };
    explicit Background(QObject* owner, Outdated outdated = GOES_ON) : owner_(owner), outdated_(outdated) {}
    ~Background() { drop(); }
    Background(const Background&) = delete;
    Background& operator=(const Background&) = delete;

    using OnFailure = std::function<void(std::exception_ptr)>;

    // `work` owns all that it uses, since it may outlive the owner.
    template <class Work, class OnResult>
    void run(Work work, OnResult on_result, OnFailure on_failure = report_failure)
    {
        drop();
        const int number = *newest_;
        stop_ = std::stop_source();
        is_running_ = true;
        auto answer = [this, owner = owner_, newest = newest_, number](auto handle) {
            post([this, owner, newest, number, handle = std::move(handle)]() mutable {
                if (!owner || *newest != number)
                    return;
                is_running_ = false;
                guarded(handle);
            });
        };
        background_threads().start(
            [work = std::move(work), on_result = std::move(on_result), on_failure, answer,
             pause = outdated_ == STOPS ? sleep_until(stop_.get_token()) : SleepFunction()]() mutable {
                const ScopedSleep interruptible(std::move(pause));
                try {
                    if constexpr (std::is_void_v<std::invoke_result_t<Work>>) {
                        work();
                        answer(std::move(on_result));
                    } else
                        answer([result = std::make_shared<std::invoke_result_t<Work>>(work()),
                                on_result]() mutable { on_result(std::move(*result)); });
                } catch (...) {
                    answer([on_failure, failure = std::current_exception()] { on_failure(failure); });
                }
            });
    }

    // What the work calls to tell what it has so far. The handler hears all of it while the owner lives, also
    // from work whose answer was dropped.
    template <class Told>
    std::function<void(const Told&)> telling(std::function<void(const Told&)> handler)
    {
        return [owner = owner_, handler = std::move(handler)](const Told& told) {
            post([owner, handler, told] {
                if (owner)
                    guarded([&] { handler(told); });
            });
        };
    }

    void drop() // no answer to what runs now
    {
        ++*newest_;
        is_running_ = false;
        stop_.request_stop();
    }
    bool is_running() const { return is_running_; }

private:
    static void post(std::function<void()> handler);        // to the thread of the widgets
    static SleepFunction sleep_until(std::stop_token stop); // which throws then

    QPointer<QObject> owner_;
    const Outdated outdated_;
    std::stop_source stop_;
    std::shared_ptr<int> newest_ = std::make_shared<int>(0); // only the thread of the widgets looks at it
    bool is_running_ = false;
};

}
