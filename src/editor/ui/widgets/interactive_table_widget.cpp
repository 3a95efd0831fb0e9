#include "editor/ui/widgets/interactive_table_widget.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/tab_order.h"

#include <QGridLayout>
#include <QLabel>
#include <QPushButton>
#include <QToolButton>

namespace tarvik::editor {

InteractiveTableWidget::InteractiveTableWidget(std::vector<MakeCell> cols, const QStringList& headers,
                                               QWidget* parent)
    : QWidget(parent), cols_(std::move(cols)), grid_(new QGridLayout),
      add_button_(new QPushButton(get_themed_icon(Rc_IconsPaths::ADD), T("InteractiveTableWidget", "Add")))
{
    for (int column = 0; column < headers.size(); ++column)
        grid_->addWidget(new QLabel(headers[column]), 0, column);
    grid_->setContentsMargins({});
    for (int column = 0; column < static_cast<int>(cols_.size()); ++column)
        grid_->setColumnStretch(column, 1);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addLayout(grid_);
    add_row();
    layout->addWidget(add_button_, 0, Qt::AlignLeft);
    add_button_->setAutoDefault(false);
    on(add_button_, &QPushButton::clicked, this, &InteractiveTableWidget::add_row);
}

void InteractiveTableWidget::set_column_stretch(int column, int stretch)
{
    grid_->setColumnStretch(column, stretch);
}

void InteractiveTableWidget::add_row()
{
    const int place = grid_->rowCount();
    Row row;
    for (const MakeCell& make : cols_) {
        row.push_back(make());
        grid_->addWidget(row.back(), place, static_cast<int>(row.size()) - 1, Qt::AlignTop);
    }
    auto* remove = new QToolButton;
    remove->setIcon(get_themed_icon(Rc_IconsPaths::DELETE));
    remove->setToolTip(T("InteractiveTableWidget", "Delete this row"));
    remove->setAutoRaise(true);
    grid_->addWidget(remove, place, static_cast<int>(cols_.size()), Qt::AlignTop);
    on(remove, &QToolButton::clicked, this, [this, remove] {
        const auto found = std::ranges::find(delete_buttons_, remove);
        remove_row(static_cast<std::size_t>(found - delete_buttons_.begin()));
    });
    if (isAncestorOf(add_button_)) { // and so stands in the tab order already
        QList<QWidget*> widgets(row.begin(), row.end());
        insert_into_tab_order(widgets << remove, add_button_);
    }
    rows_.push_back(std::move(row));
    delete_buttons_.push_back(remove);
    setFocusProxy(rows_.front().front());
    Q_EMIT changed();
}

void InteractiveTableWidget::remove_row(std::size_t index)
{
    Row gone = rows_.at(index);
    gone.push_back(delete_buttons_.at(index));
    rows_.erase(rows_.begin() + static_cast<std::ptrdiff_t>(index));
    delete_buttons_.erase(delete_buttons_.begin() + static_cast<std::ptrdiff_t>(index));
    for (QWidget* widget : gone) {
        widget->hide();
        widget->deleteLater(); // one of them may have been clicked
    }
    setFocusProxy(rows_.empty() ? add_button_ : rows_.front().front());
    Q_EMIT changed();
}

}

#include "moc_interactive_table_widget.cpp"
