#pragma once

#include <optional>

namespace tarvik {

// Somebody waits for an answer: while this lives, `retry` in its thread begins no further attempt after so
// many seconds, and gives up with the last failure.
class Patience
{
public:
    explicit Patience(double seconds);
    ~Patience();
    Patience(const Patience&) = delete;
    Patience& operator=(const Patience&) = delete;

    static bool allows(double seconds); // to sleep so long

private:
    const std::optional<double> former_;
};

}
