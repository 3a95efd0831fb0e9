/*
 * Draws a row of the variable tree as an icon followed by four runs of text, each with a font and
 * color of its own. The texts come from the model's roles. Painting and measuring both build their
 * pieces with pieces_of, so the width asked of the view fits what is drawn.
 */
#include "editor/ui/variables/variable_delegate.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/expression/string_literal.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/variables/variable_model.h"

#include <QPainter>

namespace tarvik::editor {

namespace {

constexpr int PADDING = 3;

struct Piece
{
    QString text;
    QFont font;
    QColor color;

    int width() const { return QFontMetrics(font).horizontalAdvance(text); }
};

QString cut(const QString& text)
{
    return QString::fromStdString(shortened(text.toStdString(), 64));
}

// Name and value are cut separately, so a long name doesn't use up the room of the value. On a
// selected row all pieces take the highlight's text color, since orange or gray could be hard to
// read there.
std::vector<Piece> pieces_of(const QModelIndex& index, const QStyleOptionViewItem& option)
{
    QFont font("Roboto Mono", option.font.pointSize());
    QFont bold = font, italic = font;
    bold.setBold(true);
    italic.setItalic(true);
    const bool is_dark = current_theme().name == StyleTheme::DARK;
    const bool is_selected = option.state & QStyle::State_Selected;
    const QColor text = option.palette.color(is_selected ? QPalette::HighlightedText : QPalette::Text);
    const QColor orange = is_dark ? "#ffa500" : "#b25f00", gray = is_dark ? "#a0a0a0" : "#707070";
    const QString key = index.data(KEY).toString();
    // A key with a space is written as a string literal, which shows where it begins and ends.
    return {{cut(key.contains(' ') ? string_literal(key) : key), bold, is_selected ? text : orange},
            {" = ", font, text},
            {"{" + index.data(TYPE).toString() + "} ", italic, is_selected ? text : gray},
            {cut(index.data(TEXT).toString()), font, text}};
}

}

void VariableDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option,
                             const QModelIndex& index) const
{
    const QWidget* view = option.widget;
    view->style()->drawPrimitive(QStyle::PE_PanelItemViewItem, &option, painter, view);

    QRect rest = option.rect.adjusted(PADDING, 0, 0, 0);
    const int side = rest.height() - 2 * PADDING;
    get_svg_renderer(index.data(ICON).toString(), option.palette.color(QPalette::WindowText), Tint::ALL_PAINT)
        .render(painter, QRect(rest.left(), rest.top() + PADDING, side, side));
    // With a row height of 22 the icon is 16 wide, and the text starts at 3 + 16 + 3 = 22.
    rest.setLeft(rest.left() + side + PADDING);

    painter->save();
    for (const Piece& piece : pieces_of(index, option)) {
        painter->setFont(piece.font);
        painter->setPen(piece.color);
        painter->drawText(rest, Qt::AlignVCenter | Qt::TextSingleLine, piece.text);
        rest.setLeft(rest.left() + piece.width());
    }
    painter->restore();
}

QSize VariableDelegate::sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const
{
    const int height = option.fontMetrics.height() + 2 * PADDING;
    // Room for the icon, its padding and a margin at the end: a font height of 16 gives a height
    // of 22 and a start of 28, 6 more than where the text begins.
    int width = height + 2 * PADDING;
    for (const Piece& piece : pieces_of(index, option))
        width += piece.width();
    return {width, height};
}

}
