/*
 * Turns YAML text into a Value and a Value into YAML text. For reading, the text is parsed twice:
 * a first pass over the parser's events refuses a second document, then the library builds its
 * node tree, which Reader walks recursively within limits on depth and number of values. Writer
 * appends to a single string, and its methods rely on where the last one stopped: behind a key or
 * dash, or at the start of a line. Errors in the text come out as a ValueError with line and
 * column, kinds without a YAML form as a TypeError.
 */
#include "tarvik/record/yaml.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/record/record.h"
#include "tarvik/record/yaml_scalar.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <sstream>
#include <utility>
#include <yaml-cpp/eventhandler.h>
#include <yaml-cpp/yaml.h>

namespace tarvik {

namespace {

constexpr int MAX_DEPTH = 200;
constexpr int MAX_NODES = 1'000'000; // nine lines of aliases to aliases can stand for billions of values
constexpr std::size_t LONGEST_SIMPLE_KEY = 1000; // readers look no further for the colon
constexpr std::string_view STANDARD_TAG = "tag:yaml.org,2002:";

// The library counts lines and columns from 0, people from 1.
[[noreturn]] void fail(const std::string& what, const YAML::Mark& mark)
{
    throw ValueError(
        fmt::format("No valid YAML: {} (line {}, column {}).", what, mark.line + 1, mark.column + 1));
}

// Refuses what follows the first document. The library itself reads on for ever where that is a comma.
class OneDocument final : public YAML::EventHandler
{
public:
    // Keeps a view only, so the text must outlive the check.
    explicit OneDocument(std::string_view text) : text_(text) {}

    void OnDocumentStart(const YAML::Mark& mark) override
    {
        // The mark may lie at the very end of the text, so the place is checked before the
        // character is read.
        auto place = static_cast<std::size_t>(mark.pos);
        if (place < text_.size() && text_[place] == ',')
            fail("a comma stands where nothing is left to separate", mark);
        // Stores true and returns the old value: false for the first document, true for the
        // second, which fails.
        if (std::exchange(has_begun_, true))
            fail("there is a second document", mark);
    }
    // The handler interface demands these methods, but only the start of a document matters here.
    // Faulty syntax inside one still ends the pass, as an exception from the parser.
    void OnDocumentEnd() override {}
    void OnNull(const YAML::Mark&, YAML::anchor_t) override {}
    void OnAlias(const YAML::Mark&, YAML::anchor_t) override {}
    void OnScalar(const YAML::Mark&, const std::string&, YAML::anchor_t, const std::string&) override {}
    void OnSequenceStart(const YAML::Mark&, const std::string&, YAML::anchor_t,
                         YAML::EmitterStyle::value) override
    {
    }
    void OnSequenceEnd() override {}
    void OnMapStart(const YAML::Mark&, const std::string&, YAML::anchor_t, YAML::EmitterStyle::value) override
    {
    }
    void OnMapEnd() override {}

private:
    std::string_view text_;
    bool has_begun_ = false;
};

class Reader
{
public:
    // An anchored node is visited and counted again for each alias to it, so the limit applies to
    // the values produced and not to the length of the text. The count lasts as long as the
    // Reader, which therefore serves one document.
    Value read(const YAML::Node& node, int depth = 0)
    {
        if (depth > MAX_DEPTH)
            fail("the values are nested too deeply", node.Mark());
        if (++nodes_ > MAX_NODES)
            fail("the aliases stand for too many values", node.Mark());
        switch (node.Type()) {
        case YAML::NodeType::Scalar:
            return scalar(node);
        case YAML::NodeType::Sequence:
            return list(node, depth);
        case YAML::NodeType::Map:
            return map(node, depth);
        // An empty document or an entry without a value arrives here and becomes null.
        default:
            return {};
        }
    }

private:
    static Value scalar(const YAML::Node& node)
    {
        const std::string& text = node.Scalar();
        std::string tag = node.Tag();
        // The library gives quoted scalars the tag "!" and plain ones "?". So "12" in quotes stays
        // a text, while a bare 12 goes on to be interpreted.
        if (tag == "!")
            return text;
        Value value;
        try {
            value = yaml::plain_scalar(text);
        } catch (const ValueError&) {
            // The exception caught here knows no position; the node supplies it.
            fail("there is no such date or time", node.Mark());
        }
        return tag.empty() || tag == "?" ? value : tagged(node, tag, text, std::move(value));
    }

    static Value tagged(const YAML::Node& node, std::string_view tag, const std::string& text, Value value)
    {
        // A tag from elsewhere leaves the type empty, which matches nothing below and is refused.
        std::string_view type = tag.starts_with(STANDARD_TAG) ? tag.substr(STANDARD_TAG.size()) : "";
        if (type == "str")
            return text;
        if (type == "binary")
            return binary(node, text);
        // An integer is a fine float: !!float 1 gives 1.0. The other way round, !!int 1.5 is
        // refused.
        if (type == "float" && value.is(Value::Kind::integer))
            return value.as_number();
        bool fits =
            (type == "int" && value.is(Value::Kind::integer)) ||
            (type == "float" && value.is(Value::Kind::real)) ||
            (type == "bool" && value.is(Value::Kind::boolean)) || (type == "null" && value.is_null()) ||
            (type == "timestamp" && (value.is(Value::Kind::date) || value.is(Value::Kind::date_time)));
        if (!fits)
            fail("a value does not fit its tag, or the tag is unknown", node.Mark());
        return value;
    }

    static Value binary(const YAML::Node& node, const std::string& text)
    {
        try {
            // Base64 that runs over several lines of a plain or quoted scalar arrives with a space
            // at each line break.
            return from_base64(replace_all(text, " ", ""));
        } catch (const ValueError&) {
            fail("the content of !!binary is not Base64", node.Mark());
        }
    }

    Value list(const YAML::Node& node, int depth)
    {
        if (node.Tag() != std::string(STANDARD_TAG) + "python/tuple") // as Python writes its tuples
            check_tag(node, "seq");
        ValueList list;
        for (const YAML::Node& item : node)
            list.push_back(read(item, depth + 1));
        return list;
    }

    Value map(const YAML::Node& node, int depth)
    {
        check_tag(node, "map");
        ValueMap merged;
        std::vector<ValueEntry> own;
        for (const auto& entry : node) {
            const YAML::Node& key = entry.first;
            // Only an unquoted << merges; in quotes it is a key like any other.
            if (key.IsScalar() && key.Tag() != "!" && key.Scalar() == "<<")
                merge(entry.second, merged, depth);
            else
                own.emplace_back(read(key, depth + 1), read(entry.second, depth + 1));
        }
        // The merged entries go first, because ValueMap lets the last of equal keys win. With a:
        // 1, b: 2 merged and b: 3 written here, the result is a: 1, b: 3. Merged keys also lead
        // the order, wherever the << stood.
        own.insert(own.begin(), merged.begin(), merged.end());
        return ValueMap(std::move(own));
    }

    // Of several mappings the first that has a key counts.
    void merge(const YAML::Node& node, ValueMap& merged, int depth)
    {
        Value value = read(node, depth + 1);
        // A single mapping is treated as a list of one. An empty list merges nothing.
        for (const Value& source : value.is_list() ? value.as_list() : ValueList{value}) {
            if (!source.is_map())
                fail("'<<' needs a mapping or a list of mappings", node.Mark());
            for (const auto& [key, content] : source.as_map())
                if (!merged.find_key(key))
                    merged.set(key, content);
        }
    }

    static void check_tag(const YAML::Node& node, std::string_view type)
    {
        // No tag, "?" and "!" all leave the type to the shape of the node, so they pass.
        std::string tag = node.Tag();
        if (!tag.empty() && tag != "?" && tag != "!" && tag != std::string(STANDARD_TAG) + std::string(type))
            fail("the tag of a list or mapping is unknown", node.Mark());
    }

    int nodes_ = 0;
};

class Writer
{
public:
    explicit Writer(const YamlStyle& style) : style_(style) {}

    // Behind "key:" or "-": scalars follow on the line, entries on new ones.
    void write(const Value& given, int indent, bool in_list)
    {
        // Records and members are turned into data one level at a time; what they contain is
        // converted when the recursion reaches it. The copy must live until the entries are
        // written, since map() keeps pointers into it.
        Value value = plain_data(given);
        if (value.is_map() && !value.as_map().empty())
            map(value.as_map(), indent, in_list);
        else if (value.is_list() && !value.as_list().empty())
            list(value.as_list(), indent, in_list);
        else
            out += (out.empty() ? "" : " ") + scalar(value) + "\n";
    }

    std::string out;

private:
    static Value plain_data(const Value& value)
    {
        if (auto* record = value.get_if<AnyRecord>())
            return record->type->write(record->object.get(), {.json = true});
        if (auto* member = value.get_if<AnyMember>())
            return member->value();
        return value;
    }

    static std::string scalar(const Value& value)
    {
        switch (value.kind()) {
        case Value::Kind::null:
            return "null";
        case Value::Kind::boolean:
            return value.as_bool() ? "true" : "false";
        case Value::Kind::integer:
            return std::to_string(value.as_integer());
        case Value::Kind::real:
            return real(value.as_number());
        case Value::Kind::text:
            return yaml::written_text(value.as_text());
        case Value::Kind::bytes:
            // With the tag, tagged() reads this back as bytes; without it the result would be a
            // text.
            return "!!binary '" + to_base64(value.as_bytes()) + "'";
        case Value::Kind::secret:
            // The secret itself is not written, so reading the text back yields the placeholder.
            return Secret::SERIALIZER_PLACEHOLDER;
        case Value::Kind::time_zone:
            return yaml::written_text(value.get_if<TimeZone>()->name);
        case Value::Kind::date:
            return iso_text(*value.get_if<Date>());
        case Value::Kind::date_time:
            return iso_text(*value.get_if<DateTime>());
        case Value::Kind::duration:
            return iso_text(*value.get_if<Duration>());
        case Value::Kind::decimal:
            return value.get_if<Decimal>()->text();
        case Value::Kind::list:
            return "[]";
        case Value::Kind::map:
            return "{}";
        // Mostly opaque objects; write() and key() have replaced records and members by their data
        // before.
        default:
            throw TypeError("This object has no YAML form.");
        }
    }

    static std::string real(double number)
    {
        // YAML has its own spelling for these three values.
        if (!std::isfinite(number))
            return std::isnan(number) ? ".nan" : number < 0 ? "-.inf" : ".inf";
        std::string text = printed(number);
        auto exponent = text.find('e');
        // For example 1e+20 becomes 1.0e+20.
        if (exponent != text.npos && text.find('.') == text.npos)
            text.insert(exponent, ".0"); // without the point it would be a text
        return text;
    }

    // Only the first entry inside a list follows its dash on the same line. {a: 1, b: 2} in a list
    // at indent 0 is written with indent 2: "- a: 1", then "b: 2" behind two spaces, so both keys
    // stand in the same column.
    void start_entry(int indent, bool& on_the_line)
    {
        if (on_the_line)
            out += ' ';
        else
            out += std::string(static_cast<std::size_t>(indent), ' ');
        on_the_line = false;
    }

    void map(const ValueMap& map, int indent, bool in_list)
    {
        // Sorting moves pointers, which spares copying the entries and leaves the given map in its
        // order.
        std::vector<const ValueEntry*> entries;
        for (const ValueEntry& entry : map)
            entries.push_back(&entry);
        if (style_.sort_keys)
            std::ranges::stable_sort(entries, {}, [](const ValueEntry* entry) {
                // Other keys sort by their printed form, so 10 comes before 9. Being stable, the
                // sort keeps 1 and "1" in the order they had.
                return entry->first.is_text() ? entry->first.as_text() : printed(entry->first);
            });
        bool on_the_line = in_list;
        // Ends the line of the key this mapping belongs to. At the top of the document there is
        // none.
        if (!in_list && !out.empty())
            out += '\n';
        for (const ValueEntry* entry : entries) {
            start_entry(indent, on_the_line);
            key(entry->first, indent);
            // A list under a key has its dashes in the column of the key, which YAML allows; a
            // mapping must be indented further, or its keys would join the outer one.
            write(entry->second, entry->second.is_list() ? indent : indent + 2, false);
        }
    }

    void key(const Value& key, int indent)
    {
        if (key.is_map() || key.is_list())
            throw TypeError("A mapping that has lists or mappings as keys cannot be written as YAML.");
        std::string text = scalar(plain_data(key));
        // Too long a key takes the explicit form: "? " and the key on one line, then the colon on
        // the next in the same column. The length counts quotes and escapes as written.
        if (text.size() > LONGEST_SIMPLE_KEY)
            text = "? " + text + "\n" + std::string(static_cast<std::size_t>(indent), ' ');
        out += text + ":";
    }

    void list(const ValueList& list, int indent, bool in_list)
    {
        bool on_the_line = in_list;
        if (!in_list && !out.empty())
            out += '\n';
        for (const Value& item : list) {
            start_entry(indent, on_the_line);
            out += '-';
            // Two columns further is where the content behind "- " begins. [[1, 2]] thus becomes
            // "- - 1" and below it "  - 2".
            write(item, indent + 2, true);
        }
    }

    YamlStyle style_;
};

}

Value parse_yaml(std::string_view text)
{
    const std::string copy(text);
    YAML::Node document;
    try {
        OneDocument check(text);
        std::istringstream input(copy);
        for (YAML::Parser parser(input); parser.HandleNextDocument(check);)
            ;
        document = YAML::Load(copy);
    } catch (const YAML::ParserException& error) {
        // Keeps the library's message up to its first colon and adds the position in the same form
        // as the other errors.
        fail(error.msg.substr(0, error.msg.find(':')), error.mark);
    }
    // Stands outside the try block: the Reader reports its own errors with their positions.
    return Reader().read(document);
}

std::string to_yaml(const Value& value, const YamlStyle& style)
{
    Writer writer(style);
    writer.write(value, 0, false);
    // A member is not moved on return by itself, so this spares a copy of the whole text.
    return std::move(writer.out);
}

}
