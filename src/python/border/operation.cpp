#include "python/border/operation.h"

#include "python/border/values.h"

#include <map>

namespace tarvik::python {

ValueList values_in(const py::args& arguments, std::size_t from)
{
    ValueList values;
    for (std::size_t i = from; i < arguments.size(); ++i)
        values.push_back(from_python(arguments[i]));
    return values;
}

ValueMap values_in(const py::kwargs& arguments)
{
    ValueMap values;
    for (auto [name, value] : arguments)
        values.set(py::cast<std::string>(name), from_python(value));
    return values;
}

py::object operation(py::object compiled, const Signature& signature, const std::string& doc,
                     const std::string& module, py::object owner)
{
    static const std::map<Argument::Kind, const char*> KINDS{
        {Argument::Kind::ordinary, "POSITIONAL_OR_KEYWORD"},
        {Argument::Kind::any_number, "VAR_POSITIONAL"},
        {Argument::Kind::by_name, "KEYWORD_ONLY"},
    };
    py::list arguments;
    for (const Argument& argument : signature.arguments()) {
        py::dict more;
        if (argument.default_value && argument.default_value->is_list())
            more["default"] = py::tuple(to_python(*argument.default_value));
        else if (argument.default_value)
            more["default"] = to_python(*argument.default_value);
        arguments.append(py::make_tuple(argument.name, KINDS.at(argument.kind), more, argument.doc));
    }
    return py::module_::import("tarvik._documentation")
        .attr("operation")(compiled, signature.function(), doc, arguments, module, owner);
}

}
