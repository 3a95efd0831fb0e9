#pragma once

#include "editor/core/screen/screen_element.h"

#include <QObject>

#include <memory>
#include <mutex>
#include <shared_mutex>

namespace tarvik::editor {

// What was found on the robot's screen. Any thread may read and write it; who hears of a change may do so at
// once.
class ScreenElementListModel final : public QObject
{
    Q_OBJECT

public:
    using Element = std::shared_ptr<ScreenElementModel>;

    explicit ScreenElementListModel(std::vector<Element> elements = {}, QObject* parent = nullptr);

    std::vector<Element> elements() const; // as they are now
    std::size_t size() const;
    Element at(std::size_t index) const; // throws IndexError, like all that take an index

    void insert(std::size_t index, Element element);
    void append(Element element);
    void extend(const std::vector<Element>& elements);
    void replace(std::size_t index, Element element); // the only change without a signal
    Element pop(std::size_t index);
    void remove(const Element& element); // throws ValueError when it is not there
    void clear();

Q_SIGNALS:
    void data_changed();

private:
    void change(const std::function<void(std::vector<Element>&)>& change);

    mutable std::shared_mutex mutex_;
    std::vector<Element> elements_;
};

// The robot's screen as it was last seen.
class ScreenshotModel final : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    Screen image() const; // throws RuntimeError "No image set!"
    UiSize size() const;
    void set_image(const Screen& image);
    void forget(); // the next picture is new in any case

Q_SIGNALS:
    void data_changed(); // never for an equal picture

private:
    mutable std::shared_mutex mutex_;
    Screen image_;
};

// What the screen's view shows.
struct ScreenSceneModel
{
    std::shared_ptr<ScreenshotModel> screenshot_model;
    std::shared_ptr<ScreenElementListModel> element_list_model;
};

}
