/*
 * Finds grey or white frames that are input fields although no control says so, and puts them
 * among the controls. Form first sorts frames, words and button colours into evidence, then asks
 * of each possible place whether it has a name, a value, a peer or a colour unlike that of
 * buttons. A place that is accepted counts as a peer for the rest, so the search repeats until
 * nothing changes. The found boxes then replace the controls that lie inside them.
 */
#include "local_cloud/controls/filled_fields.h"

#include "local_cloud/pixels/boxes.h"
#include "local_cloud/pixels/colours.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

using Label = TarvikCoreElementLabels;
constexpr int SAME = 1;  // level of a colour, or pixel
constexpr int TINT = 24; // of grey, at most
constexpr int BORDER = 2;

bool has_letter(const std::string& text)
{
    // Bytes from 0x80 on count as letters, so non-ASCII text in UTF-8 does too. The unsigned type
    // matters, as isalpha is undefined for negative values other than EOF.
    return std::ranges::any_of(text, [](unsigned char sign) { return std::isalpha(sign) || sign >= 0x80; });
}

bool has_digit(const std::string& text)
{
    return text.find_first_of("0123456789") != std::string::npos;
}

// Whether it has one colour above and below its text, unlike buttons that become darker from top to bottom.
bool is_flat(const Frame& frame, const cv::Mat& picture)
{
    // Keeps the border out of the rows that are compared: a box 30 high with a border of 1 is
    // shrunk by 3.
    const cv::Rect inside = grown(frame.box, -std::max(frame.border, frame.box.height / 10));
    auto is_blank = [&](int y) {
        int blank = 0;
        for (int x = inside.x; x < right(inside); ++x)
            blank += apart(picture.at<cv::Vec3b>(y, x), frame.colour) <= SAME;
        // Two thirds of the row are enough, so 60 of 90 pixels, which leaves room for a text that
        // reaches into it.
        return 3 * blank >= 2 * inside.width;
    };
    return inside.width > 0 && inside.height > 0 && is_blank(inside.y) && is_blank(bottom(inside) - 1);
}

bool begins_above(const cv::Rect& text, const cv::Rect& box)
{
    // A text 10 high that ends at y 50 fits boxes that start from y 50 to 70, if the left edges
    // are at most 10 apart.
    const int gap = box.y - bottom(text);
    return gap >= 0 && gap <= 2 * text.height && std::abs(text.x - box.x) <= text.height;
}

// Such as those that change a number.
bool is_at_end(const Finding& control, const cv::Rect& box)
{
    return control.label == Label::BUTTON_ELEMENT && control.box.x > centre(box).x;
}

// A frame in which something may be written.
struct Place
{
    // Points into the caller's frames, which must stay unchanged as long as the place is used.
    const Frame* frame;
    std::string text;
    bool is_paper = false;
    bool is_field = false; // for sure

    const cv::Rect& box() const { return frame->box; }
};

// Keeps references to its arguments, so they must outlive it. The constructor fills places_,
// names_ and buttons_ in this order, because each step reads what the earlier ones gathered; after
// that only is_field changes.
class Form
{
public:
    Form(const std::vector<Finding>& controls, const std::vector<Frame>& frames,
         const std::vector<Finding>& words, const std::vector<Finding>& small, const cv::Mat& picture,
         double scale);

    std::vector<cv::Rect> missed_fields();

private:
    std::optional<Place> place_of(const Frame& frame) const;
    bool can_be_field(const Place& place) const;
    bool has_name(const cv::Rect& box) const;
    bool is_name_of_other(const cv::Rect& name, const cv::Rect& box) const;
    bool has_peer(const Place& place) const;
    bool is_unlike_buttons(const Place& place) const;
    bool is_check_box(const Place& place) const;

    const std::vector<Finding>&controls_, &words_, &small_;
    const cv::Mat& picture_;
    const double scale_;
    std::vector<Place> places_;
    std::vector<const Finding*> names_; // words outside of all frames
    std::vector<cv::Vec3b> buttons_;    // the colours of those that are not coloured
};

Form::Form(const std::vector<Finding>& controls, const std::vector<Frame>& frames,
           const std::vector<Finding>& words, const std::vector<Finding>& small, const cv::Mat& picture,
           double scale)
    : controls_(controls), words_(words), small_(small), picture_(picture), scale_(scale)
{
    for (const Frame& frame : frames)
        if (std::optional<Place> place = place_of(frame))
            places_.push_back(*std::move(place));
    for (const Finding& word : words) {
        auto holds = [&](const cv::Rect& box) { return box.contains(centre(word.box)); };
        // Only paper and controls take a word away from the names; one inside another kind of
        // place may still name something.
        if (std::ranges::none_of(places_,
                                 [&](const Place& place) { return place.is_paper && holds(place.box()); }) &&
            std::ranges::none_of(controls, holds, &Finding::box))
            names_.push_back(&word);
    }
    for (const Finding& control : controls) {
        auto frame = std::ranges::find(frames, control.box, &Frame::box);
        // A supposed button with a name beside it may be a filled field, so its colour must not
        // count as one of buttons. The test for the end of frames has to come before frame is
        // used.
        if (control.label != Label::BUTTON_ELEMENT || frame == frames.end() || is_paper(*frame) ||
            tint(frame->colour) > TINT || has_name(control.box))
            continue;
        const bool has_caption = std::ranges::any_of(words, [&](const Finding& word) {
            return control.box.contains(centre(word.box)) && has_letter(word.text) && word.text.size() > 1;
        });
        if (has_caption)
            buttons_.push_back(frame->colour);
    }
}

std::optional<Place> Form::place_of(const Frame& frame) const
{
    constexpr int LEAST_HEIGHT = 16, GREATEST_HEIGHT = 48, LEAST_WIDTH = 16;
    const cv::Rect& box = frame.box;
    // The limits grow with the scale: at 1.5 the height must be from 24 to 72. A box 24 high must
    // also be at least 18 wide.
    if (frame.is_gap || frame.goes_on || frame.in_row || frame.notched || frame.divided ||
        box.height < scale_ * LEAST_HEIGHT || box.height > scale_ * GREATEST_HEIGHT ||
        box.width < scale_ * LEAST_WIDTH || 4 * box.width < 3 * box.height || frame.striped ||
        !(frame.outlined || frame.is_sunken) || tint(frame.colour) > TINT || !is_flat(frame, picture_))
        return {};
    Place place{.frame = &frame, .is_paper = is_paper(frame)};
    int fields = 0;
    for (const Finding& control : controls_)
        if (control.label != Label::BUTTON_ELEMENT && (control.box & box).area() > 0) {
            ++fields;
            // A control that covers more than half of the frame settles that this is a field. It
            // is then not reported again, but serves as a peer for others.
            place.is_field |= (control.box & box).area() * 2 > box.area();
        }
    if (fields > 1) // side by side
        return {};
    cv::Rect text;
    for (const Finding& word : words_)
        if (box.contains(centre(word.box))) {
            // The first word has nothing to be compared with; each later one must share some
            // height with the words so far.
            if (!text.empty() && common_height(text, word.box) <= 0)
                return {}; // a second line
            text |= word.box;
            place.text += word.text;
        }
    return place;
}

// Whether a text stands right in front of another control than the one below it, which has no text above it.
bool Form::is_name_of_other(const cv::Rect& name, const cv::Rect& box) const
{
    // A text 10 high reaches places up to 120 pixels to its right. Without this, the name in front
    // of one field would also pass for the name of a box below it.
    constexpr int FAR = 12; // in heights of the text
    return std::ranges::any_of(places_, [&](const Place& place) {
        const int gap = place.box().x - right(name), y = centre(name).y;
        return place.box() != box && gap >= 0 && gap <= FAR * name.height && y > place.box().y &&
               y < bottom(place.box()) && std::ranges::none_of(names_, [&](const Finding* other) {
                   return begins_above(other->box, place.box());
               });
    });
}

// Something that is written stands beside it or above it, or another field with a name.
bool Form::has_name(const cv::Rect& box) const
{
    constexpr int FAR = 20; // in heights of a text
    // Moves left over equally high places in the same row, so that one name serves them all. For a
    // box 20 high at x 200 with another from 150 to 190, the gap of 10 is within 40 and the name
    // is sought left of 150. Places have no order, so the search restarts until none fits; it ends
    // because begin only gets smaller.
    int begin = box.x;
    for (bool goes_on = true; goes_on;) {
        goes_on = false;
        for (const Place& other : places_) {
            const cv::Rect& before = other.box();
            if (right(before) <= begin && begin - right(before) <= 2 * box.height &&
                std::abs(centre(before).y - centre(box).y) <= BORDER &&
                std::abs(before.height - box.height) <= BORDER) {
                begin = before.x;
                goes_on = true;
            }
        }
    }
    return std::ranges::any_of(names_, [&](const Finding* word) {
        const cv::Rect& name = word->box;
        const int gap = begin - right(name), y = centre(name).y;
        const bool is_beside = gap >= 0 && gap <= FAR * name.height && y > box.y && y < bottom(box);
        // A name above is compared with the box itself, not with the start of the row.
        return has_letter(word->text) && word->text.size() > 1 &&
               (is_beside || (begins_above(name, box) && !is_name_of_other(name, box)));
    });
}

bool Form::has_peer(const Place& place) const
{
    // The place itself is not left out here, which works because only places that are not yet
    // fields are asked about.
    return std::ranges::any_of(places_, [&](const Place& other) {
        return other.is_field && std::abs(other.box().height - place.box().height) <= SAME &&
               apart(other.frame->colour, place.frame->colour) <= SAME;
    });
}

bool Form::is_unlike_buttons(const Place& place) const
{
    // Without any known button colour there is nothing to differ from, so this gives no sign.
    return !buttons_.empty() && std::ranges::none_of(buttons_, [&](const cv::Vec3b& button) {
        return apart(button, place.frame->colour) <= SAME;
    });
}

// An empty field for two digits looks like one, but is as high as the others, and has no text right behind
// it.
bool Form::is_check_box(const Place& place) const
{
    const cv::Rect& box = place.box();
    auto is_behind = [&](const Finding* name) {
        const int gap = name->box.x - right(box);
        // For a box 20 high, the text must start within 10 pixels of its right edge.
        return gap >= 0 && 2 * gap <= box.height && common_height(name->box, box) > 0;
    };
    return std::ranges::any_of(small_,
                               [&](const Finding& control) { return (control.box & box).area() > 0; }) &&
           (!has_peer(place) || std::ranges::any_of(names_, is_behind));
}

bool Form::can_be_field(const Place& place) const
{
    if (is_check_box(place))
        return false;
    const bool is_value = has_digit(place.text) && !has_letter(place.text);
    // From 0 to 3 signs. A text such as "12.5" is a value, while "12 kg" is not.
    const int signs = is_value + has_peer(place) + is_unlike_buttons(place);
    // A grey ground could also be that of a button, so a name and a different colour are both
    // required, plus a value or a peer.
    if (!place.is_paper)
        return has_name(place.box()) && is_unlike_buttons(place) && signs >= 2;
    // On paper a name needs just one more sign; without a name all three must agree.
    return has_name(place.box()) ? signs >= 1 : signs >= 3;
}

std::vector<cv::Rect> Form::missed_fields()
{
    std::vector<cv::Rect> missed;
    for (bool goes_on = true; goes_on;) { // each may tell what others are
        goes_on = false;
        for (Place& place : places_)
            if (!place.is_field && can_be_field(place)) {
                missed.push_back(place.box());
                // Set at once, so that places later in the same pass already see a new peer. It is
                // never taken back, so the loop ends at the latest when all places are fields.
                place.is_field = goes_on = true;
            }
    }
    return missed;
}

}

bool is_paper(const Frame& frame)
{
    constexpr int WHITE = 254;
    const auto& colour = frame.colour;
    // The darkest channel decides: 254, 254, 255 is white, 253, 255, 255 is not. A sunken frame
    // needs no white, but both kinds must stand out.
    const bool is_white = std::min({colour[0], colour[1], colour[2]}) >= WHITE && frame.outlined;
    return (is_white || frame.is_sunken) && frame.stands_out;
}

void name_filled_fields(std::vector<Finding>& controls, const std::vector<Frame>& frames,
                        const std::vector<Finding>& words, const std::vector<Finding>& small,
                        const cv::Mat& picture, double scale)
{
    // The boxes are copies and complete before the first change to controls, which the form reads
    // by reference.
    for (const cv::Rect& box : Form(controls, frames, words, small, picture, scale).missed_fields()) {
        // Drops whatever was found for the same area, such as a button with the very same box, so
        // that no field is listed twice. In a box from x 100 to 300, a button that starts at 280
        // stays and one at 105 goes.
        std::erase_if(controls, [&](const Finding& control) {
            return contains(grown(box, BORDER), control.box) && !is_at_end(control, box);
        });
        controls.push_back({.label = Label::INPUT_ELEMENT, .box = box});
    }
}

}
