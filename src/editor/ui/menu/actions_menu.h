#pragma once

#include <QMenu>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/block/block_type.h"
#include "editor/core/session/profile.h"

#include <any>
#endif

// Offers the blocks that the present robot can run: the usual ones first, then all by their topics, and a
// line to search for them. Whoever fills a menu with them adds the block that the user picks.
class ActionsMenu : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    tarvik::editor::RobotType robot_type() const { return robot_type_; }
    void set_robot_type(tarvik::editor::RobotType type);

    // Puts them behind the entries that the menu has. The sender comes back with the picked block.
    void init_menu(QMenu& menu, const std::any& sender = {});

Q_SIGNALS:
    void action_triggered(const tarvik::editor::BlockType& action_class, const std::any& sender);
    void menu_changed(); // another robot runs other blocks: menus that are kept must be filled again

private:
    tarvik::editor::RobotType robot_type_ = tarvik::editor::RobotType::NONE;
};
