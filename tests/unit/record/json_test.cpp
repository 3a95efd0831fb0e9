/*
 * Checks reading and writing of JSON, and the ValueMap that holds its mappings. Parsed values are
 * compared through printed(), which shows type as well as content, so 2500.0 and 2500 differ. Bad
 * input has to end in a ValueError that says where or why.
 */
#include "tarvik/record/json.h"

#include "tarvik/base/content_limit.h"
#include "tarvik/base/errors.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Json, ReadsValuesOfEveryKind)
{
    // The 20-digit integer is beyond 64 bits and must keep all its digits. A surrogate pair
    // becomes one character, while half a pair becomes the replacement character.
    std::pair<std::string, std::string> cases[] = {
        {R"( [null, true, -7, 2.5e3, 12345678901234567890, NaN] )",
         "[None, True, -7, 2500.0, 12345678901234567890, nan]"},
        {R"("\u017dluť \ud83d\ude00 \"\/\\ \ud83d!")", R"('Žluť 😀 "/\\ �!')"},
        {R"({"a": [], "b": {}, "a": {"c": 1}})", "{'a': {'c': 1}, 'b': {}}"},
    };
    for (const auto& [json, expected] : cases)
        EXPECT_EQ(printed(parse_json(json)), expected);
}

TEST(Json, SaysWhereTheMistakeIs)
{
    // Returns the printed value if the text is accepted, so a missing error shows up as a failed
    // comparison.
    auto message = [](const std::string& json) {
        try {
            return printed(parse_json(json, "notes.json"));
        } catch (const ValueError& error) {
            return error.message();
        }
    };
    // Lines and columns count from 1: the 2 found in place of the colon is the sixth character of
    // its line.
    EXPECT_EQ(message("{\"a\": 1,\n \"b\" 2}"),
              "notes.json is no valid JSON: ':' is missing (line 2, column 6).");
    for (const char* json :
         {"", "[1, 2", "[1,]", "{a: 1}", "\"a", R"("\x")", R"("\u12")", "1 2", "1.2.3", "tru"})
        EXPECT_THAT(message(json), testing::HasSubstr("no valid JSON")) << json;
    EXPECT_THAT(message(std::string(100'000, '[')), testing::HasSubstr("nested too deeply"));
    // The limit is not passed to the parser but works while this object lives, so it comes after
    // the other checks.
    const ContentLimit limit(100);
    EXPECT_THAT(message("[[],[],[],[],[],[],[],[],[],[]]"), testing::HasSubstr("more than 1 GB of memory"));
}

TEST(Json, WritesWhatOthersExpect)
{
    Value value = ValueMap{{"b", ValueList{1, 2.0, "ž\n\x01"}}, {"a", ValueMap{{2, Secret("s3cret")}}}};
    // The integer key 2 has to become a text, as JSON knows no other keys.
    EXPECT_EQ(to_json(value),
              "{\"b\": [1, 2.0, \"ž\\n\\u0001\"], \"a\": {\"2\": \"__SERIALIZER_PLACEHOLDER\"}}");
    EXPECT_EQ(to_json(value["b"], {.compact = true, .ascii = true}), R"([1,2.0,"\u017e\n\u0001"])");
    EXPECT_EQ(to_json(value, {.indent = 1, .sort_keys = true}),
              "{\n \"a\": {\n  \"2\": \"__SERIALIZER_PLACEHOLDER\"\n },\n \"b\": [\n  1,\n  2.0,\n  "
              "\"ž\\n\\u0001\"\n ]\n}");
}

TEST(ValueMap, OfEqualKeysTheLastCountsWhereTheFirstStood)
{
    for (int size : {3, 300}) {
        std::vector<ValueEntry> entries;
        for (int i = 0; i < size; ++i)
            entries.emplace_back(i, "first");
        // 1.0 equals the key 1 and replaces its value in second place, whereas the text "1" adds
        // an entry: for size 3, five entries go in and four remain.
        entries.emplace_back(1.0, "last");
        entries.emplace_back("1", "a text is another key");
        ValueMap map(std::move(entries));
        EXPECT_EQ(map.size(), static_cast<std::size_t>(size) + 1);
        EXPECT_EQ(std::next(map.begin())->second, Value("last"));
    }
}

}
}
