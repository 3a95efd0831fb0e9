#pragma once

#include "editor/core/script/term.h"
#include "editor/core/stored/stored_document.h"
#include "editor/core/values/parameter.h"
#include "tarvik/base/errors.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace tarvik::editor {

class ParameterValue;

TARVIK_ERROR(ValueNotSetError, public virtual RuntimeError);

// The values of a block, or of a value with fields, by the names of their parameters. Names that no parameter
// has are kept: another version of the editor may know them.
class ParameterValues
{
public:
    using Entry = std::pair<std::string, ParameterValue>;

    const ParameterValue* find(std::string_view name) const;
    ParameterValue* find(std::string_view name);
    const ParameterValue& operator[](std::string_view name) const; // throws KeyError
    void set(std::string_view name, ParameterValue value);
    void erase(std::string_view name);

    // Gives every parameter a value: the one that is there, or its default. One that had been lost is read
    // again where that is possible.
    void complete(const ParameterTable& parameters);
    bool has_lost(const ParameterTable& parameters) const;

    Value write(StoredWriter& writer) const;
    static ParameterValues read(const Value& stored, const StoredReader& reader);

    std::vector<Entry>::const_iterator begin() const;
    std::vector<Entry>::const_iterator end() const;
    bool operator==(const ParameterValues&) const; // in any order

private:
    std::vector<Entry> entries_;
};

// What is set for one parameter: a number, a text, a search object with fields of its own, an expression...
// A plain value in C++; its type, one object for each kind, knows what it means.
class ParameterValue
{
public:
    ParameterValue(); // null
    explicit ParameterValue(const ValueType& type);
    ParameterValue(const ValueType& type, Value content);

    const ValueType& type() const { return *type_; }

    // What files hold of it: nothing for a value that was never set, and for one with fields.
    const std::optional<Value>& content() const { return content_; }
    const Value& value() const; // the same; throws ValueNotSetError
    bool is_null() const { return content_ && content_->is_null(); }
    bool is_set() const; // the fields of one that has some may not be

    const ParameterValues& fields() const { return fields_; }
    const ParameterValue& operator[](std::string_view field) const { return fields_[field]; }

    std::string text() const; // as people see it; a secret as "********"
    Term term() const;        // as runs and scripts take it

    void set_content(std::optional<Value> content) { content_ = std::move(content); }
    ParameterValues& fields() { return fields_; }

    Value write(StoredWriter& writer) const;
    static ParameterValue read(const Value& stored, const StoredReader& reader);
    bool operator==(const ParameterValue&) const;

private:
    const ValueType* type_;
    std::optional<Value> content_;
    ParameterValues fields_;
};

// One kind of value. All its objects live as long as the program.
class ValueType
{
public:
    ValueType(std::string module, std::string name);
    virtual ~ValueType() = default;
    ValueType(const ValueType&) = delete;
    ValueType& operator=(const ValueType&) = delete;

    const ClassKey& key() const { return key_; }
    virtual const ParameterTable& fields() const;

    virtual bool accepts(const Value& content) const = 0; // null is asked for too
    virtual std::string text(const ParameterValue& value) const = 0;
    virtual Term term(const ParameterValue& value) const = 0;

    virtual ValueMap write(const ParameterValue& value, StoredWriter& writer) const;
    virtual ParameterValue read(const Value& stored, const StoredReader& reader) const; // throws ValueError
    std::optional<ParameterValue> read_if_known(const Value& stored, const StoredReader& reader) const;

private:
    const ClassKey key_;
};

void load_value_types();
const ValueType* find_value_type(const ClassKey& key); // old names too; null when there is none

// The value that holds this content: a text for a text, and so on. Throws KeyError "Unknown value type: ...".
ParameterValue wrap_value(const Value& content);

}
