#pragma once

#include <string>

namespace tarvik {

// A device that may learn only after an input that it has not done what was meant: the target asked a
// question that the device had to answer at once, or the connection was lost.
class HasDoubts
{
public:
    virtual ~HasDoubts() = default;

    // What to tell whose input it was; once. Empty = all is well.
    virtual std::string take_doubt() = 0;
};

}
