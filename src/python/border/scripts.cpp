#include "python/border/scripts.h"

#include <atomic>

namespace tarvik::python {

namespace {

std::atomic<bool> ended = false;

void restore(const Kept& exception)
{
    py::object raised = exception.get();
    PyErr_SetObject(py::type::handle_of(raised).ptr(), raised.ptr());
}

class RaisedError final : public ScriptError
{
public:
    explicit RaisedError(Kept exception) : exception_(std::move(exception))
    {
        set_message(py::cast<std::string>(py::str(exception_.get())));
    }

    const Kept& exception() const { return exception_; }

    std::string type_name() const override
    {
        return in_script(
            [&] { return py::cast<std::string>(py::type::of(exception_.get()).attr("__name__")); });
    }
    std::string trace() const override
    {
        return in_script([&] {
            py::object lines = py::module_::import("traceback").attr("format_exception")(exception_.get());
            return py::cast<std::string>(py::str("").attr("join")(lines).attr("rstrip")());
        });
    }

private:
    Kept exception_;
};

struct Interrupt // Ctrl-C, sys.exit()
{
    Kept exception;
};

}

bool interpreter_ended()
{
    return ended;
}

void watch_interpreter()
{
    // Registered first, so it runs behind everything that is closed at the end.
    py::module_::import("atexit").attr("register")(py::cpp_function([] { ended = true; }));
}

Kept::Kept(py::object object)
    : object_(new py::object(std::move(object)), [](py::object* kept) {
          if (interpreter_ended())
              return; // and took everything with it
          py::gil_scoped_acquire lock;
          delete kept;
      })
{
}

void pass_on(py::error_already_set& raised)
{
    if (raised.trace())
        PyException_SetTraceback(raised.value().ptr(), raised.trace().ptr());
    if (!raised.matches(PyExc_Exception))
        throw Interrupt{Kept(raised.value())};
    throw RaisedError(Kept(raised.value()));
}

void translate_script_errors()
{
    py::register_exception_translator([](std::exception_ptr thrown) {
        try {
            std::rethrow_exception(thrown);
        } catch (const RaisedError& error) {
            restore(error.exception());
        } catch (const Interrupt& interrupt) {
            restore(interrupt.exception);
        }
    });
}

}
