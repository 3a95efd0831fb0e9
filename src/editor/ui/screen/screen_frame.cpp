/*
 * Joins the tool bar to the screen view and to whoever runs the recognition. Zoom and box actions
 * go straight to screen_view, while detection, clearing and remote control leave as signals, and
 * callers report the resulting state through the setters. While detection is on, a single-shot
 * timer holds back the waiting overlay, so that a quick answer doesn't make it flash up.
 */
#include "editor/ui/screen/screen_frame.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/loading_widgets.h"

#include <QEvent>

namespace tarvik::editor {

ScreenFrame::ScreenFrame(QWidget* parent) : QWidget(parent), waiting_(new LoadingOverlay({}, this))
{
    // Creates the actions and screen_view, so it must come before the lines that use them.
    setupUi(this);
    constexpr int PATIENCE = 4000; // ms
    patience_.setSingleShot(true);
    patience_.setInterval(PATIENCE);
    on(&patience_, &QTimer::timeout, this, [this] {
        // Built when the timer fires, so that it has the present language and the present text of
        // the action it names.
        waiting_->set_text(fill(T("ScreenFrame", "Still waiting for the recognition server. '{}' ends this."),
                                {action_clear_elements->text()}));
        waiting_->start();
        // A frame 800 wide and an overlay 200 wide give x = 300. raise() then puts the overlay
        // above its siblings, the screen view among them.
        waiting_->move((width() - waiting_->width()) / 2, (height() - waiting_->height()) / 2);
        waiting_->raise();
    });
    apply_themed_icons({{action_detect_elements, Rc_IconsPaths::SEARCH},
                        {action_clear_elements, Rc_IconsPaths::RUBBER},
                        {action_zoom_in, Rc_IconsPaths::ZOOM_IN},
                        {action_zoom_out, Rc_IconsPaths::ZOOM_OUT},
                        {action_fit_to_view, Rc_IconsPaths::FIT_TO_SCREEN},
                        {action_add_new_box, Rc_IconsPaths::TAB_NEW},
                        {action_show_hidden_boxes, Rc_IconsPaths::EYE_TRACKING}});
    action_control_remote_ui->setIcon(
        get_themed_icon(Rc_IconsPaths::REMOTE_CONTROL_INACTIVE, Rc_IconsPaths::REMOTE_CONTROL_ACTIVE));
    update_remote_control_tooltip();

    on(action_detect_elements, &QAction::triggered, this, &ScreenFrame::detect_elements);
    on(action_clear_elements, &QAction::triggered, this, &ScreenFrame::clear_elements);
    on(action_zoom_in, &QAction::triggered, this, [this] { screen_view->zoom_in(); });
    on(action_zoom_out, &QAction::triggered, this, [this] { screen_view->zoom_out(); });
    on(action_fit_to_view, &QAction::triggered, screen_view, &ScreenView::fit_to_view);
    on(action_add_new_box, &QAction::triggered, screen_view, &ScreenView::add_area_box_to_center);
    on(action_show_hidden_boxes, &QAction::triggered, screen_view, &ScreenView::show_hidden_boxes);
    on(action_control_remote_ui, &QAction::toggled, this, [this](bool is_on) {
        update_remote_control_tooltip();
        Q_EMIT remote_control_toggled(is_on);
    });
}

void ScreenFrame::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        retranslateUi(this);
        // Depends on the state of the action, which retranslateUi doesn't consider, so it has to
        // be set afterwards.
        update_remote_control_tooltip();
    }
    QWidget::changeEvent(event);
}

void ScreenFrame::update_remote_control_tooltip()
{
    action_control_remote_ui->setToolTip(remote_control_state() ? T("ScreenFrame", "Disable remote control")
                                                                : T("ScreenFrame", "Enable remote control"));
}

void ScreenFrame::set_scene(ScreenViewScene* scene)
{
    screen_view->set_scene(scene);
}

void ScreenFrame::set_running(bool is_locked)
{
    // The zoom and box actions stay usable while locked.
    for (QAction* action : {action_detect_elements, action_clear_elements, action_control_remote_ui})
        action->setEnabled(!is_locked);
}

void ScreenFrame::update_detect_action_visibility(bool has_elements)
{
    action_detect_elements->setVisible(!has_elements);
    action_clear_elements->setVisible(has_elements);
}

void ScreenFrame::set_detecting(bool is_detecting)
{
    // A repeated call with the same state ends here; otherwise a second start would set the 4
    // seconds running anew and stop an overlay that is already shown.
    if (std::exchange(is_detecting_, is_detecting) == is_detecting)
        return;
    if (is_detecting)
        patience_.start();
    else
        patience_.stop();
    // Also runs on a start, where the overlay stays away until the timer fires.
    waiting_->stop();
}

void ScreenFrame::set_remote_control_visibility(bool is_visible)
{
    action_control_remote_ui->setVisible(is_visible);
}

void ScreenFrame::set_remote_control_state(bool is_on)
{
    // A changed state emits toggled, so listeners of remote_control_toggled hear of it just as
    // after a click.
    action_control_remote_ui->setChecked(is_on);
}

bool ScreenFrame::remote_control_state() const
{
    return action_control_remote_ui->isChecked();
}

}

#include "moc_screen_frame.cpp"
