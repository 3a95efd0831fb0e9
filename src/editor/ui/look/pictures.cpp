#include "editor/ui/look/pictures.h"

#include <opencv2/core/mat.hpp>

namespace tarvik::editor {

QImage to_qimage(const Screen& screen)
{
    const cv::Mat& pixels = screen.image();
    const uchar* first = pixels.data; // as const, so that whoever changes the image changes a copy
    auto forget = [](void* kept) { std::default_delete<Screen>()(static_cast<Screen*>(kept)); };
    return {first,
            pixels.cols,
            pixels.rows,
            static_cast<qsizetype>(pixels.step),
            QImage::Format_BGR888,
            forget,
            std::make_unique<Screen>(screen).release()};
}

}
