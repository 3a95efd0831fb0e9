/*
 * Sends values through the editor's fields and checks that saving without a change gives the same
 * values back. values_of builds the candidates for a parameter: contents_of supplies raw contents
 * for its type, and recursion adds those of choices and nested fields. One test feeds them to
 * single widgets from make_value_widget, while the other two open an ActionEditWizard on a block,
 * press Save and compare the block's values. Two of the tests walk block_types(), so a type added
 * to that list is covered without an entry here.
 */
#include "editor/ui/dialogs/action_edit_dialog.h"

#include "editor/core/block/lost_block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/data.h"
#include "editor/core/values/image.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "editor/core/values/tables.h"
#include "editor/ui/fields/make_value_widget.h"
#include "fields_test.h"
#include "support/memory_vault.h"
#include "tarvik/base/exceptions.h"

#include <QLineEdit>
#include <QPushButton>

#include <set>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// Clicks the first button with exactly this text, whether or not it is visible. On a disabled
// button click() does nothing, so callers check the outcome themselves. FAIL() returns from this
// function only, and the calling test goes on.
void press(const QWidget& dialog, const char* text)
{
    for (QPushButton* button : dialog.findChildren<QPushButton*>())
        if (button->text() == text)
            return button->click();
    FAIL() << "There is no button " << text;
}

void save_unchanged(const BlockPtr& block)
{
    ActionEditWizard dialog({.action_model = block, .additional_options_visible = true});
    press(dialog, "Save");
    // A refused save shows up here, because the result of a QDialog is Rejected until something
    // accepts it.
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
}

// Contents that fields show only in part, or not at all.
std::vector<Value> contents_of(const Parameter& parameter)
{
    // Types are matched by address, so an entry serves exactly one type object. The texts hold
    // what a field could easily alter: markup, a no-break space, a backslash followed by the
    // letter n, and a real line break and tab.
    const std::vector<std::pair<const ValueType*, std::vector<Value>>> contents{
        {&values::text(), {"", "It's <b>12\u00a0000</b> \\n", "Two\nlines\t.", "not installed here"}},
        {&values::text_or_none(), {"a"}},
        {&values::integer(), {-3, 2'000'000'000}},
        {&values::real(), {2.0, 0.123456}},
        {&values::boolean(), {true, false}},
        {&values::keys(), {ValueList{"RIGHT_CONTROL", "KEY_A"}, ValueList{"LEFT_ALT"}}},
        {&values::find_method(), {ValueList{"EXCLUSIVE", "EQUAL"}}},
        {&values::table_anchor(), {"MIDDLE", "MIDDLE|DISTANCE"}},
        {&values::scroll_option(), {"PAGE_UP"}},
        {&values::image(), {picture_value({.shape = {2, 3}, .bytes = "123456"})}},
        {&values::text_table(),
         {ValueList{}, ValueList{ValueList{"a", "no type"}, ValueList{"b", "bool", "more"}}}},
        {&values::search_table(),
         {search_table({}), search_table({{{"total", ParameterValue(values::search_object("Toggle"))},
                                           {"", ParameterValue()}}})}},
        {&values::assignment(),
         {ValueMap{{"name", "x"}, {"expression", "1 + y"}, {"prompts", ValueList{"One", "Two"}}}}},
        {&values::ai_prompt(),
         {ValueMap{{"prompt", "Sum it up"}, {"history", ValueList{"Before"}}, {"actions_hash", "1f"}}}},
    };
    for (const auto& [type, some] : contents)
        if (type == parameter.type)
            return some;
    // A type without an entry above gets the contents of its members if it is a MembersType, and
    // otherwise none. A null type ends up here too and gives an empty list, since dynamic_cast of
    // a null pointer is null.
    std::vector<Value> members;
    if (auto* type = dynamic_cast<const MembersType*>(parameter.type))
        for (const EnumType::Member& member : type->members().members)
            members.push_back(type->content(member));
    return members;
}

// All that the parameter can hold, each once.
std::vector<ParameterValue> values_of(const Parameter& parameter, int depth = 0)
{
    std::vector<ParameterValue> all;
    if (parameter.optional)
        all.emplace_back();
    if (parameter.variable)
        all.push_back(values::variable("'Hello ' + name", "greets"));
    if (parameter.hints.contains("can_be_secret"))
        all.push_back(values::hidden_text(Secret("s3cret")));
    if (!parameter.type && parameter.choices.empty())
        for (const Value& wait : {Value(5), Value(1.5), Value(2.0), Value(true), Value(false)})
            all.push_back(wrap_value(wait));
    const bool is_secret = parameter.hints.contains("default_secret_state");
    // Dereferencing the type is fine even for a parameter that has none, because contents_of gives
    // nothing for a null type and the body is then never reached.
    for (const Value& content : is_secret ? std::vector<Value>() : contents_of(parameter))
        all.emplace_back(*parameter.type, content);
    // A choice is an alternative and not a level of nesting, so it gets the same depth.
    for (const Parameter& choice : parameter.choices)
        for (ParameterValue& value : values_of(choice, depth))
            all.push_back(std::move(value));
    // Nested fields are followed from depth 0 and 1 only, which ends the recursion for types that
    // contain each other.
    if (parameter.type && !parameter.type->fields().empty() && depth < 2) {
        // One value is carried along and copied after each change, so a field keeps the last
        // content it got while the next fields vary. Two fields with three contents each add six
        // entries, not the nine combinations.
        ParameterValue value(*parameter.type);
        for (const Parameter& field : parameter.type->fields())
            for (const ParameterValue& one : values_of(field, depth + 1)) {
                value.fields().set(field.name, one);
                all.push_back(value);
            }
        // Fields that nobody set get what their widgets show, so only whole values come back as they were.
        std::erase_if(all, [](const ParameterValue& value) {
            // A value without fields stays, because any_of is false for an empty range.
            return std::ranges::any_of(value.fields(),
                                       [](const auto& field) { return !field.second.is_set(); });
        });
    }
    return all;
}

}

TEST_F(Fields, GiveBackWhatNobodyChanged)
{
    // Nothing names it again, but it has to exist while the widgets work: hidden texts are among
    // the values, and they can't be kept without a vault.
    const MemoryVault vault;
    ParameterWidgetContext context;
    std::set<std::string> seen;
    std::size_t count = 0;
    for (const BlockType* type : block_types())
        for (const Parameter& parameter : type->parameters) {
            // Hints, type and types of the choices make up the key, and a parameter whose key was
            // seen before is skipped. Each choice must have a type of its own, since it is
            // dereferenced unchecked.
            std::string kind = printed(parameter.hints) + (parameter.type ? parameter.type->key().name : "");
            for (const Parameter& choice : parameter.choices)
                kind += choice.type->key().name;
            if (!seen.insert(kind).second)
                continue;
            SCOPED_TRACE(type->key.name + "." + parameter.name);
            // One widget takes all the values in turn, so anything left over from the previous
            // value shows up as a difference.
            const std::unique_ptr<IValueWidget> widget(make_value_widget(parameter, context));
            for (const ParameterValue& value : values_of(parameter)) {
                widget->set_value(value);
                EXPECT_TRUE(widget->get_value() == value)
                    << value.type().key().name << ": " << (value.content() ? printed(*value.content()) : "");
                ++count;
            }
        }
    // Without a lower limit the test would also pass if the loops found little or nothing to
    // compare.
    EXPECT_GT(count, 500);
}

TEST_F(Fields, ShowAndKeepWhatAnotherVersionHadSet)
{
    ParameterValues values;
    values.set("count", wrap_value(3));
    values.set("password", ParameterValue(values::vault_entry(), "key"));
    const BlockPtr lost = keep_lost_block({"tarvik_editor.actions.later", "Later"}, values, {}, {});
    const ParameterValues before = lost->values();
    ActionEditWizard dialog({.action_model = lost});
    std::vector<std::string> shown;
    for (const QLineEdit* line : dialog.findChildren<QLineEdit*>())
        if (line->isReadOnly())
            shown.push_back(line->text().toStdString());
    // The vault entry appears as asterisks, so its key is not shown, while the number is readable.
    // Both lines are read-only, and saving must return the two values untouched.
    EXPECT_THAT(shown, testing::ElementsAre("3", "********"));
    press(dialog, "Save");
    EXPECT_EQ(lost->values(), before);
}

TEST_F(Fields, LeaveBlocksAsTheyWere)
{
    const MemoryVault vault;
    for (const BlockType* type : block_types()) {
        if (type->is_abstract)
            continue;
        SCOPED_TRACE(type->key.name);
        const BlockPtr block = Block::create(*type);
        const ParameterValues fresh = block->values();
        save_unchanged(block);
        // The first save may fill in what was unset, so only values that were set and have no
        // nested fields are compared with the fresh block.
        for (const auto& [name, value] : fresh)
            if (value.is_set() && value.type().fields().empty()) {
                EXPECT_EQ(value, (*block)[name]) << name;
            }
        const ParameterValues saved = block->values(); // what was not set has the value that its field showed
        // By now everything shown has been stored, so a second save has nothing left to fill in
        // and must not change a single value.
        save_unchanged(block);
        EXPECT_EQ(block->values(), saved);
    }
}
