#pragma once

#include "editor/core/stored/class_key.h"
#include "tarvik/record/value.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik::editor {

// The form in which the editor stores and moves its trees of blocks, values and logs. Each object says its
// class, by a number that the document explains:
//
//   {"obj": {"value": "Save", "__class__": "0x0"},
//    "__mapping__": {"0x0": ["tarvik_editor.parameters.primitive", "StrValue"]}}
//
class StoredWriter
{
public:
    // The fields come from a function, because a class is numbered before the classes of what it contains.
    template <class Fields>
    Value object(const ClassKey& key, Fields fields)
    {
        std::string number = number_of(key);
        ValueMap object = fields();
        object.set("__class__", std::move(number));
        return object;
    }

    // Data without a class of its own: dates in it become objects, and so does what a reader kept.
    Value plain(const Value& data);

    std::string document(const Value& root) const;
    Value document_value(Value root) const; // to stand in another document

private:
    std::string number_of(const ClassKey& key);

    std::vector<ClassKey> classes_; // in the order of their numbers
    std::map<ClassKey, std::size_t> numbers_;
};

class StoredReader
{
public:
    StoredReader() = default;                     // for objects with their class written out
    explicit StoredReader(std::string_view json); // throws ValueError for what is no such document
    explicit StoredReader(const std::string& json) : StoredReader(std::string_view(json)) {}
    explicit StoredReader(Value document);

    const Value& root() const { return root_; }

    // Nothing for plain data. Throws KeyError when the document doesn't explain the number.
    std::optional<ClassKey> class_of(const Value& object) const;

    // Data without a class of its own, its dates as dates again. Objects of other classes stay in it as they
    // are, with their class written out, so that StoredWriter::plain gives them back unchanged.
    Value plain(const Value& stored) const;

private:
    Value root_;
    std::map<std::string, ClassKey, std::less<>> classes_;
};

}
