#pragma once

#include "tarvik/record/value.h"

#include <QComboBox>

#include <vector>

namespace tarvik::editor {

// A choice among contents. One that is none of them is shown in grey, and counts until the user picks
// another.
class ChoiceBox : public QComboBox
{
public:
    using QComboBox::QComboBox;

    void add(const QString& text, Value content, const QString& tool_tip = {});
    const Value& content() const; // null while nothing is chosen
    void select(const Value& content);
    bool is_offered(const Value& content) const;

private:
    std::vector<Value> contents_;
    Value other_; // that is not among them
};

}
