#include "editor/ui/menu/actions_menu.h"

using namespace tarvik::editor;

void ActionsMenu::set_robot_type(RobotType type)
{
    if (std::exchange(robot_type_, type) != type)
        Q_EMIT menu_changed();
}

void ActionsMenu::init_menu(QMenu&, const std::any&) {}

#include "moc_actions_menu.cpp"
