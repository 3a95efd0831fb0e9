/*
 * Binds the mail client, its folders, its messages and its searches. A script sets up a side of
 * EmailClient, takes a folder such as inbox and asks it or the client for a query. The criteria
 * pass through criteria_in into one MailCriteria record, and iterating over the query hands it to
 * its connector, which runs it. Arguments are converted while the interpreter lock is held; many
 * calls into the runtime then release it, and the code inside those must not touch Python objects.
 */
#include "bind.h"

#include "tarvik/base/host.h"
#include "tarvik/base/text.h"

#include <fmt/format.h>

namespace tarvik::python {

namespace {

using Client = std::shared_ptr<EmailClient>;
using Limit = std::optional<int>;
using Seen = std::optional<bool>;

// Used both as help and at the end of the error for an unknown name, so it must list the fields of
// MailCriteria.
constexpr const char* CRITERIA_DOC =
    "The criteria are seen, subject, sender, recipient, text, cc, bcc, date, date_from and date_to.";

// By their names, or without them in their order. A moment counts as its day.
MailCriteria criteria_in(const py::args& positional, const py::kwargs& named)
{
    // The record's field order is the order of positional criteria: with seen and subject as the
    // first two fields, (False, "Invoice") means seen=False, subject="Invoice".
    const std::vector<Field>& fields = MailCriteria::record_type().fields();
    // Without this check a surplus argument would index past the end of the fields.
    if (positional.size() > fields.size())
        throw TypeError(fmt::format("There are {} criteria, not {}.", fields.size(), positional.size()));
    ValueMap criteria = from_python(named).as_map();
    // Positional values are written after the named ones, so a criterion given in both ways takes
    // the positional one.
    for (std::size_t i = 0; i < positional.size(); ++i)
        criteria[fields[i].name] = from_python(positional[i]);
    // This holds for whichever criterion has a moment: 14:30 on the 5th becomes the 5th. date()
    // runs before the assignment replaces the value that time points into.
    for (auto& [name, value] : criteria)
        if (auto* time = value.get_if<DateTime>())
            value = Date(time->date());
    return from_value<MailCriteria>(criteria);
}

// For a new search, where a misspelt name would find every mail.
MailCriteria known_criteria_in(const py::args& positional, const py::kwargs& named)
{
    // Positional criteria have no names to misspell, so the named ones alone are checked, before
    // anything is converted. The constructor of IMAPQuery and the query methods come through here;
    // and_ and or_ go straight to criteria_in.
    for (auto [name, value] : named)
        if (!MailCriteria::record_type().field(py::cast<std::string>(name)))
            throw TypeError("There is no criterion '" + py::cast<std::string>(name) + "'. " + CRITERIA_DOC);
    return criteria_in(positional, named);
}

void bind_query(py::module_& module)
{
    bind_enumerations<QueryEnum>(module);
    py::class_<IMAPQuery, std::shared_ptr<IMAPQuery>>(
        module, "IMAPQuery",
        R"(A search for mails. It runs when a script iterates over it.

    for mail in client.query(seen=False).or_(subject="urgent"): ...)")
        .def(py::init([](const py::args& positional, const py::kwargs& criteria) {
                 return std::make_shared<IMAPQuery>(known_criteria_in(positional, criteria));
             }),
             CRITERIA_DOC)
        .def(
            "and_",
            [](IMAPQuery& query, const py::args& positional, const py::kwargs& criteria) {
                // query(seen=False).or_(subject="a").and_(sender="b") finds unseen mails, and
                // those with subject a from sender b: and_ touches the alternative that or_ added
                // last.
                return query.and_(criteria_in(positional, criteria));
            },
            "Narrows the last alternative.")
        .def(
            "or_",
            [](IMAPQuery& query, const py::args& positional, const py::kwargs& criteria) {
                return query.or_(criteria_in(positional, criteria));
            },
            "Adds an alternative.")
        .def_property_readonly("criterion",
                               [](const IMAPQuery& query) { return join(query.criterion().lines(), "\r\n"); })
        .def_property_readonly("folder", &IMAPQuery::folder)
        .def_property_readonly("limit", &IMAPQuery::limit)
        .def("get_query_dict", &IMAPQuery::get_query_dict)
        .def_static("iterate_query_fields",
                    [] {
                        // The names come from the record itself, so a new field shows up here at
                        // once. The iterator keeps the list alive after the lambda returns.
                        py::list names;
                        for (const Field& field : MailCriteria::record_type().fields())
                            names.append(field.name);
                        return py::iter(names);
                    })
        .def("__iter__",
             [](const std::shared_ptr<IMAPQuery>& query) {
                 // Without a connector, the next line would call through a null pointer; the
                 // script gets a RuntimeError instead. The constructor above is given criteria
                 // alone, not a client.
                 if (!query->connector())
                     throw RuntimeError("Connector error");
                 return query->connector()->execute_query(query);
             })
        .def("__repr__", &IMAPQuery::text_form);
}

void bind_path(py::module_& module)
{
    using Parts = std::vector<std::string>;
    // Length, iteration and indexing work on the list of parts, so a path without parts is false
    // in a condition. Indexing goes through a Python list, which brings negative places and
    // slices: with the parts a, b and c, path[-1] is "c" and path[0:2] is ["a", "b"]. The slash
    // takes a str or a list of str, each by its own overload.
    py::class_<IMAPPath>(module, "IMAPPath", "A folder of a mailbox: client.inbox / \"Invoices\" / \"2024\"")
        .def(py::init([](Client connector, std::optional<std::string> separator, std::optional<Parts> path) {
                 // A missing path means no parts; the separator may stay unset until
                 // init_separator asks for it.
                 return IMAPPath(std::move(connector), std::move(separator), path.value_or(Parts()));
             }),
             py::arg("_connector"), py::arg("_separator") = py::none(), py::arg("_path") = py::none())
        .def_property_readonly("connector", &IMAPPath::connector)
        .def_property("delimiter", &IMAPPath::delimiter, &IMAPPath::set_delimiter)
        .def("init_separator", &IMAPPath::init_separator, unlocked(),
             "Takes the server's delimiter, unless one is set.")
        .def("__truediv__", py::overload_cast<const std::string&>(&IMAPPath::operator/, py::const_))
        .def("__truediv__", py::overload_cast<const Parts&>(&IMAPPath::operator/, py::const_))
        .def_property_readonly("path", &IMAPPath::path)
        .def_property_readonly("parts", &IMAPPath::parts)
        .def("__str__", &IMAPPath::path)
        .def("__repr__", [](const IMAPPath& path) { return "IMAPPath(" + path.path() + ")"; })
        .def("__len__", [](const IMAPPath& path) { return path.parts().size(); })
        .def("__iter__", [](const IMAPPath& path) { return py::iter(py::cast(path.parts())); })
        .def("__getitem__", [](const IMAPPath& path,
                               const py::object& place) { return py::object(py::cast(path.parts())[place]); })
        .def("exists", &IMAPPath::exists, unlocked())
        .def("create", &IMAPPath::create, unlocked())
        .def("delete", &IMAPPath::remove, unlocked())
        .def("all", &IMAPPath::all, py::arg("limit") = py::none(), py::arg("seen") = py::none(),
             "The mails of the folder, newest first.")
        .def(
            "query",
            [](const IMAPPath& path, const py::args& positional, const py::kwargs& criteria) {
                return path.query(known_criteria_in(positional, criteria));
            },
            CRITERIA_DOC);
}

py::object settable_property(const py::object& get, const py::object& set)
{
    // Python's own property is called because both functions are already Python objects on the
    // class.
    return py::module_::import("builtins").attr("property")(get, set);
}

void bind_message(py::module_& module)
{
    using Files = std::optional<std::vector<AttachmentSource>>;
    RecordClass<IMAPMessage> type(module);
    // Scripts that call the class without names rely on this order; a change here gives their
    // values to other fields.
    type.positional({"id", "subject", "recipients", "sender", "cc", "bcc", "datetime", "html", "body", "seen",
                     "file_attachments"})
        .property("text", [](IMAPMessage& mail) { return mail.body; })
        .property(
            "inline_attachments",
            [](IMAPMessage&) {
                // The old name warns and gives a new empty list; it does not look at the files of
                // the mail.
                warn_deprecated(
                    "Variable 'inline_attachments' is deprecated and will be removed in future version. "
                    "Please use instead 'file_attachments' to access all email's attachments.");
                return py::list();
            })
        .def(
            "move",
            [](IMAPMessage& mail, const FolderPath& folder) { without_lock([&] { mail.move(folder); }); },
            py::arg("folder"))
        .def(
            "copy",
            [](IMAPMessage& mail, const FolderPath& folder) { without_lock([&] { mail.copy(folder); }); },
            py::arg("folder"))
        .def(
            "set_seen", [](IMAPMessage& mail, bool seen) { without_lock([&] { mail.set_seen(seen); }); },
            py::arg("seen"))
        .def("delete", [](IMAPMessage& mail) { without_lock([&] { mail.remove(); }); })
        .def(
            "reply",
            [](IMAPMessage& mail, const std::string& message, const std::optional<std::string>& subject,
               bool to_all, const Files& attachments, const Mailboxes& cc, const Mailboxes& bcc) {
                // The arguments are C++ values by now, so the lock can go while the mail is sent.
                // A subject of None becomes an empty text, and attachments of None an empty list.
                without_lock([&] {
                    mail.reply(message, subject.value_or(""), to_all,
                               attachments.value_or(std::vector<AttachmentSource>()), cc, bcc);
                });
            },
            py::arg("message"), py::arg("subject") = py::none(), py::arg("to_all") = true,
            py::arg("attachments") = py::none(), py::arg("cc") = py::none(), py::arg("bcc") = py::none(),
            "Answers the sender and, unless told otherwise, everybody whom the mail was written to.")
        .def(
            "forward",
            [](IMAPMessage& mail, const Mailboxes& recipients, const std::string& message,
               const std::optional<std::string>& subject) {
                without_lock([&] { mail.forward(recipients, message, subject.value_or("")); });
            },
            py::arg("recipients"), py::arg("message") = "", py::arg("subject") = py::none())
        .def_static(
            "from_action_schema", [](const EmailMessage& mail) { return IMAPMessage(mail); },
            py::arg("message"))
        .def_static(
            "to_action_schema", [](const IMAPMessage& mail) { return EmailMessage(mail); },
            py::arg("message"));
    // These two are bound first, because the connector property below is built from them as they
    // stand on the class. _get_client reads through connector(), _set_client writes the member
    // client.
    type.def("_get_client", [](IMAPMessage& mail) { return mail.connector(); })
        .def("_set_client", [](IMAPMessage& mail, const Client& client) { mail.client = client; });
    py::object message = type.object();
    accept_underscored_names(message);
    message.attr("connector") = settable_property(message.attr("_get_client"), message.attr("_set_client"));
}

// The operations that set up a side come from the list of the runtime.
void bind_setups(py::object client)
{
    // The lambda keeps a reference to setup beyond this loop, so the list that mail_setups returns
    // must live as long as the Python class.
    for (const MailSetup& setup : mail_setups())
        add_method(client, setup.name,
                   [&setup](py::object self, const py::args& positional, const py::kwargs& named) {
                       // Positional values get their names from setup.arguments and win over a
                       // named one. With arguments a and b, (1, b=2) gives a=1, b=2. More values
                       // than names make at() throw.
                       ValueMap arguments = from_python(named).as_map();
                       for (std::size_t i = 0; i < positional.size(); ++i)
                           arguments[setup.arguments.at(i)] = from_python(positional[i]);
                       setup(py::cast<EmailClient&>(self), std::move(arguments));
                       // The same Python object goes back, so setups can be chained.
                       return self;
                   });
}

void bind_client(py::module_& module)
{
    using Folder = std::optional<FolderPath>;
    py::class_<EmailClient, Client> client(module, "EmailClient",
                                           "Reads and sends mail for a scenario. Deprecated.");
    // __enter__ returns the client itself, so "with EmailClient() as client" binds that object.
    // __exit__ closes it and returns None, which lets an exception from the block go on. The root
    // and inbox properties release the lock inside a lambda, while methods bound directly get
    // unlocked() for the same purpose. execute_query refuses None, since none(false) stops it
    // before the call.
    client.def(py::init(&EmailClient::create), py::arg("global_context") = py::none())
        .def("__enter__", [](py::object self) { return self; })
        .def("__exit__", [](EmailClient& client, const py::args&) { without_lock([&] { client.close(); }); })
        .def("close", &EmailClient::close, unlocked(), "Forgets both sides, which can be set up again.")
        .def_property_readonly("imap_is_initialized", &EmailClient::imap_is_initialized)
        .def_property_readonly("smtp_is_initialized", &EmailClient::smtp_is_initialized)
        .def_property_readonly("smtp_email", &EmailClient::smtp_email)
        .def_property_readonly(
            "root", [](EmailClient& client) { return without_lock([&] { return client.root(); }); })
        .def_property_readonly(
            "inbox", [](EmailClient& client) { return without_lock([&] { return client.inbox(); }); })
        .def("list_folders_raw", &EmailClient::list_folders_raw, unlocked())
        .def("get_current_folder", &EmailClient::get_current_folder, unlocked())
        .def("set_current_folder", &EmailClient::set_current_folder, py::arg("path"), unlocked())
        .def("folder_exists", &EmailClient::folder_exists, py::arg("path"), unlocked())
        .def("create_folder", &EmailClient::create_folder, py::arg("path"), unlocked())
        .def("delete_folder", &EmailClient::delete_folder, py::arg("path"), unlocked())
        .def("all", &EmailClient::all, py::arg("folder") = py::none(), py::arg("limit") = py::none(),
             py::arg("seen") = py::none(),
             "The mails of a folder, newest first; without one, of the current folder.")
        .def(
            "query",
            [](EmailClient& client, const py::args& positional, const Folder& folder, Limit limit,
               const py::kwargs& criteria) {
                // folder and limit follow *args and so must be given by name; positional values
                // all count as criteria. Without a folder the runtime gets an empty FolderPath.
                return client.query(known_criteria_in(positional, criteria), folder.value_or(FolderPath()),
                                    limit);
            },
            py::arg("folder") = py::none(), py::arg("limit") = py::none(), CRITERIA_DOC)
        .def(
            "execute_query",
            [](EmailClient& client, std::shared_ptr<IMAPQuery> query) { return client.execute_query(query); },
            py::arg("query").none(false))
        .def("copy_mail", &EmailClient::copy_mail, py::arg("mail"), py::arg("destination_dir"),
             py::arg("working_dir") = py::none(), unlocked())
        .def("move_mail", &EmailClient::move_mail, py::arg("mail"), py::arg("destination_dir"),
             py::arg("working_dir") = py::none(), unlocked())
        .def("mail_set_seen", &EmailClient::mail_set_seen, py::arg("mail"), py::arg("seen"),
             py::arg("working_dir") = py::none(), unlocked())
        .def("mail_delete", &EmailClient::mail_delete, py::arg("mail"), py::arg("working_dir") = py::none(),
             unlocked())
        .def(
            "send_mail",
            [](EmailClient& client, const Mailboxes& recipients, const std::string& subject,
               const std::string& message, const std::optional<std::vector<AttachmentSource>>& attachments,
               const Mailboxes& cc, const Mailboxes& bcc, const std::optional<IMAPMessage>& reply_msg,
               const std::optional<std::string>& sender_email, bool message_as_html) {
                // unlocked() covers the whole lambda, so it must stay free of Python objects;
                // pybind11 has converted the arguments before. The mail replied to is copied into
                // an EmailMessage of its own, and without one the pointer is null. Without a
                // sender the text is empty.
                client.send_mail(
                    {.recipients = recipients,
                     .subject = subject,
                     .message = message,
                     .attachments = attachments.value_or(std::vector<AttachmentSource>()),
                     .cc = cc,
                     .bcc = bcc,
                     .reply_msg = reply_msg ? std::make_shared<EmailMessage>(*reply_msg) : nullptr,
                     .message_as_html = message_as_html},
                    sender_email.value_or(""));
            },
            py::arg("recipients"), py::arg("subject"), py::arg("message"),
            py::arg("attachments") = py::none(), py::arg("cc") = py::none(), py::arg("bcc") = py::none(),
            py::arg("reply_msg") = py::none(), py::arg("sender_email") = py::none(),
            py::arg("message_as_html") = false, unlocked());
    bind_setups(client);
}

void bind_mail_parameters(py::module_& module)
{
    // The type is local to this function, so code elsewhere cannot name it. No constructor is
    // bound, and scripts get one through create_and_validate.
    struct MailParameters
    {
        std::string message_id;
        FolderPath destination_dir, working_dir;
    };
    py::class_<MailParameters>(module, "MailParameters",
                               "The id and the folder of a mail, however a script names it.")
        .def_readonly("message_id", &MailParameters::message_id)
        .def_readonly("destination_dir", &MailParameters::destination_dir)
        .def_readonly("working_dir", &MailParameters::working_dir)
        .def_static(
            "create_and_validate",
            [](const MailReference& message, const std::optional<FolderPath>& working_dir,
               const std::optional<FolderPath>& destination_dir) {
                // A missing destination becomes an empty path. The working folder is settled by
                // folder_or, which knows the reference and gets working_dir as the other source.
                return MailParameters{message.id, destination_dir.value_or(FolderPath()),
                                      message.folder_or(working_dir)};
            },
            py::arg("message"), py::arg("working_dir") = py::none(), py::arg("destination_dir") = py::none());
}

}

void bind_email_client(py::module_& module)
{
    // pybind11 writes a signature when a method is bound and uses the Python name of a class that
    // is known by then, so messages are bound before their sequence and the client.
    bind_query(module);
    bind_path(module);
    bind_message(module);
    bind_sequence<IMAPMessage>(module, "IMAPMessages");
    bind_client(module);
    bind_mail_parameters(module);
}

}
