#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"

namespace tarvik::editor {

namespace {

// With blocks inside, the setting holds for them alone; without, from now on.
Steps set_up(const Block& block, Term setting)
{
    if (block.children().empty())
        return {std::move(setting)};
    return {with(std::move(setting), {children()})};
}

Term mask(const Block& block)
{
    if (block["inside"].value().truth())
        return robot("add_mask").call({block["search_object"].term()});
    return robot("add_mask_by_display")
        .call({block["search_object"].term(),
               {"to_top", true},
               {"to_right", true},
               {"to_bottom", true},
               {"to_left", true},
               {"include_object", false}});
}

BlockTypeBuilder screen_block(const char* class_name, const char* name, int order)
{
    return BlockTypeBuilder(base_block(), "screen", class_name, name)
        .menu(ActionMenuPath::SCREEN, order)
        .offered_at(ActionMenuTarget::OBJECT);
}

}

// clang-format off
std::vector<const BlockType*> screen_blocks()
{
    const auto may_hold_blocks = [](BlockType& type) { type.modify_children = true; };

    static const BlockType add_mask = screen_block("AddMaskAction", "Add Mask", 10)
        .parameters(ParameterTable()
            .add(search_object_parameter("search_object", "Search object"))
            .add("inside", "Inside", values::boolean()).by_default(true))
        .with(may_hold_blocks)
        .caption([](const Block& block) { return T("AddMaskAction", block.children().empty() ? "Add Mask" : "With Mask"); })
        .steps([](const Block& block) { return set_up(block, mask(block)); });

    static const BlockType remove_masks = screen_block("ClearMasksAction", "Remove Masks", 11)
        .steps([](const Block&) -> Steps { return {robot("clear_screen_masks").call()}; });

    static const BlockType set_area = screen_block("SetWorkingAreaAction", "Set Working Area", 20)
        .parameters(ParameterTable().add(search_object_parameter("search_object", "Search object")))
        .with(may_hold_blocks)
        .caption([](const Block& block) {
            return T("SetWorkingAreaAction", block.children().empty() ? "Set Working Area" : "With Working Area");
        })
        .steps([](const Block& block) {
            return set_up(block, robot("set_working_area").call({block["search_object"].term()}));
        });

    static const BlockType remove_area = screen_block("ResetWorkingAreaAction", "Remove Working Area", 21)
        .steps([](const Block&) -> Steps { return {robot("set_working_area").call({nullptr})}; });

    return {&add_mask, &remove_masks, &set_area, &remove_area};
}
// clang-format on

}
