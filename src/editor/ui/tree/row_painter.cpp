/*
 * Turns what the model says about a row into a height and a picture. For a block, sizeHint() and
 * paint() each collect its texts and marks in a card and build the same layout from it: the first
 * asks for the height, the second for the places, which the painting methods look up by their Part
 * ids. Both have to allow the same width, else texts wrap into more lines than the row has room
 * for. The insertion cursor is a row without a card. Painting a running block starts a timer,
 * which asks for the next painting.
 */
#include "editor/ui/tree/row_painter.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/tree/command_tree.h"
#include "editor/ui/look/block_card.h"
#include "editor/ui/look/state_icons.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <QHeaderView>
#include <QPainter>
#include <QTreeView>

#include <chrono>

namespace tarvik::editor {

namespace {

using Role = CommandTreeDataRoles;
using namespace std::chrono_literals;

constexpr int MARGIN = 6, SPACING = 6, TEXT_SPACING = 3;
constexpr int ICON_SIZE = 16;
constexpr QColor CURSOR_COLOR(255, 0, 0), HOVERED_CURSOR_COLOR(255, 100, 100);
constexpr int MAX_PROPERTY_VALUE_LENGTH = 200, MAX_PROPERTY_VALUE_LINES = 3;

// Where a card's parts are found in its layout. Label and value of the n-th property follow in pairs.
enum Part
{
    CHEVRON,
    STATUS,
    ICON,
    TITLE,
    // Has to stay last, as the ids from here on are open-ended: the first property has 4 for its
    // label and 5 for its value, the second 6 and 7.
    FIRST_PROPERTY,
};

QFont font_of(int points, QFont::Weight weight)
{
    return QFont("Roboto", points, weight);
}

QFont struck_out(QFont font)
{
    font.setItalic(true);
    font.setStrikeOut(true);
    return font;
}

// Paths and addresses have no blanks, and would run out of the card.
QString with_places_to_break(const QString& text)
{
    constexpr int LONGEST_WORD = 24;
    QString broken;
    int word = 0;
    for (const QChar letter : text) {
        broken += letter;
        // Counts the characters since the last blank or the last break put in.
        word = letter.isSpace() ? 0 : word + 1;
        const bool is_sign = letter.isPunct() || letter.isSymbol();
        // A sign is the better place, so from the 13th character on a break follows the first one
        // that comes; without a sign it follows the 25th character.
        if (word > LONGEST_WORD || (word > LONGEST_WORD / 2 && is_sign))
            if (!letter.isHighSurrogate()) {
                broken += QChar(0x200B); // a break that can't be seen
                word = 0;
            }
    }
    return broken;
}

// Looks for the third line end and puts the dots in its place: four lines a, b, c, d become a, b,
// c... and a text with fewer line ends stays whole. The limit on the length comes after that.
QString shortened_value(std::string text)
{
    std::size_t end = 0;
    for (int line = 0; line < MAX_PROPERTY_VALUE_LINES && end != text.npos; ++line)
        end = text.find('\n', line == 0 ? 0 : end + 1);
    if (end != text.npos)
        text.replace(end, text.npos, "...");
    return QString::fromStdString(shortened(text, MAX_PROPERTY_VALUE_LENGTH));
}

// The picture is made for the width alone, so the place should be square.
void draw_icon(QPainter& painter, const QRect& place, const QString& path, const QColor& color, Tint tint)
{
    painter.drawPixmap(place, icon_picture(path, place.width(), pixels_per_unit(painter), color, tint));
}

// An arrowhead at the left that runs out into a bar up to the right edge. In a row 12 high the
// depth is 12 / 2 - 2 = 4, so the head is 8 wide and the bar starts 4 below the top.
void draw_cursor(QPainter& painter, const QRect& row, bool is_hovered)
{
    const int depth = row.height() / 2 - 2, left = row.left() + 1;
    const QPolygon arrow({{left, row.top()},
                          {left + 2 * depth, row.top() + depth},
                          {row.right(), row.top() + depth},
                          {row.right(), row.bottom() - depth},
                          {left + 2 * depth, row.bottom() - depth},
                          {left, row.bottom()}});
    painter.setPen(Qt::NoPen);
    painter.setBrush(is_hovered ? HOVERED_CURSOR_COLOR : CURSOR_COLOR);
    painter.drawPolygon(arrow);
}

}

// What a block's row shows, read from the model once for a measurement or a painting, so that the
// layout and the drawing work on the very same texts.
struct TreeCommandStyledDelegate::Card
{
    QString title;
    std::vector<std::pair<QString, QString>> properties;
    bool is_disabled, has_children;
    std::vector<QLatin1StringView> marks; // icons in the upper right corner

    // Two marks take 2 * 17 + 2 = 36 pixels. The layout gets that much less width, so texts never
    // run under the marks.
    int width_of_marks() const
    {
        return marks.empty() ? 0 : static_cast<int>(marks.size()) * (ICON_SIZE + 1) + 2;
    }
};

// The struck-out font is made from title_font_, which is declared before it and so is ready by
// then.
TreeCommandStyledDelegate::TreeCommandStyledDelegate(QTreeView* view)
    : QStyledItemDelegate(view), view_(view), title_font_(font_of(10, QFont::Bold)),
      disabled_title_font_(struck_out(title_font_)), label_font_(font_of(8, QFont::Bold)),
      value_font_(font_of(8, QFont::Normal))
{
    next_picture_.setSingleShot(true);
    next_picture_.setInterval(40ms);
    // The region is emptied before the update. Blocks that still run add their places again when
    // they are painted, and that starts the timer anew; once none is painted, it rests.
    on(&next_picture_, &QTimer::timeout, this,
       [this] { view_->viewport()->update(std::exchange(moving_, {})); });
}

// Values are shortened before they get their places to break, so the invisible characters don't
// count towards the limit.
TreeCommandStyledDelegate::Card TreeCommandStyledDelegate::card_of(const QModelIndex& index) const
{
    auto data = [&](Role role) { return index.data(static_cast<int>(role)); };
    Card card{.title = with_places_to_break(index.data().toString()),
              .is_disabled = data(Role::ENABLED) == "Disabled",
              .has_children = index.model()->hasChildren(index)};
    for (const auto& [label, value] : data(Role::PROPERTIES).value<BlockInfo>())
        card.properties.emplace_back(QString::fromStdString(label),
                                     with_places_to_break(shortened_value(value)));

    if (data(Role::IMPORTED).toBool())
        card.marks.push_back(Rc_IconsPaths::IMPORT_1);
    // Plainly enabled and disabled blocks get no mark for it; a disabled one is known by its
    // struck-out title.
    if (const QString enabled = data(Role::ENABLED).toString(); !enabled.isEmpty())
        if (auto state = enum_from<EnableState>(enabled.toStdString());
            state != EnableState::ENABLED && state != EnableState::DISABLED)
            card.marks.push_back(enable_state_icon(state));
    // The mark needs an explicit false: a block for which the model has no answer stays without
    // one.
    if (const QVariant required = data(Role::REQUIRED); required.isValid() && !required.toBool())
        card.marks.push_back(Rc_IconsPaths::CIRCLE_OPTIONAL);
    return card;
}

// Chevron, state and icon stand left of a column with the title on top and the properties below.
// The properties share one line if they all fit there, else each gets its own.
HorizontalLM TreeCommandStyledDelegate::layout_of(const Card& card) const
{
    auto square = [](Part part) { return std::make_shared<RectItem>(part, QSize(ICON_SIZE, ICON_SIZE)); };
    LayoutElements properties;
    int id = FIRST_PROPERTY;
    for (const auto& [label, value] : card.properties) {
        LayoutElements texts;
        if (!label.isEmpty())
            texts.push_back(std::make_shared<TextItem>(id, label, label_font_));
        if (!value.isEmpty())
            texts.push_back(std::make_shared<TextItem>(id + 1, value, value_font_));
        // Counts on even when a text is empty and left out, because paint_texts() numbers the
        // properties in the same way.
        id += 2;
        if (!texts.empty())
            properties.push_back(std::make_shared<HorizontalLM>(std::move(texts), 0, TEXT_SPACING));
    }
    LayoutElements content{
        std::make_shared<TextItem>(TITLE, card.title, card.is_disabled ? disabled_title_font_ : title_font_)};
    if (!properties.empty())
        content.push_back(std::make_shared<HybridLM>(std::move(properties), 0, TEXT_SPACING));
    // Without children the chevron keeps one pixel of width. Its height of 1 is no real size: only
    // its left edge is used, and paint_icons() takes the top from the state icon.
    return HorizontalLM({std::make_shared<RectItem>(CHEVRON, QSize(card.has_children ? ICON_SIZE : 1, 1)),
                         square(STATUS), square(ICON),
                         std::make_shared<VerticalLM>(std::move(content), 0, TEXT_SPACING)},
                        MARGIN, SPACING);
}

// The height depends on how the texts wrap, so the width left for the card is worked out first. In
// a column of 400, with two parents at an indentation of 20 and one mark, that is 400 - 40 - 19 =
// 341.
QSize TreeCommandStyledDelegate::sizeHint(const QStyleOptionViewItem&, const QModelIndex& index) const
{
    const int column = view_->header()->sectionSize(0);
    if (index.data(static_cast<int>(Role::TYPE)) == "cursor")
        return {column, LEAST_HEIGHT};
    int indentation = 0;
    for (QModelIndex around = index.parent(); around.isValid(); around = around.parent())
        indentation += view_->indentation();
    const Card card = card_of(index);
    return {column, layout_of(card).get_height_for_width(column - indentation - card.width_of_marks())};
}

// Reaches from the row's left edge over the margin and the icon to the middle of the gap behind
// it, 6 + 16 + 3 = 25 pixels, and over the whole height, so that it is easy to hit.
QRect TreeCommandStyledDelegate::place_of_chevron(const QRect& row)
{
    return {row.left(), row.top(), MARGIN + ICON_SIZE + SPACING / 2, row.height()};
}

void TreeCommandStyledDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option,
                                      const QModelIndex& index) const
{
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    if (index.data(static_cast<int>(Role::TYPE)) == "cursor") {
        draw_cursor(*painter, option.rect, option.state & QStyle::State_MouseOver);
        // This way out has to restore the painter too, as the view goes on to use it for other
        // rows.
        return painter->restore();
    }
    const auto section = enum_from<ActionMenuName>(
        index.data(static_cast<int>(Role::MENU_PATH_MAIN)).toString().toStdString());
    draw_block_card(*painter, QRectF(option.rect).adjusted(1.5, 1.5, -1.5, -1.5), option.state,
                    current_theme().action_menu_color(section), current_theme());

    const Card card = card_of(index);
    LayoutResult places;
    // Takes off the same width for the marks as sizeHint() does, so the texts wrap as they were
    // measured.
    layout_of(card).layout_elements(option.rect.adjusted(0, 0, -card.width_of_marks(), 0), places);
    paint_icons(*painter, places, card, option, index);
    paint_texts(*painter, places, card, option.state & QStyle::State_Selected);

    // Drawn last, so that the dot lies on top of the card: the insertion cursor is somewhere
    // inside this block.
    if (index.data(static_cast<int>(Role::HAS_CURSOR_IN_CHILDREN)).toBool()) {
        painter->setPen(Qt::NoPen);
        painter->setBrush(CURSOR_COLOR);
        painter->drawEllipse(option.rect.left(), option.rect.center().y() - 4, 8, 8);
    }
    painter->restore();
}

void TreeCommandStyledDelegate::paint_icons(QPainter& painter, const LayoutResult& places, const Card& card,
                                            const QStyleOptionViewItem& option,
                                            const QModelIndex& index) const
{
    const Theme& theme = current_theme();
    const QColor& color = option.state & QStyle::State_Selected ? theme.icon_selected : theme.icon_default;
    if (card.has_children) {
        const QRect place(places.at(CHEVRON).left(), places.at(STATUS).top(), ICON_SIZE, ICON_SIZE);
        const bool is_open = option.state & QStyle::State_Open;
        draw_icon(painter, place, is_open ? Rc_IconsPaths::CHEVRON_LG_DOWN : Rc_IconsPaths::CHEVRON_LG_RIGHT,
                  color, Tint::BLACK);
    }
    paint_state(painter, places.at(STATUS), index);
    if (const QString icon = index.data(static_cast<int>(Role::ICON)).toString(); !icon.isEmpty())
        draw_icon(painter, places.at(ICON), icon, color, Tint::ALL_PAINT);

    // The row of marks starts further left the more there are, and the last one always ends 6
    // pixels before the right edge.
    QRect mark(option.rect.right() - card.width_of_marks() - 2, option.rect.top() + 4, ICON_SIZE, ICON_SIZE);
    for (const QLatin1StringView icon : card.marks) {
        draw_icon(painter, mark, icon, color, Tint::BLACK);
        mark.translate(ICON_SIZE + 1, 0);
    }
}

void TreeCommandStyledDelegate::paint_state(QPainter& painter, const QRect& place,
                                            const QModelIndex& index) const
{
    const auto state = static_cast<ExecuteState>(index.data(static_cast<int>(Role::STATUS)).toInt());
    // When animation is off, a running block gets its still icon below, and no further painting is
    // asked for.
    if (state == ExecuteState::RUNNING && is_animated_) {
        QSvgRenderer& moving = get_svg_renderer(state_icon(state), Qt::black);
        moving.setFramesPerSecond(0); // else its own timer would go on when nobody looks
        moving.render(&painter, place);
        moving_ += place;
        // Starting a timer that already runs would set it back, and frequent paintings could then
        // put off the next picture again and again.
        if (!next_picture_.isActive())
            next_picture_.start();
    } else if (!state_icon(state).isEmpty())
        draw_icon(painter, place, state_icon(state), Qt::black, Tint::BLACK);
}

void TreeCommandStyledDelegate::paint_texts(QPainter& painter, const LayoutResult& places, const Card& card,
                                            bool is_selected) const
{
    const Theme& theme = current_theme();
    auto draw = [&](int part, const QString& text, const QFont& font, const QColor& color) {
        // layout_of() leaves empty property texts out, so there is no place for them and at()
        // would throw.
        if (text.isEmpty())
            return;
        painter.setFont(font);
        painter.setPen(color);
        // Flags and fonts match those that TextItem measured with; a change on one side alone
        // would make texts wrap differently from the room they were given.
        painter.drawText(places.at(part), Qt::AlignLeft | Qt::AlignTop | Qt::TextWordWrap, text);
    };
    if (card.is_disabled)
        draw(TITLE, card.title, disabled_title_font_,
             is_selected ? faded(theme.selected_text, 0.7) : theme.disabled_text);
    else
        draw(TITLE, card.title, title_font_, is_selected ? theme.selected_text : theme.text_primary);
    int part = FIRST_PROPERTY;
    for (const auto& [label, value] : card.properties) {
        draw(part, label, label_font_, is_selected ? theme.selected_text_secondary : theme.text_secondary);
        draw(part + 1, value, value_font_, is_selected ? theme.selected_text_tertiary : theme.text_tertiary);
        // Moves on by two for each property, drawn or not, to stay in step with the ids from
        // layout_of().
        part += 2;
    }
}

}

#include "moc_row_painter.cpp"
