#include "editor/ui/tree/commands_tree_view.h"

#include "editor/ui/menu/actions_menu.h"

using namespace tarvik::editor;

CommandsTreeView::CommandsTreeView(QWidget* parent) : QTreeView(parent), actions_menu_(new ActionsMenu(this))
{
    setHeaderHidden(true);
}

void CommandsTreeView::set_read_only(bool read_only)
{
    is_read_only_ = read_only;
}

void CommandsTreeView::set_robot_type(RobotType type)
{
    actions_menu_->set_robot_type(type);
}

#include "moc_commands_tree_view.cpp"
