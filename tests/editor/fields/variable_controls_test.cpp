/*
 * Opens a for-each block whose iterator is named like an existing variable, follows the link that
 * appears to a preview of the variable's value, then renames the iterator and expects the link to
 * go.
 */
#include "editor/core/blocks/families.h"
#include "editor/core/python/variables.h"
#include "editor/core/values/primitive.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/expression/preview_dialog.h"
#include "fields_test.h"
#include "support/widgets.h"

#include <QLineEdit>
#include <QPlainTextEdit>

using namespace tarvik;
using namespace tarvik::editor;

TEST_F(Fields, SayWhenAVariableHasTheNameAlready)
{
    VariableDict variables;
    variables.mapping().set_item(Value("total"), Value("12 EUR"));
    const BlockPtr loop = Block::create(for_each_block());
    loop->set("iterator", wrap_value("total"));
    ActionEditWizard dialog({.action_model = loop, .variables = &variables});
    dialog.show();

    // The buttons are collected once, but the lambda looks for a visible one at each call, so it
    // follows later changes.
    const auto links = dialog.findChildren<ExpandPreviewButton*>();
    auto link = [&] {
        const auto found = std::ranges::find_if(links, &QWidget::isVisible);
        return found == links.end() ? nullptr : *found;
    };
    ASSERT_TRUE(shows([&] { return link(); }));
    link()->click();
    VariablePreviewDialog* value = nullptr;
    // The preview is found as a child of the dialog; the assignment keeps it for the next check.
    ASSERT_TRUE(shows([&] { return (value = dialog.findChild<VariablePreviewDialog*>()); }));
    EXPECT_EQ(value->findChild<QPlainTextEdit*>()->toPlainText().toStdString(), "12 EUR");

    for (auto* line : dialog.findChildren<QLineEdit*>())
        if (line->text() == "total")
            line->setText("totals");
    EXPECT_TRUE(shows([&] { return !link(); }));
}
