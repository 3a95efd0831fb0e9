/*
 * Checks the objects that describe what to search for, without searching. They are values: they
 * print themselves for logs, compare and hash by what they look for, and combine through
 * operators. Their constructors refuse settings that cannot work, so a bad combination fails where
 * it is written and not during the search. Several tests compare whole objects and so rely on the
 * equality rules tested here.
 */
#include "support/message_of.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"
#include "tarvik/image/image_file.h"
#include "tarvik/search/objects.h"

#include <fstream>
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using enum FindMethod;

TEST(SearchObjects, NameThemselvesInLogs)
{
    Text name("Name"), edit("Edit");
    // An index is printed in brackets when one was given, though ClosestElement shows its 0 even
    // without one. Limits left out appear as None, and a picture's size is printed as rows,
    // columns and channels.
    const std::pair<SearchTarget, std::string> CASES[] = {
        {Text(), "<Text '' FindMethod.AUTO/>"},
        {Text("Total", EQUAL | EXCLUSIVE), "<Text 'Total' FindMethod.EQUAL|EXCLUSIVE/>"},
        {Button("OK", EQUAL, false, 1), "<Button 'OK' FindMethod.EQUAL [1]/>"},
        {RegexText("a+", {}, {}, true), "<RegexText '(??UNICODE)a+' FindMethod.REGEX/>"},
        {Number(), R"(<Number '^(\d+)$' FindMethod.REGEX/>)"},
        {Or({Button("Log In"), Button("Sign In")}),
         "<Or <Button 'Log In' FindMethod.AUTO/>, <Button 'Sign In' FindMethod.AUTO/>/>"},
        {OnTheRight(edit, name),
         "<OnTheRight F: <Text 'Edit' FindMethod.AUTO/>, R: <Text 'Name' FindMethod.AUTO/>/>"},
        {ClosestElement(edit, Area(1, 2, 3, 4)),
         "<ClosestElement F: <Text 'Edit' FindMethod.AUTO/>, R: <Area [1, 2],[3, 4]/> [0]/>"},
        {CustomBox(name, -10, 30, {}, 30),
         "<CustomBox <Text 'Name' FindMethod.AUTO/> [-10, 30], [None, 30]/>"},
        {CustomSearchObject(name, "LoginForm"), "<LoginForm <Text 'Name' FindMethod.AUTO/>/>"},
        {LargestSize::Area(Button("OK")), "<Area cmp=area tl=0 <Button 'OK' FindMethod.AUTO/>/>"},
        {LargestSize::Width(name, 5, 1), "<Width cmp=width tl=5 <Text 'Name' FindMethod.AUTO/> [1]/>"},
        {BoundaryArea(name, edit, BoundaryType::EXCLUDE_FIRST_WIDTH),
         "<BoundaryArea f_bound=<Text 'Name' FindMethod.AUTO/> s_bound=<Text 'Edit' FindMethod.AUTO/> "
         "type=BoundaryType.EXCLUDE_FIRST_WIDTH/>"},
        {Image(Screen(cv::Mat(24, 80, CV_8UC3))), "<Image '(24, 80, 3)' path=None th=0.85/>"},
    };
    for (const auto& [object, text] : CASES)
        EXPECT_EQ(object.text_form(), text);

    EXPECT_EQ(Button("OK").debug_form(), "<Button (False) (None) SearchObjectType.BUTTON_ELEMENT-"
                                         "UIElementType.BUTTON_ELEMENT-'OK'-FindMethod.AUTO/>");
    // The reference is printed first here, although the constructor takes it second.
    EXPECT_EQ(Below(edit, name).debug_form(),
              "<Below (True) ref: <Text 'Name' FindMethod.AUTO/>, obj_to_find: "
              "<Text 'Edit' FindMethod.AUTO/>/>");
}

TEST(SearchObjects, AreEqualWhenTheyLookForTheSame)
{
    auto picture = std::make_shared<const Image>(Screen(cv::Mat(2, 2, CV_8UC3)));
    // The icon's category and the state of the check box do not count for equality, so objects
    // that differ only in these are equal. Classes may differ as well: a RegexText equals a Text
    // with the REGEX method, and an Area a BoundBox with the same corners.
    const std::pair<SearchTarget, SearchTarget> EQUAL_PAIRS[] = {
        {RegexText("a+"), Text("a+", REGEX)},
        {Icon("", AUTO, false, {}, "square"), Icon()},
        {CheckBox("x", AUTO, false, {}, false), CheckBox("x")},
        {Text("a") | Text("b"), Or({Text("a"), Text("b")})},
        {OnTheRight(Text("a"), Text("b")), OnTheRight(Text("a"), Text("b"))},
        {CustomBox(Text("a"), 1), CustomBox(Text("a"), 1)},
        {BoundaryArea(Text("a"), Text("b")), BoundaryArea(Text("a"), Text("b"))},
        {Area(1, 2, 3, 4), BoundBox(1, 2, 3, 4)},
        {picture, picture},
    };
    for (const auto& [a, b] : EQUAL_PAIRS) {
        EXPECT_TRUE(a == b) << a.text_form();
        // Equal objects must have equal hashes, or a hashed container would miss them. Different
        // objects are not checked for this below, since hashes may collide.
        EXPECT_EQ(a.hash(), b.hash()) << a.text_form();
    }

    // The order within a combination counts, and so does the anchor. Pictures and custom objects
    // are compared by identity: a second Image of the same screen is a different target.
    const std::pair<SearchTarget, SearchTarget> DIFFERENT_PAIRS[] = {
        {Number(), RegexText(R"(^(\d+)$)")}, // strict
        {Text("a"), Button("a")},
        {Text("a") | Text("b"), Text("b") | Text("a")},
        {Text("a") | Text("b"), Text("a") & Text("b")},
        {OnTheLeft(Text("a"), Text("b")), OnTheRight(Text("a"), Text("b"))},
        {Above(Text("a"), Text("b")), Above(Text("a"), Text("b"), TableAnchor::MIDDLE)},
        {picture, Image(picture->image)},
        {CustomSearchObject(Text("a")), CustomSearchObject(Text("a"))},
        {Text("a"), Area(1, 2, 3, 4)},
    };
    for (const auto& [a, b] : DIFFERENT_PAIRS)
        EXPECT_FALSE(a == b) << a.text_form();
}

TEST(SearchObjects, ChainsOfOneOperatorBecomeOneCombination)
{
    Text a("a"), b("b"), c("c"), d("d");
    EXPECT_EQ(a | b | c, Or({a, b, c}));
    // Both sides are flattened when they use the same operator, so the result has four members and
    // not two pairs.
    EXPECT_EQ((a | b) | (c | d), Or({a, b, c, d}));
    EXPECT_EQ(a & (b & c), And({a, b, c}));
    // Another operator stays nested: the pair a & b is a single member of the outer combination,
    // which keeps the meaning of the brackets.
    EXPECT_EQ((a & b) | c, Or({a & b, c}));
    EXPECT_EQ(a & (b | c), And({a, b | c}));
}

TEST(SearchObjects, RefuseWhatCannotBeSearched)
{
    EXPECT_EQ(message_of<ValueError>([] { Text("x", EQUAL | SUBSTRING); }),
              "Invalid combination of find_method=<FindMethod.EQUAL|SUBSTRING: 12> was specified");
    // A regex cannot be combined with another way of comparing, but the GLOBAL flag only modifies
    // it and is accepted below.
    EXPECT_THROW(RegexText("a", {}, EQUAL), ValueError);
    EXPECT_EQ(RegexText("a", {}, GLOBAL | REGEX).find_method, REGEX | GLOBAL);
    EXPECT_THROW(Icon("", AUTO, false, {}, "no such icon"), ValueError);
    EXPECT_EQ(message_of<ValueError>([] { Above(Text(), Text(), TableAnchor::LEFT | TableAnchor::RIGHT); }),
              "Invalid combination of TableAnchor flag was specified.");
    EXPECT_EQ(message_of<ValueError>([] { BaseLargestSize(Text(), "depth"); }),
              "Invalid type of comparison_method='depth'");
    EXPECT_EQ(message_of<ValueError>([] { BoundaryArea(); }), "At least one boundary must be set!");
    // A null pointer is refused on construction, so code that receives a target need not check for
    // one. The braces keep the statement from being read as a declaration.
    EXPECT_THROW(SearchTarget{SearchObjectPtr()}, TypeError);
}

TEST(SearchObjects, ConditionsOfIconsAndCheckBoxesReachTheSearch)
{
    Icon square("", AUTO, false, {}, "square");
    EXPECT_EQ(square.category, IconCategory::SQUARE);
    // The category is kept twice: as an enum value in the object and by its name in the extra
    // information.
    EXPECT_EQ(square.extra_info, (ValueMap{{"category", "square"}}));
    EXPECT_EQ(Icon("", AUTO, false, {}, "").category, std::nullopt);
    // False is a condition of its own, to find unchecked boxes only. Without the argument nothing
    // is stored, which leaves the state open.
    EXPECT_EQ(CheckBox("x", AUTO, false, {}, false).extra_info, (ValueMap{{"is_checked", false}}));
    EXPECT_TRUE(CheckBox("x").extra_info.empty());
}

TEST(SearchObjects, FactoriesMakeOneObjectForEachText)
{
    EXPECT_THAT(TextFactory::basic({"a", "b"}, 2),
                testing::ElementsAre(Text("a", AUTO, 2), Text("b", AUTO, 2)));
    // The regex factory adds the REGEX method itself, and its last argument adds GLOBAL to it.
    EXPECT_THAT(RegexFactory::basic({"a"}, 1, true), testing::ElementsAre(Text("a", REGEX | GLOBAL, 1)));
}

TEST(SearchObjects, ATableAnchorNamesOneColumn)
{
    using enum TableAnchor;
    // Valid means exactly one of the columns or NONE. DISTANCE and THRESHOLD only refine a column,
    // so they are refused when they stand alone.
    for (TableAnchor valid : {LEFT, RIGHT | THRESHOLD, MIDDLE | DISTANCE | THRESHOLD, NONE})
        EXPECT_TRUE(is_valid(valid)) << printed(valid);
    for (TableAnchor invalid : {LEFT | RIGHT, NONE | LEFT, DISTANCE, THRESHOLD})
        EXPECT_FALSE(is_valid(invalid)) << printed(invalid);

    EXPECT_FALSE(Above(Text(), Text(), NONE).same_alignment);
    Below below(Text("a"), Text("b"), LEFT | DISTANCE, 2);
    // Empty arguments keep both texts, while the given anchor replaces the old one: LEFT |
    // DISTANCE becomes LEFT.
    EXPECT_EQ(*below.copy({}, {}, LEFT), Below(Text("a"), Text("b"), LEFT));
}

TEST(SearchObjects, APictureComesFromAReadableFile)
{
    TemporaryFolder folder;
    auto path = folder.path() / "ok.png", broken = folder.path() / "broken.png";
    save_image(path, cv::Mat(2, 3, CV_8UC3, cv::Scalar(1, 2, 3)));
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // it is read below.
    std::ofstream(broken) << "no picture";
    EXPECT_EQ(Image(path, 0.9, 1).text_form(), "<Image '(2, 3, 3)' path=" + path.string() + " th=0.9 [1]/>");
    // A path that does not exist and a file that holds no picture are told apart by the type of
    // the error.
    EXPECT_EQ(message_of<FileNotFoundError>([] { Image("img/ok.png"); }),
              "Path 'img/ok.png' to image is invalid");
    // The braces matter: with parentheses the statement would declare a variable named broken and
    // never read the file.
    EXPECT_THROW(Image{broken}, ValueError);
}

}
}
