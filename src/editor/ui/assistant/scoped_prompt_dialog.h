#pragma once

#include "editor/core/assistant/client.h"
#include "editor/ui/support/background.h"

#include <QDialog>

class QPlainTextEdit;
class QPushButton;

namespace tarvik::editor {

class StatusLabel;

// Asks for an instruction about some blocks and hands on what the AI service proposes. It changes nothing
// itself.
class ScopedAIPromptDialog : public QDialog
{
    Q_OBJECT

public:
    ScopedAIPromptDialog(std::vector<BlockPtr> blocks, std::shared_ptr<CloudClient> client,
                         Surroundings surroundings, QWidget* parent = nullptr);

    void reject() override; // stops a request first; what was typed stays

Q_SIGNALS:
    void preview_requested(const ActionOperationsResponse& proposal);

private:
    void send();
    void update_buttons();

    const std::vector<BlockPtr> blocks_;
    const std::shared_ptr<CloudClient> client_;
    const Surroundings surroundings_;
    QPlainTextEdit* instruction_;
    StatusLabel* message_;
    QPushButton *send_button_, *cancel_button_;
    Background request_{this, Background::STOPS};
};

}
