#pragma once

#include <string>

namespace tarvik {

// Somebody wants the process to end: Ctrl-C, a signal, an exit that a script asks for. It is no
// std::exception, so that nobody on its way takes it for a failure. Who must clean up catches everything, and
// throws it again.
class Interruption
{
public:
    virtual ~Interruption() = default;

    virtual std::string type_name() const = 0; // "KeyboardInterrupt"
    virtual std::string message() const = 0;
    virtual std::string trace() const = 0;
    virtual bool is_trouble() const = 0; // false for a script that has done its work and exits
};

}
