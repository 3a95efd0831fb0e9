#pragma once

#include "tarvik/ipc/file_descriptor.h"

namespace tarvik {

// A flag between processes. It holds no lock that a killed process could keep.
class SharedEvent
{
public:
    SharedEvent();
    explicit SharedEvent(FileDescriptor received) : descriptor_(std::move(received)) {}

    void set() const;
    void clear() const;
    bool is_set() const { return is_readable(descriptor_.number()); }
    int descriptor() const { return descriptor_.number(); } // can be read while the flag is set

private:
    FileDescriptor descriptor_;
};

}
