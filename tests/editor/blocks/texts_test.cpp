/*
 * Asks for the German and the Czech translation of the texts in the tables of block types: names,
 * labels, tooltips, placeholders, choices and messages. Blocks that can be created are also asked
 * for their caption and info, which brings up texts put together at run time.
 */
#include "editor/core/block/block.h"
#include "editor/core/values/parameter_value.h"
#include "support/missing_texts.h"

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// The texts of the tables, which no search through the sources finds.
class Texts : public MissingTexts
{
public:
    using MissingTexts::MissingTexts;

    void expect(const char* context, const std::string& text)
    {
        translate(context, text.c_str(), nullptr, -1);
    }
    void expect(const ParameterTable& parameters)
    {
        for (const Parameter& parameter : parameters) {
            expect("field_name", parameter.label);
            if (!parameter.tooltip.empty())
                expect("field_help", parameter.tooltip);
            if (const Value* example = parameter.hints.find("placeholder"))
                expect("field_help", example->as_text());
            expect_fields(parameter.type);
            for (const Parameter& choice : parameter.choices) {
                expect("variant_name", choice.label);
                expect_fields(choice.type);
            }
        }
    }

private:
    void expect_fields(const ValueType* type) // which may lead back to where they come from
    {
        // insert() reports false for a type that was seen before, which ends the recursion where
        // types contain each other.
        if (type && seen_.insert(type).second)
            expect(type->fields());
    }

    // Lasts for one language, since the test makes a new Texts for each.
    std::set<const ValueType*> seen_;
};

}

TEST(BlocksTexts, AreTranslated)
{
    for (const char* language : {"de", "cs"}) {
        Texts texts(language);
        for (const BlockType* type : block_types()) {
            SCOPED_TRACE(type->key.name);
            texts.expect("action_name", type->name);
            texts.expect(type->parameters);
            for (const auto& [parameter, message] : type->needs)
                texts.expect(type->key.name.c_str(), message);
            // The tables of an abstract type are checked above, but no block is made of it.
            if (type->is_abstract)
                continue;
            const BlockPtr block = Block::create(*type);
            block->caption();
            // A new block may lack a value that info() needs. The result doesn't matter here, so
            // the exception is dropped.
            try {
                block->info();
            } catch (const std::exception&) { // where a value is not set
            }
        }
    }
}
