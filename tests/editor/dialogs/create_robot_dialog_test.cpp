/*
 * Works the dialog in which a user picks a saved profile or fills in the fields, and which emits
 * the profile to connect to. The fixture saves a desktop, a web and an RDP profile in a temporary
 * folder; a test opens the dialog, waits until its list can be used, and then acts on fields,
 * buttons and menus. Emitted profiles gather in one vector. Questions are met by scripted answers,
 * which have to be set before the step that asks, and passwords go to a store in memory that can
 * be made unreachable.
 */
#include "editor/ui/dialogs/create_robot_dialog.h"

#include "editor/core/session/tarvik_service.h"
#include "support/memory_credentials.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"

#include <QAbstractButton>
#include <QMenu>
#include <QToolButton>

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing::ElementsAre;

class OpenEnvironment : public testing::Test
{
protected:
    OpenEnvironment()
    {
        profiles.save(DesktopProfile{.name = "Office"}, false);
        profiles.save(WebProfile{.name = "Shop", .additional_options = {"--lang=de", "--incognito"}}, false);
        // Payroll has a gateway but no passwords, which makes the dialog ask for two. The flag and
        // the extra option are there to see whether they come through a connection unchanged, the
        // option with its blank as one entry.
        profiles.save(RDPProfile{.name = "Payroll",
                                 .address = "192.0.2.7",
                                 .username = "ann",
                                 .domain = "corp",
                                 .gateway_address = "gate",
                                 .enable_unicode = true,
                                 .extra_options = {"/drive:a b"}},
                      false);
    }

    // The signal is connected before the dialog is shown, so no emitted profile is missed. The
    // dialog is returned only after its list has become usable, because tests pick rows at once.
    std::unique_ptr<CreateRobotDialog> open()
    {
        auto dialog = std::make_unique<CreateRobotDialog>(profiles);
        QObject::connect(dialog.get(), &CreateRobotDialog::create_robot, dialog.get(),
                         [this](const RunProfile& profile) { connected.push_back(profile); });
        dialog->show();
        EXPECT_TRUE(shows([&] { return is_ready(*dialog); }));
        return dialog;
    }
    // The list is disabled while the dialog is busy with the profiles. Saving and the entries of
    // the context menu are therefore also followed by a wait for this.
    static bool is_ready(const CreateRobotDialog& dialog) { return dialog.saved_profiles->isEnabled(); }
    static std::vector<std::string> names(const CreateRobotDialog& dialog)
    {
        std::vector<std::string> names;
        for (int row = 0; row < dialog.saved_profiles->count(); ++row)
            names.push_back(dialog.saved_profiles->item(row)->text().toStdString());
        return names;
    }

    TemporaryFolder folder;
    std::shared_ptr<MemoryCredentials> credentials = std::make_shared<MemoryCredentials>();
    // Needs the folder and the credentials in its initialiser, so both have to be declared above
    // it.
    ProfileStore profiles{folder.path(), credentials};
    std::vector<RunProfile> connected;
    Answers answers;
};

TEST_F(OpenEnvironment, ConnectsToWhatIsInTheFields)
{
    auto dialog = open();
    // The other tests count on this order when they choose rows: 0 is Office, 1 is Payroll and 2
    // is Shop.
    EXPECT_THAT(names(*dialog), ElementsAre("Office", "Payroll", "Shop"));
    take_picture(*dialog, "open_environment-desktop");

    dialog->robot_type_combo_box->setCurrentText("RDP");
    // A profile that can't be used is refused: nothing is emitted and the dialog stays open.
    dialog->accept();
    EXPECT_TRUE(connected.empty()) << "there is no address";
    EXPECT_TRUE(dialog->isVisible());
    take_picture(*dialog, "open_environment-rdp");

    dialog->saved_profiles->setCurrentRow(2);
    EXPECT_EQ(dialog->robot_type_combo_box->currentText(), "Web");
    // A name of blanks is refused, while a cleared field is accepted further down and gives the
    // name "undefined".
    dialog->profile_name_line_edit->setText("  ");
    dialog->accept();
    EXPECT_TRUE(connected.empty()) << "there is no name";
    dialog->profile_name_line_edit->clear();
    // The blank in front and the double blank must not turn into empty options: exactly two come
    // out.
    dialog->web_chrome_settings_line_edit->setText(" --lang=cs  --incognito");
    take_picture(*dialog, "open_environment-web");
    dialog->accept();
    const auto& shop = std::get<WebProfile>(connected.at(0));
    EXPECT_EQ(shop.name, "undefined");
    EXPECT_THAT(shop.additional_options, ElementsAre("--lang=cs", "--incognito"));
    EXPECT_FALSE(dialog->isVisible());
}

TEST_F(OpenEnvironment, ComesAgainWithWhatFailed)
{
    // The saved profile differs from the typed one in address and password, so that the end of the
    // test can tell which of them was used and which was stored.
    profiles.save(RDPProfile{.name = "Bank", .address = "192.0.2.8", .password = "s3cret"}, true);
    auto dialog = open();
    const RDPProfile typed{.name = "Bank", .address = "192.0.2.9", .username = "ann", .password = "typed"};
    dialog->show_again(typed,
                       std::make_exception_ptr(RDPConnectionError("portal:3389 refused the connection")));
    const auto& problem = *dialog->findChild<QLabel*>("problem");
    EXPECT_THAT(problem.text().toStdString(), testing::HasSubstr("portal:3389 refused the connection"));
    EXPECT_EQ(dialog->rdp_password_line_edit->text(), "typed");
    // Finds the button by its text, also while it is hidden. It has to exist at each call, since
    // the result of the search is dereferenced at once.
    const auto trust = [&] {
        const auto buttons = dialog->buttonBox->buttons();
        return *std::ranges::find(buttons, "Trust this certificate", &QAbstractButton::text);
    };
    EXPECT_FALSE(trust()->isVisible());

    // This error names a fingerprint, so the dialog explains it in words of its own and offers the
    // button. The refused connection above gives no such choice.
    dialog->show_again(
        typed, std::make_exception_ptr(RDPConnectionError(
                   "The certificate of portal is unknown: fingerprint a1:b2. If it is the right one, give "
                   "the robot the extra option /cert:fingerprint:sha256:a1:b2, or /cert:tofu.")));
    EXPECT_THAT(problem.text().toStdString(), testing::HasSubstr("Nobody vouches"));
    take_picture(*dialog, "open_environment-certificate");
    // Trusting connects again with the typed fields and adds the first option from the message,
    // without the comma that follows it there.
    trust()->click();
    ASSERT_TRUE(shows([&] { return !connected.empty(); }));
    const auto& profile = std::get<RDPProfile>(connected.at(0));
    EXPECT_EQ(profile.address, "192.0.2.9");
    EXPECT_THAT(profile.extra_options, ElementsAre("/cert:fingerprint:sha256:a1:b2"));
    // The option also goes into the stored profile, so the question doesn't come back, but the
    // address that was only typed does not.
    const auto saved = std::get<RDPProfile>(profiles.load(*profiles.find("Bank")));
    EXPECT_THAT(saved.extra_options, ElementsAre("/cert:fingerprint:sha256:a1:b2"));
    EXPECT_EQ(saved.password, "s3cret") << "what was typed only now is not saved";
    EXPECT_EQ(saved.address, "192.0.2.8");
}

TEST_F(OpenEnvironment, ProposesANameForTheSharedFolder)
{
    auto dialog = open();
    // The last part of the path is proposed as a placeholder only, so the field itself stays
    // unfilled.
    dialog->rdp_shared_folder_path_line_edit->setText("/home/ann/invoices");
    EXPECT_EQ(dialog->shared_folder_name_edit->placeholderText(), "invoices");
    dialog->saved_profiles->setCurrentRow(1); // which shares none
    EXPECT_EQ(dialog->shared_folder_name_edit->placeholderText(), "");
}

TEST_F(OpenEnvironment, AsksForPasswordsThatNobodyKeeps)
{
    auto dialog = open();
    auto double_click = [&] {
        // Emitting the signal selects nothing, unlike a real double click, so the row is made
        // current beforehand.
        Q_EMIT dialog->saved_profiles->itemDoubleClicked(dialog->saved_profiles->item(1));
    };
    dialog->saved_profiles->setCurrentRow(1);
    // One answer for two questions: the password gets it, the gateway password finds none left and
    // counts as refused, and so nothing is connected.
    answers.texts = {"hunter2"};
    double_click();
    EXPECT_THAT(answers.asked, ElementsAre("Input password", "Input gateway password"));
    EXPECT_TRUE(connected.empty()) << "the second question was refused";

    // Now there is an answer for each of the two questions, and the profile goes out.
    answers.texts = {"hunter2", ""};
    double_click();
    const auto& payroll = std::get<RDPProfile>(connected.at(0));
    EXPECT_EQ(payroll.password, "hunter2");
    EXPECT_EQ(payroll.extra_options, std::vector<std::string>{"/drive:a b"}) << "has no field";
    EXPECT_TRUE(payroll.enable_unicode);
}

TEST_F(OpenEnvironment, SavesProfiles)
{
    auto dialog = open();
    // Triggers an entry of the save menu by its position: 0 replaces the chosen profile after a
    // question and stores its password, 1 saves under the name in the field.
    auto save = [&](int way) {
        dialog->findChild<QMenu*>()->actions().at(way)->trigger();
        EXPECT_TRUE(shows([&] { return is_ready(*dialog); }));
    };
    dialog->saved_profiles->setCurrentRow(1);
    dialog->rdp_password_line_edit->setText("hunter2");
    // One answer for each of the three calls of save(0): the first is refused, the second is
    // confirmed but meets the locked password store, and the third succeeds.
    answers.buttons = {QMessageBox::No, QMessageBox::Yes, QMessageBox::Yes};
    save(0);
    EXPECT_TRUE(credentials->texts.empty()) << "refused to replace the profile";
    credentials->is_reachable = false;
    save(0);
    EXPECT_EQ(dialog->findChild<QLabel*>("problem")->text(), "The password store is locked");
    credentials->is_reachable = true;
    save(0);
    EXPECT_EQ(credentials->texts.size(), 1);

    dialog->profile_name_line_edit->setText(" New ");
    // Entry 1 must work without the password store. The name loses its blanks, and the typed
    // password stays in its field.
    credentials->is_reachable = false;
    save(1);
    EXPECT_THAT(names(*dialog), ElementsAre("New", "Office", "Payroll", "Shop"));
    EXPECT_EQ(dialog->rdp_password_line_edit->text(), "hunter2") << "to connect now";

    // A name that would lead out of the folder of the profiles is refused with a message, and the
    // list keeps its four entries.
    dialog->profile_name_line_edit->setText("../New");
    save(1);
    EXPECT_EQ(names(*dialog).size(), 4);
    EXPECT_TRUE(dialog->findChild<QLabel*>("problem")->isVisible());
}

TEST_F(OpenEnvironment, DuplicatesAndDeletesProfiles)
{
    // Gives two files whose profiles are both named Office, since the name shown comes from the
    // content and not from the file.
    std::filesystem::copy_file(folder.path() / "Office.json", folder.path() / "a.json");
    auto dialog = open();
    auto choose = [&](int row, int entry) {
        const QRect place = dialog->saved_profiles->visualItemRect(dialog->saved_profiles->item(row));
        // Asks for the context menu by signal at the middle of the row. The menu is then found as
        // the active popup, and it has to be open when the emit returns.
        Q_EMIT dialog->saved_profiles->customContextMenuRequested(place.center());
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        menu->actions().at(entry)->trigger();
        menu->close();
        EXPECT_TRUE(shows([&] { return is_ready(*dialog); }));
    };
    EXPECT_THAT(names(*dialog), ElementsAre("Office", "Payroll", "Shop", "Office"))
        << "in the order of their files";
    // Entry 1 duplicates. The second copy finds Office_copy taken and becomes Office_copy-1, which
    // is listed first because "-" sorts before the "." of the extension.
    choose(0, 1);
    choose(0, 1);
    EXPECT_THAT(names(*dialog),
                ElementsAre("Office", "Office_copy-1", "Office_copy", "Payroll", "Shop", "Office"));
    // Row 5 is the Office from a.json and entry 2 deletes. Without a scripted answer the question
    // counts as refused.
    choose(5, 2);
    EXPECT_EQ(names(*dialog).size(), 6) << "not confirmed";
    answers.buttons = {QMessageBox::Yes};
    choose(5, 2);
    // The file behind the row is deleted, not whichever profile has the same name: Office.json
    // stays.
    EXPECT_FALSE(std::filesystem::exists(folder.path() / "a.json"));
    EXPECT_TRUE(std::filesystem::exists(folder.path() / "Office.json"));
}

}
}
