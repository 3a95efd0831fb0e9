/*
 * Shows a snapshot of the given blocks in a tree that cannot be edited, and hides itself when
 * there are none.
 */
#include "editor/ui/assistant/ai_result_preview.h"

#include "editor/core/blocks/ai.h"

namespace tarvik::editor {

AIResultPreview::AIResultPreview(QWidget* parent) : QWidget(parent)
{
    setupUi(this);
    view->set_read_only(true);
    view->setContextMenuPolicy(Qt::NoContextMenu);
    hide();
}

void AIResultPreview::set_actions(const std::vector<BlockPtr>& actions)
{
    auto model = std::make_unique<CommandTreeViewModel>(snapshot(actions));
    view->setModel(model.get());
    view->expandAll();
    setVisible(!actions.empty());
    // Only now does the former model go, when the view no longer uses it.
    model_ = std::move(model);
}

}

#include "moc_ai_result_preview.cpp"
