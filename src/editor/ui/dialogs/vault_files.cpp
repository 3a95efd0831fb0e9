/*
 * Asks what is needed to export or import a vault file, then does the work on the task's
 * background. If the user backs out before `begun`, neither function calls back. After it, an
 * export ends in `then` or `failed`. An import can take several rounds: its job fails for want of
 * the right passphrase, the failure callback asks for one, and import_file() starts again. This
 * goes on until the import succeeds, the user gives up or another error comes.
 */
#include "editor/ui/dialogs/vault_files.h"

#include "editor/core/texts/translation.h"
#include "editor/core/vault/protected_text.h"
#include "editor/ui/support/questions.h"

namespace tarvik::editor {

namespace {

using Path = std::filesystem::path;

constexpr const char* FILES = "Vault files (*.vault);;All files (*)";

// Thrown in the import job when a passphrase is asked for and none was typed yet; import_file()
// tells it from other failures by its type.
struct PassphraseNeeded
{
};

std::optional<std::string> ask_passphrase(QWidget* parent, const QString& title, const QString& label)
{
    // Nothing means that the user cancelled; an empty passphrase is still an answer, which callers
    // judge themselves.
    const auto typed = questions().password(parent, title, label);
    return typed ? std::optional(typed->toStdString()) : std::nullopt;
}

// Twice, because nobody sees what was typed.
std::optional<std::string> ask_new_passphrase(QWidget* parent)
{
    const QString title = T("VaultDialog", "Export Vault");
    QString label = T("VaultDialog", "Passphrase that opens the file:");
    // The label carries the reason for asking again, so no separate message is needed.
    while (true) {
        const auto first = ask_passphrase(parent, title, label);
        if (!first)
            return {};
        if (first->empty()) {
            label = T("VaultDialog", "Type in a passphrase. It opens the file:");
            continue;
        }
        const auto second = ask_passphrase(parent, title, T("VaultDialog", "The same passphrase again:"));
        // Covers two ends at once: a cancelled second question returns nothing, a match returns
        // the passphrase. "abc" followed by "abd" starts over with both questions.
        if (!second || second == first)
            return second;
        label = T("VaultDialog", "The two passphrases were different. Passphrase that opens the file:");
    }
}

// Only the file tells whether it has a passphrase, and whether it was the right one.
void import_file(const VaultFileTask& task, const Path& file, const std::optional<std::string>& passphrase,
                 const std::function<void(NewKeys)>& then)
{
    // Captures copies, because import_file() has returned by the time the job fails. `begun` is
    // not called again for a new round, as the window is still locked; giving up calls `then` with
    // nothing so that it can unlock.
    auto ask_again = [=](const QString& label) {
        const auto typed = ask_passphrase(task.parent, T("VaultDialog", "Import Vault"), label);
        if (typed)
            import_file(task, file, typed, then);
        else
            then({});
    };
    task.background.run(
        [vault = task.vault, file, passphrase] {
            // The passphrase is handed over as a function, so a first round without one fails only
            // if it is really asked for.
            return vault->import_from_file(
                file, [&] { return passphrase ? *passphrase : throw PassphraseNeeded(); });
        },
        then,
        [=](std::exception_ptr failure) {
            // An exception_ptr does not show its type, so it is thrown again to sort the failures.
            try {
                std::rethrow_exception(failure);
            } catch (const PassphraseNeeded&) {
                ask_again(T("VaultDialog", "Passphrase of the file:"));
            } catch (const WrongPassphraseError& error) {
                ask_again(QString::fromUtf8(error.what()));
            } catch (...) {
                task.failed(failure);
            }
        });
}

}

void export_vault(const VaultFileTask& task, const std::string& scenario_id, std::function<void()> then)
{
    const Question warning{
        .title = T("VaultDialog", "Security Warning"),
        .text =
            T("VaultDialog", "The exported file will contain all secret values, protected by a passphrase. "
                             "Whoever knows the passphrase can read them.\n\nDo not share this file publicly "
                             "or commit it to version control."),
        .buttons = QMessageBox::Ok | QMessageBox::Cancel,
        .icon = QMessageBox::Warning};
    if (questions().ask(task.parent, warning) != QMessageBox::Ok)
        return;
    const auto file = file_to_write(
        task.parent,
        {.title = T("VaultDialog", "Export Vault"), .proposal = {}, .filter = FILES, .suffix = "vault"});
    if (!file)
        return;
    const auto passphrase = ask_new_passphrase(task.parent);
    if (!passphrase)
        return;
    // Only now are the questions answered, so the earlier returns leave the window as it was.
    task.begun();
    task.background.run([vault = task.vault, scenario_id, file = *file,
                         passphrase = *passphrase] { vault->export_to_file(scenario_id, file, passphrase); },
                        then, task.failed);
}

void import_vault(const VaultFileTask& task, std::function<void(NewKeys)> then)
{
    const auto file = questions().file_to_open(
        task.parent, {.title = T("VaultDialog", "Import Vault"), .proposal = {}, .filter = FILES});
    if (!file)
        return;
    task.begun();
    // The first round goes without a passphrase.
    import_file(task, *file, {}, then);
}

}
