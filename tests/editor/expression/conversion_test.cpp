/*
 * Checks the conversion between what a user types and the Python script kept for it. Typed text is
 * cut into tokens; to_python makes a script from it, to_display turns a script back into typed
 * form, and the advice functions offer another text where the typed one may mean something else.
 * The tables pair an input with its exact expected output, so a changed blank or quote fails its
 * row. The last test sends random mixtures of fragments there and back.
 */
#include "editor/core/expression/advice.h"
#include "editor/core/expression/conversion.h"
#include "editor/core/expression/sentence.h"
#include "editor/core/expression/string_literal.h"
#include "editor/core/expression/tokens.h"

#include <gmock/gmock.h>

#include <random>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;

// One table row, filled by position. In HoldsValues and BecomesAScript from is typed text, in
// BecomesAnExpression it is a script.
struct Case
{
    QString from, to;
};

// Tokens cover the text without gaps: joining the values of a row gives its input again, blanks
// and unknown characters included.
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
    // A number takes one decimal point at most and no exponent, so 1e5 becomes the number 1 and
    // the identifier e5. BecomesAScript still expects 1e5 to reach the script whole, so
    // neighbouring tokens must be joined without a blank.
    EXPECT_THAT(kinds("1.5.3 1e5"), ElementsAre(is(NUMBER, "1.5"), is(DOT, "."), is(NUMBER, "3"), is(WS, " "),
                                                is(NUMBER, "1"), is(IDENTIFIER, "e5")));
    // A dollar sign starts a name that follows directly; the first of two is left over. That is
    // why $$price in HoldsValues reads as a dollar sign and a value.
    EXPECT_THAT(kinds("$$x"), ElementsAre(is(UNKNOWN, "$"), is(IDENTIFIER, "$x")));
    EXPECT_THAT(kinds("r$x ar$x"),
                ElementsAre(is(IDENTIFIER, "r$x"), is(WS, " "), is(IDENTIFIER, "ar"), is(IDENTIFIER, "$x")));
    // The é ends the identifier and comes as one UNKNOWN token, though it has two bytes here. A
    // comma directly behind an operator joins its token.
    EXPECT_THAT(kinds("café ==,("), ElementsAre(is(IDENTIFIER, "caf"), is(UNKNOWN, "é"), is(WS, " "),
                                                is(OPERATOR, "==,"), is(L_PAREN, "(")));
    EXPECT_THAT(kinds("a\x1c\xc2\x85 b"),
                ElementsAre(is(IDENTIFIER, "a"), is(WS, "\x1c\xc2\x85 "), is(IDENTIFIER, "b")));
}

// Letter for letter; in place of a value stands its script in braces.
std::string text_typed(const QString& text)
{
    const QString script = to_python(text);
    // Cuts off the typed text that to_python may append after two blanks and a hash; without such
    // a tail, section returns the whole script. If the rest is a single string literal, its
    // contents are the answer.
    if (const auto words = text_of_literal(script.section("  # ", 0, 0)))
        return words->toStdString();
    // Takes a sentence call apart: sentence('Is ', name, ' there?') has three parts, which the
    // loop below joins to Is {name} there?
    const auto parts = parts_of_sentence(script);
    if (!parts)
        return "code: " + script.toStdString();
    QString all;
    for (const SentencePart& part : *parts)
        all += part.is_value ? "{" + part.content + "}" : part.content;
    return all.toStdString();
}

// Words win: whatever reads as a text is one, and everything but the values in it stays as typed.
TEST(Text, StaysAsItWasTyped)
{
    // Small differences decide between text and code. 42-42 is a text, but 42 - 42 in
    // BecomesAScript is a subtraction; 5 % is a text, but 5 % 3 is calculated; true is a word, but
    // True is a value. A changed rule has to satisfy both tables.
    for (const char* text : {
             "Hello world",
             "  padded  ",
             "true",
             "and",
             "Log in",
             "Yes or no",
             "None of them",
             "it's",
             "Rock 'n' Roll",
             "Dear Ms O'Brien, we'd like to meet.",
             "She said \"no\" and 'never'",
             "Sehr geehrte Damen und Herren,\n\nanbei die Rechnung.\n\nMit freundlichen Grüßen\nJürgen Groß",
             "Příliš žluťoučký kůň",
             "C:\\temp\\new",
             "\\\\server\\share\\Bücher (alt)",
             "/home/ann/Invoices 2024",
             "ann.smith+shop@example.com",
             "https://shop.example/search?q=red+shoes&page=2#top",
             "01067",
             "01067 Dresden",
             "0351 - 4711",
             "+49 (0)351 4711",
             "1,19",
             "1.234,56",
             "1.234,56 €",
             "€ 5",
             "5 %",
             "100 %",
             "-5",
             "(-5)",
             "1.",
             ". 5",
             "1e5",
             "42-42",
             "20240201-001",
             "2024-02-01",
             "01.02.2024",
             "1.2.2024",
             "12:30",
             "10.0.0.1",
             "(see attachment)",
             "(1 + x)",
             "x = 5",
             "Status = open",
             "a -> b",
             ":-)",
             "a) first",
             "Price (EUR",
             "5\" disk",
             "$",
             "$1",
             "$5.00",
             "<html><b>bold</b></html>",
             "{name}",
             "SELECT * FROM items WHERE id = 5",
             "random.org",
             "math",
             "item(s)",
             "*** urgent ***",
             "#4711",
             "👍 done",
             " [1, 2]",
         })
        EXPECT_EQ(text_typed(text), text);
}

TEST(Text, HoldsValues)
{
    // Where a value ends is the hard part. $order.total.PDF takes the field total but leaves .PDF
    // as words, $first.$last has a plain dot between two values, and $name(s) keeps its (s), while
    // $name.upper() includes the call. A call may stand without a dollar sign, as len($rows) does,
    // but file(s) and set(s) stay words.
    for (const auto& [text, meaning] : std::vector<Case>{
             {"Is $name there?", "Is {name} there?"},
             {"$amount EUR", "{amount} EUR"},
             {"Dear $name and family", "Dear {name} and family"},
             {"Invoice $number in EUR", "Invoice {number} in EUR"},
             {"Hello $name!", "Hello {name}!"},
             {"Total: $amount EUR", "Total: {amount} EUR"},
             {"Order for $name", "Order for {name}"},
             {"Hello, $name", "Hello, {name}"},
             {"https://shop.example/$number", "https://shop.example/{number}"},
             {"Entered: $ticket['Subject']", "Entered: {ticket['Subject']}"},
             {"$first $last", "{first} {last}"},
             {"$last, $first", "{last}, {first}"},
             {"$amount $currency", "{amount} {currency}"},
             {"Invoice $number - $customer", "Invoice {number} - {customer}"},
             {"Total: $price * $quantity", "Total: {price} * {quantity}"},
             {"Found len($rows) rows", "Found {len(rows)} rows"},
             {"The file \"$file\" is missing", "The file \"{file}\" is missing"},
             {"$name's order", "{name}'s order"},
             {"$count file(s) found", "{count} file(s) found"},
             {"$count set(s) found", "{count} set(s) found"},
             {"[$number] $subject", "[{number}] {subject}"},
             {"C:\\invoices\\$number.pdf", "C:\\invoices\\{number}.pdf"},
             {"$day.$month.$year", "{day}.{month}.{year}"},
             {"$name or nobody", "{name} or nobody"},

             {"$order.total.PDF", "{order.total}.PDF"},
             {"https://$server.example.com/$path?q=$term&page=$page",
              "https://{server}.example.com/{path}?q={term}&page={page}"},
             {"$first.$last@example.com", "{first}.{last}@example.com"},
             {"Hallo $name, dein Betrag: $amount €.", "Hallo {name}, dein Betrag: {amount} €."},
             {"Liebe Frau $name,\n\nSie schulden uns $d[amount].",
              "Liebe Frau {name},\n\nSie schulden uns {d['amount']}."},
             {"$a\n$b", "{a}\n{b}"},
             {"(see $file)", "(see {file})"},
             {"$name(s)", "{name}(s)"},
             {"$name?", "{name}?"},
             {"$rate%", "{rate}%"},
             {"$$price", "${price}"},
             {"EUR$price", "EUR{price}"},
             {"$name.upper() is here", "{name.upper()} is here"},
             {"Now: datetime.datetime.now().year", "Now: {datetime.datetime.now().year}"},
             {"$list[$i] of $list[0]['a b']", "{list[i]} of {list[0]['a b']}"},
             {"$s.replace('a', ', b') and more", "{s.replace('a', ', b')} and more"},
             {"'$first' $last", "'{first}' {last}"},
             {"$folder/$file.pdf", "{folder}/{file}.pdf"},
             {"done == $x", "done == {x}"},
             {"yes if $b else no", "yes if {b} else no"},
             {"- $item", "- {item}"},
             {"$a -- $b", "{a} -- {b}"},
             {"$name +", "{name} +"},
             {"x + $y", "x + {y}"},
         })
        EXPECT_EQ(text_typed(text), meaning.toStdString()) << text.toStdString();

    // Quotes around all of it make a text out of what would be code.
    EXPECT_EQ(text_typed("\"$first and $last\""), "{first} and {last}");
    EXPECT_EQ(text_typed("\"$year-$month\""), "{year}-{month}");
    // The backslash does not make a tab with the t behind it, so a quoted path keeps its letters.
    EXPECT_EQ(text_typed("\"C:\\temp\""), "C:\\temp");
    // text_typed hides how a script is spelled, so this line pins it: words are literals with
    // their blanks inside, values stand bare.
    EXPECT_EQ(to_python("Is $name there?"), "sentence('Is ', name, ' there?')");
}

TEST(Code, BecomesAScript)
{
    // These scripts are compared whole, so nothing may be appended to them. Dollar signs go and
    // inner blanks stay, as in 42 -42. Outer blanks go too, but a text of nothing but blanks is
    // kept. int(-5) is code, where -5 alone is a text.
    for (const auto& [text, script] : std::vector<Case>{
             {"", ""},
             {"   ", "   "},
             {"True", "True"},
             {" 42 ", "42"},
             {"1.5", "1.5"},
             {".5", ".5"},
             {" $x ", "x"},
             {"$START_TIME", "START_TIME"},
             {"int(-5)", "int(-5)"},
             {"42 - 42", "42 - 42"},
             {"42 -42", "42 -42"},
             {"(1+1)", "(1+1)"},
             {"5 % 3", "5 % 3"},
             {"$a + $b", "a + b"},
             {"$a-$b", "a-b"},
             {"$year-$month", "year-month"},
             {"$folder/$file", "folder/file"},
             {"$first and $last", "first and last"},
             {"($a + $b) * 2", "(a + b) * 2"},
             {"$x * 1e5 + 0x1F", "x * 1e5 + 0x1F"},
             {"$d['key']", "d['key']"},
             {"$items[0].name", "items[0].name"},
             {"$s.upper()", "s.upper()"},
             {"$f($x)", "f(x)"},
             {"len($x)", "len(x)"},
             {"round($x, 2)", "round(x, 2)"},
             {"datetime_add($START_TIME, days=5)", "datetime_add(START_TIME, days=5)"},
             {"math.pi", "math.pi"},
             {"re.sub('x', '', $s)", "re.sub('x', '', s)"},
             {"', '.join($names)", "', '.join(names)"},
             {"[1, 2, 3]", "[1, 2, 3]"},
             {"{'name': $n, 'age': 30}", "{'name': n, 'age': 30}"},
             {"'abc' + $x", "'abc' + x"},
             {"'It\\'s ' + $x", "'It\\'s ' + x"},
             {"$x is not None", "x is not None"},
             {"$x not in $list", "x not in list"},
             {"not $flag", "not flag"},
             {"$count > 10 or $force", "count > 10 or force"},
             {"$a if $b else $c", "a if b else c"},
             {"[$x for $x in $items if $x > 3]", "[x for x in items if x > 3]"},
             {"sorted($items, key=lambda $x: $x[1])", "sorted(items, key=lambda x: x[1])"},
             {"($n := 3) * $n", "(n := 3) * n"},
         })
        EXPECT_EQ(to_python(text), script) << text.toStdString();

    // Plain words that are values there. What was typed stands behind the script.
    for (const auto& [text, script] : std::vector<Case>{
             {"$a + hello", "a + 'hello'"},
             {"$x == done", "x == 'done'"},
             {"$x == done and $y", "x == 'done' and y"},
             {"$zip == 01067", "zip == '01067'"},
             {"$city == Köln", "city == 'Köln'"},
             {"$d[key]", "d['key']"},
             {"\"$state\" == \"open\"", "sentence(state) == \"open\""},
             {"[a, b]", "['a', 'b']"},
             {"[Hello $name, Bye]", "[sentence('Hello ', name), 'Bye']"},
             {"{'k': v}", "{'k': 'v'}"},
             {"len(text)", "len('text')"},
             {"$a\u00a0+ $b", "a + b"}, // a blank that doesn't break, which no script may have there
         }) {
        // From x == 'done' nobody could tell whether the quotes were typed. So the typed text
        // follows as a string literal behind a hash, where Python takes it for a comment and
        // to_display can find it again.
        EXPECT_EQ(to_python(text), script + "  # " + string_literal(text));
        // A script without that tail is shown in a normal form, which has to be stable: converted
        // to a script and back, it must give the same text again.
        EXPECT_EQ(to_display(script), to_display(to_python(to_display(script))));
    }
}

TEST(Script, BecomesAnExpression)
{
    // A script that is one literal loses its quotes, and escapes and neighbouring literals are
    // resolved: 'a' 'b' is shown as ab. Names get a dollar sign, except ones such as datetime_add
    // or datetime.datetime.now. x, 'y' gains brackets, because without them it would read as a
    // sentence, like $last, $first in HoldsValues.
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
             {"first + ' ' + last", "$first + ' ' + $last"},
             {"x.y(z)", "$x.y($z)"},
             {"d['key']", "$d['key']"},
             {"x if y else z", "$x if $y else $z"},
             {"datetime.datetime.now()", "datetime.datetime.now()"},
             {"datetime_add(START_TIME, days=5)", "datetime_add($START_TIME, days=5)"},
             {"'$' + x", "'$' + $x"},
             {"'unclosed + x", "'unclosed + x"},

             // It reads as code again, and would not as a text.
             {"'It\\'s ' + name", "'It\\'s ' + $name"},
             {"b'x'", "b'x'"},
             {"f'{x}'", "f'{x}'"},
             {"x * 1e5", "$x * 1e5"},
             {"f(x)", "$f($x)"},
             {"x, 'y'", "($x, 'y')"},
             {"lambda: x", "(lambda: $x)"},

             // Strings that would mean something else without their quotes.
             {"'42'", "'42'"},
             {"'$name'", "'$name'"},
             {"x == \"$y\"", "$x == '$y'"},
             {"\"it's $name\"", "'it\\'s $name'"},
             {"'\"yes\"'", "'\"yes\"'"},
             {"'len(x)'", "'len(x)'"},
         }) {
        EXPECT_EQ(to_display(script), text) << script.toStdString();
        // Compares texts and not scripts, because the script in between may be spelled
        // differently: 'a' 'b' is shown as ab, which nothing marks as two literals any more.
        EXPECT_EQ(to_display(to_python(text)), text) << script.toStdString();
    }
}

TEST(Advice, TellsWhatWasProbablyMeant)
{
    // Runs one of the advice functions, which share this signature. A missing answer becomes "no":
    // nothing to advise. An empty string is a different answer: meant_as_condition gives it where
    // the text won't do as a condition and no better one can be offered.
    const auto offered = [](std::optional<QString> (*advise)(const QString&), const char* text) {
        return advise(text).value_or("no").toStdString();
    };
    // Quotes are offered where an operator joins values without blanks, or where "and" or & stands
    // between them. Blanks around a minus or plus count as a wish to calculate. Invoice $a-$b is a
    // text already.
    for (const auto& [text, meant] :
         std::vector<std::pair<const char*, std::string>>{{"$first and $last", "\"$first and $last\""},
                                                          {"$year-$month", "\"$year-$month\""},
                                                          {"$folder/$file", "\"$folder/$file\""},
                                                          {"$d['a']-$b-7", "\"$d['a']-$b-7\""},
                                                          {"$name & $partner", "\"$name & $partner\""},
                                                          {"$total - $discount", "no"},
                                                          {"$a + $b", "no"},
                                                          {"Invoice $a-$b", "no"}})
        EXPECT_EQ(offered(meant_as_text, text), meant) << text;
    // The comma between digits becomes a point, and the dot that groups thousands goes: 1.234,50
    // turns into 1234.50. In round($net, 2) the comma separates arguments and stays. 1,19 alone is
    // a text, so there is no calculation to correct.
    for (const auto& [text, meant] :
         std::vector<std::pair<const char*, std::string>>{{"$net * 1,19", "$net * 1.19"},
                                                          {"$net * 1.234,50 + 2,5", "$net * 1234.50 + 2.5"},
                                                          {"round($net, 2)", "no"},
                                                          {"1,19", "no"},
                                                          {"$net, 1,19", "no"},
                                                          {"$net EUR * 1,19", "no"}})
        EXPECT_EQ(offered(with_decimal_points, text), meant) << text;
    // Signs that Python lacks are replaced: => and ≥ become >=, <> becomes !=. A bare name on the
    // left gets its dollar sign; on the right one word may stay bare, while several are quoted, as
    // in 'in progress'. Numbers are rewritten too: $a => 1.234,5 gives $a >= 1234.5.
    for (const auto& [text, meant] : std::vector<std::pair<const char*, std::string>>{
             {"Status = open", "$Status == open"},
             {"$status = open", "$status == open"},
             {"$d['Status']=open", "$d['Status'] == open"},
             {"$count = 5", "$count == 5"},
             {"$state == in progress", "$state == 'in progress'"},
             {"Status > 5", "$Status > 5"},
             {"$status == ", "$status == ''"},
             {"$a => 5", "$a >= 5"},
             {"$a=<5", "$a <= 5"},
             {"$a <> 5", "$a != 5"},
             {"$a <> done", "$a != done"},
             {"$a ≥ 5", "$a >= 5"},
             {"$a > = 5", "$a >= 5"},
             {"$a === 5", "$a == 5"},
             {"$a => 1.234,5", "$a >= 1234.5"},
             {"$a == > 5", ""},
             {"$tag = <b>", "$tag == '<b>'"},
             {"$state == open und $total > 5", ""},
             {"open", ""},
             {"Is it open?", ""},
             {"$name or nobody", ""},
             {"$x == done", "no"},
             {"$flag", "no"},
             {"True", "no"},
             {"", "no"}})
        EXPECT_EQ(offered(meant_as_condition, text), meant) << text;
}

// Whatever users write comes back letter for letter after they have saved it.
TEST(Expression, SurvivesTheWayToTheScriptAndBack)
{
    // These fragments collide with the syntax: lone quotes and brackets, a backslash, a line
    // break, sentence( as to_python writes it, and a hash with a literal that looks like the tail
    // it appends.
    const QStringList pieces = {"$a",      "$b.c",    "word",      "two words", "12",      "1.5",  "'quoted'",
                                "$d['k']", "len($a)", "+",         "==",        "and",     "not",  "if",
                                "else",    ",",       "(",         ")",         "[",       "]",    "{",
                                "}",       " ",       "  ",        ":",         "math.pi", "True", "é%?",
                                "\\",      "\"",      "'",         "=",         "$d[key]", "#",    "  # 'a'",
                                "\n",      "$s.x()",  "sentence(", "007",       "-",       "/",    "lambda",
                                "for",     "in",      "\u00a0",    "\"$b\""};
    // With a fixed seed the same build draws the same texts on each run, so a failing round can be
    // repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 30000; ++round) {
        QString text;
        // Runs down to and including zero, so a draw of 0 to 7 gives 1 to 8 pieces. length is
        // signed because the loop ends at -1.
        for (int length = random() % 8; length >= 0; --length)
            text += pieces[random() % pieces.size()] + (random() % 2 ? " " : "");
        const QString script = to_python(text), shown = to_display(script);
        // Outer blanks are the one thing that may get lost, as with " $x ", whose script is x. If
        // anything else differs, the trimmed text on the right doesn't match either.
        EXPECT_EQ(shown.toStdString(), (shown == text ? text : text.trimmed()).toStdString());
        // In a text even the outer blanks count, as in "  padded  ". Inputs that begin with a
        // quote are exempt, since blanks outside the quotes are not part of the text.
        EXPECT_TRUE(shown == text || !is_text(text) || text.trimmed().contains(QRegularExpression("^['\"]")))
            << text.toStdString();
        // The shown text must lead to the very same script, tail included, or converting it once
        // more would alter what was stored.
        EXPECT_EQ(to_python(shown).toStdString(), script.toStdString());
    }
}

}
}
