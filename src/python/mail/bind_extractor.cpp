#include "bind.h"

namespace tarvik::python {

namespace {

using namespace mail;
using ConditionPtr = std::shared_ptr<BaseCondition>;

// A callback or condition that a script wrote: anything that can be called.
class ScriptCallback final : public BaseCallbackStrategy
{
public:
    explicit ScriptCallback(py::object callback) : callback_(std::move(callback)) {}

    void call(const std::shared_ptr<IMAPMessage>& message, Logger& logger) override
    {
        in_script([&] {
            py::object own =
                py::module_::import("tarvik.core.utils.logging").attr("get_logger")(logger.name());
            callback_.get()(message, own);
        });
    }

private:
    Kept callback_;
};

Callback callback_from(const py::object& callback)
{
    return callback.is_none() ? nullptr : std::make_shared<ScriptCallback>(callback);
}

class ScriptCondition final : public BaseCondition
{
public:
    explicit ScriptCondition(py::object condition)
        : BaseCondition(callback_from(py::getattr(condition, "_callback", py::none()))),
          condition_(std::move(condition))
    {
    }

    bool holds(const Attachments& attachments, const std::shared_ptr<IMAPMessage>& message) const override
    {
        return in_script([&] { return py::bool_(condition_.get()(attachments, message)).cast<bool>(); });
    }

private:
    Kept condition_;
};

Conditions conditions_from(const py::iterable& all)
{
    Conditions conditions;
    for (py::handle condition : all) {
        if (py::isinstance<BaseCondition>(condition))
            conditions.push_back(py::cast<ConditionPtr>(condition));
        else if (PyCallable_Check(condition.ptr()))
            conditions.push_back(
                std::make_shared<ScriptCondition>(py::reinterpret_borrow<py::object>(condition)));
        else
            throw TypeError("A condition is called with the attachments and the message.");
    }
    return conditions;
}

template <class Condition, class... Arguments>
auto bind_condition(py::module_& module, const char* name, const char* doc)
{
    return py::class_<Condition, BaseCondition, std::shared_ptr<Condition>>(module, name, doc);
}

template <class... Given>
auto with_callback(auto make) // a constructor whose last argument is a callback of a script
{
    return py::init([make](Given... given, const py::object& callback) {
        return make(given..., callback_from(callback));
    });
}

void bind_conditions(py::module_& module)
{
    using Text = const std::string&;
    py::class_<BaseCondition, ConditionPtr>(module, "CompiledCondition")
        .def(
            "__call__",
            [](const BaseCondition& condition, const Attachments& attachments,
               const std::shared_ptr<IMAPMessage>& message) {
                return without_lock([&] { return condition.holds(attachments, message); });
            },
            py::arg("attachments"), py::arg("message"));
    bind_condition<OrCondition>(module, "OrCondition",
                                "One of the conditions is enough. Their own callbacks stay silent.")
        .def(py::init([](const py::args& conditions, const py::object& callback) {
                 return std::make_shared<OrCondition>(conditions_from(conditions), callback_from(callback));
             }),
             py::arg("callback") = py::none());
    bind_condition<HasAttachmentsCondition>(module, "HasAttachmentsCondition",
                                            "There is an attachment, or there is none.")
        .def(with_callback<bool>(
                 [](auto... given) { return std::make_shared<HasAttachmentsCondition>(given...); }),
             py::arg("do_not_contain") = false, py::arg("callback") = py::none());
    bind_condition<FileExtensionCondition>(module, "FileExtensionCondition", "Of one attachment at least.")
        .def(with_callback<Text>(
                 [](auto... given) { return std::make_shared<FileExtensionCondition>(given...); }),
             py::arg("file_extension"), py::arg("callback") = py::none());
    bind_condition<FilenameCondition>(module, "FilenameCondition",
                                      "The pattern stands in the name of an attachment.")
        .def(with_callback<Text>([](auto... given) { return std::make_shared<FilenameCondition>(given...); }),
             py::arg("regex"), py::arg("callback") = py::none());
    bind_condition<ReplaceFilenameCondition>(
        module, "ReplaceFilenameCondition",
        "Always holds. It renames the attachments for what comes behind it.")
        .def(py::init<std::vector<std::string>, std::vector<std::string>>(), py::arg("from_char"),
             py::arg("to_char"));
    bind_condition<EmailDatetimeCondition>(module, "EmailDatetimeCondition", "The mail is at most so old.")
        .def(with_callback<Duration, std::optional<std::string>>(
                 [](auto... given) { return std::make_shared<EmailDatetimeCondition>(given...); }),
             py::arg("delta_time"), py::arg("timezone") = py::none(), py::arg("callback") = py::none());
    bind_condition<EmailSubjectCondition>(module, "EmailSubjectCondition",
                                          "The pattern stands in the subject.")
        .def(with_callback<Text>(
                 [](auto... given) { return std::make_shared<EmailSubjectCondition>(given...); }),
             py::arg("regex"), py::arg("callback") = py::none());
}

using Dir = std::variant<FolderPath, std::vector<std::string>>;

}

void bind_extractor(py::module_& module)
{
    bind_conditions(module);
    py::register_exception<NoEmailToExtract>(
        module, "NoEmailToExtract",
        py::module_::import("tarvik.core.utils.exceptions").attr("TarvikException"));
    py::class_<LazySequence<ExtractedMail>>(module, "ExtractedMails")
        .def("__iter__", [](py::object self) { return self; })
        .def("__next__", [](LazySequence<ExtractedMail>& sequence) {
            auto next = without_lock([&] { return sequence.next(); });
            if (!next)
                throw py::stop_iteration();
            return std::pair(next->message, next->files);
        });
    py::class_<EmailExtractor, std::shared_ptr<EmailExtractor>>(
        module, "EmailExtractor",
        "Takes mail in: hands out what fulfils all conditions, with the attachments as files, and puts the "
        "rest aside.")
        .def(py::init([](std::shared_ptr<EmailClient> client, const Dir& source_dir, const Dir& processed_dir,
                         const std::optional<Dir>& unprocessed_dir,
                         const std::optional<py::iterable>& conditions, int max_valid_emails,
                         std::optional<int> max_fetch_emails) {
                 ExtractorSettings settings{source_dir,
                                            processed_dir,
                                            unprocessed_dir.value_or(FolderPath()),
                                            conditions ? conditions_from(*conditions) : Conditions(),
                                            max_valid_emails,
                                            max_fetch_emails};
                 return without_lock([&] { return std::make_shared<EmailExtractor>(client, settings); });
             }),
             py::arg("client"), py::arg("source_dir"), py::arg("processed_dir"),
             py::arg("unprocessed_dir") = py::none(), py::arg("attachment_conditions") = py::none(),
             py::arg("max_valid_emails") = 0, py::arg("max_fetch_emails") = 50)
        .def("transform_email_dir_to_str", &EmailExtractor::transform_email_dir_to_str, py::arg("email_dir"),
             unlocked())
        .def_readwrite("email_query", &EmailExtractor::email_query,
                       "Where the mails come from, in place of the source.")
        .def("extract_all", &EmailExtractor::extract_all, py::arg("auto_move") = true,
             py::arg("is_seen") = py::none(), py::keep_alive<0, 1>(),
             "Each valid mail with the paths of its saved attachments.")
        .def(
            "extract_one",
            [](EmailExtractor& extractor, bool auto_move) {
                ExtractedMail mail = without_lock([&] { return extractor.extract_one(auto_move); });
                return std::pair(mail.message, mail.files);
            },
            py::arg("auto_move") = true, "The first valid mail. Raises NoEmailToExtract when there is none.")
        .def("move_to_processed", &EmailExtractor::move_to_processed, py::arg("message"), unlocked())
        .def("move_to_unprocessed", &EmailExtractor::move_to_unprocessed, py::arg("message"), unlocked())
        .def("close", &EmailExtractor::close, "Removes the saved files.");
}

}
