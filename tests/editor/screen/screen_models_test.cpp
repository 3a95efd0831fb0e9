/*
 * Checks the models behind the view of the robot's screen: the list of elements, the screenshot, a
 * single element with its offset box, and the updater that fetches new screens. The models
 * announce changes by signals, and the tests count or record these to see that they come after the
 * change and only when there is one.
 */
#include "support/fake_services.h"

#include "editor/core/screen/detection.h"
#include "tarvik/runner/only_looking.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using Element = ScreenElementListModel::Element;

Element element(int x, std::vector<std::string> texts = {})
{
    return std::make_shared<ScreenElementModel>(BoundBox(x, 10, x + 50, 30), std::move(texts));
}

TEST(ElementList, LetsSlotsReadAndWriteIt)
{
    ScreenElementListModel list;
    std::vector<std::size_t> sizes;
    QObject::connect(&list, &ScreenElementListModel::data_changed, [&] {
        sizes.push_back(list.size());
        // The slot appends once only, or it would call itself without end. The outer append tells
        // size 1, the one within the slot tells 2.
        if (sizes.size() == 1)
            list.append(element(2));
    });
    list.append(element(1));
    EXPECT_EQ(sizes, (std::vector<std::size_t>{1, 2}));
}

TEST(ElementList, TellsOnlyWhatHappened)
{
    const Element first = element(1), second = element(2), third = element(3);
    ScreenElementListModel list({first, second});
    int changes = 0;
    QObject::connect(&list, &ScreenElementListModel::data_changed, [&] { ++changes; });

    // Calls that fail must leave the list as it is and send no signal.
    EXPECT_THROW(list.remove(third), ValueError);
    EXPECT_THROW(list.pop(2), IndexError);
    EXPECT_THROW(list.insert(3, third), IndexError);
    // A replacement is not announced by data_changed either, so the count stays at 0.
    list.replace(0, third);
    EXPECT_EQ(changes, 0);

    // From third, second the list becomes third, first, second, and the two removals leave first
    // alone, with one signal for each step.
    list.insert(1, first);
    EXPECT_EQ(list.pop(0), third);
    list.remove(second);
    EXPECT_EQ(list.elements(), std::vector{first});
    EXPECT_EQ(changes, 3);
}

TEST(Screenshot, ChangesWithItsPixels)
{
    ScreenshotModel model;
    int changes = 0;
    // Counts only if the new image can already be read while the signal is sent.
    QObject::connect(&model, &ScreenshotModel::data_changed, [&] { changes += model.image().width() > 0; });
    EXPECT_THAT([&] { model.size(); }, testing::ThrowsMessage<RuntimeError>("No image set!"));

    cv::Mat pixels = Scene().screen().image().clone();
    model.set_image(Screen(pixels.clone()));
    // Equal pixels in other memory are no change.
    model.set_image(Screen(pixels.clone()));
    EXPECT_EQ(changes, 1);
    // One flipped bit must be enough to make it another picture.
    pixels.at<cv::Vec3b>(599, 999)[2] ^= 1;
    model.set_image(Screen(pixels));
    EXPECT_EQ(changes, 2);
}

TEST(ScreenElement, KnowsTheBoxAroundIt)
{
    ScreenElementModel element(BoundBox(10, 10, 60, 30), {"OK", "Cancel", "Záloha"});
    std::vector<QString> changes;
    QObject::connect(&element, &ScreenElementModel::changed,
                     [&](const QString& what) { changes.push_back(what); });
    // Longest first, counted in characters: "Záloha" has six like "Cancel" but seven bytes, and
    // would come first if bytes counted.
    EXPECT_EQ(element.addresses(), (std::vector<std::string>{"Cancel", "Záloha", "OK"}));

    element.set_offset_box(10, 10, 60, 30);
    EXPECT_FALSE(element.offset_box());
    element.move_to(0, 5);
    element.set_offset_box(-3, 5, 52, 29);
    // After the move the element lies at 0, 5, 50, 25. The box from -3, 5 to 52, 29 thus differs
    // by -3 on the left, 2 on the right and 4 at the bottom, and the top stays 0.
    EXPECT_EQ(element.offset_box(), (OffsetBox{.right = 2, .bottom = 4, .left = -3}));
    element.set_reference(true);
    // The first entry comes from a box equal to the element's own, which is announced though no
    // offset results.
    EXPECT_EQ(changes, (std::vector<QString>{"offset_box", "box", "offset_box", "reference"}));
}

TEST(ScreenshotUpdater, KeepsTheLastScreenOfARobotThatGivesNone)
{
    FakeServices services;
    const Screen shown = services.show(Scene().button(100, 50, "Save"));
    auto model = std::make_shared<ScreenshotModel>();
    ScreenshotUpdater updater(services.image_collector_service(), model);
    int finished = 0;
    QObject::connect(&updater, &ScreenshotUpdater::update_finished, [&] { ++finished; });

    updater.update_image();
    // From here on the robot gives no new screen. The update must still report its end, or whoever
    // waits for it would wait on.
    services.manager().pause();
    updater.update_image();
    EXPECT_EQ(finished, 2);
    EXPECT_EQ(model->image(), shown);
}

TEST(ScreenshotUpdater, LeavesToStepsWhatHasHappenedToTheTarget)
{
    FakeServices services;
    services.show(Scene().button(100, 50, "Save"));
    ScreenshotUpdater updater(services.image_collector_service(), std::make_shared<ScreenshotModel>());
    bool only_looks = false;
    // Looks at the mark while the updater waits for a screen, which is the only time it may be
    // set. Afterwards it must be gone.
    services.manager().on_wait = [&](ScreenEvent) { only_looks = OnlyLooking::is_so(); };
    updater.update_image();
    updater.update_image(); // waits for the next one
    EXPECT_TRUE(only_looks);
    EXPECT_FALSE(OnlyLooking::is_so());
}

}
}
