/*
 * Holds the words of the expression language in tables that are built on the first call and handed
 * out by const reference, so such references stay good until the program ends. Function names
 * stand in two places: the documented ones with signature, example and arguments, and a longer
 * list that code_reader asks through is_known_function to tell a call from plain text. A function
 * added to the first must be added to the second too, or its call is not read as code.
 */
#include "editor/core/expression/catalogue.h"

#include "editor/core/texts/translation.h"

#include <QSet>

namespace tarvik::editor {

namespace {

// Shared by datetime_format and datetime_parse, the two entries that take a format.
constexpr const char* FORMAT_CODES =
    "https://docs.python.org/3/library/datetime.html#strftime-and-strptime-format-codes";

// Builds the arguments of functions that take one value and then named numbers. The first keeps
// its own type and stays required, as optional is false by default; each name behind it becomes an
// optional int. For datetime_add that makes eight: the datetime and seven units.
std::vector<FunctionArgument> with_optional(FunctionArgument first, std::initializer_list<const char*> names)
{
    std::vector<FunctionArgument> arguments{std::move(first)};
    for (const char* name : names)
        arguments.push_back({name, "int", true});
    return arguments;
}

}

// clang-format off
const std::vector<FunctionDoc>& FUNCTION_DOCS()
{
    using enum FunctionCategory;
    // Each entry follows the order of the fields in FunctionDoc, with a format_url only where
    // there is a format. An argument is required unless it has a third value, as the digits of
    // round have. min and max list two arguments though their sig goes on with "...", so the size
    // of args is not the most that a call may take.
    static const std::vector<FunctionDoc> docs = {
        {"str", GENERAL, "str(<object>)", "Convert object to string.", "str(123)", {{"object", "Any"}}},
        {"int", GENERAL, "int(<text>)", "Convert text to whole number.", "int('1000')", {{"text", "str"}}},
        {"float", GENERAL, "float(<text>)", "Convert text/number to decimal number.", "float('10.5')", {{"text", "str"}}},
        {"bool", GENERAL, "bool(<object>)", "Convert object to boolean (True/False).", "bool($VAR)", {{"object", "Any"}}},
        {"abs", MATH, "abs(<number>)", "Return the absolute value of a number.", "abs(-5)", {{"number", "int | float"}}},
        {"round", MATH, "round(<number>, <digits>)", "Round a number to the given number of decimal places.",
         "round(3.14159, 2)", {{"number", "int | float"}, {"digits", "int", true}}},
        {"min", MATH, "min(<a>, <b>, ...)", "Return the smallest of two or more values.", "min($A, $B)",
         {{"a", "Any"}, {"b", "Any"}}},
        {"max", MATH, "max(<a>, <b>, ...)", "Return the largest of two or more values.", "max($A, $B)",
         {{"a", "Any"}, {"b", "Any"}}},
        {"sum", MATH, "sum(<sequence>)", "Return the sum of all numbers in a sequence.", "sum([1, 2, 3])",
         {{"sequence", "list"}}},
        {"len", TEXT, "len(<sequence>)", "Return the number of items in a string, list, or other sequence.",
         "len($text)", {{"sequence", "str | list | dict"}}},
        {"datetime_format", DATE_TIME, "datetime_format(<datetime>, <format>)",
         "Formats a datetime or date object to a string using the specified format.",
         "datetime_format($START_TIME, '%Y-%m-%d %H:%M:%S')",
         {{"datetime", "datetime | date"}, {"format", "str"}}, FORMAT_CODES},
        {"datetime_parse", DATE_TIME, "datetime_parse(<text>, <format>)",
         "Parses a string into a datetime object using the specified format.",
         "datetime_parse('2023-01-01', '%Y-%m-%d')", {{"text", "str"}, {"format", "str"}}, FORMAT_CODES},
        {"datetime_add", DATE_TIME, "datetime_add(<datetime>, ...)",
         "Adds time intervals to a datetime or date object.", "datetime_add($START_TIME, days=5, months=1)",
         with_optional({"datetime", "datetime | date"},
                       {"days", "hours", "minutes", "seconds", "microseconds", "months", "years"})},
        {"datetime_set", DATE_TIME, "datetime_set(<datetime>, ...)",
         "Sets specific components of a datetime or date object (returns a new object). Time fields (hour, minute, "
         "second, microsecond) are only applicable to datetime.", "datetime_set($START_TIME, day=1, month=1)",
         with_optional({"datetime", "datetime | date"},
                       {"day", "hour", "minute", "second", "microsecond", "month", "year"})},
    };
    return docs;
}

// Names are spelled as they are typed, blank included: "not in" and "is not" are one entry each,
// though CodeReader takes them as two words in two turns.
const std::vector<WordDoc>& OPERATOR_DOCS()
{
    static const std::vector<WordDoc> docs = {
        {"+", "Adds numbers or concatenates sequences (strings, lists, tuples) depending on operand types"},
        {"-", "Subtracts numeric values"},
        {"*", "Multiplies numbers or repeats sequences a given number of times"},
        {"/", "Divides numbers, returning a float result"},
        {"//", "Performs floor division on numbers, discarding the fractional part"},
        {"%", "Returns the numeric remainder or formats strings using placeholders"},
        {"**", "Raises numbers to a power"},
        {"==", "True if values are equal (works for numbers, sequences, dicts, etc.)"},
        {"!=", "True if values are not equal"},
        {"<", "True if left operand is less than right (numeric or lexicographic for sequences)"},
        {">", "True if left operand is greater than right (numeric or lexicographic for sequences)"},
        {"<=", "True if left operand is less than or equal to right"},
        {">=", "True if left operand is greater than or equal to right"},
        {"and", "Logical AND: returns the first falsy operand or the last value if both are truthy"},
        {"or", "Logical OR: returns the first truthy operand or the last value if both are falsy"},
        {"not", "Logical NOT: returns False for truthy operands and True for falsy"},
        {"in", "True if an item is contained in a container"},
        {"not in", "True if an item is not contained in a container"},
        {"is", "True if both operands refer to the exact same object"},
        {"is not", "True if operands refer to different objects"},
    };
    return docs;
}

const std::vector<WordDoc>& CONSTANT_DOCS()
{
    // The first three have no third value and so go in by their name. A bare "now" is just a plain
    // word to code_reader, so its third value puts in datetime.datetime.now(), which read_call
    // accepts as a call on an allowed module. A bare "random" would fail too, as read_call wants a
    // call on that module.
    static const std::vector<WordDoc> docs = {
        {"True", "Boolean true value"},
        {"False", "Boolean false value"},
        {"None", "Null / no value"},
        {"now", "Current date and time", "datetime.datetime.now()"},
        {"timestamp", "Current Unix timestamp (seconds since 1970-01-01)", "int(datetime.datetime.now().timestamp())"},
        {"random", "Random integer between 0 and 1 000 000", "random.randint(0, 1000000)"},
    };
    return docs;
}

// Asked by read_call before it takes a name with brackets behind it as a call. Case counts, so
// "Len" is unknown. Math functions stand here by their bare names: "sqrt(2)" is found in this
// list, while "math.sqrt(2)" goes by its module.
bool is_known_function(QStringView name)
{
    static const QSet<QString> names = [] {
        // Each piece but the last must end in a blank, because the pieces are joined before they
        // are split: without it "frozenset" and "hash" would become one name, and both functions
        // would be unknown.
        const QStringList names = QString(
            "abs all any ascii bin bool bytearray bytes chr complex dict divmod enumerate filter float format frozenset "
            "hash hex int isinstance issubclass iter len list map max min next oct ord pow range repr reversed round set "
            "slice sorted str sum tuple zip ArithmeticError Exception IndexError KeyError LookupError TypeError ValueError "
            "acos acosh asin asinh atan atan2 atanh cbrt ceil comb copysign cos cosh degrees dist erf erfc exp exp2 expm1 "
            "fabs factorial floor fmod frexp fsum gamma gcd hypot isclose isfinite isinf isnan isqrt lcm ldexp lgamma log "
            "log10 log1p log2 modf nextafter perm prod radians remainder sin sinh sqrt tan tanh trunc ulp "
            "datetime_add datetime_format datetime_parse datetime_set sentence").split(' ');
        return QSet<QString>(names.begin(), names.end());
    }();
    return names.contains(name.toString());
}
// clang-format on

QString get_python_type_display_name(const std::string& type)
{
    // WrittenText is shown to users as "str". The type is passed on as one text, so "int | float"
    // is looked up as a whole.
    return T("PythonTypeNames", type == "WrittenText" ? "str" : type.c_str());
}

}
