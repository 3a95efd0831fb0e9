/*
 * Puts one marked text into many places that take a secret, lets it pass through saving, copying,
 * code generation and a run, and then searches for it in what came out. The helpers build blocks
 * that hold it in typed fields, vault entries and variables, and turn trees, blocks and logs into
 * plain text. The test collects these texts in a map by place and also searches the files below
 * one temporary folder, to which the settings, logs and saved files are directed. The
 * configuration file is the one place in which the search may find the mark.
 */
#include "editor/core/export/generation_context.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/project/project_manager.h"
#include "editor/core/run/action_executor.h"
#include "editor/core/session/profile_store.h"
#include "editor/core/settings/app_config.h"
#include "editor/core/values/email_client.h"
#include "editor/core/values/primitive.h"
#include "editor/core/vault/vault_manager.h"
#include "editor/ui/variables/variable_model.h"
#include "support/desktop_window.h"
#include "support/python.h"
#include "support/recording_handler.h"
#include "support/temporary_folder.h"
#include "support/virtual_desktop.h"
#include "tarvik/run/global_context.h"

#include <QEventLoop>

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The same text for each secret, so that one search finds it wherever it came from.
const std::string MARK = "Hunter2Mark";

using Values = std::vector<std::pair<std::string, ParameterValue>>;

// Runs whatever failed before it.
BlockPtr block(const std::string& module, const std::string& name, const Values& values)
{
    ParameterValues set;
    set.set("enable_execution", wrap_value("Run Always"));
    for (const auto& [parameter, value] : values)
        set.set(parameter, value);
    return Block::create(*find_block_type({"tarvik_editor.actions." + module, name}), std::move(set));
}

ParameterValue hidden()
{
    return values::hidden_text(Secret(MARK));
}

// Every kind of client with every field that may be typed hidden, so that none is forgotten.
std::vector<BlockPtr> mail_clients()
{
    std::vector<BlockPtr> blocks;
    for (const Parameter& kind : email_client_parameter("", "").choices) {
        ParameterValue client(*kind.type);
        // The hint is looked at first, so that a text field that may be hidden gets the mark. The
        // other text fields get the local address, which keeps a connection on this machine.
        for (const Parameter& field : kind.type->fields())
            if (field.hints.contains("can_be_secret"))
                client.fields().set(field.name, hidden());
            else if (field.type == &values::text())
                client.fields().set(field.name, wrap_value("127.0.0.1"));
        blocks.push_back(block("message", "CreateEmailClientAction", {{"email_client", client}}));
    }
    return blocks;
}

// Nobody listens at the port, so those that need a server fail with their secrets in hand.
std::vector<BlockPtr> blocks_with_secrets()
{
    const ParameterValue entry(values::vault_entry(), "pin"), hi = wrap_value("Hi"),
                                                              here = wrap_value("127.0.0.1");
    // Here the secret is a whole address, with the mark as its path.
    const ParameterValue address = values::hidden_text(Secret("http://127.0.0.1:9/" + MARK));
    std::vector<BlockPtr> blocks = mail_clients();
    // The order matters: one ConstantAction puts the vault entry into the variable pin, and the
    // next one reads it. Its int() fails, since the mark is no number, and Python's error would
    // quote the text.
    const std::vector<BlockPtr> others{
        block("keyboard_actions", "TypeText", {{"text", hidden()}, {"wait", wrap_value(false)}}),
        block("keyboard_actions", "TypeText", {{"text", entry}, {"wait", wrap_value(false)}}),
        block("input_actions", "ConstantAction", {{"variable_name", wrap_value("pin")}, {"value", entry}}),
        block("input_actions", "ConstantAction",
              {{"variable_name", wrap_value("number")}, {"value", values::variable("int(str(pin))")}}),
        block("message", "SendTeamsMessage", {{"webhook_url", address}, {"message", hi}}),
        block("message", "SendSlackMessage",
              {{"slack_token", hidden()}, {"channel_id", hi}, {"message", hi}}),
        block("other", "ExecuteSQLAction",
              {{"driver", wrap_value("SQLite3")},
               {"server", here},
               {"username", hi},
               {"password", hidden()},
               {"database", wrap_value("/nowhere/x.db")},
               {"sql_query", wrap_value("SELECT 1")},
               {"variable_name", wrap_value("rows")}}),
    };
    blocks.insert(blocks.end(), others.begin(), others.end());
    return blocks;
}

std::string shown_by(const QAbstractItemModel& model, const QModelIndex& parent = {}, int depth = 0)
{
    std::string lines;
    // The walk ends after four levels and finds only rows that the model has already read.
    for (int row = 0; depth < 4 && row < model.rowCount(parent); ++row) {
        const QModelIndex index = model.index(row, 0, parent);
        lines += index.data().toString().toStdString() + "\n" + shown_by(model, index, depth + 1);
    }
    return lines;
}

std::string shown_when_opened(VariableModel& model)
{
    // A lambda has no name for itself inside its body, so it is handed in as an argument.
    auto open = [&](auto open, const QModelIndex& parent) -> void {
        if (model.canFetchMore(parent))
            model.fetchMore(parent);
        for (int row = 0; row < model.rowCount(parent); ++row)
            open(open, model.index(row, 0, parent));
    };
    // Children are read later than they are asked for, so each round can open a level that the one
    // before has only requested. Four rounds match the four levels of shown_by().
    for (int depth = 0; depth < 4; ++depth) {
        QEventLoop loop;
        QObject::connect(&model, &VariableModel::updated, &loop, &QEventLoop::quit);
        model.update_data();
        loop.exec();
        open(open, {});
    }
    return shown_by(model);
}

std::string shown_by(const Block& block)
{
    std::string lines = block.caption().toStdString() + "\n";
    // info() may throw, and its message is text to be searched as well, along with the lines
    // before it.
    try {
        for (const auto& [label, text] : block.info())
            lines += label + ": " + text + "\n";
    } catch (const std::exception& failure) {
        lines += failure.what();
    }
    return lines;
}

std::string all_of(const RecordingHandler& log)
{
    // The mark could also sit in the exception or the extra data, so the message alone is not
    // enough.
    std::string lines;
    for (const LogRecord& record : log.records())
        lines += record.message + "\n" + record.exception_text + "\n" + printed(record.extra) + "\n";
    return lines;
}

// The files below a folder that hold the mark, also in another name of theirs.
std::vector<std::string> files_with_the_mark(const std::filesystem::path& folder)
{
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().string().find(MARK) != std::string::npos ||
            (entry.is_regular_file() && read_file(entry.path()).find(MARK) != std::string::npos))
            files.push_back(entry.path().filename());
    return files;
}

}

TEST(MarkedSecret, StandsNowhereButInThePasswordStore)
{
    const TemporaryFolder folder;
    const auto home = folder.path() / "home", settings = folder.path() / "settings";
    // Both variables are set before Python and the objects below start, so that these find them.
    setenv("TARVIK__HOME_DIR", home.c_str(), 1);
    setenv("HTTPS_PROXY", "http://127.0.0.1:9", 1); // nothing leaves this machine
    need_python();
    // Listening starts before the first secret is stored, so that its records are caught too.
    RecordingHandler runtime_log, editor_log(get_editor_logger());
    std::map<std::string, std::string> seen; // what people and other programs get to see

    auto store = desktop_credential_store();
    ProjectManager manager(folder.path());
    auto vault = VaultManager::load(store, manager.project().scenario.id);
    set_current_secrets(vault.get());
    vault->set_secret("pin", MARK);
    // Joined, this reads {"imap": {"password": "Hunter2Mark"}}.
    vault->set_secret("work", R"({"imap": {"password": ")" + MARK + "\"}}", EMAIL_ACCOUNT_ENTRY);
    // Lies in the searched folder, so it must not hold the mark in readable form.
    vault->export_to_file("x", folder.path() / "my.vault", "open sesame");
    ProfileStore(folder.path() / "profiles", store)
        .save(RDPProfile{.name = "office",
                         .address = "x",
                         .username = "x",
                         .password = MARK,
                         .domain = ".",
                         .gateway_password = MARK},
              true);
    AppConfig config(settings);
    ConfigModel changed = config.data();
    // The one secret that is expected in a file at the end.
    changed.tarvik.credentials.api_key = MARK;
    config.update(changed);

    for (const BlockPtr& block : blocks_with_secrets())
        manager.scenario().root->add_child(block);
    manager.notify_changes();                                       // the recovery file
    // Without the recursive option just the files directly in the folder are copied. So the copy
    // doesn't run into itself, and it brings no second tarvik-config.yaml into the final list.
    std::filesystem::copy(folder.path(), folder.path() / "before"); // saving removes it
    manager.save_project_as(folder.path() / "a.json");
    Block& root = *manager.scenario().root;
    StoredWriter clipboard;
    const Value copied = root.write(clipboard);
    seen["clipboard"] = clipboard.document(copied);
    seen["script"] = generate_code(root, {});
    root.visit([&](Block& block) { seen["tree of blocks"] += shown_by(block); });

    {
        // This scope closes the session and the desktop before the logs are read, so what is
        // logged on the way out is searched too.
        VirtualDesktop desktop;
        DesktopWindow window;
        auto session = TarvikService::open(DesktopProfile{.name = "this desktop"});
        VariableDict variables;
        ActionExecutor run({manager.scenario().root}, session, variables.mapping(),
                           {.temporary_folder = folder.path(), .log_folder = folder.path()}, 0);
        QObject::connect(&run, &ActionExecutor::error, [&](const QString& summary, const QString& detail) {
            seen["message of the failed run"] = (summary + detail).toStdString();
        });
        QEventLoop loop;
        QObject::connect(&run, &ActionExecutor::finished, &loop, &QEventLoop::quit);
        run.start();
        loop.exec();
        VariableModel tree(variables.mapping());
        seen["tree of variables"] = shown_when_opened(tree);
        session->close();
        GlobalContext::clear();
    }
    seen["runtime's log"] = all_of(runtime_log);
    seen["editor's log"] = all_of(editor_log);

    // These two guard against a hollow success: had the run not failed or set no variable, the
    // texts would lack the mark for want of content.
    EXPECT_THAT(seen["message of the failed run"], HasSubstr("Send Teams Message"));
    EXPECT_THAT(seen["tree of variables"], HasSubstr("pin"));
    for (const auto& [where, text] : seen) {
        const std::size_t at = text.find(MARK);
        // The text after << is put together only on failure, when at is a real position. A mark at
        // 500 shows 300 to 699, one at 50 shows the text from its start.
        EXPECT_EQ(at, text.npos) << where << ": " << text.substr(at > 200 ? at - 200 : 0, 400);
    }
    EXPECT_THAT(files_with_the_mark(folder.path()), ElementsAre("tarvik-config.yaml"))
        << "where the runtime reads its key";
    // Compared as a whole, so a right for the group or for others fails the test.
    EXPECT_EQ(std::filesystem::status(settings / "tarvik-config.yaml").permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    // The vault was handed over as a bare pointer and its owner ends with the test, so the pointer
    // must be taken back first.
    set_current_secrets(nullptr);
}
