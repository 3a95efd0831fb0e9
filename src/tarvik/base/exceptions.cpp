/*
 * Supplies the default text for an empty message and wraps a ready error for CustomException.
 */
#include "tarvik/base/exceptions.h"

namespace tarvik {

ImageNotSetError::ImageNotSetError(std::string message)
{
    set_message(message.empty() ? "Image for the robot was not set, use `set_image` or `get(..., screen=...)`"
                                : std::move(message));
}

// The message and cause passed to raise() have no effect here.
CustomException::CustomException(std::exception_ptr ready)
    : make_([ready](const std::string&, const std::exception_ptr&) { return ready; })
{
}

}
