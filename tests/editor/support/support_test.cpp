/*
 * Exercises guarded signal connections, background jobs and modal questions with a live event
 * loop. Failures collects what the failure reporter is given, and comes() keeps events flowing
 * while a test waits for a job. The background tests force the order of jobs and answers with a
 * promise, a long sleep or the early end of the owner, so that they don't depend on lucky timing.
 */
#include "editor/core/python/background_threads.h"
#include "editor/ui/support/background.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "support/waiting.h"
#include "tarvik/base/errors.h"

#include <QAbstractButton>
#include <QApplication>
#include <QTest>
#include <QTimer>

#include <future>
#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

// Collects the texts of failures during one test. The reporter captures this, so the destructor
// has to take it out before the object is gone.
struct Failures
{
    Failures()
    {
        set_failure_reporter([this](std::exception_ptr failure) {
            try {
                std::rethrow_exception(failure);
            } catch (const std::exception& error) {
                texts.push_back(error.what());
            }
        });
    }
    ~Failures() { set_failure_reporter({}); }

    std::vector<std::string> texts;
};

class Listener : public QObject
{
public:
    void named(const QString& name) { names.push_back(name.toStdString()); }
    void refuse() { throw ValueError("no such name"); }

    std::vector<std::string> names;
};

TEST(Connections, ReportWhatFailsAndGoOn)
{
    Failures failures;
    QObject sender;
    Listener listener;
    // Qt calls slots in the order they were connected. The one that throws goes first, as only
    // then do the other two show that the signal went on.
    on(&sender, &QObject::objectNameChanged, &listener, &Listener::refuse);
    on(&sender, &QObject::objectNameChanged, &listener, &Listener::named);
    on(&sender, &QObject::objectNameChanged, &listener, [&] { listener.names.push_back("again"); });
    sender.setObjectName("Anna");
    EXPECT_THAT(listener.names, testing::ElementsAre("Anna", "again"));
    EXPECT_THAT(failures.texts, testing::ElementsAre("no such name"));
}

// Handles pending events before each look at the condition, since one that depends on an event
// could never come true while this thread merely waits.
bool comes(const std::function<bool()>& condition)
{
    return comes_true([&] {
        QCoreApplication::processEvents();
        return condition();
    });
}

TEST(BackgroundWork, AnswersOnlyTheNewestQuestion)
{
    Failures failures;
    QObject owner;
    Background background(&owner);
    std::vector<std::string> answers;
    auto keep = [&](std::string answer) { answers.push_back(answer); };
    // Holds the first job back until the second has answered, so "old" is certain to be outdated
    // when it comes.
    std::promise<void> is_released;
    // share() makes the future copyable and with it the lambda. The comma waits first and then
    // yields the string.
    background.run(
        [released = is_released.get_future().share()] { return released.wait(), std::string("old"); }, keep);
    background.run([] { return std::string("new"); }, keep);
    // Comes true while the first job is still waiting in its thread, so only the newest one counts
    // as running.
    EXPECT_TRUE(comes([&] { return !background.is_running(); }));
    is_released.set_value();
    background.run([]() -> std::string { throw ValueError("nothing there"); }, keep);
    EXPECT_TRUE(comes([&] { return !background.is_running(); }));
    EXPECT_THAT(answers, testing::ElementsAre("new"));
    EXPECT_THAT(failures.texts, testing::ElementsAre("nothing there"));
}

TEST(BackgroundWork, StopsAtAPauseWhenNobodyWaits)
{
    QObject owner;
    Background background(&owner, Background::STOPS);
    std::atomic<int> attempts = 0;
    background.run(
        [&] {
            // The loop has no exit of its own. Dropping the work must end the job from within the
            // sleep; a sleep that just returned early would raise attempts to 2.
            for (;; tarvik_sleep(3600)) // as between two attempts to reach a server
                ++attempts;
        },
        [] {});
    EXPECT_TRUE(comes([&] { return attempts > 0; }));
    background.drop();
    // Half a minute in milliseconds, far less than the hour the job would sleep.
    EXPECT_TRUE(background_threads().waitForDone(30'000));
    EXPECT_EQ(attempts, 1);
}

TEST(BackgroundWork, ForgetsWhoIsGone)
{
    auto owner = std::make_unique<QObject>();
    auto background = std::make_unique<Background>(owner.get());
    std::atomic<bool> is_done = false, is_told = false;
    background->run([&] { is_done = true; }, [&] { is_told = true; });
    background.reset();
    owner.reset();
    EXPECT_TRUE(comes([&] { return is_done.load(); }));
    background_threads().waitForDone();
    // The job has ended by now, so an answer that was still queued would be delivered here and be
    // noticed.
    QCoreApplication::processEvents();
    EXPECT_FALSE(is_told);
}

TEST(Questions, TellWhoLeavesThemFromWhoRefuses)
{
    const auto answer = [](bool can_wait, const std::function<void(QWidget&)>& gesture) {
        // Runs once the question has its own event loop going. Capturing by reference works
        // because ask() doesn't return before the gesture has closed the box.
        QTimer::singleShot(0, [&] { gesture(*QApplication::activeModalWidget()); });
        return questions().ask(nullptr, {.title = "Restore?", .text = "Really?", .can_wait = can_wait});
    };
    const auto escape = [](QWidget& box) { QTest::keyClick(&box, Qt::Key_Escape); };
    // Escape and closing the window leave the question open if it can wait; where it can't, as in
    // the last case, Escape counts as No.
    EXPECT_EQ(answer(true, escape), QMessageBox::Cancel);
    EXPECT_EQ(answer(true, &QWidget::close), QMessageBox::Cancel);
    const auto refuse = [](QWidget& box) { static_cast<QMessageBox&>(box).button(QMessageBox::No)->click(); };
    EXPECT_EQ(answer(true, refuse), QMessageBox::No);
    EXPECT_EQ(answer(false, escape), QMessageBox::No);
}

}
}
