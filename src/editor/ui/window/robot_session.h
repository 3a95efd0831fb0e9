#pragma once

#include "editor/core/screen/screen_models.h"
#include "editor/core/session/tarvik_service.h"
#include "editor/ui/support/background.h"

#include <QObject>
#include <QTimer>

#include <atomic>
#include <optional>

namespace tarvik::editor {

// The one robot that the window works with, and the picture of its screen. Connecting may take minutes, and a
// robot may hang in every way, so all of it happens in the background.
class RobotSession final : public QObject
{
    Q_OBJECT

public:
    enum class State
    {
        CLOSED,
        OPENING,
        OPEN,
        CLOSING
    };
    using Opener = std::function<std::shared_ptr<TarvikService>(const RunProfile&)>;

    explicit RobotSession(std::shared_ptr<ScreenshotModel> screenshot, Opener opener = TarvikService::open);

    State state() const { return state_; }
    const std::shared_ptr<TarvikService>& service() const { return service_; } // null unless it is open
    std::shared_ptr<CloudClient> cloud_client() const;                         // of that robot; else null
    const RunProfile& profile() const { return profile_; }                     // of the last robot
    bool had_robot() const { return had_robot_; }

    void open(RunProfile profile); // in the place of the former robot
    void close();                  // also one that is still connecting

    bool is_live() const { return is_live_; } // whether the picture follows the screen
    void set_live(bool is_live);

Q_SIGNALS:
    void state_changed();
    void not_opened(std::exception_ptr failure);
    void failed(std::exception_ptr failure); // the robot has ended by itself

private:
    void set_state(State state);
    void end();
    void opened(std::shared_ptr<TarvikService> service);
    void closed();
    void fetch_screen();

    const std::shared_ptr<ScreenshotModel> screenshot_;
    const Opener opener_;
    State state_ = State::CLOSED;
    RunProfile profile_;
    bool had_robot_ = false;
    std::optional<RunProfile> next_; // to connect to when the present robot has gone
    std::shared_ptr<TarvikService> service_;
    std::shared_ptr<std::atomic<bool>> is_given_up_; // the connection that is under way

    bool is_live_ = true;
    QTimer next_fetch_;
    Background working_{this}, fetching_{this};
};

}
