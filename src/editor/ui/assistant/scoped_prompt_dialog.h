#pragma once

#include <QDialog>

#ifndef Q_MOC_RUN // which stumbles over concepts
#include "editor/core/assistant/client.h"
#include "editor/ui/support/background.h"
#endif

class QPlainTextEdit;
class QPushButton;
class StatusLabel;

// Asks for an instruction about some blocks and hands on what the AI service proposes. It changes nothing
// itself.
class ScopedAIPromptDialog : public QDialog
{
    Q_OBJECT

public:
    ScopedAIPromptDialog(std::vector<tarvik::editor::BlockPtr> blocks,
                         std::shared_ptr<tarvik::CloudClient> client,
                         tarvik::editor::Surroundings surroundings, QWidget* parent = nullptr);

    void reject() override; // stops a request first; what was typed stays

Q_SIGNALS:
    void preview_requested(const tarvik::editor::ActionOperationsResponse& proposal);

private:
    void send();
    void update_buttons();

    const std::vector<tarvik::editor::BlockPtr> blocks_;
    const std::shared_ptr<tarvik::CloudClient> client_;
    const tarvik::editor::Surroundings surroundings_;
    QPlainTextEdit* instruction_;
    StatusLabel* message_;
    QPushButton *send_button_, *cancel_button_;
    tarvik::editor::Background request_{this, tarvik::editor::Background::STOPS};
};
