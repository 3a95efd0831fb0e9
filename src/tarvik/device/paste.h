#pragma once

#include <functional>

namespace tarvik {

// What a device needs to put a text into the program with the focus by way of the clipboard.
struct Pasting
{
    std::function<int()> readings; // how often a program has taken a text from the clipboard
    std::function<void()> copy, press_keys;
    double patience; // seconds for a busy program to take the text
};

// Whether the program has taken the text. A busy one takes it late, and would find there what comes next;
// some look several times.
bool paste(const Pasting& pasting);

}
