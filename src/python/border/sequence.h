/*
 * Binds a LazySequence as a Python iterator whose end becomes StopIteration.
 */
#pragma once

#include "python/border/scripts.h"
#include "tarvik/base/lazy_sequence.h"

namespace tarvik::python {

// An iterator that lets other threads run while it works.
template <class T>
void bind_sequence(py::module_& module, const char* name)
{
    py::class_<LazySequence<T>>(module, name,
                                "Hands out one after the other, and reads when the first is asked for.")
        .def("__iter__", [](py::object self) { return self; })
        .def("__next__", [](LazySequence<T>& sequence) {
            // The lock is given up for this call alone; raising and converting to Python need it
            // again.
            auto next = without_lock([&] { return sequence.next(); });
            if (!next)
                throw py::stop_iteration();
            return std::move(*next);
        });
}

}
