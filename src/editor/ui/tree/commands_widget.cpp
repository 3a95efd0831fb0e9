#include "editor/ui/tree/commands_widget.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/menu/actions_menu.h"
#include "editor/ui/support/guarded.h"

#include <QEvent>

namespace tarvik::editor {

CommandsWidget::CommandsWidget(QWidget* parent) : QWidget(parent), actions_menu_(new ActionsMenu(this))
{
    setupUi(this);
    add_button->setStyleSheet("QToolButton::menu-indicator { image: none; }");
    apply_themed_icons({{search_button, Rc_IconsPaths::SEARCH}, {settings_button, Rc_IconsPaths::GEAR}});
    force_stop_button->setIcon(
        get_colorized_icon(Rc_IconsPaths::DEBUG_STOP, Qt::white, Tint::ALL_PAINT)); // on red
    stop_button->setEnabled(true);
    force_stop_button->setEnabled(true);

    on(treeView, &CommandsTreeView::action_event_signal, this, &CommandsWidget::action_event_signal);
    on(treeView, &CommandsTreeView::exception_occurred, this, &CommandsWidget::exception_occurred);
    on(actions_menu_, &ActionsMenu::menu_changed, this, &CommandsWidget::fill_add_menu);
    on(actions_menu_, &ActionsMenu::action_triggered, this, [this](const BlockType& action_class) {
        Q_EMIT action_event_signal(CreateEventData{.action_class = &action_class});
    });

    on(command_search_box, &QLineEdit::textChanged, this, &CommandsWidget::filter);
    on(search_button, &QAbstractButton::toggled, this, &CommandsWidget::toggle_search);
    on(run_button, &QAbstractButton::clicked, this, [this] { Q_EMIT run(); });
    on(stop_button, &QAbstractButton::clicked, this, [this] {
        run_ = Run::STOPPING;
        update_buttons();
        Q_EMIT stopped();
    });
    on(force_stop_button, &QAbstractButton::clicked, this, [this] { Q_EMIT force_stopped(); });
    on(settings_button, &QAbstractButton::clicked, this, [this] { Q_EMIT open_settings(); });

    on(&reading_, &QTimer::timeout, this, [this] {
        constexpr int AT_ONCE = 500;
        if (!proxy_.sourceModel() || proxy_.source().read_searched_texts(AT_ONCE))
            reading_.stop();
    });

    update_buttons();
    fill_add_menu();
}

void CommandsWidget::set_model(CommandTreeViewModel* model)
{
    const Position former = position();
    if (proxy_.sourceModel())
        proxy_.sourceModel()->disconnect(this);
    proxy_.setSourceModel(model);
    treeView->setModel(&proxy_);
    if (model) {
        on(model, &QAbstractItemModel::modelAboutToBeReset, this, [this] {
            opened_before_reset_ = opened_rows().get_actions_expanded_state();
            before_reset_ = position();
        });
        on(model, &QAbstractItemModel::modelReset, this, [this] {
            opened_rows().restore_actions_expanded_state(opened_before_reset_);
            return_to(before_reset_);
        });
    }
    update_buttons();

    // An undone step brings the same blocks in another model. The user stays where he was, once the rows that
    // were open are open again.
    QMetaObject::invokeMethod(
        this, [this, former] { return_to(former); }, Qt::QueuedConnection);
}

TreeViewExpandManager CommandsWidget::opened_rows() const
{
    return TreeViewExpandManager(*treeView, static_cast<int>(CommandTreeDataRoles::UNIQUE_ID));
}

CommandsWidget::Position CommandsWidget::position() const
{
    const auto id = [](const QModelIndex& row) {
        return row.data(static_cast<int>(CommandTreeDataRoles::UNIQUE_ID)).toString().toStdString();
    };
    return {id(treeView->indexAt({0, 0})), id(treeView->currentIndex())};
}

void CommandsWidget::return_to(const Position& position)
{
    if (!proxy_.sourceModel())
        return;
    const auto row = [this](const std::string& id) {
        return proxy_.mapFromSource(proxy_.source().find_unique_id(id));
    };
    if (const QModelIndex index = row(position.current); index.isValid())
        treeView->setCurrentIndex(index);
    if (const QModelIndex index = row(position.first); index.isValid())
        treeView->scrollTo(index, QAbstractItemView::PositionAtTop);
}

void CommandsWidget::set_robot_type(RobotType type)
{
    robot_type_ = type;
    actions_menu_->set_robot_type(type);
    treeView->set_robot_type(type);
    update_buttons();
}

void CommandsWidget::set_running(bool locked)
{
    is_locked_ = locked;
    treeView->set_read_only(locked);
    update_buttons();
}

void CommandsWidget::set_state_started()
{
    run_ = Run::STARTED;
    update_buttons();
}

void CommandsWidget::set_state_finished()
{
    run_ = Run::NONE;
    update_buttons();
}

void CommandsWidget::stop()
{
    (run_ == Run::STARTED ? stop_button : force_stop_button)->click();
}

void CommandsWidget::update_buttons()
{
    const bool is_open = proxy_.sourceModel() && !is_locked_;
    add_button->setEnabled(is_open);
    settings_button->setEnabled(is_open);
    run_button->setEnabled(is_open && robot_type_ != RobotType::NONE);

    run_button->setVisible(run_ == Run::NONE);
    stop_button->setVisible(run_ == Run::STARTED);
    force_stop_button->setVisible(run_ == Run::STOPPING);
}

void CommandsWidget::fill_add_menu()
{
    QMenu* former = add_button->menu();
    auto* menu = new QMenu(add_button);
    actions_menu_->init_menu(*menu);
    add_button->setMenu(menu);
    if (former)
        former->deleteLater(); // it may be at work just now
}

void CommandsWidget::toggle_search(bool shown)
{
    command_search_box->setVisible(shown);
    if (shown) {
        command_search_box->setFocus();
        reading_.start();
    } else
        command_search_box->clear();
}

// While something is searched, all that is found is open. Afterwards the tree is as it was, and shows the
// block that the user picked meanwhile.
void CommandsWidget::filter(const QString& text)
{
    if (!proxy_.sourceModel())
        return proxy_.setFilterText(text);
    TreeViewExpandManager opened = opened_rows();
    if (proxy_.filter_text().isEmpty())
        opened_before_ = opened.get_actions_expanded_state();
    if (treeView->currentIndex().isValid())
        last_current_ = proxy_.mapToSource(treeView->currentIndex());

    proxy_.setFilterText(text);
    if (!text.isEmpty())
        return treeView->expandAll();
    opened.restore_actions_expanded_state(opened_before_);
    if (const QModelIndex row = proxy_.mapFromSource(last_current_); row.isValid()) {
        treeView->setCurrentIndex(row);
        treeView->scrollTo(row, QAbstractItemView::PositionAtCenter);
    }
}

void CommandsWidget::changeEvent(QEvent* event)
{
    if (event->type() == QEvent::LanguageChange) {
        retranslateUi(this);
        guarded([&] { fill_add_menu(); });
    }
    QWidget::changeEvent(event);
}

}

#include "moc_commands_widget.cpp"
