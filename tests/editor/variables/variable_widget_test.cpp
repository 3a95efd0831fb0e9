/*
 * Drives the variables panel as a user would, with clicks, keys and menus, and checks what it
 * offers, copies and asks for. The fixture fills a store, shows the panel on a model of it and
 * notes the requests that the panel signals in a list of texts. A test opens a menu with
 * menu_at(), may pick from it with choose(), and then compares that list.
 */
#include "editor/ui/variables/variable_widget.h"
#include "support/variables_test.h"
#include "support/widgets.h"

#include <QApplication>
#include <QClipboard>
#include <QMenu>
#include <QtTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;

namespace {

class VariablesPanel : public VariablesTest
{
protected:
    VariablesPanel()
    {
        set("CONSTANTS", Value(ValueMap{{"DAY", "01"}}));
        set("count", Value(5));
        set("items", Value(ValueList{1, "a"}));
        model.update_data();
        panel.set_model(&model);
        panel.resize(500, 300);
        panel.show();
        // Key presses and shortcuts need an active window.
        panel.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&panel));
        // The rows asked for by update_data() arrive later, and the tests use them by number from
        // the start.
        EXPECT_TRUE(QTest::qWaitFor([&] { return model.rowCount() == 3; }));
        tree = panel.variable_list_view;
        tree->setFocus();
        QObject::connect(&panel, &VariableWidget::set_variable_signal,
                         [&](const QString& path, const PyRef& value) {
                             requests.push_back(path.toStdString() + " = " + value.text());
                         });
        QObject::connect(&panel, &VariableWidget::clear_triggered,
                         [&](const QString& name) { requests.push_back("delete " + name.toStdString()); });
        QObject::connect(&panel, &VariableWidget::loop_over_requested,
                         [&](const QString& path) { requests.push_back("loop " + path.toStdString()); });
    }

    // The entries of the menu that a right click opens; "-" stands before those that can't be chosen.
    std::string menu_at(const QModelIndex& row)
    {
        // An invalid index means the empty part of the tree, 250 down in a panel 300 high. A row
        // is clicked first, so that it is the current one when the menu opens.
        const QPoint place = row.isValid() ? tree->visualRect(row).center() : QPoint(50, 250);
        if (row.isValid())
            QTest::mouseClick(tree->viewport(), Qt::LeftButton, {}, place);
        QContextMenuEvent event(QContextMenuEvent::Mouse, place, tree->viewport()->mapToGlobal(place));
        QApplication::sendEvent(tree->viewport(), &event);
        // The event is handled before sendEvent() returns, so the menu must be open by now, and it
        // has to be one that doesn't block.
        menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        QStringList entries;
        for (const QAction* entry : menu->actions())
            entries << (entry->isEnabled() ? "" : "-") + entry->text();
        return entries.join(", ").toStdString();
    }
    void choose(const QString& text)
    {
        // Works on the menu that menu_at() opened last. Triggering a disabled entry does nothing.
        for (QAction* entry : menu->actions())
            if (entry->text() == text)
                entry->trigger();
        menu->close();
    }

    static std::string copied()
    {
        EXPECT_TRUE(QTest::qWaitFor([] { return !QApplication::clipboard()->text().isEmpty(); }));
        const std::string text = QApplication::clipboard()->text().toStdString();
        // Emptied, so that the next call waits for new text and can't take the old one for it.
        QApplication::clipboard()->clear();
        return text;
    }

    VariableModel model{store.mapping()};
    VariableWidget panel;
    VariableTreeView* tree;
    QPointer<QMenu> menu;
    std::vector<std::string> requests;
};

TEST_F(VariablesPanel, OffersWhatFitsTheRow)
{
    QApplication::clipboard()->clear();
    const QModelIndex constants = model.index(0, 0), count = model.index(1, 0), items = model.index(2, 0);
    EXPECT_EQ(menu_at({}), "-Paste Variable");
    menu->close();
    // CONSTANTS can be looped over but not deleted; with the number below it is the other way
    // round.
    EXPECT_EQ(menu_at(constants),
              "-Delete, Loop Over, Copy Path, Copy Value, Show Value, Copy Variable, -Paste Variable");
    menu->close();
    EXPECT_EQ(menu_at(count), "Delete, Copy Path, Copy Value, Show Value, Copy Variable, -Paste Variable");
    choose("Delete");
    tree->expand(items);
    ASSERT_TRUE(QTest::qWaitFor([&] { return model.rowCount(items) == 2; }));
    // The second item is the text 'a', so it can be looped over, but as a part of a list it can't
    // be deleted by itself.
    EXPECT_EQ(menu_at(model.index(1, 0, items)),
              "-Delete, Loop Over, Copy Path, Copy Value, Show Value, Copy Variable, -Paste Variable");
    choose("Loop Over");
    EXPECT_THAT(requests, ElementsAre("delete count", "loop items[1]"));

    panel.set_read_only(true);
    EXPECT_EQ(menu_at(items),
              "-Delete, -Loop Over, Copy Path, Copy Value, Show Value, Copy Variable, -Paste Variable");
    menu->close();
}

TEST_F(VariablesPanel, CopiesAndPastes)
{
    QApplication::clipboard()->clear();
    panel.copy_all_variables_button->click();
    EXPECT_EQ(copied(), "CONSTANTS = {'DAY': '01'}\ncount = 5\nitems = [1, 'a']");
    QTest::mouseClick(tree->viewport(), Qt::LeftButton, {}, tree->visualRect(model.index(2, 0)).center());
    QTest::keySequence(tree, QKeySequence::Copy);
    EXPECT_EQ(copied(), "items = [1, 'a']");

    Answers answers;
    // The first line holds a plain value, the second a call that can't be read. The good one must
    // be requested all the same.
    QApplication::clipboard()->setText("a = 1\nb = foo()");
    QTest::keySequence(tree, QKeySequence::Paste);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !answers.asked.empty(); }));
    EXPECT_THAT(answers.asked, ElementsAre("Paste Variable")) << "tells which could not be read";
    EXPECT_THAT(requests, ElementsAre("a = 1"));
}

}
