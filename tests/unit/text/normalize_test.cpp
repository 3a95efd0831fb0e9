/*
 * Checks the normal form of texts and the measures that compare them. Normalizing turns many
 * spellings into one ASCII form with blanks around signs, and a second step spaces the signs
 * further for patterns. The similarity tests cover a graded score and two stricter yes-or-no
 * checks, which accept typical misreadings but reject other numbers or words. Symbols added by a
 * user are shared state that later calls see.
 */
#include "tarvik/base/errors.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/similarity.h"

#include <cmath>
#include <gmock/gmock.h>

namespace tarvik {
namespace {

TEST(Normalize, MakesOneAsciiFormOfManySpellings)
{
    // A symbol attached to other text is dropped, as in 5€, but one standing alone is spelled out:
    // 5 €€ becomes 5 EUR, with the repetition folded into one.
    const std::pair<const char*, const char*> cases[] = {
        {"Hello, World!", "Hello , World !"},
        {"a_b", "a _ b"},
        {" \t\u00a0 ", ""},
        {"", ""},
        {"Žluťoučký kůň", "Zlutoucky kun"},
        {"€5", "5"},
        {"5€", "5"},
        {"5 €€", "5 EUR"},
        {"€", "EUR"},
        {"—", "-"},
        {"✓", ""},
        {"✓✓", ""},
        {"✓ Uložit…", "Ulozit"},
        {"a\u3000b – c", "a b - c"},
        {"Größe: 5°", "Grosse : 5deg"},
    };
    for (auto [text, normalized] : cases)
        EXPECT_EQ(normalize_string(text), normalized) << text;
}

TEST(Normalize, KeepsLoneSignsThatTheUserAdds)
{
    // Has to run before the addition below, which changes what the same call returns.
    EXPECT_EQ(normalize_string("™"), "");
    add_whitelist_unidecode_symbol("TM");
    EXPECT_EQ(normalize_string("™"), "TM");
    EXPECT_FALSE(is_unidecoded_char("T"));
    // Taken before the refused addition, to show that a failure leaves the set as it was.
    auto before = unidecoded_chars();
    EXPECT_THROW(add_whitelist_unidecode_symbol("™"), UnicodeError);
    EXPECT_EQ(unidecoded_chars(), before);
}

TEST(Normalize, GivesEverySignBlanksOfItsOwnForPatterns)
{
    // Neighbouring signs do not share a blank, so a..b gets two between its dots. Blanks already
    // there are not added on top: a . . b gives the same result.
    const std::pair<const char*, const char*> cases[] = {
        {"a.", "a . "},    {".a", " . a"},       {"a..b", "a .  . b"}, {"a . . b", "a .  . b"},
        {"a_ b", "a _ b"}, {"...", " .  .  . "}, {"a  b ", "a b "},    {"kůň:", "kůň : "},
    };
    for (auto [text, spaced] : cases)
        EXPECT_EQ(normalize_string_for_regex(text), spaced) << text;
}

TEST(Similarity, MatchesTheTunedMeasure)
{
    struct Case
    {
        const char *searched, *text;
        double similarity;
    };
    // Expected values have two decimals: MARTHA and MARHTA score 0.9611 with the bonus for their
    // common start, and 0.96 is returned.
    const Case cases[] = {
        {"MARTHA", "MARHTA", 0.96}, {"ab", "ba", 0.83},  {"Log In", "Login", 0.87},
        {"Save", "Save As", 0.9},   {"a*", "ab", 0.85},  {"abc", "", 0.0},
        {"abc", "abc", 1.0},        {"abc", "xyz", 0.0}, {"kůň", "kuň", 0.8},
    };
    for (auto [searched, text, similarity] : cases)
        EXPECT_NEAR(get_jaro_sim(searched, text), similarity, 1e-9) << searched << " / " << text;
    // A missing text differs from an empty one, which scores 0.0. NaN is unequal even to itself,
    // hence isnan.
    EXPECT_TRUE(std::isnan(get_jaro_sim("abc", std::nullopt)));
    // Without the bonus: six letters match and one pair is swapped, so (1 + 1 + 5/6) / 3 = 0.9444.
    EXPECT_NEAR(JaroDistance::get_jaro_distance("MARTHA", "MARHTA", false), 0.9444, 1e-4);
    // Lies below the range of real scores, so an empty input can be told from texts with nothing
    // in common.
    EXPECT_EQ(JaroDistance::get_jaro_distance("", "a"), -0.1);
}

TEST(Similarity, TellsOtherNumbersFromMisreadOnes)
{
    // Letters that look like digits count as those digits, such as O for 0 and s for 5, and blanks
    // inside a number do not matter.
    const std::pair<const char*, const char*> same[] = {
        {"total : 49 . 00", "total : 49 . O0"},
        {"total : 49 . 00", "totai : 49 , 00"},
        {"passwords", "passw0rd"},
        {"invoice 2025", "inv0ice 202s"},
        {"password", "passwords"},
        {"221304", "22 1304"},
    };
    // One digit more, fewer, changed or moved makes another number.
    const std::pair<const char*, const char*> other[] = {
        {"total : 49 . 00", "total : 0 . 00"},
        {"221304", "221301"},
        {"item 1", "item"},
        {"item", "item 1"},
        {"100", "1000"},
        {"1 . 3 . 2024", "3 . 1 . 2024"},
    };
    for (auto [first, second] : same)
        EXPECT_TRUE(have_same_digits(first, second)) << first << " / " << second;
    for (auto [first, second] : other)
        EXPECT_FALSE(have_same_digits(first, second)) << first << " / " << second;
}

TEST(Similarity, TellsOtherWordsFromMisreadOnes)
{
    const std::pair<const char*, const char*> same[] = {
        {"total amount", "total amounl"},
        {"received", "recieved"},
        {"first name", "firstname"},
        {"total : 49 . 00", "totai : 49 , 00"},
        {"passw0rd", "password"},
        {"details", "detalls"},
        {"email", "emai"},
        {"of all", "0f all"},
        {"description", "descripti . . ."},
        {"calculate", "calculator"},
        {"default", "defautt"},
        {"comments", "cornments"},
    };
    // Many of these differ by a letter or two, just like the misread pairs, but the result is
    // another real word, a negation or another name. Swapped decimal and group marks count as a
    // difference too.
    const std::pair<const char*, const char*> other[] = {
        {"1 . 000 , 33", "1 , 000 . 33"},
        {"saved", "save"},
        {"reconcile", "reconciled"},
        {"available", "unavailable"},
        {"payment successful", "payment unsuccessful"},
        {"delete customer novak", "delete customer jung"},
        {"launch default modal", "launch default toast"},
        {"country", "county"},
        {"remove", "remote"},
        {"kontonummer", "kontoname"},
    };
    for (auto [first, second] : same)
        EXPECT_TRUE(have_same_words(first, second)) << first << " / " << second;
    for (auto [first, second] : other) {
        EXPECT_FALSE(have_same_words(first, second)) << first << " / " << second;
        // Checked both ways, since the answer must not depend on which text is the longer one.
        EXPECT_FALSE(have_same_words(second, first)) << second << " / " << first;
    }
}

}
}
