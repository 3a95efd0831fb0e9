/*
 * Checks how text shown by a field is compared with what was typed into it. A field may reformat,
 * complete or add units, so equality is too strict, yet a lost sign, digit or letter must be
 * noticed. Separate functions handle typing into a field, adding behind its former content,
 * confirming with Enter, and text partly out of sight or misread. The last test covers reducing a
 * typed amount to a bare number.
 */
#include "tarvik/text/typed_value.h"

#include <gtest/gtest.h>

using namespace tarvik;

TEST(TypedValue, MayBeWrittenInAnotherWay)
{
    struct Case
    {
        const char *typed, *shown;
    };
    // The field may add to the text or respell it: Vie may grow to Vienna, 0.5 may be shown as 50
    // %, and 3.4.2027 may appear with day and month swapped.
    for (const auto& [typed, shown] : {
             Case{"Vienna", "VIENNA"},
             {"Vie", "Vienna"},
             {"Il1 O0", "1Il 0o"},
             {"1250", "1,250.00"},
             {"1250", "1 250,00 \u20ac"},
             {"1.250", "1250"},
             {"1.234.567,5", "1,234,567.50"},
             {"0.5", "50 %"},
             {"50 %", "0.50"},
             {"5", "5 %"},
             {".5", "0.5"},
             {"05", "5"},
             {"+3 %", "3%"},
             {"-50", "\u221250.00"},
             {"120 px", "120"},
             {"\u20ac 99,90", "99.90 EUR"},
             {"12", "12 Main Street"},
             {"15 %", "15 % |"},
             {"99 USD", "$ 99.00"},
             {"7.5 kg", "7.50 kg net"},
             {"3.4.2027", "03.04.2027"},
             {"3.4.2027", "4/3/27"},
             {"2027-04-03", "3 Apr 2027"},
             {"24.12.1950", "24.12.50"},
             {"14:30", "02:30 PM"},
             {"12042027", "12.04.2027"},
             {"0301234567", "(030) 1234-567"},
             {"DE89370400440532013000", "DE89 3704 0044 0532 0130 00"},
             {"example.com", "https://example.com"},
         })
        EXPECT_TRUE(shows_typed(shown, typed)) << typed << " as " << shown;

    // Anything lost or altered counts against the field. Separators may be added but not dropped:
    // 12042027 may become 12.04.2027, yet 03.04.2027 must not become 03042027. Likewise 12.345 may
    // not be rounded to 12.35, and 01067 keeps its zero.
    for (const auto& [typed, shown] : {
             Case{"Vienna", "Graz"},
             {"Vienna", ""},
             {"Vienna", "Vien"},
             {"M\u00fcller", "Mller"},
             {"ann@example.com", "annexample.com"},
             {"A-12", "A12"},
             {"A-12", "A-123"},
             {"73A5", "735"},
             {"2 of 3", "23"},
             {"4020 Linz", "4020"},
             {"12 b", "12"},
             {"D-80331", "80331"},
             {"Room 4711 B", "Room  B"},
             {"50", "-50"},
             {"-50", "50"},
             {"0.125", "125"},
             {"12", "120"},
             {"5", "15"},
             {"250", "99"},
             {"12.345", "12.35"},
             {"01067", "1067"},
             {"+4930123456", "4930123456"},
             {"90 mm", "90 cm"},
             {"20 m", "20 km"},
             {"15 %", "$ 15"},
             {"15 EUR", "15 %"},
             {"14:30", "1430"},
             {"3.4.2027", "342027"},
             {"03.04.2027", "03042027"},
             {"3.4.2027", "03.04.2020"},
             {"3.4.2027", "3.4.20"},
             {"31 Dec 2027", "03.01.2027"},
             {"14:30", "14:03"},
         })
        EXPECT_FALSE(shows_typed(shown, typed)) << typed << " as " << shown;
    // With a third text equal to the shown one, a longer word no longer counts as a completion of
    // the typed one. Another spelling of the same full value, as in the next line, still does.
    EXPECT_FALSE(shows_typed("Anna", "Ann", "Anna"));
    EXPECT_TRUE(shows_typed("1,250.00", "1250", "1,250.00"));
}

TEST(TypedValue, StandsBehindWhatTheFieldHeld)
{
    struct Case
    {
        const char *former, *typed, *shown;
        // Cases that leave the flag out expect the addition to be accepted.
        bool is_added = true;
    };
    // New text belongs behind the old, but digits may go between a number and its unit: 12 kg and
    // 5 give 125 kg. In 510 l the 5 stands in front, so it is refused. Former text may also be
    // gone altogether, as with a hint.
    for (const auto& [former, typed, shown, is_added] : {
             Case{"Tea & sun", " Ltd", "Tea & sun Ltd"},
             {"Tea & sun", " Ltd", "Tea Ltd & sun", false},
             {"Sun + sea", " 2027", "Sun 2027 + sea", false},
             {"{Name}", " Ltd", "{Name Ltd}", false},
             {"Graz", " West", "Graz", false},
             {"Graz", " West", "Graz We", false},
             {"Anna", "a", "Anna", false},
             {"12 kg", "5", "125 kg"},
             {"10 l", "5", "105 l"},
             {"3 min", "5", "35 min"},
             {"10 l", "5", "510 l", false},
             {"12 kg", " net", "12 kg net"},
             {"12", "500.00", "12500"},
             {"12", "-5", "125", false},
             {"", "4", "34"},                // nobody could read the 3
             {"Search", "Vienna", "Vienna"}, // a hint
             {"Phone number", "0301234567", "(030) 1234-567"},
             {"a long text of which the", " end", "a long text of which the beginning shows end"},
         })
        EXPECT_EQ(shows_added(shown, former, typed), is_added) << former << " +" << typed << " as " << shown;
}

TEST(TypedValue, MayBeCompletedBehindAnEnter)
{
    struct Case
    {
        const char *former, *typed, *shown;
        bool is_kept = true;
    };
    // After Enter a field may replace the input with its own result, such as a name for 1001 or a
    // date for tomorrow, provided the content changed. A value that was capped, rounded, cut or
    // moved to another day is refused: 150 must not end as 100, nor 31.2. as 03.03.
    for (const auto& [former, typed, shown, is_kept] : {
             Case{"5", "2.5", "2.50"},
             {"12 kg", "5", "125 kg"},
             {"Ann", "tom miller", "Tom Miller"},
             {"03.01.2027", "tomorrow", "04.01.2027"},
             {"03.01.2027", "tomorrow", "03.01.2027", false},
             {"03.01.2027", "31.2.2027", "03.03.2027", false},
             {"08:00", "9", "09:00"},
             {"", "1001", "Miller Ltd"},
             {"Stone Ltd", "1001", "Stone Ltd", false},
             {"5", "150", "100", false},
             {"10", "-50", "50", false},
             {"1.00", "0.125", "0.12", false},
             {"A1", "AB-1234", "AB-1", false},
             {"Linz", "Graz", "Vienna", false},
         })
        EXPECT_EQ(shows_entered(shown, former, typed), is_kept) << typed << " as " << shown;
}

TEST(TypedValue, MayHaveItsEndOutOfSight)
{
    // The last letter may be half hidden, so the l of Old can be read as an i.
    EXPECT_TRUE(is_start_of("Tom Miller of the Oi", "Tom Miller of the Old Mill Bakery"))
        << "a letter is cut";
    // A difference further inside is not explained by the cut edge.
    EXPECT_FALSE(is_start_of("Tim Miller of the Ol", "Tom Miller of the Old Mill Bakery"));
}

TEST(TypedValue, MayHaveItsBeginningOutOfSight)
{
    EXPECT_TRUE(is_end_of("he Old Mill Bakery", "Tom Miller of the Old Mill Bakery"));
    // The remains of the cut T may be read as another letter with a blank behind it.
    EXPECT_TRUE(is_end_of("J he Old Mill Bakery", "Tom Miller of the Old Mill Bakery")) << "a letter is cut";
    EXPECT_TRUE(is_end_of("2/05/2027", "12/05/2027"));
    EXPECT_FALSE(is_end_of("Tom Miller of the Ol", "Tom Miller of the Old Mill Bakery"));
    // What is left here would be a complete value of its own, so the missing part must be
    // reported: 50 is not accepted as the end of 150, nor 0.125 as the end of -0.125.
    EXPECT_FALSE(is_end_of("80331", "D-80331"));
    EXPECT_FALSE(is_end_of("0.125", "-0.125"));
    EXPECT_FALSE(is_end_of("50", "150"));
}

TEST(TypedValue, MayBeMisreadWhereItHasThinLetters)
{
    // Narrow letters are easily lost or taken for blanks, here one l of Mill, and case does not
    // count.
    EXPECT_TRUE(may_be_misread("ann@mil -lane.example", "Ann@Mill-Lane.example"));
    // A missing n, a changed digit, a cut end or a lost minus is too much to be a misreading.
    EXPECT_FALSE(may_be_misread("wie", "wien"));
    EXPECT_FALSE(may_be_misread("100", "150"));
    EXPECT_FALSE(may_be_misread("AB-1", "AB-1234"));
    EXPECT_FALSE(may_be_misread("50", "-50"));
}

TEST(TypedValue, IsAPlainNumberForAFieldWithItsUnit)
{
    struct Case
    {
        // Empty stands for no result, which value_or below turns into the same text.
        const char *typed, *held, *plain = "";
    };
    // The unit goes only if the held text has the same one or none, so 90 mm stays as typed beside
    // 5 cm. Group marks go too, while the decimal mark stays: -1.250,50 becomes -1250,50. Where
    // the held text uses the other decimal mark, or 1.250 could be read two ways, there is no
    // result.
    for (const auto& [typed, held, plain] : {
             Case{"7.5 kg", "2.00 kg", "7.5"},
             {"15%", "5 %", "15"},
             {"$ 99.90", "$ 10.00", "99.90"},
             {"-1.250,50 \u20ac", "10,00 \u20ac", "-1250,50"},
             {"1,234,567", "", "1234567"},
             {"1'250", "", "1250"},
             {"12 m", "2.00", "12"},
             {"90 mm", "5 cm"},
             {"7.5 kg", "2,00 kg"}, // which would make 75 of it
             {"15 \u20ac", "$ 10"},
             {"15 \u20ac", "5 %"},
             {"2.5", "1"}, // as it is
             {"1.250 kg", "2.00 kg"},
             {"4020 Linz", ""},
             {"3.4.2027", ""},
         })
        EXPECT_EQ(plain_number(typed, held).value_or(""), plain) << typed << " behind " << held;
}
