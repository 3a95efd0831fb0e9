#pragma once

#include <optional>

namespace tarvik {

// The time that an action has. While one lives, this thread waits for the screen no longer than that: who
// wants it settled gets it as it is then.
class TimeLimit
{
public:
    explicit TimeLimit(double seconds); // within a shorter one that counts
    ~TimeLimit();
    TimeLimit(const TimeLimit&) = delete;
    TimeLimit& operator=(const TimeLimit&) = delete;

    static std::optional<double> left(); // seconds, at least 0; nothing = without limit

private:
    const std::optional<double> outer_;
};

}
