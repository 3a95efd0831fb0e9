/*
 * Defines the blocks for key presses, typed text and the clipboard. Their step functions translate
 * parameters into calls on the robot, and press is shared by the shortcut block and by the
 * optional key after typing. The clipboard blocks come in pairs: the remote type is built on the
 * desktop one and differs in its names and in the robots it is for.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"

namespace tarvik::editor {

namespace {

constexpr const char* MODULE = "keyboard_actions";

// The caller must see to it that the key is set. The shortcut block demands it through its needs,
// and type_text checks it for null first.
Step press(const Block& block)
{
    return robot("key_shortcut").call({block["key"].term(), {"wait", block["wait"].term()}});
}

Steps wait_and_press(const Block& block)
{
    // Without a search object there is nothing to wait for and the key is pressed at once. With
    // one, the wait is a step of its own before the press.
    if (block["search_object"].is_null())
        return {press(block)};
    return {robot("wait_for").call({block["search_object"].term()}), press(block)};
}

Steps type_text(const Block& block)
{
    const bool clears = block["clear"].value().truth();
    std::vector<Term::Argument> arguments;
    // clear_and_type gets the search object even when it is null, so the text stays its second
    // argument. type_text gets it just when there is one: with no object and no clearing, the call
    // is type_text(text, wait=..., sleep_time=...), with the text first.
    if (clears || !block["search_object"].is_null())
        arguments.push_back(block["search_object"].term());
    arguments.push_back(localised(block["text"].term()));
    arguments.emplace_back("wait", block["wait"].term());
    // The parameter is called timeout_between_actions in the block, but sleep_time in the call.
    arguments.emplace_back("sleep_time", block["timeout_between_actions"].term());
    Steps steps{robot(clears ? "clear_and_type" : "type_text").call(std::move(arguments))};
    // The key is a second step after the typing and uses the same wait value. With text "abc" and
    // a key set, the steps are type_text and then key_shortcut.
    if (!block["key"].is_null())
        steps.push_back(press(block));
    return steps;
}

}

// clang-format off
std::vector<const BlockType*> keyboard_blocks()
{
    using enum ActionMenuTarget;

    // The search object is null by default, which is the case wait_and_press answers with a single
    // step.
    static const BlockType shortcut = BlockTypeBuilder(base_block(), MODULE, "KeyShortcut", "Key Shortcut")
        .menu(ActionMenuPath::KEYBOARD, 10).offered_at(ALL).icon(ActionIcons::KEY).pinned(4)
        .parameters(ParameterTable()
            .add(search_object_parameter("search_object", "Wait before search object")).by_default(nullptr).optional()
            .add("key", "Key", values::keys())
            .add(wait_parameter()))
        .needs({{"key", "Key can not be None!"}})
        .info({{"Press", "key"}})
        .steps(wait_and_press);

    // Three parameters shape the steps: the search object and clear decide the method and its
    // arguments, and key decides whether a second step follows.
    static const BlockType type = BlockTypeBuilder(optional_block(), MODULE, "TypeText", "Type Text")
        .menu(ActionMenuPath::KEYBOARD, 20).offered_at(ALL).icon(ActionIcons::TYPE_TEXT).pinned(3)
        .parameters(ParameterTable()
            .add(search_object_parameter("search_object", "Search object")).by_default(nullptr).optional()
            .add("text", "Text to type", values::text()).variable()
                .hint("can_be_secret", true).hint("view_variable_as", "localized_str")
            .add(wait_parameter())
            .add("timeout_between_actions", "Timeout between actions", values::integer()).by_default(0).advanced()
            .add("clear", "Clear before typing", values::boolean()).by_default(false)
            .add("key", "Key after typing", values::keys()).by_default(nullptr).optional())
        .info({{"Type", "text"}, {"To", "search_object"}})
        .steps(type_text);

    static const BlockType get = BlockTypeBuilder(base_block(), MODULE, "GetClipboardDesktopAction", "Clipboard Get")
        .menu(ActionMenuPath::KEYBOARD).offered_at(SIDEBAR).icon(ActionIcons::CLIPBOARD_GET)
        .robots(ActionRobotAvailability::DESKTOP)
        .parameters(ParameterTable().add("variable", "Save to variable (name)", values::text()).widget("variable-name"))
        .needs({{"variable", "Variable name is empty!"}})
        .steps([](const Block& block) -> Steps {
            return {assign(text_in(block, "variable"), robot("get_clipboard_text").call())};
        });
    // The menu, parameters, needs and steps are those of the desktop type, so a change to that one
    // reaches this one too. It must be defined after the type it is built on.
    static const BlockType get_remote = BlockTypeBuilder(get, MODULE, "GetClipboardRDPAction", "[RDP] Clipboard Get")
        .robots(ActionRobotAvailability::RDP);

    static const BlockType set = BlockTypeBuilder(base_block(), MODULE, "SetClipboardDesktopAction", "Clipboard Set")
        .menu(ActionMenuPath::KEYBOARD).offered_at(SIDEBAR).icon(ActionIcons::CLIPBOARD_SET)
        .robots(ActionRobotAvailability::DESKTOP)
        .parameters(ParameterTable().add("text", "Text", values::text()).variable())
        .steps([](const Block& block) -> Steps {
            return {robot("set_clipboard_text").call({{"value", block["text"].term()}})};
        });
    // Built on the desktop type in the same way, with its parameter and its step.
    static const BlockType set_remote = BlockTypeBuilder(set, MODULE, "SetClipboardRDPAction", "[RDP] Clipboard Set")
        .robots(ActionRobotAvailability::RDP);

    return {&shortcut, &type, &get, &get_remote, &set, &set_remote};
}
// clang-format on

}
