/*
 * Runs the shadow server of FreeRDP as a child process on a free local port, with its users and
 * certificates in a temporary folder. A new password or certificate takes a restart, and the port
 * stays the same over it.
 */
#pragma once

#include "support/desktop_window.h"
#include "support/tcp_relay.h"
#include "support/virtual_desktop.h"
#include "tarvik/ipc/free_port.h"

#include <fmt/format.h>

namespace tarvik {

// The 0 keeps a level that is already set in the environment.
inline const bool FREERDP_IS_SILENT = setenv("WLOG_LEVEL", "OFF", 0) == 0; // it reads that once

// A remote desktop that shows a virtual one. The user "robot" has the password "pass word".
class ShadowServer
{
public:
    static constexpr const char* PASSWORD = "c573db50cf0f5969fb9aa57cfb20ed5d";

    ShadowServer()
    {
        set_password(PASSWORD);
        // Must come before start(), as the child inherits the environment. It holds for the whole
        // process, so two of these servers would disturb each other.
        setenv("XDG_CONFIG_HOME", folder_.path().c_str(), 1); // certificates, the server's and the known ones
        start();
    }
    ~ShadowServer()
    {
        end();
        unsetenv("XDG_CONFIG_HOME");
    }

    int port() const { return port_.number(); }
    void start()
    {
        program_ = std::make_unique<ChildProcess>(
            ProgramStart{"freerdp-shadow-cli",
                         {fmt::format("/port:{}", port()), "/bind-address:127.0.0.1", "/sec:nla",
                          fmt::format("/sam-file:{}", (folder_.path() / "users").string())}});
        // Also stops waiting when the program has ended, so a failed start is reported at once and
        // not after a minute.
        comes_true([this] { return connection_to(port()) || !program_->is_running(); });
        if (!program_->is_running())
            throw RuntimeError("The remote desktop did not start: " + program_->ending());
    }
    void end()
    {
        program_->kill();
        program_->wait(10);
    }

    void set_password(const std::string& hash) // for the next start
    {
        write_file(folder_.path() / "users", "robot:::" + hash + ":::\n");
    }
    void renew_certificate()
    {
        end();
        // Removed only while the server is down. The rest of the folder stays, so what clients
        // remember of the old certificate does too.
        std::filesystem::remove_all(folder_.path() / "freerdp/shadow");
        start();
    }

private:
    const TemporaryFolder folder_;
    const FreePort port_;
    std::unique_ptr<ChildProcess> program_;
};

}
