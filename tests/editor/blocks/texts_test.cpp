#include "editor/core/block/block_type.h"
#include "editor/core/values/parameter_value.h"

#include <QTranslator>

#include <gmock/gmock.h>

#include <set>

using namespace tarvik::editor;

namespace {

// The texts of the tables, which no search through the sources finds.
class Texts
{
public:
    explicit Texts(const char* catalogue) { EXPECT_TRUE(translator_.load(catalogue)); }

    void expect(const char* context, const std::string& text)
    {
        EXPECT_FALSE(translator_.translate(context, text.c_str()).isNull()) << context << ": " << text;
    }
    void expect(const ParameterTable& parameters)
    {
        for (const Parameter& parameter : parameters) {
            expect("field_name", parameter.label);
            if (!parameter.tooltip.empty())
                expect("field_help", parameter.tooltip);
            if (const tarvik::Value* example = parameter.hints.find("placeholder"))
                expect("field_help", example->as_text());
            expect_fields(parameter.type);
            for (const Parameter& choice : parameter.choices) {
                expect("variant_name", choice.label);
                expect_fields(choice.type);
            }
        }
    }

private:
    void expect_fields(const ValueType* type)
    {
        if (type && seen_.insert(type).second) // search objects hold search objects
            expect(type->fields());
    }

    std::set<const ValueType*> seen_;
    QTranslator translator_;
};

}

TEST(BlocksTexts, AreTranslated)
{
    for (const char* catalogue : {":/i18n/app_de.qm", ":/i18n/app_cs.qm"}) {
        Texts texts(catalogue);
        for (const BlockType* type : block_types()) {
            SCOPED_TRACE(type->key.name);
            texts.expect("action_name", type->name);
            texts.expect(type->parameters);
            for (const auto& [parameter, message] : type->needs)
                texts.expect(type->key.name.c_str(), message);
        }
    }
}
