/*
 * Holds a box on the screen with its texts and the box drawn around it, and reports changes
 * through one signal that names what changed. translate and move_to both go through set_rect, so
 * moving an element is reported as "box" too.
 */
#include "editor/core/screen/screen_element.h"

#include "tarvik/base/text.h"
#include "tarvik/image/draw_boxes.h"
#include "tarvik/image/pixels.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

// Counts characters rather than UTF-8 bytes: "Kč" has 2, though it takes 3 bytes.
std::size_t length(const std::string& text)
{
    return to_code_points(text).size();
}

}

std::string longest_text(const std::vector<std::string>& texts)
{
    auto longest = std::ranges::max_element(texts, {}, length);
    return longest == texts.end() ? std::string() : *longest;
}

bool has_letter(const std::string& text)
{
    return std::ranges::any_of(QString::fromStdString(text), [](QChar sign) { return sign.isLetter(); });
}

ScreenElementModel::ScreenElementModel(BoundBox box, std::vector<std::string> texts, OffsetBox offset_box,
                                       ScreenElementOrigin origin, QObject* parent)
    : QObject(parent), box_(std::move(box)), texts_(std::move(texts)), offset_box_(offset_box),
      origin_(origin)
{
}

std::vector<std::string> ScreenElementModel::addresses() const
{
    std::vector<std::string> texts = texts_;
    // Stable, so that of equally long texts the first stays in front and the list begins with the
    // same text that address gives.
    std::ranges::stable_sort(texts, std::greater(), length);
    return texts;
}

std::array<int, 3> ScreenElementModel::color() const
{
    return get_label_color(box_.label);
}

Screen ScreenElementModel::crop_box_from_image(const Screen& image) const
{
    cv::Mat inside = crop_image(image.image(), box_);
    if (inside.empty())
        throw ValueError(box_.text_form() + " lies outside the picture");
    return Screen(inside.clone()); // which does not keep the whole picture
}

void ScreenElementModel::set_rect(int x_min, int y_min, int x_max, int y_max)
{
    // The corners are taken as they come, unsorted. The signal follows when the four are set, so a
    // listener sees the finished box.
    box_.x_min = x_min;
    box_.y_min = y_min;
    box_.x_max = x_max;
    box_.y_max = y_max;
    Q_EMIT changed("box");
}

void ScreenElementModel::translate(int dx, int dy)
{
    set_rect(box_.x_min + dx, box_.y_min + dy, box_.x_max + dx, box_.y_max + dy);
}

void ScreenElementModel::move_to(int x, int y)
{
    set_rect(x, y, x + box_.width(), y + box_.height());
}

void ScreenElementModel::set_reference(bool is_reference)
{
    is_reference_ = is_reference;
    Q_EMIT changed("reference");
}

void ScreenElementModel::set_offset_box(int x_min, int y_min, int x_max, int y_max)
{
    // Relative to the box, so the offsets stay right when the element moves. With a box from x 10
    // to 50 and a drawn one from 5 to 60, left is -5 and right is 10, which makes width() 15, the
    // extra width.
    offset_box_ = {.top = y_min - box_.y_min,
                   .right = x_max - box_.x_max,
                   .bottom = y_max - box_.y_max,
                   .left = x_min - box_.x_min};
    Q_EMIT changed("offset_box");
}

}

#include "moc_screen_element.cpp"
