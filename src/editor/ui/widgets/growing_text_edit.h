#pragma once

#include <QPlainTextEdit>

namespace tarvik::editor {

// A text box as high as its text, within bounds. The tab key leaves it.
class GrowingTextEdit : public QPlainTextEdit
{
public:
    GrowingTextEdit(int least_height, int greatest_height, QWidget* parent = nullptr);

protected:
    bool event(QEvent* event) override;
    void changeEvent(QEvent* event) override;

private:
    void adjust_height();

    const int least_height_, greatest_height_;
};

}
