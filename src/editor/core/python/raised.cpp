/*
 * Passes the question on, so that callers needn't include the border's headers.
 */
#include "editor/core/python/raised.h"

#include "python/border/errors.h"

namespace tarvik::editor {

std::exception_ptr origin_of(const std::exception& failure)
{
    return python::origin_of(failure);
}

}
