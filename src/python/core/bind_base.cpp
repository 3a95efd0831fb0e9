#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/base/digest.h"
#include "tarvik/base/files.h"
#include "tarvik/base/secret.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/str_path.h"
#include "tarvik/base/version.h"
#include "tarvik/base/waiting.h"
#include "tarvik/base/warning_called_once.h"

namespace tarvik::python {

namespace {

// A script's own subclass shows its own name in the masked form.
std::string masked(py::object secret)
{
    return py::cast<std::string>(py::type::of(secret).attr("__name__")) + "('********')";
}

thread_local int secrets_given_out = 0;

void bind_secret(py::module_& module)
{
    py::class_<Secret>(module, "Secret",
                       "Text that shows up in no log, message or file. Only str(secret) gives it out.")
        .def(py::init([](py::object value) {
                 std::string text = py::cast<std::string>(py::str(value));
                 if (text.starts_with("{{SECRET:") && text.find("}}") + 2 == text.size())
                     throw ValueError("'" + text +
                                      "' only stands for a secret. Export the scenario anew: its "
                                      "script will find the secret itself.");
                 return Secret(std::move(text));
             }),
             py::arg("value"))
        .def("__repr__", masked)
        .def("__str__",
             [](const Secret& secret) {
                 ++secrets_given_out;
                 return secret.plain_text();
             })
        .def("__bool__", [](const Secret& secret) { return static_cast<bool>(secret); })
        .def("__eq__",
             [](const Secret& secret, py::object other) {
                 return py::isinstance<Secret>(other) && secret == py::cast<const Secret&>(other);
             })
        .def("__hash__", [](const Secret& secret) { return std::hash<Secret>()(secret) >> 1; });
    copy_as_itself(module.attr("Secret"));
    module.def(
        "secrets_given_out", [] { return secrets_given_out; },
        "How often this thread has read a secret so far. Whoever shows what a script worked out can tell "
        "by it whether a secret went into that.");
}

void bind_waiting(py::module_& module)
{
    module.def(
        "tarvik_sleep", &tarvik_sleep, py::arg("seconds"), unlocked(),
        "Waits that many seconds, or less when the host interrupts it. Every wait of the runtime uses it.");
    module.def(
        "wait_for_conditions",
        [](const std::vector<py::object>& wait_funcs, double max_timeout, const std::string& exception_text) {
            std::vector<std::function<bool()>> conditions;
            for (const py::object& holds : wait_funcs)
                conditions.push_back([kept = Kept(holds)] {
                    return in_script([&] { return py::cast<bool>(py::bool_(kept.get()())); });
                });
            without_lock([&] { wait_for_conditions(conditions, max_timeout, exception_text); });
        },
        py::arg("wait_funcs"), py::arg("max_timeout"), py::arg("exception_text"),
        "Waits while all functions give true, at most so many seconds; then it raises a TimeoutError.");
}

void bind_str_path(py::module_& module)
{
    auto make = [](const py::args& parts, const std::string& sep) {
        StrPath path("", sep);
        for (py::handle part : parts)
            path = py::isinstance<StrPath>(part) ? path / py::cast<const StrPath&>(part)
                                                 : path / py::cast<std::string>(part);
        return path;
    };
    auto parts = [](const StrPath& path) { return py::tuple(py::cast(path.parts())); };
    py::class_<StrPath>(module, "StrPath",
                        R"(A path of texts with any separator, such as a folder of a mailbox.

    StrPath("INBOX") / "invoices" / "2026")")
        .def(py::init(make), py::kw_only(), py::arg("sep") = "/")
        .def("__truediv__", py::overload_cast<const StrPath&>(&StrPath::operator/, py::const_),
             py::is_operator())
        .def("__truediv__", py::overload_cast<std::string_view>(&StrPath::operator/, py::const_),
             py::is_operator())
        .def_property_readonly("parts", parts)
        .def_property_readonly("raw_parts", parts)
        .def_property_readonly("separator", &StrPath::separator)
        .def("__str__", &StrPath::text)
        .def("__repr__", [](const StrPath& path) { return printed(path); })
        .def(
            "__eq__", [](const StrPath& a, const StrPath& b) { return a == b; }, py::is_operator())
        .def("__hash__", [](const StrPath& path) { return std::hash<StrPath>()(path) >> 1; });
}

void bind_files(py::module_& module)
{
    using Path = std::filesystem::path;
    register_object_form(
        typeid(Path),
        {[](const Opaque& path) { return py::cast(*static_cast<const Path*>(path.object.get())); },
         [](py::handle, Value&) { return false; }}); // read as the text that it stands for
    module.def("calculate_size", &calculate_size, py::arg("path"), unlocked(),
               "The bytes of a file, or of all files anywhere below a folder.");
    module.def("remove_path", &remove_path, py::arg("path"), unlocked(),
               "Deletes a file, or a folder with everything in it. A missing one is no error.");
    module.def("generate_file_name", &generate_file_name, py::arg("file_dir"), py::arg("file_name"),
               py::arg("file_extension") = "", "The first of name_0.ext, name_1.ext... that does not exist.");
}

}

void bind_base(py::module_& module)
{
    bind_secret(module);
    bind_waiting(module);
    bind_str_path(module);
    bind_files(module);
    py::class_<WarningCalledOnce>(module, "WarningCalledOnce",
                                  "False on the first call in a process, then true.")
        .def_static("metadata_core_version", &WarningCalledOnce::metadata_core_version)
        .def_static("skip_waiting_argument", &WarningCalledOnce::skip_waiting_argument);
    module.def("hash_blake2s", &hash_blake2s, py::arg("key"), py::arg("digest_size") = 4,
               "A short hash in hexadecimal digits.");
    module.attr("VERSION") = VERSION;
}

}
