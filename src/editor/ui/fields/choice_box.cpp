/*
 * Keeps a value beside each item of a combo box, so that item i stands for contents_[i]. select()
 * makes the item of an equal value current, or else clears the index and keeps the value in
 * other_, which content() returns while no item is current.
 */
#include "editor/ui/fields/choice_box.h"

namespace tarvik::editor {

void ChoiceBox::add(const QString& text, Value content, const QString& tool_tip)
{
    contents_.push_back(std::move(content));
    addItem(text);
    if (!tool_tip.isEmpty())
        setItemData(count() - 1, tool_tip, Qt::ToolTipRole);
}

const Value& ChoiceBox::content() const
{
    return currentIndex() < 0 ? other_ : contents_.at(static_cast<std::size_t>(currentIndex()));
}

void ChoiceBox::select(const Value& content)
{
    const auto found = std::ranges::find(contents_, content);
    if (found != contents_.end())
        return setCurrentIndex(static_cast<int>(found - contents_.begin()));
    other_ = content;
    setPlaceholderText(QString::fromStdString(content.is_text() ? content.as_text() : printed(content)));
    // The placeholder appears only without a current item, and content() needs the negative index
    // to return other_.
    setCurrentIndex(-1);
}

bool ChoiceBox::is_offered(const Value& content) const
{
    return std::ranges::find(contents_, content) != contents_.end();
}

}
