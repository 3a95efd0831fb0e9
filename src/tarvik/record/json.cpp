/*
 * Turns JSON text into Value trees and Value trees back into JSON text. Parser descends
 * recursively from document() through value(), with one shared read position that each step moves
 * forward, and its errors are reported at that position. Writer walks a value the same way and
 * appends to one output string, with JsonStyle deciding blanks, line breaks, escapes and key
 * order. Both accept more than strict JSON: NaN and the infinities are written as bare words and
 * read back, and whole numbers too long for int64 pass through as decimals.
 */
#include "tarvik/record/json.h"

#include "tarvik/base/ascii.h"
#include "tarvik/base/content_limit.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/text.h"
#include "tarvik/record/long_integer.h"
#include "tarvik/record/record.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fmt/format.h>

namespace tarvik {

namespace {

// Each level of nesting costs stack frames in value() and in map() or list(), so deep input must
// end in an error before the stack does. The outermost value has depth 0, and depth 500 is still
// accepted.
constexpr int MAX_DEPTH = 500;

// at_ is the place of the next unread byte. The parser keeps views, so the text and the subject
// must outlive it.
class Parser
{
public:
    Parser(std::string_view text, std::string_view subject) : text_(text), subject_(subject) {}

    // Blanks may follow the value but nothing else, so "1 2" fails at the 2.
    Value document()
    {
        Value value = this->value(0);
        skip_space();
        if (at_ != text_.size())
            fail("there is more text behind the end");
        return value;
    }

private:
    [[noreturn]] void fail(const std::string& what) const
    {
        auto before = text_.substr(0, std::min(at_, text_.size()));
        auto line = std::ranges::count(before, '\n') + 1;
        auto start = before.rfind('\n');
        auto column = before.size() - (start == before.npos ? 0 : start + 1) + 1;
        throw ValueError(
            fmt::format("{}: {} (line {}, column {}).",
                        subject_.empty() ? "No valid JSON" : fmt::format("{} is no valid JSON", subject_),
                        what, line, column));
    }

    void skip_space()
    {
        while (at_ < text_.size() &&
               (text_[at_] == ' ' || text_[at_] == '\n' || text_[at_] == '\t' || text_[at_] == '\r'))
            ++at_;
    }

    // Skips blanks and returns the next byte without consuming it. It fails at the end of the
    // text, so take() and expect() also throw there instead of returning false.
    char peek()
    {
        skip_space();
        if (at_ == text_.size())
            fail("the text ends too early");
        return text_[at_];
    }

    bool take(char c)
    {
        if (peek() != c)
            return false;
        ++at_;
        return true;
    }

    void expect(char c)
    {
        if (!take(c))
            fail(fmt::format("'{}' is missing", c));
    }

    // Skips no blanks, so value() calls peek() first. Only the beginning is compared: "nullx"
    // reads as null, and the x left over makes the caller fail.
    bool take_word(std::string_view word)
    {
        if (!text_.substr(at_).starts_with(word))
            return false;
        at_ += word.size();
        return true;
    }

    Value value(int depth)
    {
        if (depth > MAX_DEPTH)
            fail("the values are nested too deeply");
        // The counter runs over the whole document, so "[1,2]" counts three values. It is checked
        // before the value is read, which stops the growth early.
        if (!ContentLimit::allows(++values_ * sizeof(Value))) // many are shorter in the text
            fail(ContentLimit::REASON);
        switch (char c = peek()) {
        case '{':
            return map(depth);
        case '[':
            return list(depth);
        case '"':
            return Value(string());
        default:
            if (take_word("null"))
                return {};
            if (take_word("true"))
                return Value(true);
            if (take_word("false"))
                return Value(false);
            if (take_word("NaN"))
                return Value(std::nan(""));
            if (take_word("Infinity"))
                return Value(HUGE_VAL);
            // Must be tried before the number branch, which would also take the minus sign and
            // then fail on the word.
            if (take_word("-Infinity"))
                return Value(-HUGE_VAL);
            if (c == '-' || ascii::is_digit(c))
                return number();
            fail("a value is missing");
        }
    }

    Value map(int depth)
    {
        expect('{');
        // Entries are collected in text order, repeated keys included, and handed to ValueMap in
        // one go.
        std::vector<ValueEntry> entries;
        if (take('}'))
            return ValueMap();
        do {
            // string() steps over the opening quote without looking at it, so the quote must be
            // confirmed here. This also refuses a comma before the closing brace.
            if (peek() != '"')
                fail("a key in double quotes is missing");
            Value key(string());
            expect(':');
            entries.emplace_back(std::move(key), value(depth + 1));
        } while (take(','));
        expect('}');
        return ValueMap(std::move(entries));
    }

    Value list(int depth)
    {
        expect('[');
        ValueList list;
        if (take(']'))
            return list;
        do {
            // After a comma a value must follow, so "[1,]" fails inside value().
            list.push_back(value(depth + 1));
        } while (take(','));
        expect(']');
        return list;
    }

    // Takes the longest run of characters that can occur in a number and tries int64, then
    // Decimal, then double. The whole run must be used up, so "1-2" fails rather than being read
    // as 1.
    Value number()
    {
        auto end = text_.find_first_not_of("+-0123456789.eE", at_);
        std::string_view digits = text_.substr(at_, end == text_.npos ? end : end - at_);
        const char* last = digits.data() + digits.size();
        if (digits.find_first_of(".eE") == digits.npos) {
            std::int64_t whole = 0;
            auto [stop, error] = std::from_chars(digits.data(), last, whole);
            if (error == std::errc() && stop == last) {
                at_ += digits.size();
                return Value(whole);
            }
            // from_chars still moves stop behind all the digits when the number is too large, so
            // stop == last shows that the run is a whole number. 9223372036854775807 remains an
            // int64, and 9223372036854775808 becomes a Decimal.
            if (error == std::errc::result_out_of_range && stop == last) {
                at_ += digits.size();
                return Value(Decimal(digits)); // exact, however long
            }
        }
        double real = 0;
        auto [stop, error] = std::from_chars(digits.data(), last, real);
        // A number outside the range of double, such as 1e400, also ends here.
        if (error != std::errc() || stop != last)
            fail("a number cannot be read");
        at_ += digits.size();
        return Value(real);
    }

    std::uint32_t four_digits()
    {
        std::uint32_t unit = 0;
        std::string_view digits = text_.substr(at_, 4);
        auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
        // from_chars stops quietly at the first character that is no hexadecimal digit, and the
        // text may end within the four, so both length and stop are checked.
        if (digits.size() != 4 || error != std::errc() || stop != digits.data() + 4)
            fail("an escape \\u needs four hexadecimal digits");
        at_ += 4;
        return unit;
    }

    // Expects at_ on the opening quote and leaves it behind the closing one. Stretches without
    // quotes or backslashes are copied whole, and only escapes are handled singly.
    std::string string()
    {
        ++at_;
        std::string result;
        for (;;) {
            auto stop = text_.find_first_of("\"\\", at_);
            if (stop == text_.npos) {
                // Moves to the end so that the error names the place where the quote was expected.
                at_ = text_.size();
                fail("a text has no end");
            }
            result += text_.substr(at_, stop - at_);
            at_ = stop + 1;
            if (text_[stop] == '"')
                return result;
            // The text may end right after a backslash, and the switch would then read past it.
            if (at_ == text_.size())
                fail("a text has no end");
            switch (char c = text_[at_++]) {
            case 'n':
                result += '\n';
                break;
            case 't':
                result += '\t';
                break;
            case 'r':
                result += '\r';
                break;
            case 'b':
                result += '\b';
                break;
            case 'f':
                result += '\f';
                break;
            case '"':
            case '\\':
            case '/':
                result += c;
                break;
            case 'u': {
                char32_t point = four_digits();
                if (point >= 0xD800 && point < 0xDC00 && text_.substr(at_).starts_with("\\u")) {
                    // If the second escape is no low half, reading returns to its backslash and
                    // the next turn of the loop decodes it by itself.
                    std::size_t back = at_;
                    at_ += 2;
                    std::uint32_t low = four_digits();
                    if (low >= 0xDC00 && low < 0xE000)
                        point = 0x10000 + ((point - 0xD800) << 10) + (low - 0xDC00);
                    else
                        at_ = back;
                }
                // A half without its partner has no UTF-8 form and becomes the replacement
                // character U+FFFD.
                append_utf8(result, point >= 0xD800 && point < 0xE000 ? 0xFFFD : point);
                break;
            }
            default:
                // Steps back so that the error points at the unknown letter and not behind it.
                --at_;
                fail("an escape is unknown");
            }
        }
    }

    std::string_view text_, subject_;
    std::size_t at_ = 0;
    std::uint64_t values_ = 0;
};

// Builds the text in out, which to_json moves away at the end, so a writer serves one document.
class Writer
{
public:
    explicit Writer(const JsonStyle& style) : style_(style) {}

    void write(const Value& value, int depth)
    {
        switch (value.kind()) {
        case Value::Kind::null:
            out += "null";
            break;
        case Value::Kind::boolean:
            out += value.as_bool() ? "true" : "false";
            break;
        case Value::Kind::integer:
            out += std::to_string(value.as_integer());
            break;
        case Value::Kind::real:
            real(value.as_number());
            break;
        case Value::Kind::text:
            string(value.as_text());
            break;
        case Value::Kind::bytes:
            string(to_base64(value.as_bytes()));
            break;
        case Value::Kind::secret:
            string(Secret::SERIALIZER_PLACEHOLDER);
            break;
        case Value::Kind::time_zone:
            string(value.get_if<TimeZone>()->name);
            break;
        case Value::Kind::date:
            string(iso_text(*value.get_if<Date>()));
            break;
        case Value::Kind::date_time:
            string(iso_text(*value.get_if<DateTime>()));
            break;
        case Value::Kind::duration:
            string(iso_text(*value.get_if<Duration>()));
            break;
        case Value::Kind::decimal:
            decimal(*value.get_if<Decimal>());
            break;
        case Value::Kind::list:
            items(value.as_list(), '[', ']', depth, [&](const Value& item) { write(item, depth + 1); });
            break;
        case Value::Kind::map:
            map(value.as_map(), depth);
            break;
        case Value::Kind::record: {
            auto* record = value.get_if<AnyRecord>();
            // The record's type turns it into a plain value, which is written in its place; the
            // depth stays the same because no level is added.
            write(record->type->write(record->object.get(), {.json = true}), depth);
            break;
        }
        case Value::Kind::member:
            write(value.get_if<AnyMember>()->value(), depth);
            break;
        case Value::Kind::opaque:
            throw TypeError("This object has no JSON form.");
        }
    }

    std::string out;

private:
    void real(double number)
    {
        out += std::isnan(number)   ? "NaN"
               : std::isinf(number) ? (number < 0 ? "-Infinity" : "Infinity")
                                    : printed(number);
    }

    // Long whole numbers stay bare, and the parser reads them back exactly as decimals. Other
    // decimals are quoted, including short whole ones, so their digits do not pass through a
    // double in a reader.
    void decimal(const Decimal& number)
    {
        if (is_long_integer(number))
            out += number.text();
        else
            string(number.text());
    }

    void string(std::string_view text)
    {
        out += '"';
        // Invalid UTF-8 is dealt with first, because escape_point trusts the lead byte to tell the
        // length of a character.
        std::string valid = valid_utf8(text);
        for (std::size_t i = 0; i < valid.size(); ++i) {
            // char may be signed, and bytes from 0x80 on would then be negative and pass the test
            // for control characters.
            unsigned char c = static_cast<unsigned char>(valid[i]);
            if (c == '"' || c == '\\')
                out.append({'\\', valid[i]});
            else if (c == '\n')
                out += "\\n";
            else if (c == '\r')
                out += "\\r";
            else if (c == '\t')
                out += "\\t";
            else if (c == '\b')
                out += "\\b";
            else if (c == '\f')
                out += "\\f";
            else if (c < 0x20)
                out += fmt::format("\\u{:04x}", c);
            else if (c < 0x80 || !style_.ascii)
                out += valid[i];
            else
                i += escape_point(std::string_view(valid).substr(i)) - 1;
        }
        out += '"';
    }

    std::size_t escape_point(std::string_view text)
    {
        auto lead = static_cast<unsigned char>(text[0]);
        std::size_t size = lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : 4;
        auto point = static_cast<std::uint32_t>(to_code_points(text.substr(0, size))[0]);
        if (point >= 0x10000)
            out += fmt::format("\\u{:04x}\\u{:04x}", 0xD800 + ((point - 0x10000) >> 10),
                               0xDC00 + (point & 0x3FF));
        else
            out += fmt::format("\\u{:04x}", point);
        return size;
    }

    void map(const ValueMap& map, int depth)
    {
        // Only the key texts are copied; the values are pointers into the map, which outlives this
        // call.
        std::vector<std::pair<std::string, const Value*>> entries;
        for (const auto& [key, value] : map)
            entries.emplace_back(key_text(key), &value);
        // Sorting goes by the bytes of the key text. It is stable, so keys that end up with the
        // same text, such as the integer 1 and the text "1", keep their order.
        if (style_.sort_keys)
            std::ranges::stable_sort(entries, {}, &std::pair<std::string, const Value*>::first);
        items(entries, '{', '}', depth, [&](const auto& entry) {
            string(entry.first);
            out += style_.compact ? ":" : ": ";
            write(*entry.second, depth + 1);
        });
    }

    // JSON keys must be texts, so other keys take their JSON form in the default style. A form
    // that is already quoted loses its quotes here, because string() adds them again.
    static std::string key_text(const Value& key)
    {
        if (key.is_text())
            return key.as_text();
        std::string form = to_json(key);
        return form.starts_with('"') ? form.substr(1, form.size() - 2) : form;
    }

    // Shared by lists and maps. An empty one is written as "[]" or "{}" without a line break, and
    // the blank after a comma is dropped when a line break follows it.
    template <class Items>
    void items(const Items& items, char open, char close, int depth, auto write_item)
    {
        out += open;
        bool first = true;
        for (const auto& item : items) {
            if (!first)
                out += style_.compact || style_.indent >= 0 ? "," : ", ";
            first = false;
            new_line(depth + 1);
            write_item(item);
        }
        if (!first)
            new_line(depth);
        out += close;
    }

    void new_line(int depth)
    {
        // An indent of 0 still breaks lines; a negative one keeps everything on one line.
        if (style_.indent >= 0)
            out += '\n' + std::string(static_cast<std::size_t>(style_.indent * depth), ' ');
    }

    JsonStyle style_;
};

}

Value parse_json(std::string_view text, std::string_view subject)
{
    return Parser(text, subject).document();
}

std::string to_json(const Value& value, const JsonStyle& style)
{
    Writer writer(style);
    writer.write(value, 0);
    // out is a member and not a local variable, so without the move the whole text would be
    // copied.
    return std::move(writer.out);
}

}
