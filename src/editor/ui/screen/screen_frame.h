#pragma once

#include "editor/ui/screen/screen_scene.h"
#include "ui_screen_frame.h"

#include <QTimer>
#include <QWidget>

namespace tarvik::editor {

class LoadingOverlay;

// The robot's screen below its tool bar.
class ScreenFrame : public QWidget, public Ui_ScreenFrame
{
    Q_OBJECT

public:
    explicit ScreenFrame(QWidget* parent = nullptr);

    void set_scene(ScreenViewScene* scene); // null: none

    void set_running(bool is_locked); // while blocks run, or one is edited
    void update_detect_action_visibility(bool has_elements);
    void set_detecting(bool is_detecting); // tells what it waits for when that takes long
    void set_remote_control_visibility(bool is_visible);
    void set_remote_control_state(bool is_on);
    bool remote_control_state() const;

Q_SIGNALS:
    void detect_elements();
    void clear_elements();
    void remote_control_toggled(bool is_on);

protected:
    void changeEvent(QEvent* event) override;

private:
    void update_remote_control_tooltip();

    LoadingOverlay* const waiting_;
    QTimer patience_;
    bool is_detecting_ = false;
};

}
