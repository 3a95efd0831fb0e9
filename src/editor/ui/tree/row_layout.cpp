/*
 * Measures and places the boxes and texts of a row. A parent settles a width for each child from
 * the child's least and greatest width, asks for the height at that width, and hands down
 * rectangles until the items write theirs into the result under their ids. Measuring and placing
 * have to settle on the same widths, so both go through the same helpers.
 */
#include "editor/ui/tree/row_layout.h"

#include <QFontMetrics>

#include <algorithm>
#include <optional>

namespace tarvik::editor {

namespace {

constexpr int NO_LIMIT = 65535;

// Half of a space that may be too small; rounded down, so that nothing jumps by a pixel where it becomes so.
int half(int space)
{
    // Plain division rounds towards zero: -3 would give -1, while this gives -2.
    return space >= 0 ? space / 2 : (space - 1) / 2;
}

// The answer may exceed the offer: with a least width of 40 and a greatest of 100, an offer of 120
// gives 100, 70 stays 70, and 30 gives 40.
int width_between(const ILayoutElement& element, int offered)
{
    const int most = element.get_max_width();
    return offered >= most ? most : std::max(offered, element.get_min_width());
}

int offset(Qt::Alignment alignment, Qt::Alignment center, Qt::Alignment end, int space)
{
    return alignment & center ? half(space) : alignment & end ? space : 0;
}

}

TextItem::TextItem(int id, QString text, const QFont& font) : id_(id), text_(std::move(text)), font_(font)
{
    const QFontMetrics metrics(font_);
    if (text_.contains('\n')) {
        const QSize size = metrics.boundingRect(0, 0, NO_LIMIT, 0, Qt::TextWordWrap, text_).size();
        max_width_ = size.width();
        full_height_ = size.height();
    } else {
        // Qt keeps room for letters that lean over their end, and breaks a line that has none.
        max_width_ = metrics.horizontalAdvance(text_) + 1 + std::max(0, -metrics.minRightBearing());
        full_height_ = text_.isEmpty() ? 0 : metrics.height();
    }
}

// At width zero the text breaks wherever it may, so its box is as wide as the widest word. -1
// means not measured yet.
int TextItem::get_min_width() const
{
    if (min_width_ < 0)
        min_width_ = QFontMetrics(font_).boundingRect(0, 0, 0, 0, Qt::TextWordWrap, text_).width();
    return min_width_;
}

// Placing asks again for the height that measuring asked for, so the last wrapped width is kept
// with its height. From the greatest width on, the full height is known already.
int TextItem::get_height_for_width(int width) const
{
    if (width >= max_width_)
        return full_height_;
    if (width != wrapped_width_) {
        wrapped_width_ = width;
        wrapped_height_ = QFontMetrics(font_).boundingRect(0, 0, width, 0, Qt::TextWordWrap, text_).height();
    }
    return wrapped_height_;
}

int VerticalLM::get_min_width() const
{
    int widest = 0;
    for (const auto& child : children_)
        widest = std::max(widest, child->get_min_width());
    return widest + 2 * margin_;
}

int VerticalLM::get_max_width() const
{
    int widest = 0;
    for (const auto& child : children_)
        widest = std::max(widest, child->get_max_width());
    return widest + 2 * margin_;
}

int VerticalLM::get_height_for_width(int width) const
{
    int height = gaps();
    for (const auto& child : children_)
        height += child->get_height_for_width(width_between(*child, width - 2 * margin_));
    return height;
}

void VerticalLM::layout_elements(const QRect& place, LayoutResult& result) const
{
    const QRect inner = place.adjusted(margin_, margin_, -margin_, -margin_);
    int top = inner.top();
    for (const auto& child : children_) {
        const int width = width_between(*child, inner.width()), height = child->get_height_for_width(width);
        const int shift =
            offset(child->get_alignment(), Qt::AlignHCenter, Qt::AlignRight, inner.width() - width);
        // The rectangle is cut at the inner edge, but the next child still starts below the whole
        // height, so children that don't fit are clipped and don't overlap.
        child->layout_elements(QRect(inner.left() + shift, top, width, height).intersected(inner), result);
        top += height + spacing_;
    }
}

int HorizontalLM::get_min_width() const
{
    int width = gaps();
    for (const auto& child : children_)
        width += child->get_min_width();
    return width;
}

int HorizontalLM::get_max_width() const
{
    int width = gaps();
    for (const auto& child : children_)
        width += child->get_max_width();
    return width;
}

// Shares the width out in rounds. With 100 to share and greatest widths of 10, 40 and 80, the
// first share is 33 and only the 10 is given; the next is 90 / 2 = 45, which settles the 40; the
// last child gets the remaining 50. The sum exceeds the width when the least widths need more.
std::vector<int> HorizontalLM::widths(int width) const
{
    std::vector<std::optional<int>> given(children_.size());
    int left = width - gaps(), waiting = static_cast<int>(children_.size()), share = 0;
    // Ends after a round that gives nothing. The check of waiting also keeps the division from a
    // zero divisor.
    for (bool has_given = true; has_given && waiting > 0;) {
        has_given = false;
        share = left >= 0 ? left / waiting : 0; // the least widths hold below it anyway
        for (std::size_t i = 0; i < given.size(); ++i)
            if (const int most = children_[i]->get_max_width(); !given[i] && most <= share) {
                given[i] = most;
                left -= most;
                --waiting;
                has_given = true;
            }
    }
    std::vector<int> widths;
    for (std::size_t i = 0; i < given.size(); ++i)
        widths.push_back(given[i] ? *given[i] : std::max(share, children_[i]->get_min_width()));
    return widths;
}

int HorizontalLM::get_height_for_width(int width) const
{
    const std::vector<int> widths = this->widths(width);
    int highest = 0;
    for (std::size_t i = 0; i < widths.size(); ++i)
        highest = std::max(highest, children_[i]->get_height_for_width(widths[i]));
    return highest + 2 * margin_;
}

void HorizontalLM::layout_elements(const QRect& place, LayoutResult& result) const
{
    // The outer width goes in, because widths() takes the margins off itself.
    const std::vector<int> widths = this->widths(place.width());
    const QRect inner = place.adjusted(margin_, margin_, -margin_, -margin_);
    int left = inner.left();
    for (std::size_t i = 0; i < widths.size(); ++i) {
        const ILayoutElement& child = *children_[i];
        const int height = child.get_height_for_width(widths[i]);
        const int shift =
            offset(child.get_alignment(), Qt::AlignVCenter, Qt::AlignBottom, inner.height() - height);
        QRect wanted(left, inner.top() + shift, widths[i], height);
        // Only the height is cut to the inner room; left, top and width stay as wanted.
        wanted.setHeight(
            std::max(0, wanted.intersected(QRect(left, inner.top(), widths[i], inner.height())).height()));
        child.layout_elements(wanted, result);
        left += widths[i] + spacing_;
    }
}

}
