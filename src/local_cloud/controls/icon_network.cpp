/*
 * Names a picture of an icon with an ONNX network. name() fits the picture into a square canvas,
 * runs the network and turns its outputs into one category and its probability.
 */
#include "local_cloud/controls/icon_network.h"

#include "tarvik/base/files.h"
#include "tarvik/base/resources.h"

#include <cmath>
#include <opencv2/imgproc.hpp>
#include <sstream>

namespace tarvik::local_cloud {
namespace {

constexpr int SIDE = 32, MARGIN = 2; // as in tools/icons/drawings.py

}

// The place in categories_ is the number of the network's output, so the order of names in
// icons.txt matters, with UNKNOWN before them.
IconNetwork::IconNetwork() : categories_{IconCategory::UNKNOWN}
{
    const std::filesystem::path folder = resource_folder() / "icons";
    net_ = cv::dnn::readNetFromONNX((folder / "icons.onnx").string());
    std::istringstream names(read_file(folder / "icons.txt"));
    for (std::string name; names >> name;)
        categories_.push_back(enum_from<IconCategory>(name));
}

IconGuess IconNetwork::name(const cv::Mat& drawn)
{
    const double scale = double(SIDE - 2 * MARGIN) / std::max(drawn.cols, drawn.rows);
    const cv::Size size(std::max(1, int(std::lround(drawn.cols * scale))),
                        std::max(1, int(std::lround(drawn.rows * scale))));
    cv::Mat small, canvas(SIDE, SIDE, CV_32F, cv::Scalar(0));
    cv::resize(drawn, small, size, 0, 0, scale < 1 ? cv::INTER_AREA : cv::INTER_LINEAR);
    small.convertTo(canvas(cv::Rect({(SIDE - size.width) / 2, (SIDE - size.height) / 2}, size)), CV_32F,
                    1 / 255.0);

    // setInput() and forward() change the shared network, so they must not be interleaved between
    // threads.
    std::lock_guard lock(busy_);
    net_.setInput(cv::dnn::blobFromImage(canvas));
    cv::Mat odds = net_.forward().reshape(1, 1);
    double highest = 0;
    cv::Point best;
    cv::minMaxLoc(odds, nullptr, &highest, nullptr, &best);
    // Softmax of the best output alone. Subtracting the highest keeps exp() from overflowing and
    // makes the best 1: outputs 2 and 0 give 1 / (1 + 0.135) = 0.88.
    cv::exp(odds - highest, odds);
    return {categories_.at(best.x), 1 / cv::sum(odds)[0]};
}

}
