/*
 * Checks a form dialog that is built from a map of numbered rows: which fields it makes, what its
 * answers hold after a click on its button, and whether the icon of a path field can be seen in
 * the dark scheme. The dialog is never shown; its widgets are reached with findChild and
 * findChildren.
 */
#include "editor/ui/dialogs/input_form_dialog.h"

#include "editor/ui/look/theme.h"
#include "editor/ui/support/questions.h"
#include "fields_test.h"
#include "tarvik/base/exceptions.h"

#include <QAction>
#include <QLineEdit>
#include <QPushButton>

using namespace tarvik;
using namespace tarvik::editor;

TEST_F(Fields, OfAFormAskForWhatARunNeeds)
{
    // The last entry of a row is its type; an entry between name and type is the first value.
    InputFormDialog form(
        ValueMap{{0, ValueList{"who", "Ann", "string"}}, {1, ValueList{"<b>file</b>", "pathlib"}}});
    const auto fields = form.findChildren<QLineEdit*>();
    ASSERT_EQ(fields.size(), 2);
    EXPECT_TRUE(fields[0]->actions().empty());
    EXPECT_EQ(fields[1]->actions().size(), 1) << "looks for a path";
    fields[1]->setText("/tmp/a.txt");
    form.findChild<QPushButton*>()->click();
    EXPECT_EQ(form.answers(), Value(ValueMap{{"who", ValueList{"Ann", "string"}},
                                             {"<b>file</b>", ValueList{"/tmp/a.txt", "pathlib"}}}));
    EXPECT_THROW(InputFormDialog(ValueMap{{0, ValueList{"who"}}}), ValueError);
}

TEST_F(Fields, OfAFormAreReadableInTheDark)
{
    apply_color_scheme(StyleTheme::DARK);
    InputFormDialog form(ValueMap{{0, ValueList{"file", "pathlib"}}});
    auto* field = form.findChild<QLineEdit*>();
    const QImage icon = field->actions().front()->icon().pixmap(32).toImage();
    // The icon is a finished image by now, so the scheme can go back before the check.
    apply_color_scheme(StyleTheme::SYSTEM);
    int dark = 0;
    for (int x = 0; x < icon.width(); ++x)
        dark += icon.pixelColor(x, icon.height() / 2).alpha() > 200 &&
                icon.pixelColor(x, icon.height() / 2).lightness() < 100;
    EXPECT_GT(dark, 0) << "on a white field";
}
