/*
 * Checks the way from a picture of a page to search objects that find the same elements again. The
 * fixture has a local cloud recognise the page, keeps the detected elements, and offers a
 * convertor that turns an element, with an optional label or reference and a preference, into a
 * SearchTarget. Most tests pass that target to the search service with the same screen and compare
 * the box found with the element's own. The last one runs DetectionTask, which fills a list model
 * and reports errors by signal.
 */
#include "support/fake_robot.h"
#include "support/local_cloud.h"
#include "support/page_picture.h"

#include "editor/core/screen/detection.h"
#include "editor/core/screen/labels.h"
#include "editor/core/screen/search_object_convertor.h"
#include "tarvik/geometry/plain_text.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/search/objects.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing_support::LocalCloud;
using testing_support::page_picture;
using Element = ScreenElementListModel::Element;

Screen shown(const std::string& page)
{
    // Each page is turned into a picture once and then kept for the later tests of the process.
    static std::map<std::string, Screen> pages;
    if (!pages.contains(page))
        pages[page] = Screen(page_picture(page).picture);
    return pages[page];
}

// The elements of a page as the local cloud recognises them, and a session that knows the page.
class DetectionTest : public testing::Test
{
protected:
    explicit DetectionTest(const std::string& page = "repeated") : screen(shown(page))
    {
        // The client must point to the local cloud and the shared state must be in place before
        // detect_elements runs, since recognition relies on both.
        robot.services->cloud = std::make_shared<CloudClient>(CloudClientOptions{
            cloud.url("/"), LocalCloud::CLIENT_ID, LocalCloud::API_KEY, robot.services->folder.path()});
        static const auto known = std::make_shared<RecognitionState>(); // each page is recognised once
        robot.services->recognition_service()->set_state(known);
        elements = detect_elements(*robot.services, screen);
    }

    std::vector<BoundBox> find(const SearchTarget& object) const
    {
        return robot.services->search_object_service()->process_search_object(screen, object, true);
    }

    // From the top, those whose longest text this is.
    std::vector<Element> all(TarvikCoreElementLabels label, const std::string& text) const
    {
        std::vector<Element> found;
        for (const Element& element : elements)
            if (element->bound_box().label == label && element->address() == text)
                found.push_back(element);
        // Tests pick elements by their number, so at(1) has to mean the second from the top of the
        // page.
        std::ranges::sort(found, {}, [](const Element& element) { return element->bound_box().y_min; });
        return found;
    }

    // Asks for exactly one hit that covers nearly the same place. A box 100 wide that is off by 10
    // to the side still has 90 / 110 = 0.82 in common, one that is off by 20 has 80 / 120 = 0.67
    // and fails. The ASSERT leaves only this method, so a loop in a test goes on with the next
    // element.
    void expect_found(const SearchTarget& object, const Area& place) const
    {
        std::vector<BoundBox> found = find(object);
        ASSERT_EQ(found.size(), 1u) << object.text_form();
        EXPECT_GT(found[0].iou(place), 0.7) << object.text_form() << " found " << found[0].text_form();
    }

    // The order of the members matters: the session takes the robot, and the convertor takes the
    // session and the screen, so each must be declared after what it is built from.
    LocalCloud cloud;
    FakeRobot<WebRobot> robot;
    const std::shared_ptr<TarvikService> session =
        std::make_shared<TarvikService>(robot.robot, RobotType::WEB);
    const Screen screen;
    const SearchObjectConvertor convert{session, screen};
    std::vector<Element> elements;
};

class Pages : public DetectionTest, public testing::WithParamInterface<const char*>
{
protected:
    Pages() : DetectionTest(GetParam()) {}
};

TEST_P(Pages, EachElementIsFoundAgainAndNoOther)
{
    // Without this a page on which little is detected would pass, as the loop would have hardly
    // anything to check.
    ASSERT_GT(elements.size(), 30u);
    // The convertor throws when it can't find an element again, and this is counted against that
    // element without ending the loop.
    for (const Element& element : elements)
        EXPECT_NO_THROW(expect_found(convert(*element), element->bound_box()))
            << element->bound_box().text_form();
}

INSTANTIATE_TEST_SUITE_P(Detection, Pages, testing::Values("repeated", "form", "table", "toolbar"));

TEST_F(DetectionTest, AFieldIsNamedByItsLabelAndNotByWhatIsFilledIn)
{
    using enum TarvikCoreElementLabels;
    ASSERT_EQ(all(INPUT_ELEMENT, "Name").size(), 2u); // "Margaret Hamilton" stands in the first
    // Two fields share the label "Name", so the object also needs the index 0. The one for
    // "Staplers" does without.
    EXPECT_EQ(convert(*all(INPUT_ELEMENT, "Name")[0]),
              SearchTarget(Input("Name", FindMethod::AUTO, false, 0)));
    EXPECT_EQ(convert(*all(INPUT_ELEMENT, "Staplers")[0]), SearchTarget(Input("Staplers")));
}

TEST_F(DetectionTest, WhatOnlyAValueNamesIsFoundBesideItsLabel)
{
    int found = 0;
    for (const Element& element : elements)
        if (const Element label =
                is_named_by_value(*element, elements) ? label_beside(*element, elements) : nullptr) {
            // The label goes along and the text is left out, since the text is the value that may
            // change.
            const SearchTarget object = convert(*element, label.get(), Preference::WITHOUT_TEXT);
            expect_found(object, element->bound_box());
            ++found;
        }
    // Makes sure that the page has enough such elements for the loop to prove something.
    EXPECT_GT(found, 5);

    const Element staplers = all(TarvikCoreElementLabels::TEXT_ELEMENT, "3").at(0);
    EXPECT_EQ(label_beside(*staplers, elements)->address(), "Staplers") << "in their row, left of the field";
}

class Account : public DetectionTest
{
protected:
    Account() : DetectionTest("account") {}
};

// Another day the page has other values, and more on it.
TEST_F(Account, AValueIsFoundBehindTheLabelInItsText)
{
    std::map<std::string, std::string> found;
    for (const Element& element : elements)
        if (const auto parts = label_within(*element)) {
            // One detected text holds both label and value. Its two parts are passed on as if they
            // were elements of their own.
            const SearchTarget object = convert(*parts->value, parts->label.get(), Preference::WITHOUT_TEXT);
            // The object was made from "account" but is looked for on the later page, so it can't
            // rely on the old value or the old place.
            const std::vector<BoundBox> later =
                robot.services->search_object_service()->process_search_object(shown("account_later"), object,
                                                                               true);
            // No hit and several hits both leave "not one", which then shows up in the comparison
            // of the maps.
            found[parts->label->address()] = later.size() == 1 ? plain_text(later[0]) : "not one";
            EXPECT_EQ(parts->is_certain, parts->label->address() != "messages");
        }
    EXPECT_EQ(found, (std::map<std::string, std::string>{{"Balance", "7.20"},
                                                         {"Total amount", "99,00 €"},
                                                         {"Status", "in progress"},
                                                         {"Last login", "9:05"},
                                                         {"messages", "12"}}));
}

TEST_F(DetectionTest, EachPreferenceLeadsToTheSameElement)
{
    const Element second = all(TarvikCoreElementLabels::BUTTON_ELEMENT, "Delete").at(1);
    for (Preference preference : {Preference::DEFAULT, Preference::IMAGE, Preference::WITHOUT_TEXT})
        expect_found(convert(*second, nullptr, preference), second->bound_box());
    // Without its text the button can be told only by its place among the buttons. It has index 3
    // there, though it is number 1 in the list of those called "Delete".
    EXPECT_EQ(convert(*second, nullptr, Preference::WITHOUT_TEXT),
              SearchTarget(Button("", FindMethod::AUTO, false, 3)));
}

// "Delete" in the row of "Pencils" is another button than "Delete" in the row of "Paper".
TEST_F(DetectionTest, AReferenceTellsEqualElementsApart)
{
    using enum TarvikCoreElementLabels;
    struct Case
    {
        Element element, reference;
        const char* side;
    };
    const auto deletes = all(BUTTON_ELEMENT, "Delete"), fields = all(INPUT_ELEMENT, "City");
    const Element pencils = all(TEXT_ELEMENT, "Pencils").at(0), heading = all(TEXT_ELEMENT, "Items").at(0),
                  delivery = all(TEXT_ELEMENT, "Delivery address").at(0);
    // The pairs are used in both directions: the button is on the right of "Pencils", and
    // "Pencils" is on the left of the button. The side is that of the element as seen from its
    // reference, and the text form of the object begins with it.
    for (const auto& [element, reference, side] : std::vector<Case>{{deletes.at(1), pencils, "OnTheRight"},
                                                                    {pencils, deletes.at(1), "OnTheLeft"},
                                                                    {fields.at(1), delivery, "Below"},
                                                                    {fields.at(0), delivery, "Above"},
                                                                    {deletes.at(2), heading, "Below"},
                                                                    {heading, deletes.at(2), "Above"}}) {
        SearchTarget object = convert(*element, reference.get());
        EXPECT_THAT(object.text_form(), testing::StartsWith("<" + std::string(side)));
        expect_found(object, element->bound_box());
    }
}

TEST_F(DetectionTest, ABoxDrawnAroundAnElementIsFoundWithIt)
{
    const Element save = all(TarvikCoreElementLabels::BUTTON_ELEMENT, "Save").at(1),
                  heading = all(TarvikCoreElementLabels::TEXT_ELEMENT, "Delivery address").at(0);
    // The box goes 60 beyond the button on the left, 5 on the right and 30 below, and starts 4
    // lower at the top. No two sides differ by the same amount, so mixed up sides would be
    // noticed.
    const Area box = save->bound_box(), drawn(box.x_min - 60, box.y_min + 4, box.x_max + 5, box.y_max + 30);
    save->set_offset_box(drawn.x_min, drawn.y_min, drawn.x_max, drawn.y_max);
    // The areas must be equal to the pixel, since the offsets are added to a button found where it
    // was. A reference, as in the next line, must not lose them.
    EXPECT_EQ(Area(find(convert(*save)).at(0)), drawn);
    EXPECT_EQ(Area(find(convert(*save, heading.get())).at(0)), drawn);
}

TEST_F(DetectionTest, WhatTheUserDrawsIsAnAreaOrAPicture)
{
    // A detected button lends its place, so that the picture cut out there has something to be
    // recognised by.
    const Area place = all(TarvikCoreElementLabels::BUTTON_ELEMENT, "Edit").at(2)->bound_box();
    ScreenElementModel drawn(BoundBox::from_area(place), {}, ZERO_BOX, ScreenElementOrigin::USER);
    EXPECT_EQ(convert(drawn), SearchTarget(place));
    expect_found(convert(drawn, nullptr, Preference::IMAGE), place);
}

TEST_F(DetectionTest, WhatIsNotThereAnyMoreGivesNoSearchObject)
{
    const Element save = all(TarvikCoreElementLabels::BUTTON_ELEMENT, "Save").at(0);
    // Only the model moves, the screen stays as it is. The convertor must not take another "Save"
    // for the one that was meant.
    save->translate(0, 60); // where there is no button, though others have this text
    EXPECT_THAT([&] { convert(*save); }, testing::ThrowsMessage<ValueError>("Object not found"));
}

TEST_F(DetectionTest, ATaskFillsTheListOrTellsWhyNot)
{
    auto list = std::make_shared<ScreenElementListModel>(elements);
    std::vector<std::string> told;
    // Runs a task in this thread, so its signals arrive before run returns. The exchange hands
    // over what was told and leaves an empty list for the next call.
    auto detect = [&](const Screen& picture) {
        DetectionTask task(picture, session, list);
        QObject::connect(&task, &DetectionTask::exception,
                         [&](const QString& kind) { told.push_back(kind.toStdString()); });
        QObject::connect(&task, &DetectionTask::finished, [&] { told.push_back("finished"); });
        task.run();
        return std::exchange(told, {});
    };
    EXPECT_EQ(detect(screen), std::vector<std::string>{"finished"});
    EXPECT_EQ(list->size(), elements.size());

    cloud.stop();
    // This has to be a picture that was not recognised before, as a known one could be answered
    // without the cloud. The task still tells that it has finished, and the elements of the former
    // screen are gone from the list.
    EXPECT_THAT(detect(Scene().screen()), testing::ElementsAre(testing::HasSubstr("Error"), "finished"));
    EXPECT_EQ(list->size(), 0u);
}

}
}
