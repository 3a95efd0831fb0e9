#include "editor/ui/fields/folding_section.h"

#include "editor/ui/fields/field_label.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/tab_order.h"

#include <QPainter>
#include <QToolButton>
#include <QVBoxLayout>

namespace tarvik::editor {

namespace {

class LevelLine final : public QWidget
{
public:
    explicit LevelLine(int level) : color_(COLORS[level % std::size(COLORS)])
    {
        setFixedWidth(FieldLabel::INDENTATION);
    }

private:
    static constexpr const char* COLORS[]{"#f68511", "#de3d82", "#bde930", "#e8c600", "#7326d3"};

    void paintEvent(QPaintEvent*) override
    {
        QPainter painter(this);
        painter.setOpacity(0.7);
        painter.fillRect(QRect(width() / 2 - 1, 0, 2, height()), color_);
    }

    const QColor color_;
};

}

FoldingSection::FoldingSection(const Parameter& parameter, int level, QWidget* field)
    : field_(field), folding_button_(new QToolButton), below_(new QWidget)
{
    folding_button_->setCheckable(true);
    folding_button_->setChecked(true);
    folding_button_->setArrowType(Qt::DownArrow);
    folding_button_->setStyleSheet("QToolButton { border: none; }");
    on(folding_button_, &QToolButton::toggled, this, [this](bool is_open) {
        folding_button_->setArrowType(is_open ? Qt::DownArrow : Qt::RightArrow);
        below_->setVisible(is_open);
    });

    auto* row = new QHBoxLayout;
    row->setSpacing(0);
    if (parameter.label.empty()) // in a table, whose columns have their names
        row->addWidget(folding_button_, 0, Qt::AlignTop);
    else
        row->addWidget(new FieldLabel(parameter, level, folding_button_), 0, Qt::AlignTop);
    if (field)
        row->addWidget(field, 1, Qt::AlignTop);
    else
        row->addStretch();
    auto* below = new QHBoxLayout(below_);
    below->setContentsMargins({});
    below->setSpacing(0);
    below->addWidget(new LevelLine(level));
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(8);
    layout->addLayout(row);
    layout->addWidget(below_);
    set_body(nullptr);
}

void FoldingSection::set_body(QWidget* body)
{
    if (body_) {
        body_->hide();
        body_->deleteLater();
    }
    body_ = body;
    if (body) {
        below_->layout()->addWidget(body);
        continue_tab_order(field_ ? field_ : folding_button_, {body});
    }
    // The button keeps its place, so that the label stays where it is.
    QSizePolicy policy = folding_button_->sizePolicy();
    policy.setRetainSizeWhenHidden(true);
    folding_button_->setSizePolicy(policy);
    folding_button_->setVisible(body);
    below_->setVisible(body && folding_button_->isChecked());
}

}
