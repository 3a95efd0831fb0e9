#include "python/border/bind.h"
#include "python/border/scripts.h"

#include "tarvik/notifier/base_notifier.h"

namespace tarvik::python {

namespace {

using Log = std::optional<NotifierLog>;
using MaybeStyle = std::optional<Style>;
using Titles = std::optional<NotificationTitles>;

void bind_messages(py::module_& module)
{
    RecordClass<Style>(module)
        .positional({"bold", "italic"})
        .def("apply_html", &Style::apply_html, py::arg("text"))
        .def("apply_markdown", &Style::apply_markdown, py::arg("text"));
    py::class_<Msg, MsgPtr>(module, "Msg", R"(One line of a report, put together from pieces.

    Msg("Sent").item("order", "A-1", Style(bold=True)).text("to the shop")  # Sent, Order 'A-1' to the shop

Free texts may hold markup. The values of items are shown as they are.)")
        .def(py::init<std::string, MaybeStyle>(), py::arg("text") = "", py::arg("style") = py::none())
        .def("text", &Msg::text, py::arg("text"), py::arg("style") = py::none(), "Adds a free text.")
        .def("item", &Msg::item, py::arg("name"), py::arg("value"), py::arg("style") = py::none(),
             "Adds a value with its name, which alone takes the style.")
        .def("modify_style", &Msg::modify_style, py::arg("style"),
             "Gives the style to the names of items that have none.")
        .def_property_readonly("message", &Msg::message, "Without any style.")
        .def_property_readonly("message_html", &Msg::message_html)
        .def_property_readonly("message_markdown", &Msg::message_markdown)
        .def("__bool__", [](const Msg& message) { return !message.is_empty(); })
        .def("__str__", &Msg::message)
        .def(
            "__eq__", [](const Msg& a, const Msg& b) { return a == b; }, py::is_operator())
        .def("__hash__", [](const Msg& message) { return py::hash(py::str(message.message())); });
    py::class_<Item, Msg, std::shared_ptr<Item>>(module, "Item",
                                                 "A message that begins with a value and its name.")
        .def(py::init<std::string, std::string, MaybeStyle>(), py::arg("name"), py::arg("value"),
             py::arg("style") = py::none());
}

void bind_notification(py::module_& module)
{
    RecordClass<NotifierLog>(module)
        .positional({"logging_level", "disable_logging"})
        .property("logging_level_int", &NotifierLog::logging_level_int);
    py::class_<Notification, NotificationPtr> notification(module, "Notification",
                                                           "One line of a report with the lines below it.");
    notification.attr("HTML_BADGE") = Notification::HTML_BADGE;
    notification.attr("MARKDOWN_BADGE") = Notification::MARKDOWN_BADGE;
    notification
        .def(py::init<std::string, MsgPtr, NotificationType, MaybeStyle, Log>(), py::arg("title"),
             py::arg("message").none(false), py::arg("notification_type"), py::arg("item_style") = py::none(),
             py::arg("notifier_log") = py::none())
        .def_static("from_block", &Notification::from_block, py::arg("title"), py::arg("text"),
                    py::arg("notification_type"), py::arg("item_style") = py::none(),
                    py::arg("notifier_log") = py::none(), unlocked())
        .def("add_sub_msg", &Notification::add_sub_msg, py::arg("text"), py::arg("notifier_log") = py::none(),
             unlocked(), "Adds a line below this one.")
        .def("remove_sub_msg", &Notification::remove_sub_msg, py::arg("index"))
        .def_property("notification_type", &Notification::notification_type,
                      &Notification::set_notification_type)
        .def_property_readonly("plain_text", &Notification::plain_text)
        .def_property_readonly("html", &Notification::html)
        .def_property_readonly("markdown", &Notification::markdown)
        .def_property_readonly("tags", &Notification::tags)
        .def(
            "__lt__", [](const Notification& a, const Notification& b) { return a < b; }, py::is_operator());
}

// The operations that blocks and notifiers share; a notifier's go to its default block.
template <class Class>
void bind_additions(Class& type, auto block_of)
{
    using Owner = typename Class::type;
    type.def(
        "custom",
        [=](Owner& owner, const std::string& title, const MsgOrText& text, NotificationType type,
            const Log& log) { return block_of(owner).custom(title, text, type, log); },
        py::arg("title"), py::arg("text"), py::arg("notification_type") = NotificationType::INFO,
        py::arg("notifier_log") = py::none(), unlocked(), "Adds a notification with a title of its own.");
    const std::tuple<const char*, NotificationType, const char*> additions[] = {
        {"inactive", NotificationType::INACTIVE, "Nothing had to be done."},
        {"successful", NotificationType::SUCCESS, "Something was done."},
        {"unable_to_process", NotificationType::INFO, "Something was left for people to do."},
        {"warning", NotificationType::WARNING, "Something wants a look."},
        {"error", NotificationType::ERROR, "Something failed."},
    };
    for (const auto& [name, kind, doc] : additions)
        type.def(
            name,
            [=, kind = kind](Owner& owner, const MsgOrText& text, const Log& log) {
                return block_of(owner).add(kind, text, log);
            },
            py::arg("text"), py::arg("notifier_log") = py::none(), unlocked(), doc);
}

void bind_block(py::module_& module)
{
    py::class_<NotificationBlock, BaseNotifier::BlockPtr> block(module, "NotificationBlock",
                                                                "A titled part of a report.");
    block
        .def(py::init([](std::string blk_id, std::string title, bool sorted, MaybeStyle style, Log log,
                         Titles titles) {
                 return std::make_shared<NotificationBlock>(std::move(blk_id), std::move(title), sorted,
                                                            style, std::move(log),
                                                            titles.value_or(NotificationTitles()));
             }),
             py::arg("blk_id"), py::arg("title"), py::arg("sort_notifications") = false,
             py::arg("item_style") = py::none(), py::arg("notifier_log") = py::none(),
             py::arg("notification_titles") = py::none())
        .def_readonly("blk_id", &NotificationBlock::blk_id)
        .def_readonly("title", &NotificationBlock::title)
        .def_readonly("sort_notifications", &NotificationBlock::sort_notifications)
        .def_readwrite("item_style", &NotificationBlock::item_style,
                       "Of the items in messages that are added from now on.")
        .def("add_notification", &NotificationBlock::add_notification, py::arg("notification").none(false))
        .def("get_notification", &NotificationBlock::get_notification, py::arg("index"),
             "In the order in which they were added.")
        .def("remove_notification", &NotificationBlock::remove_notification, py::arg("notification"))
        .def("remove_notification_by_index", &NotificationBlock::remove_notification_by_index,
             py::arg("index"))
        .def_property_readonly("num_notifications", &NotificationBlock::num_notifications)
        .def_property_readonly("notifications", &NotificationBlock::notifications)
        .def_property_readonly("plain_text", &NotificationBlock::plain_text)
        .def_property_readonly("markdown", &NotificationBlock::markdown);
    bind_additions(block, [](NotificationBlock& block) -> NotificationBlock& { return block; });
}

// A notifier of a script, which has the name of the script's class.
class ScriptNotifier final : public BaseNotifier
{
public:
    using BaseNotifier::BaseNotifier;

private:
    std::string class_name() const override
    {
        return in_script([this] {
            py::object self = py::cast(static_cast<const BaseNotifier*>(this));
            return py::cast<std::string>(py::type::of(self).attr("__name__"));
        });
    }
};

void bind_notifier(py::module_& module)
{
    py::class_<BaseNotifier, ScriptNotifier, std::shared_ptr<BaseNotifier>> notifier(
        module, "BaseNotifier", "Collects what a run tells people, in blocks, and writes the reports of it.");
    notifier
        .def(py::init([](std::string title, const std::optional<std::string>& level, Titles titles) {
                 return std::make_shared<ScriptNotifier>(std::move(title), level.value_or(""),
                                                         titles.value_or(NotificationTitles()));
             }),
             py::arg("report_title"), py::arg("logging_level") = py::none(),
             py::arg("notification_titles") = py::none())
        .def_readwrite("report_title", &BaseNotifier::report_title)
        .def_property_readonly("blocks", &BaseNotifier::blocks, "Those with notifications.")
        .def_property_readonly("default_block", &BaseNotifier::default_block)
        .def_property_readonly("last_block", &BaseNotifier::last_block)
        .def("get_block", &BaseNotifier::get_block, py::arg("blk_id"))
        .def("add_block", &BaseNotifier::add_block, py::arg("block").none(false),
             "Gives the block that has this id already, where there is one.")
        .def(
            "create_block",
            [](BaseNotifier& notifier, const std::string& title, const std::optional<std::string>& blk_id,
               bool sorted, const MaybeStyle& style, const Log& log, const Titles& titles) {
                return notifier.create_block(title, blk_id.value_or(""), sorted, style, log,
                                             titles.value_or(NotificationTitles()));
            },
            py::arg("title"), py::arg("blk_id") = py::none(), py::arg("sort_notifications") = false,
            py::arg("item_style") = py::none(), py::arg("notifier_log") = py::none(),
            py::arg("notification_titles") = py::none(),
            "Adds a block; its id is its title unless another is given.")
        .def("get_notification_title", &BaseNotifier::get_notification_title, py::arg("notification_type"))
        .def_property_readonly("metrics", &BaseNotifier::metrics,
                               "How many notifications of each type there are.")
        .def_property_readonly("report_plain_text", &BaseNotifier::report_plain_text)
        .def_property_readonly("report_markdown", &BaseNotifier::report_markdown)
        .def("log_plain_text", &BaseNotifier::log_plain_text, unlocked())
        .def("log_prefect_markdown_text", &BaseNotifier::log_prefect_markdown_text, unlocked(),
             "Adds the report to the page that the orchestrator shows for this run.");
    notifier.attr("DEFAULT_BLOCK_NAME") = BaseNotifier::DEFAULT_BLOCK_NAME;
    bind_additions(notifier,
                   [](BaseNotifier& notifier) -> NotificationBlock& { return *notifier.default_block(); });
    bind_records<BaseEvent, SendMessageEvent>(module);
}

}

}

PYBIND11_MODULE(_notifier, module)
{
    using namespace tarvik;
    using namespace tarvik::python;

    module.doc() = "The compiled half of notifiers. Scripts import its names from tarvik.modules.notifier.";
    py::module_::import("tarvik._core");
    bind_enumerations<NotificationType>(module);
    module.def("default_title", static_cast<std::string (*)(NotificationType)>(&default_title));
    bind_messages(module);
    bind_notification(module);
    bind_block(module);
    bind_notifier(module);
    document(module);
}
