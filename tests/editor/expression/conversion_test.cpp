#include "editor/core/expression/conversion.h"
#include "editor/core/expression/string_literal.h"
#include "editor/core/expression/tokens.h"

#include <gmock/gmock.h>

#include <random>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;

struct Case
{
    QString from, to;
};

TEST(Expression, IsMadeOfTokens)
{
    using enum TokenType;
    auto kinds = [](const char* text) {
        std::vector<std::pair<TokenType, std::string>> kinds;
        for (const Token& token : tokenize(text))
            kinds.emplace_back(token.type, token.value.toStdString());
        return kinds;
    };
    auto is = [](TokenType type, const char* value) { return testing::Pair(type, value); };
    EXPECT_THAT(kinds(""), ElementsAre());
    EXPECT_THAT(kinds("$order.items[0]"),
                ElementsAre(is(IDENTIFIER, "$order"), is(DOT, "."), is(IDENTIFIER, "items"),
                            is(L_BRACKET, "["), is(NUMBER, "0"), is(R_BRACKET, "]")));
    EXPECT_THAT(kinds("1.5.3 1e5"), ElementsAre(is(NUMBER, "1.5"), is(DOT, "."), is(NUMBER, "3"), is(WS, " "),
                                                is(NUMBER, "1"), is(IDENTIFIER, "e5")));
    EXPECT_THAT(kinds("$$x"), ElementsAre(is(UNKNOWN, "$"), is(IDENTIFIER, "$x")));
    EXPECT_THAT(kinds("r$x ar$x"),
                ElementsAre(is(IDENTIFIER, "r$x"), is(WS, " "), is(IDENTIFIER, "ar"), is(IDENTIFIER, "$x")));
    EXPECT_THAT(kinds("café ==,("), ElementsAre(is(IDENTIFIER, "caf"), is(UNKNOWN, "é"), is(WS, " "),
                                                is(OPERATOR, "==,"), is(L_PAREN, "(")));
    EXPECT_THAT(kinds("a\x1c\xc2\x85 b"),
                ElementsAre(is(IDENTIFIER, "a"), is(WS, "\x1c\xc2\x85 "), is(IDENTIFIER, "b")));
}

TEST(Expression, BecomesAScript)
{
    for (const auto& [text, script] : std::vector<Case>{
             {"", ""},
             {"   ", "   "},
             {"Hello world", "'Hello world'"},
             {"  padded  ", "'  padded  '"},
             {"true", "'true'"},
             {"True", "True"},
             {" 42 ", "42"},
             {"1.5", "1.5"},
             {". 5", ".5"},
             {"1.", "'1.'"},
             {"-5", "'-5'"},
             {"(-5)", "'(-5)'"},
             {"int(-5)", "int(-5)"},
             {" $x ", "x"},
             {"$START_TIME", "START_TIME"},
             {"$", "'$'"},
             {"$1", "'$1'"},
             {"$$x", "'$' + x"},
             {"r$x", "'r$x'"},
             {"42 - 42", "42 - 42"},
             {"42 -42", "42 -42"},
             {"(1+1)", "(1+1)"},
             {"5 % 3", "5 % 3"},
             {"42-42", "'42-42'"},
             {"20240201-001", "'20240201-001'"},
             {"(1 + x)", "'(1 + x)'"},
             {"100 %", "'100 %'"},
             {"10, 20", "'10, 20'"},
             {"Hello $name", "'Hello ' + name"},
             {"EUR $total", "'EUR ' + total"},
             {"$total EUR", "total  + 'EUR'"},
             {"Total $total EUR", "'Total ' + total  + 'EUR'"},
             {"$first $last", "first + ' ' + last"},
             {"$first  $last", "first + '  ' + last"},
             {"1 $a", "1 + ' ' + a"},
             {"$first and $last", "first and last"},
             {"$a-$b", "a-b"},
             {"($a + $b) * 2", "(a + b) * 2"},
             {"$a + hello", "a + 'hello'"},
             {"$d['key']", "d['key']"},
             {"$d[key]", "d['key']"},
             {"$items[0].name", "items[0].name"},
             {"$s.upper()", "s.upper()"},
             {"len(text)", "len('text')"},
             {"round($x, 2)", "round(x, 2)"},
             {"datetime_add($START_TIME, days=5)", "datetime_add(START_TIME, days=5)"},
             {"math.pi", "math.pi"},
             {"math", "'math'"},
             {"re.sub('x', '', $s)", "re.sub('x', '', s)"},
             {"hello.world", "'hello.world'"},
             {"[1, 2, 3]", "[1, 2, 3]"},
             {"[a, b]", "['a', 'b']"},
             {" [1, 2]", "' [1, 2]'"},
             {"{'name': $n, 'age': 30}", "{'name': n, 'age': 30}"},
             {"'abc' + $x", "'abc' + x"},
             {"'abc' $x", "'abc'  + x"},
             {"$a, b", "a, 'b'"},
             {"Hello, $name", "'Hello', name"},
             {"$x is not None", "x is not None"},
             {"not $flag", "not flag"},
             {"$count > 10 or $force", "count > 10 or force"},
             {"Date: $date", "'Date': date"},
             {"C:\\temp", "'C:\\\\temp'"},
             {"a\tb", "'a\\tb'"},
             {"$a\u00a0+ $b", "a + b"}, // a blank that doesn't break, which no script may have there
             {"x=5", "'x=5'"},
             {"and", "and"},
             {"x + 1", "'x + 1'"},
             {"it's", "it's"},
             {"(call me) $name", "('call me') name"},
             {"Hello ($name)", "'Hello ' + (name)"},

             // Plain words beside operators and keywords.
             {"$x == done", "x == 'done'"},
             {"done == $x", "'done' == x"},
             {"$x == done and $y", "x == 'done' and y"},
             {"$a if $b else $c", "a if b else c"},
             {"yes if $b else no", "'yes' if b else 'no'"},
             {"Log in", "'Log in'"},
             {"Yes or no", "'Yes or no'"},
             {"None of them", "'None of them'"},
             {"[$x for $x in $items if $x > 3]", "[x for x in items if x > 3]"},
         })
        EXPECT_EQ(to_python(text), script) << text.toStdString();
}

TEST(Script, BecomesAnExpression)
{
    for (const auto& [script, text] : std::vector<Case>{
             {"", ""},
             {"   ", "   "},
             {"  'hello'  ", "hello"},
             {"('x')", "x"},
             {"u'x'", "x"},
             {"'a' 'b'", "ab"},
             {"\"it's\"", "it's"},
             {"r'C:\\x'", "C:\\x"},
             {"'caf\\xe9 \\u20ac \\101\\n'", "café € A\n"},
             {"42", "42"},
             {"None", "None"},
             {"[1, 2]", "[1, 2]"},
             {"name", "$name"},
             {"'Hello ' + name", "'Hello ' + $name"},
             {"x.y(z)", "$x.y($z)"},
             {"d['key']", "$d['key']"},
             {"x if y else z", "$x if $y else $z"},
             {"lambda: x", "lambda: $x"},
             {"datetime.datetime.now()", "$datetime.datetime.now()"},
             {"datetime_add(START_TIME, days=5)", "datetime_add($START_TIME, $days=5)"},
             {"b'x'", "$b'x'"},
             {"f'{x}'", "$f'{x}'"},
             {"'$' + x", "'$' + $x"},
             {"'unclosed + x", "'unclosed + x"},
             {"'It\\'s ' + name", "'It\\'$s ' + name"}, // a backslash protects no quote

             // Strings that would mean something else without their quotes.
             {"'42'", "'42'"},
             {"'$name'", "'$name'"},
             {"'len(x)'", "'len(x)'"},
         })
        EXPECT_EQ(to_display(script), text) << script.toStdString();
}

// What users write comes back as the same script after they have looked at it.
TEST(Expression, SurvivesTheWayToTheScriptAndBack)
{
    const QStringList pieces = {"$a",      "$b.c",    "word",    "two words", "12",  "1.5", "'quoted'",
                                "$d['k']", "len($a)", "+",       "==",        "and", "not", "if",
                                "else",    ",",       "(",       ")",         "[",   "]",   " ",
                                "  ",      ":",       "math.pi", "True",      "é%?", "\\"};
    std::mt19937 random(7);
    for (int round = 0; round < 20000; ++round) {
        QString text;
        for (int length = random() % 8; length >= 0; --length)
            text += pieces[random() % pieces.size()] + " ";
        const QString script = to_python(text), shown = to_display(script);
        EXPECT_EQ(to_python(shown).trimmed().toStdString(), script.trimmed().toStdString())
            << text.toStdString() << " -> " << shown.toStdString();
    }
}

}
}
