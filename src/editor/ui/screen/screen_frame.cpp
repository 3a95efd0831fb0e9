#include "editor/ui/screen/screen_frame.h"

#include "editor/ui/support/guarded.h"

using namespace tarvik::editor;

ScreenFrame::ScreenFrame(QWidget* parent) : QWidget(parent)
{
    setupUi(this);
    on(action_detect_elements, &QAction::triggered, this, &ScreenFrame::detect_elements);
    on(action_clear_elements, &QAction::triggered, this, &ScreenFrame::clear_elements);
    on(action_control_remote_ui, &QAction::toggled, this, &ScreenFrame::remote_control_toggled);
}

void ScreenFrame::set_scene(ScreenViewScene* scene)
{
    screen_view->setScene(scene);
}

void ScreenFrame::set_running(bool is_locked)
{
    for (QAction* action : {action_detect_elements, action_clear_elements, action_control_remote_ui})
        action->setEnabled(!is_locked);
}

void ScreenFrame::update_detect_action_visibility(bool has_elements)
{
    action_detect_elements->setVisible(!has_elements);
    action_clear_elements->setVisible(has_elements);
}

void ScreenFrame::set_remote_control_visibility(bool is_visible)
{
    action_control_remote_ui->setVisible(is_visible);
}

void ScreenFrame::set_remote_control_state(bool is_on)
{
    action_control_remote_ui->setChecked(is_on);
}

bool ScreenFrame::remote_control_state() const
{
    return action_control_remote_ui->isChecked();
}

#include "moc_screen_frame.cpp"
