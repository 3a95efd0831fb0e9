/*
 * Carries a script's exceptions through C++ and back. pass_on wraps the exception object in a
 * RaisedError or a RaisedInterrupt, and the translator that translate_script_errors registers
 * raises that very object again once the error reaches Python. Between the two a Kept holds it,
 * which may be dropped in any thread.
 */
#include "python/border/scripts.h"

#include "python/border/errors.h"
#include "python/border/values.h"
#include "tarvik/base/interruption.h"

namespace tarvik::python {

namespace {

void restore(const Kept& exception)
{
    py::object raised = exception.get();
    PyErr_SetObject(py::type::handle_of(raised).ptr(), raised.ptr());
}

std::string type_name_of(const Kept& exception)
{
    return in_script([&] { return py::cast<std::string>(py::type::of(exception.get()).attr("__name__")); });
}

class RaisedError final : public ScriptError
{
public:
    explicit RaisedError(Kept exception) : exception_(std::move(exception))
    {
        // The text is asked for at once, while the caller still has the interpreter's lock.
        set_message(script_message(exception_.get()));
    }

    const Kept& exception() const { return exception_; }

    std::string type_name() const override { return type_name_of(exception_); }
    std::string trace() const override
    {
        return in_script([&] { return script_trace(exception_.get()); });
    }

private:
    Kept exception_;
};

class RaisedInterrupt final : public Interruption // Ctrl-C, sys.exit()
{
public:
    explicit RaisedInterrupt(Kept exception) : exception_(std::move(exception)) {}

    const Kept& exception() const { return exception_; }

    std::string type_name() const override { return type_name_of(exception_); }
    std::string message() const override
    {
        return in_script([&] { return script_message(exception_.get()); });
    }
    std::string trace() const override
    {
        return in_script([&] { return script_trace(exception_.get()); });
    }
    bool is_trouble() const override
    {
        return in_script([&] {
            // KeyboardInterrupt has no code and counts as 1, hence as trouble. sys.exit() gives
            // None and sys.exit(0) gives 0, which are none; sys.exit(3) is.
            py::object code = py::getattr(exception_.get(), "code", py::int_(1)); // of sys.exit(code)
            return PyObject_IsTrue(code.ptr()) == 1;
        });
    }

private:
    Kept exception_;
};

}

Kept::Kept(py::object object)
    : object_(new py::object(std::move(object)), [](py::object* kept) {
          // The last copy may go in a thread without the interpreter's lock, which deleting a
          // Python object needs.
          if (LockTaken lock; lock) // or Python has ended, and took everything with it
              delete kept;
      })
{
}

void pass_on(py::error_already_set& raised)
{
    // Only the exception's value is kept, so the traceback has to be attached to it first.
    if (raised.trace())
        PyException_SetTraceback(raised.value().ptr(), raised.trace().ptr());
    // KeyboardInterrupt and SystemExit derive from BaseException alone and so end up here.
    if (!raised.matches(PyExc_Exception))
        throw RaisedInterrupt(Kept(raised.value()));
    throw RaisedError(Kept(raised.value()));
}

std::string script_trace(py::handle exception)
{
    py::object lines = py::module_::import("traceback").attr("format_exception")(exception);
    return text_of(py::str("").attr("join")(lines).attr("rstrip")());
}

std::string script_message(py::handle exception)
{
    std::string message = text_of(exception);
    // A group of two errors reads "failed (2 sub-exceptions): first; second"; groups inside groups
    // are unfolded by the recursion.
    if (PyObject_IsInstance(exception.ptr(), PyExc_BaseExceptionGroup) != 1)
        return message;
    const char* separator = ": ";
    for (py::handle error : exception.attr("exceptions")) {
        message += separator + script_message(error);
        for (py::handle note : py::getattr(error, "__notes__", py::tuple()))
            message += " (" + text_of(note) + ")";
        separator = "; ";
    }
    return message;
}

// Null for a failure that did not come from a script.
std::exception_ptr origin_of(const std::exception& failure)
{
    auto* raised = dynamic_cast<const RaisedError*>(&failure);
    return raised ? in_script([&] { return origin_of(raised->exception().get()); }) : nullptr;
}

py::object exception_object(std::exception_ptr error)
{
    try {
        // Throwing from a bound function makes pybind11 translate the error, so a C++ error gets
        // its Python form too.
        py::cpp_function([error] { std::rethrow_exception(error); })();
    } catch (py::error_already_set& raised) {
        return raised.value();
    }
    return py::none();
}

void translate_script_errors()
{
    py::register_exception_translator([](std::exception_ptr thrown) {
        try {
            // What neither handler catches goes on to the translators registered earlier.
            std::rethrow_exception(thrown);
        } catch (const RaisedError& error) {
            restore(error.exception());
        } catch (const RaisedInterrupt& interrupt) {
            restore(interrupt.exception());
        }
    });
}

}
