#pragma once

#include <QGraphicsScene>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/run/action_events.h"
#include "editor/core/screen/screen_models.h"
#include "editor/core/session/profile.h"
#endif

// The robot's screen with what was found on it. Users add blocks from here.
class ScreenViewScene : public QGraphicsScene
{
    Q_OBJECT

public:
    explicit ScreenViewScene(QObject* parent = nullptr) : QGraphicsScene(parent) {}

    void set_model(tarvik::editor::ScreenSceneModel) {}
    void set_robot_type(tarvik::editor::RobotType) {} // which blocks are offered
    void clear_screen() {}

    // Adds a block, for the element below the mouse pointer if it works on one.
    void shortcut_create_action(const tarvik::editor::BlockType& action_class)
    {
        Q_EMIT action_event_signal(tarvik::editor::CreateEventData{.action_class = &action_class});
    }

Q_SIGNALS:
    void action_event_signal(const tarvik::editor::ActionEvent& event);
};
