#pragma once

#include "editor/core/assistant/records.h"
#include "editor/ui/assistant/card_requests.h"

#include <QWidget>

class QHBoxLayout;
class QLabel;
class QLineEdit;
class QVBoxLayout;

namespace tarvik::editor {

// What a proposal of the AI service would do to a block.
enum class DiffState
{
    NORMAL, // there is no proposal
    CREATED,
    UPDATED,
    DELETED,
    UNCHANGED,
};

// One block in words, which can be edited, with the cards of the blocks inside it below. It paints nearly all
// of itself, because a scenario has hundreds of them.
class ActionBlockWidget : public QWidget
{
    Q_OBJECT

public:
    struct State
    {
        bool is_folded = false;
        bool is_loading = false; // the description is on its way
        bool shows_details = true;
        bool is_in_context = true; // the AI service would hear of it
        bool is_read_only = false;
        bool is_highlighted = false;
        DiffState diff = DiffState::NORMAL;
        QString old_text; // what a proposal would replace
    };

    ActionBlockWidget(CardRequests& requests, BlockPtr block, const ActionDescription& description,
                      State state, QWidget* parent = nullptr);

    const Block& block() const { return *block_; }
    const std::string& uid() const { return block_->unique_id(); }
    bool is_branch() const { return is_branch_; } // of a condition; it has a badge in place of words

    const State& state() const { return state_; }
    template <class T, class Value>
    void set(T State::*part, const Value& value) // cheap when nothing changes
    {
        if (state_.*part == value)
            return;
        state_.*part = value;
        apply_state();
    }
    void update_execution_state(); // after a run has changed that of its block

    // An empty description shows the name of the block. What the user is typing stays.
    void set_description(const ActionDescription& description);
    QLineEdit& label() const { return *label_; }
    void focus_label();

    // Where the cards of the blocks inside it go. What stood there before is gone.
    QVBoxLayout& renew_children();
    void remove_children();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;
    bool event(QEvent* event) override;
    void changeEvent(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;

private:
    // What stands in the header beside the words, from left to right.
    struct Marks
    {
        QRect status, diff, bullet, kind, loading, cross;
        int left, right; // the room that they take
    };
    Marks marks() const;
    int header_height() const;
    bool can_change() const { return !state_.is_read_only && !is_branch_; }
    bool has_children() const;

    void apply_state();
    void apply_text_colors();
    void apply_details();
    void finish_editing();
    void paint_header(QPainter& painter) const;

    CardRequests& requests_;
    const BlockPtr block_;
    const bool is_branch_;
    State state_;
    ExecuteState execution_;
    QString text_; // that the label shows when nobody edits it
    QString low_;

    QVBoxLayout* column_;
    QHBoxLayout* header_;
    QLineEdit* label_;
    QLabel* details_ = nullptr;
    QWidget* contents_ = nullptr;
    QWidget* children_ = nullptr;
    QPoint press_point_;
    bool is_pressed_ = false;
};

}
