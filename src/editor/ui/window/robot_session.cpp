#include "editor/ui/window/robot_session.h"

#include "editor/core/run/action_context.h"
#include "editor/core/screen/detection.h"
#include "editor/ui/support/guarded.h"
#include "tarvik/base/sleep.h"
#include "tarvik/robot/service_factory.h"

#include <thread>

namespace tarvik::editor {

namespace {

using namespace std::chrono_literals;

constexpr auto SLICE = 50ms, BETWEEN_FETCHES = 25ms;
constexpr std::chrono::milliseconds AFTER_NO_SCREEN = 1s; // of a browser that was closed, for one
constexpr auto LONGEST_OPERATION = 5s;                    // that the end of a robot waits for

// For whoever connects: its waits end when it is given up.
SleepFunction sleep_unless(std::shared_ptr<std::atomic<bool>> is_given_up)
{
    return [is_given_up](double seconds) {
        for (std::chrono::duration<double> rest(seconds); !*is_given_up; rest -= SLICE) {
            if (rest <= SLICE)
                return std::this_thread::sleep_for(rest);
            std::this_thread::sleep_for(SLICE);
        }
        throw StopThreadExecution();
    };
}

void close_service(TarvikService& service)
{
    for (auto waited = 0ms; !service.try_lock() && waited < LONGEST_OPERATION; waited += SLICE)
        std::this_thread::sleep_for(SLICE);
    service.close(); // which also ends what still works with it
}

}

RobotSession::RobotSession(std::shared_ptr<ScreenshotModel> screenshot, Opener opener)
    : screenshot_(std::move(screenshot)), opener_(std::move(opener))
{
    next_fetch_.setSingleShot(true);
    on(&next_fetch_, &QTimer::timeout, this, &RobotSession::fetch_screen);
}

void RobotSession::set_state(State state)
{
    state_ = state;
    Q_EMIT state_changed();
}

void RobotSession::open(RunProfile profile)
{
    if (state_ != State::CLOSED) {
        next_ = std::move(profile);
        return end();
    }
    profile_ = std::move(profile);
    had_robot_ = true;
    is_given_up_ = std::make_shared<std::atomic<bool>>(false);
    working_.run(
        [profile = profile_, opener = opener_,
         is_given_up = is_given_up_]() -> std::shared_ptr<TarvikService> {
            ScopedSleep interruptible(sleep_unless(is_given_up));
            return opener(profile);
        },
        [this](std::shared_ptr<TarvikService> service) { opened(std::move(service)); },
        [this](std::exception_ptr failure) {
            const bool is_wanted = state_ == State::OPENING;
            closed();
            if (is_wanted)
                Q_EMIT not_opened(failure);
        });
    set_state(State::OPENING);
}

void RobotSession::opened(std::shared_ptr<TarvikService> service)
{
    const bool is_wanted = state_ == State::OPENING;
    service_ = std::move(service);
    state_ = State::OPEN;
    if (!is_wanted)
        return end();
    is_live_ = true;
    screenshot_->forget(); // of the last robot, whose screen may have looked the same
    next_fetch_.start(BETWEEN_FETCHES);
    Q_EMIT state_changed();
}

void RobotSession::close()
{
    next_.reset();
    end();
}

void RobotSession::end()
{
    if (state_ == State::OPENING) {
        *is_given_up_ = true;
        set_state(State::CLOSING);
    }
    if (state_ != State::OPEN)
        return;
    next_fetch_.stop();
    fetching_.drop();
    working_.run([service = std::exchange(service_, nullptr)] { close_service(*service); },
                 [this] { closed(); },
                 [this](std::exception_ptr failure) {
                     closed();
                     report_failure(failure);
                 });
    set_state(State::CLOSING);
}

void RobotSession::closed()
{
    set_state(State::CLOSED);
    if (auto next = std::exchange(next_, {}))
        open(std::move(*next));
}

std::shared_ptr<CloudClient> RobotSession::cloud_client() const
{
    return service_ ? service_->robot()->ser_fact()->cloud_client() : nullptr;
}

void RobotSession::set_live(bool is_live)
{
    is_live_ = is_live;
    if (is_live_ && service_ && !fetching_.is_running())
        next_fetch_.start(BETWEEN_FETCHES);
}

// One at a time, and a short while after the last. A new picture may be two minutes in coming.
void RobotSession::fetch_screen()
{
    if (!is_live_ || !service_)
        return;
    fetching_.run(
        [collector = service_->robot()->ser_fact()->image_collector_service(), screenshot = screenshot_] {
            return ScreenshotUpdater(collector, screenshot).update_image();
        },
        [this](bool is_new) {
            if (is_live_)
                next_fetch_.start(is_new ? BETWEEN_FETCHES : AFTER_NO_SCREEN);
        },
        [this](std::exception_ptr failure) {
            close();
            Q_EMIT failed(failure);
        });
}

}

#include "moc_robot_session.cpp"
