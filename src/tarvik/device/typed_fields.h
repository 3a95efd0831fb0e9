#pragma once

#include "tarvik/constants/keys.h"
#include "tarvik/device/standing.h"
#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <string>

namespace tarvik {

// The fields into which a robot has typed, where only pictures tell of its target.
class TypedFields
{
public:
    // Tells one window at a place from all others, also from closed ones; nothing where no window is known.
    using WindowAt = std::function<std::uint64_t(const Area& place)>;

    explicit TypedFields(WindowAt window_at = {}) : window_at_(std::move(window_at)) {}

    void click(const BoundBox& element, const Screen& before); // which may get the next text
    void press(const KeyChain& keys);                          // one of which may lead elsewhere
    void type(const std::string& text, bool secret);           // into what was clicked

    bool is_empty() const { return fields_.empty(); }
    // Notes it of the places that lie in one of them, as long as it is still there.
    void tell(const Screen& now, const std::vector<Area>& places, std::vector<Standing>& standing) const;

private:
    struct Field
    {
        Area place;
        cv::Mat frame;
        std::uint64_t window = 0;
        std::string text = {};  // since the click
        bool is_secret = false; // so that its text is kept nowhere
    };

    WindowAt window_at_;
    std::optional<Field> clicked_;
    std::deque<Field> fields_;
};

}
