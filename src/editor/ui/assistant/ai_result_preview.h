#pragma once

#include "ui_result_preview.h"

#include "editor/core/tree/command_tree.h"

#include <QWidget>

namespace tarvik::editor {

// The blocks that the AI service made, before they are taken over.
class AIResultPreview : public QWidget, public Ui_AIResultPreview
{
    Q_OBJECT

public:
    explicit AIResultPreview(QWidget* parent = nullptr);

    // Shows copies of them; hidden while there are none.
    void set_actions(const std::vector<BlockPtr>& actions);

private:
    std::unique_ptr<CommandTreeViewModel> model_;
};

}
