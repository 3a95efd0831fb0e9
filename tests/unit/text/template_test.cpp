/*
 * Checks the template engine: a source is parsed on construction, then rendered with values and
 * with tools that supply filters and translation. Syntax mistakes surface while parsing and name
 * their line.
 */
#include "tarvik/base/errors.h"
#include "tarvik/text/template.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Template, FillsInValuesAndEscapesThem)
{
    Template page("{{ title | shout }} {# note #}{% for item in items %}"
                  "{% if item.price == 2 and not item.gone %}[{{ item.name }}]{% elif item.gone %}-{% else %}"
                  "{{ item.name | safe }}{% endif %}{% endfor %}{{ nothing.here }} {{ _(\"id\") }}");
    // The items take one branch each. The first has price 2 and is bracketed and escaped, the
    // second is gone and gives a dash, and the third lacks both keys, so it falls to the else
    // branch, where safe keeps its tag.
    ValueMap values{{"title", "a&b"},
                    {"items", ValueList{ValueMap{{"name", "<i>"}, {"price", 2}},
                                        ValueMap{{"gone", true}, {"price", 2}}, ValueMap{{"name", "<b>"}}}}};
    TemplateTools tools{{{"shout", [](const Value& text) { return Value(text.as_text() + "!"); }}},
                        [](const std::string& id) { return "translated " + id; }};
    EXPECT_EQ(page.render(values, tools), "a&amp;b! [&lt;i&gt;]-<b> translated id");
}

TEST(Template, NamesTheLineOfAMistake)
{
    for (const char* source : {"\n{% if a %}", "\n{% if %}{% endif %}", "\n{{ a | }} }}", "\n{% endfor %}",
                               "\n{% for a %}{% endfor %}", "\n{{ 'a }}"}) {
        try {
            Template page(source);
            ADD_FAILURE() << source;
        } catch (const ValueError& error) {
            EXPECT_THAT(error.message(), testing::HasSubstr("line 2")) << source;
        }
    }
}

}
}
