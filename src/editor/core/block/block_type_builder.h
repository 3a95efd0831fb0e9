#pragma once

#include "editor/core/block/block_type.h"

#include <QString>

#include <initializer_list>

namespace tarvik::editor {

// A label, and the parameter whose text stands behind it. With a limit, a longer text ends in "..." there
// (but not an expression), and an empty one is left out.
struct InfoRow
{
    const char* label;
    const char* parameter;
    std::size_t limit = 0;
};

// Makes a class of blocks out of the one that it is based on.
//
//   static const BlockType type =
//       BlockTypeBuilder(optional_block(), "mouse_actions", "RightClick", "Right click")
//           .menu(ActionMenuPath::MOUSE, 30).icon(ActionIcons::RIGHT_MOUSE)
//           .parameters(pointed_at())
//           .info({{"On", "search_object"}})
//           .steps([](const Block& block) { return Steps{point(block, "right_click")}; });
//
class BlockTypeBuilder
{
public:
    // The module and the class are what files call it; the name is a key of the translations.
    BlockTypeBuilder(const BlockType& base, std::string module, std::string class_name, std::string name);

    BlockTypeBuilder& menu(ActionMenuPath path, int order = ACTION_MENU_ORDER_LOWEST);
    BlockTypeBuilder& offered_at(ActionMenuTarget target);
    BlockTypeBuilder& icon(ActionIcons icon);
    BlockTypeBuilder& robots(ActionRobotAvailability robots);
    BlockTypeBuilder& pinned(int order);
    BlockTypeBuilder& parameters(const ParameterTable& own); // behind those of its base
    BlockTypeBuilder& picked_object(std::string parameter);

    // In a run these must not be empty; what to say otherwise is a key of the translations.
    BlockTypeBuilder& needs(std::vector<std::pair<std::string, std::string>> parameters_and_messages);

    BlockTypeBuilder& checked_by(std::function<void(const Block&, ActionContext&)> check); // in a run, then

    // What the tree shows. The labels are texts of the class, or of the context that is given.
    BlockTypeBuilder& info(std::initializer_list<InfoRow> rows, std::string context = {});
    BlockTypeBuilder& info(std::function<BlockInfo(const Block&)> info);
    BlockTypeBuilder& caption(std::function<QString(const Block&)> caption); // in place of the name
    BlockTypeBuilder& steps(std::function<Steps(const Block&)> steps);
    BlockTypeBuilder& completed_by(std::function<void(Block&)> complete); // after its base did the same

    // For everything else that a class can differ in.
    template <class Change>
    BlockTypeBuilder& with(Change change)
    {
        change(type_);
        return *this;
    }

    operator BlockType() { return std::move(type_); }

private:
    BlockType type_;
};

}
