/*
 * Checks records, structs whose record_type() lists their fields once for reading, checking,
 * printing, writing and describing them. The structs here each exercise some of those rules, such
 * as limits, secrets, renamed keys, base records and recursion. Most tests read JSON into a struct
 * and compare what is written back, or the problems reported. Two tests look at ValueMap and at
 * setting a single field instead.
 */
#include "tarvik/record/json_schema.h"
#include "tarvik/record/record.h"
#include "tarvik/record/yaml.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

// Pairs each enumerator with the text that stands for it in JSON, in messages and in the schema.
#define TEST_COLOURS(X) X(RED, "red") X(GREEN, "green")
TARVIK_ENUMERATION(Colour, TEST_COLOURS)

struct Door
{
    int width = 80;
    Colour colour = Colour::GREEN;
    std::optional<std::string> sign;

    // clang-format off
    static const RecordType& record_type()
    {
        static const RecordType type = RecordBuilder<Door>("Door")
            .field("width", &Door::width).min(1)
            .field("colour", &Door::colour)
            .field("sign", &Door::sign).alias("$sign").length(1, 5);
        return type;
    }
    // clang-format on
};

// RemembersGiven lets the writer leave out fields that the input did not have, when only_given
// asks for it.
struct House : RemembersGiven
{
    std::string owner;
    std::string pin = "0000";
    std::vector<Door> doors;
    // Although the integer type comes first, the text "5" must stay a text and not be turned into
    // a number.
    Mapping<std::variant<std::int64_t, double, bool, std::string>> notes;

    // clang-format off
    static const RecordType& record_type()
    {
        // A renamed key fills the field of its new name, so "landlord" also satisfies the required
        // owner. The computed door_count has no member behind it and is worked out from the
        // record.
        static const RecordType type = RecordBuilder<House>("House")
            .field("owner", &House::owner).required()
            .field("pin", &House::pin).secret().length(4, 4)
            .field("doors", &House::doors)
            .field("notes", &House::notes)
            .renamed("landlord", "owner", "'landlord' is deprecated")
            .computed("door_count", [](const House& house) { return Value(house.doors.size()); });
        return type;
    }
    // clang-format on
};

TEST(Record, ReadsNestedValuesAndWritesThemBack)
{
    auto house = from_json<House>(
        R"({"owner": "Ann", "doors": [{"colour": "red", "$sign": "in"}, {}], "notes": {"a": "5", "b": 5, "c": 2.5}})");
    EXPECT_EQ(house.doors.at(0).colour, Colour::RED);
    EXPECT_EQ(house.doors.at(1).width, 80);
    EXPECT_EQ(std::get<std::string>(*house.notes.find("a")), "5");
    // pin is left out because it was not given. The doors show their defaults all the same, since
    // Door does not derive from RemembersGiven. The alias "$sign" is understood on reading, but
    // the field is written under its own name.
    EXPECT_EQ(
        to_json(house, {.only_given = true}),
        R"({"owner": "Ann", "doors": [{"width": 80, "colour": "red", "sign": "in"}, )"
        R"({"width": 80, "colour": "green", "sign": null}], "notes": {"a": "5", "b": 5, "c": 2.5}, "door_count": 2})");
    // The written text holds "sign" and the computed door_count, so reading has to accept both.
    EXPECT_EQ(from_json<House>(to_json(house)), house);
}

TEST(Record, CollectsEveryProblemWithItsPathAndHidesSecrets)
{
    try {
        // Five things are wrong at once: no owner, a pin of five characters instead of four, a
        // width below 1, an unknown colour and a number in place of a door. Reading must go on
        // after the first of them.
        from_json<House>(R"({"pin": "98765", "doors": [{"width": 0}, {"colour": "blue"}, 3]})");
        // Without this the test would pass if nothing were thrown.
        FAIL();
    } catch (const ValueError& error) {
        EXPECT_THAT(error.message(), testing::HasSubstr("owner: is missing"));
        EXPECT_THAT(error.message(), testing::HasSubstr("doors[0].width: must be at least 1, not 0"));
        EXPECT_THAT(error.message(),
                    testing::HasSubstr("doors[1].colour: must be one of 'red', 'green', not 'blue'"));
        EXPECT_THAT(error.message(), testing::HasSubstr("doors[2]: must be a mapping"));
        // The pin breaks its length rule, but its value must not get into the message.
        EXPECT_THAT(error.message(), testing::Not(testing::HasSubstr("98765")));
    }
    EXPECT_THAT(printed(from_json<House>(R"({"owner": "Ann", "pin": "4711"})")),
                testing::Not(testing::HasSubstr("4711")));
}

struct Box
{
    int width = 1, height = 1, depth = 1;
    std::string label = "box";

    // clang-format off
    static const RecordType& record_type()
    {
        // required() and min(1) apply to all three members named in fields(), not to the label
        // before them. The order here, not that of the struct, is the order of the output.
        static const RecordType type = RecordBuilder<Box>("Box")
            .field("label", &Box::label)
            .fields(TARVIK_MEMBERS(Box, width, height, depth)).required().min(1);
        return type;
    }
    // clang-format on
};

TEST(Record, SpeaksOfSeveralFieldsAtOnce)
{
    EXPECT_EQ(to_json(from_json<Box>(R"({"width": 2, "height": 3, "depth": 4})")),
              R"({"label": "box", "width": 2, "height": 3, "depth": 4})");
    try {
        from_json<Box>(R"({"width": 0, "height": 3})");
        FAIL();
    } catch (const ValidationError& error) {
        EXPECT_EQ(error.problems().size(), 2u)
            << "width is too small, depth is missing; label has its default";
    }
}

struct Tenant
{
    std::string name;

    // clang-format off
    static const RecordType& record_type()
    {
        static const RecordType type = RecordBuilder<Tenant>("Tenant")
            .field("name", &Tenant::name)
            .renamed("lodger", "name", "'lodger' is deprecated");
        return type;
    }
    // clang-format on
};

struct LetHouse : House, Tenant
{
    static const RecordType& record_type()
    {
        // Both bases bring their fields and their renamed keys, so this type adds none of its own.
        static const RecordType type = RecordBuilder<LetHouse>("LetHouse").base<House>().base<Tenant>();
        return type;
    }
};

TEST(Record, TakesOverTheRenamedKeysOfEachBase)
{
    auto house = from_json<LetHouse>(R"({"landlord": "Ann", "lodger": "Ben"})");
    EXPECT_EQ(house.owner, "Ann");
    EXPECT_EQ(house.name, "Ben");
}

struct Tally
{
    int seen = 0, done = 0;

    // clang-format off
    static const RecordType& record_type()
    {
        // The check runs in the middle of set() and changes another field of the same record.
        static const RecordType type = RecordBuilder<Tally>("Tally")
            .field("seen", &Tally::seen).check([](const int&, Problems&) { ++shared.done; }) // as another thread would
            .field("done", &Tally::done);
        return type;
    }
    // clang-format on
    static Tally shared;
};
// Defined out here because a class cannot hold a static member of its own type by value before it
// is complete.
Tally Tally::shared;

TEST(Record, SettingAFieldLeavesWhatOthersCountMeanwhile)
{
    const RecordType& type = Tally::record_type();
    // If set() changed a copy of the whole record and wrote it back, done would return to 0. It
    // must stay 1, which also shows that the check ran once.
    type.set(&Tally::shared, *type.field("seen"), 5);
    EXPECT_EQ(to_json(Tally::shared), R"({"seen": 5, "done": 1})");
}

struct Letter
{
    Bytes scan;
    static const RecordType& record_type();
};
// Supplies the record_type() that Letter only declares.
TARVIK_PLAIN_RECORD(Letter, scan)

TEST(Record, HoldsBytes)
{
    // Seven bytes, among them a zero, both kinds of quotes and one that is not ASCII. In base64
    // they form the groups AFBO, Ryci and /w==, the last one padded for the single byte left over.
    const Letter letter{{0, 'P', 'N', 'G', '\'', '"', 0xFF}};
    EXPECT_EQ(printed(letter), R"(Letter(scan=b'\x00PNG\'"\xff'))");
    EXPECT_EQ(to_json(letter), R"({"scan": "AFBORyci/w=="})");
    EXPECT_TRUE(from_json<Letter>(to_json(letter)) == letter);
    EXPECT_TRUE(from_value<Letter>(parse_yaml(to_yaml(to_value(letter)))) == letter);
    // Line breaks and indentation within the base64 text do not count.
    EXPECT_EQ(parse_yaml("!!binary |\n  AFBO\n  Ryci/w==\n"), Value(letter.scan));
    EXPECT_THROW(from_json<Letter>(R"({"scan": "?"})"), ValidationError);
}

TEST(ValueMap, FindsItsKeysHoweverManyThereAre)
{
    ValueMap map;
    for (int i = 0; i < 1000; ++i) {
        map.set(i, i);
        map["key " + std::to_string(i)] = i;
    }
    map.set(500.0, "replaced");
    map.erase("key 7");
    // 1000 numbers and 1000 texts make 2000 entries; 500.0 only replaces the value of 500, and one
    // key is erased.
    EXPECT_EQ(map.size(), 1999u);
    EXPECT_EQ(*map.find_key(500), Value("replaced"));
    EXPECT_FALSE(map.contains("key 7"));
    // This key was added after the erased one and must still be found.
    EXPECT_EQ(map["key 999"], Value(999));
    map["key 7"] = 7;
    EXPECT_EQ(map.size(), 2000u);
    EXPECT_EQ(*std::as_const(map).find("key 7"), Value(7));
    // A key that was erased and set again goes to the end, not to its old place.
    EXPECT_EQ(std::prev(map.end())->first, Value("key 7"));
}

struct Branch
{
    std::optional<Colour> colour;
    std::vector<Branch> branches;

    // clang-format off
    static const RecordType& record_type()
    {
        // The type refers to itself through branches. Asking for Branch::record_type() again while
        // this static is being initialised would be undefined behaviour, so the nested type may
        // only be looked up later.
        static const RecordType type = RecordBuilder<Branch>("Branch")
            .fields(TARVIK_MEMBERS(Branch, colour, branches));
        return type;
    }
    // clang-format on
};

TEST(Record, DescribesItselfAsJsonSchema)
{
    // The outer type is written in full and once more under $defs, where the references point, so
    // the recursion ends. An optional field allows null besides its own type.
    EXPECT_EQ(json_schema(Branch::record_type()), parse_json(R"({
        "title": "Branch", "type": "object", "properties": {
            "colour": {"anyOf": [{"enum": ["red", "green"]}, {"type": "null"}]},
            "branches": {"type": "array", "items": {"$ref": "#/$defs/Branch"}}},
        "$defs": {"Branch": {"title": "Branch", "type": "object", "properties": {
            "colour": {"anyOf": [{"enum": ["red", "green"]}, {"type": "null"}]},
            "branches": {"type": "array", "items": {"$ref": "#/$defs/Branch"}}}}}})"));
}

}
}
