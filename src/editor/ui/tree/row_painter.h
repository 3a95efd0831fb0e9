#pragma once

#include "editor/ui/tree/row_layout.h"

#include <QStyledItemDelegate>
#include <QTimer>

class QTreeView;

namespace tarvik::editor {

// Draws each block as a card: what became of it, its name, what is set for it, and when it runs. All that it
// shows comes from the model, which has it ready; nothing here waits for a run.
class TreeCommandStyledDelegate final : public QStyledItemDelegate
{
    Q_OBJECT

public:
    static constexpr int LEAST_HEIGHT = 12; // that of the insertion cursor

    explicit TreeCommandStyledDelegate(QTreeView* view);

    // The icons of running blocks turn. Not while a robot works on this very screen: it waits until that
    // rests.
    void set_animated(bool animated) { is_animated_ = animated; }

    void paint(QPainter* painter, const QStyleOptionViewItem& option,
               const QModelIndex& index) const override;
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override;

    static QRect place_of_chevron(const QRect& row); // a click there opens and closes the row

private:
    struct Card;
    Card card_of(const QModelIndex& index) const;
    HorizontalLM layout_of(const Card& card) const;
    void paint_icons(QPainter& painter, const LayoutResult& places, const Card& card,
                     const QStyleOptionViewItem& option, const QModelIndex& index) const;
    void paint_state(QPainter& painter, const QRect& place, const QModelIndex& index) const;
    void paint_texts(QPainter& painter, const LayoutResult& places, const Card& card, bool is_selected) const;

    QTreeView* const view_;
    const QFont title_font_, disabled_title_font_, label_font_, value_font_;
    bool is_animated_ = true;
    mutable QRegion moving_; // where the icons of running blocks are, until they are drawn again
    mutable QTimer next_picture_;
};

}
