/*
 * Wraps pixels held elsewhere as QImage without copying them. The two overloads differ in
 * ownership: the one for Screen keeps its source alive by itself, the one for PixelArray leaves
 * that to the caller.
 */
#include "editor/ui/look/pictures.h"

#include "tarvik/base/exceptions.h"

#include <opencv2/core/mat.hpp>

namespace tarvik::editor {

QImage to_qimage(const Screen& screen)
{
    const cv::Mat& pixels = screen.image();
    const uchar* first = pixels.data; // as const, so that whoever changes the image changes a copy
    auto forget = [](void* kept) { std::default_delete<Screen>()(static_cast<Screen*>(kept)); };
    // The image owns a Screen on the heap, which forget deletes once the last QImage sharing these
    // pixels is gone. The step is passed because rows may be padded.
    return {first,
            pixels.cols,
            pixels.rows,
            static_cast<qsizetype>(pixels.step),
            QImage::Format_BGR888,
            forget,
            std::make_unique<Screen>(screen).release()};
}

QImage to_qimage(const PixelArray& pixels)
{
    if (pixels.shape.size() < 2 || pixels.element != "|u1")
        throw ValueError("This picture can't be shown.");
    const std::size_t channels = pixels.shape.size() > 2 ? pixels.shape[2] : 1;
    const auto format = channels == 1   ? QImage::Format_Grayscale8
                        : channels == 3 ? QImage::Format_BGR888
                                        : QImage::Format_ARGB32;
    // The shape is height, width, channels. Rows are packed: 5 pixels of 3 channels take 15 bytes,
    // where QImage would otherwise assume rows aligned to 16.
    const auto height = static_cast<int>(pixels.shape[0]), width = static_cast<int>(pixels.shape[1]);
    return QImage(reinterpret_cast<const uchar*>(pixels.bytes.data()), width, height,
                  static_cast<qsizetype>(pixels.shape[1] * channels), format);
}

}
