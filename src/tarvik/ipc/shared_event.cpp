#include "tarvik/ipc/shared_event.h"

#include <sys/eventfd.h>

namespace tarvik {

SharedEvent::SharedEvent()
    : descriptor_(checked(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK), "Making an event between processes"))
{
}

void SharedEvent::set() const
{
    eventfd_write(descriptor_.number(), 1); // fails only when the counter is full, and then it is set
}

void SharedEvent::clear() const
{
    eventfd_t count;
    eventfd_read(descriptor_.number(), &count);
}

}
