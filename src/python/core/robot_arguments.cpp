/*
 * Registers, for types that a Value can hold only as opaque objects, a pair of functions: one
 * makes the Python form, the other recognises a Python object and makes the C++ form.
 * register_robot_arguments lists the types; register_class and register_form wrap typed functions
 * into the untyped pair that register_object_form stores under the C++ type. Some types go one way
 * only and appear in Python as None.
 */
#include "robot_arguments.h"

#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/robot/robot_factory.h"

namespace tarvik::python {

namespace {

// An object that a Value holds as it is, because no file can: how each side finds its own form of it.
template <class T>
void register_form(std::function<py::object(const T&)> to, std::function<std::optional<T>(py::handle)> from)
{
    // The entry is stored under typeid(T), and the cast of the opaque pointer to T depends on
    // that. Both functions are captured by value, because the entry outlives this call.
    register_object_form(
        typeid(T), {[to](const Opaque& opaque) { return to(*static_cast<const T*>(opaque.object.get())); },
                    [from](py::handle object, Value& value) {
                        // An empty optional means the object is not of this form: value stays
                        // untouched and the result is false.
                        auto found = from(object);
                        if (found)
                            value = value_of_object(*found);
                        return found.has_value();
                    }});
}

// A type whose class is bound.
template <class T, class Class = T>
void register_class()
{
    // T is what the runtime holds, Class what isinstance looks for. They differ for shared
    // pointers: a std::shared_ptr<GlobalContext> is held, but the Python class is that of
    // GlobalContext.
    register_form<T>([](const T& object) { return py::cast(object); },
                     [](py::handle object) {
                         return py::isinstance<Class>(object) ? std::optional(py::cast<T>(object))
                                                              : std::nullopt;
                     });
}

// An exception is raised as it is, a type is built with the message.
CustomException custom_exception(py::handle given)
{
    // Nothing is raised yet. The object is kept, and each later call of the maker raises it inside
    // Python and returns what was caught. If building the exception fails, say because its
    // constructor wants two arguments, that error is caught and returned in the same way.
    auto make = [kept = Kept(py::reinterpret_borrow<py::object>(given))](const std::string& message,
                                                                         std::exception_ptr cause) {
        try {
            in_script([&] {
                py::object exception = kept.get();
                // Given the class ValueError and "no button", this makes ValueError("no button");
                // an empty message calls the class without arguments. For an instance the message
                // is not used.
                if (PyExceptionClass_Check(exception.ptr()))
                    exception = message.empty() ? exception() : exception(message);
                // Has the effect of "raise ... from cause". On an instance it changes the script's
                // own object, so a later call with another cause replaces this one.
                if (cause)
                    exception.attr("__cause__") = exception_object(cause);
                // error_already_set takes its content from Python's error indicator when it is
                // constructed, so the indicator has to be set first.
                PyErr_SetObject(py::type::of(exception).ptr(), exception.ptr());
                throw py::error_already_set();
            });
        } catch (...) {
            return std::current_exception();
        }
        return std::exception_ptr();
    };
    return CustomException(CustomException::Make(make));
}

// A running browser session is known by what it has: the client that a script uses may be any.
bool read_session(py::handle object, Value& value)
{
    if (!py::hasattr(object, "session_id") || !py::hasattr(object, "command_executor"))
        return false;
    py::object executor = object.attr("command_executor");
    // Executors keep the address in one of two places. One that has neither raises an
    // AttributeError here; it does not count as "not a session".
    py::object url = py::hasattr(executor, "_url")
                         ? py::object(executor.attr("_url"))
                         : py::object(executor.attr("_client_config").attr("remote_server_addr"));
    // Address and id are copied as strings, so the record does not keep the script's driver object
    // alive.
    value = any_record(std::make_shared<WebDriverSession>(
        WebDriverSession{py::cast<std::string>(url), py::cast<std::string>(object.attr("session_id"))}));
    return true;
}

}

void register_robot_arguments()
{
    register_class<Color>();
    register_class<std::shared_ptr<GlobalContext>, GlobalContext>();
    register_class<std::shared_ptr<BaseContextSetter>, BaseContextSetter>();
    // The runtime holds search objects as const, the bound class does not. The cast changes only
    // the pointer's type, so the script gets the same object and not a copy.
    register_form<SearchObjectPtr>(
        [](const SearchObjectPtr& object) { return py::cast(std::const_pointer_cast<SearchObject>(object)); },
        [](py::handle object) -> std::optional<SearchObjectPtr> {
            if (!py::isinstance<SearchObject>(object))
                return {};
            return py::cast<std::shared_ptr<SearchObject>>(object);
        });
    register_form<KeyChain>([](const KeyChain& keys) { return py::cast(keys); },
                            [](py::handle object) -> std::optional<KeyChain> {
                                // chain_in looks for the names of BaseKey members in the object;
                                // when it finds no chain, the object is left to other forms.
                                auto names = chain_in(enum_type(BaseKey{}), object);
                                return names ? std::optional(KeyChain::from_names(*names)) : std::nullopt;
                            });
    // One way only: towards Python it becomes None. From Python both an exception class and an
    // instance are taken.
    register_form<CustomException>([](const CustomException&) { return py::none(); },
                                   [](py::handle object) -> std::optional<CustomException> {
                                       bool fits = PyExceptionClass_Check(object.ptr()) ||
                                                   PyExceptionInstance_Check(object.ptr());
                                       return fits ? std::optional(custom_exception(object)) : std::nullopt;
                                   });
    register_object_form(typeid(WebDriverSession), {[](const Opaque&) { return py::none(); }, read_session});
    register_form<std::function<void()>>(
        [](const std::function<void()>& function) { return py::cpp_function(function, unlocked()); },
        [](py::handle object) -> std::optional<std::function<void()>> {
            // Classes are callable too. Leaving them out keeps an exception class from being taken
            // for a function instead of a CustomException.
            if (!PyCallable_Check(object.ptr()) || PyType_Check(object.ptr()))
                return {};
            // The script's function is called without arguments and its result is dropped.
            return [kept = Kept(py::reinterpret_borrow<py::object>(object))] {
                in_script([&] { kept.get()(); });
            };
        });
}

}
