#pragma once

#include <QDoubleSpinBox>
#include <QEvent>

namespace tarvik::editor {

// Users write 3.14 and 3,14 in every language. The one that isn't its own would be left out, which makes 314.
class DecimalBox final : public QDoubleSpinBox
{
public:
    QValidator::State validate(QString& text, int& place) const override
    {
        for (const char* sign : {".", ","})
            text.replace(sign, locale().decimalPoint());
        return QDoubleSpinBox::validate(text, place);
    }

protected:
    void changeEvent(QEvent* event) override
    {
        if (event->type() == QEvent::LanguageChange)
            setLocale(QLocale());
        QDoubleSpinBox::changeEvent(event);
    }
};

}
