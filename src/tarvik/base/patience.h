#pragma once

#include <optional>

namespace tarvik {

// Somebody waits for an answer: while this lives, `retry` in its thread gives up with the last failure before
// it has slept longer than so many seconds in all.
class Patience
{
public:
    explicit Patience(double seconds);
    ~Patience();
    Patience(const Patience&) = delete;
    Patience& operator=(const Patience&) = delete;

    static bool allows(double seconds); // to sleep so long; then they are spent

private:
    const std::optional<double> former_;
};

}
