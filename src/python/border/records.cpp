/*
 * Gives each RecordType a Python class and runs the objects of it. An object holds an AnyRecord,
 * that is the type's table and a shared pointer to the C++ struct, and its slots and properties
 * read and write that struct through the table. bind_record makes the class, bases first, and
 * enters it in two maps; wrap uses one to go from record to class, type_of the other to go back.
 * Reading a field gives a view into the owner, a shared record, or a copy marked as detached,
 * which set_field refuses to change. The slots do their work inside guarded, which turns C++
 * errors into Python's.
 */
#include "python/border/records.h"

#include "python/border/enumerations.h"
#include "python/border/interpreter_lock.h"
#include "python/border/record_methods.h"
#include "tarvik/base/digest.h"

#include <cxxabi.h>
#include <deque>
#include <unordered_map>

namespace tarvik::python {

namespace {

// What a Python object of a record class holds behind its header.
struct RecordObject
{
    // tp_alloc hands out zeroed bytes, so this member has to be constructed in place and destroyed
    // by hand, while the flag below starts as false without further work.
    PyObject_HEAD AnyRecord record;
    bool detached; // a copy out of a list or mapping: a change would be lost, so it is refused
};

// What a property needs to find its field. Python keeps only the bare address of it, so an entry
// must never move or go away.
struct FieldAccess
{
    const RecordType* type;
    const Field* field;
};

// Allocated once and never freed, so no destructor runs over it while the process ends. Its keys
// are addresses: a RecordType has to stay where it is once it is bound.
std::unordered_map<const RecordType*, PyTypeObject*>& classes()
{
    static auto* classes = new std::unordered_map<const RecordType*, PyTypeObject*>;
    return *classes;
}

// An unchecked cast: the caller must know that the object derives from base_class(). Whoever is
// unsure asks record_in first.
RecordObject& content(PyObject* self)
{
    return *reinterpret_cast<RecordObject*>(self);
}

// A type without an entry gets an empty list when init_record looks it up, and so takes its fields
// by name only.
std::unordered_map<const RecordType*, std::vector<std::string>>& positional()
{
    static auto* names = new std::unordered_map<const RecordType*, std::vector<std::string>>;
    return *names;
}

std::unordered_map<PyTypeObject*, const RecordType*>& record_types()
{
    static auto* types = new std::unordered_map<PyTypeObject*, const RecordType*>;
    return *types;
}

// Scripts may derive from a record's class.
const RecordType* type_of(PyTypeObject* python_class)
{
    // A script's own class is not in the map, so the search climbs to the bound class it derives
    // from. The bare Record has no entry on the way up, so it ends in the error.
    for (PyTypeObject* type = python_class; type; type = type->tp_base)
        if (auto found = record_types().find(type); found != record_types().end())
            return found->second;
    throw TypeError("This class is no record.");
}

// The new object shares the record it is given. Its class is the bound one, even if the record
// once came out of an object of a script's derived class.
py::object wrap(AnyRecord record, bool detached = false)
{
    auto found = classes().find(record.type);
    if (found == classes().end())
        throw TypeError(record.type->name() + " has no class in Python.");
    // For a heap type tp_alloc also takes a reference to the type, which delete_record gives back.
    PyTypeObject* type = found->second;
    auto object = py::reinterpret_steal<py::object>(type->tp_alloc(type, 0));
    if (!object)
        throw py::error_already_set();
    new (&content(object.ptr()).record) AnyRecord(std::move(record));
    content(object.ptr()).detached = detached;
    return object;
}

// Every entry point called by the interpreter: C++ errors become Python's.
template <class Action>
auto guarded(Action action, decltype(action()) failed) -> decltype(action())
{
    try {
        return action();
    } catch (py::error_already_set& error) {
        error.restore();
    } catch (abi::__forced_unwind&) {
        // pthread_exit unwinds a thread with this exception. The catch-all below would swallow it,
        // which aborts the process, so this handler has to come before that one.
        stay_until_the_process_ends();
    } catch (...) {
        try {
            // pybind11 applies its registered translators only to what leaves a bound function.
            // The error is therefore thrown once more from inside such a function and comes back
            // as a Python error.
            py::cpp_function rethrow([error = std::current_exception()] { std::rethrow_exception(error); });
            rethrow();
        } catch (py::error_already_set& translated) {
            translated.restore();
        }
    }
    // Reached only with Python's error set; nullptr or -1 tells the interpreter to look for it.
    return failed;
}

// Of what was made from a value that still lives: a record that somebody else holds too stays its owner's.
void detach(const py::handle& object)
{
    // The value in get_field and the new Python object hold the record, which makes two. A third
    // holder, such as the field's own pointer, means that a change reaches the owner, so with a
    // count of 3 the object is not detached.
    if (const AnyRecord* record = record_in(object))
        content(object.ptr()).detached = record->object.use_count() <= 2;
    else if (PyList_Check(object.ptr()))
        for (py::handle item : py::reinterpret_borrow<py::list>(object))
            detach(item);
    else if (PyDict_Check(object.ptr()))
        for (auto [key, item] : py::reinterpret_borrow<py::dict>(object))
            detach(item);
}

// Lists and mappings write themselves back when they change; see tarvik/_containers.py.
py::object owned(py::object container, py::handle owner, const Field& field)
{
    return imported("tarvik._containers", "owned")(container, owner, field.name);
}

PyObject* get_field(PyObject* self, void* closure)
{
    return guarded(
        [&]() -> PyObject* {
            const auto& access = *static_cast<FieldAccess*>(closure);
            const AnyRecord& record = content(self).record;
            // A record that lies inside its owner's struct is not copied: the shared pointer aims
            // at the member but counts for the whole owner. The owner thus lives as long as the
            // view, and changes to the view land in it. A view into a detached copy is detached as
            // well.
            if (const RecordType* nested = access.field->codec->record_type()) {
                void* member = static_cast<char*>(record.object.get()) + access.field->offset;
                return wrap({nested, std::shared_ptr<void>(record.object, member)}, content(self).detached)
                    .release()
                    .ptr();
            }
            Value value = access.type->get(record.object.get(), *access.field);
            py::object object = to_python(value);
            // Has to run while value is still alive, because detach counts it as one of the two
            // holders.
            detach(object);
            if (value.is_list() || value.is_map())
                return owned(std::move(object), self, *access.field).release().ptr();
            return object.release().ptr();
        },
        nullptr);
}

int set_field(PyObject* self, PyObject* value, void* closure)
{
    return guarded(
        [&] {
            const auto& access = *static_cast<FieldAccess*>(closure);
            // Python calls the setter with null for a del statement.
            if (!value)
                throw AttributeError("The field '" + access.field->name + "' cannot be deleted.");
            // Comes before the conversion and the write, so a refused change leaves the record as
            // it was.
            require_original(self);
            access.type->set(content(self).record.object.get(), *access.field, from_python(value));
            return 0;
        },
        -1);
}

// The closure is the ComputedField itself, and the result is worked out anew at each read.
PyObject* get_computed(PyObject* self, void* closure)
{
    return guarded(
        [&] {
            return to_python(
                       static_cast<const ComputedField*>(closure)->compute(content(self).record.object.get()))
                .release()
                .ptr();
        },
        nullptr);
}

// The struct is made here and not in init_record, so an object has a record even if a derived
// class never calls the base's __init__. The type is looked up before the allocation, so a class
// without one fails with nothing to undo.
PyObject* new_record(PyTypeObject* type, PyObject*, PyObject*)
{
    return guarded(
        [&]() -> PyObject* {
            const RecordType* record_type = type_of(type);
            PyObject* self = type->tp_alloc(type, 0);
            if (self)
                new (&content(self).record) AnyRecord{record_type, record_type->create()};
            return self;
        },
        nullptr);
}

int init_record(PyObject* self, PyObject* args, PyObject* keywords)
{
    return guarded(
        [&] {
            // Fields given by position are added to those given by name, and the whole is read as
            // one map. With the positional names x and y, a call with (1, 2, z=3) reads x=1, y=2,
            // z=3, while (1, x=5) is refused because x came twice.
            const AnyRecord& record = content(self).record;
            Value input = keywords ? from_python(keywords) : Value(ValueMap());
            const std::vector<std::string>& names = positional()[record.type];
            auto given = py::reinterpret_borrow<py::tuple>(args);
            if (given.size() > names.size())
                throw TypeError(record.type->name() + " takes " + std::to_string(names.size()) +
                                " fields by position; give the others by name.");
            for (std::size_t i = 0; i < given.size(); ++i) {
                if (input.as_map().contains(names[i]))
                    throw TypeError(record.type->name() + " got the field '" + names[i] + "' twice.");
                input.as_map()[names[i]] = from_python(given[i]);
            }
            // Fills the struct that new_record made instead of replacing it.
            read_record(*record.type, input, record.object.get());
            return 0;
        },
        -1);
}

// The order matters: the record is destroyed while its memory still exists, tp_free is read from
// the type, and only then is the object's reference to its type dropped, which may be the last
// one.
void delete_record(PyObject* self)
{
    PyTypeObject* type = Py_TYPE(self);
    content(self).record.~AnyRecord();
    type->tp_free(self);
    Py_DECREF(type);
}

PyObject* print_record(PyObject* self)
{
    return guarded(
        [&] {
            const AnyRecord& record = content(self).record;
            return py::str(record.type->printed(record.object.get())).release().ptr();
        },
        nullptr);
}

PyObject* compare_records(PyObject* self, PyObject* other, int operation)
{
    const AnyRecord* theirs = record_in(other);
    const AnyRecord& mine = content(self).record;
    // Only records of the very same type are compared; a record and one of a derived type are left
    // to Python, which then goes by identity. Orderings are not offered.
    if (!theirs || (operation != Py_EQ && operation != Py_NE) || theirs->type != mine.type)
        Py_RETURN_NOTIMPLEMENTED;
    return guarded(
        [&] {
            bool equal = mine.type->equal(mine.object.get(), theirs->object.get());
            // For != the result is turned round: equal records give true == false, hence False.
            return py::bool_(equal == (operation == Py_EQ)).release().ptr();
        },
        nullptr);
}

// Takes in only the fields marked as compared, by their printed text, so a field's value needs no
// hash of its own.
Py_hash_t hash_record(PyObject* self)
{
    return guarded(
        [&]() -> Py_hash_t {
            const AnyRecord& record = content(self).record;
            std::size_t hash = 17;
            for (const Field& field : record.type->fields())
                if (field.compared)
                    hash = hash * 31 + std::hash<std::string>()(
                                           printed(record.type->get(record.object.get(), field, {})));
            // The shift clears the top bit. The result can then never be -1, which Python takes
            // for a failed hash.
            return static_cast<Py_hash_t>(hash >> 1);
        },
        -1);
}

// The common root, made at the first call and kept for good. record_in recognises records by it,
// and its slots are inherited by the classes that bind_record makes.
PyTypeObject* base_class()
{
    static PyTypeObject* base = [] {
        static PyType_Slot slots[] = {
            {Py_tp_new, reinterpret_cast<void*>(new_record)},
            {Py_tp_init, reinterpret_cast<void*>(init_record)},
            {Py_tp_dealloc, reinterpret_cast<void*>(delete_record)},
            {Py_tp_repr, reinterpret_cast<void*>(print_record)},
            {Py_tp_richcompare, reinterpret_cast<void*>(compare_records)},
            {Py_tp_hash, reinterpret_cast<void*>(hash_record)},
            {Py_tp_doc,
             const_cast<char*>("A record with named fields that are checked whenever they are set.")},
            {0, nullptr},
        };
        static PyType_Spec spec{"tarvik.Record", sizeof(RecordObject), 0,
                                Py_TPFLAGS_DEFAULT | Py_TPFLAGS_BASETYPE, slots};
        return reinterpret_cast<PyTypeObject*>(PyType_FromSpec(&spec));
    }();
    return base;
}

// Python stores bare pointers to the definition, the name and the doc. All three are kept in
// deques, since growing a deque at its end leaves earlier elements in place, where a vector would
// move them.
void add_property(PyTypeObject* type, const std::string& name, const std::string& doc, getter get, setter set,
                  void* closure)
{
    static auto* definitions = new std::deque<PyGetSetDef>; // the descriptors point here
    static auto* texts = new std::deque<std::string>;
    const char* kept_name = texts->emplace_back(name).c_str();
    const char* kept_doc = texts->emplace_back(doc).c_str();
    definitions->push_back({kept_name, get, set, kept_doc, closure});
    auto descriptor = py::reinterpret_steal<py::object>(PyDescr_NewGetSet(type, &definitions->back()));
    py::setattr(reinterpret_cast<PyObject*>(type), kept_name, descriptor);
}

}

// May be called again for the same type and then returns the class it has. A base is bound on the
// way, so types can be bound in any order.
py::object bind_record(py::module_& module, const RecordType& type)
{
    if (auto found = classes().find(&type); found != classes().end())
        return py::reinterpret_borrow<py::object>(reinterpret_cast<PyObject*>(found->second));
    PyTypeObject* base = base_class();
    if (type.base())
        base = reinterpret_cast<PyTypeObject*>(bind_record(module, *type.base()).ptr());
    else if (!py::hasattr(reinterpret_cast<PyObject*>(base), "model_dump")) {
        auto record = py::reinterpret_borrow<py::object>(reinterpret_cast<PyObject*>(base));
        add_record_methods(record);
        module.attr("Record") = record;
    }

    py::dict body;
    body["__module__"] = "tarvik";
    body[COMPILED_IN] = module.attr("__name__");
    // The doc is handed over as a function that refers to the type, not as finished text, so the
    // type's table has to outlive the class.
    body["__doc__"] =
        imported("tarvik._documentation", "LateText")(py::cpp_function([&type] { return record_doc(type); }));
    body["__slots__"] = py::tuple(); // a misspelt field is an error, not a new attribute
    // The type of None's type is type itself; calling it with name, bases and body does what a
    // class statement does.
    py::object created = py::type::of(py::type::of(py::none()))(
        type.name(), py::make_tuple(py::handle(reinterpret_cast<PyObject*>(base))), body);
    auto* python_class = reinterpret_cast<PyTypeObject*>(created.ptr());

    static auto* accesses = new std::deque<FieldAccess>;
    for (const Field& field : type.fields())
        add_property(python_class, field.name, field_doc(field), get_field, set_field,
                     &accesses->emplace_back(FieldAccess{&type, &field}));
    // Without a setter Python refuses assignment. The const is cast away only to fit the void
    // pointer; get_computed puts it back.
    for (const ComputedField& field : type.computed())
        add_property(python_class, field.name, field.doc, get_computed, nullptr,
                     const_cast<ComputedField*>(&field));
    // The maps hold plain pointers, which is why the class gets an extra reference below.
    classes()[&type] = python_class;
    record_types()[python_class] = &type;
    created.inc_ref(); // classes live as long as the process
    module.attr(type.name().c_str()) = created;
    return created;
}

void set_positional(const RecordType& type, std::vector<std::string> names)
{
    positional()[&type] = std::move(names);
}

py::object record_object(const AnyRecord& record)
{
    return wrap(record);
}

void require_original(py::handle record)
{
    const RecordObject& object = content(record.ptr());
    if (object.detached)
        throw AttributeError(
            "This " + object.record.type->name() +
            " is a copy out of its owner. Change a model_copy() of it and assign that to the "
            "owner's field.");
}

// The pointer leads into the Python object and is good only while that object lives.
const AnyRecord* record_in(py::handle object)
{
    return PyObject_TypeCheck(object.ptr(), base_class()) ? &content(object.ptr()).record : nullptr;
}

}
