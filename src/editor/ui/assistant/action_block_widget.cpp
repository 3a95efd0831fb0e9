#include "editor/ui/assistant/action_block_widget.h"

#include "editor/core/assistant/described_blocks.h"
#include "editor/core/assistant/view_text.h"
#include "editor/core/blocks/families.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/assistant/block_contents.h"
#include "editor/ui/look/block_card.h"
#include "editor/ui/look/state_icons.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/discard.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/undo_keys.h"

#include <QApplication>
#include <QHelpEvent>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <QRegularExpression>
#include <QToolTip>
#include <QVBoxLayout>

namespace tarvik::editor {

namespace {

constexpr int ICON = 16, SPACING = 4, INDENT = 12, CROSS = 18;
constexpr const char *WAITING = "#f59e0b", *ADDED = "#22c55e", *REMOVED = "#ef4444";

void draw_icon(QPainter& painter, const QRect& place, const QString& path, const QColor& color,
               Tint tint = Tint::BLACK)
{
    painter.drawPixmap(place, icon_picture(path, ICON, pixels_per_unit(painter), color, tint));
}

QFont small_font(const QFont& font)
{
    QFont small = font;
    small.setPointSizeF(font.pointSizeF() * 0.85);
    return small;
}

// The marks of a text that the service copied from what it was told.
QString plain_label(const QString& text)
{
    static const QRegularExpression MARKS(
        R"(^([\x{1F000}-\x{1FFFF}\x{2600}-\x{27BF}]+\s*)?([•▼▶]\s*)?(│\s*)?)");
    return strip_debug_ids(text).remove(MARKS).simplified();
}

QString loading_text()
{
    return T("ActionBlockWidget", "(loading…)");
}

struct Badge
{
    QString text;
    QColor color;
};

Badge diff_badge(DiffState state)
{
    switch (state) {
    case DiffState::CREATED:
        return {T("ActionBlockWidget", "+ NEW"), ADDED};
    case DiffState::UPDATED:
        return {T("ActionBlockWidget", "~ EDIT"), WAITING};
    case DiffState::DELETED:
        return {T("ActionBlockWidget", "− DEL"), REMOVED};
    case DiffState::NORMAL:
    case DiffState::UNCHANGED:
        break;
    }
    return {};
}

Badge branch_badge(const Block& branch)
{
    return branch.is(truthy_block()) ? Badge{T("ActionBlockWidget", "TRUE"), ADDED}
                                     : Badge{T("ActionBlockWidget", "ELSE"), REMOVED};
}

int width_of(const Badge& badge, const QFont& font)
{
    return badge.text.isEmpty() ? 0 : QFontMetrics(font).horizontalAdvance(badge.text) + 14;
}

void draw_badge(QPainter& painter, const QRect& place, const Badge& badge)
{
    painter.setPen(Qt::NoPen);
    painter.setBrush(faded(badge.color, 0.18));
    painter.drawRoundedRect(place, 8, 8);
    painter.setPen(badge.color);
    painter.drawText(place, Qt::AlignCenter, badge.text);
}

}

ActionBlockWidget::ActionBlockWidget(CardRequests& requests, BlockPtr block,
                                     const ActionDescription& description, State state, QWidget* parent)
    : QWidget(parent), requests_(requests), block_(std::move(block)), is_branch_(is_structural(*block_)),
      state_(std::move(state)), execution_(block_->state()), column_(new QVBoxLayout(this)),
      header_(new QHBoxLayout), label_(new QLineEdit)
{
    setCursor(Qt::PointingHandCursor);
    setAttribute(Qt::WA_Hover); // painted anew when the mouse comes and goes
    column_->setContentsMargins(SPACING, 3, SPACING, 3);
    column_->setSpacing(1);

    label_->setFrame(false);
    label_->setFixedHeight(header_height());
    label_->setMinimumWidth(0);
    label_->setAcceptDrops(false);
    label_->setContextMenuPolicy(Qt::NoContextMenu); // that of the card comes
    label_->installEventFilter(this);
    if (is_branch_)
        label_->hide();
    header_->addStrut(header_height());
    header_->addWidget(label_);
    column_->addLayout(header_);
    on(label_, &QLineEdit::editingFinished, this, &ActionBlockWidget::finish_editing);

    if (!state_.is_folded && (contents_ = block_contents(*block_)))
        column_->addWidget(contents_);
    set_description(description);
}

void ActionBlockWidget::set_description(const ActionDescription& description)
{
    text_ = plain_label(QString::fromStdString(description.high));
    if (text_.isEmpty())
        text_ = plain_label(block_->caption());
    if (!label_->isModified() && !is_branch_) {
        label_->setText(text_);
        label_->setCursorPosition(0);
    }
    low_ =
        break_long_tokens(truncate_for_display(QString::fromStdString(description.low), MAX_LOW_CHARS_CARD));
    apply_state();
}

void ActionBlockWidget::finish_editing()
{
    if (!label_->isModified() || !can_change()) // what was typed waits until it can be told
        return;
    label_->setModified(false);
    const QString text = label_->text().trimmed();
    if (text == text_)
        return;
    text_ = text.isEmpty() ? plain_label(block_->caption()) : text;
    label_->setText(text_);
    Q_EMIT requests_.text_edited(uid(), text);
}

void ActionBlockWidget::focus_label()
{
    if (is_branch_)
        return;
    label_->setFocus();
    label_->end(false);
}

void ActionBlockWidget::update_execution_state()
{
    if (execution_ == block_->state())
        return;
    execution_ = block_->state();
    apply_state();
}

bool ActionBlockWidget::has_children() const
{
    return !described_children(*block_).empty();
}

QVBoxLayout& ActionBlockWidget::renew_children()
{
    remove_children();
    children_ = new QWidget;
    auto* layout = new QVBoxLayout(children_);
    layout->setContentsMargins(INDENT, 0, 0, 0);
    layout->setSpacing(0);
    column_->addWidget(children_);
    return *layout;
}

void ActionBlockWidget::remove_children()
{
    discard(std::exchange(children_, nullptr));
}

void ActionBlockWidget::apply_state()
{
    label_->setReadOnly(!can_change());
    const Marks marks = this->marks();
    header_->setContentsMargins(marks.left, 0, marks.right, 0);
    if (contents_)
        contents_->setVisible(!state_.is_folded);
    apply_details();
    apply_text_colors();
    update();
}

void ActionBlockWidget::apply_details()
{
    const bool is_shown = !state_.old_text.isEmpty() || (!low_.isEmpty() && !state_.is_folded &&
                                                         (state_.shows_details || state_.is_highlighted));
    if (is_shown && !details_) {
        details_ = new QLabel;
        details_->setWordWrap(true);
        details_->setMinimumWidth(0);
        details_->installEventFilter(this);
        column_->insertWidget(1, details_);
    }
    if (!details_)
        return;
    details_->setContentsMargins(header_->contentsMargins().left(), 0, SPACING, 2);
    details_->setFont(small_font(this->font()));
    if (state_.old_text.isEmpty()) {
        details_->setTextFormat(Qt::PlainText);
        details_->setText(low_);
    } else {
        details_->setTextFormat(Qt::RichText);
        details_->setText("<s>" + state_.old_text.toHtmlEscaped() + "</s><br>" +
                          low_.toHtmlEscaped().replace('\n', "<br>"));
    }
    details_->setVisible(is_shown);
}

// Only colours that differ from those of the theme are set, so that the others follow it.
void ActionBlockWidget::apply_text_colors()
{
    const QPalette theme = QApplication::palette();
    const QColor text = theme.color(QPalette::Text);
    const bool is_muted = !state_.is_in_context || state_.diff == DiffState::UNCHANGED;
    QPalette palette;
    palette.setColor(QPalette::Base, Qt::transparent);
    palette.setColor(QPalette::Text, is_muted                            ? faded(text, 0.55)
                                     : state_.diff == DiffState::DELETED ? QColor(REMOVED)
                                                                         : text);
    QFont font = this->font();
    font.setStrikeOut(state_.diff == DiffState::DELETED);
    label_->setFont(font);
    label_->setPalette(palette);
    if (details_) {
        QPalette muted;
        muted.setColor(QPalette::WindowText, faded(text, 0.65));
        details_->setPalette(muted);
        const QString shown = details_->text(); // rich text keeps the colours that it was made with
        details_->clear();
        details_->setText(shown);
    }
}

void ActionBlockWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::PaletteChange)
        apply_text_colors();
    QWidget::changeEvent(event);
}

int ActionBlockWidget::header_height() const
{
    return std::max(fontMetrics().height(), ICON) + 4;
}

ActionBlockWidget::Marks ActionBlockWidget::marks() const
{
    const QFont font = small_font(this->font());
    const int top = column_->contentsMargins().top(), height = header_height();
    int left = SPACING + 4;
    auto next = [&](int width) {
        const QRect place(left, top + (height - ICON) / 2, width, ICON);
        left += width > 0 ? width + SPACING : 0;
        return place;
    };
    Marks marks;
    marks.status = next(state_icon(execution_).isEmpty() ? 0 : ICON);
    marks.diff = next(width_of(diff_badge(state_.diff), font));
    marks.bullet = next(ICON);
    marks.kind = next(is_branch_                                       ? width_of(branch_badge(*block_), font)
                      : block_->type().decoration == ActionIcons::NONE ? 0
                                                                       : ICON);
    marks.left = left - SPACING;
    const int loading =
        state_.is_loading ? QFontMetrics(font).horizontalAdvance(loading_text()) + SPACING : 0;
    marks.cross = {width() - SPACING - CROSS, top + (height - CROSS) / 2, CROSS, CROSS};
    marks.loading = {marks.cross.left() - loading, top, loading, height};
    marks.right = CROSS + loading;
    return marks;
}

void ActionBlockWidget::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const QRectF card = QRectF(rect()).adjusted(0, 1, 0, -1);
    painter.setPen(Qt::NoPen);
    painter.setBrush(palette().color(QPalette::Base));
    painter.drawRoundedRect(card, 4, 4);

    QColor stripe = current_theme().action_menu_color(menu_place(block_->type().menu_path).names.front());
    stripe.setAlpha(255);
    QColor tint = Qt::transparent;
    if (!state_.is_in_context || state_.diff == DiffState::UNCHANGED)
        tint = faded(Qt::gray, 0.12);
    if (state_.is_loading)
        stripe = WAITING;
    if (const Badge badge = diff_badge(state_.diff); badge.color.isValid()) {
        stripe = badge.color;
        tint = faded(badge.color, 0.15);
    } else if (state_.is_highlighted) {
        stripe = ACCENT;
        tint = faded(stripe, 0.16);
    }
    painter.setBrush(tint);
    painter.drawRoundedRect(card, 4, 4);
    painter.setBrush(stripe);
    painter.drawRoundedRect(QRectF(card.left(), card.top(), state_.is_highlighted ? 4 : 3, card.height()),
                            1.5, 1.5);
    if (children_) {
        painter.setBrush(palette().color(QPalette::Mid));
        const QRect inner = children_->geometry();
        painter.drawRect(QRectF(inner.left() + INDENT / 2. + 2, inner.top() + 2, 1, inner.height() - 4));
    }
    paint_header(painter);
}

void ActionBlockWidget::paint_header(QPainter& painter) const
{
    const Marks marks = this->marks();
    const QColor text = palette().color(QPalette::Text);
    painter.setFont(small_font(font()));
    if (marks.status.width() > 0)
        draw_icon(painter, marks.status, state_icon(execution_), Qt::black);
    if (marks.diff.width() > 0)
        draw_badge(painter, marks.diff, diff_badge(state_.diff));
    if (has_children())
        draw_icon(painter, marks.bullet,
                  state_.is_folded ? Rc_IconsPaths::CHEVRON_LG_RIGHT : Rc_IconsPaths::CHEVRON_LG_DOWN, text);
    if (is_branch_)
        draw_badge(painter, marks.kind, branch_badge(*block_));
    else if (marks.kind.width() > 0)
        draw_icon(painter, marks.kind, QString::fromStdString(tarvik::enum_text(block_->type().decoration)),
                  text, Tint::ALL_PAINT);
    if (state_.is_loading) {
        painter.setPen(faded(text, 0.65));
        painter.drawText(marks.loading, Qt::AlignVCenter | Qt::AlignRight, loading_text());
    }
    if (label_->hasFocus()) {
        painter.setPen(QPen(QColor(ACCENT), 1));
        const QRect label = label_->geometry();
        painter.drawLine(label.bottomLeft(), label.bottomRight());
    }
    if (underMouse() && can_change()) {
        painter.setPen(QPen(faded(text, 0.65), 1.5, Qt::SolidLine, Qt::RoundCap));
        const QRect cross = marks.cross.adjusted(5, 5, -5, -5);
        painter.drawLine(cross.topLeft(), cross.bottomRight());
        painter.drawLine(cross.topRight(), cross.bottomLeft());
    }
}

bool ActionBlockWidget::eventFilter(QObject* part, QEvent* event)
{
    if (part == details_) {
        if (event->type() == QEvent::PaletteChange)
            apply_text_colors();
        return false;
    }
    if (leaves_undo_to_window(*event, label_->isUndoAvailable(), label_->isRedoAvailable()))
        return true;
    switch (event->type()) {
    case QEvent::PaletteChange: // where a style sheet stands around it, a new theme takes its colours away
        apply_text_colors();
        return false;
    case QEvent::FocusIn:
    case QEvent::FocusOut:
        update();
        return false;
    case QEvent::MouseButtonPress:
        Q_EMIT requests_.action_focused(uid());
        return false;
    case QEvent::MouseButtonDblClick:
        Q_EMIT requests_.edit_requested(uid());
        return true;
    case QEvent::KeyPress:
        if (const int key = static_cast<QKeyEvent*>(event)->key(); key == Qt::Key_Up || key == Qt::Key_Down) {
            Q_EMIT requests_.navigate_requested(uid(), key == Qt::Key_Up ? -1 : 1);
            return true;
        }
        return false;
    default:
        return false;
    }
}

bool ActionBlockWidget::event(QEvent* event)
{
    if (event->type() != QEvent::ToolTip)
        return QWidget::event(event);
    const auto* help = static_cast<QHelpEvent*>(event);
    const QRect place = marks().status;
    if (place.contains(help->pos()))
        QToolTip::showText(help->globalPos(), QString::fromStdString(state_text(execution_)), this, place);
    return true;
}

void ActionBlockWidget::mousePressEvent(QMouseEvent* event)
{
    event->accept(); // the cards around this one don't hear of it
    const QPoint place = event->position().toPoint();
    const Marks marks = this->marks();
    const bool is_left = event->button() == Qt::LeftButton;
    if (is_left && marks.bullet.contains(place) && has_children())
        Q_EMIT requests_.fold_toggled(uid(), !state_.is_folded);
    else if (is_left && marks.cross.contains(place) && can_change())
        Q_EMIT requests_.delete_requested(uid());
    else {
        press_point_ = place;
        is_pressed_ = is_left;
        focus_label();
        Q_EMIT requests_.action_focused(uid());
    }
}

void ActionBlockWidget::mouseMoveEvent(QMouseEvent* event)
{
    const QPoint way = event->position().toPoint() - press_point_;
    if (!is_pressed_ || !(event->buttons() & Qt::LeftButton) || !can_change() ||
        way.manhattanLength() < QApplication::startDragDistance())
        return;
    is_pressed_ = false;
    Q_EMIT requests_.drag_requested(uid()); // the card may be gone after it
}

void ActionBlockWidget::mouseDoubleClickEvent(QMouseEvent* event)
{
    const QPoint place = event->position().toPoint();
    const Marks marks = this->marks();
    if (marks.bullet.contains(place))
        mousePressEvent(event); // two quick clicks
    else if (marks.cross.contains(place))
        event->accept(); // the first click took away the card that was here; nobody meant this one
    else if (event->button() == Qt::LeftButton && !is_branch_)
        Q_EMIT requests_.edit_requested(uid());
}

void ActionBlockWidget::contextMenuEvent(QContextMenuEvent* event)
{
    if (is_branch_)
        return;
    auto* menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    const auto add = [&](QLatin1StringView icon, const QString& text, auto request) {
        on(menu->addAction(get_themed_icon(icon), text), &QAction::triggered, this, request);
    };
    const auto run = [this](RunMode mode) {
        return [=, this] { Q_EMIT requests_.run_requested(uid(), mode); };
    };
    using namespace Rc_IconsPaths;
    add(DEBUG_START, T("ActionBlockWidget", "Run"), run(RunMode::SINGLE));
    add(RUN_TO_END, T("ActionBlockWidget", "Run and continue"), run(RunMode::CONTINUE));
    add(RUN_END_OF_BLOCK, T("ActionBlockWidget", "Run to end of block"), run(RunMode::BLOCK));
    menu->addSeparator();
    add(PENCIL, T("ActionBlockWidget", "Edit…"), [this] { Q_EMIT requests_.edit_requested(uid()); });
    if (!state_.is_read_only) {
        menu->addSeparator();
        add(DELETE, T("ActionBlockWidget", "Delete"), [this] { Q_EMIT requests_.delete_requested(uid()); });
    }
    menu->popup(event->globalPos()); // and not exec: the card may go while it is open
}

}

#include "moc_action_block_widget.cpp"
