#pragma once

#include <string>
#include <vector>

class QTreeView;

// Which blocks a view of the scenario shows open, by their ids, so that another model finds them as they
// were.
namespace tarvik::editor {

std::vector<std::string> expanded_blocks(const QTreeView& view);
void expand_blocks(QTreeView& view, const std::vector<std::string>& ids); // and closes the others

}
