/*
 * Checks the rewriting of regular expressions so that they still match after the searched text was
 * normalized. Normalized text has blanks around its signs, so a pattern has to accept those blanks
 * wherever it can match a sign. The tests cover the rewritten spelling, searches with pattern and
 * text both converted, the hint about a blank that prevents a match, and the errors.
 */
#include "tarvik/text/normalize.h"
#include "tarvik/text/normalize_regex.h"
#include "tarvik/text/regex.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

// Expected wrapping of an atom that may match a sign or something else. If a blank and a sign come
// next, the blank is consumed; after the atom, another blank is consumed if the atom matched a
// sign. So a dot takes all of " . " but just one character of "55". The atom must be a string
// literal, as it is joined to its neighbours.
#define ANY_SIGN(atom) R"((?:(?(?= [^\w\s]| _) ))" atom R"((?(?<=[^\w\s]|_) )))"

TEST(NormalizeRegex, WrapsWhatCanMatchASign)
{
    const std::pair<const char*, const char*> cases[] = {
        {R"(\d{2}.\d{2}.\d{4})", R"(\d{2})" ANY_SIGN(".") R"(\d{2})" ANY_SIGN(".") R"(\d{4})"},
        {R"(\d+,\d+)", R"(\d+(?: , )\d+)"},
        {R"(\.\.)", R"((?: \. )(?: \. ))"},
        {R"(\.+)", R"((?: \. )+)"},
        {"a_b", "a(?: _ )b"},
        {R"(\w+)", ANY_SIGN(R"(\w)") "+"},
        {"[^a-z]", ANY_SIGN("[^a-z]")},
        {R"([\\\]]x)", R"((?: [\\\]] )x)"},
        {"[]a]", ANY_SIGN("[]a]")},
        {R"(\W)", ANY_SIGN(R"(\W)")},
        {R"(^Total: \d+$)", R"(^Total(?: : ) \d+$)"},
        {"Žluťoučký", "Zlutoucky"},
        // What matches no sign stays, and so does the structure.
        {"[a-z]+", "[a-z]+"},
        {R"(\s)", R"(\s)"},
        {"(?i)abc", "(?i)abc"},
        {"(ab|cd)+", "(ab|cd)+"},
        {"(?:a|)", "(?:a|)"},
        {"ab|", "ab|"},
        {"(?P<ab>x)(?P=ab)\\1(?#note)", "(?P<ab>x)(?P=ab)\\1(?#note)"},
        {"", ""},
        // Quantifiers get one spelling.
        {"a{1}b{1,}c{0,3}d{0}e{0,1}f{0,}g{2,2}h{2,3}", "ab+c{,3}d{0}e?f*g{2}h{2,3}"},
        {"a{1}?b{1,}?", "a{1}?b+?"},
    };
    for (auto [pattern, normalized] : cases)
        EXPECT_EQ(normalize_regex(pattern), normalized) << pattern;
}

// The text and the pattern meet in the form that both were given.
TEST(NormalizeRegex, FindsInNormalizedTextsWhatItWouldFindInTheOriginal)
{
    struct Case
    {
        const char *pattern, *text;
        bool found;
    };
    // In 12..05.2023 each sign has its own blanks, so one dot of the pattern cannot cover both. In
    // 12 05 2023 the dot matches the plain blank.
    const Case cases[] = {
        {R"(\d{2}.\d{2}.\d{4})", "on 12.05.2023 at", true},
        {R"(\d{2}.\d{2}.\d{4})", "12 05 2023", true},
        {R"(^\d{2}.\d{2}.\d{4}$)", "12..05.2023", false},
        {R"(^Total:\d+$)", "Total: 15", true},
        {R"(\.\.)", "a..b", true},
        {R"(^\w+@\w+(\.\w+)+$)", "john_doe@mail.example.com", true},
        {R"((?<=\().+(?=\)))", "Size (5 MB)", true},
        {R"((?<=#.)\d)", "#-5", true},
        {R"((?<!-)\b5)", "a-5", false},
        {R"(kůň)", "Žluťoučký kůň", true},
    };
    for (auto [pattern, text, found] : cases) {
        Regex regex(normalize_regex(pattern));
        // The order matters: first the common ASCII form, then the spacing that patterns expect.
        std::string normalized = normalize_string_for_regex(normalize_string(text));
        EXPECT_EQ(regex.find(normalized).has_value(), found) << pattern << " in " << normalized;
    }
}

TEST(NormalizeRegex, KnowsWhichBlankKeepsAPatternFromMatching)
{
    // "Total: \d+" would need two blanks after the colon, one from the sign and one of its own,
    // but "Total: 15" normalizes to just one. An optional blank or sign can give way, so the
    // result is empty.
    const std::pair<const char*, const char*> cases[] = {
        {R"(Total: \d+)", ": "}, {R"(Price \(net\))", R"( \()"}, {R"(Total:\d+)", ""},
        {R"(Total: ?\d+)", ""},  {R"(Total:? \d+)", ""},         {R"(in stock.* pieces)", ""},
    };
    for (auto [pattern, piece] : cases)
        EXPECT_EQ(blank_beside_sign(pattern), piece) << pattern;
}

TEST(NormalizeRegex, SaysWhyAPatternCannotBeUsed)
{
    // The false argument lets the prefix go and the accents stay; the default refuses the same
    // pattern.
    EXPECT_EQ(normalize_regex("(??UNICODE)kůň", false), "kůň");
    EXPECT_THROW(normalize_regex("(??UNICODE)kůň"), UnicodeError);
    const std::pair<const char*, const char*> cases[] = {
        {"a(b", "not valid"},
        {R"(a\ab)", R"(found '\\'. Probable cause is using escape)"},
        {"(?i:abc)", "nothing to repeat"},
        {"(?P<a>x)", "nothing to repeat"},
    };
    for (auto [pattern, reason] : cases)
        try {
            normalize_regex(pattern);
            // Reached when no exception came, which would otherwise pass unnoticed.
            ADD_FAILURE() << pattern;
        } catch (const RegexError& error) {
            EXPECT_THAT(error.message(), testing::HasSubstr(reason));
        }
}

}
}
