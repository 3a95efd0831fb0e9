/*
 * Pins down how scenarios run and how they are exported, and that both agree. The tests build
 * trees of blocks whose scroll counts serve as marks: the recorded calls show which blocks ran and
 * in which order, and a count of 13 provokes a failure. With these they check the text of scripts,
 * what follows a failure, resuming at a failed block, and errors for settings that are missing or
 * unknown. At the end RandomScenario generates trees from seeds, and each is run directly and as a
 * script to compare the outcomes.
 */
#include "family_test.h"

#include "editor/core/block/lost_block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/values/data.h"
#include "support/recording_handler.h"
#include "tarvik/constants/beside_editor.h"

#include <random>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

namespace {

class Scenario : public ScenarioTest
{
protected:
    // The count is an expression, so "13" fails at once while "item" fails in just those passes
    // where the loop reaches 13.
    static BlockPtr scroll(const std::string& clicks, const std::string& mode = "Enabled",
                           bool required = true)
    {
        return block("mouse_actions", "ScrollAction",
                     {{"clicks", values::variable(clicks)},
                      {"enable_execution", wrap_value(mode)},
                      {"required_success", wrap_value(required)}});
    }
    // Scrolling 13 times fails.
    static BlockPtr for_each(const std::string& items, std::vector<BlockPtr> children,
                             const std::string& mode = "Enabled")
    {
        // No iterator is named here; the tests read the current element as "item".
        return block("loop", "LoopOverAction",
                     {{"iterable", wrap_value(items)}, {"enable_execution", wrap_value(mode)}},
                     std::move(children));
    }
    // How often the robot was told to scroll, each time, and what else it did.
    static std::string scrolled(const Outcome& outcome)
    {
        std::string calls;
        for (const Value& call : outcome.calls.as_list()) {
            const std::string& text = call.as_text();
            const std::size_t number = text.find(": ");
            // Takes the number between ": " and "}", so a call that ends in ": 5})" gives "5".
            // Other calls keep the name before the bracket, such as "set_working_area". A space
            // follows each entry, also the last, which is why the expected texts end with one.
            calls += !text.starts_with("scroll") ? text.substr(0, text.find('('))
                     : number == text.npos       ? "1" // as it does by itself
                                                 : text.substr(number + 2, text.find('}') - number - 2);
            calls += " ";
        }
        return calls;
    }
};

TEST_F(Scenario, IsExportedAsHandWrittenCode)
{
    ParameterValue save(values::search_object("Text"));
    save.fields().set("text", wrap_value("Save"));
    BlockPtr root = group({block("mouse_actions", "ClickAction", {{"search_object", save}})});
    EXPECT_THAT(generate_code(*root, {}), HasSubstr("    # Scenario execution\n"
                                                    "    with rc.run_on_success():\n"
                                                    "        rc.check_should_run()\n"
                                                    "        robot.click(tarvik.Text('Save'))\n"));
    // Without a scenario around it a block yields its bare statement, with no indentation or run
    // context.
    EXPECT_EQ(generate_expressions({root->children()[0]}), "robot.click(tarvik.Text('Save'))");

    // Both settings mean what RegexText does by itself, so neither shows up in the script.
    for (const char* find_method : {"AUTO", "REGEX"}) {
        ParameterValue total(values::search_object("RegexText"));
        total.fields().set("text", wrap_value("Total.*"));
        total.fields().set("find_method", {values::find_method(), ValueList{find_method}});
        BlockPtr click = block("mouse_actions", "ClickAction", {{"search_object", total}});
        EXPECT_EQ(generate_expressions({click}), "robot.click(tarvik.RegexText('Total.*'))");
    }

    // With no robot asked for and no block that needs a special one, the script creates a desktop
    // robot.
    EXPECT_THAT(generate_code(*root, {}),
                EndsWith("\n    main(tarvik.create_desktop_robot(global_context=context))\n"));
    EXPECT_THAT(generate_code(*root, {}),
                HasSubstr("os.environ['" + std::string(BESIDE_EDITOR_KEY) + "'] = '1'"));
    EXPECT_THAT(generate_code(*root, {}, {}, ActionRobotAvailability::WEB),
                HasSubstr("main(tarvik.create_web"));
    EXPECT_THAT(generate_code(*root, {}, {}, ActionRobotAvailability::RDP),
                HasSubstr("main(tarvik.create_rdp_robot_v2(server=server"));
    // Nobody asks for a web robot here; the block that opens an address decides it.
    BlockPtr url = block("other", "GoToUrlAction", {{"url", wrap_value("'https://shop.example'")}});
    EXPECT_THAT(generate_code(*group({url}), {}),
                EndsWith("create_web_robot(headless=True, global_context=context))\n"));
    // Here its command would start on the user's own machine.
    BlockPtr remote = block("other", "StartProcessRDPAction", {{"command", wrap_value("notepad")}});
    EXPECT_THAT(generate_code(*group({remote}), {}),
                HasSubstr("main(tarvik.create_rdp_robot_v2(server=server"));
}

TEST_F(Scenario, IsExportedWithNothingThatItDoesNotUse)
{
    const auto type = [](const char* code) {
        return block("keyboard_actions", "TypeText", {{"text", values::variable(code)}});
    };
    const BlockPtr root = group({for_each("items", {type("item"), type("amount")}), type("name")});
    const std::string script = generate_code(*root, {.locale_name = "de_DE"});
    // The loop assigns straight to variables['item'], so later blocks read the element in the same
    // way as any other variable.
    EXPECT_THAT(script, HasSubstr("    # Scenario execution\n"
                                  "    with rc.run_on_success():\n"
                                  "        rc.check_should_run()\n"
                                  "        for variables['item'] in variables['items']:\n"
                                  "            robot.type_text(format_to_locale(variables['item']))\n"
                                  "            robot.type_text(format_to_locale(variables['amount']))\n"
                                  "        robot.type_text(format_to_locale(variables['name']))\n"
                                  "    # Trigger"));
    // The first and the last place of the text coincide, so it is not repeated for each of the
    // three typed values.
    EXPECT_EQ(script.find("de_DE"), script.rfind("de_DE")) << "it says once how it writes numbers";
    for (const char* unused :
         {"run_always", "passes", "subprocess", "TemporaryDirectory", "import_from_string"})
        EXPECT_THAT(script, Not(HasSubstr(unused)));
    EXPECT_LT(script.find("def main"), script.find("class ")) << "who opens it sees what it does";
}

TEST_F(Scenario, GoesOnAfterAFailureOnlyWhereBlocksSaySo)
{
    // The failure of the first block stays in force to the end: the enabled block is skipped, the
    // other two run. Their success does not change the state of the root, which remains ERROR.
    BlockPtr fails = scroll("13"), skipped = scroll("1"), always = scroll("2", "Run Always"),
             on_failure = scroll("3", "Run on Failure");
    BlockPtr root = group({fails, skipped, always, on_failure});
    Outcome outcome = run(*root);
    EXPECT_EQ(outcome.failures, Value(ValueList{"TimeoutError"}));
    EXPECT_EQ(root->state(), ExecuteState::ERROR);
    EXPECT_EQ(fails->state(), ExecuteState::ERROR);
    EXPECT_EQ(skipped->state(), ExecuteState::SKIPPED);
    EXPECT_EQ(always->state(), ExecuteState::SUCCESS);
    EXPECT_EQ(on_failure->state(), ExecuteState::SUCCESS);
}

TEST_F(Scenario, LeavesALoopAsItWasWhenABlockFailed)
{
    BlockPtr fails = scroll("item"), skipped = scroll("1"), loop = for_each("[5, 13, 7]", {fails, skipped});
    BlockPtr root = group({loop, scroll("2")});
    const Outcome outcome = run(*root);
    // The first pass scrolls 5 and 1, the second fails at 13. Neither the element 7 nor the block
    // behind the loop is reached.
    EXPECT_EQ(scrolled(outcome), "5 1 13 ");
    EXPECT_EQ(outcome.variables["item"], Value("13"));
    // Iterations count from 0, so 1 is the pass with 13. Loop variable and iteration stay where
    // they were, which the tests on going on from a failed block build upon.
    EXPECT_EQ(loop->iteration(), 1);
    EXPECT_EQ(fails->state(), ExecuteState::ERROR);
    // The state is that of the latest pass; in the first one this block did run.
    EXPECT_EQ(skipped->state(), ExecuteState::SKIPPED);
}

TEST_F(Scenario, GoesOnInALoopWhenItsFailureWasHandled)
{
    // A "Run on Failure" block that succeeds settles the failure for the loop, but not for what
    // stands behind it: in the first case 7 is still scrolled, 9 is not. In the second case the
    // handler fails as well, so the next pass skips its 7 and runs the handler again, giving 13
    // three times. A handler in an inner loop lets the outer one go on with its next element,
    // though the 4 of the current pass is left out.
    const struct
    {
        const char* what;
        BlockPtr root;
        const char* scrolled;
        std::size_t failures;
    } cases[]{
        {"one bad item",
         group({for_each("[5, 13, 7]", {scroll("item"), scroll("3", "Run on Failure")}), scroll("9")}),
         "5 13 3 7 ", 1},
        {"what handles it fails too",
         group({for_each("[13, 7]", {scroll("item"), scroll("13", "Run on Failure")})}), "13 13 13 ", 3},
        {"handled in an inner loop",
         group({for_each("[5, 13, 7]", {for_each("[item]", {scroll("item"), scroll("3", "Run on Failure")}),
                                        scroll("4")})}),
         "5 4 13 3 7 4 ", 1},
        {"what always runs handles nothing",
         group({for_each("[13, 7]", {scroll("item"), scroll("3", "Run Always")})}), "13 3 3 ", 1},
        {"behind an earlier failure",
         group({scroll("13"),
                for_each("[13, 7]", {scroll("item"), scroll("3", "Run on Failure")}, "Run Always")}),
         "13 13 3 7 3 ", 2},
        {"a condition may wait for what was skipped",
         group({scroll("13"),
                block("loop", "LoopWhileAction",
                      {{"condition", wrap_value("True")}, {"enable_execution", wrap_value("Run Always")}},
                      {scroll("13"), scroll("3", "Run on Failure")})}),
         "13 13 3 ", 2},
    };
    // The last two cases start after a failure. In the "Run Always" loop the enabled scroll runs
    // nevertheless, and the 3 also follows the successful 7, because the failure before the loop
    // still stands. The while loop ends after one pass although its condition is True; otherwise
    // it could go on forever if the condition depends on a skipped block.
    for (const auto& [what, root, expected, failures] : cases) {
        SCOPED_TRACE(what);
        const Outcome live = run(*root);
        EXPECT_EQ(scrolled(live), expected);
        EXPECT_EQ(live.failures.as_list().size(), failures);
        EXPECT_EQ(live, run_as_script(*root));
    }
}

TEST_F(Scenario, TellsWhichWayAConditionWentInEachPass)
{
    // The branches are empty since only the log matters: 5 makes the condition false, 13 makes it
    // true.
    BlockPtr branches = block("condition", "ConditionAction", {{"condition", wrap_value("item > 10")}},
                              {Block::create(truthy_block(), {}, {}), Block::create(falsy_block(), {}, {})});
    RecordingHandler log(get_editor_logger("action"), log_level::INFO);
    run(*group({for_each("[5, 13]", {branches})}));
    EXPECT_THAT(log.messages(), ElementsAre("Condition $item > 10 is false", "Condition $item > 10 is true"));
}

TEST_F(Scenario, NamesWhatItWasAtWhenABlockFailed)
{
    // The failure happens two loops deep. The message names the variables from the outer loop to
    // the inner one, turns the line break in the mail into a space and cuts the long text off with
    // "...".
    const BlockPtr rows = for_each("[5, 13]", {scroll("item"), scroll("3", "Run on Failure")}),
                   mails = block("loop", "LoopOverAction",
                                 {{"iterable", wrap_value("['Invoice 4711\\n' + 'x' * 200]")},
                                  {"iterator", wrap_value("mail")}},
                                 {rows});
    RecordingHandler log(get_editor_logger("action"), log_level::WARNING);
    run(*group({mails}));
    // Exactly one warning is expected, as the pass with 5 succeeds.
    EXPECT_THAT(log.messages(), ElementsAre(testing::AllOf(
                                    testing::StartsWith("Scroll down: nothing moves (mail: Invoice 4711 xx"),
                                    HasSubstr("xx...; item: 13)\n"))));
}

// What stands around the block holds as it did, and no row is left out.
TEST_F(Scenario, GoesOnFromTheBlockThatFailed)
{
    // The second element is 13 - i, where i counts the passes of the repeating loop from 0: it is
    // 13 in the first pass, which fails, and 12 in the second, which does not. ContinueAction
    // keeps the scroll("13") behind it from ever being reached.
    BlockPtr fails = scroll("item"),
             rows = for_each("[5, 13 - i, 7]", {fails, block("loop", "ContinueAction"), scroll("13")}),
             area = block("screen", "SetWorkingAreaAction", {{"search_object", text_on_screen("Total")}},
                          {rows}),
             twice = block("loop", "LoopRepeatAction", {{"x", wrap_value("2")}}, {area});
    BlockPtr branches = block("condition", "ConditionAction", {{"condition", wrap_value("name == 'Ann'")}},
                              {Block::create(truthy_block(), {}, {twice, scroll("2")}),
                               Block::create(falsy_block(), {}, {scroll("13")})});
    BlockPtr root = group({scroll("1"), branches, scroll("3")});
    PyRef variables = helper("new_variables").call();
    // The working area is undone although the block inside it failed.
    EXPECT_EQ(scrolled(run(*root, variables)), "1 set_working_area 5 13 undone ");

    // Setting item to 12 lets the failed block succeed. Changing the name makes the condition
    // false, which shows whether going on evaluates it again; the 13 of the other branch would
    // then appear.
    const auto mend = [&] {
        variables.set_item(Value("item"), Value(12));
        variables.set_item(Value("name"), Value("Bob"));
    };
    mend();
    // Clears the states but not the places of the loops, as the next run still knows its pass.
    root->visit([](Block& block) { block.clear_state(); });
    // Only the loop itself is run here, not its surroundings, so no working area is set.
    EXPECT_EQ(scrolled(run(*rows, variables, fails.get())), "12 ") << "to the end of this pass";
    EXPECT_EQ(rows->iteration(), 1);
    // Leaves out the first scroll, sets the area anew and finishes the pass with 12, then takes
    // the remaining 7. The second pass of the outer loop follows in full with 5, 12 and 7. The 2
    // shows that the branch begun earlier is kept in spite of the new name.
    EXPECT_EQ(scrolled(run(*root, variables, fails.get())),
              "set_working_area 12 7 undone set_working_area 5 12 7 undone 2 3 ");

    mend();
    // The copy keeps the ids, by which the failed block is found again, but its loops have no
    // place. So just the current pass is finished, without 7 and without a second round of the
    // outer loop.
    BlockPtr fresh = root->copy(true);
    EXPECT_EQ(scrolled(run(*fresh, variables, fresh->find_unique_id(fails->unique_id()).get())),
              "set_working_area 12 undone 2 3 ")
        << "a loop that stands nowhere";
}

TEST_F(Scenario, LeavesOutNothingOfAGeneratorWhereItGoesOn)
{
    const BlockPtr fails = scroll("item"), rows = for_each("mails", {fails}), root = group({rows});
    const PyRef variables = helper("new_variables").call();
    const auto fetch = [&](const ValueList& mails) {
        // A Python iterator hands out each element once, unlike a list, so an element fetched and
        // dropped would be lost.
        variables.set_item(Value("mails"), PyRef::imported("builtins", "iter").call({Value(mails)}));
    };
    const auto go_on = [&] {
        variables.set_item(Value("item"), Value(12));
        return scrolled(run(*root, variables, fails.get()));
    };
    fetch({5, 13, 7, 13, 8});
    EXPECT_EQ(scrolled(run(*root, variables)), "5 13 ");
    // The failed pass is repeated with 12, then the same iterator continues with 7 and fails at
    // the second 13.
    EXPECT_EQ(go_on(), "12 7 13 ");
    // A new iterator starts at the front again. The loop stood at its fourth element, so 5, 12, 7
    // and 12 are passed over and 8 comes next.
    fetch({5, 12, 7, 12, 8}); // once more
    EXPECT_EQ(go_on(), "12 8 ");
}

TEST_F(Scenario, NamesWhatIsMissing)
{
    // Returns the message of the exception, or an empty text if the work succeeds, which then does
    // not match the expected message.
    const auto failure = [](const auto& work) -> std::string {
        try {
            work();
        } catch (const std::exception& error) {
            return error.what();
        }
        return {};
    };
    ParameterValue nothing(values::search_object("Text"));
    BlockPtr click = block("mouse_actions", "ClickAction", {{"search_object", nothing}});
    BlockPtr root = group({block("loop", "LoopRepeatAction", {}, {click})});
    EXPECT_EQ(failure([&] { generate_code(*root, {}); }), "Value is not set: Label of 'Click'");
    // The export refuses the tree with an exception, while the run starts and records the failure
    // as an outcome.
    EXPECT_EQ(run(*root).failures, Value(ValueList{"RuntimeError"}));

    // A text of nothing but blanks counts as not set.
    root = group({block("loop", "LoopRepeatAction", {{"x", wrap_value(" ")}})});
    EXPECT_EQ(failure([&] { generate_code(*root, {}); }), "Value is not set: Times of 'Repeat x times'");
    const BlockPtr cleared =
        block("keyboard_actions", "TypeText",
              {{"text", values::variable("")}, {"timeout_between_actions", values::variable("")}});
    // An empty expression ends up as an empty text, not as a variable without a name.
    EXPECT_EQ((*cleared)["text"], ParameterValue(values::text(), ""));
    EXPECT_THAT(failure([&] { generate_code(*group({cleared}), {}); }), HasSubstr("Value is not set: "));

    root = group({block("condition", "AssertAction", {{"condition", wrap_value("a +")}})});
    EXPECT_EQ(failure([&] { generate_code(*root, {}); }), "'a +' is no expression: invalid syntax");
}

TEST_F(Scenario, FailsAtABlockOfAnotherVersion)
{
    // Builds a block whose type is not known here, keeping its module, name and values. It is
    // marked as not required, which does not prevent the failures below.
    const auto lost = [](const char* mode) {
        ParameterValues values;
        values.set("enable_execution", wrap_value(mode));
        values.set("required_success", wrap_value(false));
        return keep_lost_block({"tarvik_editor.actions.other", "BlinkAction"}, values, {}, "");
    };
    BlockPtr always = lost("Run Always"), enabled = lost("Enabled"), disabled = lost("Disabled");
    BlockPtr root = group({enabled, always, disabled});
    // The "Run Always" block is reached after the first failure and adds a second one. The
    // disabled block adds none.
    EXPECT_EQ(run(*root).failures, Value(ValueList{"RuntimeError", "RuntimeError"}));
    EXPECT_EQ(enabled->state(), ExecuteState::ERROR);
    EXPECT_EQ(always->state(), ExecuteState::WARNING);
    EXPECT_EQ(disabled->state(), ExecuteState::SKIPPED);
    // The export is stricter than the run: it refuses even a lost block that is switched off.
    EXPECT_THROW(generate_code(*group({disabled}), {}), RuntimeError);
}

TEST_F(Scenario, FailsAtAnEnableModeOfAnotherVersion)
{
    BlockPtr on_mondays = scroll("1", "On Mondays"), root = group({on_mondays, scroll("2")}, "On Mondays");
    // An unknown mode is neither taken for "Enabled" nor silently skipped; the run fails with it.
    EXPECT_EQ(run(*group({on_mondays})).failures, Value(ValueList{"ValueError"}));
    EXPECT_EQ(on_mondays->state(), ExecuteState::ERROR);
    EXPECT_EQ(run(*root).failures, Value(ValueList{"ValueError"}));
    // The export does go through. The block is kept under "if False:", so its code can be read but
    // does not run, and the comment names the mode.
    EXPECT_THAT(generate_code(*root, {}), HasSubstr("    # TODO: handle state On Mondays\n"
                                                    "    if False:\n"
                                                    "        robot.scroll_down(scroll_n_times=1)\n"
                                                    "    with rc.run_on_success():\n"));
}

// Any tree of blocks does the same in a run and as a script.
class RandomScenario
{
public:
    // The seed determines the whole tree, so a mismatch can be repeated from the number in its
    // message.
    explicit RandomScenario(unsigned seed) : random_(seed) {}

    std::vector<BlockPtr> blocks(int depth, bool in_loop)
    {
        std::vector<BlockPtr> blocks;
        // Counts down to 0 inclusive, so a draw from 0 to 3 gives 1 to 4 blocks and never an empty
        // list.
        for (int i = below(4); i >= 0; --i)
            blocks.push_back(block(depth, in_loop));
        return blocks;
    }

private:
    // The distribution includes both ends, therefore end - 1: below(4) is 0 to 3. The end must be
    // at least 1.
    int below(int end) { return std::uniform_int_distribution(0, end - 1)(random_); }

    BlockPtr made(const std::string& module, const std::string& name, ParameterValues values,
                  std::vector<BlockPtr> children = {})
    {
        // Repeated entries act as weights: four of nine draws give "Enabled". The 9 below has to
        // match the length of this list.
        static constexpr const char* MODES[]{"Enabled",        "Enabled",    "Enabled",
                                             "Enabled",        "Disabled",   "Enabled (Test)",
                                             "Enabled (Prod)", "Run Always", "Run on Failure"};
        values.set("enable_execution", wrap_value(MODES[below(9)]));
        return Block::create(*find_block_type({"tarvik_editor.actions." + module, name}), std::move(values),
                             std::move(children));
    }

    BlockPtr block(int depth, bool in_loop)
    {
        ParameterValues values;
        // At depth 0 only 0 and 1 can be drawn, a comment or a scroll, which have no children.
        // This ends the recursion, because each nested list is made with a depth one lower.
        switch (depth > 0 ? below(10) : below(2)) {
        case 0:
            values.set("comment", wrap_value("Not yet\n  done"));
            return made("markup", "CommentAction", values);
        case 2:
            return made("block", "ActionBlock", {}, blocks(depth - 1, in_loop));
        case 3:
            // Gives 0 to 3 repetitions, so loops without a single pass occur too.
            values.set("x", wrap_value(std::to_string(below(4))));
            return made("loop", "LoopRepeatAction", values, blocks(depth - 1, true));
        case 4:
            values.set("iterable", wrap_value("[5, 13, 7]"));
            return made("loop", "LoopOverAction", values, blocks(depth - 1, true));
        case 5:
            values.set("condition", wrap_value("left > 0"));
            values.set("is_do_while", wrap_value(below(2) != 0));
            return made("loop", "LoopWhileAction", values, counted_down(blocks(depth - 1, true)));
        case 6:
            values.set("condition", wrap_value(below(2) ? "1 > 2" : "1 < 2"));
            // A braced list is evaluated from left to right, so the true branch draws its random
            // numbers first and a seed gives the same tree each time.
            return made("condition", "ConditionAction", values,
                        {Block::create(truthy_block(), {}, blocks(depth - 1, in_loop)),
                         Block::create(falsy_block(), {}, blocks(depth - 1, in_loop))});
        case 7:
            // Breaking or continuing needs a loop around it. Plain blocks and conditions hand
            // in_loop on unchanged, so this also holds for blocks nested deeper in a loop.
            if (in_loop)
                return made("loop", below(2) ? "BreakAction" : "ContinueAction", {});
            return made("misc", "ExitAction", {});
        default:
            // One scroll in eight fails with 13. The others count up from 101, so they never hit
            // 13 by accident and each number in the calls points to one block of the tree.
            values.set("clicks", wrap_value(below(8) ? ++number_ + 100 : 13));
            values.set("required_success", wrap_value(below(4) != 0));
            return made("mouse_actions", "ScrollAction", values);
        }
    }

    // Ends a loop after some passes, unless a failure skips it.
    static std::vector<BlockPtr> counted_down(std::vector<BlockPtr> passes)
    {
        BlockPtr count = Block::create(*find_block_type({"tarvik_editor.actions.other", "AssignAction"}));
        count->set("assign_item", {values::assignment(), values::new_assignment("left", "left - 1")});
        // The countdown goes first, so a BreakAction or ContinueAction further on in the pass
        // cannot keep it from being reached.
        passes.insert(passes.begin(), count);
        return passes;
    }

    std::mt19937 random_;
    // Counts over the whole tree, not for each list of blocks.
    int number_ = 0;
};

TEST_F(Scenario, DoesTheSameAsItsScript)
{
    for (unsigned seed = 0; seed < 300; ++seed) {
        BlockPtr root = group(RandomScenario(seed).blocks(3, false));
        // Stops at the first mismatch and prints the seed with the script. The outcomes are
        // compared whole, including the failures that many of these trees produce.
        ASSERT_EQ(run(*root), run_as_script(*root)) << "seed " << seed << "\n" << generate_code(*root, {});
    }
}

}
