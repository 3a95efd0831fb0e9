#pragma once

#include <QComboBox>

#include <optional>

namespace tarvik::editor {

// A choice of whole seconds, from 0 to 600. It may offer "Default", which stands for no choice.
class WaitTimeCombo : public QComboBox
{
    Q_OBJECT

public:
    explicit WaitTimeCombo(QWidget* parent = nullptr);

    void set_default_allowed(bool is_allowed);

    std::optional<int> get_value() const; // throws ValueError for an unfinished number
    void set_value(std::optional<int> seconds);

protected:
    void changeEvent(QEvent* event) override;

private:
    bool is_default_allowed() const;
    void retranslate();
};

// A choice of seconds with one decimal, from 0.0 to 600.0.
class WaitAfterCombo : public QComboBox
{
    Q_OBJECT

public:
    explicit WaitAfterCombo(QWidget* parent = nullptr);

    double get_value() const; // throws ValueError for an unfinished number
    void set_value(double seconds);
};

}
