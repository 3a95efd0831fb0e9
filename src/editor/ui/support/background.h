#pragma once

#include "editor/ui/support/guarded.h"

#include <QObject>
#include <QPointer>
#include <QThreadPool>

#ifndef Q_MOC_RUN
#include <functional>
#include <memory>
#include <utility>
#endif

namespace tarvik::editor {

// Work that would hold up the window runs on the thread pool. Its answer comes back through the event loop,
// but only for the newest request, and only while the owner lives:
//
//   profiles_.run([folder] { return read_profiles(folder); }, [this](Profiles found) { show(found); });
//
class Background
{
public:
    explicit Background(QObject* owner) : owner_(owner) {}
    ~Background() { drop(); }
    Background(const Background&) = delete;
    Background& operator=(const Background&) = delete;

    using OnFailure = std::function<void(std::exception_ptr)>;

    // `work` owns all that it uses, since it may outlive the owner.
    template <class Work, class OnResult>
    void run(Work work, OnResult on_result, OnFailure on_failure = report_failure)
    {
        auto number = ++*newest_;
        is_running_ = true;
        auto answer = [this, owner = owner_, newest = newest_, number](auto handle) {
            post([this, owner, newest, number, handle = std::move(handle)]() mutable {
                if (!owner || *newest != number)
                    return;
                is_running_ = false;
                guarded(handle);
            });
        };
        QThreadPool::globalInstance()->start(
            [work = std::move(work), on_result = std::move(on_result), on_failure, answer]() mutable {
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

    void drop() { ++*newest_, is_running_ = false; } // no answer to what runs now
    bool is_running() const { return is_running_; }

private:
    static void post(std::function<void()> handler); // to the thread of the widgets

    QPointer<QObject> owner_;
    std::shared_ptr<int> newest_ = std::make_shared<int>(0); // only the thread of the widgets looks at it
    bool is_running_ = false;
};

}
