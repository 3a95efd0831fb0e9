#include "editor/core/families/families.h"
#include "editor/core/texts/language_manager.h"
#include "editor/ui/look/fonts.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/tree/commands_widget.h"
#include "support/temporary_folder.h"

#include <QApplication>
#include <QStyleFactory>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// Set TARVIK_PICTURES to a folder, and the views are painted there in each language, light and dark.
const QString PICTURES = qEnvironmentVariable("TARVIK_PICTURES");

BlockPtr block(const std::string& name, const std::vector<std::pair<std::string, Value>>& values = {},
               std::vector<BlockPtr> children = {})
{
    ParameterValues set;
    for (const auto& [parameter, value] : values)
        set.set(parameter, wrap_value(value));
    const auto type =
        std::ranges::find(block_types(), name, [](const BlockType* type) { return type->key.name; });
    return Block::create(**type, std::move(set), std::move(children));
}

BlockPtr in_state(BlockPtr block, ExecuteState state)
{
    block->set_state(state);
    return block;
}

BlockPtr invoices()
{
    using enum ExecuteState;
    BlockPtr condition = block("ConditionAction", {{"condition", "$total > 1000 and $supplier != 'Cash'"}});
    condition->children()[0]->add_child(in_state(block("TypeText", {{"text", "For approval"}}), RUNNING));
    condition->children()[1]->add_child(block("TypeText", {{"text", "Paid"}}));
    in_state(condition, RUNNING);
    return Block::create(
        action_block(), {},
        {in_state(block("GoToUrlAction", {{"url", "https://portal.example.com/accounting/invoices/"
                                                  "incoming?year=2026&state=open&sort=descending"}}),
                  SUCCESS),
         in_state(block("ClickAction", {{"enable_execution", "Enabled (Test)"}, {"required_success", false}}),
                  WARNING),
         in_state(
             block(
                 "LoopOverAction", {{"iterable", "$invoices"}, {"iterator", "invoice"}},
                 {in_state(block("TypeText",
                                 {{"text", "A text that somebody wrote without thinking of the poor tree, in "
                                           "which it has to find its place somehow, although there is none "
                                           "for so many words; and it still goes on and on, until nobody "
                                           "wants to read it any more, and then a little further."}}),
                           SUCCESS),
                  condition, block("DoubleClick", {{"enable_execution", "Disabled"}}),
                  block("CommentAction", {{"comment", "First line\nSecond line\nThird line\nFourth line"}})}),
             RUNNING),
         in_state(block("KeyShortcut"), ERROR),
         block("Section", {{"title", "Send the report"}}, {block("NotifierMessageAction")})});
}

class CommandsView : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        register_fonts();
        qApp->setStyle(QStyleFactory::create("Fusion"));
    }
};

TEST_F(CommandsView, IsPainted)
{
    const TemporaryFolder folder;
    QSettings settings(QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat);
    LanguageManager languages(settings);
    for (const char* code : {"en", "de"})
        for (StyleTheme theme : {StyleTheme::LIGHT, StyleTheme::DARK}) {
            languages.set_language(code);
            apply_color_scheme(theme);
            CommandTreeViewModel model(invoices());
            model.move_cursor_relative(model.index(1, 0, model.index(2, 0)), 1);
            CommandsWidget widget;
            widget.set_model(&model);
            widget.set_robot_type(RobotType::WEB);
            widget.resize(480, 700);
            widget.show();
            widget.treeView->expandAll();
            widget.treeView->selectionModel()->select(widget.treeView->model()->index(1, 0),
                                                      QItemSelectionModel::Select);
            QTest::qWait(50);
            if (!PICTURES.isEmpty())
                widget.grab().save(QString("%1/commands-%2-%3.png")
                                       .arg(PICTURES, code, theme == StyleTheme::DARK ? "dark" : "light"));
        }
}

}
