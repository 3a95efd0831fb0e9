#pragma once

#include "tarvik/ipc/file_descriptor.h"

namespace tarvik {

// A port of this machine that the system gives to nobody else while this object lives. A server that is told
// the number can listen there, if it sets SO_REUSEADDR, as servers do.
class FreePort
{
public:
    FreePort();

    int number() const { return number_; }

private:
    FileDescriptor socket_;
    int number_ = 0;
};

}
