#include "editor/core/keys/key_table.h"
#include "editor/ui/widgets/key_edit.h"
#include "editor/ui/widgets/keyboard_dialog.h"
#include "editor/ui/widgets/keyboard_widget.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QPushButton>
#include <QTest>
#include <QToolButton>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using enum BaseKey;

namespace {

void click(const QWidget& window, const char* text)
{
    for (QAbstractButton* button : window.findChildren<QAbstractButton*>())
        if (button->text() == text)
            return button->click();
    FAIL() << "There is no key " << text;
}

void send(KeyEdit& edit, QEvent::Type type, BaseKey key, Qt::Key meaning = Qt::Key_unknown)
{
    const KeyInfo& info = *std::ranges::find(key_table(), key, &KeyInfo::key);
    QKeyEvent event(type, meaning, Qt::NoModifier, static_cast<quint32>(info.codes[1]), 0, 0);
    QCoreApplication::sendEvent(&edit, &event);
}

}

TEST(Keyboard, HasEachKeyOnce)
{
    KeyboardWidget keyboard;
    EXPECT_EQ(keyboard.findChildren<QToolButton*>().size(), std::ssize(key_table()));
    for (const KeyInfo& info : key_table()) {
        keyboard.set_current_key(info.key);
        EXPECT_EQ(keyboard.current_key(), info.key) << info.text;
    }
}

TEST(Keyboard, HoldsOneKeyOfEachKind)
{
    KeyboardWidget keyboard;
    click(keyboard, "C");
    click(keyboard, "Ctrl");
    EXPECT_EQ(keyboard.current_key(), LEFT_CONTROL + KEY_C) << "in the order in which they are pressed";
    click(keyboard, "V");
    EXPECT_EQ(keyboard.current_key(), LEFT_CONTROL + KEY_V);
    click(keyboard, "Ctrl");
    EXPECT_EQ(keyboard.current_key(), KEY_V);
    keyboard.set_current_key({KeyChain{KEY_A, RIGHT_SHIFT, LEFT_SHIFT}});
    EXPECT_EQ(keyboard.current_key(), LEFT_SHIFT + KEY_A);
}

TEST(Keyboard, IsLeftWithAKey)
{
    KeyboardDialog dialog;
    QPushButton* ok = dialog.findChild<QPushButton*>();
    EXPECT_FALSE(ok->isEnabled());
    click(dialog, "F5");
    EXPECT_TRUE(ok->isEnabled());
    click(dialog, "Clear");
    EXPECT_FALSE(ok->isEnabled() || dialog.selected_key());
    click(dialog, "Ctrl + Alt + Delete");
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
    EXPECT_EQ(dialog.selected_key(), (KeyChain{LEFT_CONTROL, LEFT_ALT, DELETE}));
}

TEST(KeyEdit, TakesTheKeysThatArePressed)
{
    constexpr auto PRESS = QEvent::KeyPress, RELEASE = QEvent::KeyRelease;
    KeyEdit edit;
    for (BaseKey key : {LEFT_SHIFT, LEFT_CONTROL, RIGHT_CONTROL, KEY_A})
        send(edit, PRESS, key);
    EXPECT_EQ(edit.text(), "RCtrl + LShift + A");
    send(edit, RELEASE, RIGHT_CONTROL);
    send(edit, RELEASE, LEFT_SHIFT);
    EXPECT_EQ(edit.text(), "RCtrl + LShift + A");
    send(edit, PRESS, ESCAPE);
    EXPECT_EQ(edit.current_key(), ESCAPE);
    edit.clear();
    EXPECT_EQ(edit.current_key(), std::nullopt);
}

// The key that leads on in a form is also the one that leads on in most of those that a robot fills in.
TEST(KeyEdit, TakesTabAfterAClick)
{
    QWidget form;
    KeyEdit edit(&form), next(&form);
    form.show();
    edit.setFocus();
    const auto press_tab = [&] { send(edit, QEvent::KeyPress, TAB, Qt::Key_Tab); };
    press_tab();
    EXPECT_EQ(edit.current_key(), std::nullopt);
    EXPECT_EQ(form.focusWidget(), &next);
    QTest::mouseClick(&edit, Qt::LeftButton);
    press_tab();
    EXPECT_EQ(edit.current_key(), TAB);
    EXPECT_EQ(form.focusWidget(), &edit);
    press_tab();
    EXPECT_EQ(form.focusWidget(), &next);
}

TEST(KeyEdit, TakesNoOtherText)
{
    KeyEdit edit;
    send(edit, QEvent::KeyPress, KEY_A);
    QGuiApplication::clipboard()->setText("bc");
    edit.paste();
    EXPECT_EQ(edit.text(), "A");
    EXPECT_FALSE(edit.testAttribute(Qt::WA_InputMethodEnabled));
    edit.findChild<QToolButton*>()->click();
    EXPECT_EQ(edit.current_key(), std::nullopt);
}
