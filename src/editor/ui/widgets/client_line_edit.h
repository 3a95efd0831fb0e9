#pragma once

#include <QLineEdit>

namespace tarvik::editor {

// A field for the client id or the key of an account. Both are copied from elsewhere, so blanks and markup
// around them are left out.
class ClientQLineEditWidget : public QLineEdit
{
    Q_OBJECT

public:
    explicit ClientQLineEditWidget(QWidget* parent = nullptr);

    bool check(); // whether something was entered; if not, the field has a red border

protected:
    void focusOutEvent(QFocusEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    bool is_missing_ = false;
};

}
