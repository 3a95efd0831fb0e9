#pragma once

#include "editor/ui/widgets/mouse_movement.h"

#include <QGraphicsView>

namespace tarvik::editor {

class ScreenViewScene;

// The robot's screen with the boxes of what was found on it. It shows the whole screen until the user zooms.
class ScreenView : public QGraphicsView
{
    Q_OBJECT

public:
    explicit ScreenView(QWidget* parent = nullptr);

    void set_scene(ScreenViewScene* scene); // null: none
    ScreenViewScene& scene() const;         // throws RuntimeError "Scene is not set"

    void zoom_in(int speed = 1);
    void zoom_out(int speed = 1) { zoom_in(-speed); }
    void fit_to_view();
    void add_area_box_to_center();
    void show_hidden_boxes();

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void set_zoom(int step);

    int zoom_factor_ = 0; // each step enlarges by e^0.1
    bool is_fitted_ = true;
    MouseMovement mouse_movement_{Qt::MiddleButton};
};

}
