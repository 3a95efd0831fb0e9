#include "family_test.h"

#include "editor/core/values/wrap_search_object.h"
#include "tarvik/robot/arguments.h"
#include "tarvik/search/options.h"

using namespace tarvik;
using namespace tarvik::editor;

namespace {

class SearchObjects : public ScenarioTest
{
protected:
    SearchTarget run_with(const ParameterValue& value)
    {
        ActionContext context(PyRef(), helper("new_variables").call(), {}, *this);
        return target_in(context.evaluate(value.term()).value()).value();
    }
};

TEST_F(SearchObjects, ReachTheRobotWithAllTheirOptions)
{
    using enum FindMethod;
    const Text total("Total", EQUAL | EXCLUSIVE, 2);
    const SearchTarget OBJECTS[]{
        total,
        RegexText("T.*", 2, GLOBAL),
        Button("OK", EQUAL, true, 2),
        Input("OK", EQUAL, true, 2),
        TextArea("OK", EQUAL, true, 2),
        RadioButton("OK", EQUAL, true, 2),
        Toggle("OK", EQUAL, true, 2),
        CheckBox("OK", EQUAL, true, 2),
        Icon("OK", EQUAL, true, 2),
        OnTheLeft(total, Text("a"), false, 2),
        OnTheRight(total, Text("a"), false, 2),
        Above(total, Text("a"), TableAnchor::MIDDLE, 2),
        Below(total, Area(1, 2, 3, 4), TableAnchor::MIDDLE | TableAnchor::DISTANCE, 2),
        CustomBox(total, 1, 2, 3, 4),
        Image(Screen(cv::Mat(2, 5, CV_8UC3, cv::Scalar(1, 2, 3))), 0.5, 2),
    };
    for (const SearchTarget& object : OBJECTS) {
        SCOPED_TRACE(object.text_form());
        const ParameterValue value = wrap_search_object(object);
        for_each_option(*object.object(), [&](const auto& option, const auto& given) {
            const bool is_tried = !option.is_default(given) || !value.fields().find(field_of(option.name));
            EXPECT_TRUE(is_tried) << "not tried here: " << option.name;
        });
        EXPECT_EQ(wrap_search_object(run_with(value)), value);
    }
}

}
