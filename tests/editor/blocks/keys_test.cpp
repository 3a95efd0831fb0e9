/*
 * Checks the key table and what is built on it: finding a key by the code that a system reports,
 * and writing combinations as text. The first test holds the table to one row for each enum value,
 * in the order of the enum.
 */
#include "editor/core/keys/key_table.h"
#include "editor/core/keys/key_texts.h"
#include "editor/core/keys/native_keys.h"
#include "tarvik/base/exceptions.h"

#include <gmock/gmock.h>

#include <set>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using enum BaseKey;

namespace {

TEST(Keys, HaveOneRowEachAndNoCodeTwice)
{
    ASSERT_EQ(key_table().size(), enum_type(BaseKey{}).members.size());
    std::set<std::pair<int, int>> codes;
    std::size_t count = 0;
    for (std::size_t i = 0; i < key_table().size(); ++i) {
        EXPECT_EQ(key_table()[i].key, static_cast<BaseKey>(i));
        for (int column = 0; column < 3; ++column)
            if (int code = key_table()[i].codes[column]; code != NO_CODE) {
                // The column belongs to the pair, since systems may use the same number for
                // different keys. A code repeated within a column leaves the set smaller than the
                // count.
                codes.emplace(column, code);
                ++count;
            }
    }
    EXPECT_EQ(codes.size(), count);
}

TEST(Keys, AreKnownByWhatEachSystemReports)
{
    EXPECT_EQ(get_key_from_native_code(28, "Windows"), ENTER);
    EXPECT_EQ(get_key_from_native_code(0x11C, "Windows"), NUMPAD_ENTER);
    EXPECT_EQ(get_key_from_native_code(135), MENU);
    // 0 is a real code here, so NO_CODE has to be another value.
    EXPECT_EQ(get_key_from_native_code(0, "Darwin"), KEY_A);
    EXPECT_THROW(get_key_from_native_code(NO_CODE, "Darwin"), ValueError);
    EXPECT_THROW(get_key_from_native_code(1, "Plan 9"), NotImplementedError);
}

TEST(Keys, AreShownAsTheyArePressed)
{
    EXPECT_EQ(get_key_text(LEFT_CONTROL + KEY_C), "LCtrl + C");
    EXPECT_EQ(get_key_text(LEFT_CONTROL + NUMPAD_ENTER, true), "Ctrl + Enter");
    EXPECT_EQ(get_key_text({}), "");
    EXPECT_THAT(sort_key_combo({LEFT_SHIFT, KEY_C, RIGHT_CONTROL, LEFT_ALT}),
                ElementsAre(RIGHT_CONTROL, LEFT_ALT, LEFT_SHIFT, KEY_C));
    EXPECT_EQ(join_key_combination({}), std::nullopt);
}

}
