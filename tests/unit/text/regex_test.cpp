/*
 * Checks the regular expression wrapper: groups by number and name, the pattern notation scripts
 * use, and the errors for patterns that are malformed or take too long.
 */
#include "tarvik/text/regex.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Regex, GivesGroupsByNumberAndName)
{
    RegexMatch match = Regex(R"((\d+)(?P<unit>kg)?(?:,|$)?)").search("für 15").value();
    EXPECT_EQ(match.group(), "15");
    // Positions count bytes of UTF-8: the ü takes two, so 15 starts at 5 and not at 4.
    EXPECT_EQ(match.span(1), (Regex::Span{5, 7}));
    // A group that exists but took no part gives nothing, while an unknown number or name throws.
    EXPECT_EQ(match.group("unit"), std::nullopt);
    EXPECT_EQ(match.group_count(), 2U);
    EXPECT_THROW(match.group(3), IndexError);
    EXPECT_THROW(match.group("size"), IndexError);
}

TEST(Regex, UnderstandsTheNotationOfScripts)
{
    struct Case
    {
        const char *pattern, *text, *found; // null = no match
    };
    const Case cases[] = {
        {"(?iu)ŽLU", "žluť", "žlu"},    {"(?u)é", "é", "é"},        {"^b$", "a\nb", nullptr},
        {"(?m)^b$", "a\nb", "b"},       {"a.b", "a\nb", nullptr},   {"(?s)a.b", "a\nb", "a\nb"},
        {"(?:^|,)+a", "b,a", ",a"},     {"a++a", "aaa", nullptr},   {"(?<=a+,)b", "aa,b", "b"},
        {"[]$(|]+", "a$|]", "$|]"},     {"[[:a]+", "[a:", "[a:"},   {"a{,2}", "aaa", "aa"},
        {R"(\w+)", "-kůň_1-", "kůň_1"}, {"(?<!b)$", "ab", nullptr}, {R"((?<=b)\Z)", "ab", ""},
    };
    for (auto [pattern, text, found] : cases) {
        auto match = Regex(pattern).search(text);
        // Optionals are compared so that an empty match, as in the last case, differs from no
        // match.
        EXPECT_EQ(match ? match->group() : std::nullopt,
                  found ? std::optional<std::string_view>(found) : std::nullopt)
            << pattern;
    }
}

TEST(Regex, FailsInsteadOfSearchingForever)
{
    EXPECT_THROW(Regex("(a"), RegexError);
    // Nested repeats can split sixty letters in exponentially many ways before giving up at the b.
    EXPECT_THROW(Regex("(a+)+$").find(std::string(60, 'a') + "b"), RegexError);
}

}
}
