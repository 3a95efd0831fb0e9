/*
 * Checks the view of the robot's screen as a user works with it: zooming, dragging boxes, choosing
 * from the menu and switching live control. The fixture connects a scene to a screenshot model and
 * an element list, shows the scene in a real frame, and collects the events for new blocks in
 * created. Tests fill the list, send mouse and menu events to the viewport, and then look at the
 * models or the last event. Places are given in pixels of the screen, and on_view translates them
 * to the scaled view.
 */
#include "editor/core/blocks/shortcuts.h"
#include "editor/ui/screen/screen_element_view.h"
#include "editor/ui/screen/screen_frame.h"
#include "editor/ui/widgets/loading_widgets.h"
#include "support/widgets.h"
#include "tarvik/constants/ui.h"

#include <QAction>
#include <QGraphicsPixmapItem>
#include <QMenu>
#include <QScrollBar>
#include <QTest>

#include <gmock/gmock.h>
#include <opencv2/imgcodecs.hpp>
#include <opencv2/imgproc.hpp>

namespace tarvik::editor {
namespace {

using Element = ScreenElementListModel::Element;

Element detected(int x_min, int y_min, int x_max, int y_max, std::vector<std::string> texts = {})
{
    return std::make_shared<ScreenElementModel>(
        BoundBox(x_min, y_min, x_max, y_max, TarvikCoreElementLabels::BUTTON_ELEMENT), std::move(texts),
        ZERO_BOX, ScreenElementOrigin::DETECTION);
}

class RobotScreen : public testing::Test
{
protected:
    RobotScreen()
    {
        // An event of another kind than CreateEventData makes std::get throw, so it can't pass
        // unnoticed.
        QObject::connect(
            &scene, &ScreenViewScene::action_event_signal, &frame,
            [this](const ActionEvent& event) { created.push_back(std::get<CreateEventData>(event)); });
        scene.set_model({screenshots, elements});
        frame.set_scene(&scene);
        // The frame gets its size and is shown before the first screen arrives, since the scale
        // that fits depends on the size of the view.
        frame.resize(1000, 640);
        frame.show();
        show_screen(1920, 1080);
    }

    void show_screen(int width, int height)
    {
        cv::Mat picture(height, width, CV_8UC3, cv::Scalar(235, 230, 225));
        cv::rectangle(picture, {400, 300}, {560, 340}, {200, 120, 60}, cv::FILLED);
        cv::putText(picture, "Save", {440, 328}, cv::FONT_HERSHEY_SIMPLEX, 0.8, {255, 255, 255}, 2);
        screenshots->set_image(Screen(picture));
        // Lets the frame handle what the new screen has posted before a test measures anything.
        QCoreApplication::processEvents();
    }
    double scale() const { return frame.screen_view->transform().m11(); }
    QPoint on_view(int x, int y) const { return frame.screen_view->mapFromScene(x, y); }
    void drag(QPoint from, QPoint to, Qt::MouseButton button = Qt::LeftButton,
              Qt::KeyboardModifiers keys = {})
    {
        QWidget* view = frame.screen_view->viewport();
        QTest::mouseMove(view, from);
        QTest::mousePress(view, button, keys, from);
        // The move is sent by hand with the button among those held down, by which the view tells
        // a drag from a mere move.
        QMouseEvent move(QEvent::MouseMove, to, view->mapToGlobal(to), Qt::NoButton, button, keys);
        QCoreApplication::sendEvent(view, &move);
        QTest::mouseRelease(view, button, keys, to);
    }
    // Opens the menu at a place of the screen, and triggers the entry of this name.
    bool choose(int x, int y, const QString& name)
    {
        QWidget* view = frame.screen_view->viewport();
        QContextMenuEvent event(QContextMenuEvent::Mouse, on_view(x, y), view->mapToGlobal(on_view(x, y)));
        QCoreApplication::sendEvent(view, &event);
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        bool is_there = false;
        for (QAction* entry : menu->actions())
            if (entry->text().section('\t', 0, 0) == name) { // before its keys
                // Only the entry's name is compared, so "Click" also matches when a tab and a
                // shortcut follow it.
                is_there = true;
                entry->trigger();
            }
        menu->close();
        // A closed menu may wait for its deletion in the event queue. It is deleted now, so that
        // none is left over for the next call.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        return is_there;
    }

    std::shared_ptr<ScreenshotModel> screenshots = std::make_shared<ScreenshotModel>();
    std::shared_ptr<ScreenElementListModel> elements = std::make_shared<ScreenElementListModel>();
    // The scene is declared before the frame and so is destroyed after it, when the view no longer
    // shows it.
    ScreenViewScene scene;
    ScreenFrame frame;
    std::vector<CreateEventData> created;
};

TEST_F(RobotScreen, ShowsTheWholeScreenUntilTheUserZooms)
{
    const QSize size = frame.screen_view->size();
    // The smaller ratio decides: the whole screen has to fit in width and in height.
    const double largest = std::min(size.width() / 1920.0, size.height() / 1080.0);
    EXPECT_LE(scale(), largest);
    // The fitted scale may be smaller than the largest possible one by less than one zoom step, a
    // factor of exp(0.1) or about 1.105.
    EXPECT_GT(scale() * std::exp(0.1), largest);
    show_screen(1280, 720);
    EXPECT_EQ(scene.sceneRect(), QRectF(0, 0, 1280, 720));
    const double fitted = scale();
    frame.action_zoom_in->trigger();
    frame.action_zoom_in->trigger();
    frame.action_zoom_out->trigger();
    // Two steps in and one out leave one step in.
    EXPECT_NEAR(scale(), fitted * std::exp(0.1), 1e-9);
    frame.resize(600, 400);
    show_screen(1920, 1080);
    // Once the user has zoomed, neither another size of the frame nor a new screen may change the
    // scale.
    EXPECT_NEAR(scale(), fitted * std::exp(0.1), 1e-9);

    QScrollBar& bar = *frame.screen_view->horizontalScrollBar();
    bar.setValue(100);
    drag({200, 200}, {230, 200}, Qt::MiddleButton);
    // The picture follows the mouse: 30 pixels to the right take the bar from 100 back to 70.
    EXPECT_EQ(bar.value(), 70);
    frame.action_fit_to_view->trigger();
    EXPECT_LT(scale(), fitted);
}

TEST_F(RobotScreen, KeepsWhatTheMouseDoesToABox)
{
    const Element field = detected(400, 300, 560, 340, {"Save", "<b>Save all</b>"});
    elements->append(field);
    // The drag starts in the middle of the box, away from its edges and corners, so it moves the
    // box and doesn't resize it.
    drag(on_view(480, 320), on_view(480, 320) + QPoint(-20, 10));
    const OffsetBox moved = field->offset_box();
    EXPECT_EQ(field->bound_box().x_min, 400) << "the element stays";
    EXPECT_LT(moved.left, 0);
    EXPECT_EQ(moved.left, moved.right) << "the box keeps its size";
    EXPECT_GT(moved.top, 0);

    // By its left upper corner, beyond the lower one on the right.
    const BoundBox& box = field->bound_box();
    drag(on_view(box.x_min + moved.left, box.y_min + moved.top), on_view(700, 500));
    // The corner is pulled past the opposite one, so the sides change places: the former right
    // edge is now the left one, and the mouse holds the new right edge.
    EXPECT_NEAR(box.x_min + field->offset_box().left, box.x_max + moved.right, 1);
    // The view shows 1920 pixels in less than 1000, so one step of the mouse is about two pixels
    // of the screen. That is why the result may be off by 3.
    EXPECT_NEAR(box.x_max + field->offset_box().right, 700, 3);
    EXPECT_NEAR(box.y_max + field->offset_box().bottom, 500, 3);
    take_picture(frame, "screen-pulled");

    // This place lies in the pulled box but outside the element, so the menu must go by the box
    // that is drawn.
    EXPECT_TRUE(choose(650, 450, "Reset Offset"));
    EXPECT_FALSE(field->offset_box());
    EXPECT_FALSE(choose(480, 320, "Reset Offset")) << "nothing to reset";
    EXPECT_FALSE(choose(480, 320, "Delete")) << "it was found, not drawn";

    scene.add_area_box({100.4, 49.6});
    // The drag moves the new box along, so the menu has to find it at 1000, 50. After the first
    // "Delete" nothing is left there to delete.
    drag(on_view(100, 50), on_view(1000, 50));
    EXPECT_TRUE(choose(1000, 50, "Delete"));
    EXPECT_FALSE(choose(1000, 50, "Delete"));
}

TEST_F(RobotScreen, PlacesNewBoxesOnWholePixels)
{
    const struct
    {
        QPointF place;
        // The corner is the place less 10, rounded: 100.4 and 49.6 give 90 and 40. Halves go to
        // the even number, so 0.5 becomes 0 and 1.5 becomes 2. A box near the edge may begin
        // outside the screen, at -7 and -6.
        int x_min, y_min;
    } CASES[] = {{{100.4, 49.6}, 90, 40}, {{10.5, 11.5}, 0, 2}, {{3, 4}, -7, -6}};
    for (const auto& [place, x_min, y_min] : CASES) {
        scene.add_area_box(place);
        const auto* element = AreaElementView::of(scene.items(place).first());
        ASSERT_TRUE(element);
        EXPECT_EQ(element->model()->bound_box().x_min, x_min);
        EXPECT_EQ(element->model()->bound_box().y_min, y_min);
        EXPECT_EQ(element->model()->bound_box().x_max, x_min + 20);
        // The box of the third case overlaps that of the second, so an old one left here could be
        // taken for the new one.
        elements->clear(); // and with it all boxes
    }
}

TEST_F(RobotScreen, OffersTheControlAndNotTheTextInIt)
{
    const auto text = [](int x_min, int y_min, int x_max, int y_max, const std::string& content) {
        return std::make_shared<ScreenElementModel>(
            BoundBox(x_min, y_min, x_max, y_max, TarvikCoreElementLabels::TEXT_ELEMENT), std::vector{content},
            ZERO_BOX, ScreenElementOrigin::DETECTION);
    };
    // The large box called page encloses both places that are clicked below. It must lose against
    // the smaller elements within it.
    const Element save = detected(400, 300, 560, 340, {"Save"}), page = detected(300, 200, 900, 800),
                  label = text(200, 412, 300, 428, "Total"), total = text(420, 410, 500, 430, "178 EUR");
    elements->extend({page, save, text(440, 310, 500, 330, "Save"), label, total});
    EXPECT_TRUE(choose(470, 320, "Click"));
    // Three boxes lie below this place: page, the button and the text on it. The button is what
    // can be clicked.
    EXPECT_EQ(created.back().screen_model, save);
    EXPECT_TRUE(choose(450, 420, "Click"));
    EXPECT_EQ(created.back().screen_model, total) << "it stands alone";
    EXPECT_FALSE(created.back().label_model);
    EXPECT_TRUE(choose(450, 420, "Get"));
    // The same text gives a bare element for "Click" but brings its label for "Get", so that the
    // block finds the value by "Total" and not by "178 EUR".
    EXPECT_EQ(created.back().label_model, label) << "the value will be another one";
}

// "Main Street 12" is all value when a label stands beside it; "Balance 12.50" has one of its own.
TEST_F(RobotScreen, TakesTheLabelThatBelongsToTheValue)
{
    const auto line = [](int x, int y, std::vector<std::string> texts) {
        std::vector<BoundBox> words;
        for (const std::string& text : texts) {
            words.emplace_back(x, y, x + 60, y + 20, TarvikCoreElementLabels::TEXT_ELEMENT);
            words.back().text = text;
            // Words are 60 wide with a gap of 2, so they stand close enough to be read as one
            // line.
            x += 62;
        }
        const BoundBox box = merge_bboxes(words);
        return std::make_shared<ScreenElementModel>(box, std::vector{box.text}, ZERO_BOX,
                                                    ScreenElementOrigin::DETECTION);
    };
    const Element label = line(200, 400, {"Address"});
    elements->extend({label, line(400, 400, {"Main", "Street", "12"}), line(400, 300, {"Balance", "12.50"}),
                      line(200, 300, {"Money"}), line(400, 600, {"Order", "#", "47113"})});
    const auto taken = [&](int y) {
        EXPECT_TRUE(choose(420, y, "Get"));
        const CreateEventData& event = created.back();
        // Without a value_model the whole element is the value, which shows as nothing after the
        // bar.
        return event.label_model->address() + " | " + (event.value_model ? event.value_model->address() : "");
    };
    EXPECT_EQ(taken(410), "Address | ");
    // "Money" stands to the left in the same row, but the label within the text goes first.
    EXPECT_EQ(taken(310), "Balance | 12.50");
    EXPECT_EQ(taken(610), "Order | # 47113");
}

TEST_F(RobotScreen, AddsBlocksForTheElementBelowTheMouse)
{
    const Element save = detected(400, 300, 560, 340, {"Save"}),
                  label = detected(200, 300, 300, 340, {"Invoice"});
    elements->extend({save, label});
    // Choosing a reference creates no block, so the two clicks below account for both events.
    EXPECT_TRUE(choose(250, 320, "Set as reference"));
    EXPECT_TRUE(choose(480, 320, "Click"));
    EXPECT_TRUE(choose(800, 800, "Click"));
    ASSERT_EQ(created.size(), 2);
    EXPECT_EQ(created[0].screen_model, save);
    EXPECT_EQ(created[0].reference_model, label);
    // The reference is still set, but without an element below the mouse there is nothing it could
    // refer to.
    EXPECT_FALSE(created[1].screen_model || created[1].reference_model);

    // A shortcut has no place of its own and uses the element the mouse is over, so the mouse must
    // be there first.
    QTest::mouseMove(frame.screen_view->viewport(), on_view(480, 320));
    QCoreApplication::processEvents();
    for (const BlockShortcut& shortcut : ALL_ACTION_SHORTCUTS()) {
        scene.shortcut_create_action(*shortcut.action_class);
        EXPECT_EQ(created.back().screen_model == save, shortcut.takes_element) << shortcut.keys;
    }

    EXPECT_TRUE(choose(480, 320, "Hide"));
    // A hidden box no longer counts as below the mouse, so its menu entries are gone until hidden
    // boxes are shown again.
    EXPECT_FALSE(choose(480, 320, "Hide"));
    frame.action_show_hidden_boxes->trigger();
    EXPECT_TRUE(choose(480, 320, "Set as reference"));
    EXPECT_FALSE(label->is_reference()) << "there is one at most";
    take_picture(frame, "screen");
    // Any new element in the list ends the reference, even one that has nothing to do with it.
    elements->append(detected(10, 10, 20, 20));
    EXPECT_FALSE(save->is_reference()) << "the screen was looked at anew";
}

// A new screen comes while the user still reads the menu.
TEST_F(RobotScreen, OutlivesTheElementOfAnOpenMenu)
{
    const Element save = detected(400, 300, 560, 340, {"Save"});
    elements->append(save);
    QWidget* view = frame.screen_view->viewport();
    QContextMenuEvent event(QContextMenuEvent::Mouse, on_view(480, 320),
                            view->mapToGlobal(on_view(480, 320)));
    QCoreApplication::sendEvent(view, &event);
    auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    // Removes the element's view while the menu that was opened on it is still there. Its entries
    // must have kept what they need, as each of them is triggered next.
    elements->clear();
    for (QAction* entry : menu->actions())
        if (!entry->isSeparator())
            entry->trigger();
    menu->close();
    ASSERT_FALSE(created.empty());
    // The block is still made for the element that was below the mouse when the menu opened.
    EXPECT_EQ(created[0].screen_model, save);
}

TEST_F(RobotScreen, TellsWhatLiveControlWouldDo)
{
    std::vector<bool> toggled;
    QObject::connect(&frame, &ScreenFrame::remote_control_toggled, &frame,
                     [&](bool is_on) { toggled.push_back(is_on); });
    EXPECT_EQ(frame.action_control_remote_ui->toolTip(), "Enable remote control");
    take_picture(frame, "screen-empty");
    frame.set_remote_control_state(true);
    // Setting the same state again must not send the signal a second time.
    frame.set_remote_control_state(true);
    take_picture(frame, "screen-live");
    EXPECT_THAT(toggled, testing::ElementsAre(true));
    // On this event the frame sets its texts anew. The tip must then fit the current state and not
    // fall back to "Enable remote control".
    QEvent change(QEvent::LanguageChange);
    QCoreApplication::sendEvent(&frame, &change);
    EXPECT_EQ(frame.action_control_remote_ui->toolTip(), "Disable remote control");
}

TEST_F(RobotScreen, TellsWhatItWaitsForWhenNothingIsDetected)
{
    const auto* waiting = frame.findChild<LoadingOverlay*>();
    frame.set_detecting(true);
    // The overlay comes with a delay, so that quick detections don't make the screen flicker.
    EXPECT_FALSE(waiting->isVisible()) << "mostly it takes less than a second";
    EXPECT_TRUE(QTest::qWaitFor([&] { return waiting->isVisible(); }, 10'000));
    // A second start while the overlay is visible must neither hide it nor begin the delay again.
    frame.set_detecting(true);
    EXPECT_TRUE(waiting->isVisible());
    take_picture(frame, "screen-waiting");
    frame.set_detecting(false);
    EXPECT_FALSE(waiting->isVisible());
}

}
}
