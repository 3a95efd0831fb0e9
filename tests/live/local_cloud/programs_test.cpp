#include "support/fake_services.h"
#include "support/local_cloud.h"
#include "support/support_folder.h"
#include "tarvik/image/image_file.h"
#include "tarvik/search/objects.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing_support::LocalCloud;

// Pieces of other programs' windows, on which robots once took one thing for another.
struct Sought
{
    const char* picture;
    SearchTarget object;
    Area place; // where a click must land
    std::string text = {};
};

Icon icon(const char* category)
{
    return Icon("", FindMethod::AUTO, false, {}, category);
}

TEST(Programs, ShowWhatRobotsLookFor)
{
    const Sought THINGS[] = {
        {"access_keys", Button("OK"), {225, 48, 316, 80}}, // of which a letter is underlined
        {"access_keys", Button("Forward"), {112, 6, 211, 38}},
        {"calculator", Button("-"), {201, 169, 260, 204}}, // beside "+/-" and "<-"
        {"choice_with_field",
         Input("enter folder name"),
         {14, 101, 500, 126}}, // below the choice's second line
        {"close_choices", Text("Sparkonto"), {118, 46, 193, 66}, "Sparkonto"}, // between two radio buttons
        {"columns", Below(Text(), Text("Size")), {253, 161, 293, 174}, "1 byte"},
        {"columns", Text("plain text document"), {110, 161, 240, 174}, "plain text document"},
        {"combo_boxes", Input("Search for:"), {125, 7, 389, 41}},
        {"combo_boxes", Input("Replace with:"), {125, 45, 389, 79}},
        {"comments", TextArea("Comments"), {11, 125, 359, 544}},   // below three rows of tools
        {"copy", Input("Copy selected"), {9, 28, 631, 53}},        // whose text is selected
        {"crossed", CheckBox("Spelling"), {16, 18, 27, 29}},       // whose cross goes from corner to corner
        {"cut_off", Input("E-mail address"), {137, 79, 539, 104}}, // by the edge of its window
        {"dark_boxes", CheckBox("Beim Start abrufen"), {6, 38, 20, 52}}, // hardly darker than the window
        {"dark_rows", RadioButton("Good"), {80, 25, 94, 39}},            // below their names
        {"dark_rows", CheckBox("Mittagessen"), {78, 43, 92, 58}},        // and above
        {"dark_table", OnTheLeft(CheckBox(), Text("Jutta")), {31, 40, 44, 53}}, // on a ground that fades
        {"dashed", Button("Copy", FindMethod::AUTO, true), {356, 140, 421, 172}},
        {"date_part", Input("Arrival"), {58, 10, 183, 31}}, // of which only the year is selected
        {"diamonds", RadioButton("Radio 1"), {92, 6, 104, 17}},
        {"disabled", CheckBox("Send invoice"), {11, 42, 31, 63}},
        {"edit_page", TextArea(), {11, 48, 1051, 540}},      // whose sides go on in those of its tools
        {"enlarged", CheckBox("Title"), {223, 65, 234, 76}}, // smaller than its letters
        {"fields", Input("Persons"), {118, 14, 200, 46}},    // between the buttons "-" and "+"
        {"fields", Input("Rooms"), {84, 64, 200, 96}},
        {"fields", Input("Time"), {154, 117, 260, 149}}, // whose clock is no radio button
        {"fields", Input("Password"), {154, 243, 380, 275}},
        {"filled_choice", RadioButton("Girokonto"), {12, 14, 30, 32}},
        {"filled", TextArea("Bemerkung"), {14, 90, 480, 192}}, // a colour, and a line at the bottom only
        {"filled", Input("E-Mail"), {500, 212, 966, 268}},
        {"flat_areas", TextArea("", FindMethod::AUTO, false, 0), {16, 104, 320, 168}},
        {"glow", Input(), {10, 27, 429, 65}}, // around the field that has the focus
        {"groups", Button("Start", FindMethod::AUTO, true), {356, 37, 400, 63}}, // in no field
        {"icons", icon("x"), {52, 8, 68, 24}}, // in a row with hardly any room between
        {"icons", icon("settings_wheel"), {94, 8, 110, 24}},
        {"icons", icon("calendar"), {115, 8, 131, 24}},
        {"icons", icon("envelope"), {136, 8, 152, 24}},
        {"icons", icon("person"), {157, 8, 173, 24}},
        {"high_contrast", Below(Input(), Button("Copy")), {70, 220, 176, 254}}, // white like the buttons
        {"keys", Button("="), {289, 230, 422, 264}},
        {"keys", Button("+"), {221, 230, 286, 264}},              // unlike the sign of a division
        {"keys", Button("7"), {17, 129, 83, 162}},                // which touches its neighbours
        {"list_with_focus", Input("Theme"), {81, 9, 335, 32}},    // whose arrow is narrower than it is high
        {"low_field", Input("Phone numbers"), {114, 7, 242, 30}}, // in two parts beside its text cursor
        {"low_fields", Input("Day"), {68, 85, 92, 108}},          // whose digits are no marks of check boxes
        {"menu", Text("4"), {28, 57, 37, 68}, "4"},
        {"narrow", Input("Gültig bis"), {349, 36, 395, 59}}, // which shows the end of its date
        {"narrow", Input("PLZ"), {349, 65, 399, 88}},
        {"named", Input("Due"), {14, 129, 570, 185}},
        {"notched", Input("Company"), {413, 56, 787, 96}}, // whose name stands in its border
        {"notched", Input("Message"), {16, 170, 389, 260}},
        {"notched", Input("Search products"), {413, 112, 713, 152}}, // no button, though one is part of it
        {"old_list", Input("Name:"), {42, 11, 149, 34}},             // whose arrow is no check box
        {"page", Input("", FindMethod::AUTO, false, 0), {25, 176, 285, 206}}, // below a note and cards
        {"page_numbers", Button("2"), {250, 7, 269, 28}}, // beside the border of the next button
        {"pager", Button("3", FindMethod::AUTO, true), {336, 62, 375, 98}},       // no number field
        {"percent", Text("18%"), {126, 33, 150, 53}, "18 %"},                     // not "189%"
        {"plus_minus", Button("+", FindMethod::AUTO, true), {412, 62, 456, 102}}, // no border to "-"
        {"preferences", CheckBox("Log HTTP 404"), {556, 248, 570, 262}},          // far from its label
        {"raised", OnTheRight(Button(), Text("Horak")), {97, 7, 115, 25}},        // a pencil, no check box
        {"raised", OnTheRight(icon("recycle_bin"), Text("Weber")), {121, 37, 139, 55}},
        {"rich", Input("Title"), {96, 8, 404, 50}},         // with a ring, because it has the focus
        {"rich", TextArea("Message"), {100, 87, 400, 159}}, // the room below its tools
        {"rich", Input("Price"), {100, 171, 400, 205}},     // whose two zeros are no toggle
        {"rich", OnTheRight(Input(), Text("Show")), {100, 217, 136, 236}}, // which has only a line
        {"rights",
         OnTheLeft(Input(), Button("Auswählen")),
         {224, 17, 405, 37}},                                            // one of three controls in a frame
        {"save_file", Input("Name"), {127, 10, 769, 35}},                // no row of the table below
        {"search_files", Input("Not older than"), {210, 122, 306, 145}}, // below the text of a check box
        {"selected_list", Input("Column"), {94, 27, 410, 49}},
        {"shop", Input("", FindMethod::AUTO, false, 0), {54, 140, 102, 174}}, // no message, no button
        {"short_fields", Input("Day"), {58, 18, 82, 41}},                     // for two digits
        {"short_fields", OnTheRight(Input(), Text("Day"), false, 1), {90, 18, 114, 41}},
        {"short_fields", Input("Time"), {66, 57, 90, 80}},      // no check box, though it is empty
        {"short_fields", Input("Room"), {68, 92, 254, 115}},    // whose value stands in the middle
        {"short_fields", Input("Guest"), {68, 123, 254, 146}},  // or takes all of its width
        {"short_fields", Input("Place"), {359, 112, 471, 137}}, // as wide as the button below
        {"short_fields", Input("Hours"), {359, 180, 471, 205}},
        {"short_fields", Button("Open", FindMethod::AUTO, true), {359, 214, 471, 239}},
        {"sorting", Button("Up", FindMethod::AUTO, true), {326, 72, 400, 106}}, // disabled, no field
        {"spelling", Text("Lampa stolní"), {38, 52, 121, 68}, "Lampa stolní"},
        {"spelling", Text("Židle"), {38, 67, 70, 84}, "Židle"},
        {"stacked", Above(Input(), Button("Search")), {64, 69, 160, 94}}, // as wide as the buttons
        {"stacked", Below(Input(), Button("Copy")), {64, 162, 160, 187}},
        {"switched_off", OnTheLeft(Toggle(), Text("Off two")), {20, 56, 58, 76}}, // white on white
        {"switches", Toggle("Active"), {18, 34, 58, 58}}, // whose knobs are higher than their tracks
        {"switches", Toggle("Idle"), {14, 112, 54, 134}},
        {"text_area", Below(TextArea(), Text("Short text")), {8, 21, 427, 81}}, // no higher than some fields
        {"transfer", Input("End-to-End ID"), {568, 7, 723, 37}},                // which its hint fills
        {"transfer", Input("Erinnerungstermin"), {569, 202, 612, 232}},         // too narrow for its date
        {"units", OnTheRight(Button(), Text("lamp")), {490, 178, 538, 216}},
        {"units", Button("", FindMethod::AUTO, false, 0), {490, 178, 538, 216}}, // no "+420", ".00" or "kg"
        {"ticked", CheckBox("Reset tools after"), {10, 10, 23, 23}}, // whose marks are like no other's
        {"titles", icon("x"), {165, 8, 177, 20}},                    // on a button of 12 pixels
        {"toolbar", Button("File", FindMethod::AUTO, true), {148, 20, 232, 58}},
        {"underlined", Input("First name"), {16, 10, 588, 66}}, // whose name stands in it
        {"wrong_value", Input("Plate"), {11, 24, 430, 64}},     // with a cross at its end
        {"wrong_value", CheckBox("Company car"), {460, 141, 480, 161}},
    };
    LocalCloud cloud;
    TemporaryFolder folder;
    for (const auto& [picture, object, place, text] : THINGS) {
        SCOPED_TRACE(picture + std::string(" ") + text);
        FakeServices services(
            {Screen(load_image(support_folder() / "pictures/programs" / (std::string(picture) + ".png")))});
        services.cloud = std::make_shared<CloudClient>(
            CloudClientOptions{cloud.url(), LocalCloud::CLIENT_ID, LocalCloud::API_KEY, folder.path()});
        std::optional<BoundBox> found = services.lookup_service()->lookup({object}).second.at(0);
        ASSERT_TRUE(found);
        const Point click = found->center_point();
        EXPECT_TRUE(Area(click.x, click.y, click.x + 1, click.y + 1).is_inside(place)) << found->text_form();
        EXPECT_EQ(text.empty() ? text : found->text, text);
    }
}

}
}
