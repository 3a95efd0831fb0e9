#pragma once

#include "ui_carousel.h"

#include "editor/core/archive/screenshot_presentation.h"
#include "editor/ui/support/background.h"

#include <QGraphicsScene>
#include <QTimer>
#include <QWidget>

#include <functional>

namespace tarvik::editor {

class LoadingOverlay;

// The screenshots of a run, one by one or as a film. Each is read when it is shown: those of a night would
// fill the memory.
class CarouselWidget : public QWidget, public Ui_CarouselWidget
{
    Q_OBJECT

public:
    using ReadScreenshot = std::function<QImage(const ShownScreenshot&)>; // on any thread

    explicit CarouselWidget(QWidget* parent = nullptr);

    void show_run(ScreenshotPresentation presentation, ReadScreenshot read);
    void go_to_error();
    void set_loading(bool loading);        // while the screenshots are drawn anew
    void set_visibility(bool can_request); // of the button for that

Q_SIGNALS:
    void request_images_signal();

protected:
    void changeEvent(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void set_own_texts();
    void show_position();
    void read_screenshot();
    void show_screenshot(const QImage& screenshot);
    void fit();
    void place_overlay();
    void play();
    void stop();
    void advance_one_frame();

    ScreenshotPresentation presentation_;
    ReadScreenshot read_;
    Background reading_;
    QGraphicsScene graphics_scene_;
    QGraphicsPixmapItem* const pixmap_item_;
    QTimer playback_timer_;
    QLabel* const metadata_label_;
    LoadingOverlay* const loading_overlay_;
    std::optional<int> fitted_scale_; // the user has zoomed when the view has another one
};

}
