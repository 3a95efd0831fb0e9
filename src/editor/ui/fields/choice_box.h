#pragma once

#include "tarvik/record/value.h"

#include <QComboBox>

#include <vector>

// A choice among contents. One that is none of them is shown in grey, and counts until the user picks
// another.
class ChoiceBox : public QComboBox
{
public:
    using QComboBox::QComboBox;

    void add(const QString& text, tarvik::Value content, const QString& tool_tip = {});
    const tarvik::Value& content() const; // null while nothing is chosen
    void select(const tarvik::Value& content);
    bool is_offered(const tarvik::Value& content) const;

private:
    std::vector<tarvik::Value> contents_;
    tarvik::Value other_; // that is not among them
};
