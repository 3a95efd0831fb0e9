#include "bind.h"

#include "tarvik/mail/configs.h"
#include "tarvik/mail/mime_read.h"

#include <pybind11/eval.h>

namespace tarvik::python {

namespace {

py::bytes bytes_of(const Bytes& bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

Bytes from_bytes(const py::bytes& bytes)
{
    std::string_view content = bytes;
    return {content.begin(), content.end()};
}

py::object as_tuple(const Address& address)
{
    if (address.name.value_or("").empty())
        return py::str(address.address);
    return py::make_tuple(*address.name, address.address);
}

// The content of a file stands in no printed form and no JSON, so it is no field of the record; scripts see
// none of that.
void bind_attachment(py::module_& module)
{
    RecordClass<EmailAttachment> type(module);
    type.property(
            "content", [](EmailAttachment& file) { return bytes_of(file.payload); }, "The bytes of the file.")
        .property("content_maintype", &EmailAttachment::content_maintype)
        .property("content_subtype", &EmailAttachment::content_subtype)
        .def("__len__", [](EmailAttachment& file) { return file.size; })
        .def(
            "as_email_message", [](EmailAttachment& file) { return as_email_message(file); },
            "The mail in a message/rfc822 attachment.")
        .def("_set_payload",
             [](EmailAttachment& file, const py::bytes& content) { file.payload = from_bytes(content); })
        .def_static(
            "from_email_bytes",
            [](const py::bytes& data, const std::string& filename, const std::string& content_id) {
                return EmailAttachment::from_email_bytes(from_bytes(data), filename, content_id);
            },
            py::arg("data"), py::arg("filename"), py::arg("content_id") = "",
            "A mail as an attachment: <filename>.eml");
    for (const char* name : {"from_action_schema", "to_action_schema"}) // the older records are the same ones
        type.def_static(
            name, [](const py::object& attachment) { return attachment; }, py::arg("attachment"));

    py::object attachment = type.object(), read_fields = attachment.attr("__init__");
    attachment.attr("payload") =
        py::module_::import("builtins")
            .attr("property")(py::cpp_function([](const py::object& self) { return self.attr("content"); }),
                              attachment.attr("_set_payload"));
    add_method(attachment, "_construct",
               [read_fields](const py::object& self, const py::args& positional, const py::kwargs& named) {
                   static constexpr const char* NAMES[] = {
                       "filename", "content_type", "content_id", "content_disposition",
                       "size",     "payload",      "is_inline"};
                   py::dict fields(named);
                   for (std::size_t i = 0; i < std::min(positional.size(), std::size(NAMES)); ++i)
                       fields[NAMES[i]] = positional[i];
                   py::object payload = fields.attr("pop")("payload", py::none());
                   read_fields(self, **fields);
                   if (!payload.is_none())
                       self.attr("_set_payload")(payload);
               });
    // pybind11 takes a compiled __init__ for one of its own classes.
    attachment.attr("__init__") = py::eval("lambda self, *args, **fields: self._construct(*args, **fields)");
    accept_underscored_names(attachment);
}

void bind_mails(py::module_& module)
{
    RecordClass<Address>(module)
        .def("__str__",
             [](Address& address) { return address.full.empty() ? address.address : address.full; })
        .def(
            "as_tuple", [](Address& address) { return as_tuple(address); },
            "How the address is given to whoever sends: with the name, where there is one.");
    bind_records<EmailRecipients, EmailFolder>(module);
    bind_attachment(module);
    RecordClass<EmailMessage>(module)
        .property("uuid", &EmailMessage::uuid)
        .property("recipient", &EmailMessage::recipient, "The first one.")
        .def(
            "as_file_attachment",
            [](EmailMessage& mail, const std::string& name) { return as_file_attachment(mail, name); },
            py::arg("attachment_name"), "The mail, written anew, as an attachment for another one.");
}

// What create_mime_email makes; it looks like the messages of the standard library as far as scripts need
// that.
void bind_outgoing_mail(py::module_& module)
{
    py::class_<OutgoingMail>(module, "OutgoingMail", "A mail that is ready to be sent.")
        .def("as_bytes", [](const OutgoingMail& mail) { return py::bytes(mail.mime()); })
        .def("as_string", &OutgoingMail::mime)
        .def("__str__", &OutgoingMail::mime);
    module.def(
        "create_mime_email",
        [](const Mailboxes& recipients, const std::string& subject, const std::string& message,
           const std::string& from_fullname, std::optional<std::vector<AttachmentSource>> attachments,
           const Mailboxes& cc, const Mailboxes& bcc, std::shared_ptr<EmailMessage> reply_msg,
           bool message_as_html, std::optional<DateTime> datetime_sent) {
            return create_mime_email({recipients, subject, message, from_fullname,
                                      attachments.value_or(std::vector<AttachmentSource>()), cc, bcc,
                                      reply_msg, message_as_html, datetime_sent});
        },
        py::arg("recipients"), py::arg("subject"), py::arg("message"), py::arg("from_fullname"),
        py::arg("attachments") = py::none(), py::arg("cc") = py::none(), py::arg("bcc") = py::none(),
        py::arg("reply_msg") = py::none(), py::arg("message_as_html") = false,
        py::arg("datetime_sent") = py::none(), "The mail, and whom the server shall deliver it to.");
    module.def(
        "normalize_filename",
        [](const std::optional<std::string>& name) { return normalize_filename(name.value_or("")); },
        py::arg("filename"), "A name that any system takes for a file.");
}

}

void accept_underscored_names(const py::object& type)
{
    type.attr("__init__") = py::eval(
        "lambda construct: lambda self, *args, **fields: construct("
        "self, *args, **{name.lstrip('_'): fields[name] for name in fields})")(type.attr("__init__"));
}

void bind_mail_records(py::module_& module)
{
    bind_mails(module);
    bind_outgoing_mail(module);
    bind_records<IMAPBaseConfig, SMTPBaseConfig, IMAPBasicConfig, SMTPBasicConfig, OutlookPublicConfig,
                 IMAPOutlookOAuth2PublicConfig, SMTPOutlookOAuth2PublicConfig,
                 IMAPOutlookOAuth2ConfidentialConfig, SMTPOutlookOAuth2ConfidentialConfig, ExchangeOAuth2Base,
                 ExchangeOAuth2Config, ExchangeOAuth2LegacyConfig, ExchangeOAuth2AuthorizationCodeConfig,
                 ExchangeO365InteractiveConfig, IMAPExchangelibConfig, SMTPExchangelibConfig>(module);
}

}
