#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/arguments.h"

namespace tarvik {

#define TARVIK_WINDOWS_LANGUAGES(X) X(ENGLISH, "en") X(CZECH, "cs") X(GERMAN, "de")
TARVIK_TEXT_ENUMERATION(WindowsLanguage, TARVIK_WINDOWS_LANGUAGES)

// Starts a program on a Windows machine by typing its command line into the Run dialog.
struct StartProcessUsingWindowsRun : BaseRobotAction<StartProcessUsingWindowsRun, "core.device_rdp">
{
    Required<MaybeSecret> name;
    std::optional<std::vector<MaybeSecret>> args; // joined by blanks and typed without quotes
    int timeout = 15;                             // seconds, for each dialog to appear and to disappear
    bool as_admin = false;
    bool use_likely_area = true; // looks for the dialog only where Windows opens it
    int sleep_time = 1;          // seconds after each input
    bool sensitive_data = false; // as when the name or an argument is a Secret: no log shows the command
    std::optional<WindowsLanguage> windows_language; // nothing = any of them

    void check() const; // throws ValueError for what cannot be typed there
    void execute(ServiceFactory& services) const;
    static const RecordType& record_type();

private:
    MaybeSecret command_line() const;
    void run(ServiceFactory& services) const;
};

}
