/*
 * Runs one scenario of mail blocks twice, first directly through ActionContext and then as the
 * Python script that generate_code makes of it, and expects the same effects on the test mail
 * servers. Both passes share the block tree and the Vault. Each has a Mailbox with a user of its
 * own, whose constructor delivers the mails and writes the account into the Vault. A Mailbox
 * therefore has to exist before its pass looks up a secret.
 */
#include "editor/core/export/generation_context.h"
#include "editor/core/run/action_context.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/secret_store.h"
#include "support/mail_servers.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;

namespace {

// The account "work" of the vault.
struct Vault : SecretStore
{
    // JSON with an "imap" and an "smtp" half. Each new Mailbox overwrites it, so "work" means the
    // mailbox that was made last.
    std::string account;

    std::optional<Secret> secret(const std::string& key) const override
    {
        return key == "work" ? std::optional(Secret(account)) : std::nullopt;
    }
    void keep(const std::string&, const Secret&) override {}
};

struct NoQuestions : RunControl
{
    // Answers with null at once, so a run doesn't wait for a user.
    Value ask(const std::string&, const Value&) override { return nullptr; }
};

BlockPtr block(const std::string& module, const std::string& name,
               const std::vector<std::pair<std::string, Value>>& texts = {},
               std::vector<BlockPtr> children = {})
{
    // The texts become parameter values here. The type has to be known, as the result of the
    // search is dereferenced unchecked.
    ParameterValues values;
    for (const auto& [parameter, value] : texts)
        values.set(parameter, wrap_value(value));
    return Block::create(*find_block_type({"tarvik_editor.actions." + module, name}), values,
                         std::move(children));
}

BlockPtr mail_block(const std::string& name, std::vector<std::pair<std::string, Value>> texts)
{
    // The vault knows the key without quotes: the text is an expression, and its value is the
    // string work.
    texts.emplace_back("account", "'work'");
    return block("email_v2", name, texts);
}

// With a mailbox of its own.
class Mailbox
{
public:
    Mailbox(Vault& vault, std::string user) : user_(std::move(user))
    {
        // Archive gets a mail too, so that there is one to extract and delete.
        for (const char* folder : {"INBOX", "Archive"})
            servers().deliver(user_, "From: jan@example.com\r\nSubject: Invoice\r\n\r\nTo pay.\r\n", folder);
        vault.account = to_json(ValueMap{{"imap", half("imap")}, {"smtp", half("smtp")}});
    }

    std::size_t count(const std::string& folder) const { return servers().mails(user_, folder).size(); }
    std::string flags() const { return servers().mails(user_, "INBOX").at(0).flags; }
    // The list of sent mails belongs to the servers and not to a mailbox. Taking it empties it, so
    // the second pass finds just its own three.
    static std::vector<std::string> take_sent() // to whom
    {
        std::vector<std::string> sent;
        for (const Value& mail : servers().take_sent())
            sent.push_back(printed(mail["to"]));
        return sent;
    }
    // create_client refers to these two by name, which keeps the password out of the blocks.
    PyRef variables() const
    {
        return dict_of({{Value("user"), Value(user_)}, {Value("password"), Value("secret")}});
    }

private:
    static MailServers& servers() { return MailServers::running(); }
    ValueMap half(const char* server) const
    {
        return {{"kind", "basic"},   {"server", "localhost"}, {"port", servers().port(server)},
                {"username", user_}, {"password", "secret"},  {"unencrypted", true},
                {"starttls", false}};
    }

    const std::string user_;
};

// With a client in a variable.
BlockPtr create_client(const std::string& server)
{
    // The index depends on the order of the choices in the parameter: 3 is taken for IMAP and 0
    // for SMTP.
    ParameterValue client(*email_client_parameter("", "").choices[server == "imap" ? 3 : 0].type);
    for (const auto& [field, value] : std::vector<std::pair<std::string, ParameterValue>>{
             {"server", wrap_value("localhost")},
             {"port", wrap_value(MailServers::running().port(server))},
             {"username", values::variable("user")},
             {"password", values::variable("password")},
             {"starttls", wrap_value(false)},
             {"unencrypted", wrap_value(true)}})
        client.fields().set(field, value);
    BlockPtr create = block("message", "CreateEmailClientAction");
    create->set("email_client", client);
    return create;
}

BlockPtr delete_extracted()
{
    BlockPtr remove = block("message", "DeleteEmail", {{"source_folder", "Archive"}});
    // Reads the first row of what ExtractEmails found, so this block has to come after it.
    remove->set("email_uuid", values::variable("emails_data[0]['uuid']"));
    return remove;
}

}

TEST(MailBlocks, DoTheSameInARunAndAsAScript)
{
    need_python();
    Vault vault;
    set_current_secrets(&vault);
    // clang-format off
    BlockPtr root = block("block", "ActionBlock", {}, {
        mail_block("FetchEmails", {{"seen_status", "unseen"}}),
        mail_block("CopyEmail", {{"message", "emails[0]"}}),
        mail_block("SetEmailSeen", {{"message", "emails[0]"}}),
        mail_block("SendEmail", {{"recipients", "ann@example.com"}, {"subject", "Hi"}, {"message", "len(emails)"}}),
        mail_block("ForwardEmail", {{"recipients", "ann@example.com; bob@example.com"}, {"message", "emails[0]"}}),
        create_client("imap"),
        block("message", "ExtractEmails", {{"folder", "Archive"}}),
        delete_extracted(),
        create_client("smtp"),
        block("message", "SendEmail", {{"recipients", "bob@example.com"}, {"expression", "len(emails)"}}),
    });
    // clang-format on
    PyRef robot = PyRef::imported("tarvik", "create_static_robot").call();
    // Archive starts with one mail, CopyEmail adds one and DeleteEmail removes one: 1 + 1 - 1 = 1.
    // INBOX keeps its mail, which SetEmailSeen has marked. The recipients stand in the order of
    // the three sending blocks.
    const auto check = [](const Mailbox& mailbox) {
        EXPECT_EQ(mailbox.count("INBOX"), 1);
        EXPECT_EQ(mailbox.count("Archive"), 1) << "one came and one went";
        EXPECT_EQ(mailbox.flags(), "S");
        EXPECT_THAT(Mailbox::take_sent(),
                    ElementsAre("['ann@example.com']", "['ann@example.com', 'bob@example.com']",
                                "['bob@example.com']"));
    };

    Mailbox live(vault, "live");
    NoQuestions control;
    ActionContext context(robot, live.variables(), {.temporary_folder = "/tmp"}, control);
    context.start(*root);
    EXPECT_EQ(context.failures_summary(), "");
    check(live);

    Mailbox scripted(vault, "scripted");
    const std::string code = generate_code(*root, {});
    EXPECT_EQ(code.find("'secret'"), code.npos) << "no script holds a password";
    const TemporaryFolder server; // which has no password store
    // One line for each secret, made of its reference and its value. The reference names the
    // account, the half and the field, and find_secret resolves it with the account that the
    // second Mailbox has just stored.
    std::string secrets;
    for (const std::string reference : {"work#imap.password", "work#smtp.password"})
        secrets += reference + ": " + find_secret(reference)->plain_text() + "\n";
    write_file(server.path() / "secrets", secrets, FileAccess::owner_only);
    // Points the Python module at this file, before the script runs and asks for its secrets.
    PyRef::imported("builtins", "setattr")
        .call({PyRef::imported("tarvik.modules.secrets"), Value("FILE"),
               PyRef::imported("pathlib", "Path").call({Value((server.path() / "secrets").string())})});
    // With a name other than "__main__", exec defines the functions without starting a main guard.
    // main is then called by hand with the robot and the variables.
    PyRef module = dict_of({{Value("__name__"), Value("scenario")}});
    PyRef::imported("builtins", "exec").call({Value(code), module});
    module[Value("main")].call({robot, scripted.variables()});
    check(scripted);
    // The vault is a local variable, so the global pointer to it has to be cleared before the test
    // ends.
    set_current_secrets(nullptr);
}
