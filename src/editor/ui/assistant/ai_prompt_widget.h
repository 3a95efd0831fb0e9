#pragma once

#include "ui_prompt_widget.h"

#include "editor/core/assistant/client.h"
#include "editor/ui/support/background.h"

#include <QWidget>

#include <optional>

namespace tarvik::editor {

// The field for the prompt of a block. The AI service makes blocks of the prompt, and later a prompt of what
// the user has made of these blocks. All of that only stands here until the value is read.
class AIPromptWidget : public QWidget, public Ui_AIPromptWidget
{
    Q_OBJECT

public:
    // Without a client nothing can be asked. The block may be missing too.
    AIPromptWidget(std::shared_ptr<CloudClient> client, Surroundings surroundings, BlockPtr action_model,
                   QWidget* parent = nullptr);

    void set_edit_value(const Value& value);
    Value get_edit_value() const;

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void handle_generate();
    void handle_regenerate_prompt();
    void handle_accept_prompt();
    void handle_cancel_prompt(); // or the request that is on its way

    template <class Work, class OnAnswer>
    void ask(const QString& text_of_failure, Work work, OnAnswer on_answer);
    bool is_out_of_step() const; // the user has changed the blocks that the prompt is about
    void show_state();
    void show_message();

    const std::shared_ptr<CloudClient> client_;
    const Surroundings surroundings_;
    const BlockPtr action_model_;

    // Blocks as they were when a prompt fitted them, and their hash then.
    struct Described
    {
        BlockPtr snapshot;
        Value hash;
    };
    static Described described(const std::vector<BlockPtr>& blocks);
    Described described_;
    std::optional<Described> generated_; // shall take the place of those inside the block

    struct Rewrite
    {
        QString before, after;
    };
    std::optional<Rewrite> rewrite_; // until the user accepts it
    QString failure_;                // of the last request
    Background request_{this, Background::STOPS};
};

}
