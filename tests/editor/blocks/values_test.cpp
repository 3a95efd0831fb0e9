/*
 * Checks the values of block parameters: how they are made from runtime search objects, shown as
 * text, stored and read. written() and read() form the round trip for a single value, and stored()
 * builds a small document around the fields of one class to play an older file. Content that
 * doesn't fit its class is expected to come back as a lost value instead of an exception.
 */
#include "editor/core/block/block.h"
#include "editor/core/values/advanced_options.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/data.h"
#include "editor/core/values/lost_value.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "editor/core/values/tables.h"
#include "editor/core/values/wrap_search_object.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/record/json.h"
#include "tarvik/search/objects.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

std::string written(const ParameterValue& value)
{
    StoredWriter writer;
    Value root = value.write(writer);
    return writer.document(root);
}

ParameterValue read(const std::string& document)
{
    StoredReader reader(document);
    return ParameterValue::read(reader.root(), reader);
}

// A stored value of one class.
ParameterValue stored(const std::string& module, const std::string& name, const std::string& fields)
{
    // The class follows directly after the fields, so they have to be empty or end with a comma.
    return read(R"({"obj": {)" + fields +
                R"("__class__": "0x0"}, "__mapping__": {"0x0": ["tarvik_editor.parameters.)" + module +
                R"(", ")" + name + R"("]}})");
}

TEST(AdvancedOptions, AreFoundInsideOfValues)
{
    EXPECT_TRUE(has_advanced_options(search_object_parameter("element", "Element")));
    EXPECT_FALSE(has_advanced_options({.name = "title", .label = "Title", .type = &values::text()}));
}

TEST(SearchObjectValues, AreMadeOfObjectsOfTheRuntime)
{
    ParameterValue value =
        wrap_search_object(OnTheLeft(Text("Total", FindMethod::EQUAL | FindMethod::EXCLUSIVE),
                                     Below(Button("OK", FindMethod::AUTO, true, 2), Area(1, 2, 3, 4),
                                           TableAnchor::MIDDLE | TableAnchor::DISTANCE)));
    // The text follows the nesting from the outside in, and the four numbers of the area appear as
    // two points.
    EXPECT_EQ(value.text(), "Text(Total) on the left of Button(OK) below Area([1, 2], [3, 4])");
    // Flags are stored in two ways: the find method as a list of names, the alignment as one
    // string joined with "|".
    EXPECT_EQ(value["query"]["find_method"].value(), Value(ValueList{"EQUAL", "EXCLUSIVE"}));
    EXPECT_EQ(value["reference"]["alignment"].value(), Value("MIDDLE|DISTANCE"));
    EXPECT_EQ(value["reference"]["query"]["strict"].value(), Value(true));
    EXPECT_EQ(read(written(value)), value);

    ParameterValue picture =
        wrap_search_object(CustomBox(Image(Screen(cv::Mat(2, 5, CV_8UC3, cv::Scalar(1, 2, 3)))), 7));
    // The image shows as rows, columns and channels, from cv::Mat(2, 5, CV_8UC3). The single
    // number given to the box ends up in the last of four places.
    EXPECT_EQ(picture.text(), "{Image(img(2, 5, 3)) + [None, None, None, 7]}");
    EXPECT_EQ(read(written(picture)), picture);

    // A search object that has no counterpart among the values is refused, even when it is nested
    // as the reference of another.
    EXPECT_THROW(wrap_search_object(OnTheLeft(Text("a"), Number())), KeyError);
}

TEST(Values, WithRowsComeBack)
{
    SearchObjectKeyword rows{
        {{"total", wrap_search_object(Text("Total"))}, {"date", wrap_search_object(Text("Date"))}}};
    for (const ParameterValue& value :
         {ParameterValue(values::search_table(), search_table(rows)),
          ParameterValue(values::text_table(), ValueList{ValueList{"age", "integer"}})})
        EXPECT_EQ(read(written(value)), value);
    // The row [1] is no pair of a keyword and a value.
    EXPECT_TRUE(is_lost(stored("misc", "KeywordValueValue", R"("value": [[1]], )")));
}

TEST(Values, AreReadFromOlderFiles)
{
    ParameterValue assigned = stored("misc", "VariableAssignmentDataValue",
                                     R"("name": "a", "expression": "1", "prompts": ["one"], )");
    // Two class names with the same fields lead to the same value, and writing either gives the
    // same document.
    EXPECT_EQ(written(assigned), written(stored("misc", "VariableDropdownDataValue",
                                                R"("name": "a", "expression": "1", "prompts": ["one"], )")));
    EXPECT_EQ(assigned.value()["prompts"], Value(ValueList{"one"}));
    // A prompt stored as a bare text becomes a full prompt with that text.
    EXPECT_EQ(stored("ai", "AIPromptValue", R"("value": "Log in", )").value(),
              Value(values::new_ai_prompt("Log in")));
    // The old choice "all" is translated to "text", while "boxes" has no match and makes the value
    // a lost one.
    EXPECT_EQ(stored("enum", "GetCommandResultValue", R"("value": "all", )").value(), Value("text"));
    EXPECT_TRUE(is_lost(stored("enum", "GetCommandResultValue", R"("value": "boxes", )")));
    EXPECT_EQ(stored("common", "TextElementValue", "").type().key().module,
              "tarvik_editor.parameters.tarvik_internal")
        << "classes move between modules";
}

TEST(Values, KeepTheBlocksOfAnAnswerOfTheAi)
{
    const std::string prompt =
        R"({"obj": {"prompt": "Log in", "history": [{"prompt": "x", "timestamp": )"
        R"({"isoformat": "2024-05-06T07:08:09+00:00", "__class__": "0x1"}}], "original_actions": )"
        R"({"values": {}, "children": [], "unique_id": "a", "__class__": "0x2"}, "actions_hash": "f0", )"
        R"("__class__": "0x0"}, "__mapping__": {"0x0": ["tarvik_editor.parameters.ai", "AIPromptValue"], )"
        R"("0x1": ["datetime", "datetime"], "0x2": ["tarvik_editor.actions.block", "ActionBlock"]}})";
    // The text has to come back unchanged, with the date in the history and the nested block under
    // "original_actions", whose classes have their own entries in the mapping.
    EXPECT_EQ(written(read(prompt)), prompt);
}

TEST(CreateVariable, ReadsTheTwoFieldsOfOlderFiles)
{
    ParameterValues older;
    older.set("variable_name", wrap_value("total"));
    older.set("expression", wrap_value("a + b"));
    // Creating the block joins the two old parameters into the single "assign_item". The old
    // "expression" must not stay behind beside it.
    BlockPtr block = Block::create(*find_block_type({"tarvik_editor.actions.other", "AssignAction"}), older);
    EXPECT_EQ((*block)["assign_item"].value(), Value(values::new_assignment("total", "a + b")));
    EXPECT_EQ(block->values().find("expression"), nullptr);
}

}
