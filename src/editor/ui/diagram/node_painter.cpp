/*
 * Turns a block into an ActionNode and paints such nodes and the lines between them. node_for() is
 * the step that reads the block and its model; draw_node() then needs only the ActionNode and the
 * theme. shown() cuts titles and infos to the node's width, and tool_tip() compares its result
 * with the full text to learn whether something was cut. draw_connectors() works from the layout
 * and needs no ActionNode.
 */
#include "editor/ui/diagram/node_painter.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/tree/command_tree.h"
#include "editor/ui/look/block_card.h"
#include "editor/ui/look/tinted_icons.h"

#include <QFontMetricsF>
#include <QPainter>
#include <QPainterPath>

namespace tarvik::editor {

namespace {

constexpr int ICON_SIZE = 20;
constexpr double MARGIN = 10, SPACING = 6, COLOR_BAR_WIDTH = 4;
constexpr double BUTTON_SIZE = 12, DOT_RADIUS = 2.5;
constexpr double TRUNK_X = 20; // of the line to what is inside a block, from the block's left side
constexpr std::size_t LONGEST_VALUE = 500;

// In the diagram's own units, so that they fit into its nodes with every size of texts.
QFont font_of(int pixels, QFont::Weight weight)
{
    QFont font("Roboto");
    font.setPixelSize(pixels);
    font.setWeight(weight);
    return font;
}

const QFont& title_font()
{
    static const QFont font = font_of(13, QFont::Bold);
    return font;
}

const QFont& info_font()
{
    static const QFont font = font_of(11, QFont::Normal);
    return font;
}

double text_start(const ActionNode& node)
{
    // 10 without an icon, 10 + 20 + 6 = 36 with one.
    return MARGIN + (node.icon.isNull() ? 0 : ICON_SIZE + SPACING);
}

QString shown(const QString& text, const QFont& font, const ActionNode& node)
{
    // A text that fits comes back unchanged, which tool_tip() relies on.
    return QFontMetricsF(font).elidedText(text, Qt::ElideRight,
                                          LAYOUT.node_width - text_start(node) - MARGIN);
}

QString text_of(const BlockInfo& info)
{
    QStringList texts;
    for (const auto& [label, value] : info) {
        // Cut first, so that simplified() works on the short text only. It turns line breaks and
        // runs of spaces into one space: the label "url" and a value of "a" and "b" on two lines
        // give "url: a b".
        const QString text = QString::fromStdString(shortened(value, LONGEST_VALUE)).simplified();
        texts += label.empty() ? text : QString::fromStdString(label) + ": " + text;
    }
    return texts.join(", ");
}

void draw_texts(QPainter& painter, const QRectF& place, const ActionNode& node, const Theme& theme)
{
    QRectF line = place.adjusted(text_start(node), 0, 0, 0);
    painter.setPen(node.is_selected ? theme.selected_text : theme.text_primary);
    painter.setFont(title_font());
    // With an info the title is centred in the top 18 units, at 9; the same rectangle moved down
    // by 14 puts the info's centre at 23. Without one the title is centred in the node's whole
    // height.
    if (!node.info.isEmpty())
        line.setBottom(line.top() + 18);
    painter.drawText(line, Qt::AlignLeft | Qt::AlignVCenter, shown(node.title, title_font(), node));
    if (node.info.isEmpty())
        return;
    line.moveTop(line.top() + 14);
    painter.setPen(node.is_selected ? theme.selected_text_tertiary : theme.text_tertiary);
    painter.setFont(info_font());
    painter.drawText(line, Qt::AlignLeft | Qt::AlignVCenter, shown(node.info, info_font(), node));
}

void draw_collapse_button(QPainter& painter, const QRectF& place, const ActionNode& node, const Theme& theme)
{
    painter.setPen(QPen(faded(theme.border, 0.5), 1));
    painter.setBrush(node.is_button_hovered ? theme.selected_bg : theme.bg);
    painter.drawEllipse(place.adjusted(0.5, 0.5, -0.5, -0.5));

    QPolygonF chevron({{-2.5, -1.25}, {0, 1.25}, {2.5, -1.25}}); // points down
    // Turned by -90 degrees, the tip goes from (0, 1.25) to (1.25, 0), so the chevron points
    // right.
    if (node.is_collapsed)
        chevron = QTransform().rotate(-90).map(chevron);
    painter.setPen(QPen(node.is_button_hovered ? theme.icon_selected : theme.icon_default, 1.5, Qt::SolidLine,
                        Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(Qt::NoBrush);
    painter.drawPolyline(chevron.translated(place.center()));
}

}

QString ActionNode::tool_tip() const
{
    if (shown(title, title_font(), *this) == title && shown(info, info_font(), *this) == info)
        return {};
    // Escaped because the tip is rich text, where a less-than sign in a title would be taken for
    // the start of a tag.
    const QString first = title.toHtmlEscaped();
    return info.isEmpty() ? "<p>" + first + "</p>" : "<p>" + first + "<br>" + info.toHtmlEscaped() + "</p>";
}

ActionNode node_for(const Block& block, const CommandTreeViewModel& model, bool is_selected,
                    qreal pixels_per_unit, const Theme& theme)
{
    const QModelIndex row = model.index_of(block);
    const auto data = [&](CommandTreeDataRoles role) { return row.data(static_cast<int>(role)); };
    // has_children, is_collapsed and is_button_hovered stay false here; the caller has to set them
    // before draw_node().
    ActionNode node{.title = row.data().toString(),
                    .info = text_of(data(CommandTreeDataRoles::PROPERTIES).value<BlockInfo>()),
                    .tint = topic_color(block, theme),
                    .is_selected = is_selected};
    if (const QString icon = data(CommandTreeDataRoles::ICON).toString(); !icon.isEmpty())
        node.icon = icon_picture(icon, ICON_SIZE, pixels_per_unit,
                                 is_selected ? theme.icon_selected : theme.icon_default, Tint::ALL_PAINT);
    return node;
}

const QColor& topic_color(const Block& block, const Theme& theme)
{
    return theme.action_menu_color(menu_place(block.type().menu_path).names.front());
}

QRectF place_of_collapse_button(const QRectF& node)
{
    // Centred on the node's bottom side, so half of it hangs below: with a bottom of 40 it reaches
    // from 34 to 46, and repainting the node's rectangle alone would miss 6 units.
    return {node.center().x() - BUTTON_SIZE / 2, node.bottom() - BUTTON_SIZE / 2, BUTTON_SIZE, BUTTON_SIZE};
}

void draw_node(QPainter& painter, const QRectF& place, const ActionNode& node, const Theme& theme)
{
    draw_block_card(painter, place, node.is_selected ? QStyle::State_Selected : QStyle::State_None, node.tint,
                    theme);
    QPainterPath bar;
    // The path is the whole rounded node, but the clip leaves only its left 4 units, so the bar
    // follows the round corners. The clip narrows the one the painter already has, and restore()
    // must undo it before the icon and the texts are drawn.
    bar.addRoundedRect(place, 5, 5);
    painter.save();
    painter.setClipRect(QRectF(place.topLeft(), QSizeF(COLOR_BAR_WIDTH, place.height())), Qt::IntersectClip);
    painter.fillPath(bar, node.tint);
    painter.restore();

    if (!node.icon.isNull())
        painter.drawPixmap(
            QRectF(place.left() + MARGIN, place.center().y() - ICON_SIZE / 2., ICON_SIZE, ICON_SIZE),
            node.icon, node.icon.rect());
    draw_texts(painter, place, node, theme);
    if (node.has_children)
        draw_collapse_button(painter, place_of_collapse_button(place), node, theme);
}

// Only what lies in the area: a line may be longer than a painter can draw.
void draw_connectors(QPainter& painter, const DiagramLayout& layout, const QRectF& area, const Theme& theme)
{
    painter.setPen(QPen(theme.disabled_border, 1.5));
    painter.setBrush(theme.disabled_border);
    const auto vertical = [&](double x, double from, double to) {
        // A line from 100 to 90000 in an area from 500 to 900 is drawn from 500 to 900; one wholly
        // above or below the area ends up with begin >= end and is left out.
        const double begin = std::max(from, area.top()), end = std::min(to, area.bottom());
        if (begin < end)
            painter.drawLine(QPointF(x, begin), QPointF(x, end));
    };
    const std::vector<DiagramLayout::Node>& nodes = layout.nodes();
    int last_of_scenario = 0;
    // All rows are looked at, not only those in the area, because a line may cross it while both
    // its ends lie outside.
    for (int row = 0; row < static_cast<int>(nodes.size()); ++row) {
        const auto& node = nodes[static_cast<std::size_t>(row)];
        if (node.parent < 0)
            last_of_scenario = row;
        if (node.last_child >= 0)
            vertical(layout.place(row).left() + TRUNK_X, layout.place(row).bottom(),
                     layout.place(node.last_child).center().y());
    }
    // With a single top-level row the target is that row's own top, which lies above its bottom,
    // and nothing is drawn.
    if (!nodes.empty())
        vertical(layout.place(0).left() + TRUNK_X, layout.place(0).bottom(),
                 layout.place(last_of_scenario).top());

    const auto [first, last] = layout.rows_in(area);
    for (int row = first; row <= last; ++row) {
        const QRectF place = layout.place(row);
        const auto& node = nodes[static_cast<std::size_t>(row)];
        if (node.last_child >= 0)
            painter.drawEllipse(QPointF(place.left() + TRUNK_X, place.bottom()), DOT_RADIUS, DOT_RADIUS);
        if (node.parent >= 0)
            painter.drawLine(QPointF(layout.place(node.parent).left() + TRUNK_X, place.center().y()),
                             QPointF(place.left(), place.center().y()));
    }
}

}
