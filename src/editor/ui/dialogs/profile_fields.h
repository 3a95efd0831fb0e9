#pragma once

#include "editor/core/session/profile.h"

class QLineEdit;
class Ui_CreateRobotDialogWProfiles;

namespace tarvik::editor {

// The right half of the dialog "Open Environment": a profile as the user sees and changes it. The fields of
// each kind of robot keep what they hold while another kind is chosen.
class ProfileFields
{
public:
    explicit ProfileFields(Ui_CreateRobotDialogWProfiles& fields);

    void show(const RunProfile& profile);
    RunProfile read() const; // throws ValueError: what is missing

private:
    void set_up_displays();
    void set_up_shared_folder();
    void hide_rare_fields();

    void show_kind(const DesktopProfile& profile);
    void show_kind(const WebProfile& profile);
    void show_kind(const RDPProfile& profile);
    std::string read_name() const;
    DesktopProfile read_desktop() const;
    WebProfile read_web() const;
    RDPProfile read_rdp() const;

    Ui_CreateRobotDialogWProfiles& fields_;
    // The one shown last, with what has no field to see it in. A new one has what users expect; with less
    // than 32 bits for a colour, thin letters can't be read.
    RDPProfile remote_{.enable_auto_reconnect = true, .enable_unicode = true, .extra_options = {"/bpp:32"}};
};

}
