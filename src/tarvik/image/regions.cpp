/*
 * Finds the regions where two screens differ, and the even region around a point. Both searches
 * for differences produce a mask of 0 and 255: one from the structural similarity of the grey
 * pictures, the other from plain colour differences. marked_regions then outlines either mask and
 * keeps the boxes that pass the same size limits. The flood fill stands apart and works on a
 * single picture.
 */
#include "tarvik/image/regions.h"

#include "tarvik/base/exceptions.h"

#include <fmt/format.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

std::string shape(const cv::Mat& image)
{
    return image.channels() == 1 ? fmt::format("({}, {})", image.rows, image.cols)
                                 : fmt::format("({}, {}, {})", image.rows, image.cols, image.channels());
}

BoundBox box_of(const cv::Rect& rectangle, TarvikCoreElementLabels label = TarvikCoreElementLabels::DEFAULT)
{
    // br() lies one past the last pixel, so x = 10 with width 5 ends at 15.
    return {rectangle.x, rectangle.y, rectangle.br().x, rectangle.br().y, label};
}

struct LargeEnough
{
    cv::Size screen;
    double area_threshold, length_threshold;

    bool operator()(const cv::Rect& part) const
    {
        // All three shares must exceed their limits. With an area limit of 0.01 on a screen of
        // 1000 x 1000, a part of 100 x 100 is dropped and one of 101 x 100 can pass.
        return double(part.area()) / screen.area() > area_threshold &&
               double(part.width) / screen.width > length_threshold &&
               double(part.height) / screen.height > length_threshold;
    }
};

std::vector<BoundBox> marked_regions(const cv::Mat& marks, int which_contours,
                                     const LargeEnough& large_enough)
{
    std::vector<std::vector<cv::Point>> contours;
    cv::findContours(marks, contours, which_contours, cv::CHAIN_APPROX_SIMPLE);
    std::vector<BoundBox> boxes;
    for (const auto& contour : contours)
        if (cv::Rect part = cv::boundingRect(contour); large_enough(part))
            boxes.push_back(box_of(part, TarvikCoreElementLabels::WINDOW));
    return boxes;
}

cv::Mat gray(const cv::Mat& image)
{
    cv::Mat result;
    cv::cvtColor(image, result, cv::COLOR_BGR2GRAY);
    return result;
}

cv::Mat changed_structure(const cv::Mat& image_1, const cv::Mat& image_2)
{
    cv::Mat similarity = structural_similarity(gray(image_1), gray(image_2));
    // The similarity 0.999 gives 254.745 and becomes level 254.
    cv::Mat levels, marks;
    // Cut to whole numbers, not rounded; what is less similar than nothing counts as 0.
    similarity.convertTo(levels, CV_8U, 255, -0.5 + 1e-6);
    // Otsu's method picks the limit from the levels of this very pair, so the 0 passed here is
    // ignored. The inverse form marks the less similar side.
    cv::threshold(levels, marks, 0, 255, cv::THRESH_BINARY_INV | cv::THRESH_OTSU);
    return marks;
}

cv::Mat changed_pixels(const cv::Mat& image_1, const cv::Mat& image_2)
{
    cv::Mat difference, marks;
    cv::absdiff(image_1, image_2, difference);
    // Spreads each difference by one pixel, so that changes lying close together join into one
    // outline.
    cv::dilate(gray(difference), marks, cv::Mat::ones(3, 3, CV_8U));
    // Grey differences up to 3 are ignored. Blue weighs little in grey: a change of 20 in blue
    // alone gives about 2 and is not marked.
    cv::threshold(marks, marks, 3, 255, cv::THRESH_BINARY);
    return marks;
}

}

cv::Mat structural_similarity(const cv::Mat& gray_1, const cv::Mat& gray_2)
{
    constexpr int WINDOW = 7;
    // These keep the quotient defined where both surroundings are flat and black. Flat black
    // against flat white gives 6.5025 / 65031.5, about 0.0001.
    constexpr double C1 = 0.01 * 255 * 0.01 * 255, C2 = 0.03 * 255 * 0.03 * 255;
    constexpr double SAMPLE = double(WINDOW * WINDOW) / (WINDOW * WINDOW - 1); // variance of a sample
    auto mean = [](const cv::Mat& values) {
        cv::Mat result;
        cv::boxFilter(values, result, -1, {WINDOW, WINDOW}, {-1, -1}, true, cv::BORDER_REFLECT);
        return result;
    };
    cv::Mat x, y;
    // Doubles, because squares of 8-bit values would saturate at 255.
    gray_1.convertTo(x, CV_64F);
    gray_2.convertTo(y, CV_64F);
    cv::Mat ux = mean(x), uy = mean(y);
    cv::Mat uxx = mean(x.mul(x)), uyy = mean(y.mul(y)), uxy = mean(x.mul(y));

    cv::Mat similarity(x.size(), CV_64F);
    // forEach may run on several threads; each call writes only its own value and just reads the
    // means.
    similarity.forEach<double>([&](double& value, const int* position) {
        int row = position[0], column = position[1];
        double mx = ux.at<double>(row, column), my = uy.at<double>(row, column);
        // The variance is the mean of the squares less the square of the mean, scaled by 49/48 for
        // a sample.
        double vx = SAMPLE * (uxx.at<double>(row, column) - mx * mx);
        double vy = SAMPLE * (uyy.at<double>(row, column) - my * my);
        double vxy = SAMPLE * (uxy.at<double>(row, column) - mx * my);
        value = (2 * mx * my + C1) * (2 * vxy + C2) / ((mx * mx + my * my + C1) * (vx + vy + C2));
    });
    return similarity;
}

Differences differences_as_bound_box(const cv::Mat& image_1, const cv::Mat& image_2, double area_threshold,
                                     double length_threshold)
{
    if (image_1.size() != image_2.size() || image_1.channels() != image_2.channels())
        throw ImageError("Different shape of input images, img1=" + shape(image_1) +
                         ", img2=" + shape(image_2));
    LargeEnough large_enough{image_1.size(), area_threshold, length_threshold};
    // The first search takes outermost outlines only, the second also those inside others, such as
    // the hole in a changed frame.
    return {marked_regions(changed_structure(image_1, image_2), cv::RETR_EXTERNAL, large_enough),
            marked_regions(changed_pixels(image_1, image_2), cv::RETR_LIST, large_enough)};
}

BoundBox find_by_floodfill(const cv::Mat& image, const Area& area)
{
    cv::Point seed(area.x_max, area.y_max);
    // The right and bottom borders are outside: in a picture 100 wide, x = 100 throws.
    if (!cv::Rect({}, image.size()).contains(seed))
        throw ImageError(
            fmt::format("The region around {} cannot be found: the point lies outside the picture {}.",
                        area.bottom_right_point().text_form(), shape(image)));
    constexpr int CONNECTIVITY = 4;
    // A gradual change is followed: neighbours of 10, 20 and 30 all join, though the last is 20
    // away from the first.
    const cv::Scalar tolerance(10, 10, 10); // to the neighbour, not to the seed
    cv::Mat pixels = image, mask;
    cv::Rect region;
    // Only the mask is filled, so the caller's pixels, which `pixels` shares, stay as they are.
    cv::floodFill(pixels, mask, seed, {}, &region, tolerance, tolerance,
                  CONNECTIVITY | cv::FLOODFILL_MASK_ONLY);
    return box_of(region);
}

}
