#include "editor/ui/widgets/action_container.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

struct Actions : BaseActionContainer
{
    QAction* copy = create_action("Copy");
    QMenu* move = create_menu("Move");
    QAction* paste = create_action("Paste");
    QAction* remove = create_action("Delete");
};

TEST(ActionContainer, ShowsWhatFitsThePlace)
{
    Actions actions;
    actions.set_action_state(actions.paste, true, false);
    actions.set_action_state(actions.move, true, true);
    actions.set_action_state(actions.copy, true, true);

    QMenu menu;
    actions.populate_menu(menu, 7);
    EXPECT_EQ(menu.actions(), (QList<QAction*>{actions.copy, actions.move->menuAction(), actions.paste}));
    EXPECT_FALSE(actions.paste->isEnabled());
    EXPECT_EQ(actions.copy->data(), 7);
}

}
}
