/*
 * Checks which texts ObjectTextMatchingService gives to which controls, how FieldLabels pairs
 * names with fields, and how a UIGroup stores, selects and prints its texts. The matching tests
 * are tables run through two helpers: labelled takes boxes with exact coordinates and gives one
 * string per group, names_in reads a sketch of radio buttons made of characters and gives one name
 * per button. The UIGroup tests need no matching; they build a group from words and hand in the
 * scores that a search would compute.
 */
#include "support/word_boxes.h"
#include "tarvik/base/text.h"
#include "tarvik/recognition/field_labels.h"
#include "tarvik/recognition/text_matching.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using enum TarvikCoreElementLabels;
using testing::ElementsAre;
using testing::IsEmpty;

// "input: Name" for each group; the order is that of the result.
std::vector<std::string> labelled(const std::vector<BoundBox>& texts, const std::vector<BoundBox>& controls)
{
    std::vector<std::string> groups;
    for (const UIGroupPtr& group : ObjectTextMatchingService("robot").merge_ocr_data_with_prediction_data(
             texts, controls, UiSize(1000, 1000))) {
        // The label of the box has to agree with the type of the group, also where the service
        // changes the type, as for a button without text that becomes an input.
        EXPECT_EQ(enum_text(group->bbox().label), enum_text(group->type()));
        // A group without texts gives just "input:", so a control that got no label stays visible
        // in the expectation.
        std::string text = enum_text(group->type()) + ":";
        for (const BoundBox& box : group->text_boxes())
            text += " " + box.text;
        groups.push_back(text);
    }
    return groups;
}

TEST(TextMatching, GivesEachControlItsLabel)
{
    // The input reaches from 100 to 130, so a text from 105 to 125 stands on its row and one from
    // 75 to 95 ends 5 pixels above it.
    const BoundBox input(300, 100, 500, 130, INPUT_ELEMENT), check_box(300, 200, 320, 220, CHECK_BOX_ELEMENT),
        button(300, 300, 400, 340, BUTTON_ELEMENT), area(300, 400, 500, 500, TEXT_AREA_ELEMENT);
    // Distance and direction count together. "Name" ending at 200 is taken from 100 pixels to the
    // left, because it stands on the row; at the same distance but above the row it is not. "Town"
    // ending at 280 wins over a "Name" that ends at 180. Above the input, a text beginning at its
    // left edge 300 is taken, one in the middle or 10 pixels before the edge loses to "Street" on
    // the row.
    struct
    {
        // For check boxes the text behind comes first. "Half" begins 10 pixels behind the first
        // box and ends 20 before the second, so it belongs to the first and "None" to the second,
        // while "Full" in front stays without a box. A row title such as "Backup :" is the
        // exception: it is added to the choice.
        const char* what;
        // One text may serve several controls: "OK" inside two nested buttons names both, and
        // "Import" names the button it stands on and the check box beside it. The same control
        // given twice yields one group.
        std::vector<BoundBox> texts, controls;
        // Groups come in the order of the result, which may differ from that of the controls: an
        // input given after a text area can precede it. Where a control gets two texts, the group
        // also holds them joined, so each word appears twice.
        std::vector<std::string> expected;
    } const CASES[] = {
        {"far to the left, on the row of the input",
         {word("Name", 150, 105, 200, 125)},
         {input},
         {"input: Name"}},
        {"as far, but with another label between",
         {word("Name", 150, 105, 180, 125), word("Town", 240, 105, 280, 125)},
         {input},
         {"input: Town"}},
        {"right of the input, where nothing stands left of any",
         {word("Name", 600, 105, 650, 125)},
         {input},
         {"input: Name"}},
        {"left of the input, though a hint follows, and the row above begins with an input",
         {word("Help", 510, 25, 550, 45), word("Name", 240, 105, 290, 125),
          word("optional", 510, 105, 590, 125)},
         {BoundBox(300, 20, 500, 50, INPUT_ELEMENT), input},
         {"input: Name", "input:"}},
        {"right in front of the input, though one without a name begins closer below",
         {word("Name", 240, 105, 280, 125)},
         {input, BoundBox(240, 135, 440, 165, TEXT_AREA_ELEMENT)},
         {"input: Name", "textarea:"}},
        {"the same farther off, in a column of names",
         {word("Town", 150, 105, 190, 125), word("Citizenship", 150, 205, 280, 225)},
         {input, BoundBox(150, 135, 350, 165, TEXT_AREA_ELEMENT),
          BoundBox(300, 200, 500, 230, INPUT_ELEMENT)},
         {"input: Town", "input: Citizenship", "textarea:"}},
        {"below, when the one on its row stands far off and alone",
         {word("Town", 150, 105, 190, 125)},
         {BoundBox(400, 100, 600, 130, TEXT_AREA_ELEMENT), BoundBox(150, 135, 350, 165, INPUT_ELEMENT)},
         {"input: Town", "textarea:"}},
        {"as far, but above the row", {word("Name", 150, 75, 200, 95)}, {input}, {"input:"}},
        {"just above the input", {word("Name", 300, 75, 350, 95)}, {input}, {"input: Name"}},
        {"not that of the group, in the middle above a field and its name",
         {word("Address", 330, 75, 390, 95), word("Street", 240, 105, 290, 125)},
         {input},
         {"input: Street"}},
        {"not that of the group, which begins a little before the field",
         {word("Address", 290, 75, 350, 95), word("Street", 240, 105, 290, 125)},
         {input},
         {"input: Street"}},
        {"not the last cell of a table",
         {word("Name", 300, 15, 350, 30), word("Price", 400, 15, 450, 30), word("Cup", 300, 45, 350, 60),
          word("12", 400, 45, 450, 60), word("Pot", 300, 75, 350, 90), word("19", 400, 75, 450, 90)},
         {input},
         {"input:"}},
        {"right of a check box", {word("Agree", 325, 200, 400, 220)}, {check_box}, {"checkbox: Agree"}},
        {"in front of the next choice, whose own box was not recognised",
         {word("Full", 270, 200, 290, 220), word("Half", 330, 200, 350, 220),
          word("None", 400, 200, 420, 220)},
         {check_box, BoundBox(370, 200, 390, 220, CHECK_BOX_ELEMENT)},
         {"checkbox: Half", "checkbox: None"}},
        {"behind the text of another choice, whose box was not recognised",
         {word("Yes", 325, 200, 350, 220), word("No", 360, 200, 380, 220)},
         {check_box},
         {"checkbox: Yes"}},
        {"of a choice whose box was not recognised, in front of the next one",
         {word("Daily", 240, 200, 285, 220), word("Weekly", 325, 200, 380, 220)},
         {check_box},
         {"checkbox: Weekly"}},
        {"of a row, in front of a choice with a text of its own",
         {word("Backup :", 240, 199, 285, 219), word("Weekly", 325, 200, 380, 220)},
         {check_box},
         {"checkbox: Backup : Weekly Backup : Weekly"}},
        {"on a button right of a check box",
         {word("Import", 335, 200, 400, 220)},
         {check_box, BoundBox(325, 195, 410, 225, BUTTON_ELEMENT)},
         {"button: Import", "checkbox: Import"}},
        {"inside two controls",
         {word("OK", 310, 310, 330, 330)},
         {button, BoundBox(305, 305, 340, 335, BUTTON_ELEMENT)},
         {"button: OK", "button: OK"}},
        {"two words in a button",
         {word("In", 350, 310, 380, 330), word("Log", 310, 312, 345, 332)},
         {button},
         {"button: In Log Log In"}},
        {"a button without text is an input", {}, {button}, {"input:"}},
        {"an icon in a button has its text",
         {word("OK", 340, 310, 360, 330)},
         {button, BoundBox(305, 310, 325, 330, ICON_ELEMENT)},
         {"button: OK", "icon: OK"}},
        {"an icon beside an input passes its text on",
         {word("Find", 275, 128, 303, 140)},
         {BoundBox(280, 105, 298, 125, ICON_ELEMENT), input},
         {"icon: Find", "input: Find"}},
        {"but not to a button that is itself an icon",
         {word("Find", 305, 275, 333, 290)},
         {BoundBox(300, 250, 325, 275, ICON_ELEMENT), BoundBox(300, 292, 325, 317, BUTTON_ELEMENT),
          BoundBox(300, 292, 325, 317, ICON_ELEMENT)},
         {"icon: Find", "button:", "icon:"}},
        {"one prediction given twice", {word("Text", 300, 400, 340, 420)}, {area, area}, {"textarea: Text"}},
        {"nothing was predicted", {word("Text", 300, 400, 340, 420)}, {}, {}},
    };
    for (const auto& [what, texts, controls, expected] : CASES)
        EXPECT_EQ(labelled(texts, controls), expected) << what;
}

// Each "o" in the picture is a radio button. Gives their texts from the top left to the bottom right.
std::vector<std::string> names_in(const std::string& picture)
{
    // A character is 8 pixels wide and a text 12 high. The button for an "o" is a square of 12
    // that reaches 2 pixels beyond its character on both sides: in column 5 it spans 138 to 150.
    // One blank between a word and an "o" is therefore a gap of 6 pixels.
    constexpr int WIDTH = 8, LINE = 20, HEIGHT = 12;
    std::vector<BoundBox> texts, controls;
    int y = 100;
    for (const std::string& line : split(picture, "\n")) {
        // Each turn takes one word. For the last word of a line find gives npos, which min turns
        // into the length of the line; the search for the next word then gives npos and ends the
        // loop.
        for (std::size_t begin = line.find_first_not_of(' '); begin != line.npos;) {
            const std::size_t end = std::min(line.find(' ', begin), line.size());
            const int x = 100 + WIDTH * static_cast<int>(begin), x_end = 100 + WIDTH * static_cast<int>(end);
            const std::string text = line.substr(begin, end - begin);
            if (text == "o")
                controls.emplace_back(x - 2, y, x + HEIGHT - 2, y + HEIGHT, RADIO_BUTTON_ELEMENT);
            else
                texts.push_back(word(text, x, y, x_end, y + HEIGHT));
            begin = line.find_first_not_of(' ', end);
        }
        y += LINE;
    }
    std::vector<UIGroupPtr> groups = ObjectTextMatchingService("robot").merge_ocr_data_with_prediction_data(
        texts, controls, UiSize(1000, 1000));
    // Sorts by the top edge and then the left one, because the order of the service need not be
    // that of reading.
    std::ranges::sort(groups, {}, [](const UIGroupPtr& group) {
        return std::pair(group->bbox().y_min, group->bbox().x_min);
    });
    std::vector<std::string> names;
    // A button without a name gives an empty string, so the names stay in step with the buttons.
    for (const UIGroupPtr& group : groups)
        names.push_back(group->contains_text() ? group->text_boxes().front().text : "");
    return names;
}

TEST(TextMatching, FindsAllNamesOfARowOnTheSameSideOfTheirSwitches)
{
    // A single button often cannot tell its side: in "Yes: o No: o" the word "No:" has one blank
    // on either side, and only the row as a whole shows that names stand in front. The side may
    // still change within a line when the parts are far from each other, as in "o Daily     Dark
    // o".
    struct
    {
        // A line break puts the next words 20 pixels lower, which makes names above or below their
        // buttons. In the last picture each button has a head above it and a name on its row, and
        // none of them is chosen.
        const char* picture;
        std::vector<std::string> names;
    } const CASES[] = {
        {"Yes: o No: o", {"Yes:", "No:"}},
        {"Bread o   Milk o   Fruit o", {"Bread", "Milk", "Fruit"}},
        {"Bread o   Milk o      optional", {"Bread", "Milk"}},
        {"Yes: o No: o Optional", {"Yes:", "No:"}},
        {"o Yes o No", {"Yes", "No"}},
        {"Gender o male  o female", {"male", "female"}},
        {"Gender: o male o female", {"male", "female"}},
        {"Menu                         Yes o No o", {"Yes", "No"}},
        {"o Daily     Dark o", {"Daily", "Dark"}},
        {"  good    fair    poor\n   o       o       o", {"good", "fair", "poor"}},
        {"        o       o\n Tea   good    poor", {"good", "poor"}},
        {"  o     o\n good  poor\n  o     o\n  tea  milk", {"good", "poor", "tea", "milk"}},
        {"       yes  no\nTea     o   o\nMilk    o   o", {"", "", "", ""}}, // which of them is meant?
    };
    for (const auto& [picture, names] : CASES)
        EXPECT_EQ(names_in(picture), names) << picture;
}

TEST(FieldLabels, GiveNoFieldBeforeTheLabelThoughTheFirstLabelWasReadWithWhatItsFieldHolds)
{
    // The first label was read as "Name Ann" and reaches to 330, which is 30 pixels into the
    // field. "Town" begins 5 pixels behind the field and must get no field from that.
    const Area input(300, 100, 500, 130);
    const BoundBox town = word("Town", 505, 105, 550, 125);
    EXPECT_EQ(FieldLabels({input}, {word("Name Ann", 240, 105, 330, 125), town}).field_of(town), nullptr);
}

TEST(FieldLabels, PassOverTheUnitInFrontOfAFieldButNoOtherLabel)
{
    const Area input(300, 100, 500, 130);
    // "Fee" ends 170 pixels before the field, and the second text stands between them from 250 to
    // 290. Whether "Fee" keeps the field depends only on what that text says.
    const BoundBox fee = word("Fee", 100, 105, 130, 125);
    // Length and capitals do not decide it: "CHF" is passed over while "PLZ" below is a label, and
    // "ca ." is passed over while "Nr ." is not.
    for (const char* unit : {"$", "€", "CHF", "Kč", "https : / /", "+ 49", "ca ."})
        EXPECT_NE(FieldLabels({input}, {fee, word(unit, 250, 105, 290, 125)}).field_of(fee), nullptr) << unit;
    for (const char* label : {"PLZ", "To", "Town", "Nr ."})
        EXPECT_EQ(FieldLabels({input}, {fee, word(label, 250, 105, 290, 125)}).field_of(fee), nullptr)
            << label;
}

TEST(FieldLabels, DoNotTakeAMessageOverThePageForLabelsOnTheRight)
{
    // The two cells have no names of their own. The message stands on their rows but 450 pixels to
    // the right; if its words counted as labels, the page would seem to have its names on the
    // right, and "Name" on the left could lose its field.
    const Area input(300, 100, 500, 130), cell(100, 300, 250, 330), other_cell(100, 340, 250, 370);
    const BoundBox name = word("Name", 200, 105, 250, 125);
    const FieldLabels labels({input, cell, other_cell},
                             {name, word("Welcome", 700, 305, 800, 325), word("Tour", 700, 345, 750, 365)});
    // Ends the test here if there is no field, since the next line follows the pointer.
    ASSERT_NE(labels.field_of(name), nullptr);
    EXPECT_EQ(*labels.field_of(name), input);
}

TEST(FieldLabels, TakeNoWordBeyondTheNameOfAHighField)
{
    // The field is 150 pixels high, so both words lie beside it although their tops differ by 11.
    // "Address" ends 10 pixels before the field and stands between it and "Categories", which
    // therefore gets nothing.
    const Area address(460, 170, 1210, 320);
    const BoundBox menu = word("Categories", 80, 225, 150, 240), name = word("Address", 390, 236, 450, 250);
    const FieldLabels labels({address}, {menu, name});
    EXPECT_EQ(labels.field_of(menu), nullptr);
    ASSERT_NE(labels.field_of(name), nullptr);
}

TEST(FieldLabels, TellHeadingsFromLabelsWithAHint)
{
    // In both checks two texts stand above the first field, and the name of the second field, 10
    // high, gives the measure. "Address" is 13 high, more than that name, and is a heading.
    // "Password" is 10 high like the name, and only the hint below it is smaller, with 8.
    const Area street(40, 76, 240, 101), town(40, 130, 240, 155);
    const BoundBox name = word("Town", 40, 115, 75, 125);
    const BoundBox heading = word("Address", 40, 46, 110, 59), label = word("Street", 40, 62, 80, 72);
    EXPECT_EQ(FieldLabels({street, town}, {heading, label, name}).field_named_by(heading), nullptr);
    const BoundBox password = word("Password", 40, 48, 100, 58), hint = word("secret", 40, 63, 80, 71);
    EXPECT_NE(FieldLabels({street, town}, {password, hint, name}).field_named_by(password), nullptr);
}

TEST(TextMatching, RefusesControlsWithoutARuleForTheirLabels)
{
    // A control of a kind the service has no rule for raises an error instead of being left out of
    // the result.
    EXPECT_THROW(labelled({word("a", 0, 0, 9, 9)}, {BoundBox(50, 50, 60, 60, SUB_IMAGE)}), ValueError);
    // A window is refused even earlier, when the element itself is made.
    EXPECT_THROW(UIElement(BoundBox(0, 0, 1, 1, WINDOW)), ValueError);
}

UIGroup text_group(const std::vector<BoundBox>& words)
{
    // The merged box serves both as the element and as its text. The group then holds the whole
    // line first and the words after it, and this is the order in which the scores below are
    // given.
    UIElement line(merge_bboxes(words));
    return UIGroup(line, line);
}

TEST(UIGroup, ChoosesTheBestText)
{
    using enum FindMethod;
    UIGroup text = text_group({word("a", 0, 0, 9, 9), word("b", 10, 0, 19, 9)});
    struct
    {
        // One score for each of "a b", "a" and "b". AUTO picks the highest, and of two equal ones
        // the earlier: 0.9 and 0.9 give "a". EQUAL refuses 0.9, which SIMILAR accepts.
        std::vector<double> scores;
        // EXCLUSIVE asks about the whole text alone, so a full score for "a" does not help when "a
        // b" has 0.4. GLOBAL gives back each text that fits, not just the best one.
        FindMethod method;
        std::vector<std::string> expected;
    } const CASES[] = {
        {{0.4, 1.0, 0.0}, AUTO, {"a"}},
        {{0.0, 0.9, 0.9}, AUTO, {"a"}},
        {{0.4, 1.0, 0.0}, EQUAL | EXCLUSIVE, {}},
        {{1.0, 0.4, 0.0}, EQUAL | EXCLUSIVE, {"a b"}},
        {{0.9, 0.4, 0.0}, EQUAL | EXCLUSIVE, {}},
        {{0.9, 0.4, 0.0}, SIMILAR | EXCLUSIVE, {"a b"}},
        {{1.0, 0.2, 1.0}, EQUAL | GLOBAL, {"a b", "b"}},
    };
    for (const auto& [scores, method, expected] : CASES)
        EXPECT_EQ(texts_of(text.get_bound_box_with_text(scores, method)), expected) << printed(method);
    // The group has three text boxes, so a single score is refused rather than applied to the
    // first.
    EXPECT_THROW(text.get_bound_box_with_text({1.0}, AUTO), RuntimeError);

    // The scores still belong to the line and its two words; the box of the button takes none.
    UIGroup button(UIElement(BoundBox(0, 0, 50, 20, BUTTON_ELEMENT)), text.ui_element());
    auto found = button.get_bound_box_with_text({0.1, 0.2, 1.0}, EQUAL | GLOBAL);
    ASSERT_EQ(found.size(), 1u);
    // A hit inside a control stands for the control: identity, label and width are those of the
    // button, and only the text comes from the word that was found.
    EXPECT_EQ(found[0].identifier, button.bbox().identifier);
    EXPECT_EQ(found[0].label, BUTTON_ELEMENT);
    EXPECT_EQ(found[0].width(), 50);
    EXPECT_EQ(found[0].text, "b");
}

TEST(UIGroup, HoldsEachTextOnce)
{
    UIGroup group = text_group({word("a", 0, 0, 9, 9), word("b", 10, 0, 19, 9)});
    // "b" is already in the group and "c" is given twice, so only one of the three boxes is added.
    group.append_unique_text_boxes(
        {word("b", 10, 0, 19, 9), word("c", 20, 0, 29, 9), word("c", 20, 0, 29, 9)});
    EXPECT_THAT(texts_of(group.text_boxes()), ElementsAre("a b", "a", "b", "c"));
    // The empty text comes second, yet "d" in front of it is not added either. The count that
    // stays at 4 shows that a refused list changes nothing.
    EXPECT_THROW(group.append_unique_text_boxes({word("d", 0, 0, 9, 9), word("", 0, 0, 9, 9)}), ValueError);
    EXPECT_EQ(group.text_boxes().size(), 4u);
    EXPECT_THROW(group.append_text_element(UIElement(BoundBox(0, 0, 1, 1, BUTTON_ELEMENT))), ValueError);
    EXPECT_EQ(get_bbox_from_ui_group_list({std::make_shared<UIGroup>(group)}).size(), 4u);
}

TEST(UIGroup, GivesTextsAsASearchComparesThem)
{
    UIGroup group = text_group({word("\u017dlu\u0165:", 0, 0, 9, 9), word("B", 10, 0, 19, 9)});
    // The accents are taken off and the colon is set apart by a blank. Index 0 is the whole line,
    // 1 and 2 are its words.
    EXPECT_EQ(group.get_texts_with_boxes()[0].first, "Zlut : B");
    // With false as the second argument the capitals go as well.
    EXPECT_EQ(group.get_texts_with_boxes(true, false)[1].first, "zlut :");
    // With false as the first argument the text stays as it was read, accents and colon included.
    EXPECT_EQ(group.get_texts_with_boxes(false)[1].first, "\u017dlu\u0165:");
    auto doubled = [](const std::string& text) { return text + text; };
    // The function given last works on top of the other changes: "B" becomes small and is doubled.
    EXPECT_EQ(group.get_texts_with_boxes(true, false, doubled)[2].first, "bb");
}

}
}
