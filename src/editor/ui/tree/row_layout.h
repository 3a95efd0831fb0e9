#pragma once

#include <QFont>
#include <QRect>

#include <algorithm>
#include <map>
#include <memory>
#include <vector>

// Boxes and wrapped texts, side by side or one below the other. A layout is made whole and never changes, so
// it can be measured and placed as often as somebody likes.
namespace tarvik::editor {

// Where each item went, by its id.
using LayoutResult = std::map<int, QRect>;

class ILayoutElement
{
public:
    virtual ~ILayoutElement() = default;

    virtual int get_min_width() const = 0; // that of its widest word
    virtual int get_max_width() const = 0; // all on one line
    virtual int get_height_for_width(int width) const = 0;
    virtual void layout_elements(const QRect& place, LayoutResult& result) const = 0;
    virtual Qt::Alignment get_alignment() const { return Qt::AlignTop | Qt::AlignLeft; }
};
using LayoutElements = std::vector<std::shared_ptr<const ILayoutElement>>;

class RectItem final : public ILayoutElement
{
public:
    RectItem(int id, QSize size) : id_(id), size_(size) {}

    int get_min_width() const override { return size_.width(); }
    int get_max_width() const override { return size_.width(); }
    int get_height_for_width(int) const override { return size_.height(); }
    void layout_elements(const QRect& place, LayoutResult& result) const override { result[id_] = place; }
    Qt::Alignment get_alignment() const override { return Qt::AlignCenter; }

private:
    const int id_;
    const QSize size_;
};

// Breaks between words, never inside one.
class TextItem final : public ILayoutElement
{
public:
    TextItem(int id, QString text, const QFont& font);

    int get_min_width() const override;
    int get_max_width() const override { return max_width_; }
    int get_height_for_width(int width) const override;
    void layout_elements(const QRect& place, LayoutResult& result) const override { result[id_] = place; }

private:
    const int id_;
    const QString text_;
    const QFont font_;
    int max_width_, full_height_;
    mutable int min_width_ = -1;                           // measured when it is first needed
    mutable int wrapped_width_ = -1, wrapped_height_ = -1; // the last answer, which is asked for again
};

class LayoutManager : public ILayoutElement
{
protected:
    LayoutManager(LayoutElements children, int margin, int spacing)
        : children_(std::move(children)), margin_(margin), spacing_(spacing)
    {
    }
    int gaps() const { return 2 * margin_ + std::max(0, static_cast<int>(children_.size()) - 1) * spacing_; }

    const LayoutElements children_;
    const int margin_, spacing_;
};

class VerticalLM final : public LayoutManager
{
public:
    explicit VerticalLM(LayoutElements children, int margin = 0, int spacing = 0)
        : LayoutManager(std::move(children), margin, spacing)
    {
    }

    int get_min_width() const override;
    int get_max_width() const override;
    int get_height_for_width(int width) const override;
    void layout_elements(const QRect& place, LayoutResult& result) const override;
};

// Children that need less than an equal share of the width leave the rest to the others.
class HorizontalLM final : public LayoutManager
{
public:
    explicit HorizontalLM(LayoutElements children, int margin = 0, int spacing = 0)
        : LayoutManager(std::move(children), margin, spacing)
    {
    }

    int get_min_width() const override;
    int get_max_width() const override;
    int get_height_for_width(int width) const override;
    void layout_elements(const QRect& place, LayoutResult& result) const override;

private:
    std::vector<int> widths(int width) const;
};

// On one line when everything fits there, else one below the other.
class HybridLM final : public ILayoutElement
{
public:
    explicit HybridLM(const LayoutElements& children, int margin = 0, int spacing = 0)
        : horizontal_(children, margin, spacing), vertical_(children, margin, spacing)
    {
    }

    int get_min_width() const override { return vertical_.get_min_width(); }
    int get_max_width() const override { return horizontal_.get_max_width(); }
    int get_height_for_width(int width) const override { return used(width).get_height_for_width(width); }
    void layout_elements(const QRect& place, LayoutResult& result) const override
    {
        used(place.width()).layout_elements(place, result);
    }

private:
    const ILayoutElement& used(int width) const
    {
        return width >= horizontal_.get_max_width() ? static_cast<const ILayoutElement&>(horizontal_)
                                                    : vertical_;
    }

    const HorizontalLM horizontal_;
    const VerticalLM vertical_;
};

}
