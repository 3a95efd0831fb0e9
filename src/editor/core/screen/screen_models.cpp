/*
 * Keeps the found elements and the last picture of the robot's screen, each behind a shared mutex:
 * readers share the lock and get a copy, writers hold it alone. Edits of the list, apart from
 * replace(), go through change(), which signals once it has let go of the lock. ScreenshotModel
 * signals from set_image() only, and forget() makes it do so again even for the same picture.
 */
#include "editor/core/screen/screen_models.h"

#include "tarvik/base/errors.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

void check_index(std::size_t index, std::size_t size)
{
    if (index >= size)
        throw IndexError("There is no element " + std::to_string(index) + " among " + std::to_string(size));
}

}

ScreenElementListModel::ScreenElementListModel(std::vector<Element> elements, QObject* parent)
    : QObject(parent), elements_(std::move(elements))
{
}

std::vector<ScreenElementListModel::Element> ScreenElementListModel::elements() const
{
    std::shared_lock lock(mutex_);
    return elements_;
}

std::size_t ScreenElementListModel::size() const
{
    std::shared_lock lock(mutex_);
    return elements_.size();
}

ScreenElementListModel::Element ScreenElementListModel::at(std::size_t index) const
{
    std::shared_lock lock(mutex_);
    check_index(index, elements_.size());
    return elements_[index];
}

void ScreenElementListModel::insert(std::size_t index, Element element)
{
    change([&](std::vector<Element>& elements) {
        // The size plus one lets the index stand just behind the last element: with 3 elements, 3
        // appends and 4 throws. A throw leaves change() before its signal, so a failed insert is
        // not announced.
        check_index(index, elements.size() + 1);
        elements.insert(elements.begin() + static_cast<std::ptrdiff_t>(index), std::move(element));
    });
}

void ScreenElementListModel::append(Element element)
{
    change([&](std::vector<Element>& elements) { elements.push_back(std::move(element)); });
}

void ScreenElementListModel::extend(const std::vector<Element>& more)
{
    change(
        [&](std::vector<Element>& elements) { elements.insert(elements.end(), more.begin(), more.end()); });
}

void ScreenElementListModel::replace(std::size_t index, Element element)
{
    std::scoped_lock lock(mutex_);
    check_index(index, elements_.size());
    elements_[index] = std::move(element);
}

ScreenElementListModel::Element ScreenElementListModel::pop(std::size_t index)
{
    Element element;
    change([&](std::vector<Element>& elements) {
        check_index(index, elements.size());
        element = std::move(elements[index]);
        elements.erase(elements.begin() + static_cast<std::ptrdiff_t>(index));
    });
    return element;
}

void ScreenElementListModel::remove(const Element& element)
{
    change([&](std::vector<Element>& elements) {
        // Compares the pointers, not what they point to, and takes out the first match only; a
        // second entry of the same element stays.
        auto place = std::ranges::find(elements, element);
        if (place == elements.end())
            throw ValueError("The element is not in the list");
        elements.erase(place);
    });
}

void ScreenElementListModel::clear()
{
    change([](std::vector<Element>& elements) { elements.clear(); });
}

void ScreenElementListModel::change(const std::function<void(std::vector<Element>&)>& change)
{
    {
        std::scoped_lock lock(mutex_);
        change(elements_);
    }
    Q_EMIT data_changed(); // without the lock, because slots read and write the list
}

Screen ScreenshotModel::image() const
{
    std::shared_lock lock(mutex_);
    if (image_.empty())
        throw RuntimeError("No image set!");
    return image_;
}

UiSize ScreenshotModel::size() const
{
    // image() takes the lock itself, so this must not hold it too. Without a picture its
    // RuntimeError passes through.
    const Screen screen = image();
    return {screen.width(), screen.height()};
}

void ScreenshotModel::set_image(const Screen& image)
{
    Screen former;
    {
        std::scoped_lock lock(mutex_);
        former = std::exchange(image_, image);
    }
    // Runs after the lock is gone, so that slots may call image(). After forget() the former
    // picture is empty, which signals even if the same picture comes back.
    if (former.empty() || !(former == image))
        Q_EMIT data_changed();
}

void ScreenshotModel::forget()
{
    std::scoped_lock lock(mutex_);
    image_ = {};
}

}

#include "moc_screen_models.cpp"
