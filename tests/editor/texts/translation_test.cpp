/*
 * Checks the filling of templates with Python's format syntax: places by order, number or name,
 * with formats and conversions, and what happens when a value is missing or unsuitable.
 */
#include "editor/core/texts/translation.h"

#include <gtest/gtest.h>

using tarvik::editor::fill;

TEST(Fill, PutsEachValueIntoItsPlace)
{
    EXPECT_EQ(fill("Every day at {:02d}:{:02d}.", {7, 5}), "Every day at 07:05.");
    EXPECT_EQ(fill("{1} before {0}", {"a", "b"}), "b before a");
    EXPECT_EQ(
        fill("{day}. den v {months} v {hour:02d}", {{"months", QString("říjnu")}, {"day", 3}, {"hour", 9}}),
        "3. den v říjnu v 09");
    // As in Python, !r quotes a text, and with double quotes if it contains a single one.
    EXPECT_EQ(
        fill("Result ({type}): {value!r}\n{error}", {{"type", "str"}, {"value", "it's"}, {"error", ""}}),
        "Result (str): \"it's\"\n");
    EXPECT_EQ(fill("Profile: {profile_name}", {{"profile_name", "night"}}), "Profile: night");
    EXPECT_EQ(fill("{0!s}, {0}, {0!r}", {"x"}), "x, x, 'x'");
    EXPECT_EQ(fill("{} {} {}", {1.0, true, nullptr}), "1.0 True None");
}

TEST(Fill, LeavesAPlaceThatNothingFits)
{
    // The named place doesn't use up a value, so {} still gets the first one.
    EXPECT_EQ(fill("{name}, {} and {3}", {"x"}), "{name}, x and {3}");
    EXPECT_EQ(fill("{:02d} files", {"many"}), "{:02d} files");
    EXPECT_EQ(fill("an open { brace", {1}), "an open { brace");
}

TEST(Fill, TakesNothingFromTheValuesForAPlace)
{
    // Values are inserted in a single pass, so the "{1}" that comes from the first value isn't
    // filled with "b".
    EXPECT_EQ(fill("{} {}", {"{1}", "b"}), "{1} b");
}
