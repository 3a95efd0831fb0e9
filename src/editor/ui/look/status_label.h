#pragma once

#include <QLabel>

#include <exception>

namespace tarvik::editor {

enum class StatusLabelStyleState
{
    DEFAULT,
    ERROR,
    NOTE,
    SUCCESS
};
const char* style_sheet(StatusLabelStyleState state); // for a QLabel in the theme of now

// A line that tells how things stand, such as what an expression is worth. Hidden at first.
class StatusLabel : public QLabel
{
    Q_OBJECT

public:
    explicit StatusLabel(QWidget* parent, StatusLabelStyleState state = StatusLabelStyleState::DEFAULT);

    void set_state(StatusLabelStyleState state);
    void show_text(const QString& text); // hides itself when there is none
    void show_failure(std::exception_ptr failure);

protected:
    void changeEvent(QEvent* event) override;

private:
    void make_room();

    StatusLabelStyleState state_;
};

}
