// Blocks that only wait. The modules in their keys are those that files know them by.
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/run/action_context.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/sleep.h"

namespace tarvik::editor {

namespace {

// A run can be stopped meanwhile.
void sleep(Block& block, ActionContext& context)
{
    // The timeout is a term, so it is worked out only now, when the block runs, and a negative
    // result can first show here. This is why the check stands after the evaluation and before the
    // wait.
    const double seconds = context.evaluate(block["timeout"].term()).value().as_number();
    if (seconds < 0)
        throw ValueError("Timeout must be greater than 0");
    tarvik_sleep(seconds);
}

// Gives back the builder rather than a finished type, so that each caller can still add to it, as
// "Wait For" does with pinned and info. The two waits differ only in class name, caption and the
// robot's method.
BlockTypeBuilder wait_block(const char* class_name, const char* name, const char* method)
{
    return BlockTypeBuilder(optional_block(), "input_actions", class_name, name)
        .menu(ActionMenuPath::WAIT)
        .offered_at(ActionMenuTarget::ALL)
        .icon(ActionIcons::SLEEP)
        .parameters(ParameterTable()
                        .add(search_object_parameter("search_object", "Search Object"))
                        .add("timeout", "Timeout", values::integer())
                        .by_default(30)
                        .add("ignore_timeout_exception", "Ignore timeout exception", values::boolean())
                        .by_default(false)
                        .advanced())
        .steps([method](const Block& block) -> Steps {
            // The search object goes in front because it is passed by position, ahead of the named
            // arguments. On export, call_code can then leave out a named argument that equals the
            // method's own default, but it keeps the search object.
            auto arguments = named(block, {"timeout", "ignore_timeout_exception"});
            arguments.insert(arguments.begin(), block["search_object"].term());
            return {robot(method).call(std::move(arguments))};
        });
}

}

// clang-format off
std::vector<const BlockType*> waiting_blocks()
{
    // The types are static because the returned list holds only pointers to them. They are built
    // at the first call and stay in place for later ones.
    static const BlockType wait_for = wait_block("WaitForAction", "Wait For", "wait_for")
        .pinned(6)
        .info({{"", "search_object"}});
    static const BlockType wait_until_gone =
        wait_block("WaitUntilDisappearAction", "Wait Until Disappear", "wait_until_disappear");

    // Has two ways to wait that must agree: steps is what a script gets, such as _imported('time',
    // 'sleep')(5) for the default, while run calls the function above.
    static const BlockType pause = BlockTypeBuilder(base_block(), "other", "SleepAction", "Sleep")
        .menu(ActionMenuPath::FLOW).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::SLEEP)
        .parameters(ParameterTable().add("timeout", "Timeout", values::integer()).by_default(5))
        .caption([](const Block& block) { return fill(T("SleepAction", "Sleep({} s)"), {block["timeout"].text()}); })
        .steps([](const Block& block) -> Steps { return {imported("time", "sleep").call({block["timeout"].term()})}; })
        .with([](BlockType& type) { type.run = sleep; });

    return {&wait_for, &wait_until_gone, &pause};
}
// clang-format on

}
