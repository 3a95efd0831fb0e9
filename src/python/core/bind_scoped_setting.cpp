/*
 * Lets Python classes define settings that are in force for a while. ScriptSetting passes the C++
 * hooks on to the `_setup` and `_cleanup` of the Python subclass. The constructor bound here runs
 * `_setup` at once; `clean` or the end of a with block undoes the setting.
 */
#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/logging/logger.h"
#include "tarvik/logging/scoped_setting.h"

namespace tarvik::python {

namespace {

// A setting that a script defines.
class ScriptSetting final : public BaseContextSetter
{
protected:
    void _setup() override { call("_setup"); }
    void _cleanup() override { call("_cleanup"); }
    std::string class_name() const override
    {
        // Casting this pointer back finds the Python object that belongs to it, so the name is
        // that of the script's subclass.
        return in_script([&] {
            return py::cast<std::string>(
                py::type::of(py::cast(static_cast<const BaseContextSetter*>(this))).attr("__name__"));
        });
    }

private:
    void call(const char* name) const
    {
        in_script([&] {
            // Clean, enter and leave run without the lock, so a hook has to enter the script
            // first. The lookup is empty if the subclass does not define the method.
            py::function own = py::get_override(static_cast<const BaseContextSetter*>(this), name);
            if (!own)
                throw NotImplementedError(class_name() + " does not define " + name);
            own();
        });
    }
};

// What ended the block says more than that its setting could not be undone.
void leave(BaseContextSetter& setting, py::handle raised, const py::args&)
{
    // Given up for the whole function; the is_none below merely compares a pointer.
    LockGivenUp given_up;
    try {
        setting.leave();
    } catch (const std::exception& error) {
        // After a normal end of the block Python passes None, and the failure goes to the script.
        // Otherwise it is logged, and the exception of the block goes on.
        if (raised.is_none())
            throw;
        get_logger("common").exception("A setting could not be undone", error);
    }
}

}

void bind_scoped_setting(py::module_& module)
{
    py::class_<BaseContextSetter, ScriptSetting, std::shared_ptr<BaseContextSetter>> type(
        module, "BaseContextSetter",
        R"(A setting that is in force as soon as the object exists, until `clean` or the end of its `with` block.

Subclasses define `_setup`, which may run twice, and `_cleanup`.)");
    type.def(py::init())
        .def("clean", &BaseContextSetter::clean, unlocked(), "Undoes the setting, once.")
        .def("__enter__", &BaseContextSetter::enter, unlocked())
        .def("__exit__", &leave);
    // Fetched before add_method replaces __init__, or the new one would call itself.
    py::object construct = type.attr("__init__");
    add_method(type, "__init__", [construct](py::object self) {
        // Constructs the C++ part first, since `_setup` may use it. A subclass with its own
        // __init__ must set whatever `_setup` reads before it calls super().__init__().
        construct(self);
        self.attr("_setup")();
    });
}

}
