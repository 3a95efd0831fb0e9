/*
 * Checks how text is turned into decimals and dates. Tables pair an input with the exact text
 * expected back, so a reading that is merely close fails. Amounts need no language, while a date
 * is read against a list of languages that decides the month names and the order of day and month.
 * Text that cannot be read as a whole gives an empty result instead of an exception.
 */
#include "tarvik/base/errors.h"
#include "tarvik/text/amount.h"
#include "tarvik/text/date_text.h"

#include <gtest/gtest.h>

using namespace tarvik;

TEST(Amount, is_read_as_people_write_it)
{
    struct Case
    {
        const char* text;
        const char* number;
    };
    // A mark that repeats, or stands before another kind of mark, groups thousands: 1.234.567,8
    // becomes 1234567.8. A lone comma is a decimal mark even before three digits, so 1,234 becomes
    // 1.234.
    for (auto [text, number] : {
             Case{"1 234,50 Kč", "1234.50"},
             {"-1.000,00", "-1000.00"},
             {"100,-", "100"},
             {"1.000,- Kč", "1000"},
             {".75", "0.75"},
             {"1.234.567,8", "1234567.8"},
             {"1,234", "1.234"},
             {"-1 000,50", "-1000.50"},
             {"USD 12.30", "12.30"},
             {"12 EUR", "12"},
             {"1\u00A0234\u202F567", "1234567"},
             {"١٢", "12"},
             {"1 . 000 , -", "1000"},
             {"1.000,\u2013 €", "1000"},
             {"\u2212 12 , 50", "-12.50"},
             {"\u201312,50", "-12.50"},
             {"Cena \u2013 500", "500"},
             {"Total. -5.50", "-5.50"},
         }) {
        auto amount = convert_to_decimal(text);
        // Leaves the test at once, because the next line dereferences the result.
        ASSERT_TRUE(amount) << text;
        EXPECT_EQ(amount->text(), number) << text;
    }
    // A digit run broken by a letter or an inner dash is refused as a whole, not cut to its first
    // number.
    for (const char* text : {"", "abc", "-", ".", "12a5", "10-20", "Kč"})
        EXPECT_FALSE(convert_to_decimal(text)) << text;
    EXPECT_EQ(convert_to_decimal(Value(0.1))->text(), "0.1");
    EXPECT_EQ(convert_to_decimal(Value(12))->text(), "12");
    EXPECT_THROW(convert_to_decimal(Value()), TypeError);
}

TEST(DateText, is_read_as_the_language_writes_it)
{
    struct Case
    {
        const char* text;
        const char* language;
        const char* time;
    };
    // Slashes follow the language: 3/4/24 is 3 April in cs but March 4 in en. With 25/4/2024 the
    // first number cannot be a month, so en takes it as the day.
    for (auto [text, language, time] : {
             Case{"12. března 2024", "cs", "2024-03-12T00:00:00"},
             {"12.3.2024", "cs", "2024-03-12T00:00:00"},
             {"Pátek 1. 12. 2023 v 14:05", "cs", "2023-12-01T14:05:00"},
             {"12. ČERVENCE 2024", "cs", "2024-07-12T00:00:00"},
             {"3/4/24", "cs", "2024-04-03T00:00:00"},
             {"3/4/24", "en", "2024-03-04T00:00:00"},
             {"25/4/2024", "en", "2024-04-25T00:00:00"},
             {"March 12th, 2024 2:30 pm", "en", "2024-03-12T14:30:00"},
             {"12 Sept 2024 12:05:09 am", "en", "2024-09-12T00:05:09"},
             {"5. März 2024", "de", "2024-03-05T00:00:00"},
             {"5 marca 2024", "pl", "2024-03-05T00:00:00"},
             {"2024/03/05", "en", "2024-03-05T00:00:00"},
             {"2024-03-05T10:00:00.5+02:00", "cs", "2024-03-05T10:00:00.500000+02:00"},
         }) {
        auto read = convert_to_datetime(text, {language});
        ASSERT_TRUE(read) << text;
        EXPECT_EQ(iso_text(*read), time) << text;
    }
    // Numbers out of range are refused, not rolled over: 31.2.2024 does not become a day in March.
    for (const char* text : {"", "Faktura", "1 234", "12.13.2024", "31.2.2024", "257.3.2024", "1.3.67560",
                             "12. March 2024", "březen", "1.2.3.4"})
        EXPECT_FALSE(convert_to_datetime(text)) << text;
    EXPECT_TRUE(convert_to_datetime("12. March 2024", {"cs", "en"}));
}

TEST(DateText, may_be_relative_to_now)
{
    DateTime now(DateTime::now_local().fields());
    struct Case
    {
        const char* text;
        const char* language;
        int days;
    };
    // Days are counted from now, so two weeks back is -14, or -1209600 seconds.
    for (auto [text, language, days] : {Case{"yesterday", "en", -1},
                                        {"in 3 days", "en", 3},
                                        {"včera", "cs", -1},
                                        {"před 2 týdny", "cs", -14}}) {
        auto read = convert_to_datetime(text, {language});
        ASSERT_TRUE(read) << text;
        // The minute of tolerance covers the time that passes between taking now and each
        // conversion.
        EXPECT_NEAR(std::chrono::duration<double>(*read - now).count(), days * 86400.0, 60) << text;
    }
}
