/*
 * Makes a block type by copying its base and changing the copy. The constructor gives it its
 * identity, the other methods each change some fields and return the builder, so that calls can be
 * chained. Most replace what came from the base, but parameters() adds to it and completed_by()
 * runs the base's hook first. The finished type is moved out at the end, so a builder serves for
 * one type.
 */
#include "editor/core/block/block_type_builder.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"

namespace tarvik::editor {

BlockTypeBuilder::BlockTypeBuilder(const BlockType& base, std::string module, std::string class_name,
                                   std::string name)
    : type_(base)
{
    // "mouse_actions" becomes "tarvik_editor.actions.mouse_actions". Files name blocks by this
    // key, so changing module or class affects what stored blocks are found.
    type_.key = {"tarvik_editor.actions." + std::move(module), std::move(class_name)};
    // Kept as an address, which BlockType::is() compares, so the base must live as long as this
    // type.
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
    type_.parameters.add(own);
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::picked_object(std::string parameter)
{
    type_.picked_object = std::move(parameter);
    return *this;
}

BlockTypeBuilder&
BlockTypeBuilder::needs(std::vector<std::pair<std::string, std::string>> parameters_and_messages)
{
    // Replaces the list of the base; what that needs must be repeated here.
    type_.needs = std::move(parameters_and_messages);
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::checked_by(std::function<void(const Block&, ActionContext&)> check)
{
    type_.check = std::move(check);
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::info(std::initializer_list<InfoRow> rows, std::string context)
{
    // Settled now, so a type that takes this info over from its base still finds the labels under
    // the base's context.
    if (context.empty())
        context = type_.key.name;
    // The rows are copied, since the list's array ends with the call. The label and parameter
    // pointers are not, so they must lead to lasting texts such as literals.
    type_.info = [context = std::move(context), rows = std::vector(rows)](const Block& block) {
        BlockInfo info;
        for (const auto& [label, parameter, limit] : rows) {
            const ParameterValue& value = block[parameter];
            // With a limit, a row without content is skipped before its text is even made.
            if (limit > 0 && !value.content())
                continue;
            std::string text = text_shown(block, parameter);
            // A variable stays whole, as a cut expression would be misleading.
            if (limit > 0 && !values::is_variable(value))
                text = shortened(text, limit);
            // An empty text stays in a row without a limit, so its label still shows; with a limit
            // of 30, say, the row drops out.
            if (limit == 0 || !text.empty())
                info.emplace_back(*label ? T(context.c_str(), label).toStdString() : std::string(),
                                  std::move(text));
        }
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

BlockTypeBuilder& BlockTypeBuilder::completed_by(std::function<void(Block&)> complete)
{
    // The hook so far is moved into the new one, which makes a chain: with three levels, the
    // outermost base completes first and this type last. The base's own hook is untouched, since
    // type_ is a copy.
    type_.complete = [before = std::move(type_.complete), complete = std::move(complete)](Block& block) {
        if (before)
            before(block);
        complete(block);
    };
    return *this;
}

BlockTypeBuilder& BlockTypeBuilder::steps(std::function<Steps(const Block&)> steps)
{
    type_.steps = std::move(steps);
    return *this;
}

}
