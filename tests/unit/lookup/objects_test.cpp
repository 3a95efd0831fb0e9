/*
 * Checks which boxes the search service returns for a target, and in what order, on made-up
 * screens. A Scene lists texts and controls at given places, services.know() turns it into a
 * Screen whose contents recognition knows, and find() runs a target against the fixture's current
 * screen. Results are mostly reduced to their left edges, so the x values in a scene serve as the
 * identity of its elements. A test that needs another scene has to assign `screen` before it
 * searches. Where the picture and recognition shall disagree, an altered picture is handed to
 * know() beside the scene, and where the stacking of windows matters, the fake device gets a
 * `standing` function that answers by place.
 */
#include "support/fake_services.h"
#include "support/word_boxes.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/search/errors.h"
#include "tarvik/search/objects.h"
#include "tarvik/text/regex.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using enum TarvikCoreElementLabels;

// Keeps the order of the boxes, so that a comparison checks the ranking as well as the choice. Two
// elements with the same left edge can't be told apart by it: {15, 15} for two fields in one
// column proves their number, not which came first.
std::vector<int> lefts_of(const std::vector<BoundBox>& boxes)
{
    std::vector<int> lefts;
    for (const BoundBox& box : boxes)
        lefts.push_back(box.x_min);
    return lefts;
}

// A row of the two big tables, in FindsTheRightOneFirst and TakesWhatLiesInFrontFirst. Each row
// brings its own scene, so rows don't influence one another through what is on the screen.
struct Case
{
    // Printed when the row fails. Many of these texts continue the one before ("but not a text
    // elsewhere"), so a row that is moved or inserted can make its neighbours unreadable.
    const char* what;
    Scene scene;
    SearchTarget searched;
    std::vector<int> lefts; // of the boxes, in their order
};

// GoogleTest builds a new fixture for each test, so a test may replace `screen` or the device's
// behaviour without undoing it afterwards.
struct SearchObjects : testing::Test
{
    // Reads the member `screen` at the time of the call, not the one the fixture started with. A
    // new scene therefore counts only once the result of know() is assigned to it.
    std::vector<BoundBox> find(const SearchTarget& object)
    {
        // The last argument allows more than one result. Without it the same call throws
        // TooManyElementsError for two hits, as AsksForOneOfSeveral shows.
        return services.search_object_service()->process_search_object(screen, object, true);
    }

    // Has to stay above `screen`, whose initializer calls know() on it: members are initialized in
    // the order of their declaration. The same holds for `scene`.
    FakeServices services;
    // The default form. "Save" is there twice, at 40 and 360, for tests of ambiguity; "Ann" stands
    // inside the input at 200 as its value; "Print" is a bare text without a control; "Terms"
    // labels an unchecked box at 610. Many tests below count on these numbers, so a further
    // element here can change their results.
    Scene scene = Scene()
                      .text(40, 40, "Name")
                      .element(INPUT_ELEMENT, 200, 32)
                      .text(210, 40, "Ann")
                      .element(INPUT_ELEMENT, 500, 32)
                      .text(40, 100, "Notes")
                      .element(INPUT_ELEMENT, 200, 92)
                      .button(40, 200, "Save")
                      .button(200, 200, "Cancel")
                      .button(360, 200, "Save")
                      .text(40, 300, "Print")
                      .text(640, 300, "Terms")
                      .check_box(610, 300, false);
    Screen screen = services.know(scene);
};

TEST_F(SearchObjects, AsksForOneOfSeveral)
{
    // Both buttons come back in reading order, without an error, because find() allows several.
    EXPECT_THAT(lefts_of(find(Button("Save"))), ElementsAre(40, 360));
    // A negative index counts from the end: of {40, 360}, -1 takes 360.
    EXPECT_THAT(lefts_of(find(Button("Save", FindMethod::AUTO, false, -1))), ElementsAre(360));
    try {
        // Without the permission for several results, two hits are an error, not a silent choice
        // of the first one.
        services.search_object_service()->process_search_object(screen, Button("Save"));
        // Reached only if nothing was thrown. Without it the test would pass when the error is
        // missing, since the checks stand in the handler.
        ADD_FAILURE();
    } catch (const TooManyElementsError& error) {
        // The error carries what a caller needs to explain it: the number of hits, the target in
        // its written form and the screen that was searched.
        EXPECT_EQ(error.number_of_elements(), 2);
        EXPECT_THAT(error.message(), HasSubstr("<Button 'Save' FindMethod.AUTO/>"));
        EXPECT_EQ(error.screen(), screen);
    }
    // Two hits have the indexes 0 and 1, so 2 is out of range. That is an error, whereas a caption
    // that is not there at all, as below, gives an empty list.
    EXPECT_THROW(find(Button("Save", FindMethod::AUTO, false, 2)), ElementIndexError);
    EXPECT_THAT(find(Button("Delete")), IsEmpty());
}

TEST_F(SearchObjects, TakesWhatStandsForAControl)
{
    // "Print" is only a text here, with no button around it, and yet answers a search for a
    // button.
    EXPECT_THAT(texts_of(find(Button("Print"))), ElementsAre("Print")) << "its caption";
    // The third argument insists on a recognised button, which shuts out the bare text that was
    // accepted just before.
    EXPECT_THAT(find(Button("Print", FindMethod::AUTO, true)), IsEmpty());

    // No input lies close enough to these texts to be labelled by them.
    EXPECT_THAT(lefts_of(find(Input("Name"))), ElementsAre(200));
    // The label at 40 and its input at 200 share a row. The input at the same x in the first row
    // belongs to "Name", so the single result also shows that "Notes" does not name both.
    EXPECT_THAT(lefts_of(find(Input("Notes"))), ElementsAre(200));
    // The row of "Print" holds a check box and its text but no input, and neither of these may
    // stand in for one.
    EXPECT_THAT(find(Input("Print")), IsEmpty());

    // The result is the box at 610, not its text at 640: what is returned is the place that a
    // click has to hit.
    EXPECT_THAT(lefts_of(find(CheckBox("Terms"))), ElementsAre(610));
    // The last argument asks for a state. The box was put into the scene unchecked, so `false`
    // finds it as the search without a state did.
    EXPECT_THAT(lefts_of(find(CheckBox("Terms", FindMethod::AUTO, false, {}, false))), ElementsAre(610));
    // With the wrong state the box drops out, and the text "Terms" must not take its place as
    // "Print" did for the button, because nobody could tell from it whether the box is checked.
    EXPECT_THAT(find(CheckBox("Terms", FindMethod::AUTO, false, {}, true)), IsEmpty())
        << "the caption says nothing about the state";

    // An icon that is asked for by name alone may be answered by a text with that name.
    Icon print("Print");
    EXPECT_THAT(texts_of(find(print)), ElementsAre("Print"));
    // Once a category is set, the text is no longer enough, since it doesn't show a picture of
    // that kind.
    print.category = IconCategory::PRINT;
    EXPECT_THAT(find(print), IsEmpty()) << "nor of what an icon shows";
}

// Settings pages put the switch at the far end of the row. Distance alone must not decide:
// "Updates" gets the box 360 pixels to its right, while the one at the same distance from "Sound"
// has a text of its own, "Beep", 25 pixels behind its left edge.
TEST_F(SearchObjects, FindsSwitchesFarFromTheirLabel)
{
    screen = services.know(Scene()
                               .text(40, 100, "Updates")
                               .check_box(400, 100, true)
                               .text(40, 200, "Sound")
                               .check_box(400, 200, false)
                               .text(425, 200, "Beep"));
    EXPECT_THAT(lefts_of(find(CheckBox("Updates"))), ElementsAre(400));
    // The state is checked for a box that was found from afar, too: the box of "Updates" is
    // checked, so true finds it and false, below, finds nothing.
    EXPECT_THAT(lefts_of(find(CheckBox("Updates", FindMethod::AUTO, false, {}, true))), ElementsAre(400));
    EXPECT_THAT(find(CheckBox("Updates", FindMethod::AUTO, false, {}, false)), IsEmpty());
    EXPECT_THAT(find(CheckBox("Sound")), IsEmpty()) << "that one belongs to another text";
}

// Each box stands 24 pixels before its text: 120 before 144 and 227 before 251. The box at 227
// follows closely behind the end of "Match case", so a search for the nearest box would toggle
// "Whole word" instead.
TEST_F(SearchObjects, TakesTheCheckBoxBeforeItsTextThoughTheNextOneIsCloser)
{
    screen = services.know(Scene()
                               .text(40, 60, "Options")
                               .check_box(120, 60, true)
                               .text(144, 60, "Match case")
                               .check_box(227, 60, false)
                               .text(251, 60, "Whole word"));
    EXPECT_THAT(lefts_of(find(CheckBox("Match case"))), ElementsAre(120));
    EXPECT_THAT(lefts_of(find(CheckBox("Whole word"))), ElementsAre(227));
}

TEST_F(SearchObjects, FindsTheRightOneFirst)
{
    // Holds the word "delete" in the middle of a sentence. Rows that add to it do so on a copy,
    // Scene(question), so the row that uses it alone still sees only the sentence.
    Scene question = Scene().text(40, 100, "Do you want to delete the file ?");
    // The last column lists the left edges in the expected order, and {} means that nothing may be
    // found. For "Save" among "Don't Save" at 40 and "Save" at 360 it is {360, 40}, the whole
    // caption first. A Button gives the edge of the button even if only a part of its caption
    // fits, but a Text gives that of the word: "Database" in the button at 40 yields 80. Targets
    // joined by & give their results one after the other in the order of the parts, so Hours &
    // Minutes & Offset yields {40, 180, 40}.
    const Case CASES[] = {
        {"the whole caption before a part of one",
         Scene().button(40, 200, "Don't Save").button(200, 200, "Cancel").button(360, 200, "Save"),
         Button("Save"),
         {360, 40}},
        {"a button that looks like text beside one with more on it",
         Scene().button(40, 200, "Don't Save").button(200, 200, "Cancel").text(370, 207, "Save"),
         Button("Save"),
         {370}},
        {"but not a text elsewhere",
         Scene().button(40, 200, "Save as").text(370, 407, "Save"),
         Button("Save"),
         {40}},
        {"a caption before a word in the question above it",
         Scene(question).text(200, 200, "Delete"),
         Button("Delete"),
         {200}},
        {"no word of the question alone", question, Button("Delete"), {}},
        {"a caption with points behind it", Scene().text(40, 100, "Save..."), Button("Save"), {40}},
        {"but none that says more", Scene().text(40, 100, "Save as..."), Button("Save"), {}},
        {"nor what a field holds, or a check box is called",
         Scene()
             .element(INPUT_ELEMENT, 40, 32)
             .text(50, 40, "Delete")
             .check_box(40, 100, false)
             .text(60, 100, "Delete"),
         Button("Delete"),
         {}},
        {"the button with nothing but points",
         Scene().button(40, 200, "Save as . . .").button(200, 200, ". . ."),
         Button("..."),
         {200}},
        {"the same for who writes them as one sign",
         Scene().button(40, 200, "Save as . . .").button(200, 200, ". . ."),
         Button("\u2026", FindMethod::EQUAL),
         {200}},
        {"no sign in a caption", Scene().button(40, 200, "E - mail").text(40, 100, "A - B"), Button("-"), {}},
        {"nor with all of it the same",
         Scene().button(40, 200, "E - mail"),
         Button("-", FindMethod::EQUAL),
         {}},
        {"but for who asks for a part",
         Scene().button(40, 200, "E - mail"),
         Button("-", FindMethod::SUBSTRING),
         {40}},
        {"no word that is merely similar", Scene().text(40, 10, "Date calculator"), Button("Calculate"), {}},
        {"nor in a button that says more", Scene().button(40, 10, "New factura"), Button("Facture"), {}},
        {"a similar button",
         Scene().element(BUTTON_ELEMENT, 10, 200).text(20, 207, "Calculator"),
         Button("Calculate"),
         {10}},
        {"a tab between others before a button with more on it",
         Scene()
             .button(40, 20, "New Database")
             .text(40, 100, "General")
             .text(110, 100, "Database")
             .text(188, 100, "Users"),
         Text("Database"),
         {110, 80}},
        {"the same for texts", Scene(question).text(200, 200, "Delete"), Text("Delete"), {200, 152}},
        {"the very text before a similar button",
         Scene()
             .element(BUTTON_ELEMENT, 10, 200)
             .text(20, 207, "Launch Default Toast")
             .text(400, 407, "Launch Default Modal"),
         Button("Launch Default Modal"),
         {400}},
        {"a misread button where there is nothing better",
         Scene().element(BUTTON_ELEMENT, 10, 200).text(20, 207, "Launch Defautt Modat"),
         Button("Launch Default Modal"),
         {10}},
        {"buttons only, if asked for",
         Scene().button(40, 200, "Don't Save").text(370, 207, "Save"),
         Button("Save", FindMethod::AUTO, true),
         {40}},
        {"labels with a colon",
         Scene()
             .text(40, 40, "Company name :")
             .element(INPUT_ELEMENT, 200, 32)
             .text(40, 90, "Name :")
             .element(INPUT_ELEMENT, 180, 82),
         Input("Name"),
         {180, 200}},
        {"the field with exactly that label, wherever it stands",
         Scene()
             .text(40, 100, "Due date")
             .element(INPUT_ELEMENT, 300, 92)
             .text(40, 200, "Date *")
             .element(INPUT_ELEMENT, 320, 192),
         Input("Date"),
         {320, 300}},
        {"not that of a longer label while the own one is out of view",
         Scene().text(40, 100, "Due date").element(INPUT_ELEMENT, 42, 122).text(40, 170, "Date"),
         Input("Date"),
         {}},
        {"but a longer label where the text alone is something else",
         Scene().text(500, 20, "Date").text(40, 100, "Due date").element(INPUT_ELEMENT, 42, 122),
         Input("Date"),
         {42}},
        {"nor the field of the next column",
         Scene()
             .text(40, 70, "Partner")
             .element(INPUT_ELEMENT, 42, 92)
             .text(40, 140, "Remarks")
             .text(300, 110, "Account")
             .element(INPUT_ELEMENT, 302, 132),
         Input("Remarks"),
         {}},
        {"the field behind exactly that text",
         Scene()
             .text(40, 100, "File name")
             .element(INPUT_ELEMENT, 200, 92)
             .text(40, 150, "Name")
             .element(INPUT_ELEMENT, 220, 142),
         OnTheRight(Input(), Text("Name")),
         {220}},
        {"a lone label beside a column with labels above its fields",
         Scene()
             .text(40, 340, "Remarks")
             .text(300, 200, "Price")
             .element(INPUT_ELEMENT, 302, 222)
             .text(300, 310, "Discount")
             .element(INPUT_ELEMENT, 302, 332),
         Input("Remarks"),
         {}},
        {"a field between its label and the hint of the one above",
         Scene()
             .text(40, 100, "Name")
             .element(INPUT_ELEMENT, 240, 92)
             .text(240, 126, "As in your passport")
             .text(40, 156, "Town")
             .element(INPUT_ELEMENT, 240, 148),
         Input("Town"),
         {240}},
        {"the field, not the picture in front of it",
         Scene()
             .text(40, 66, "User name")
             .element(BUTTON_ELEMENT, 40, 92, 40)
             .element(ICON_ELEMENT, 50, 98, 18, 18)
             .element(INPUT_ELEMENT, 80, 92),
         Input("User name"),
         {80}},
        {"a text area below a row of tools, by the name above them",
         Scene()
             .text(40, 70, "Message")
             .button(40, 92, "B")
             .element(ICON_ELEMENT, 150, 98, 18, 18)
             .element(ICON_ELEMENT, 180, 98, 18, 18)
             .element(ICON_ELEMENT, 210, 98, 18, 18)
             .element(TEXT_AREA_ELEMENT, 42, 130, 600, 100),
         TextArea("Message"),
         {42}},
        {"no field behind the next label, because its own was not recognised",
         Scene().text(40, 100, "Account").text(400, 100, "Amount").element(INPUT_ELEMENT, 500, 92),
         Input("Account"),
         {}},
        {"but one behind the price in its row",
         Scene().text(40, 100, "Lamp").text(300, 100, "12.50").element(INPUT_ELEMENT, 500, 92),
         Input("Lamp"),
         {500}},
        {"and one behind the unit of its value",
         Scene().text(40, 100, "Price in EUR").element(INPUT_ELEMENT, 500, 92),
         Input("Price"),
         {500}},
        {"the field left of its label on a page that is written to the left",
         Scene()
             .element(INPUT_ELEMENT, 40, 92)
             .text(300, 100, "Town")
             .element(INPUT_ELEMENT, 350, 92)
             .text(700, 100, "Street"),
         Input("Town"),
         {40}},
        {"the field in front of its label, where a row begins with one",
         Scene()
             .text(40, 60, "Offset")
             .element(INPUT_ELEMENT, 40, 92, 60)
             .text(106, 100, "Hours ,")
             .element(INPUT_ELEMENT, 180, 92, 60)
             .text(246, 100, "Minutes"),
         Input("Hours") & Input("Minutes") & Input("Offset"),
         {40, 180, 40}},
        {"a lone field whose label stands behind it, and one inside of a sentence",
         Scene()
             .element(INPUT_ELEMENT, 40, 92, 60)
             .text(106, 100, "copies are kept")
             .text(40, 200, "Wait")
             .element(INPUT_ELEMENT, 80, 192, 60)
             .text(146, 200, "minutes at most"),
         Input("copies") & Input("minutes"),
         {40, 80}},
        {"but no field in front of a label that has one behind it",
         Scene()
             .text(40, 60, "Title")
             .element(INPUT_ELEMENT, 40, 92, 60)
             .text(106, 100, "Name")
             .element(INPUT_ELEMENT, 150, 92, 60),
         Input("Name"),
         {150}},
        {"the small field behind its label, not the large one of another label in front of it",
         Scene()
             .text(40, 70, "End")
             .element(INPUT_ELEMENT, 40, 92, 220)
             .text(270, 100, "Code")
             .element(INPUT_ELEMENT, 312, 92, 50)
             .text(372, 100, "days"),
         Input("Code"),
         {312}},
        {"a field by its label, not the one below the same unit",
         Scene()
             .text(40, 40, "Fee")
             .element(INPUT_ELEMENT, 80, 32, 60)
             .text(146, 40, "days")
             .text(40, 80, "Maker")
             .element(INPUT_ELEMENT, 90, 72, 30)
             .element(INPUT_ELEMENT, 136, 72, 30)
             .text(40, 300, "Days")
             .element(INPUT_ELEMENT, 90, 292, 100),
         Input("Days"),
         {90}},
        {"the text area that the label names, not the field behind it",
         Scene()
             .text(40, 100, "Note")
             .element(TEXT_AREA_ELEMENT, 200, 92, 200, 60)
             .element(INPUT_ELEMENT, 450, 92),
         Input("Note"),
         {200}},
        {"one below its label, not the field of another label on its row",
         Scene()
             .text(40, 100, "Note")
             .element(TEXT_AREA_ELEMENT, 42, 140, 200, 60)
             .text(300, 70, "Town")
             .element(INPUT_ELEMENT, 302, 92),
         Input("Note"),
         {42}},
        {"a field beside its label before the text area below both",
         Scene()
             .text(40, 100, "Subject")
             .element(INPUT_ELEMENT, 240, 92, 600)
             .element(TEXT_AREA_ELEMENT, 40, 140, 800, 200),
         Input("Subject"),
         {240}},
        {"a name that stands in the border of its field",
         Scene()
             .element(INPUT_ELEMENT, 40, 56, 300, 40)
             .text(54, 48, "Company")
             .text(54, 68, "Ann")
             .element(INPUT_ELEMENT, 40, 116, 300, 40),
         Input("Company"),
         {40}},
        {"a field beside its label, below the value of another one",
         Scene()
             .text(40, 70, "Since")
             .text(240, 70, "2. January")
             .text(40, 100, "Full name")
             .element(INPUT_ELEMENT, 240, 92, 600)
             .text(40, 200, "Language")
             .element(INPUT_ELEMENT, 40, 222, 600)
             .text(40, 270, "Form")
             .element(INPUT_ELEMENT, 40, 292, 600),
         Input("Full name"),
         {240}},
        {"a field below its label, behind a prefix",
         Scene().text(40, 40, "Phone").element(INPUT_ELEMENT, 100, 64).text(50, 71, "+49"),
         Input("Phone"),
         {100}},
        {"no field of the next row, where its own was not recognised",
         Scene().text(40, 40, "Category").element(TEXT_AREA_ELEMENT, 110, 60, 200, 60).text(40, 84, "Remark"),
         Input("Category"),
         {}},
        {"nor where the next row's name is short",
         Scene()
             .text(40, 10, "Nr.")
             .element(INPUT_ELEMENT, 100, 4)
             .text(40, 40, "Category")
             .element(INPUT_ELEMENT, 100, 64)
             .text(40, 71, "To"),
         Input("Category"),
         {}},
        {"a field by what it holds, not the one below",
         Scene()
             .element(TEXT_AREA_ELEMENT, 40, 92, 200, 60)
             .text(44, 100, "Monday")
             .text(44, 130, "Tuesday")
             .element(INPUT_ELEMENT, 42, 160),
         TextArea("Tuesday"),
         {40}},
        {"the next field behind a value, not the one that it stands in",
         Scene()
             .element(INPUT_ELEMENT, 40, 92, 100)
             .text(46, 100, "Chair")
             .element(INPUT_ELEMENT, 150, 92, 60)
             .element(INPUT_ELEMENT, 220, 92, 60),
         OnTheRight(Input(), Text("Chair"), true, 0) & OnTheRight(Input(), Text("Chair"), true, 1),
         {150, 220}},
        {"a text area by its label in the first line",
         Scene()
             .element(TEXT_AREA_ELEMENT, 40, 92, 200, 80)
             .text(54, 100, "History")
             .text(300, 100, "Plan")
             .element(INPUT_ELEMENT, 360, 92),
         Input("History"),
         {40}},
        {"but by no word farther down",
         Scene().element(TEXT_AREA_ELEMENT, 40, 92, 200, 80).text(54, 100, "Asthma").text(54, 140, "History"),
         Input("History"),
         {}},
        {"no text area when only a line is wanted",
         Scene().text(40, 100, "Note").element(TEXT_AREA_ELEMENT, 200, 92, 200, 60),
         Input("Note", FindMethod::AUTO, true),
         {}},
        {"no label that switches something, for a text area that was not recognised",
         Scene().text(40, 40, "Notes").element(CHECK_BOX_ELEMENT, 40, 96, 24, 24).text(82, 100, "Notes"),
         TextArea("Notes"),
         {40}},
        {"a text area instead of its label",
         Scene().text(40, 100, "Note").element(TEXT_AREA_ELEMENT, 200, 92, 200, 60),
         TextArea("Note"),
         {200}},
        {"a text area that is nearer than the next input",
         Scene()
             .text(40, 100, "Note")
             .element(TEXT_AREA_ELEMENT, 42, 130, 200, 60)
             .element(INPUT_ELEMENT, 42, 240),
         Below(Input(), Text("Note")),
         {42}},
        {"the nearer input",
         Scene()
             .text(40, 100, "Name")
             .element(INPUT_ELEMENT, 150, 92)
             .element(TEXT_AREA_ELEMENT, 400, 92, 200, 60),
         OnTheRight(Input(), Text("Name")),
         {150}},
        {"a value without the colon of its label",
         Scene().text(40, 100, "Size : 15 KB"),
         OnTheRight(Text(), Text("Size")),
         {92}},
        {"numbers that line up on the right, below a heading on the left",
         Scene()
             .text(40, 100, "Count")
             .text(300, 100, "Price")
             .text(132, 140, "2")
             .text(340, 140, "1.00")
             .text(116, 180, "120")
             .text(340, 180, "9.50")
             .text(40, 400, "Imprint"),
         Below(Text(), Text("Count")),
         {132, 116}},
        {"a field under a heading in the middle of its column, not a list that begins nearer to it",
         Scene()
             .text(60, 100, "Column")
             .text(230, 100, "Type")
             .element(Scene::INPUT_ELEMENT, 15, 140, 180)
             .element(Scene::INPUT_ELEMENT, 15, 180, 180)
             .element(Scene::INPUT_ELEMENT, 80, 400, 120),
         Below(Input(), Text("Column")),
         {15, 15}},
        {"the cells under a heading in the middle of their column, not a text that begins nearer to it",
         Scene()
             .text(10, 100, "No.")
             .text(90, 100, "Name")
             .text(180, 100, "Town")
             .text(60, 130, "Ann")
             .text(170, 130, "Brno")
             .text(60, 160, "Eva")
             .text(95, 400, "Save"),
         Below(Text(), Text("Name")),
         {60, 60}},
        {"a time below the middle of its three columns, not the one of the next day",
         Scene()
             .text(100, 100, "Tuesday")
             .text(300, 100, "Wednesday")
             .text(510, 100, "Friday")
             .text(60, 130, "9:00")
             .text(110, 130, "10:00")
             .text(170, 130, "11:00")
             .text(260, 130, "9:00")
             .text(310, 130, "10:00")
             .text(370, 130, "11:00")
             .text(460, 130, "9:00")
             .text(510, 130, "10:00"),
         Below(Text("9:00"), Text("Wednesday")) & Below(Text("10:00"), Text("Friday")),
         {260, 510}},
        {"none of another day",
         Scene()
             .text(100, 100, "Tuesday")
             .text(300, 100, "Friday")
             .text(60, 130, "9:00")
             .text(110, 130, "10:00")
             .text(260, 130, "9:00")
             .text(310, 130, "11:00"),
         Below(Text("11:00"), Text("Tuesday")) | Below(Text("10:00"), Text("Friday")),
         {}},
        {"no day of the month that stands below",
         Scene()
             .text(100, 100, "Feb")
             .text(300, 100, "Mar")
             .text(88, 130, "27")
             .text(118, 130, "28")
             .text(288, 130, "30")
             .text(318, 130, "31")
             .text(100, 160, "Apr")
             .text(300, 160, "May")
             .text(88, 190, "29")
             .text(118, 190, "30")
             .text(288, 190, "30")
             .text(318, 190, "31"),
         Below(Text("30"), Text("Feb")) | Below(Text("30"), Text("Apr")),
         {118}},
        {"no field below the table with that heading",
         Scene()
             .text(40, 100, "Name")
             .text(240, 100, "Town")
             .text(40, 130, "Ann")
             .text(240, 130, "Brno")
             .text(40, 200, "Remark")
             .element(Scene::INPUT_ELEMENT, 240, 192),
         Below(Input(), Text("Town")),
         {}},
        {"but one of several cards",
         Scene()
             .text(40, 100, "Small")
             .text(240, 100, "Large")
             .text(40, 130, "5 GB")
             .text(240, 130, "50 GB")
             .element(Scene::INPUT_ELEMENT, 40, 192, 60)
             .element(Scene::INPUT_ELEMENT, 240, 192, 60),
         Below(Input(), Text("Large")),
         {240}},
        {"a field in the column of a button, not one that begins below the caption in its middle",
         Scene()
             .element(Scene::BUTTON_ELEMENT, 40, 100, 100, 30)
             .text(70, 107, "Third")
             .element(Scene::INPUT_ELEMENT, 40, 140, 100)
             .element(Scene::INPUT_ELEMENT, 71, 300, 200),
         Below(Input(), Text("Third")),
         {40}},
        {"no field of another column",
         Scene().text(10, 100, "Date").text(200, 100, "Payee").element(Scene::INPUT_ELEMENT, 10, 130, 100),
         Below(Input(), Text("Payee")),
         {}},
        {"but a button that is named, as in a dialog",
         Scene().text(10, 100, "Numbers").button(800, 300, "Add"),
         Below(Button("Add"), Text("Numbers")),
         {800}},
        {"the field behind the one that holds the text",
         Scene()
             .element(INPUT_ELEMENT, 100, 92, 120)
             .text(106, 100, "Pages")
             .element(INPUT_ELEMENT, 226, 92, 300),
         OnTheRight(Input(), Text("Pages")),
         {226}},
        {"nothing at the other end of the screen",
         Scene().text(10, 100, "Numbers").button(800, 300, "Take the tour"),
         Below(Button(), Text("Numbers")),
         {}},
        {"the nearest one, whatever else stands on it",
         Scene().text(40, 40, "Invoice 7").button(40, 80, "Pay now").button(40, 300, "Pay"),
         Below(Button("Pay"), Text("Invoice 7")),
         {40, 40}},
    };
    // The names bound here hide the fixture's `scene`, so the row's own scene is the one that is
    // made known.
    for (const auto& [what, scene, searched, lefts] : CASES) {
        screen = services.know(scene);
        // EXPECT rather than ASSERT, so that the remaining rows still run after a failure. Whole
        // vectors are compared, hence one result too many fails a row just as a wrong order does.
        EXPECT_EQ(lefts_of(find(searched)), lefts) << what;
    }
}

// Entries of a list look like captions without a button. Here only the ground behind them tells
// them from texts that may be pressed, so the picture is changed and the scene stays as it is.
TEST_F(SearchObjects, PressesNoEntryOfAList)
{
    // Two columns of bare texts: the left one is turned into a list below, the right one stays on
    // the plain ground for comparison.
    const Scene scene = Scene()
                            .text(40, 100, "Read")
                            .text(40, 126, "Delete")
                            .text(40, 152, "Print")
                            .text(400, 100, "Help")
                            .text(400, 126, "Log out")
                            .button(400, 160, "Save");
    // The ranges are rows first, then columns: y from 90 to 180 and x from 30 to 230, which covers
    // "Read", "Delete" and "Print" but not the column at 400. `list` shares its pixels with
    // `picture`, so painting it changes the picture, and the clone keeps this away from the image
    // it was taken from.
    cv::Mat picture = scene.screen().image().clone(), list = picture({90, 180}, {30, 230}), ground;
    // Marks the pixels that are exactly 250 in each channel. Only these turn white in the next
    // step, so the letters and their soft edges remain as they were drawn.
    cv::inRange(list, cv::Scalar::all(250), cv::Scalar::all(250), ground);
    list.setTo(cv::Scalar::all(255), ground);
    // The second argument replaces the picture that would be drawn from the scene, while the texts
    // stay known at their places.
    screen = services.know(scene, Screen(picture));
    // "Delete" lies on the white ground and is no button, though it is still found as a text. "Log
    // out" has the same height on the screen but lies outside of the ground, and is accepted.
    EXPECT_THAT(find(Button("Delete")), IsEmpty());
    EXPECT_THAT(lefts_of(find(Text("Delete"))), ElementsAre(40));
    EXPECT_THAT(lefts_of(find(Button("Log out"))), ElementsAre(400));
    // From here on the device says of each place that it takes a click. It is set only now,
    // because the checks above have to decide from the picture alone.
    services.device().standing = [](const Area&) { return Standing{.takes_click = true}; };
    // The list form returns one list of boxes per target, and [0] is that of the only one. The
    // word of the device outweighs the look of a list.
    EXPECT_THAT(lefts_of(services.search_object_service()->process_list_search_objects(
                    screen, {Button("Delete")}, true)[0]),
                ElementsAre(40))
        << "a page tells that it is a link";
}

// A caption next to a field is usually the name of that field, and pressing it would do nothing
// useful. The scenes pair such labels with texts that stand near a field too but may be pressed.
TEST_F(SearchObjects, PressesNoLabelOfAField)
{
    // In `beside` and `above` the text "PLZ" names a field. In `table` the texts are headings of
    // two columns, in `tools` they are commands next to an address line or above a large text
    // area. "More" in `beside` shares the left edge of the labels but has no field in its row.
    const Scene beside = Scene()
                             .text(40, 40, "PLZ")
                             .element(INPUT_ELEMENT, 120, 32)
                             .text(40, 80, "Town")
                             .element(INPUT_ELEMENT, 120, 72)
                             .text(40, 120, "More"),
                above = Scene().text(40, 40, "PLZ").element(INPUT_ELEMENT, 40, 60),
                table = Scene()
                            .text(46, 40, "PLZ")
                            .text(246, 40, "Town")
                            .element(INPUT_ELEMENT, 40, 60)
                            .element(INPUT_ELEMENT, 240, 60),
                tools = Scene()
                            .text(40, 40, "Back")
                            .text(90, 40, "Reload")
                            .element(INPUT_ELEMENT, 150, 32, 600)
                            .text(40, 100, "Cut")
                            .text(90, 100, "Copy")
                            .element(TEXT_AREA_ELEMENT, 40, 120, 600, 300);
    // The rows refer to the scenes instead of copying them, so these must be declared before the
    // table and live as long as it does.
    const struct
    {
        const Scene& scene;
        const char* caption;
        std::vector<int> lefts;
    } CASES[] = {
        {beside, "PLZ", {}},    {beside, "More", {40}},  {above, "PLZ", {}},
        {table, "Town", {246}}, {tools, "Reload", {90}}, {tools, "Cut", {40}},
    };
    for (const auto& [scene, caption, lefts] : CASES) {
        screen = services.know(scene);
        // "PLZ" yields nothing both beside and above its field, whereas "Town" above a field of
        // `table` yields 246 and "Reload" left of the one in `tools` yields 90: being next to a
        // field is not enough to make a text a label.
        EXPECT_EQ(lefts_of(find(Button(caption))), lefts) << caption;
    }
}

// Drop-down lists are often recognised as buttons with a small arrow. They have to count as fields
// when a label asks for one, but not when they are merely somewhere in the row.
TEST_F(SearchObjects, TakesListsThatLookLikeButtonsForFields)
{
    // Builds such a list: a button with the current value as its caption, and a small icon in it
    // that points down. There is no input element in it, so a search for an input can succeed only
    // by way of this combination.
    auto list = [](Scene& scene, int x, int y, const std::string& value) {
        scene.button(x, y, value).element(ICON_ELEMENT, x + 80, y + 10, 10, 6);
        // Refers to the icon added in the line before; anything added in between would receive the
        // category in its place.
        scene.elements.back().icon_info = IconInfo{IconCategory::V_DOWNWARD, 0.9};
    };
    // "Show" and "entries" enclose the first list, as in the sentence "Show 10 entries". The scene
    // is not const, since the helper adds to it through a reference.
    Scene filters = Scene().text(40, 100, "Show").text(220, 100, "entries").text(400, 100, "Search");
    filters.element(INPUT_ELEMENT, 460, 92).text(40, 300, "Customers");
    // Starts at 90, between "Show" at 40 and "entries" at 220, where its label is close in front
    // of it.
    list(filters, 90, 92, "10");
    // Stands in the row of "Customers" but 560 pixels to the right of where that text begins, so
    // it must not be taken for its field.
    list(filters, 600, 292, "Menu");
    screen = services.know(filters);
    // Asked by label and asked by place, the list is the answer, and the real input at 460 is not
    // given to "Show".
    EXPECT_THAT(lefts_of(find(Input("Show"))), ElementsAre(90));
    EXPECT_THAT(lefts_of(find(OnTheRight(Input(), Text("Show")))), ElementsAre(90));
    // The list at 90 doesn't get in the way of a real input, which "Search" still finds behind
    // itself.
    EXPECT_THAT(lefts_of(find(OnTheRight(Input(), Text("Search")))), ElementsAre(460));
    EXPECT_THAT(find(Input("Customers")), IsEmpty()) << "the menu at the other end";
}

// The counterpart to the tests that find a field by its label: a wrong field is worse than none,
// because text would be typed into it. Most rows therefore expect nothing, and the others make
// sure that the real label in the same scene keeps working.
TEST_F(SearchObjects, NamesNoFieldByWhatMerelyStandsNearIt)
{
    // Each scene sets a tempting text near a field that has another name. Tabs stand above a form,
    // a menu runs down the left side between the rows, a prefix or unit such as "+49" or "EUR"
    // comes between label and field, a value fills a field, buttons of a choice stand above the
    // next row, and a group heading stands over a row with its own label. In `columns` the two
    // halves are shifted by 28 pixels against each other, so that rows of one fall between rows of
    // the other.
    const Scene
        tabs = Scene()
                   .text(50, 40, "Size")
                   .text(110, 40, "Style")
                   .text(180, 40, "Guest")
                   .text(40, 78, "Width")
                   .element(INPUT_ELEMENT, 106, 70)
                   .text(116, 78, "85 mm"),
        menu = Scene()
                   .text(20, 66, "Staff")
                   .text(20, 126, "Shifts")
                   .text(300, 40, "Phone")
                   .element(ICON_ELEMENT, 308, 65, 14, 14)
                   .element(INPUT_ELEMENT, 340, 58)
                   .text(300, 100, "Fax")
                   .element(ICON_ELEMENT, 308, 125, 14, 14)
                   .element(INPUT_ELEMENT, 340, 118),
        prefixed = Scene()
                       .text(50, 40, "Size")
                       .text(110, 40, "Style")
                       .text(180, 40, "Guest")
                       .text(50, 62, "Mobile")
                       .text(50, 90, "+49")
                       .element(INPUT_ELEMENT, 80, 82),
        offset = Scene()
                     .text(20, 66, "Staff")
                     .text(20, 96, "Rooms")
                     .text(20, 126, "Shifts")
                     .text(300, 40, "Phone")
                     .text(300, 66, "+49")
                     .element(INPUT_ELEMENT, 330, 58)
                     .text(300, 100, "Fax")
                     .text(300, 126, "+49")
                     .element(INPUT_ELEMENT, 330, 118)
                     .text(600, 70, "Price")
                     .text(600, 96, "EUR")
                     .element(INPUT_ELEMENT, 630, 88)
                     .text(600, 130, "Rent")
                     .text(600, 156, "EUR")
                     .element(INPUT_ELEMENT, 630, 148),
        letter = Scene()
                     .text(40, 40, "Line")
                     .element(INPUT_ELEMENT, 120, 32, 300)
                     .text(130, 40, "Dear Guest")
                     .element(INPUT_ELEMENT, 120, 132, 300)
                     .text(130, 140, "Search customers"),
        choice = Scene()
                     .text(40, 40, "Day")
                     .button(160, 33, "Whole")
                     .button(300, 33, "Half")
                     .text(40, 78, "Deputy")
                     .element(INPUT_ELEMENT, 150, 70, 300)
                     .text(40, 278, "Deputy")
                     .element(INPUT_ELEMENT, 150, 270, 300),
        columns = Scene()
                      .text(40, 60, "Number")
                      .element(INPUT_ELEMENT, 40, 80)
                      .text(40, 120, "Amount")
                      .element(INPUT_ELEMENT, 40, 140)
                      .text(246, 32, "Client")
                      .element(INPUT_ELEMENT, 246, 52)
                      .text(246, 92, "Date")
                      .element(INPUT_ELEMENT, 246, 112),
        stretched =
            Scene().text(40, 40, "Letter").element(INPUT_ELEMENT, 40, 120, 300).text(50, 128, "Dear Guest"),
        group = Scene().text(40, 40, "Delivery address").text(50, 72, "Road").element(INPUT_ELEMENT, 110, 64);
    // Keeps references to the scenes above, which several rows share; they have to outlive the
    // table.
    const struct
    {
        const Scene& scene;
        const char* label;
        std::vector<int> lefts;
    } CASES[] = {
        {tabs, "Style", {}},
        {tabs, "Guest", {}},
        {tabs, "Width", {106}},
        {prefixed, "Size", {}},
        {prefixed, "Style", {}},
        {prefixed, "Mobile", {80}},
        {offset, "Staff", {}},
        {offset, "Rooms", {}},
        {offset, "Shifts", {}},
        {offset, "Fax", {330}},
        {offset, "Rent", {630}},
        {menu, "Shifts", {}},
        {menu, "Fax", {340}},
        {letter, "Guest", {}},
        {letter, "Search", {120}},
        {choice, "Half", {}},
        {choice, "Deputy", {150, 150}},
        {columns, "Number", {40}},
        {columns, "Date", {246}},
        {stretched, "Guest", {}},
        {group, "address", {}},
    };
    for (const auto& [scene, label, lefts] : CASES) {
        screen = services.know(scene);
        // "Guest" finds nothing in `letter`, as it is the value of a field that "Line" already
        // names, but "Search" finds the field at 120, which has no text outside of it. "Deputy"
        // stands there twice with a field each and yields {150, 150}: equal labels are reported
        // both, not reduced to one.
        EXPECT_EQ(lefts_of(find(Input(label))), lefts) << label;
    }
}

// Covers labels above their field that are not flush with its left edge, and the two things that
// forbid this reading: a name of the field's own, and another field in between.
TEST_F(SearchObjects, TakesTheFieldUnderItsLabel)
{
    // "Town" at 120 stands above the middle of a field from 40 to 240. "Street" is 60 pixels above
    // the top of its field. "Invoice" stands above a field that "Number" names from the left, and
    // "Pieces" heads a column whose field is in the row of "Lamp".
    Scene form = Scene()
                     .text(120, 40, "Town")
                     .element(INPUT_ELEMENT, 40, 64, 200)
                     .text(360, 40, "Street")
                     .element(INPUT_ELEMENT, 300, 100, 200)
                     .text(202, 180, "Invoice")
                     .text(40, 212, "Number")
                     .element(INPUT_ELEMENT, 130, 210, 200)
                     .text(40, 300, "Item")
                     .text(300, 300, "Pieces")
                     .text(40, 358, "Lamp")
                     .element(INPUT_ELEMENT, 300, 352, 60);
    screen = services.know(form);
    EXPECT_THAT(lefts_of(find(Input("Town"))), ElementsAre(40)) << "above its middle";
    EXPECT_THAT(lefts_of(find(Input("Street"))), ElementsAre(300)) << "far above";
    // The field below is named by "Number" in its own row, and this outweighs the heading above
    // it.
    EXPECT_THAT(find(Input("Invoice")), IsEmpty()) << "the heading of a field with a name";
    // "Lamp" stands in the row of this field and names it, too; yet a column heading may be used
    // as well.
    EXPECT_THAT(lefts_of(find(Input("Pieces"))), ElementsAre(300)) << "the heading of a column";

    // Taken from the current screen before that is replaced below, and cloned so that the drawing
    // doesn't reach the old picture.
    cv::Mat picture = screen.image().clone();
    // An outline from y 62 to 90, which fits between "Street" at 40 and the field at 100.
    cv::rectangle(picture, cv::Rect(300, 62, 200, 28), {120, 90, 60}); // unknown to recognition
    // The same scene as before, so that the drawn outline is the only difference between the two
    // searches for "Street".
    screen = services.know(form, Screen(picture));
    // The outline looks like the field of this label. As recognition doesn't know it, there is
    // nothing to return, and the next field farther down must not be given out for it.
    EXPECT_THAT(find(Input("Street")), IsEmpty()) << "its own field stands between";
}

// Its first row looks like a field.
TEST_F(SearchObjects, TakesTheFieldOfALabelBeforeTheTableBelowAHeading)
{
    // "Name" occurs twice: as the label in front of the field at 130, and as the heading of a
    // column above a wide input at 160.
    screen = services.know(Scene()
                               .text(10, 40, "Name")
                               .element(INPUT_ELEMENT, 130, 32, 600)
                               .text(170, 140, "Name")
                               .text(600, 140, "Size")
                               .element(INPUT_ELEMENT, 160, 160, 580));
    // Exactly one result: the second field is not even offered as an alternative, since a caller
    // who allows several could otherwise pick it.
    EXPECT_THAT(lefts_of(find(Input("Name"))), ElementsAre(130));
}

// The target itself may know its controls better than recognition does. What it tells has to be
// added to the recognised elements and has to settle which label belongs to which field.
TEST_F(SearchObjects, KnowsFieldsOfWhichTheTargetTells)
{
    const Scene scene = Scene()
                            .text(40, 100, "Town")
                            .element(INPUT_ELEMENT, 400, 92)
                            .text(40, 200, "Street")
                            .element(INPUT_ELEMENT, 400, 192);
    screen = services.know(scene);
    // The state before anything is told. With ASSERT the test ends here if it is wrong, as the
    // changes expected below would prove nothing then.
    ASSERT_THAT(lefts_of(find(OnTheRight(Input(), Text("Town")))), ElementsAre(400));
    ASSERT_THAT(lefts_of(find(Input("Street"))), ElementsAre(400));

    // Lies between "Town" at 40 and the recognised input at 400, and is missing in the scene, so
    // it can only be found because it is told.
    BoundBox list(120, 92, 180, 122, INPUT_ELEMENT);
    // The second box encloses the text "Street" and tells that it is a mere text. No field is told
    // for it.
    services.recognition_service()->tell_controls(screen, {list, BoundBox(38, 196, 92, 220, TEXT_ELEMENT)});
    // Asked by place, both fields right of "Town" are listed, the nearer one first. Asked by
    // label, below, only the told one remains.
    EXPECT_THAT(lefts_of(find(OnTheRight(Input(), Text("Town")))), ElementsAre(120, 400));
    EXPECT_THAT(lefts_of(find(Input("Town"))), ElementsAre(120));
    // Without what was told, the input at 400 was the answer. Now the target has named its
    // controls and none of them belongs to "Street", so the one in the same row is refused.
    EXPECT_THAT(find(Input("Street")), IsEmpty()) << "its own field is out of view";

    // Ties the text "Street" to the field as its name, though the field is in the row of "Town",
    // about 100 pixels higher.
    list.text_boxes = {BoundBox(38, 196, 92, 220)};
    services.recognition_service()->tell_controls(screen, {list});
    // The tie that was told wins over the position: 120 is returned, not the input at 400 in the
    // row of the label.
    EXPECT_THAT(lefts_of(find(Input("Street"))), ElementsAre(120)) << "whatever stands beside it";
}

// They are on the picture, and unknown to recognition.
TEST_F(SearchObjects, PassesOverNothingThatLooksLikeAField)
{
    // Everything that shall be visible. The inputs have the indexes 0 to 3 in the order in which
    // they are added, which the selection below relies on.
    Scene drawn = Scene()
                      .text(40, 100, "Price")
                      .element(INPUT_ELEMENT, 120, 92, 60)
                      .element(INPUT_ELEMENT, 300, 92)
                      .text(40, 200, "Lamp")
                      .text(130, 200, "Paid")
                      .element(INPUT_ELEMENT, 120, 192, 52)
                      .element(INPUT_ELEMENT, 300, 192)
                      .text(40, 300, "Town")
                      .text(130, 300, "Brno");
    // Drawn while the scene still has its four inputs, so they stay visible when two of them are
    // withheld from recognition.
    cv::Mat picture = drawn.screen().image().clone();
    // Frames of 200 by 36 pixels around the last row. They look like fields, but "Town" and "Brno"
    // stand in them as cells.
    for (int x : {30, 120, 300, 500}) // the cells of a table
        cv::rectangle(picture, cv::Rect(x, 290, 200, 36), {120, 90, 60});
    Scene known = drawn;
    // Keeps the two inputs at 300. The ones at 120, with the indexes 0 and 2, are left on the
    // picture only.
    known.elements = {drawn.elements[1], drawn.elements[3]};
    // Added after the picture was made, so it is known but not drawn. It lies inside the frame
    // that begins at 500.
    known.element(INPUT_ELEMENT, 520, 294, 100, 28);
    screen = services.know(known, Screen(picture));
    // The empty frame at 120 is returned although only the picture shows it. To skip it and give
    // the input at 300 would put the text into the wrong field.
    EXPECT_THAT(lefts_of(find(OnTheRight(Input(), Text("Price")))), ElementsAre(120));
    // The same from the other side: the box ends at 290, right before the known input, and the
    // frame to its left is found.
    EXPECT_THAT(lefts_of(find(OnTheLeft(Input(), BoundBox(280, 92, 290, 122)))), ElementsAre(120));
    // The frame at 120 is 52 pixels wide and filled by the word "Paid". It doesn't count as a
    // field, so the search goes on to 300.
    EXPECT_THAT(lefts_of(find(OnTheRight(Input(), Text("Lamp")))), ElementsAre(300)) << "past a badge";
    // None of the frames in the table is taken for a field, and the known input in the last one is
    // found.
    EXPECT_THAT(lefts_of(find(OnTheRight(Input(), Text("Town")))), ElementsAre(520));
}

// What recognition took for something else, or overlooked, between a label and the next field.
TEST_F(SearchObjects, GivesNoFieldTheTextOfTheOneBeforeIt)
{
    // Describes one control twice over: how it is painted, and what recognition made of it.
    struct Piece // on a grey window
    {
        int x, width;
        std::string text;
        // Without a value recognition has overlooked the control, and only the picture shows it.
        std::optional<TarvikCoreElementLabels> taken_for;
        // A white ground makes it look like a field on the grey window; a disabled one gets paler
        // letters.
        bool is_white = true, is_disabled = false;
    };
    // The correct field of some other label. It is appended to each row and is the wrong answer
    // wherever something that belongs to "Colour" comes before it.
    const Piece NEXT{500, 90, "6018", INPUT_ELEMENT};
    // `lefts` is 120 if the piece itself is the field, 500 if it is passed over, and empty if the
    // label has a field that can't be used. "EUR" is white like a field, but its 50 pixels from
    // 450 end exactly at 500, where the next field begins, so it is taken as a part of that one.
    const struct
    {
        const char* what;
        std::vector<Piece> pieces;
        std::vector<int> lefts;
    } ROWS[] = {
        {"a field taken for a button", {{120, 100, "green", BUTTON_ELEMENT}}, {120}},
        {"an empty one taken for a check box", {{120, 30, "", CHECK_BOX_ELEMENT}}, {120}},
        {"one that was overlooked", {{120, 100, "", {}}}, {120}},
        {"a disabled field", {{120, 100, "green", BUTTON_ELEMENT, false, true}}, {}},
        {"a button in front of the field", {{120, 100, "Choose", BUTTON_ELEMENT, false}}, {500}},
        {"a smaller number",
         {{460, 30, "-", BUTTON_ELEMENT, false}, {600, 30, "+", BUTTON_ELEMENT, false}},
         {500}},
        {"a unit that is joined to the field", {{450, 50, "EUR", BUTTON_ELEMENT}}, {500}},
    };
    // Copied, not bound by reference, because NEXT is appended to the pieces and the table is
    // const.
    for (auto [what, pieces, lefts] : ROWS) {
        // Adds the description of the row to both checks at the end of the loop.
        SCOPED_TRACE(what);
        pieces.push_back(NEXT);
        // Picture and scene are built side by side here: the scene alone would draw what
        // recognition believes, whereas the picture has to show what is really there.
        Scene known = Scene().text(40, 100, "Colour");
        // The ground of the window, the same grey of 217 that a piece gets if it is not white;
        // such a piece is set off by its border alone.
        cv::Mat picture(known.size.height, known.size.width, CV_8UC3, cv::Scalar::all(217));
        // putText takes the lower left end of the text, hence 113 for letters that stand in boxes
        // from y 92 to 122.
        auto write = [&](int x, const std::string& text, int grey) {
            cv::putText(picture, text, {x, 113}, cv::FONT_HERSHEY_PLAIN, 0.9, cv::Scalar::all(grey));
        };
        write(40, "Colour", 0);
        for (const Piece& piece : pieces) {
            const cv::Rect box(piece.x, 92, piece.width, 30);
            // Filled first and framed afterwards, or the filling would cover the border.
            cv::rectangle(picture, box, cv::Scalar::all(piece.is_white ? 255 : 217), cv::FILLED);
            cv::rectangle(picture, box, cv::Scalar::all(120));
            write(piece.x + 10, piece.text, piece.is_disabled ? 150 : 0);
            // An overlooked piece adds no element here and so leaves no trace but its pixels.
            if (piece.taken_for)
                known.element(*piece.taken_for, box.x, box.y, box.width, box.height);
            // Texts are known regardless of what became of the control around them, so "green" is
            // read even if its field was taken for a button. An empty piece has nothing to read.
            if (!piece.text.empty())
                known.text(piece.x + 10, 100, piece.text);
        }
        screen = services.know(known, Screen(picture));
        // Asked by label and asked by place, the answer has to be the same. For the disabled field
        // it is empty in both cases: the field at 500 must not receive a text that was meant for
        // the one that is locked.
        EXPECT_EQ(lefts_of(find(Input("Colour"))), lefts);
        EXPECT_EQ(lefts_of(find(OnTheRight(Input(), Text("Colour")))), lefts);
    }
}

// Alternatives are tried in their order, but not blindly: a failure inside of one leads to the
// next, a mistake of the caller doesn't, and a certain hit of a later one beats a doubtful hit of
// an earlier one.
TEST_F(SearchObjects, TriesAlternatives)
{
    auto found = find(Text("Nowhere") | Text("Name"));
    ASSERT_THAT(texts_of(found), ElementsAre("Name"));
    // Counts from 0, so 1 tells the caller that the second alternative was found.
    EXPECT_EQ(found[0].or_index, 1);

    // Searched alone, an And with a missing part throws. As an alternative it merely counts as not
    // found, and "Cancel" gets its turn.
    SearchTarget failing = And({Text("Name"), Text("Nowhere")});
    EXPECT_THAT(texts_of(find(Or({failing, Button("Cancel")}))), ElementsAre("Cancel"));

    // The first alternative is there, but not right of the reference.
    SearchTarget both = Text("Name") | Text("Ann");
    // "Name" starts at 40, left of the box from 100 to 140, and "Ann" at 210. The relation is thus
    // part of the test whether an alternative fits, not a filter on the first one that exists.
    EXPECT_THAT(texts_of(find(OnTheRight(both, BoundBox(100, 30, 140, 60)))), ElementsAre("Ann"));
    // Index 1 asks for a second hit where "Name" has only one. Going on to "Ann" would hide the
    // wrong index, so the error gets through.
    EXPECT_THROW(find(OnTheRight(Text("Name") | Text("Ann"), BoundBox(0, 30, 30, 60), true, 1)),
                 ElementIndexError)
        << "a failure of whoever asks is none of the alternative";

    // "Name" exists only as a text, "Cancel" as a real button. The order of the alternatives
    // yields to this, and or_index again tells which one it was.
    found = find(Button("Name") | Button("Cancel"));
    ASSERT_THAT(lefts_of(found), ElementsAre(200)) << "a button before a text that may be none";
    EXPECT_EQ(found[0].or_index, 1);
    // With no real button for either alternative, the bare text "Print" is good enough.
    EXPECT_THAT(texts_of(find(Button("Nowhere") | Button("Print"))), ElementsAre("Print"));
}

// A cross in the title of a dialog closes just the dialog, while that in the title of the window
// ends the program and therefore has to come last.
TEST_F(SearchObjects, TakesTheCrossInTheTitleOfADialogFirstAndThatOfTheWindowLast)
{
    // Divides the screen by height: y below 30 is the title of the window, y from 300 on that of
    // the dialog, and for the rest nothing is known.
    services.device().standing = [](const Area& place) {
        const bool is_title = place.y_min < 30, is_title_of_dialog = place.y_min >= 300;
        // Both titles say false for takes_click, so that answer alone can't tell them apart. Only
        // title_depth does: 0 for the dialog, REST for the others.
        return Standing{.title_depth = is_title_of_dialog ? 0 : Standing::REST,
                        .takes_click = is_title || is_title_of_dialog ? std::optional(false) : std::nullopt};
    };
    Scene scene;
    // The first entry is written as std::pair to fix the type of the list; the others can then be
    // plain braces. Neither this order, nor that from top to bottom, is the one expected below.
    for (const auto& [x, y] : {std::pair(900, 10), {100, 100}, {700, 300}}) {
        scene.element(ICON_ELEMENT, x, y, 10, 10);
        scene.elements.back().icon_info = IconInfo{IconCategory::X, 0.9};
    }
    screen = services.know(scene);
    // Has no name, so the category alone decides and the three icons fit equally well.
    Icon cross;
    cross.category = IconCategory::X;
    // The dialog at 700 first, then the cross at 100 of which nothing is known, and the window's
    // own at 900 last.
    EXPECT_THAT(
        lefts_of(services.search_object_service()->process_list_search_objects(screen, {cross}, true)[0]),
        ElementsAre(700, 100, 900));
}

// Some programs write the cross of a tab as the letter x. Such letters may serve only if the icons
// that were found would close the whole window.
TEST_F(SearchObjects, TakesAWrittenCrossBeforeTheOnesThatCloseTheWindow)
{
    // Two ways to be a cross of the window: in its title, at y below 30, or in the corner at x
    // from 900 on of a window that draws its title itself.
    services.device().standing = [](const Area& place) {
        return Standing{.takes_click = place.y_min < 30 ? std::optional(false) : std::nullopt,
                        .is_in_corner = place.y_min >= 30 && place.x_min >= 900};
    };
    Icon cross;
    cross.category = IconCategory::X;
    // Takes the scene by value, because it adds the crosses to it and `tabs` is used for several
    // calls.
    const auto lefts = [&](Scene scene, const std::vector<Point>& crosses) {
        for (const Point& at : crosses) {
            scene.element(ICON_ELEMENT, at.x, at.y, 10, 10);
            scene.elements.back().icon_info = IconInfo{IconCategory::X, 0.9};
        }
        screen = services.know(scene);
        return lefts_of(
            services.search_object_service()->process_list_search_objects(screen, {cross}, true)[0]);
    };
    // "+ x" and "X" can be crosses, while the x in "Size 3 x 4" stands between numbers.
    const Scene tabs = Scene().text(100, 100, "Size 3 x 4").text(400, 100, "+ x").text(600, 200, "X");
    // 414 is the place of the letter within "+ x", which begins at 400. The icon at 900 is in the
    // title and comes after the letters.
    EXPECT_THAT(lefts(tabs, {{900, 10}}), ElementsAre(414, 600, 900));
    // The icon is now at y 50, below the title but in the corner, and is put last all the same.
    EXPECT_THAT(lefts(tabs, {{900, 50}}), ElementsAre(414, 600, 900)) << "which it draws itself";
    // The icon at 300 closes something smaller than the window, so the letters are no longer
    // needed and drop out.
    EXPECT_THAT(lefts(tabs, {{900, 10}, {300, 300}}), ElementsAre(300, 900));
    // With only the x between two numbers there is no letter to offer, and the cross of the window
    // remains the single result.
    EXPECT_THAT(lefts(Scene().text(100, 100, "Size 3 x 4"), {{900, 10}}), ElementsAre(900));
}

// What is in front can be used, what is behind it may be covered. Depth therefore counts more than
// how well a caption fits, as long as the caller doesn't ask for a certain index.
TEST_F(SearchObjects, TakesWhatLiesInFrontFirst)
{
    // Whatever lies at y 300 or below is in front, with depth 0. Places above 30 and from 400 on
    // take no click, like a title or a mere label.
    services.device().standing = [](const Area& place) {
        return Standing{.depth = place.y_min >= 300 ? 0 : Standing::REST,
                        .takes_click =
                            place.y_min < 30 || place.y_min >= 400 ? std::optional(false) : std::nullopt};
    };
    auto lefts = [&](const SearchTarget& object) {
        return lefts_of(
            services.search_object_service()->process_list_search_objects(screen, {object}, true)[0]);
    };
    // Shared by several rows, which add to copies of it. "Stock" is there twice, once in the title
    // at y 10 and once in the content.
    const Scene behind = Scene().text(10, 10, "Stock").text(40, 100, "Stock").button(200, 100, "Save");
    // In "Foreign Stock" at 300 the searched word begins at 362, and comes first because it is in
    // front, although only a part of the text fits. With the index 0 the same scene gives 10, the
    // first in reading order, so that numbers keep their meaning whatever lies in front. The third
    // argument of Text is this index, unlike that of Button. "Planned" above "stock" counts as one
    // caption of two lines, but no longer when a third line shows that they are rows of a table.
    const Case CASES[] = {
        {"a title last", behind, Text("Stock"), {40, 10}},
        {"a part in front before the whole text behind",
         Scene(behind).text(300, 300, "Foreign Stock"),
         Text("Stock"),
         {362, 10, 40}},
        {"nothing but the order for who gives a number",
         Scene(behind).text(300, 300, "Foreign Stock"),
         Text("Stock", FindMethod::AUTO, 0),
         {10}},
        {"a button in front that looks like text",
         Scene(behind).text(300, 300, "Save"),
         Button("Save"),
         {300, 200}},
        {"also when only a part fits behind it",
         Scene().button(200, 100, "Save all").text(300, 300, "Save"),
         Button("Save"),
         {300, 200}},
        {"a caption in two lines in front",
         Scene().text(40, 100, "Planned stock").text(300, 300, "Planned").text(300, 318, "stock"),
         Text("Planned stock"),
         {300, 40}},
        {"no rows of a table in front",
         Scene()
             .text(40, 100, "Planned stock")
             .text(300, 300, "Planned")
             .text(300, 318, "stock")
             .text(300, 336, "sold"),
         Text("Planned stock"),
         {40}},
        {"no similar check box behind the label of another one",
         Scene()
             .check_box(200, 100, false)
             .text(240, 100, "Move Completed")
             .text(300, 400, "Move completed to"),
         CheckBox("Move completed to"),
         {}},
        {"what is only behind", Scene(behind).text(300, 300, "Stay"), Button("Save"), {200}},
        {"the button, not the step of an assistant that looks like one",
         Scene()
             .text(70, 74, "Start")
             .text(58, 100, "Accounts")
             .button(40, 126, "Finish")
             .button(500, 250, "Finish"),
         Button("Finish"),
         {500, 40}},
        {"the reference in front",
         Scene(behind).text(300, 300, "Stock").element(INPUT_ELEMENT, 400, 292),
         OnTheRight(Input(), Text("Stock", FindMethod::EQUAL)),
         {400}},
    };
    for (const auto& [what, scene, searched, expected] : CASES) {
        screen = services.know(scene);
        // The column with the results is bound as `expected`, since `lefts` is the helper that
        // runs the search here.
        EXPECT_EQ(lefts(searched), expected) << what;
    }
}

// Shows which error stands for which missing piece, and that an error belongs to one target of a
// list only if the caller wishes so.
TEST_F(SearchObjects, NeedsEveryPart)
{
    // The results follow the order of the parts: "Notes" comes first though "Name" stands above
    // it.
    EXPECT_THAT(texts_of(find(Text("Notes") & Text("Name"))), ElementsAre("Notes", "Name"));
    SearchTarget incomplete = Text("Name") & Text("Nowhere");
    try {
        find(incomplete);
        ADD_FAILURE();
    } catch (const AndElementError& error) {
        // The message names the part that was missing, not the whole combination.
        EXPECT_THAT(error.message(), HasSubstr("<Text 'Nowhere' FindMethod.AUTO/>"));
    }
    // The fourth argument turns the failure of a target into an empty list. "Ann" is still
    // answered, and the results stay at the index of their target.
    EXPECT_THAT(services.search_object_service()->process_list_search_objects(
                    screen, {incomplete, Text("Ann")}, true, true),
                ElementsAre(IsEmpty(), SizeIs(1)));
    EXPECT_THROW(find(OnTheRight(Input(), Text("Nowhere"))), ReferenceElementError);
    // Several results are allowed for what is searched, but not for the reference: two buttons
    // "Save" would leave it open which one is meant.
    EXPECT_THROW(find(OnTheRight(Input(), Button("Save"))), TooManyElementsError);
    EXPECT_THROW(find(BoundaryArea(Text("Nowhere"), Text("Name"))), BoundaryElementError);
    EXPECT_THROW(find(BoundaryArea(Button("Save"), Text("Name"))), TooManyElementsError);
}

TEST_F(SearchObjects, FindsByPlace)
{
    // Both inputs in the row of "Name" count, the nearer one first.
    EXPECT_THAT(lefts_of(find(OnTheRight(Input(), Text("Name")))), ElementsAre(200, 500));
    // "Notes" is 60 pixels below "Name" and "Ann" 170 to the right. The reference itself is a text
    // too, but is left out.
    EXPECT_THAT(texts_of(find(ClosestElement(Text(), Text("Name")))), ElementsAre("Notes"));
    // Above means in the same column: the buttons at 200 and 360 are higher than "Print" as well,
    // but stand to its right.
    EXPECT_THAT(lefts_of(find(Above(Button(), Text("Print")))), ElementsAre(40));
    // The working area must be as it was before the searches by place, or the next search would
    // see only a part of the screen.
    EXPECT_EQ(services.working_area_service()->settings(), WorkingAreaSettings());
    EXPECT_THAT(services.manager().commands, IsEmpty()) << "a search leaves the robot alone";

    BoundBox lower(0, 150, 1000, 600);
    // Kept in a named object up to the end of the test, so that both checks below run with the
    // smaller area, which begins at y 150.
    SettingScope scope(services.working_area_service()->set_working_area(lower));
    EXPECT_THAT(find(Text("Name")), IsEmpty());
    // Above the box, which ends at y 120, there is nothing left of the working area. This is
    // reported as an error, since an empty list would claim that the place had been searched.
    EXPECT_THROW(find(Above(Text(), BoundBox(0, 100, 20, 120))), WorkingAreaError);
}

TEST_F(SearchObjects, TakesTheNearestOfAllRows)
{
    Scene table;
    // The texts differ by row and the buttons are alike, each 5 pixels higher than its text, so
    // y_min tells which row a result belongs to.
    for (const int y : {100, 140, 180})
        table.text(40, y, "Row " + std::to_string(y)).button(400, y - 5, "Delete");
    screen = services.know(table);
    // The false drops the restriction to the same row, so all three buttons qualify.
    const auto found = find(OnTheRight(Button("Delete"), Text("Row 140"), false));
    // ASSERT, because the next line reads found[0].
    ASSERT_EQ(found.size(), 3u);
    EXPECT_EQ(found[0].y_min, 135);
    // With an index the order changes: 0 is the first button from the top, at 100 - 5 = 95, not
    // the nearest one at 135.
    EXPECT_EQ(find(OnTheRight(Button("Delete"), Text("Row 140"), false, 0)).at(0).y_min, 95)
        << "in reading order for who counts them";
}

TEST_F(SearchObjects, TakesTheCaptionInTheRowWhereOnlyOtherButtonsWereRecognised)
{
    // "Edit" is a real button in the row of "Weber" and only a text in the row of "Horak", 410
    // instead of 400 from the left.
    screen = services.know(
        Scene().text(40, 100, "Weber").button(400, 95, "Edit").text(40, 130, "Horak").text(410, 132, "Edit"));
    // Even without the restriction to the row, the text beside "Horak" beats the real button in
    // the row above, which would edit the wrong person.
    for (const bool same_row : {true, false})
        EXPECT_EQ(find(OnTheRight(Button("Edit"), Text("Horak"), same_row)).at(0).y_min, 132);
    // The text of the other row is not added where a real button was found.
    EXPECT_THAT(find(OnTheRight(Button("Edit"), Text("Weber"))), testing::SizeIs(1));
}

TEST_F(SearchObjects, ChangesBoxes)
{
    // The numbers are added to left, top, right and bottom, and an empty one leaves its side
    // alone. "Name" reaches from (40, 40) to (72, 56), so the result is 40 - 10 = 30, 40, 72 + 30
    // = 102 and 56 + 5 = 61.
    BoundBox wider = find(CustomBox(Text("Name"), -10, {}, 30, 5)).at(0);
    EXPECT_EQ(Area(wider), Area(30, 40, 102, 61));
    EXPECT_EQ(wider.label, CUSTOM_BOX);
    // The left side would move to 140, beyond the right one at 72.
    EXPECT_THROW(find(CustomBox(Text("Name"), 100)), ValidationError) << "it would turn inside out";

    // Spans both elements, from the upper left corner of "Name" to the lower right one of the
    // button "Cancel".
    EXPECT_THAT(find(BoundaryArea(Text("Name"), Button("Cancel"))), ElementsAre(Area(40, 40, 300, 230)));
    // Elements of equal width are all kept, so three come back rather than one.
    EXPECT_THAT(find(LargestSize::Width(Button() | Input())), SizeIs(3));
    // The three inputs are equally high, and index 2 takes the last of them, the one of "Notes".
    EXPECT_THAT(lefts_of(find(LargestSize::Height(Input(), 0, 2))), ElementsAre(200));
    // The last argument is how much smaller than the largest a result may be. The two areas differ
    // by exactly 3000, so 2999 keeps only the larger one and 3000 both: the limit itself is
    // included.
    EXPECT_THAT(find(LargestSize::Area(Input("Name") & Button("Cancel"), 2999)), SizeIs(1));
    EXPECT_THAT(find(LargestSize::Area(Input("Name") & Button("Cancel"), 3000)), SizeIs(2));
}

// Boxes and areas can be given in place of a target. They are not searched for on the screen but
// returned.
TEST_F(SearchObjects, TakesAreasAsTheyAre)
{
    BoundBox box = find(Text("Name")).at(0);
    EXPECT_THAT(find(box), ElementsAre(box));
    auto lists =
        services.search_object_service()->process_list_search_objects(screen, {box, Area(1, 2, 3, 4)});
    // A plain Area has no label of its own and is returned with AREA_TYPE_BOX.
    EXPECT_THAT(lists, ElementsAre(ElementsAre(BoundBox::from_area(box)),
                                   ElementsAre(BoundBox(1, 2, 3, 4, AREA_TYPE_BOX))));
}

TEST_F(SearchObjects, LimitsTheDepth)
{
    SearchTarget nested = Text("Name");
    // The text and 19 wrappers make 20 levels, the most that is accepted. One wrapper more, below,
    // is an error instead of an ever deeper recursion.
    for (int i = 0; i < 19; ++i)
        nested = CustomSearchObject(nested, "Wrapped");
    EXPECT_THAT(find(nested), SizeIs(1));
    EXPECT_THROW(find(CustomSearchObject(nested, "Wrapped")), OverflowError);

    // Thirty parts side by side are more than the limit, but none of them is deep, so only nesting
    // is counted. Equal results are not merged: "Name" comes back thirty times.
    std::vector<SearchTarget> many(30, SearchTarget(Text("Nowhere") | Text("Name")));
    EXPECT_THAT(find(And(many)), SizeIs(30));
}

TEST_F(SearchObjects, GivesTheMatchOfAPattern)
{
    // "Notes" begins with N too, but lacks the a behind it. In "Name" the group takes the a and
    // then all up to the last e, which leaves "am".
    auto found = find(RegexText("N(a.*)e"));
    ASSERT_THAT(texts_of(found), ElementsAre("Name"));
    EXPECT_EQ(found[0].regex_match->group(1), "am");
}

TEST_F(SearchObjects, FindsPictures)
{
    // Cuts out the first "Save" with 5 pixels around its 100 by 30, hence 35 and 195 for a button
    // at (40, 200). The second one at 360 looks the same and is found at 355, again with the
    // margin.
    Image save(Screen(screen.image()(cv::Rect(35, 195, 110, 40)).clone()), 0.99);
    EXPECT_THAT(lefts_of(find(save)), ElementsAre(35, 355));
    EXPECT_THAT(lefts_of(find(OnTheRight(save, Button("Cancel")))), ElementsAre(355));

    // One row more than the 600 that the screen is high, and narrow enough otherwise, so the
    // height alone makes it impossible to find. The message gives rows, columns and channels.
    Image large(Screen(cv::Mat(601, 20, CV_8UC3, cv::Scalar(1, 2, 3))));
    try {
        find(large);
        ADD_FAILURE();
    } catch (const ImageError& error) {
        EXPECT_THAT(error.message(), HasSubstr("<Image '(601, 20, 3)'"));
    }
}

TEST_F(SearchObjects, CountsElements)
{
    EXPECT_EQ(services.search_object_service()->get_number_of_elements_on_screen(
                  screen, {{UIElementType::BUTTON_ELEMENT}}),
              3);
    // The last argument lists texts to leave out. Of the three buttons both "Save" drop out and
    // "Cancel" remains.
    EXPECT_EQ(services.search_object_service()->get_number_of_elements_on_screen(
                  screen, {{UIElementType::BUTTON_ELEMENT}}, {"Save"}),
              1);
    int all = services.search_object_service()->get_number_of_elements_on_screen(screen);
    // Only "Ann" has an effect, and it removes two elements, the text and the input around it.
    // "An" is just a part of it and removes nothing, nor do the dots.
    EXPECT_EQ(services.search_object_service()->get_number_of_elements_on_screen(
                  screen, {}, {"Ann", "An", "nothing here", "..."}),
              all - 2)
        << "the text and the input that carries it, once";

    // An icon is counted if its type is asked for, but not in the count without types that
    // follows.
    screen = services.know(Scene().element(ICON_ELEMENT, 10, 10, 20, 20));
    EXPECT_EQ(services.search_object_service()->get_number_of_elements_on_screen(
                  screen, {{UIElementType::ICON_ELEMENT}}),
              1);
    EXPECT_EQ(services.search_object_service()->get_number_of_elements_on_screen(screen), 0);
}

TEST_F(SearchObjects, FindsFreeSpace)
{
    // Repeated, so that the rules are checked on many answers and not only on a single one.
    for (int i = 0; i < 20; ++i) {
        // The given box covers the screen from y 330 down and counts as occupied, so the free
        // place has to end above it.
        BoundBox free = services.search_object_service()
                            ->find_non_occupied_space(screen, {BoundBox(0, 330, 1000, 600)})
                            .at(0);
        EXPECT_EQ(free.label, EMPTY_SPACE);
        EXPECT_LT(free.y_max, 330);
        // Checks against the texts of the scene one by one; the free place may touch none of them.
        for (const BoundBox& box : scene.words)
            EXPECT_FALSE(free.is_intersecting(box)) << free.text_form() << box.text_form();
    }
    // Here the occupied box leaves no pixel free, and that is an error, not an empty list on which
    // at(0) would fail.
    EXPECT_THROW(
        services.search_object_service()->find_non_occupied_space(screen, {BoundBox(0, 0, 1000, 600)}),
        RuntimeError);

    // Nothing is passed as occupied now; the working area alone confines the place.
    SettingScope scope(services.working_area_service()->set_working_area(BoundBox(700, 400, 800, 500)));
    BoundBox free = services.search_object_service()->find_non_occupied_space(screen, {}).at(0);
    // Allows for 20 pixels beyond the working area on each side: 700 - 20 = 680 up to 800 + 20 =
    // 820, and likewise for the height.
    EXPECT_TRUE(free.is_inside(Area(680, 380, 820, 520))) << free.text_form();
}

}
}
