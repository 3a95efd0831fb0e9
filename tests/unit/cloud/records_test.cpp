/*
 * Checks the records exchanged with the cloud: what JSON they accept, what they make of it, and
 * what they write back. Many tests go from text to record and back, since both directions must
 * agree. The others feed in bad input and look for the part of the error message that tells a user
 * what to change.
 */
#include "tarvik/cloud/actions.h"
#include "tarvik/cloud/base64_files.h"
#include "tarvik/cloud/expressions.h"
#include "tarvik/cloud/process_text.h"
#include "tarvik/cloud/recognition.h"
#include "tarvik/cloud/report.h"
#include "tarvik/cloud/usage.h"
#include "tarvik/image/screen_codec.h"

#include <gmock/gmock.h>

namespace tarvik::cloud {
namespace {

using testing::HasSubstr;

// Returns the validation message for an input, or "no problem" when it is accepted. Other kinds of
// exception pass through and fail the test.
template <class T>
std::string problem_of(const Value& input)
{
    try {
        from_value<T>(input);
    } catch (const ValidationError& error) {
        return error.message();
    }
    return "no problem";
}

TEST(Variable, KeepsTheTypesOfItsValuesOnTheWay)
{
    struct Case
    {
        Value value;
        const char* json;
    };
    // Each value is written and read back. The data_type keeps apart values whose JSON looks
    // alike, such as a date and a text with the same characters. Members of lists and mappings
    // carry their own types, so the wrapping repeats at each level.
    const Case CASES[] = {
        {{}, R"({"value": null, "data_type": "NoneType"})"},
        {true, R"({"value": true, "data_type": "bool"})"},
        {2.0, R"({"value": 2.0, "data_type": "float"})"},
        {"2026-03-01", R"({"value": "2026-03-01", "data_type": "str"})"},
        {Date{2026, 3, 1}, R"({"value": "2026-03-01", "data_type": "date"})"},
        {parse_date_time("2026-03-01T10:00:00+01:00"),
         R"({"value": "2026-03-01T10:00:00+01:00", "data_type": "datetime"})"},
        {TimeZone{"Europe/Prague"}, R"({"value": "Europe/Prague", "data_type": "ZoneInfo"})"},
        {ValueList{1, "a"},
         R"({"value": [{"value": 1, "data_type": "int"}, {"value": "a", "data_type": "str"}], "data_type": "list"})"},
        {ValueMap{{"when", ValueList{Date{2026, 3, 1}}}},
         R"({"value": {"when": {"value": [{"value": "2026-03-01", "data_type": "date"}], "data_type": "list"}}, "data_type": "dict"})"},
    };
    for (const Case& c : CASES) {
        EXPECT_EQ(to_json(Variable(c.value)), c.json);
        EXPECT_EQ(from_json<Variable>(c.json).value, c.value) << c.json;
    }
}

TEST(Variable, NeverSendsASecret)
{
    // One secret lies directly in a list, the other in a mapping within it, so the replacement has
    // to reach nested values.
    Variable variable(ValueList{Secret("hunter2"), ValueMap{{"pin", Secret("hunter2")}}});
    std::string json = to_json(variable);
    EXPECT_THAT(json, testing::Not(HasSubstr("hunter2")));
    EXPECT_THAT(json, HasSubstr(R"({"value": "__SECRET_PLACEHOLDER", "data_type": "Secret"})"));
}

TEST(Variable, TakesAScriptsOwnMappingsAsTheyAre)
{
    // The inner mapping has a key "value" but no "data_type", so it must stay a script's data and
    // not be unwrapped as a variable.
    ValueMap customer{{"address", ValueMap{{"city", "Brno"}, {"value", 3}}}};
    auto variable = from_value<Variable>(ValueMap{{"value", customer}, {"data_type", "dict"}});
    EXPECT_EQ(variable.value, Value(customer));
    // A type that can't be carried is refused even inside a list, and the message names it.
    EXPECT_THAT(problem_of<Variable>(ValueMap{{"value", ValueList{Decimal("1.5")}}}), HasSubstr("Decimal"));
}

TEST(Expressions, ReadNestedCallsAndUnknownFunctions)
{
    auto answer = from_json<ExpressionsResponse>(R"({"expression": {"function": "+", "arguments": [
        {"variable_name": "total"}, "5", 5, 2.5, true, null, {"function": "xor", "arguments": []}]},
        "model_usage": {"tokens_in": 3, "tokens_out": 4}})");
    // Each argument must land in the alternative of its JSON type: the text "5" stays a text, 5
    // becomes an integer and true a boolean rather than a number.
    const auto& arguments = answer.expression.arguments;
    EXPECT_EQ(answer.expression.function, FunctionName::ADD);
    EXPECT_EQ(std::get<VarReference>(arguments.at(0)).name, "total");
    EXPECT_EQ(std::get<std::string>(arguments.at(1)), "5");
    EXPECT_EQ(std::get<std::int64_t>(arguments.at(2)), 5);
    EXPECT_EQ(std::get<bool>(arguments.at(4)), true);
    // A function name that isn't known gives UNKNOWN, so the rest of the answer stays readable.
    EXPECT_EQ(std::get<Expression>(arguments.at(6)).function, FunctionName::UNKNOWN);
    EXPECT_EQ(answer.model_usage->total_tokens(), 7);
    EXPECT_THAT(problem_of<VarReference>(5), HasSubstr("Invalid type of values, expected dict, got int"));
}

TEST(Actions, KeepReferencesApartFromPlainMappings)
{
    auto answer = from_json<ActionsResponse>(R"({"actions": [{"data_type": "Click", "id": "1",
        "args": [{"$ref": "a"}, {"ref": "a"}, {"x": 1, "y": {"$ref": "b"}}, ["p", 1.5]],
        "kwargs": {"wait": false}}], "references": {"a": {"data_type": "Text"}}})");
    const Action& action = answer.actions.at(0);
    // Both spellings, "$ref" and "ref", read as the same reference.
    EXPECT_EQ(std::get<Ref>(action.args.at(0)), std::get<Ref>(action.args.at(1)));
    EXPECT_EQ(std::get<bool>(*action.kwargs.find("wait")), false);
    // References are written with "$ref" whichever spelling came in, also inside a mapping that
    // has other keys.
    EXPECT_THAT(
        to_json(action),
        HasSubstr(R"("args": [{"$ref": "a"}, {"$ref": "a"}, {"x": 1, "y": {"$ref": "b"}}, ["p", 1.5]])"));
    // The message lists the operations that are allowed.
    EXPECT_THAT(problem_of<ActionOperationItem>(ValueMap{{"operation", "move"}}),
                HasSubstr("'create', 'update'"));
}

TEST(Actions, ContextTakesAnyPictureAndStoresAPng)
{
    Screen screen(cv::Mat(4, 5, CV_8UC3, cv::Scalar(1, 2, 3)));
    Value picture = encode_base64_image(screen.image());
    // A screen and an already encoded picture must end as the same base64 text.
    for (const Value& given : {value_of(screen), picture})
        EXPECT_EQ(*from_value<ActionContext>(ValueMap{{"image_base64", given}}).image_base64,
                  picture.as_text());
    // An empty text means no picture and is not an error, unlike a text that can't be read as one.
    EXPECT_EQ(from_value<ActionContext>(ValueMap{{"image_base64", ""}}).image_base64, std::nullopt);
    EXPECT_THAT(problem_of<ActionContext>(ValueMap{{"image_base64", "QUJD"}}), HasSubstr("no picture"));
    EXPECT_THAT(problem_of<ActionContext>(ValueMap{{"image_base64", 5}}),
                HasSubstr("Invalid image type: int"));
}

TEST(Actions, DescribeABoxByTheNamesThatTheCloudKnows)
{
    // The library's own label must come out as the cloud's "icon". Of the icon info only the
    // category is written, so the 0.5 does not appear in the expected text.
    BoundBox box(1, 2, 3, 4, TarvikCoreElementLabels::ICON_ELEMENT);
    box.icon_info = IconInfo{IconCategory::UNKNOWN, 0.5};
    EXPECT_EQ(
        to_json(ActionBoundBox::from_bound_box(box)),
        R"({"x_min": 1, "y_min": 2, "x_max": 3, "y_max": 4, "label": "icon", "icon_info": {"category": "UNKNOWN"}, "text": ""})");
}

TEST(ProcessText, WantsJsonTexts)
{
    // Both fields are wrong, and one message reports both, so a user need not correct them one at
    // a time.
    EXPECT_THAT(
        problem_of<ProcessTextExample>(ValueMap{{"input", ""}, {"output", "{"}}),
        testing::AllOf(HasSubstr("input: must have at least 1"), HasSubstr("output: Invalid json string.")));
    auto answer = from_json<ProcessTextResponse>(R"({"response": "{\"total\": 5}"})");
    EXPECT_EQ(answer.response_dict()["total"], Value(5));
    // The parsed response is also written out, next to the text it came from.
    EXPECT_THAT(to_json(answer), HasSubstr(R"("response_dict": {"total": 5})"));
}

TEST(Recognition, ReadsBoxesInTheOldFormToo)
{
    // The null is skipped, which leaves two boxes of three entries. The old form nests its
    // coordinates under other names, gives the score as text and keeps the box text under "extra".
    auto answer = from_json<UIRecognition>(R"({"ocr_boxes": [null,
        {"x_min": 1, "y_min": 2, "x_max": 3, "y_max": 4, "label": "text", "text": "new"},
        {"##BoundBox##": 1, "box": {"xmin": 1, "ymin": 2, "xmax": 3, "ymax": 4}, "label": "text", "score": "0.5",
         "extra": {"text": "old", "type": "word"}}]})");
    ASSERT_EQ(answer.ocr_boxes.size(), 2u);
    EXPECT_EQ(answer.ocr_boxes[0].text + answer.ocr_boxes[1].text, "newold");
}

TEST(MetricsRequest, WritesTheRunTimeAsDaysAndSeconds)
{
    const std::pair<Value, const char*> CASES[] = {
        {Duration(std::chrono::hours(24) + std::chrono::milliseconds(90500)), "1d_90s"},
        {"3d_4s", "3d_4s"},
        {"3 days", "0d_0s"},
        {"", "0d_0s"},
        {5, "0d_0s"},
        {{}, "0d_0s"},
    };
    for (const auto& [given, run_time] : CASES) {
        auto request =
            from_value<MetricsRequest>(ValueMap{{"run_time", given}, {"pdf_ocr", 1}, {"api_llm_usage", 5}});
        EXPECT_EQ(request.run_time, run_time);
        // The counts are the same in every case, so here the run time alone decides: zero makes
        // the request empty.
        EXPECT_EQ(request.is_empty(), request.run_time == "0d_0s");
    }
    // Notifications alone do not count as something to report, even with a run time.
    EXPECT_TRUE(
        from_json<MetricsRequest>(R"({"run_time": "1d_0s", "notifications": {"error": 1}})").is_empty());
}

TEST(ReportRequest, ChecksRecipientsAndTimes)
{
    // 10:00 UTC and 11:00 at +01:00 are the same moment, so a run may end when it starts. The
    // recipients show that quotes, plus signs and accented letters are allowed.
    ValueMap request{{"scenario_name", "s"},
                     {"report_title", "t"},
                     {"scenario_run_id", "1"},
                     {"start_time", "2026-03-01T10:00:00Z"},
                     {"end_time", "2026-03-01T11:00:00+01:00"},
                     {"recipients", ValueList{"ann.o'neil+x@mail.example.com", "jiří@příklad.cz"}}};
    EXPECT_EQ(problem_of<ReportRequest>(request), "no problem");
    // A time without a zone could mean different moments, so it is refused.
    request["end_time"] = "2026-03-01T11:00:00";
    // Only the first address is valid. The others lack an @, lack a dot in the domain, contain a
    // space, or contain a line break followed by a further mail header.
    request["recipients"] = ValueList{"ann@example.com", "ann", "ann@localhost", "a b@example.com",
                                      "ann@example.com\r\nBcc: x@y.z"};
    std::string problem = problem_of<ReportRequest>(request);
    // Each bad recipient is named by its position, and the valid one is not mentioned.
    EXPECT_THAT(problem,
                testing::AllOf(HasSubstr("end_time: must have a time zone"), HasSubstr("recipients[1]"),
                               HasSubstr("recipients[2]"), HasSubstr("recipients[3]"),
                               HasSubstr("recipients[4]"), testing::Not(HasSubstr("recipients[0]"))));
}

}
}
