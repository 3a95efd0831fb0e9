/*
 * Fills in a block type step by step, starting from a copy of its base. Each setter changes the
 * copy and returns the builder for chaining, and the conversion to BlockType at the end moves the
 * result out, so a builder serves for one type. What is not set stays as the base has it.
 */
#include "editor/core/blocks/block_type_builder.h"

#include "editor/core/blocks/block.h"
#include "editor/core/texts/translation.h"

namespace tarvik::editor {

BlockTypeBuilder::BlockTypeBuilder(const BlockType& base, std::string module, std::string class_name,
                                   std::string name)
    : type_(base)
{
    // "ai" and "ProcessTextAction" become the module tarvik_editor.actions.ai and that class.
    // Stored blocks are found by this key, so changing either part orphans them.
    type_.key = {"tarvik_editor.actions." + std::move(module), std::move(class_name)};
    type_.base = &base;
    // Would otherwise be copied from an abstract base.
    type_.is_abstract = false;
    type_.name = std::move(name);
}

BlockTypeBuilder& BlockTypeBuilder::menu(ActionMenuPath path, int order)
{
    type_.menu_path = path;
    type_.menu_order = order;
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::offered_at(ActionMenuTarget target)
{
    type_.menu_target = target;
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::icon(ActionIcons icon)
{
    type_.decoration = icon;
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::robots(ActionRobotAvailability robots)
{
    type_.which_robot = robots;
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::pinned(int order)
{
    type_.is_pinned = true;
    type_.pinned_order = order;
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::parameters(const ParameterTable& own)
{
    // Adds to the inherited parameters, whereas the other setters replace what the base had.
    type_.parameters.add(own);
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::picked_object(std::string parameter)
{
    type_.picked_object = std::move(parameter);
    return *this;
}

BlockTypeBuilder&
BlockTypeBuilder::info(std::initializer_list<std::pair<const char*, const char*>> labels_and_parameters)
{
    // The lambda outlives this call, so it copies the class name and the rows. The rows still hold
    // bare pointers, so labels and parameter names must be string literals or live equally long.
    type_.info = [context = type_.key.name, rows = std::vector(labels_and_parameters)](const Block& block) {
        BlockInfo info;
        // An empty label stays empty and is not looked up among the translations.
        for (const auto& [label, parameter] : rows)
            info.emplace_back(*label ? T(context.c_str(), label).toStdString() : std::string(),
                              block[parameter].text());
        return info;
    };
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::info(std::function<BlockInfo(const Block&)> info)
{
    type_.info = std::move(info);
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::caption(std::function<QString(const Block&)> caption)
{
    type_.caption = std::move(caption);
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::steps(std::function<Steps(const Block&)> steps)
{
    type_.steps = std::move(steps);
    return *this;
}

}
