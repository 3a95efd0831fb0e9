#pragma once

#include "tarvik/record/value.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace tarvik::editor {

// An object of Python: a variable of a run, the result of an expression, a robot as scripts see it. It may be
// copied, used and dropped on any thread; each operation but making one of a Value takes the interpreter's
// lock for itself and gives it up again, and robots work without it. What Python raises arrives as a
// ScriptError, or as the runtime's own error where it came from there.
class PyRef
{
public:
    struct Object; // the only place where the editor holds a Python object

    PyRef(); // None
    PyRef(const Value& value);
    explicit PyRef(std::shared_ptr<const Object> object) : object_(std::move(object)) {}
    static PyRef imported(const std::string& module, const std::string& name = {});

    PyRef attribute(const std::string& name) const;
    PyRef operator[](const PyRef& key) const;
    void set_item(const PyRef& key, const PyRef& value) const;
    PyRef call(const std::vector<PyRef>& arguments = {},
               const std::vector<std::pair<std::string, PyRef>>& named = {}) const;

    bool is_none() const;
    bool truth() const;
    std::string text() const;      // as str() gives it
    std::string type_name() const; // "DataFrame"
    Value value() const;           // throws TypeError for an object that no value can hold

    const Object& object() const { return *object_; }

private:
    std::shared_ptr<const Object> object_;
};

PyRef list_of(const std::vector<PyRef>& items);
PyRef dict_of(const std::vector<std::pair<PyRef, PyRef>>& entries);

// Goes through what Python iterates over, one item at a time.
class PyIteration
{
public:
    explicit PyIteration(const PyRef& iterable);
    bool next(PyRef& item); // false at the end

    bool uses_up(const PyRef& iterable) const; // as a generator, whose items come only once
    bool is_same(const PyIteration& other) const;

private:
    PyRef iterator_;
};

// Enters a context manager of Python. `leave` ends it; so does the destructor, which keeps a failure to
// itself.
class PyScope
{
public:
    explicit PyScope(PyRef manager);
    ~PyScope();
    PyScope(const PyScope&) = delete;
    PyScope& operator=(const PyScope&) = delete;
    void leave();

private:
    PyRef manager_;
    bool entered_ = false;
};

}
