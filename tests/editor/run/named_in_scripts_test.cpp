/*
 * Generates scripts for a broad range of settings of the block types and looks up whether the
 * names in them exist for the robots the block is offered for. possible() lists values for a type
 * or parameter, filled() makes one value with its fields set, and variants() turns both into
 * blocks. The test sends each script to a Python helper that returns the unknown names. Settings
 * are varied one at a time, which keeps the number of blocks a sum and not a product.
 */
#include "scenario_test.h"

#include "editor/core/block/base_blocks.h"
#include "editor/core/block/lost_block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/data.h"
#include "editor/core/values/image.h"
#include "editor/core/values/search_object.h"
#include "editor/core/values/tables.h"

namespace tarvik::editor {
namespace {

using testing::IsEmpty;
using testing::Not;

// Declared ahead because the functions call each other in a circle: filled() needs the values of a
// field, and those may need filled() for a nested type.
std::vector<ParameterValue> possible(const Parameter& parameter);

// With something in each field.
ParameterValue filled(const ValueType& type)
{
    ParameterValue value(type);
    for (const Parameter& field : type.fields())
        if (!value[field.name].is_set() || is_search_object(field))
            value.fields().set(field.name, possible(field).front());
    return value;
}

std::vector<ParameterValue> possible(const ValueType& type)
{
    std::vector<ParameterValue> all;
    if (const auto* members = dynamic_cast<const MembersType*>(&type))
        for (const EnumType::Member& member : members->members().members)
            all.emplace_back(type, members->content(member));
    else if (&type == &values::image())
        all.emplace_back(type, picture_value(PixelArray{.shape = {1, 1, 3}, .bytes = "abc"}));
    else if (&type == &values::search_table())
        all.emplace_back(type, search_table({{{"total", filled(values::search_object("Text"))}}}));
    else if (&type == &values::text_table())
        all.emplace_back(type, ValueList{ValueList{"total", "string"}});
    else if (&type == &values::assignment())
        all.emplace_back(type, values::new_assignment("total", "1"));
    else
        for (const Value& content : {Value(true), Value(false), Value(2), Value(2.5), Value("name")})
            if (type.accepts(content))
                all.emplace_back(type, content);
    if (type.fields().empty())
        return all;
    // For a type with fields the contents collected above are dropped. What counts is one filled
    // value, then a copy of it for each value of each field: fields with 3 and 4 values give 1 + 3
    // + 4 = 8, not 12.
    all = {filled(type)};
    for (const Parameter& field : type.fields())
        if (!is_search_object(field))
            for (const ParameterValue& value : possible(field)) {
                all.push_back(all.front());
                all.back().fields().set(field.name, value);
            }
    return all;
}

std::vector<ParameterValue> possible(const Parameter& parameter)
{
    static const std::map<std::string, std::vector<const char*>> TEXTS{
        {"additional_params", {"Encrypt=yes; Timeout=5"}},
        {"recipients", {"ann@example.com"}},
        {"transfer_mode", {"Clipboard", "Clipboard-Only", "Shared Folder"}}};
    std::vector<ParameterValue> all;
    if (const auto texts = TEXTS.find(parameter.name); texts != TEXTS.end())
        for (const char* text : texts->second)
            all.push_back(wrap_value(text));
    else if (parameter.type)
        all = possible(*parameter.type);
    // One filled "Text" stands for all the choices of a search object.
    if (is_search_object(parameter))
        all.push_back(filled(values::search_object("Text")));
    else
        for (const Parameter& choice : parameter.choices)
            std::ranges::move(possible(choice), std::back_inserter(all));
    // The unset value goes last, so that front() yields real content wherever there is some.
    if (parameter.optional || all.empty())
        all.emplace_back();
    return all;
}

// The block with something for each parameter, and then with everything else that each may have.
std::vector<BlockPtr> variants(const BlockType& type)
{
    const auto complete = [&] {
        BlockPtr block = Block::create(type);
        for (const Parameter& parameter : type.parameters)
            if (const ParameterValue& value = (*block)[parameter.name];
                !value.is_set() || value.is_null() || value.text().empty())
                block->set(parameter.name, possible(parameter).front());
        return block;
    };
    std::vector<BlockPtr> all{complete()};
    for (const Parameter& parameter : type.parameters)
        if (parameter.group != ACTION_STATE)
            for (const ParameterValue& value : possible(parameter)) {
                all.push_back(complete());
                all.back()->set(parameter.name, value);
            }
    return all;
}

ValueList robots_for(const BlockType& type)
{
    if (type.menu_path == ActionMenuPath::FILES_RDP) // which is offered beside every robot
        return {"RDPRobot"};
    ValueList robots;
    // A type may work for several robots, and then its names are looked up for all of them.
    for (const auto& [name, robot] : {std::pair("DesktopRobot", ActionRobotAvailability::DESKTOP),
                                      {"WebRobot", ActionRobotAvailability::WEB},
                                      {"RDPRobot", ActionRobotAvailability::RDP}})
        if (works_for(type.which_robot, robot))
            robots.push_back(name);
    return robots;
}

// Runs and scripts come from the same steps, so a robot refuses in both what is looked up here.
TEST_F(ScenarioTest, WhatBlocksNameIsThere)
{
    const PyRef unknown_names = PyRef::imported("names_in_scripts", "unknown_names");
    std::size_t looked_up = 0;
    for (const BlockType* type : block_types()) {
        if (type->is_abstract || !type->include_in_serialization || type == &lost_block() ||
            type->key.name == "ImportScenarioAction") // which does what the blocks of a file do
            continue;
        SCOPED_TRACE(type->key.name);
        EXPECT_TRUE(type->steps || type->script) << "it would do nothing";
        for (const BlockPtr& block : variants(*type)) {
            std::string script;
            // A variant that cannot be exported is reported and passed over, so the remaining ones
            // are still looked up.
            try {
                script = generate_expressions({block});
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
                continue;
            }
            EXPECT_THAT(script, Not(IsEmpty()));
            EXPECT_EQ(unknown_names.call({Value(script), Value(robots_for(*type))}).text(), "[]") << script;
            ++looked_up;
        }
    }
    // Without this the test would also pass if the loops found hardly any blocks.
    EXPECT_GT(looked_up, 300u);
}

}
}
