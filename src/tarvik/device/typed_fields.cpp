/*
 * Remembers the fields that were typed into, and marks the places inside them as long as their
 * frames are still on the screen. A click notes a candidate, TAB drops it, and type() moves a copy
 * into the list that tell() goes through.
 */
#include "tarvik/device/typed_fields.h"

#include "tarvik/device/text_cursor.h"
#include "tarvik/image/pixels.h"

#include <algorithm>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

constexpr std::size_t MOST_FIELDS = 20; // the oldest are gone from the screen long since
constexpr int AROUND = 3, INSIDE = 4;   // pixels from the edge of a field that may belong to its frame
constexpr double SAME_FRAME = 0.5;      // of its lines: the focus changes some

// The lines of a field's frame, in whatever colour.
cv::Mat frame_of(const cv::Mat& screen, const Area& field)
{
    const cv::Rect place = cv::Rect(field.x_min - AROUND, field.y_min - AROUND, field.width() + 2 * AROUND,
                                    field.height() + 2 * AROUND) &
                           cv::Rect({}, screen.size());
    // Nothing would remain inside the border, so there is no frame to compare.
    if (place.width <= 2 * (AROUND + INSIDE) || place.height <= 2 * (AROUND + INSIDE))
        return {};
    constexpr int BARELY_SEEN = 12; // levels of a colour
    cv::Mat grey, lines;
    cv::cvtColor(screen(place), grey, cv::COLOR_BGR2GRAY);
    cv::morphologyEx(grey, lines, cv::MORPH_GRADIENT, cv::Mat::ones(2, 2, CV_8U));
    lines = lines > BARELY_SEEN;
    constexpr int WIDTH = AROUND + INSIDE;
    // Wipes the middle, so that typed text doesn't count as a line. Of a field of 100 x 24, the
    // place has 106 x 30 and loses 92 x 16.
    lines(cv::Rect(WIDTH, WIDTH, place.width - 2 * WIDTH, place.height - 2 * WIDTH)).setTo(0);
    return lines;
}

bool is_same_frame(const cv::Mat& before, const cv::Mat& now)
{
    if (before.size() != now.size())
        return false;
    cv::Mat wide;
    // Lines may have moved by one pixel. Of 240 old ones, 120 must be found again.
    cv::dilate(now, wide, cv::Mat::ones(3, 3, CV_8U));
    return cv::countNonZero(wide & before) >= SAME_FRAME * cv::countNonZero(before);
}

}

void TypedFields::click(const BoundBox& element, const Screen& before)
{
    // A click elsewhere ends the candidate, too.
    clicked_.reset();
    if (is_text_field(element) && !before.empty())
        clicked_ = Field{element, frame_of(before.image(), element)};
}

void TypedFields::press(const KeyChain& keys)
{
    if (std::ranges::find(keys, BaseKey::TAB) != keys.end())
        clicked_.reset();
}

void TypedFields::type()
{
    if (!clicked_ || clicked_->frame.empty())
        return;
    // Keeps each place once, with its newest frame, at the young end of the list.
    std::erase_if(fields_, [&](const Field& field) { return field.place == clicked_->place; });
    fields_.push_back(*clicked_);
    if (fields_.size() > MOST_FIELDS)
        fields_.pop_front();
}

void TypedFields::tell(const Screen& now, const std::vector<Area>& places,
                       std::vector<Standing>& standing) const
{
    for (const Field& field : fields_) {
        std::vector<std::size_t> inside;
        for (std::size_t i = 0; i < places.size(); ++i) {
            const Point centre = places[i].center_point();
            // Places and standing share their indices. Entries of an open menu may merely cover
            // the field.
            if (!standing[i].is_in_menu && field.place.x_min <= centre.x && centre.x < field.place.x_max &&
                field.place.y_min <= centre.y && centre.y < field.place.y_max)
                inside.push_back(i);
        }
        if (!inside.empty() && is_same_frame(field.frame, frame_of(now.image(), field.place)))
            for (const std::size_t i : inside)
                standing[i].is_typed = true;
    }
}

}
