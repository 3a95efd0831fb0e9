/*
 * Works the vault dialogs through keyboard, buttons and prepared answers, against a vault whose
 * credentials live in memory. The fixture stores a password and an email account; open() then
 * shows a dialog on them, counts its change signals and waits until it is ready. Work in the
 * dialogs may outlast the click that starts it, so tests wait for enabled buttons or vanished
 * editors before they look at the vault. Answers to message boxes and prompts have to be queued
 * before the action that asks for them.
 */
#include "editor/ui/dialogs/vault_dialog.h"

#include "editor/ui/dialogs/missing_vault_keys_dialog.h"
#include "editor/ui/widgets/secret_field.h"
#include "support/memory_credentials.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QTest>

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;

constexpr const char* ID = "0c5ba95c-29a5-4bd5-9ea8-3d4ae33b9b37";

class VaultDialogTest : public testing::Test
{
protected:
    VaultDialogTest()
    {
        vault->set_secret("bank", "hunter2");
        // Stored with its own entry type, which the export and import test expects to get back.
        vault->set_secret("work",
                          R"({"imap": {"kind": "basic", "server": "mail.example.com", "password": "p"}})",
                          EMAIL_ACCOUNT_ENTRY);
    }

    std::unique_ptr<VaultDialog> open()
    {
        auto dialog = std::make_unique<VaultDialog>(vault, ID);
        // Connected before the dialog is shown, so no signal is missed. The dialog is also the
        // context, which ends the connection when it is destroyed.
        QObject::connect(dialog.get(), &VaultDialog::secrets_changed, dialog.get(), [this] { ++changes; });
        dialog->show();
        EXPECT_TRUE(is_ready(*dialog));
        return dialog;
    }
    // An enabled add button is the sign that the dialog has finished its work.
    static bool is_ready(const VaultDialog& dialog)
    {
        return shows([&] { return dialog.add_button->isEnabled(); });
    }
    static SecretDialog& editor_of(const VaultDialog& dialog)
    {
        SecretDialog* found = nullptr;
        EXPECT_TRUE(shows([&] { return (found = dialog.findChild<SecretDialog*>()) != nullptr; }));
        return *found;
    }
    // Waits until the editor is no longer a child of the dialog, so hiding it isn't enough, and
    // then until the dialog itself is ready again.
    static bool is_closed(const VaultDialog& dialog)
    {
        return shows([&] { return !dialog.findChild<SecretDialog*>(); }) && is_ready(dialog);
    }
    // Keys go to whatever has the focus at that moment. Tests therefore activate the window and
    // wait for the right widget first.
    static void type(const QString& text) { QTest::keyClicks(QApplication::focusWidget(), text); }
    static void press(Qt::Key key) { QTest::keyClick(QApplication::focusWidget(), key); }

    // Shared with the vault, so that a test can make the store unreachable while a dialog is open.
    // It has to be declared before the vault, which is built from it.
    std::shared_ptr<MemoryCredentials> credentials = std::make_shared<MemoryCredentials>();
    std::shared_ptr<VaultManager> vault = std::make_shared<VaultManager>(credentials, "tarvik:test");
    TemporaryFolder folder;
    Answers answers;
    int changes = 0;
};

TEST_F(VaultDialogTest, WorksByKeyboardAlone)
{
    auto dialog = open();
    take_picture(*dialog, "vault");
    ASSERT_EQ(dialog->table_widget->rowCount(), 2);
    dialog->activateWindow();
    ASSERT_TRUE(shows([&] { return dialog->table_widget->hasFocus(); }));
    press(Qt::Key_Return);
    SecretDialog& secret = editor_of(*dialog);
    take_picture(secret, "vault-password");
    // Without this wait the text could go to the table or be lost while the editor is still
    // opening.
    ASSERT_TRUE(shows([&] { return qobject_cast<QLineEdit*>(QApplication::focusWidget()) != nullptr; }));
    type("new one");
    press(Qt::Key_Return);
    EXPECT_TRUE(is_closed(*dialog));
    EXPECT_EQ(vault->get_secret("bank")->plain_text(), "new one");
    EXPECT_EQ(changes, 1);

    // The focus has to be back in the table, or Delete would not reach the row.
    dialog->activateWindow();
    ASSERT_TRUE(shows([&] { return dialog->table_widget->hasFocus(); }));
    answers.buttons = {QMessageBox::Yes};
    press(Qt::Key_Delete);
    EXPECT_TRUE(is_ready(*dialog));
    EXPECT_THAT(vault->export_keys(), ElementsAre("work"));
}

TEST_F(VaultDialogTest, KeepsWhatWasTypedUntilItIsStored)
{
    auto dialog = open();
    dialog->add_button->click();
    SecretDialog& secret = editor_of(*dialog);
    // Goes to the account fields and back before the line edits are looked up, so the pointers
    // below belong to the password form.
    secret.findChild<QComboBox*>()->setCurrentIndex(1);
    take_picture(secret, "vault-account");
    secret.findChild<QComboBox*>()->setCurrentIndex(0);
    auto* key = secret.findChild<QLineEdit*>();
    QLineEdit* password = secret.findChild<SecretField*>()->line();
    // Tries to save and waits until Ok is enabled again. It touches the editor after accept(), so
    // it suits attempts that are expected to fail and leave the editor open.
    auto save_as = [&](const char* name) {
        key->setText(name);
        secret.accept();
        shows(
            [&] { return secret.findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Ok)->isEnabled(); });
    };
    save_as("mail"); // without a password
    password->setText(" 12 ");
    save_as("a,b");
    save_as("__tarvik_vault_keys__");
    // The name exists, so the dialog asks before overwriting. No agreement is queued, and "bank"
    // still holds "hunter2" below.
    save_as("bank");
    EXPECT_THAT(answers.asked,
                ElementsAre("Invalid Input", "Restricted Key", "Restricted Key", "Confirm Overwrite"));
    credentials->is_reachable = false;
    save_as("mail");
    take_picture(secret, "vault-locked");
    EXPECT_TRUE(secret.isVisible());
    EXPECT_EQ(password->text(), " 12 ");
    EXPECT_EQ(password->echoMode(), QLineEdit::Password);
    credentials->is_reachable = true;
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(vault->get_secret("bank")->plain_text(), "hunter2");

    // Blanks around the key are cut off, those in the password are kept: " mail " is stored as
    // "mail", but " 12 " stays as typed.
    key->setText(" mail ");
    secret.accept();
    EXPECT_TRUE(is_closed(*dialog));
    EXPECT_EQ(vault->get_secret("mail")->plain_text(), " 12 ");
}

TEST_F(VaultDialogTest, MovesSecretsInProtectedFiles)
{
    auto dialog = open();
    const auto file = folder.path() / "mine.vault";
    answers.buttons = {QMessageBox::Ok};
    // Answers are used in order: the path, an empty password, a pair that differs, and a pair that
    // matches. The path ends in .json, yet the export is expected under .vault.
    answers.texts = {
        QString::fromStdString((folder.path() / "mine.json").string()), "", "one", "two", "one", "one"};
    dialog->export_button->click();
    EXPECT_TRUE(is_ready(*dialog));
    ASSERT_TRUE(exists(file));
    EXPECT_THAT(read_file(file), testing::Not(testing::HasSubstr("hunter2")));

    // One secret is changed and the other removed, so the import has to overwrite as well as
    // create.
    vault->set_secret("bank", "changed");
    vault->delete_secret("work");
    answers.texts = {QString::fromStdString(file.string()), "wrong", "one"};
    dialog->import_button->click();
    // Two secrets come back, but the change is announced once.
    EXPECT_TRUE(shows([&] { return changes == 1; }) && is_ready(*dialog));
    EXPECT_EQ(vault->get_secret("bank")->plain_text(), "hunter2");
    EXPECT_EQ(vault->get_entry_type("work"), EMAIL_ACCOUNT_ENTRY);

    answers.texts = {"/nowhere"};
    dialog->import_button->click();
    EXPECT_TRUE(is_ready(*dialog));
    take_picture(*dialog, "vault-failure");
    EXPECT_EQ(changes, 1);
}

TEST_F(VaultDialogTest, MakesMissingKeys)
{
    // "bank" exists already and "shop" doesn't, so the checks below tell making a missing key from
    // overwriting a present one.
    auto* dialog = new MissingVaultKeysDialog({"bank", "shop"}, vault, ID);
    int changes = 0;
    QObject::connect(dialog, &MissingVaultKeysDialog::vault_changed, dialog, [&] { ++changes; });
    dialog->show();
    take_picture(*dialog, "missing_vault_keys");
    dialog->findChildren<QPushButton*>().at(1)->click();
    VaultDialog* entries = nullptr;
    ASSERT_TRUE(shows([&] { return (entries = dialog->findChild<VaultDialog*>()) != nullptr; }));
    EXPECT_TRUE(is_ready(*entries));
    // Closing the vault dialog also ends the dialog that opened it, with Accepted.
    entries->close_button->click();
    EXPECT_TRUE(shows([&] { return !dialog->isVisible(); }));
    EXPECT_EQ(dialog->result(), QDialog::Accepted);
    EXPECT_THAT(vault->export_keys(), ElementsAre("bank", "shop", "work"));
    EXPECT_EQ(vault->get_secret("bank")->plain_text(), "hunter2");
    EXPECT_GE(changes, 1);
    delete dialog;
}

}
}
