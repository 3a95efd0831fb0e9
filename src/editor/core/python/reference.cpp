/*
 * Carries out on Python objects what C++ asks of a `PyRef`. Its copies share one `Object`, which
 * holds either the Python object or a function that makes it with the first use. The operations
 * typically enter `in_script`, get at the object through `object_of` and wrap a result with
 * `reference`. When the last copy goes, `let_go` deletes the `Object`, on a background thread if
 * the application's own thread dropped it. Iteration and context managers build on these
 * operations.
 */
#include "editor/core/python/background_threads.h"
#include "editor/core/python/object.h"

#include <QCoreApplication>
#include <QThread>

#include <mutex>

namespace tarvik::editor {

using python::in_script;

namespace {

// Letting go takes the interpreter's lock. A script may hold it for long, and the window must not wait for
// that.
class LetGoInBackground
{
public:
    void operator()(const PyRef::Object* object)
    {
        std::lock_guard lock(mutex_);
        objects_.emplace_back(object);
        // Only the first object in an empty list starts a task; the others wait for the same one.
        // Three that are dropped before it runs need one task, not three.
        if (objects_.size() == 1)
            background_threads().start([this] {
                std::unique_lock lock(mutex_);
                // Leaves the list empty, so that the next object starts a new task.
                const auto objects = std::exchange(objects_, {});
                // Deleting may wait for the interpreter's lock. With the mutex still held, the
                // window would wait for it too when it drops the next object.
                lock.unlock(); // before they go
            });
    }

private:
    std::mutex mutex_;
    std::vector<std::unique_ptr<const PyRef::Object>> objects_;
};

void let_go(const PyRef::Object* object)
{
    static auto* in_background = new LetGoInBackground; // threads may outlive static objects
    const QCoreApplication* application = QCoreApplication::instance();
    if (application && application->thread() == QThread::currentThread())
        (*in_background)(object);
    else
        delete object;
}

}

PyRef reference(py::object object)
{
    // With `let_go` as the deleter, whichever thread drops the last copy decides where the object
    // is deleted.
    return PyRef(std::shared_ptr<const PyRef::Object>(
        new PyRef::Object{python::Kept(std::move(object)), nullptr}, &let_go));
}

PyRef reference_to(std::function<py::object()> make)
{
    return PyRef(
        std::shared_ptr<const PyRef::Object>(new PyRef::Object{std::nullopt, std::move(make)}, &let_go));
}

// While it is made, Python may let another thread make it too. The first one counts.
py::object object_of(const PyRef& reference)
{
    const PyRef::Object& object = reference.object();
    if (!object.kept) {
        // A copy, as another thread may clear `object.make` while this one is still calling it.
        const std::function<py::object()> make = object.make;
        // If this throws, nothing has been stored, and the next use tries again.
        python::Kept made(make());
        // Asked again after the call: replacing an object that another thread has stored would
        // give users of the same PyRef different objects.
        if (!object.kept)
            object.kept.emplace(std::move(made));
        // Frees what the function has captured, which is no longer needed.
        object.make = nullptr;
    }
    return object.kept->get();
}

PyRef::PyRef() : PyRef(Value()) {}
// Captures a copy of the value and converts it with the first use, so this needs no interpreter's
// lock.
PyRef::PyRef(const Value& value) : PyRef(reference_to([value] { return python::to_python(value); })) {}

PyRef PyRef::imported(const std::string& module, const std::string& name)
{
    return in_script([&] {
        py::object found = py::module_::import(module.c_str());
        // Without a name it is the module itself.
        return reference(name.empty() ? found : py::object(found.attr(name.c_str())));
    });
}

PyRef PyRef::attribute(const std::string& name) const
{
    return in_script([&] { return reference(object_of(*this).attr(name.c_str())); });
}

PyRef PyRef::operator[](const PyRef& key) const
{
    return in_script([&] { return reference(object_of(*this)[object_of(key)]); });
}

void PyRef::set_item(const PyRef& key, const PyRef& value) const
{
    in_script([&] { object_of(*this)[object_of(key)] = object_of(value); });
}

PyRef PyRef::call(const std::vector<PyRef>& arguments,
                  const std::vector<std::pair<std::string, PyRef>>& named) const
{
    return in_script([&] {
        py::tuple positional(arguments.size());
        for (std::size_t i = 0; i < arguments.size(); ++i)
            positional[i] = object_of(arguments[i]);
        py::dict by_name;
        for (const auto& [name, value] : named)
            by_name[name.c_str()] = object_of(value);
        return reference(object_of(*this)(*positional, **by_name));
    });
}

bool PyRef::is_none() const
{
    return in_script([&] { return object_of(*this).is_none(); });
}

bool PyRef::truth() const
{
    return in_script([&] {
        // Gives -1 when the object refuses an answer, as a numpy array of several items does; the
        // error is then set in Python and must be thrown.
        int truth = PyObject_IsTrue(object_of(*this).ptr());
        if (truth < 0)
            throw py::error_already_set();
        return truth == 1;
    });
}

std::string PyRef::text() const
{
    return in_script([&] { return python::text_of(object_of(*this)); });
}

std::string PyRef::type_name() const
{
    return in_script([&] { return py::cast<std::string>(py::type::of(object_of(*this)).attr("__name__")); });
}

Value PyRef::value() const
{
    return in_script([&] { return python::from_python(object_of(*this)); });
}

PyRef list_of(const std::vector<PyRef>& items)
{
    return in_script([&] {
        py::list list;
        for (const PyRef& item : items)
            list.append(object_of(item));
        return reference(list);
    });
}

PyRef dict_of(const std::vector<std::pair<PyRef, PyRef>>& entries)
{
    return in_script([&] {
        py::dict dict;
        // Of two equal keys the later entry wins, as in Python.
        for (const auto& [key, value] : entries)
            dict[object_of(key)] = object_of(value);
        return reference(dict);
    });
}

PyIteration::PyIteration(const PyRef& iterable)
    : iterator_(in_script([&] {
          PyObject* iterator = PyObject_GetIter(object_of(iterable).ptr());
          if (!iterator)
              throw py::error_already_set();
          // PyObject_GetIter returns a new reference, so it is taken over without counting it once
          // more.
          return reference(py::reinterpret_steal<py::object>(iterator));
      }))
{
}

bool PyIteration::next(PyRef& item)
{
    return in_script([&] {
        PyObject* found = PyIter_Next(object_of(iterator_).ptr());
        // Null means the end as well as a failure; only the error indicator tells them apart.
        if (!found && PyErr_Occurred())
            throw py::error_already_set();
        // At the end `item` keeps what it held before.
        if (found)
            item = reference(py::reinterpret_steal<py::object>(found));
        return found != nullptr;
    });
}

// Python's iter() returns an iterator itself but makes a new object for a list. So a generator
// gives true here, and a list false.
bool PyIteration::uses_up(const PyRef& iterable) const
{
    return object_of(iterator_).ptr() == object_of(iterable).ptr();
}

bool PyIteration::is_same(const PyIteration& other) const
{
    return uses_up(other.iterator_);
}

PyScope::PyScope(PyRef manager) : manager_(std::move(manager))
{
    manager_.attribute("__enter__").call();
    entered_ = true;
}

PyScope::~PyScope()
{
    try {
        leave();
    } catch (...) {
        // What failed before counts.
    }
}

void PyScope::leave()
{
    // Cleared before the call, so that the destructor doesn't call `__exit__` again after a
    // `leave` that threw. Three times None tells the manager that no exception ended the block,
    // even if one did.
    if (std::exchange(entered_, false))
        manager_.attribute("__exit__").call({PyRef(), PyRef(), PyRef()});
}

}
