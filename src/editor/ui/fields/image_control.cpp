#include "editor/core/texts/translation.h"
#include "editor/core/values/image.h"
#include "editor/ui/fields/control.h"
#include "editor/ui/look/pictures.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/image/image_file.h"

#include <QGraphicsScene>
#include <QGraphicsView>
#include <QToolButton>
#include <QVBoxLayout>
#include <QWheelEvent>

namespace tarvik::editor {

namespace {

// The wheel zooms in on what is under the mouse, and dragging moves the picture.
class ImageGraphicsView final : public QGraphicsView
{
public:
    explicit ImageGraphicsView(QGraphicsScene* scene) : QGraphicsView(scene)
    {
        setDragMode(ScrollHandDrag);
        setTransformationAnchor(AnchorUnderMouse);
        setRenderHint(QPainter::SmoothPixmapTransform);
    }

private:
    void wheelEvent(QWheelEvent* event) override
    {
        const double factor = event->angleDelta().y() > 0 ? 1.1 : 0.9;
        scale(factor, factor);
        event->accept();
    }
};

}

Control image_control(const Parameter&, ParameterWidgetContext& context)
{
    auto* widget = new QWidget;
    auto* scene = new QGraphicsScene(widget);
    auto* view = new ImageGraphicsView(scene);
    view->setMinimumSize(300, 200);
    auto* load = new QToolButton;
    auto* clear = new QToolButton;
    load->setText(T("ImageViewerWidget", "Load from file"));
    load->setToolTip(T("ImageViewerWidget", "Load image from file"));
    clear->setText(T("ImageViewerWidget", "Clear"));
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(load);
    buttons->addWidget(clear);
    buttons->addStretch();
    auto* layout = new QVBoxLayout(widget);
    layout->setContentsMargins({});
    layout->addLayout(buttons);
    layout->addWidget(view);

    auto shown = std::make_shared<Value>();
    auto show = [=](const Value& picture) {
        const PixelArray* pixels = picture_in(picture);
        const QPixmap pixmap = pixels ? QPixmap::fromImage(to_qimage(*pixels)) : QPixmap();
        scene->clear();
        scene->setSceneRect(pixmap.rect());
        if (pixels)
            scene->addPixmap(pixmap);
        view->resetTransform();
        *shown = picture;
    };
    on(clear, &QToolButton::clicked, widget, [=] { show(nullptr); });
    on(load, &QToolButton::clicked, widget, [=] {
        const auto file = questions().file_to_open(
            widget, {.title = T("ImageViewerWidget", "Open Image"),
                     .filter = T("ImageViewerWidget", "Image Files") + " (*.png *.jpg *.bmp)"});
        if (!file)
            return;
        const cv::Mat image = load_image(*file);
        if (image.empty())
            throw ValueError("The file '" + file->string() +
                             "' is no picture that can be read. The old one stays.");
        show(picture_value(Screen(image)));
    });
    if (!context.cropped_image.empty())
        show(picture_value(context.cropped_image));
    return {.widget = widget, .read = [=] { return *shown; }, .write = show, .is_large = true};
}

}
