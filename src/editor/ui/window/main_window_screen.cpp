#include "editor/core/screen/detection.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/window/main_window.h"

namespace tarvik::editor {

// The picture stands still until the user has done with what was found on it.
void MainWindow::detect_elements()
{
    if (!session_.service())
        return;
    screen_frame->set_remote_control_state(false);
    session_.set_live(false);
    detecting_.run(
        [service = session_.service(), picture = screenshot_model_->image()] {
            return editor::detect_elements(*service->robot()->ser_fact(), picture);
        },
        [this](std::vector<ScreenElementListModel::Element> elements) {
            element_list_model_->clear();
            element_list_model_->extend(elements);
            execution_status_widget->update_actions_count();
            update_controls();
        },
        [this](std::exception_ptr failure) {
            clear_detection();
            process_exception(failure);
        });
    update_controls();
}

void MainWindow::clear_detection()
{
    detecting_.drop();
    element_list_model_->clear();
    session_.set_live(true);
    update_controls();
}

void MainWindow::set_input_capture(bool enable)
{
    if (enable) {
        clear_detection();
        remote_input_ = std::make_shared<RemoteInput>(session_.service());
        screen_frame->screen_view->setFocus(); // a field for texts would keep the keys
    }
    key_filter_->set_enable(enable);
    mouse_filter_->set_enable(enable);
    if (enable)
        return;
    if (std::exchange(is_button_held_, false) && remote_input_)
        remote_input_->send([](BaseDevice& device) { device.release(); });
    remote_input_.reset();
}

void MainWindow::on_mouse_press(Qt::MouseButton button, bool press, QPoint place)
{
    const std::optional<BoundBox> box = place_on_screen(place);
    if (!remote_input_)
        return;
    if (button == Qt::LeftButton && !press && std::exchange(is_button_held_, false))
        remote_input_->send([](BaseDevice& device) { device.release(); });
    if (!box || !press)
        return;
    if (button == Qt::RightButton)
        return remote_input_->send([box](BaseDevice& device) { device.right_click(*box, 0, 0); });
    is_button_held_ = true;
    remote_input_->send([box](BaseDevice& device) { device.click(*box, 0, 0, true); });
}

void MainWindow::on_mouse_move(QPoint place)
{
    if (const std::optional<BoundBox> box = place_on_screen(place); box && remote_input_)
        remote_input_->move_over(*box);
}

std::optional<BoundBox> MainWindow::place_on_screen(QPoint place) const
{
    if (!screen_frame_scene_.sceneRect().toRect().contains(place))
        return {};
    return BoundBox(place.x() - 1, place.y() - 1, place.x() + 1, place.y() + 1);
}

}
