/*
 * Keeps a list of earlier prompts and mirrors it in a combo box. Row and index in history_ are the
 * same, which picking and deleting rely on. Every change goes through set_history(), which fills
 * the box anew.
 */
#include "editor/ui/assistant/ai_history_selector.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

constexpr std::size_t MOST = 20;

const std::string& prompt_of(const Value& entry)
{
    return entry.is_text() ? entry.as_text() : entry["prompt"].as_text();
}

// "[05.03.25 14:07:09] Log in and open the list of i..."
QString line_of(const Value& entry)
{
    const auto* time = entry["timestamp"].get_if<DateTime>();
    if (!time)
        return QString::fromStdString(shortened(prompt_of(entry), 50)).replace('\n', ' ');
    const DateTime::Fields at = time->fields();
    const std::string line =
        fmt::format("[{:02}.{:02}.{:02} {:02}:{:02}:{:02}] {}", at.day, at.month, at.year % 100, at.hour,
                    at.minute, at.second, shortened(prompt_of(entry), 36));
    return QString::fromStdString(line).replace('\n', ' ');
}

}

AIHistorySelector::AIHistorySelector(QWidget* parent) : QWidget(parent)
{
    setupUi(this);
    apply_themed_icons({{delete_item_button, Rc_IconsPaths::DELETE}, {clear_button, Rc_IconsPaths::RUBBER}});
    // activated comes from a choice of the user and not from setCurrentIndex(), so refilling the
    // box selects no prompt.
    on(combo, &QComboBox::activated, this,
       [this](int row) { Q_EMIT selected(QString::fromStdString(prompt_of(history_.at(row)))); });
    on(delete_item_button, &QToolButton::clicked, this, [this] {
        ValueList others = history_;
        if (combo->currentIndex() < 0)
            return;
        others.erase(others.begin() + combo->currentIndex());
        set_history(std::move(others));
    });
    on(clear_button, &QToolButton::clicked, this, [this] { set_history({}); });
    set_history({});
}

void AIHistorySelector::set_history(ValueList history)
{
    history_ = std::move(history);
    combo->clear();
    for (const Value& entry : history_)
        combo->addItem(line_of(entry), QString::fromStdString(prompt_of(entry)));
    // A box that was empty makes its first item current. With -1 nothing is chosen, and the delete
    // button does nothing until the user picks a row.
    combo->setCurrentIndex(-1);
}

void AIHistorySelector::add_prompt(const QString& prompt)
{
    const std::string text = prompt.toStdString();
    ValueList history{ValueMap{{"prompt", text}, {"timestamp", DateTime::now_local()}}};
    // The new entry already stands in front; older ones with the same text are left out, so a
    // repeated prompt moves up instead of standing there twice.
    std::ranges::remove_copy(history_, std::back_inserter(history), text, prompt_of);
    // With 20 different entries before, there are now 21, and the oldest falls off. The minimum
    // keeps a short list from being padded with empty values.
    history.resize(std::min(history.size(), MOST));
    set_history(std::move(history));
}

}

#include "moc_ai_history_selector.cpp"
