#include "bind.h"

#include "tarvik/mail/basic.h"
#include "tarvik/mail/ews/exchange_client.h"
#include "tarvik/mail/graph/outlook_client.h"

namespace tarvik::python {

namespace {

using Metrics = std::shared_ptr<MetricsStorage>;

// The configuration of one side; the errors name the type of what is none.
template <class Config>
Config config_from(const py::object& config, const char* side)
{
    Config read;
    Problems problems;
    if (record_in(config))
        codec<Config>().read(from_python(config), static_cast<void*>(&read), problems);
    if (!record_in(config) || !problems.empty())
        throw TypeError(std::string("Unsupported ") + side +
                        " config type: " + py::cast<std::string>(py::str(py::type::of(config))));
    return read;
}

// In a with block the connection is open, and is closed behind it.
template <class Client, class Class>
void bind_connection(Class& type)
{
    type.def("open", &Client::open, unlocked(), "Connects and signs in.")
        .def("close", &Client::close, unlocked())
        .def("set_retry_enabled", &Client::set_retry_enabled, py::arg("enabled"),
             "Whether a connection that fails is tried again, for two minutes.")
        .def("__enter__",
             [](py::object self) {
                 auto& client = py::cast<Client&>(self);
                 without_lock([&] { client.open(); });
                 return self;
             })
        .def("__exit__", [](Client& client, const py::args&) { without_lock([&] { client.close(); }); });
}

void bind_imap_client(py::module_& module)
{
    py::class_<IMAPClient, std::shared_ptr<IMAPClient>> type(
        module, "IMAPClient", "Reads and tidies one mailbox, whatever its server speaks.");
    bind_connection<IMAPClient>(type);
    type.def(
            "__call__",
            [](py::object self, const std::optional<FolderPath>& folder) {
                auto& client = py::cast<IMAPClient&>(self);
                if (folder)
                    without_lock([&] { client.set_current_folder(*folder); });
                return self;
            },
            py::arg("folder") = py::none(), "Goes to a folder: with client(\"Done\"): ...")
        .def_property_readonly(
            "server",
            [](py::object self) {
                if (!py::cast<IMAPClient&>(self).is_open())
                    throw RuntimeError("IMAP connection error");
                return self;
            },
            "What a with block gets: the client, as long as it is connected.")
        .def_property(
            "current_folder",
            [](IMAPClient& client) { return without_lock([&] { return client.current_folder(); }); },
            [](IMAPClient& client, const FolderPath& folder) {
                without_lock([&] { client.set_current_folder(folder); });
            })
        .def("list_folders_row", &IMAPClient::list_folders_row, unlocked(), "Every folder of the mailbox.")
        .def("folder_exists", &IMAPClient::folder_exists, py::arg("path"), unlocked())
        .def("create_folder", &IMAPClient::create_folder, py::arg("path"), unlocked())
        .def("delete_folder", &IMAPClient::delete_folder, py::arg("path"), unlocked())
        .def("fetch", &IMAPClient::fetch, py::arg("folder") = py::none(), py::arg("limit") = py::none(),
             py::arg("seen") = py::none(), py::keep_alive<0, 1>(),
             "The mails of a folder, newest first. A mail counts as read when it is handed out.")
        .def(
            "execute_query",
            [](IMAPClient& client, std::shared_ptr<IMAPQuery> query) { return client.execute_query(query); },
            py::arg("query").none(false), py::keep_alive<0, 1>())
        .def("copy", &IMAPClient::copy, py::arg("mail_id"), py::arg("destination"), py::arg("working_dir"),
             unlocked())
        .def("move", &IMAPClient::move, py::arg("mail_id"), py::arg("destination"), py::arg("working_dir"),
             unlocked())
        .def("set_seen", &IMAPClient::set_seen, py::arg("mail_id"), py::arg("seen"), py::arg("working_dir"),
             unlocked())
        .def("delete", &IMAPClient::delete_mail, py::arg("mail_id"), py::arg("working_dir"), unlocked());
}

void bind_smtp_client(py::module_& module)
{
    py::class_<SMTPClient, std::shared_ptr<SMTPClient>> type(
        module, "SMTPClient", "Sends mails from one account, whatever its server speaks.");
    bind_connection<SMTPClient>(type);
    type.def_property_readonly("username", &SMTPClient::username)
        .def_property_readonly("email", &SMTPClient::email, "The address to send as.")
        .def("get_fullname", &SMTPClient::get_fullname, py::arg("email") = py::none(),
             "The sender as the header of a mail names it.")
        .def("send_mail", &SMTPClient::send_mail, py::arg("from_address"), py::arg("to_addresses"),
             py::arg("mime_msg"), unlocked(), "Sends what create_mime_email made.");
}

template <class Client, class Base, class Config>
void bind_client(py::module_& module, const char* name, const char* doc)
{
    py::class_<Client, Base, std::shared_ptr<Client>>(module, name, doc)
        .def(py::init<Config, Metrics>(), py::arg("config"), py::arg("metrics") = py::none());
}

}

void bind_mail_clients(py::module_& module)
{
    bind_sequence<EmailMessage>(module, "EmailMessages");
    bind_imap_client(module);
    bind_smtp_client(module);
    bind_client<IMAPBasic, IMAPClient, IMAPBasicConfig>(module, "IMAPBasic",
                                                        "Reads the mail of an IMAP server.");
    bind_client<SMTPBasic, SMTPClient, SMTPBasicConfig>(module, "SMTPBasic", "Sends over an SMTP server.");
    bind_client<IMAPOutlookOAuth2Public, IMAPClient, IMAPOutlookOAuth2PublicConfig>(
        module, "IMAPOutlookOAuth2Public", "Reads mail at Microsoft, where a person has signed in.");
    bind_client<SMTPOutlookOAuth2Public, SMTPClient, SMTPOutlookOAuth2PublicConfig>(
        module, "SMTPOutlookOAuth2Public", "Sends mail at Microsoft, where a person has signed in.");
    bind_client<IMAPOutlookOAuth2Confidential, IMAPClient, IMAPOutlookOAuth2ConfidentialConfig>(
        module, "IMAPOutlookOAuth2Confidential", "Reads mail at Microsoft as an application.");
    bind_client<SMTPOutlookOAuth2Confidential, SMTPClient, SMTPOutlookOAuth2ConfidentialConfig>(
        module, "SMTPOutlookOAuth2Confidential", "Sends mail at Microsoft as an application.");
    bind_client<IMAPExchangelib, IMAPClient, IMAPExchangelibConfig>(module, "IMAPExchangelib",
                                                                    "Reads the mail of an Exchange server.");
    bind_client<SMTPExchangelib, SMTPClient, SMTPExchangelibConfig>(module, "SMTPExchangelib",
                                                                    "Sends mail over an Exchange server.");
    module.def("set_identity_root", &set_identity_root, py::arg("url"),
               "For tests: the server to sign in at in place of Microsoft's.");
    module.def("set_graph_root", &set_graph_root, py::arg("url"),
               "For tests: the server to ask in place of Microsoft's.");
    module.def(
        "create_imap_client",
        [](const py::object& config, const Metrics& metrics) {
            return create_imap_client(config_from<IMAPConfig>(config, "IMAP"), metrics);
        },
        py::arg("config"), py::arg("metrics") = py::none(),
        "The client that the account needs, not yet connected.");
    module.def(
        "create_smtp_client",
        [](const py::object& config, const Metrics& metrics) {
            return create_smtp_client(config_from<SMTPConfig>(config, "SMTP"), metrics);
        },
        py::arg("config"), py::arg("metrics") = py::none(),
        "The client that the account needs, not yet connected.");
    module.def("email_chronological_sort_key", &email_chronological_sort_key, py::arg("message"));
}

}
