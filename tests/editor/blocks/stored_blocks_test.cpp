/*
 * Checks how blocks are stored as JSON and read again, including files with older forms or unknown
 * classes. document() and read() are the two directions: a StoredWriter gives the classes short
 * numbers and lists them under "__mapping__", and a StoredReader resolves them. A block whose
 * class or values can't be understood becomes a lost block, which keeps the stored data and writes
 * it out again. Several tests change the stored text between the two steps to play a file from
 * another version.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/block/lost_block.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "tarvik/record/json.h"

#include <gmock/gmock.h>

#include <cstring>

using namespace tarvik;
using namespace tarvik::editor;
using testing::HasSubstr;

namespace {

const ClassKey CLICK{"tarvik_editor.actions.mouse_actions", "ClickAction"};

std::string document(const Block& block)
{
    StoredWriter writer;
    // The block is written first, because the document also needs the table of the classes met on
    // the way.
    Value root = block.write(writer);
    return writer.document(root);
}

BlockPtr read(std::string_view json)
{
    StoredReader reader(json);
    return Block::read(reader.root(), reader, true);
}

TEST(StoredBlocks, ComeBackAsTheyWere)
{
    BlockPtr click = Block::create(*find_block_type(CLICK));
    ParameterValue save(values::search_object("Text"));
    save.fields().set("text", values::variable("names[0]", "the first name"));
    click->set("search_object", save);
    click->set("offset_x", wrap_value(5));

    BlockPtr again = read(document(*click));
    EXPECT_EQ(again->unique_id(), click->unique_id());
    EXPECT_EQ(again->values(), click->values());
    // A copy has the same values but an id of its own, whereas reading keeps the stored id.
    EXPECT_EQ(again->copy()->values(), click->values());
    EXPECT_NE(again->copy()->unique_id(), click->unique_id());
    EXPECT_EQ((*again)["search_object"].text(), "Text($names[0])");
}

TEST(StoredBlocks, HaveTheFormThatFilesHaveHadSoFar)
{
    // A fixed id makes the whole text predictable, so it can be compared character by character.
    BlockPtr clear = Block::create(*find_block_type({"tarvik_editor.actions.mouse_actions", "ClearAction"}),
                                   {}, {}, "0123456789012345678901");
    // The block's own class gets 0x0 although it stands last in the object, and the classes of its
    // values follow in order. A value without fields, such as "wait", still stores its class.
    EXPECT_EQ(
        document(*clear),
        R"({"obj": {"values": {"enable_execution": {"value": "Enabled", "__class__": "0x1"}, )"
        R"("required_success": {"value": true, "__class__": "0x2"}, )"
        R"("search_object": {"value": null, "__class__": "0x3"}, "wait": {"__class__": "0x4"}}, )"
        R"("children": [], "unique_id": "0123456789012345678901", "__class__": "0x0"}, "__mapping__": {)"
        R"("0x0": ["tarvik_editor.actions.mouse_actions", "ClearAction"], )"
        R"("0x1": ["tarvik_editor.parameters.primitive", "StrValue"], )"
        R"("0x2": ["tarvik_editor.parameters.primitive", "BoolValue"], )"
        R"("0x3": ["tarvik_editor.parameters.primitive", "NoneValue"], )"
        R"("0x4": ["tarvik_editor.parameters.tarvik_common", "ImplicitWaitValue"]}})");
}

TEST(StoredBlocks, OfEveryClassComeBack)
{
    for (const BlockType* type : block_types()) {
        if (type == &lost_block())
            continue;
        SCOPED_TRACE(type->key.module + "." + type->key.name);
        BlockPtr block = Block::create(*type);
        std::string stored = document(*block);
        BlockPtr again = read(stored);
        EXPECT_EQ(again->type().key, type->key);
        EXPECT_EQ(again->values(), block->values());
        // Writing once more has to give the same text, which also covers the order of the fields
        // and the numbers of the classes.
        EXPECT_EQ(document(*again), stored);
    }
}

TEST(StoredBlocks, OfUnknownClassesAreKeptUntilTheClassIsBack)
{
    std::string click = document(*Block::create(*find_block_type(CLICK), {}, {}, "a-block-of-the-future0"));
    // The class name stands in the mapping alone, so this one replacement turns the block into one
    // of an unknown class. Both names have 11 characters.
    std::string future = click;
    future.replace(future.find("ClickAction"), 11, "BlinkAction");

    BlockPtr lost = read(future);
    EXPECT_TRUE(lost->is(lost_block()));
    EXPECT_EQ(lost->caption(), "Invalid - BlinkAction");
    EXPECT_EQ(lost->unique_id(), "a-block-of-the-future0");

    // The lost block has written the unknown name and not its own class. With the known name put
    // back, the same data reads as an ordinary click again.
    std::string saved = document(*lost);
    saved.replace(saved.find("BlinkAction"), 11, "ClickAction");
    BlockPtr back = read(saved);
    EXPECT_EQ(back->type().key, CLICK);
    EXPECT_EQ(back->values(), read(click)->values());
}

TEST(StoredBlocks, KeepValuesOfUnknownClasses)
{
    std::string stored =
        R"({"obj": {"values": {"offset_x": {"value": 5, "unit": {"value": "mm", "__class__": "0x2"},)"
        R"( "__class__": "0x1"}, "blink": {"value": 1, "__class__": "0x1"}}, "children": [], )"
        R"("unique_id": "0123456789012345678901", "__class__": "0x0"}, "__mapping__": {"0x0": )"
        R"(["src.actions.mouse_actions", "ClickAction"], "0x1": ["src.parameters.new", "Length"], )"
        R"("0x2": ["src.parameters.new", "Unit"]}})";
    EXPECT_TRUE(read(stored)->is(lost_block())) << "5 mm are no 5 pixels";
    // Cuts out the whole "unit" field; the string_view just measures its length. What is left is a
    // value of an unknown class with a plain 5 in it.
    stored.replace(stored.find(R"("unit")"),
                   std::string_view(R"("unit": {"value": "mm", "__class__": "0x2"},)").size(), "");
    BlockPtr click = read(stored);
    EXPECT_EQ((*click)["offset_x"].value(), Value(5)) << "a parameter of today reads what it can";
    StoredReader saved(document(*click));
    // plain() puts the module and name in place of a class number, so the class can be compared
    // directly. ClickAction has no parameter "blink", yet the value is kept, and its module
    // "src.parameters.new" is written with today's prefix.
    Value blink = saved.plain(saved.root()["values"]["blink"]);
    EXPECT_EQ(to_json(blink["__class__"]), R"(["tarvik_editor.parameters.new", "Length"])");
    EXPECT_EQ(blink["value"], Value(1));
}

// A block with another search object, or another direction, would do something else.
TEST(StoredBlocks, WithAValueThatIsUnknownAreKeptAsTheyCame)
{
    ParameterValue save(values::search_object("Text"));
    save.fields().set("text", wrap_value("Save"));
    const BlockPtr scroll =
        Block::create(*find_block_type({"tarvik_editor.actions.mouse_actions", "ScrollAction"}));
    scroll->set("search_object", save);
    scroll->set("enable_execution", wrap_value("Run Always"));
    // Compares the content without the class numbers, which may be given out differently when a
    // block is written again.
    const auto plain = [](const std::string& stored) {
        const StoredReader reader(stored);
        return reader.plain(reader.root());
    };
    // One change for each kind of value: the class of a search object, a single choice and a list
    // of choices.
    const std::pair<const char*, const char*> changes[]{{"TextElementValue", "BlinkingElementValue"},
                                                        {R"("value": "down")", R"("value": "left")"},
                                                        {R"(["AUTO"])", R"(["TELEPATHIC"])"}};
    for (const auto& [known, unknown] : changes) {
        SCOPED_TRACE(unknown);
        std::string stored = document(*scroll);
        // If the text were missing, find() would return npos and replace() would throw.
        ASSERT_NE(stored.find(known), stored.npos) << stored;
        stored.replace(stored.find(known), std::strlen(known), unknown);
        BlockPtr lost = read(stored);
        EXPECT_EQ(lost->caption(), "Invalid - ScrollAction");
        // The state is read from the stored values, so a lost block still tells how it was
        // enabled.
        EXPECT_EQ(lost->enabled_state(), EnableState::RUN_ALWAYS);
        // Goes through reading and writing twice, so that nothing is lost by saving a lost block
        // repeatedly.
        EXPECT_EQ(plain(document(*read(document(*lost)))), plain(stored));

        // The state can be changed on a lost block as well. The change has to reach the stored
        // data and still be there once the value is known again, with the search object untouched.
        lost->set("enable_execution", wrap_value("Disabled"));
        std::string known_again = document(*lost);
        known_again.replace(known_again.find(unknown), std::strlen(unknown), known);
        BlockPtr back = read(known_again);
        EXPECT_EQ(back->enabled_state(), EnableState::DISABLED);
        EXPECT_EQ((*back)["search_object"], (*scroll)["search_object"]);
    }
}

// As files of some versions hold them.
TEST(StoredBlocks, ThatWereLostBeforeBecomeWhatTheyWere)
{
    // In this form the block and its parameter are both wrapped: "InvalidAction" holds the class
    // path, the name and the parameters of the click, and "InvalidParameter" does the same for the
    // search object. Reading unwraps both.
    BlockPtr click = read(
        R"({"obj": {"values": {"class_path": {"value": "tarvik_editor.actions.mouse_actions", "__class__": "0x1"}, )"
        R"("class_name": {"value": "ClickAction", "__class__": "0x1"}, "action_parameters": {"value": {)"
        R"("search_object": {"values": {"text": {"value": "Save", "__class__": "0x1"}}, "class_path": )"
        R"(["tarvik_editor.parameters.tarvik_internal", "TextElementValue"], "__class__": "0x3"}}, "__class__": "0x2"}}, )"
        R"("children": [], "unique_id": "0123456789012345678901", "__class__": "0x0"}, "__mapping__": {)"
        R"("0x0": ["tarvik_editor.actions.recovery", "InvalidAction"], )"
        R"("0x1": ["tarvik_editor.parameters.primitive", "StrValue"], )"
        R"("0x2": ["tarvik_editor.parameters.misc", "ActionParametersValue"], )"
        R"("0x3": ["tarvik_editor.parameters.misc", "InvalidParameter"]}})");
    EXPECT_EQ(click->type().key, CLICK);
    EXPECT_EQ((*click)["search_object"].text(), "Text(Save)");
}

TEST(StoredBlocks, ReadWhatOlderVersionsWrote)
{
    // Two old forms in one: modules that begin with "src." and a bool for "enable_execution",
    // where false now means DISABLED.
    BlockPtr block = read(R"({"obj": {"values": {"enable_execution": {"value": false, "__class__": "0x1"}}, )"
                          R"("children": [], "unique_id": "0123456789012345678901", "__class__": "0x0"}, )"
                          R"("__mapping__": {"0x0": ["src.actions.mouse_actions", "ClickAction"], )"
                          R"("0x1": ["src.parameters.primitive", "BoolValue"]}})");
    EXPECT_EQ(block->enabled_state(), EnableState::DISABLED);
}

}
