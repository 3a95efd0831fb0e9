#pragma once

namespace tarvik::cli {

// As long as it lives, the first Ctrl-C is only remembered, so that a command can end in good order. The
// second one ends the tool at once.
class Interruptible
{
public:
    Interruptible();
    ~Interruptible();
    Interruptible(const Interruptible&) = delete;
    Interruptible& operator=(const Interruptible&) = delete;
};

bool is_interrupted();
void pause(double seconds); // throws Aborted when the user wants to stop

}
