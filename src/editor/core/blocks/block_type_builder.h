#pragma once

#include "editor/core/blocks/block_type.h"

#include <QString>

#include <initializer_list>

namespace tarvik::editor {

// Makes a class of blocks out of the one that it is based on.
//
//   static const BlockType type =
//       BlockTypeBuilder(optional_block(), "mouse_actions", "RightClick", "Right click")
//           .menu(ActionMenuPath::MOUSE,
//           30).offered_at(ActionMenuTarget::OBJECT).icon(ActionIcons::RIGHT_MOUSE) .parameters(pointed_at())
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

    // What the tree shows: a label, and the parameter whose text stands behind it.
    BlockTypeBuilder& info(std::initializer_list<std::pair<const char*, const char*>> labels_and_parameters);
    BlockTypeBuilder& info(std::function<BlockInfo(const Block&)> info);
    BlockTypeBuilder& caption(std::function<QString(const Block&)> caption); // in place of the name
    BlockTypeBuilder& steps(std::function<Steps(const Block&)> steps);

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
