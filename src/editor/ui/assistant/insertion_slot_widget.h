#pragma once

#include "editor/ui/assistant/card_requests.h"
#include "editor/ui/widgets/growing_text_edit.h"

namespace tarvik::editor {

// A text that Enter sends; Shift+Enter begins a new line.
class InstructionEdit : public GrowingTextEdit
{
    Q_OBJECT

public:
    explicit InstructionEdit(int least_height, QWidget* parent = nullptr);

Q_SIGNALS:
    void submitted();

protected:
    void keyPressEvent(QKeyEvent* event) override;
};

// Where users say in words which block they want, or pick one from the list.
class InstructionRow : public QWidget
{
    Q_OBJECT

public:
    InstructionRow(int height, const QString& example, QWidget* parent = nullptr);

    InstructionEdit& edit() const { return *edit_; }
    bool is_blank() const { return edit_->toPlainText().trimmed().isEmpty(); }
    void set_text(const QString& text);        // to go on with
    void set_failed_text(const QString& text); // in red, to be changed and sent again

Q_SIGNALS:
    void submitted(const QString& text); // never blank
    void pick_requested();

private:
    InstructionEdit* edit_;
};

// The gap between two cards, or in an empty one: a thin line that a click opens into an InstructionRow. That
// of an empty scenario is always open.
class InsertionSlotWidget : public QWidget
{
    Q_OBJECT

public:
    enum Kind
    {
        BETWEEN_CARDS,
        ALWAYS_OPEN,
    };
    InsertionSlotWidget(CardRequests& requests, InsertionPlace place, Kind kind = BETWEEN_CARDS,
                        QWidget* parent = nullptr);

    const InsertionPlace& place() const { return place_; }
    InstructionRow* row() const { return row_; } // null while it is closed
    bool is_generating() const { return content_ && !row_; }

    InstructionRow& expand();
    void collapse();
    void end_pick(); // the list of blocks has closed

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    void submit(const QString& text);
    void collapse_when_left();
    void fill(QWidget* content);

    CardRequests& requests_;
    const InsertionPlace place_;
    const Kind kind_;
    QWidget* content_ = nullptr; // the row, or what tells that a block is on its way
    InstructionRow* row_ = nullptr;
    bool is_picking_ = false; // the focus comes back from the list
};

}
