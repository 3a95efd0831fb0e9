#include "editor/core/keys/key_texts.h"
#include "editor/ui/widgets/event_filters.h"

#include <QApplication>
#include <QGraphicsView>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>
#include <QShortcut>
#include <QtTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int SCAN_CODE_A = 38, SCAN_CODE_Q = 24, SCAN_CODE_BRACKET = 34, SCAN_CODE_SHIFT = 50,
              SCAN_CODE_ESCAPE = 9, NO_SCAN_CODE = 255;

class KeyPresses : public testing::Test
{
protected:
    KeyPresses()
    {
        auto* layout = new QHBoxLayout(&window);
        layout->addWidget(&button);
        layout->addWidget(&field);
        QObject::connect(&filter, &KeyPressFilter::key_press_event,
                         [this](BaseKey key) { keys.push_back("press " + get_key_text(key)); });
        QObject::connect(&filter, &KeyPressFilter::key_release_event,
                         [this](BaseKey key) { keys.push_back("release " + get_key_text(key)); });
        QObject::connect(&filter, &KeyPressFilter::text_event,
                         [this](const QString& text) { keys.push_back("text " + text.toStdString()); });
        window.show();
        window.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
        button.setFocus();
        filter.set_enable(true);
    }

    // To whatever has the focus, as the keyboard does it.
    static void send(QEvent::Type type, int scan_code, Qt::Key key = Qt::Key_A, const QString& text = "a")
    {
        QKeyEvent event(type, key, Qt::NoModifier, static_cast<quint32>(scan_code), 0, 0, text);
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    }

    QWidget window;
    QPushButton button;
    QLineEdit field;
    KeyPressFilter filter{&window};
    std::vector<std::string> keys;
};

TEST_F(KeyPresses, GoToTheRobot)
{
    send(QEvent::KeyPress, SCAN_CODE_A);
    send(QEvent::KeyPress, NO_SCAN_CODE, Qt::Key_Launch0, {});
    send(QEvent::KeyRelease, SCAN_CODE_A);
    EXPECT_THAT(keys, ElementsAre("press A", "release A"));
}

// A German "ü" is an American "[", and a French "a" a "q".
TEST_F(KeyPresses, MeanWhatTheyMeanHere)
{
    send(QEvent::KeyPress, SCAN_CODE_SHIFT, Qt::Key_Shift, {});
    send(QEvent::KeyPress, SCAN_CODE_BRACKET, Qt::Key_Udiaeresis, "Ü");
    send(QEvent::KeyRelease, SCAN_CODE_BRACKET, Qt::Key_Udiaeresis, "Ü");
    send(QEvent::KeyPress, SCAN_CODE_A, Qt::Key_A, "A");
    EXPECT_THAT(std::exchange(keys, {}),
                ElementsAre("press LShift", "release LShift", "text Ü", "press LShift", "press A"));
    send(QEvent::KeyPress, SCAN_CODE_Q);
    EXPECT_THAT(keys, ElementsAre("release A", "release LShift", "text a", "press LShift"));
}

TEST_F(KeyPresses, AreNoShortcutsOfTheWindow)
{
    int undone = 0;
    QObject::connect(new QShortcut(QKeySequence("Ctrl+Z"), &window), &QShortcut::activated,
                     [&] { ++undone; });
    QTest::keyClick(&button, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(undone, 0);
    filter.set_enable(false);
    QTest::keyClick(&button, Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(undone, 1);
}

TEST_F(KeyPresses, StayInAFieldForTexts)
{
    field.setFocus();
    send(QEvent::KeyPress, SCAN_CODE_A);
    send(QEvent::KeyRelease, SCAN_CODE_A);
    send(QEvent::KeyPress, SCAN_CODE_ESCAPE, Qt::Key_Escape, {}); // which the field leaves to the window
    EXPECT_THAT(keys, IsEmpty());
    EXPECT_EQ(field.text(), "a");
}

TEST_F(KeyPresses, EndOnTheRobotWhereverTheyEndHere)
{
    send(QEvent::KeyPress, SCAN_CODE_A);
    field.setFocus();
    EXPECT_THAT(std::exchange(keys, {}), ElementsAre("press A", "release A"));

    button.setFocus();
    send(QEvent::KeyPress, SCAN_CODE_A);
    filter.set_enable(false);
    send(QEvent::KeyRelease, SCAN_CODE_A);
    EXPECT_THAT(std::exchange(keys, {}), ElementsAre("press A", "release A"));

    filter.set_enable(true);
    send(QEvent::KeyPress, SCAN_CODE_A);
    QWidget other;
    other.show();
    other.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&other));
    EXPECT_THAT(keys, ElementsAre("press A", "release A"));
}

TEST_F(KeyPresses, FocusIsToldWithoutBeingTaken)
{
    FocusEventFilter focus(&field);
    std::vector<std::string> told;
    QObject::connect(&focus, &FocusEventFilter::focus_in, [&] { told.push_back("in"); });
    QObject::connect(&focus, &FocusEventFilter::focus_out, [&] { told.push_back("out"); });
    field.setFocus();
    QTest::keyClick(&field, 'b');
    button.setFocus();
    EXPECT_THAT(told, ElementsAre("in", "out"));
    EXPECT_EQ(field.text(), "b");
}

class MousePresses : public testing::Test
{
protected:
    MousePresses()
    {
        QObject::connect(&filter, &MousePressFilter::mouse_click_event,
                         [this](Qt::MouseButton button, bool press, QPoint place) {
                             events.push_back(std::string(button == Qt::LeftButton ? "left" : "right") +
                                              (press ? " press" : " release") + at(place));
                         });
        QObject::connect(&filter, &MousePressFilter::mouse_move_event,
                         [this](QPoint place) { events.push_back("move" + at(place)); });
        view.resize(200, 200);
        view.setFrameStyle(QFrame::NoFrame);
        view.setAlignment(Qt::AlignLeft | Qt::AlignTop);
        view.scale(0.5, 0.5); // the robot's screen is larger
        view.show();
    }

    static std::string at(QPoint place)
    {
        return " " + std::to_string(place.x()) + "," + std::to_string(place.y());
    }

    QGraphicsScene scene{0, 0, 400, 400};
    QGraphicsView view{&scene};
    MousePressFilter filter{&scene};
    std::vector<std::string> events;
};

TEST_F(MousePresses, GoToTheRobotInPixelsOfItsScreen)
{
    QWidget* screen = view.viewport();
    QTest::mouseMove(screen, {5, 5});
    QTest::mouseClick(screen, Qt::LeftButton, {}, {10, 20});
    QTest::mouseDClick(screen, Qt::LeftButton, {}, {10, 20});
    QTest::mouseRelease(screen, Qt::LeftButton, {}, {10, 20});
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("left press 20,40", "left release 20,40",
                                                       "left press 20,40", "left release 20,40"));
    QTest::mouseClick(screen, Qt::MiddleButton, {}, {10, 20});
    for (Qt::MouseButton button : {Qt::LeftButton, Qt::RightButton}) {
        QTest::mousePress(screen, button, {}, {10, 20});
        QTest::mouseMove(screen, {30, 30});
        QTest::mouseRelease(screen, button, {}, {30, 30});
    }
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("left press 20,40", "move 60,60", "left release 60,60",
                                                       "right press 20,40", "right release 60,60"));
    filter.set_enable(false);
    QTest::mouseClick(screen, Qt::LeftButton, {}, {10, 20});
    EXPECT_THAT(events, IsEmpty());
}

}
