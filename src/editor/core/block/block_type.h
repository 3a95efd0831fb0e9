#pragma once

#include "editor/core/block/icons.h"
#include "editor/core/block/menu.h"
#include "editor/core/script/step.h"
#include "editor/core/values/parameter_value.h"

#include <QString>

#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace tarvik::editor {

class ActionContext;
class Block;
class PythonGenerationContext;

// Which of its children a block runs.
enum class ActionExecuteChildrenPolicy
{
    NONE,   // it has none of its own
    SINGLE, // one branch
    ALL,    // each in turn
};

// What the tree shows beside a block's name: labels, already translated, and texts. An empty label shows the
// text alone.
using BlockInfo = std::vector<std::pair<std::string, std::string>>;

// One class of blocks: how it is offered, what can be set on it, and what it does. A class takes everything
// over from the one that it is based on and changes what differs. Made with a BlockTypeBuilder.
struct BlockType
{
    ClassKey key;
    const BlockType* base = nullptr;
    bool is_abstract = false; // only there to be based on

    std::string name = "Action"; // a key of the translations
    ActionMenuPath menu_path = ActionMenuPath::TOOLS;
    int menu_order = ACTION_MENU_ORDER_LOWEST;
    ActionMenuTarget menu_target = ActionMenuTarget::DISABLED;
    ActionIcons decoration = ActionIcons::NONE;
    ActionRobotAvailability which_robot = ActionRobotAvailability::ALL;
    bool modify_children = false; // the user may add, drop and move children
    bool is_loop = false;
    bool can_auto_execute = true;
    bool is_editable = true;
    bool include_in_serialization = true;
    bool stores_children = true; // false: it gets them anew when it is read or copied
    std::string render_type = "action";
    ActionExecuteChildrenPolicy execute_children_policy = ActionExecuteChildrenPolicy::NONE;
    bool is_pinned = false;
    int pinned_order = ACTION_MENU_ORDER_LOWEST;

    ParameterTable parameters;
    std::string
        picked_object; // the parameter that takes an element picked on the screen; empty: the only one

    std::function<QString(const Block&)> caption; // in place of the translated name
    std::function<BlockInfo(const Block&)> info;
    std::function<void(Block&)> complete; // once its values are; builds branches, mends what old files hold
    // Parameters that a run can't do without, and what it says when one is empty.
    std::vector<std::pair<std::string, std::string>> needs;
    std::function<void(const Block&, ActionContext&)> check; // what else a run must know before it begins

    // What it does. Most blocks tell it once, as steps. The others run and export themselves.
    std::function<Steps(const Block&)> steps;
    std::function<void(Block&, ActionContext&)> run;
    std::function<void(const Block&, PythonGenerationContext&)> script;
    std::function<std::string(const Block&)> script_comment; // behind the head of its step
    std::function<std::string(const Block&)> script_end;     // a comment behind the step
    bool is_comment = false; // does nothing, and no step of a script stands around it

    bool is(const BlockType& other) const { return this == &other || (base && base->is(other)); }
};

const BlockType* find_block_type(const ClassKey& key); // old names too; null when there is none
const std::vector<const BlockType*>& block_types();    // all, in the order of their registration

}
