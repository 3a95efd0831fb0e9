#pragma once

#include "tarvik/record/value.h"

#include <QString>

#include <initializer_list>

namespace tarvik::editor {

// A text in the language that the editor speaks. The context is written out, as many are no class names:
//
//   T("VaultDialog", "Copy")
//
QString T(const char* context, const char* source);

// A value for one place of a text, which the text knows by position or by name.
struct Filling
{
    template <class T>
    Filling(T value) : value(std::move(value))
    {
    }
    Filling(const QString& text) : value(text.toStdString()) {}
    template <class T>
    Filling(const char* name, T value) : Filling(std::move(value))
    {
        this->name = name;
    }

    const char* name = nullptr;
    Value value;
};

// Fills the places of a translated text, which are written as in Python: {}, {0}, {day}, {hour:02d},
// {value!r}. A translation may put them in another order, and so is never trusted: a place that no value fits
// stays as it is.
//
//   fill(T("DailyScheduleWidget", "Every day at {:02d}:{:02d}."), {hour, minute})
//   fill(T("MonthlyScheduleWidget", "In {months} on day {day}"), {{"months", months}, {"day", 3}})
//
QString fill(const QString& text, std::initializer_list<Filling> fillings);

}
