/*
 * Shows suggestions in tabs, one list for each title, in a window that leaves the focus with the
 * field. As the lists get no keys, the owner of the popup moves and picks the choice through
 * move_choice and pick_choice. A press of the mouse and pick_choice both end in pick, which hides
 * the popup and emits picked. TITLES, lists_ and models_ are indexed by the same tab number.
 * HTMLDelegate draws the rows from the HTML that SuggestionModel hands out.
 */
#include "editor/ui/expression/suggestion_popup.h"

#include "editor/core/texts/translation.h"
#include "editor/ui/look/status_label.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/support/guarded.h"

#include <QAbstractTextDocumentLayout>
#include <QEvent>
#include <QListView>
#include <QPainter>
#include <QScreen>
#include <QStyledItemDelegate>
#include <QTabWidget>
#include <QTextDocument>
#include <QVBoxLayout>

namespace tarvik::editor {

namespace {

// The order makes the tab numbers, so it must agree with constants such as VARIABLES and
// OPERATORS, or rows land under the wrong title.
constexpr std::array TITLES = {"Variables", "Operators", "Constants",  "General",
                               "Math",      "Text",      "Date & Time"};

class HTMLDelegate final : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        painter->save();
        if (option.state & (QStyle::State_MouseOver | QStyle::State_Selected)) {
            QColor highlight = option.palette.color(QPalette::Highlight);
            highlight.setAlpha(60);
            painter->fillRect(option.rect, highlight);
        }
        QTextDocument document;
        lay_out(document, option, index);
        // From here on the row starts at 0, 0, and the clip is given in those coordinates. restore
        // undoes both for the next row.
        painter->translate(option.rect.topLeft());
        QAbstractTextDocumentLayout::PaintContext context;
        context.clip = QRect({}, option.rect.size());
        context.palette.setColor(QPalette::Text, option.palette.color(QPalette::Text));
        painter->setClipRect(context.clip);
        document.documentLayout()->draw(painter, context);
        painter->restore();
    }

    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const override
    {
        QTextDocument document;
        lay_out(document, option, index);
        return document.size().toSize();
    }

private:
    // Shared by paint and sizeHint, so that a row is drawn with the same font and wrapping it was
    // measured with.
    static void lay_out(QTextDocument& document, const QStyleOptionViewItem& option, const QModelIndex& index)
    {
        document.setDefaultFont(option.font);
        document.setHtml(index.data().toString());
        document.setTextWidth(option.rect.width());
    }
};

}

void SuggestionModel::set_rows(std::vector<SuggestionRow> rows)
{
    // The reset also makes the view forget its current row, so after new rows no choice is left
    // from the old ones.
    beginResetModel();
    rows_ = std::move(rows);
    endResetModel();
}

int SuggestionModel::rowCount(const QModelIndex& parent) const
{
    return parent.isValid() ? 0 : static_cast<int>(rows_.size());
}

QVariant SuggestionModel::data(const QModelIndex& index, int role) const
{
    if (role == Qt::DisplayRole)
        return row(index).html;
    return role == Qt::ToolTipRole && !row(index).tool_tip.isEmpty() ? row(index).tool_tip : QVariant();
}

CodeSuggestionPopup::CodeSuggestionPopup(QWidget* field)
    : QFrame(field, Qt::ToolTip | Qt::FramelessWindowHint), field_(field)
{
    setAttribute(Qt::WA_ShowWithoutActivating);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(0);
    layout->addWidget(tabs_ = new QTabWidget(this));
    layout->addWidget(result_ = new StatusLabel(this));
    // A click on a tab must not take the focus from the field, whose loss of focus closes the
    // popup.
    tabs_->setFocusPolicy(Qt::NoFocus);
    tabs_->tabBar()->setFocusPolicy(Qt::NoFocus);
    tabs_->setStyleSheet(QString(STYLE_POPUP_TABS) + STYLE_SCROLLBAR);
    for (std::size_t i = 0; i < TITLES.size(); ++i)
        lists_.push_back(add_list());
    retranslate();
    // The view measures one row and takes its height for the others, so the rows of this list have
    // to be equally high.
    lists_[VARIABLES]->setUniformItemSizes(true); // there may be thousands
}

void CodeSuggestionPopup::retranslate()
{
    for (int tab = 0; const char* title : TITLES)
        tabs_->setTabText(tab++,
                          T("CodeSuggestionPopup", title).replace('&', "&&")); // or it underlines a letter
}

void CodeSuggestionPopup::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        retranslate();
    QFrame::changeEvent(event);
}

QListView* CodeSuggestionPopup::add_list()
{
    auto* list = new QListView(this);
    // The number is captured below, so that a press tells from which list it came.
    const int tab = tabs_->addTab(list, QString());
    list->setModel(models_.emplace_back(new SuggestionModel(list)));
    list->setItemDelegate(new HTMLDelegate(list));
    list->setEditTriggers(QListView::NoEditTriggers);
    list->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    // Lays the rows out anew when show_near changes the width, on which their wrapping depends.
    list->setResizeMode(QListView::Adjust);
    list->setFocusPolicy(Qt::NoFocus);
    list->setMouseTracking(true);
    list->viewport()->setAttribute(Qt::WA_Hover);
    on(list, &QListView::pressed, this, [this, tab](const QModelIndex& index) { pick(tab, index); });
    return list;
}

// Beside the window, where it covers no other field. Where there is no room it stands below the field, and
// above it where the screen ends.
void CodeSuggestionPopup::show_near()
{
    const QRect screen = field_->screen()->availableGeometry(), window = field_->window()->frameGeometry(),
                field(field_->mapToGlobal(QPoint()), field_->size());
    // Comes before the placing, which relies on height(). On a screen 1080 high it gives at least
    // 270.
    setMinimumHeight(screen.height() / 4);
    const int narrow = tabs_->tabBar()->sizeHint().width();
    const bool fits_right = screen.right() - window.right() >= narrow,
               fits_left = window.left() - screen.left() >= narrow;
    // right() is the last pixel inside. With the screen ending at 1919, the window at 1500 and 400
    // needed, 419 are free and the popup starts at 1501. The right side is preferred if both have
    // room. The top is level with the field, or higher if the popup would pass the bottom of the
    // screen.
    if (fits_right || fits_left) {
        resize(narrow, height());
        move(fits_right ? window.right() + 1 : window.left() - narrow,
             std::min(field.top(), screen.bottom() - height()));
    } else {
        resize(std::max(field.width(), narrow), height());
        const bool fits_below = field.bottom() + height() <= screen.bottom();
        move(std::min(field.left(), screen.right() - width()),
             fits_below ? field.bottom() : field.top() - height());
    }
    show();
}

void CodeSuggestionPopup::hideEvent(QHideEvent* event)
{
    // The next time it opens, it starts with the variables again.
    tabs_->setCurrentIndex(VARIABLES);
    QFrame::hideEvent(event);
}

void CodeSuggestionPopup::set_result(const QString& text, bool success)
{
    result_->setText(text);
    result_->set_state(success ? StatusLabelStyleState::SUCCESS : StatusLabelStyleState::ERROR);
    result_->setVisible(!text.isEmpty());
}

void CodeSuggestionPopup::move_choice(int rows)
{
    QListView* list = lists_[tabs_->currentIndex()];
    const int last = list->model()->rowCount() - 1;
    const int now = list->currentIndex().isValid() ? list->currentIndex().row() : -1;
    // With no choice yet, now is -1: Down gives row 0, and Up gives -2, which is raised to 0. At
    // either end the choice stays. In an empty list last is -1, and the upper bound becomes 0
    // because clamp needs its bounds in order.
    list->setCurrentIndex(list->model()->index(std::clamp(now + rows, 0, std::max(last, 0)), 0));
}

// Returns false if no row is chosen, so that the caller can decide what the key does then.
bool CodeSuggestionPopup::pick_choice()
{
    const int tab = tabs_->currentIndex();
    const QModelIndex choice = lists_[tab]->currentIndex();
    if (!choice.isValid())
        return false;
    pick(tab, choice);
    return true;
}

void CodeSuggestionPopup::pick(int tab, const QModelIndex& index)
{
    // The text is copied and the popup hidden before the signal, since its receiver may change the
    // rows or open the popup again.
    const QString text = models_[tab]->row(index).insert_text;
    hide();
    Q_EMIT picked(tab, text);
}

}

#include "moc_suggestion_popup.cpp"
