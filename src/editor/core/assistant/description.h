#pragma once

#include "tarvik/record/record.h"

#include <string>

namespace tarvik::editor {

// What the AI service says that a block does: in a line, and in detail.
struct ActionDescription
{
    std::string high, low;
    bool operator==(const ActionDescription&) const = default;

    static const RecordType& record_type();
};

}
