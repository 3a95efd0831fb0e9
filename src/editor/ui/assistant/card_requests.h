#pragma once

#include "editor/core/assistant/tree_operations.h"

#include <QObject>
#include <QString>

namespace tarvik::editor {

#define EDITOR_RUN_MODES(X) X(SINGLE, "single") X(CONTINUE, "continue") X(BLOCK, "block")
TARVIK_TEXT_ENUMERATION(
    RunMode, EDITOR_RUN_MODES) // the block alone, to the end of the scenario, of the block around it

// What the user asks for on the cards of blocks and between them. The scenario changes only when somebody
// answers. Blocks are named by their ids.
class CardRequests : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

Q_SIGNALS:
    void action_focused(const std::string& uid);
    void text_edited(const std::string& uid, const QString& text);
    void fold_toggled(const std::string& uid, bool folded);
    void delete_requested(const std::string& uid);
    void edit_requested(const std::string& uid);
    void run_requested(const std::string& uid, tarvik::editor::RunMode mode);
    void instruction_submitted(const QString& text, const tarvik::editor::InsertionPlace& place);
    void pick_action_requested(const tarvik::editor::InsertionPlace& place);
    void action_moved(const std::string& uid, const std::string& target,
                      tarvik::editor::DropPosition position);
    void rebuild_requested(); // one was refused while a card was dragged

    // For the surface that holds the cards.
    void drag_requested(const std::string& uid);
    void navigate_requested(const std::string& uid, int direction); // -1 up, 1 down
};

}
