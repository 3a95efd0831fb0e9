#pragma once

#include "ui_result_preview.h"

#include <QWidget>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/tree/command_tree.h"
#endif

// The blocks that the AI service made, before they are taken over.
class AIResultPreview : public QWidget, public Ui_AIResultPreview
{
    Q_OBJECT

public:
    explicit AIResultPreview(QWidget* parent = nullptr);

    // Shows copies of them; hidden while there are none.
    void set_actions(const std::vector<tarvik::editor::BlockPtr>& actions);

private:
    std::unique_ptr<tarvik::editor::CommandTreeViewModel> model_;
};
