#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <QObject>

namespace tarvik::editor {

// How far the box that a user drew around an element reaches beyond the element's own, side by side.
struct OffsetBox
{
    int top = 0;
    int right = 0;
    int bottom = 0;
    int left = 0;

    int width() const { return right - left; }
    int height() const { return bottom - top; }
    explicit operator bool() const { return *this != OffsetBox(); }
    bool operator==(const OffsetBox&) const = default;
};

inline constexpr OffsetBox ZERO_BOX;

std::string longest_text(const std::vector<std::string>& texts); // the first of equally long ones, or nothing
bool has_letter(const std::string& text);                        // numbers label nothing

enum class ScreenElementOrigin
{
    UNKNOWN = 1,
    DETECTION,
    USER
};

// A box on the robot's screen that the user can point at.
class ScreenElementModel final : public QObject
{
    Q_OBJECT

public:
    ScreenElementModel(BoundBox box, std::vector<std::string> texts, OffsetBox offset_box = ZERO_BOX,
                       ScreenElementOrigin origin = ScreenElementOrigin::UNKNOWN, QObject* parent = nullptr);

    const BoundBox& bound_box() const { return box_; }
    const std::vector<std::string>& texts() const { return texts_; }
    std::vector<std::string> addresses() const; // the texts, longest first
    std::string address() const { return longest_text(texts_); }
    const OffsetBox& offset_box() const { return offset_box_; }
    ScreenElementOrigin origin() const { return origin_; }
    bool is_reference() const { return is_reference_; }
    std::array<int, 3> color() const; // blue, green, red
    Screen crop_box_from_image(const Screen& image) const;

    // While the user draws, the corners may change sides.
    void set_rect(int x_min, int y_min, int x_max, int y_max);
    void translate(int dx, int dy);
    void move_to(int x, int y);
    void set_reference(bool is_reference);
    void set_offset_box(int x_min, int y_min, int x_max, int y_max); // the box that was drawn around it

Q_SIGNALS:
    void changed(const QString& what); // "box", "reference" or "offset_box"

private:
    BoundBox box_;
    const std::vector<std::string> texts_;
    OffsetBox offset_box_;
    const ScreenElementOrigin origin_;
    bool is_reference_ = false;
};

}
