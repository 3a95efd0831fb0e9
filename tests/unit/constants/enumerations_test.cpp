#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/constants/icon_category.h"
#include "tarvik/constants/keys.h"
#include "tarvik/constants/reader.h"
#include "tarvik/constants/ui.h"

#include <gmock/gmock.h>

#include <map>

namespace tarvik {
namespace {

using testing::ElementsAre;

TEST(FindMethod, TellsUsableCombinations)
{
    using enum FindMethod;
    for (FindMethod method :
         {AUTO, EQUAL, EQUAL | EXCLUSIVE, REGEX | USER_NORMALIZATION, DYNAMIC, DYNAMIC | EQUAL,
          DYNAMIC | SIMILAR, SIMILAR | CASE_SENSITIVE | GLOBAL, EQUAL | CASE_INSENSITIVE})
        EXPECT_TRUE(is_valid(method)) << printed(method);
    for (FindMethod method :
         {EQUAL | SUBSTRING, AUTO | EQUAL, AUTO | DYNAMIC, DYNAMIC | EQUAL | SIMILAR, DYNAMIC | SUBSTRING,
          DYNAMIC | REGEX, EQUAL | EXCLUSIVE | GLOBAL, EXCLUSIVE, CASE_SENSITIVE, FindMethod{}})
        EXPECT_FALSE(is_valid(method)) << printed(method);
}

TEST(BoundaryType, NamesTheFirstIncompatiblePair)
{
    using enum BoundaryType;
    EXPECT_TRUE(is_valid(EXCLUDE_FIRST | RIGHT_EDGE));
    EXPECT_TRUE(is_valid(DEFAULT | BOTH_HEIGHT));
    EXPECT_FALSE(is_valid(EXCLUDE_SECOND | BOTTOM_EDGE));
    try {
        is_valid(BOTH_WIDTH | EXCLUDE_BOTH_WIDTH, true);
        FAIL();
    } catch (const ValueError& error) {
        EXPECT_EQ(error.message(), "Flags BoundaryType.LEFT_EDGE, BoundaryType.EXCLUDE_FIRST_WIDTH are not "
                                   "compatible with each other");
    }
}

TEST(CumulativeFlag, PrintsAndSplitsCombinations)
{
    using enum BoundaryType;
    EXPECT_EQ(printed(TOP_EDGE | LEFT_EDGE), "BoundaryType.TOP_LEFT_CORNER");
    EXPECT_EQ(printed(LEFT_EDGE | DEFAULT), "BoundaryType.DEFAULT|LEFT_EDGE");
    EXPECT_THAT(single_flags(TOP_LEFT_CORNER), ElementsAre(TOP_EDGE, LEFT_EDGE));
    EXPECT_EQ(~EXCLUDE_BOTH, DEFAULT | BOTH_WIDTH | BOTH_HEIGHT);
    EXPECT_EQ(flags_from<BoundaryType>(480), EXCLUDE_BOTH);
    EXPECT_THROW(flags_from<BoundaryType>(512), ValueError);
    EXPECT_THROW(flags_from<BoundaryType>("LEFT_EDGE"), ValueError);
}

TEST(KeyChain, KeepsOrderAndTravelsByNames)
{
    using enum BaseKey;
    KeyChain copy = LEFT_CONTROL + KEY_C;
    EXPECT_EQ(copy.text(), "BaseKey.LEFT_CONTROL.KEY_C");
    EXPECT_EQ(copy.details(), "<BaseKey.LEFT_CONTROL.KEY_C: 'ctrlleft'.'c'>");
    EXPECT_THAT(std::vector(copy.begin(), copy.end()), ElementsAre(LEFT_CONTROL, KEY_C));
    EXPECT_NE(copy, KEY_C + LEFT_CONTROL);
    EXPECT_EQ(KeyChain::from_names(copy.names()), copy);
    EXPECT_EQ(KeyChain::from_names({"LEFT_ALT", "DOUBLE_HYPHEN"}), LEFT_ALT + EQUAL);
    EXPECT_EQ(KeyChain::from_value(ValueList{"ctrlleft", ValueList{"c", "c"}}), copy + KEY_C);
    EXPECT_THROW(KeyChain::from_value(ValueList{"ctrlleft", "no key"}), ValueError);
    EXPECT_EQ(enum_type(BaseKey{}).members.size(), 101u);
}

TEST(DataColumnNames, GiveEachColumnItsType)
{
    std::map<ColumnType, int> counts;
    for (const auto& member : enum_type(DataColumnNames{}).members) {
        EXPECT_EQ(member.name, ascii_upper(member.value.as_text()));
        ++counts[column_type(enum_from<DataColumnNames>(member.value))];
    }
    EXPECT_EQ(counts, (std::map<ColumnType, int>{{ColumnType::text, 42},
                                                 {ColumnType::real, 10},
                                                 {ColumnType::flag, 1},
                                                 {ColumnType::optional_flag, 3}}));
}

TEST(Enumerations, AreFoundByTheirExactValue)
{
    EXPECT_EQ(enum_from<IconCategory>("CHECK"), IconCategory::CHECK);
    EXPECT_THROW(enum_from<IconCategory>("check"), ValueError);
    EXPECT_EQ(enum_from<LayoutPositions>(3), LayoutPositions::IS_LEFT_OF);
    EXPECT_EQ(enum_text(LayoutAnchor::BOTH), "BOTH");
}

}
}
