#pragma once

#include "python/border/scripts.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/step_run.h"

// What scripts register in the global context.
namespace tarvik::python {

std::shared_ptr<ClosableService> service_of(py::object object);

std::shared_ptr<RunningScenario> scenario_of(py::object object);
py::object scenario_object(const std::shared_ptr<RunningScenario>& scenario); // what the script registered

std::optional<StepRunException> exception_of(py::object raised); // nothing for None

// Scripts share the records of the runtime; what is const there is theirs to read.
template <class T>
std::shared_ptr<T> shared(const std::shared_ptr<const T>& record)
{
    return std::const_pointer_cast<T>(record);
}

}
