#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/keys/key_texts.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

constexpr const char* MODULE = "mouse_actions";

// clang-format off
ParameterTable pointed_at()
{
    return ParameterTable()
        .add(search_object_parameter("search_object", "Search object"))
        .add("offset_x", "Offset X", values::integer()).by_default(0).advanced()
        .add("offset_y", "Offset Y", values::integer()).by_default(0).advanced()
        .add(wait_parameter()).advanced();
}
// clang-format on

Term point(const Block& block, const char* method)
{
    auto arguments = named(block, {"offset_x", "offset_y", "wait"});
    arguments.insert(arguments.begin(), block["search_object"].term());
    return robot(method).call(std::move(arguments));
}

// With the modifier keys held down, when there are any.
Steps click_with_modifiers(const Block& block, const char* method)
{
    if (block["modifiers"].is_null())
        return {point(block, method)};
    return {with(support("key_down_context").call({the_robot(), block["modifiers"].term()}),
                 {point(block, method)})};
}

std::string scroll_method(const Block& block)
{
    return chosen<ScrollDirection>(block["direction"]) == ScrollDirection::UP ? "scroll_up" : "scroll_down";
}

Steps scroll(const Block& block)
{
    Steps steps;
    if (!block["search_object"].is_null())
        steps.push_back(robot("move").call({block["search_object"].term(), {"wait", nullptr}}));
    steps.push_back(robot(scroll_method(block))
                        .call({{"scroll_n_times", block["clicks"].term()}, {"wait", block["wait"].term()}}));
    return steps;
}

Steps scroll_until(const Block& block)
{
    return {robot("get_by_scroll")
                .call({block["search_object"].term(),
                       {"scroll_function", block["scroll_function"].term()},
                       {"scroll_speed", block["clicks"].term()},
                       {"max_scrolls", block["max_scrolls"].term()},
                       {"wait_between_scrolls", block["wait_between_scrolls"].term()}})};
}

BlockInfo clicked(const Block& block)
{
    const char* context = block.type().key.name.c_str();
    BlockInfo info{{T(context, "On").toStdString(), block["search_object"].text()}};
    if (!block["modifiers"].is_null())
        info.emplace_back(T(context, "Modifiers").toStdString(),
                          get_key_text(chosen_keys(block["modifiers"]), true));
    return info;
}

}

// clang-format off
std::vector<const BlockType*> mouse_blocks()
{
    using enum ActionMenuTarget;
    static const ParameterTable clickable = pointed_at()
        .add("modifiers", "Key modifiers", values::keys()).by_default(nullptr).advanced().widget("modifiers");

    static const BlockType move = BlockTypeBuilder(optional_block(), MODULE, "MouseMoveAction", "Move")
        .menu(ActionMenuPath::MOUSE).offered_at(OBJECT).icon(ActionIcons::MOUSE)
        .parameters(pointed_at())
        .info({{"To", "search_object"}})
        .steps([](const Block& block) -> Steps { return {point(block, "move")}; });

    static const BlockType click = BlockTypeBuilder(optional_block(), MODULE, "ClickAction", "Click")
        .menu(ActionMenuPath::MOUSE, 10).offered_at(OBJECT).icon(ActionIcons::LEFT_MOUSE).pinned(1)
        .parameters(clickable)
        .info(clicked)
        .steps([](const Block& block) { return click_with_modifiers(block, "click"); });

    static const BlockType double_click = BlockTypeBuilder(optional_block(), MODULE, "DoubleClick", "Double click")
        .menu(ActionMenuPath::MOUSE, 20).offered_at(OBJECT).icon(ActionIcons::LEFT_MOUSE).pinned(2)
        .parameters(clickable)
        .info(clicked)
        .steps([](const Block& block) { return click_with_modifiers(block, "double_click"); });

    static const BlockType right_click = BlockTypeBuilder(optional_block(), MODULE, "RightClick", "Right click")
        .menu(ActionMenuPath::MOUSE, 30).offered_at(OBJECT).icon(ActionIcons::RIGHT_MOUSE)
        .parameters(pointed_at())
        .info({{"On", "search_object"}})
        .steps([](const Block& block) -> Steps { return {point(block, "right_click")}; });

    static const BlockType clear = BlockTypeBuilder(optional_block(), MODULE, "ClearAction", "Clear")
        .menu(ActionMenuPath::KEYBOARD).offered_at(OBJECT).icon(ActionIcons::CLEAR)
        .parameters(ParameterTable()
            .add(search_object_parameter("search_object", "Search object"))
            .add(wait_parameter()).advanced())
        .info({{"", "search_object"}})
        .steps([](const Block& block) -> Steps {
            return {robot("clear_text").call({{"element", block["search_object"].term()}, {"wait", block["wait"].term()}})};
        });

    static const BlockType scroll_by = BlockTypeBuilder(optional_block(), MODULE, "ScrollAction", "Scroll")
        .menu(ActionMenuPath::MOUSE).offered_at(ALL).icon(ActionIcons::SCROLL)
        .parameters(ParameterTable()
            .add(search_object_parameter("search_object", "Search object")).by_default(nullptr).optional()
            .add("direction", "Direction", values::choice<ScrollDirection>()).by_default("down")
            .add("clicks", "Clicks", values::integer()).by_default(1)
            .add(wait_parameter()).advanced())
        .info({{"To", "search_object"}})
        .caption([](const Block& block) {
            return T("ScrollAction", scroll_method(block) == "scroll_up" ? "Scroll up" : "Scroll down");
        })
        .steps(scroll);

    static const BlockType scroll_to = BlockTypeBuilder(optional_block(), MODULE, "ScrollUntilAction", "Scroll Until")
        .menu(ActionMenuPath::MOUSE).offered_at(ALL).icon(ActionIcons::SCROLL)
        .parameters(ParameterTable()
            .add(search_object_parameter("search_object", "Search object"))
            .add("scroll_function", "Operation", values::scroll_option()).by_default("MOUSE_DOWN")
            .add("clicks", "Clicks (mouse-only)", values::integer()).by_default(4)
            .add("wait_between_scrolls", "Wait between scrolls", values::integer()).by_default(0)
            .add("max_scrolls", "Max scrolls", values::integer()).by_default(20))
        .info({{"Until is seen", "search_object"}})
        .steps(scroll_until);

    static const BlockType drag = BlockTypeBuilder(optional_block(), MODULE, "DragAction", "Drag & Drop")
        .menu(ActionMenuPath::MOUSE).offered_at(ALL).icon(ActionIcons::DRAG)
        .parameters(ParameterTable()
            .add(search_object_parameter("start_object", "From"))
            .add(search_object_parameter("end_object", "To"))
            .add(wait_parameter()).advanced())
        .picked_object("start_object")
        .info({{"From", "start_object"}, {"To", "end_object"}})
        .steps([](const Block& block) -> Steps {
            return {robot("drag").call({{"start", block["start_object"].term()}, {"end", block["end_object"].term()},
                                        {"wait", block["wait"].term()}})};
        });

    return {&move, &click, &double_click, &right_click, &clear, &scroll_by, &scroll_to, &drag};
}
// clang-format on

}
