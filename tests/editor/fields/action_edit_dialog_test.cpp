#include "editor/ui/dialogs/action_edit_dialog.h"

#include "editor/core/families/families.h"
#include "editor/core/values/choices.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/search_object.h"
#include "fields_test.h"

#include <QPushButton>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

void press(const QWidget& dialog, const char* text)
{
    for (QPushButton* button : dialog.findChildren<QPushButton*>())
        if (button->text() == text)
            return button->click();
    FAIL() << "There is no button " << text;
}

void save_unchanged(const BlockPtr& block)
{
    ActionEditWizard dialog({.action_model = block, .additional_options_visible = true});
    press(dialog, "Save");
    EXPECT_EQ(dialog.result(), QDialog::Accepted);
}

}

TEST_F(Fields, LeaveWhatNobodyChanged)
{
    for (const BlockType* type : block_types()) {
        if (type->is_abstract)
            continue;
        SCOPED_TRACE(type->key.name);
        BlockPtr block = Block::create(*type);
        const ParameterValues fresh = block->values();
        save_unchanged(block);
        for (const auto& [name, value] : fresh)
            if (value.is_set() && value.type().fields().empty())
                EXPECT_EQ(value, (*block)[name]) << name;
        const ParameterValues saved = block->values(); // what was not set has the value that its field showed
        save_unchanged(block);
        EXPECT_EQ(block->values(), saved);
    }
}
