#pragma once

#include "editor/core/block/block_type.h"
#include "editor/core/session/profile.h"

#include <QMenu>

#include <any>

namespace tarvik::editor {

// Offers the blocks that the present robot can run: the usual ones first, then all by their topics, and a
// line to search for them. Whoever fills a menu with them adds the block that the user picks.
class ActionsMenu : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    RobotType robot_type() const { return robot_type_; }
    void set_robot_type(RobotType type);

    // Puts them behind the entries that the menu has. The sender comes back with the picked block.
    void init_menu(QMenu& menu, const std::any& sender = {});

Q_SIGNALS:
    void action_triggered(const BlockType& action_class, const std::any& sender);
    void menu_changed(); // another robot runs other blocks: menus that are kept must be filled again

private:
    RobotType robot_type_ = RobotType::NONE;
};

}
