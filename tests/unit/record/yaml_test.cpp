/*
 * Checks the YAML reader and writer, above all that a plain scalar gets the right type and that a
 * text never turns into something else on its way out and back. Expected values are given as
 * printed or as JSON, which keeps YAML from being its own measure. Errors must name the place or
 * reason, and the last test also has Python read the written file.
 */
#include "tarvik/record/yaml.h"

#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/record/json.h"

#include <cstdlib>
#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Yaml, GivesScalarsTheirType)
{
    struct Case
    {
        std::string text, printed;
    };
    for (const auto& [text, expected] : {
             // Only certain spellings count as true or false: oN and y stay texts. Likewise 017 is
             // octal 15 but 08 is no octal number, and 1:30 counts in sixties, which gives 90. An
             // exponent needs a point and a sign, so 1e5 is a text. 12:30:45.5 is 43200 + 1800 +
             // 45.5. A plain integer may have any length, but one in sixties that grows too large
             // stays a text. Dates need two digits for month and day, while the hour of a time may
             // have one.
             Case{"[yes, No, OFF, oN, y]", "[True, False, False, 'oN', 'y']"},
             Case{"[~, null, , nUll, '', 'null']", "[None, None, None, 'nUll', '', 'null']"},
             Case{"[1_000, -0x1F, 017, 08, 0b101, 1:30, 0o7]", "[1000, -31, 15, '08', 5, 90, '0o7']"},
             Case{"[1.5e+3, 1e5, 1., -.inf, 1.2.3, 12:30:45.5]",
                  "[1500.0, '1e5', 1.0, -inf, '1.2.3', 45045.5]"},
             Case{"[12345678901234567890123, 99999999999999999999:30]",
                  "[12345678901234567890123, '99999999999999999999:30']"},
             Case{"[2024-01-02, 2024-1-2, 2024-01-02 3:04:05.25 +01:30]",
                  "[2024-01-02, '2024-1-2', 2024-01-02T03:04:05.250000+01:30]"},
             Case{"[!!str 5, !!float 5, \"5\", !!python/tuple [1, 2]]", "['5', 5.0, '5', [1, 2]]"},
         })
        EXPECT_EQ(printed(parse_yaml(text)), expected);
    EXPECT_TRUE(parse_yaml("# only a comment\n").is_null());
}

TEST(Yaml, MergesMappingsBelowTheirOwnKeys)
{
    // A mapping's own keys win, then the earlier of the merged ones: c is 3 and not 2, and b is 1
    // from base and not 2 from other.
    EXPECT_EQ(parse_yaml("base: &base {a: 1, b: 1}\nother: &other {b: 2, c: 2}\n"
                         "all:\n  c: 3\n  <<: [*base, *other]\n")["all"],
              parse_json(R"({"a": 1, "b": 1, "c": 3})"));
}

TEST(Yaml, SaysWhereTheMistakeIsWithoutQuotingIt)
{
    // Gives "read" for a text that is accepted, which none of the expected messages contain.
    auto message = [](const std::string& text) {
        try {
            parse_yaml(text);
            return std::string("read");
        } catch (const ValueError& error) {
            return error.message();
        }
    };
    // The unknown alias may be part of a password that was left unquoted, so the message gives its
    // line but not its name.
    EXPECT_THAT(message("a: 1\nkey: *s3cret\n"),
                testing::AllOf(testing::HasSubstr("line 2"), testing::Not(testing::HasSubstr("s3cret"))));
    EXPECT_THAT(message("a: 1\n---\nb: 2"), testing::HasSubstr("second document"));
    // A comma after the end of the document gets a message of its own, in block and flow style
    // alike.
    for (const char* text : {"{a: 1},", "[1], 2", ",", "--- {a: 1}\n,"})
        EXPECT_THAT(message(text), testing::HasSubstr("a comma")) << text;
    EXPECT_THAT(message("day: 2024-02-30"), testing::HasSubstr("no such date"));
    EXPECT_THAT(message("a: !python/object x"), testing::HasSubstr("tag"));

    // Each line holds the one before it twice. The 40 short lines would unfold to 2 to the power
    // of 40 texts, so the reader has to count values as aliases multiply them.
    std::string bomb = "a0: &a0 [x, x]\n";
    for (int i = 1; i < 40; ++i)
        bomb += "a" + std::to_string(i) + ": &a" + std::to_string(i) + " [*a" + std::to_string(i - 1) +
                ", *a" + std::to_string(i - 1) + "]\n";
    EXPECT_THAT(message(bomb), testing::HasSubstr("too many values"));
}

TEST(Yaml, WritesBlockStyle)
{
    Value value = parse_json(R"({"b": {"x": [], "l": [1, [2.0, null], {"p": true, "q": {}}]}, "a": "1"})");
    // Lists stand at the indentation of their key, a list in a list starts on the same line, and
    // empty ones are written as [] and {}. The text 1 needs its quotes, or it would come back as a
    // number.
    EXPECT_EQ(to_yaml(value, {.sort_keys = true}), "a: '1'\n"
                                                   "b:\n"
                                                   "  l:\n"
                                                   "  - 1\n"
                                                   "  - - 2.0\n"
                                                   "    - null\n"
                                                   "  - p: true\n"
                                                   "    q: {}\n"
                                                   "  x: []\n");
    EXPECT_EQ(parse_yaml(to_yaml(value)), value);
    EXPECT_EQ(to_yaml(ValueMap{{"pin", Secret("4711")}}), "pin: __SERIALIZER_PLACEHOLDER\n");
    // A spelling like 1e5 is read as a text, so very large and very small numbers must be written
    // in a form that is read as a number.
    EXPECT_EQ(printed(parse_yaml(to_yaml(ValueList{1e16, 1e-7, 0.1}))), "[1e+16, 1e-07, 0.1]");
}

// A client id of digits, a password that looks like a comment: texts must come back as the same texts, here
// and in other programs.
TEST(Yaml, EveryReaderGetsTextsBackAsTexts)
{
    // Among these are look-alikes of numbers, dates, booleans and null, characters that mean
    // something at the start of a scalar, spaces at either end, control characters, and line
    // separators that YAML treats as breaks. The long one has no space at which it could be
    // folded.
    ValueList texts{"",
                    " ",
                    "0123",
                    "123456",
                    "1e5",
                    "1:30",
                    "0o7",
                    "2024-01-02",
                    "yes",
                    "Null",
                    "~",
                    "=",
                    "<<",
                    "-",
                    "- a",
                    "a: b",
                    "a #b",
                    "#b",
                    "a:",
                    " a",
                    "a ",
                    "it's",
                    "\"q\"",
                    "*x",
                    "&x",
                    "!x",
                    "%x",
                    "@x",
                    "`x",
                    "[x",
                    "{x",
                    "|",
                    ">",
                    "?",
                    "...",
                    "---",
                    "a\nb\n",
                    "a\tb",
                    "\x07\x7f",
                    "é",
                    "\u0085",
                    "\u2028",
                    "\ufeff",
                    "😀",
                    "http://x/y?z#a",
                    "C:\\x",
                    std::string(2000, 'k')};
    ValueMap map;
    // Each text serves as a key too, since a colon or question mark can matter there in other
    // ways.
    for (const Value& text : texts)
        map.set(text, text);
    Value document = ValueMap{{"texts", texts}, {"map", map}};
    EXPECT_EQ(parse_yaml(to_yaml(document)), document);

    TemporaryFolder folder;
    write_file(folder.path() / "texts.yaml", to_yaml(document));
    write_file(folder.path() / "texts.json", to_json(document));
    // The JSON file is the reference for what Python finds in the YAML file. A failed assertion
    // gives a status other than 0, and so does a missing interpreter or yaml module.
    std::string program = "cd " + folder.path().string() +
                          " && /usr/bin/python3 -c 'import json, yaml; "
                          "assert yaml.safe_load(open(\"texts.yaml\")) == json.load(open(\"texts.json\"))'";
    EXPECT_EQ(std::system(program.c_str()), 0);
}

}
}
