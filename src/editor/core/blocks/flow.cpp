/*
 * Builds the block types that steer a scenario: the condition with its two branches, the loops and
 * their controls, assertion, exit, comment and section. Most have two sides that must agree: `run`
 * carries the block out through the ActionContext, while `script` writes the same behaviour as
 * Python code. The loops give `context.loop` a `begin_pass` function, which prepares a pass and
 * tells whether there is one; Break and Continue merely set the state of the current loop. Types
 * that others need stand behind functions with a local static, so each is built on first use,
 * before whatever is derived from it.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/blocks/families.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/run/action_context.h"
#include "editor/core/texts/translation.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"

#include <fmt/format.h>

namespace tarvik::editor {

namespace {

// A condition has one block for each outcome; they are made with it.
void complete_branches(Block& condition)
{
    // The order matters: running and writing a condition both take child 0 as the true branch and
    // child 1 as the false one.
    if (condition.children().empty())
        condition.insert_children(0, {Block::create(truthy_block()), Block::create(falsy_block())});
    // Children that came with the block are not filled up: one with a single branch ends here.
    // Past this check both indexes are valid.
    if (condition.children().size() != 2)
        throw ValueError("Condition action must have exactly 2 children");
}

// The log line takes its text from the last info row, so the type must keep at least one;
// `condition_block` gives it the row with the condition.
void run_condition(Block& block, ActionContext& context)
{
    bool holds = context.evaluate(expression_in(block, "condition")).truth();
    // Who looks for a fault in a past run sees which way it went, in each pass of a loop.
    get_editor_logger("action").info(
        fmt::format("Condition {} is {}", block.info().back().second, holds ? "true" : "false"));
    context.run(*block.children()[holds ? 0 : 1]);
}

// The branches get no line of their own; their children are written straight under `if` and
// `else`.
void write_condition(const Block& block, PythonGenerationContext& ctx)
{
    const Block &truthy = *block.children()[0], &falsy = *block.children()[1];
    ctx.inside("if " + ctx.code(expression_in(block, "condition")) + ":",
               [&] { ctx.write_children(truthy); });
    // With an empty false branch the `else` is left out, as Python does not accept one without a
    // body.
    if (!falsy.children().empty())
        ctx.inside("else:", [&] { ctx.write_children(falsy); });
}

void run_assertion(Block& block, ActionContext& context)
{
    if (!context.evaluate(expression_in(block, "condition")).truth())
        throw AssertionError("Assertion failed: " + text_in(block, "message"));
}

void write_assertion(const Block& block, PythonGenerationContext& ctx)
{
    // The message is written as a Python literal, so quotes in it cannot break the line. Without a
    // message the line ends after the condition, with no comma.
    std::string message = text_in(block, "message");
    ctx.line("assert " + ctx.code(expression_in(block, "condition")) +
             (message.empty() ? std::string() : ", " + python_literal(message)));
}

// Gives the loop whose state Break or Continue is to set. Outside a loop there is none, and the
// error names the action, as in "Break action must be called inside a loop".
LoopContext& loop_around(ActionContext& context, const char* name)
{
    if (LoopContext* loop = context.current_loop())
        return *loop;
    throw RuntimeError(fmt::format("{} action must be called inside a loop", name));
}

// Loops

bool is_do_while(const Block& loop)
{
    return loop["is_do_while"].value().truth();
}

void run_while(Block& block, ActionContext& context)
{
    // The count starts anew with each run of the loop; `begin_pass` raises it, so the first pass
    // shows 1.
    block.set_iteration(0);
    const auto begin_pass = [&](int number) {
        // Only pass 0 of a do-while goes unasked. If its condition is false from the start, pass 0
        // still begins, pass 1 asks and gets false, and the body has run once.
        if (!(number == 0 && is_do_while(block)) &&
            !context.evaluate(expression_in(block, "condition")).truth())
            return false;
        block.set_iteration(block.iteration().value_or(0) + 1);
        return true;
    };
    // The loop ends once something has failed; `write_while` puts rc.nothing_failed() into its
    // condition for the same end.
    context.loop(block, begin_pass, {.ends_with_failure = true});
}

// Tells whether a `continue` in the body would belong to this very loop. The search goes down
// through conditions, branches and sections but stops at an inner loop, whose `continue` is its
// own.
bool holds_continue(const Block& loop)
{
    return std::ranges::any_of(loop.children(), [](const BlockPtr& child) {
        return child->is(continue_block()) || (!child->type().is_loop && holds_continue(*child));
    });
}

// `continue` jumps to the head, so a condition at the end would never be asked.
void write_while(const Block& block, PythonGenerationContext& ctx)
{
    // All three forms below share this text. Inside a step the question about failures is left
    // out.
    const std::string condition =
        (ctx.is_in_step() ? "" : "rc.nothing_failed() and ") + ctx.code(expression_in(block, "condition"));
    if (!is_do_while(block))
        return ctx.inside("while " + condition + ":", [&] { ctx.write_children(block); });
    // Without a `continue` the body always reaches its end, so the condition can be asked there
    // and leave by `break`.
    if (!holds_continue(block))
        return ctx.inside("while True:", [&] {
            ctx.write_children(block);
            ctx.inside("if not (" + condition + "):", [&] { ctx.line("break"); });
        });
    // Here the condition stays at the head, and a flag lets the first pass through. It is cleared
    // before the children are written, so a `continue` among them cannot leave it set. With a
    // condition that is false from the start, the flag admits one pass, and then both sides of
    // `or` are false.
    std::string first = ctx.next_name("first_pass");
    ctx.line(first + " = True");
    ctx.inside("while " + first + " or " + condition + ":", [&] {
        ctx.line(first + " = False");
        ctx.write_children(block);
    });
}

// Writes the head and body shared by the for-each and repeat loops. Inside a step it is a plain
// `for`; elsewhere the items go through `rc.passes`, for example "for i in rc.passes(range(3)):".
void write_passes(const Block& loop, PythonGenerationContext& ctx, const std::string& item,
                  const std::string& items)
{
    if (ctx.is_in_step())
        return ctx.inside(fmt::format("for {} in {}:", item, items), [&] { ctx.write_children(loop); });
    // One child that runs despite failures is enough for the loop to go on after a failure, as
    // that child must still get its turn in the later passes.
    const bool goes_on = std::ranges::any_of(loop.children(), &Block::runs_despite_failures);
    ctx.inside(
        fmt::format("for {} in rc.passes({}{}):", item, items, goes_on ? ", despite_failures=True" : ""),
        [&] { ctx.write_children(loop); });
}

void run_for_each(Block& block, ActionContext& context)
{
    const PyRef iterable = context.evaluate(expression_in(block, "iterable"));
    // Shared because the block may keep this iteration after the function has returned.
    const auto items = std::make_shared<PyIteration>(iterable);
    const bool comes_once = items->uses_up(iterable);
    // True when the block still holds an iteration over the same one-time iterable from before. It
    // must be worked out before `set_items` replaces what the block holds.
    const bool is_begun = comes_once && block.items() && items->is_same(*block.items());
    // What can be iterated again, such as a list, needs no memory, so anything held from before is
    // dropped.
    block.set_items(comes_once ? items : nullptr);
    std::optional<int> taken;
    const auto begin_pass = [&](int number) {
        PyRef item;
        // Set at the first pass asked for, because the loop may start at a number above 0.
        // Starting at 3, a generator already begun has given three items, so `taken` is 3 and one
        // more is fetched. A list is walked from its head: items 0 to 3 are fetched and the last
        // is used.
        if (!taken) // of a generator the former passes have taken them
            taken = is_begun ? number : 0;
        for (; *taken <= number; ++*taken) // of several at once when the loop goes on where it stood
            if (!items->next(item))
                return false;
        block.set_iteration(number);
        context.set_variable(text_in(block, "iterator"), item);
        return true;
    };
    context.loop(block, begin_pass, {.item = text_in(block, "iterator")});
}

void write_for_each(const Block& block, PythonGenerationContext& ctx)
{
    write_passes(block, ctx, ctx.variable(text_in(block, "iterator"), block),
                 ctx.code(expression_in(block, "iterable")));
}

void run_repeat(Block& block, ActionContext& context)
{
    // Evaluated once before the first pass, so a change to the variable within the body does not
    // alter the number of passes. Python's `range` in the written script behaves alike.
    Value times = context.evaluate(expression_in(block, "x")).value();
    // A fraction or a text is refused and not rounded or converted.
    if (!times.is(Value::Kind::integer))
        throw TypeError("The number of passes must be a whole number, not " + printed(times));
    const std::string name = text_in(block, "iterator");
    const auto begin_pass = [&](int number) {
        // Passes count from 0: with 3 the iterator takes 0, 1 and 2. Zero or a negative number
        // gives no pass at all.
        if (number >= times.as_integer())
            return false;
        block.set_iteration(number);
        if (!name.empty())
            context.set_variable(name, Value(number));
        return true;
    };
    context.loop(block, begin_pass, {.item = name});
}

void write_repeat(const Block& block, PythonGenerationContext& ctx)
{
    const std::string name = text_in(block, "iterator"); // which not every loop needs
    // Without a name the script uses "_", as in "for _ in range(3):"; the run sets no variable in
    // that case.
    write_passes(block, ctx, name.empty() ? "_" : ctx.variable(name, block),
                 "range(" + ctx.code(expression_in(block, "x")) + ")");
}

// Shows the pass while there is one, then the given parameters.
std::function<BlockInfo(const Block&)> loop_info(std::vector<std::pair<const char*, const char*>> rows)
{
    // The rows are copied into the function, which outlives this call. Their labels are translated
    // under the class name of the block, but "Current Index" under "LoopWhileAction" for every
    // loop. A while loop shows 1 in its first pass, the others 0.
    return [rows](const Block& block) {
        BlockInfo info;
        if (auto iteration = block.iteration())
            info.emplace_back(T("LoopWhileAction", "Current Index").toStdString(),
                              std::to_string(*iteration));
        for (const auto& [label, parameter] : rows)
            info.emplace_back(T(block.type().key.name.c_str(), label).toStdString(),
                              text_shown(block, parameter));
        return info;
    };
}

// Lets a comment block be run like any other without effect.
void nothing(Block&, ActionContext&) {}

// Must begin with "region": the section puts "end" before it for its closing line. A section
// titled Login is thus framed by "region Section: Login" and "endregion Section: Login".
std::string section_title(const Block& block)
{
    return "region Section: " + text_in(block, "title");
}

}

// clang-format off
const BlockType& action_block()
{
    // Also the base from which branches, loops and sections are built. What they do not set again,
    // such as running all children in order, they take from here.
    static const BlockType type = BlockTypeBuilder(base_block(), "block", "ActionBlock", "Block")
        .icon(ActionIcons::CURLY_BRACES)
        .with([](BlockType& type) {
            type.modify_children = true;
            type.execute_children_policy = ActionExecuteChildrenPolicy::ALL;
            type.can_auto_execute = false;
            type.run = [](Block& block, ActionContext& context) { context.run_children(block); };
            type.script = [](const Block& block, PythonGenerationContext& ctx) { ctx.write_children(block); };
        });
    return type;
}

// A branch runs and writes its children as a plain block does, but is itself not editable. It gets
// no menu place, since `complete_branches` makes it along with its condition.
static BlockTypeBuilder branch(const char* class_name, const char* name)
{
    return BlockTypeBuilder(action_block(), "condition", class_name, name)
        .with([](BlockType& type) { type.is_editable = false; });
}

const BlockType& truthy_block()
{
    static const BlockType type = branch("TruthyBlock", "🟢 True");
    return type;
}

const BlockType& falsy_block()
{
    static const BlockType type = branch("FalsyBlock", "🔴 False");
    return type;
}

// Built on `base_block` and not on `action_block`, because its children are a fixed pair of
// branches of which a run takes one.
const BlockType& condition_block()
{
    static const BlockType type = BlockTypeBuilder(base_block(), "condition", "ConditionAction", "Condition")
        .menu(ActionMenuPath::FLOW).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::BRANCH)
        .parameters(ParameterTable().add("condition", "Condition", values::text()).widget("condition"))
        .info({{"", "condition"}})
        .with([](BlockType& type) {
            type.execute_children_policy = ActionExecuteChildrenPolicy::SINGLE;
            type.can_auto_execute = false;
            type.run = run_condition;
            type.script = write_condition;
        })
        .completed_by(complete_branches);
    return type;
}

// Each loop must set its own `run` and `script`, or it would keep those of `action_block` and go
// through its children just once. `is_loop` is what stops the search in `holds_continue`.
static BlockTypeBuilder loop(const char* class_name, const char* name)
{
    return BlockTypeBuilder(action_block(), "loop", class_name, name)
        .menu(ActionMenuPath::FLOW_LOOP).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::LOOP)
        .with([](BlockType& type) { type.is_loop = true; });
}

const BlockType& while_block()
{
    static const BlockType type = loop("LoopWhileAction", "Repeat while")
        .parameters(ParameterTable()
            .add("condition", "Condition", values::text()).widget("condition")
            .add("is_do_while", "Repeat type", values::boolean()).by_default(false).widget("loop-type"))
        .caption([](const Block& block) {
            return T("LoopWhileAction", is_do_while(block) ? "Repeat while (at least once)" : "Repeat while");
        })
        .info(loop_info({{"Condition", "condition"}}))
        .with([](BlockType& type) { type.run = run_while; type.script = write_while; });
    return type;
}

// Every pass sets the iterator variable, so its name is required here, unlike in the repeat loop.
const BlockType& for_each_block()
{
    static const BlockType type = loop("LoopOverAction", "Repeat for each item in")
        .parameters(ParameterTable()
            .add("iterable", "Collection Of Items variable", values::text()).widget("variable")
            .add("iterator", "Current Item variable", values::text()).by_default("item").widget("variable-name"))
        .needs({{"iterator", "Variable name is empty!"}})
        .info(loop_info({{"For", "iterator"}, {"In", "iterable"}}))
        .with([](BlockType& type) { type.run = run_for_each; type.script = write_for_each; });
    return type;
}

const BlockType& repeat_block()
{
    // "x" is a text because it holds an expression, a number or a variable, which is evaluated
    // when the loop is run.
    static const BlockType type = loop("LoopRepeatAction", "Repeat x times")
        .parameters(ParameterTable()
            .add("x", "Times", values::text()).by_default("1").widget("variable-select")
            .add("iterator", "Iterator variable", values::text()).by_default("i").widget("variable-name"))
        .info(loop_info({{"Times", "x"}, {"Iterator var", "iterator"}}))
        .with([](BlockType& type) { type.run = run_repeat; type.script = write_repeat; });
    return type;
}

static BlockTypeBuilder loop_control(const char* class_name, const char* name)
{
    return BlockTypeBuilder(base_block(), "loop", class_name, name)
        .menu(ActionMenuPath::FLOW_LOOP).offered_at(ActionMenuTarget::SIDEBAR)
        .with([](BlockType& type) { type.can_auto_execute = false; });
}

const BlockType& continue_block()
{
    // Stands behind a function because `holds_continue` looks for this type; Break needs no such
    // thing and stays local to `flow_blocks`.
    static const BlockType type = loop_control("ContinueAction", "Skip to the next iteration")
        .with([](BlockType& type) {
            type.run = [](Block&, ActionContext& context) {
                // Only marks the loop as skipped; ending the pass is left to whoever runs the loop
                // and reads the state.
                loop_around(context, "Continue").state = LoopContext::State::skipped;
            };
            type.script = [](const Block&, PythonGenerationContext& ctx) { ctx.line("continue"); };
        });
    return type;
}

std::vector<const BlockType*> flow_blocks()
{
    static const BlockType assertion = BlockTypeBuilder(base_block(), "condition", "AssertAction", "Assert")
        .menu(ActionMenuPath::FLOW).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::BRANCH)
        .parameters(ParameterTable()
            .add("condition", "Condition", values::text()).widget("condition")
            .add("message", "Message", values::text()).by_default(""))
        .info({{"", "condition"}})
        .with([](BlockType& type) { type.run = run_assertion; type.script = write_assertion; });

    // The script writes a `return`, which Python accepts only inside a function, so the blocks
    // must be written into one.
    static const BlockType exit = BlockTypeBuilder(base_block(), "misc", "ExitAction", "Exit")
        .menu(ActionMenuPath::FLOW).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::BRANCH)
        .with([](BlockType& type) {
            type.run = [](Block&, ActionContext& context) { context.trigger_end(); };
            type.script = [](const Block&, PythonGenerationContext& ctx) { ctx.line("return"); };
        });

    static const BlockType stop_loop = loop_control("BreakAction", "Stop the loop")
        .with([](BlockType& type) {
            type.run = [](Block&, ActionContext& context) {
                loop_around(context, "Break").state = LoopContext::State::left;
            };
            type.script = [](const Block&, PythonGenerationContext& ctx) { ctx.line("break"); };
        });

    static const BlockType comment = BlockTypeBuilder(base_block(), "markup", "CommentAction", "Comment")
        .menu(ActionMenuPath::PROJECT).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::INFO_CIRCLE)
        .parameters(ParameterTable().add("comment", "Comment", values::text()).widget("textarea"))
        .info({{"", "comment"}})
        .with([](BlockType& type) {
            type.can_auto_execute = false;
            type.is_comment = true;
            type.run = nothing;
            type.script = [](const Block& block, PythonGenerationContext& ctx) { ctx.comment(text_in(block, "comment")); };
        });

    // Sets neither `run` nor `script`, so its children are carried out and written as in a plain
    // block; the title only adds a line before and after them. The caption is the user's own title
    // and is therefore not translated.
    static const BlockType section = BlockTypeBuilder(action_block(), "markup", "Section", "Section")
        .menu(ActionMenuPath::PROJECT).offered_at(ActionMenuTarget::SIDEBAR).pinned(5)
        .parameters(ParameterTable().add("title", "Section name", values::text()))
        .caption([](const Block& block) { return QString::fromStdString(block["title"].text()); })
        .with([](BlockType& type) {
            type.script_comment = section_title;
            type.script_end = [](const Block& block) { return "end" + section_title(block); };
        });

    // Types behind functions are listed along with the local ones. The branches are among them
    // although they have no menu place, since a lookup by class key covers just what the families
    // return.
    return {&action_block(), &condition_block(), &truthy_block(), &falsy_block(), &assertion, &exit, &while_block(),
            &for_each_block(), &repeat_block(), &stop_loop, &continue_block(), &comment, &section};
}
// clang-format on

}
