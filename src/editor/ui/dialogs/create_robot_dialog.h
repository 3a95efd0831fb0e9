#pragma once

#include "ui_create_robot_with_profiles.h"

#include "editor/core/session/profile_store.h"
#include "editor/ui/dialogs/profile_fields.h"
#include "editor/ui/support/background.h"

#include <QDialog>

class QToolButton;

namespace tarvik::editor {

// "Open Environment": the robots that the user described, and the one to connect to.
class CreateRobotDialog : public QDialog, public Ui_CreateRobotDialogWProfiles
{
    Q_OBJECT

public:
    explicit CreateRobotDialog(ProfileStore profiles, QWidget* parent = nullptr);

    void accept() override; // connects to the robot in the fields

    // What could not be connected, and why.
    void show_again(const RunProfile& profile, std::exception_ptr problem);

Q_SIGNALS:
    void create_robot(const RunProfile& profile); // the user wants to connect to it

private:
    using Profile = RunProfile;

    void set_up_buttons();
    void set_up_list();
    void show_item_context_menu(const QPoint& place);

    bool is_listed(const std::string& name) const;
    void save_profile(bool with_passwords);
    void handle_item_connect(const Profile& profile);
    void handle_duplicate_profile(Profile profile);
    void handle_item_delete(const StoredProfile& profile);

    // Changes the stored profiles while the window goes on, and shows what they are then.
    void store(std::function<void(ProfileStore&)> change, const std::string& selected = {},
               std::function<void()> then = {});
    void show_storing(bool is_storing);
    void show_profiles(std::vector<StoredProfile> profiles, const std::string& selected);
    void show_problem(std::exception_ptr problem); // in the dialog, where the user can mend it
    void trust_certificate();

    ProfileStore store_;
    std::vector<StoredProfile> profiles_; // one for each row of the list
    std::optional<ProfileFields> fields_;
    QToolButton* save_button_;
    QLabel* problem_;
    QAbstractButton* trust_button_;
    std::string fingerprint_; // of the certificate that it trusts
    Background storing_;
};

}
