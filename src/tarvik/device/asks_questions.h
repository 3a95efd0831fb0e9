#pragma once

#include <string>

namespace tarvik {

// A device whose target asks questions that the device has to answer at once.
class AsksQuestions
{
public:
    virtual ~AsksQuestions() = default;

    // What to tell whose input has led to one, as it may not mean that answer; once. Empty = nothing was
    // asked.
    virtual std::string take_question() = 0;
};

}
