#include "python/border/record_methods.h"

#include "python/border/add_method.h"
#include "python/border/records.h"
#include "tarvik/record/json_schema.h"

namespace tarvik::python {

namespace {

WriteStyle style_of(bool json, py::object by_alias, bool exclude_unset, py::object context)
{
    WriteStyle style;
    style.json = json;
    style.by_alias = !by_alias.is_none() && by_alias.cast<bool>();
    style.only_given = exclude_unset;
    Value flags = from_python(context);
    style.mask_values = flags["mask_values"].truth();
    style.human_readable = flags["human_readable"].truth();
    return style;
}

// A fresh object of the class that the call names, which may be a subclass made by a script.
py::object validated(py::object type, const Value& input)
{
    py::object object = type.attr("__new__")(type);
    const AnyRecord& record = *record_in(object);
    read_record(*record.type, input, record.object.get());
    return object;
}

py::object received(py::object type, py::object fields)
{
    py::object object = type.attr("__new__")(type);
    const AnyRecord& record = *record_in(object);
    Problems problems;
    problems.whole = true;
    record.type->read(from_python(fields), record.object.get(), problems);
    if (!problems.empty())
        throw ValidationError(record.type->name(), problems.take());
    return object;
}

// How pickle makes the same object in another process: each nested record travels as an object of its own,
// and the state is what the class of a script adds.
py::tuple pickled(py::object self)
{
    const AnyRecord& record = *record_in(self);
    Value fields = record.type->write(record.object.get(), {.objects = true, .whole = true});
    py::object type = py::type::of(self), module = py::getattr(type, "__module__");
    if (type.attr("__dict__").contains(COMPILED_IN))
        module = type.attr(COMPILED_IN);
    return py::make_tuple(imported("tarvik._pickle", "received"),
                          py::make_tuple(module, type.attr("__qualname__"), fields),
                          self.attr("__getstate__")());
}

}

void add_record_methods(py::object type)
{
    auto method = [&](const char* name, auto function, auto... extra) {
        add_method(type, name, function, extra...);
    };
    auto class_method = [&](const char* name, auto function, auto... extra) {
        py::cpp_function plain(function, py::name(name), extra...);
        type.attr(name) = py::reinterpret_steal<py::object>(PyClassMethod_New(plain.ptr()));
    };
    class_method(
        "model_validate", [](py::object type, py::object data) { return validated(type, from_python(data)); },
        py::arg("cls"), py::arg("data"), "A checked record from a mapping.");
    class_method(
        "model_validate_json",
        [](py::object type, const std::string& text) { return validated(type, parse_json(text)); },
        py::arg("cls"), py::arg("text"), "A checked record from a JSON text.");
    class_method(
        "model_json_schema",
        [](py::object type) { return to_python(json_schema(*record_in(type.attr("__new__")(type))->type)); },
        py::arg("cls"), "The JSON Schema of the record's JSON text.");
    method(
        "model_dump",
        [](py::object self, const std::string& mode, py::object by_alias, bool exclude_unset,
           py::object context) {
            const AnyRecord& record = *record_in(self);
            return record.type->write(record.object.get(),
                                      style_of(mode == "json", by_alias, exclude_unset, context));
        },
        py::kw_only(), py::arg("mode") = "python", py::arg("by_alias") = py::none(),
        py::arg("exclude_unset") = false, py::arg("context") = py::none(),
        "The record as plain mappings and lists.");
    method(
        "model_dump_json",
        [](py::object self, std::optional<int> indent, py::object by_alias, bool exclude_unset,
           py::object context) {
            const AnyRecord& record = *record_in(self);
            Value value =
                record.type->write(record.object.get(), style_of(true, by_alias, exclude_unset, context));
            return to_json(value, {.indent = indent.value_or(-1), .compact = !indent});
        },
        py::kw_only(), py::arg("indent") = py::none(), py::arg("by_alias") = py::none(),
        py::arg("exclude_unset") = false, py::arg("context") = py::none(), "The record as JSON text.");
    auto copy = [](py::object self, py::object update) {
        const AnyRecord& record = *record_in(self);
        std::shared_ptr<void> twin = record.type->copy(record.object.get());
        if (!update.is_none())
            record.type->update(twin.get(), from_python(update).as_map());
        return record_object({record.type, twin});
    };
    method("model_copy", copy, py::kw_only(), py::arg("update") = py::none(),
           "A copy, with some fields changed.");
    class_method("_received", &received);
    method("__reduce__", &pickled);
    method("__copy__", [copy](py::object self) { return copy(self, py::none()); });
    method("__deepcopy__", [copy](py::object self, py::object) { return copy(self, py::none()); });
}

std::string field_doc(const Field& field)
{
    return field.codec->type_text() + (field.doc.empty() ? "" : ". " + field.doc);
}

// Written when somebody asks: defaults may be made from what only a running scenario knows.
std::string record_doc(const RecordType& type)
{
    std::shared_ptr<void> defaults = type.create();
    std::string doc = type.doc() + (type.doc().empty() ? "" : "\n\n") + "Fields:\n";
    for (const Field& field : type.fields()) {
        doc += "    " + field.name + ": " + field_doc(field);
        if (field.required)
            doc += " (required)";
        else if (!field.secret)
            doc += " (default " + printed(type.get(defaults.get(), field, {.mask_values = true})) + ")";
        doc += "\n";
    }
    return doc;
}

}
