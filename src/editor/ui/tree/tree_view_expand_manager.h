#pragma once

#include <QTreeView>

#include <string>
#include <vector>

namespace tarvik::editor {

// Which rows of a tree are open, by the ids that they have under a role, so that they are found again after
// the rows were made anew.
class TreeViewExpandManager
{
public:
    explicit TreeViewExpandManager(QTreeView& view, int id_role = Qt::UserRole) : view_(view), role_(id_role)
    {
    }

    std::vector<std::string> get_actions_expanded_state() const;              // level by level
    void restore_actions_expanded_state(const std::vector<std::string>& ids); // the others stay as they are

private:
    QTreeView& view_;
    const int role_;
};

}
