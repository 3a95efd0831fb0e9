/*
 * Shows the description of one block and tells of an edit after the user has paused. A change in
 * the upper field starts a timer of 600 ms, and its end emits the text together with the uid of
 * the block. A running timer therefore means an edit that nobody has heard of yet: it keeps the
 * field from being overwritten, and it is told early when another block is shown. The lower field
 * is for reading and holds a shortened text, while the whole of it stays in low_.
 */
#include "editor/ui/assistant/action_descriptions_panel.h"

#include "editor/core/assistant/view_text.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/growing_text_edit.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <QScrollArea>
#include <QSignalBlocker>

#include <chrono>

namespace tarvik::editor {

using namespace std::chrono_literals;

namespace {

constexpr int GREATEST_HEIGHT = 600;
constexpr qsizetype MOST_LOW_CHARACTERS = 4000;

QLabel* label(const char* style)
{
    auto* label = new QLabel;
    label->setTextFormat(Qt::PlainText);
    label->setStyleSheet(style);
    return label;
}

QPlainTextEdit* text_box(int least_height, const char* style)
{
    auto* edit = new GrowingTextEdit(least_height, GREATEST_HEIGHT);
    edit->setStyleSheet(QString(style) + STYLE_SCROLLBAR);
    return edit;
}

}

ActionDescriptionsPanel::ActionDescriptionsPanel(QWidget* parent) : QWidget(parent)
{
    setAttribute(Qt::WA_StyledBackground);
    setStyleSheet(STYLE_INSPECTOR_PANEL);
    setMinimumWidth(260);

    auto* content = new QWidget;
    content->setStyleSheet("background: transparent;");
    auto* sections = new QVBoxLayout(content);
    sections->setContentsMargins(10, 10, 10, 10);
    sections->addWidget(make_section());
    sections->addStretch();
    auto* area = new QScrollArea;
    area->setWidgetResizable(true);
    area->setFrameShape(QFrame::NoFrame);
    area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    area->setStyleSheet(QString("QScrollArea { background: transparent; border: none; }") + STYLE_SCROLLBAR);
    area->setWidget(content);

    auto* column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(make_header());
    column->addWidget(area, 1);
    // The texts go into labels and fields that make_header() and make_section() create, so both
    // must have run before.
    set_texts();

    pause_.setSingleShot(true);
    pause_.setInterval(600ms);
    on(&pause_, &QTimer::timeout, this, &ActionDescriptionsPanel::commit);
    // Starting a running timer begins its interval anew, so a burst of typing ends in one commit,
    // 600 ms after the last change.
    on(high_edit_, &QPlainTextEdit::textChanged, this, [this] { pause_.start(); });
    on(sync_button_, &QPushButton::clicked, this, [this] { Q_EMIT sync_action_requested(uid_); });
    clear();
}

QWidget* ActionDescriptionsPanel::make_header()
{
    auto* header = new QWidget;
    header->setStyleSheet(STYLE_INSPECTOR_HEADER_BORDER);
    auto* row = new QHBoxLayout(header);
    row->setContentsMargins(10, 6, 6, 6);
    row->addWidget(heading_ = label(STYLE_INSPECTOR_HEADER_TITLE));
    row->addStretch();
    return header;
}

QWidget* ActionDescriptionsPanel::make_section()
{
    title_ = label(STYLE_INSPECTOR_SECTION_TITLE);
    title_->setWordWrap(true);
    sync_button_ = new QPushButton;
    sync_button_->setFixedHeight(18);
    sync_button_->setStyleSheet(STYLE_INSPECTOR_SYNC_BTN);
    sync_button_->setEnabled(false);
    auto* row = new QHBoxLayout;
    row->addWidget(title_, 1);
    row->addWidget(sync_button_);

    high_edit_ = text_box(80, STYLE_INSPECTOR_HIGH_EDIT);
    low_edit_ = text_box(140, STYLE_INSPECTOR_LOW_EDIT);
    low_edit_->setReadOnly(true);

    section_ = new QWidget;
    auto* column = new QVBoxLayout(section_);
    column->setContentsMargins({});
    column->setSpacing(6);
    column->addLayout(row);
    column->addWidget(high_label_ = label(STYLE_INSPECTOR_SECTION_LABEL));
    column->addWidget(high_edit_);
    column->addWidget(low_label_ = label(STYLE_INSPECTOR_SECTION_LABEL));
    column->addWidget(low_edit_);
    return section_;
}

void ActionDescriptionsPanel::set_texts()
{
    heading_->setText(T("ActionDescriptionsPanel", "Inspector"));
    sync_button_->setText(T("ActionDescriptionsPanel", "↻ Sync"));
    high_label_->setText(T("ActionDescriptionsPanel", "Description"));
    high_edit_->setPlaceholderText(T("ActionDescriptionsPanel", "Describe the goal of this action…"));
    low_label_->setText(T("ActionDescriptionsPanel", "Detail"));
    low_edit_->setPlaceholderText(T("ActionDescriptionsPanel", "Waiting for technical parameters…"));
}

void ActionDescriptionsPanel::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange)
        set_texts();
    QWidget::changeEvent(event);
}

void ActionDescriptionsPanel::set_active_action(const Block& block, const ActionDescription& description,
                                                const QString& number)
{
    // Before uid_ changes, because commit() reads both uid_ and the field: later, the old text
    // would be told for the new block. For the same block a waiting edit goes on waiting.
    if (block.unique_id() != uid_)
        tell_edit();
    uid_ = block.unique_id();
    title_->setText(number + ". " + block.caption());
    const QString high = QString::fromStdString(description.high);
    // After a switch the timer has been stopped by the commit, so the field takes the new text. An
    // equal text is not set again, since setPlainText() would throw away the cursor and the undo
    // history.
    if (!pause_.isActive() && high_edit_->toPlainText() != high) {
        // Without this the new text would count as typed: textChanged would start the timer, and
        // commit() would report an edit that the user did not make.
        const QSignalBlocker silence(high_edit_);
        high_edit_->setPlainText(high);
    }
    set_low(description.low);
    section_->show();
}

void ActionDescriptionsPanel::set_low(const std::string& low)
{
    const QString text = QString::fromStdString(low);
    if (text == low_)
        return;
    // Kept whole, because commit() passes low_ on. If it read the field instead, a longer text
    // would come back cut to what is displayed.
    low_ = text;
    low_edit_->setPlainText(truncate_for_display(low_, MOST_LOW_CHARACTERS));
}

void ActionDescriptionsPanel::tell_edit()
{
    if (pause_.isActive())
        commit();
}

void ActionDescriptionsPanel::set_sync_enabled(bool is_enabled)
{
    sync_button_->setEnabled(is_enabled);
}

void ActionDescriptionsPanel::set_read_only(bool is_read_only)
{
    high_edit_->setReadOnly(is_read_only);
}

void ActionDescriptionsPanel::clear()
{
    // An edit still waiting is dropped here, not told. Whoever wants to keep it calls tell_edit()
    // first.
    pause_.stop();
    uid_.clear();
    section_->hide();
}

void ActionDescriptionsPanel::commit()
{
    // When tell_edit() comes before the pause is over, the timer is still running and would tell
    // the same edit a second time.
    pause_.stop();
    const std::string uid = uid_; // whoever hears of it may show another block
    Q_EMIT description_changed(uid, high_edit_->toPlainText(), low_);
}

}

#include "moc_action_descriptions_panel.cpp"
