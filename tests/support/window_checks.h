/*
 * Checks the finished layout of a window: whether texts have enough room, whether form labels
 * stand level with their fields, and whether the tab key moves in a sensible order. Each check
 * walks the window's children, skips what isn't visible in it and reports failures through the
 * test framework without stopping. Sizes and places must be settled by the layout before.
 */
#pragma once

#include <QAbstractButton>
#include <QFormLayout>
#include <QLabel>
#include <QTabBar>

#include <gmock/gmock.h>

inline std::string described(const QWidget& widget)
{
    return std::string(widget.metaObject()->className()) + " " + widget.objectName().toStdString();
}

// What a widget needs so that all of its text is seen.
inline QSize wanted_size(const QWidget& widget)
{
    // The width of 0 for a wrapping label demands nothing; its height is what counts. Scaled
    // labels and other widgets get -1 by -1, which always fits.
    if (const auto* label = qobject_cast<const QLabel*>(&widget))
        return label->hasScaledContents() ? QSize()
               : label->wordWrap()        ? QSize(0, label->heightForWidth(label->width()))
                                          : label->sizeHint();
    if (qobject_cast<const QAbstractButton*>(&widget) || qobject_cast<const QTabBar*>(&widget))
        return widget.sizeHint();
    return {};
}

inline void expect_all_texts_seen(const QWidget& window)
{
    for (const QWidget* widget : window.findChildren<QWidget*>()) {
        if (!widget->isVisibleTo(&window))
            continue;
        const QSize size = wanted_size(*widget);
        EXPECT_GE(widget->width(), size.width()) << described(*widget) << " is cut off";
        EXPECT_GE(widget->height(), size.height()) << described(*widget) << " is cut off";
    }
}

inline void expect_labels_on_the_lines_of_their_fields(const QWidget& window)
{
    // Taller fields, such as boxes for several lines, are skipped, since their middle is no guide
    // for the label.
    constexpr int ONE_LINE = 32;
    for (const QFormLayout* form : window.findChildren<QFormLayout*>())
        for (int row = 0; row < form->rowCount(); ++row) {
            const QLayoutItem *label = form->itemAt(row, QFormLayout::LabelRole),
                              *field = form->itemAt(row, QFormLayout::FieldRole);
            // The tests for null come first, as a row can lack a label or field, and an item can
            // hold a layout instead of a widget.
            if (!label || !field || !label->widget() || !field->widget() ||
                !field->widget()->isVisibleTo(&window) || field->geometry().height() > ONE_LINE ||
                label->geometry().bottom() <
                    field->geometry().top()) // narrow forms have them below each other
                continue;
            // One pixel is allowed because heights that differ by an odd number can't have exactly
            // the same middle.
            EXPECT_NEAR(label->geometry().center().y(), field->geometry().center().y(), 1)
                << described(*label->widget());
        }
}

// The tab key goes down and to the right, never back up a column.
inline void expect_tab_key_in_reading_order(const QWidget& window)
{
    const QWidget* last = nullptr;
    // The focus chain is a ring, so the walk ends when it is back at the window.
    for (const QWidget* next = window.nextInFocusChain(); next != &window; next = next->nextInFocusChain()) {
        // A widget with a focus proxy passes the focus on, so its own place doesn't matter.
        if (!next->isVisibleTo(&window) || !(next->focusPolicy() & Qt::TabFocus) || next->focusProxy())
            continue;
        // Places are taken relative to the window, since widgets with different parents couldn't
        // be compared otherwise.
        const QRect place(next->mapTo(&window, QPoint()), next->size());
        if (last) {
            const QRect before(last->mapTo(&window, QPoint()), last->size());
            // One direction is enough: from (10, 100) to (200, 20) begins a new column and passes.
            // From (10, 100) to (10, 40) goes back up and fails, as does (200, 20) to (10, 20).
            EXPECT_TRUE(place.left() > before.left() || place.top() > before.top())
                << "from " << described(*last) << " to " << described(*next);
        }
        last = next;
    }
}
