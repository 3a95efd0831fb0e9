#pragma once

#include <QString>

#include <vector>

namespace tarvik::editor {

struct BracketPair
{
    qsizetype open, close;
    int depth; // 0 for the outermost

    bool operator==(const BracketPair&) const = default;
};

// Quotes are not looked at, nor is a closing bracket that nothing opened.
struct Brackets
{
    std::vector<BracketPair> pairs;
    bool are_closed;
};
Brackets match_brackets(const QString& text);

}
