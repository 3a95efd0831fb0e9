/*
 * Runs mail_servers.py as a child process and exchanges mail with it through files in a temporary
 * folder. The script reports its ports in ready.json; mailboxes lie under "mail" as Maildir
 * folders, and sent mails under "sent" as JSON files. Tests put mails into the mailboxes and read
 * them there directly, without a mail protocol. One instance serves the whole program, so
 * mailboxes and sent mails outlast a single test.
 */
#pragma once

#include "support/support_folder.h"
#include "support/temporary_folder.h"
#include "support/waiting.h"
#include "tarvik/base/files.h"
#include "tarvik/ipc/child_process.h"
#include "tarvik/record/json.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <vector>

namespace tarvik {

// dovecot and an SMTP server, see mail_servers.py. Their authority is one that this process trusts.
class MailServers
{
public:
    struct StoredMail
    {
        std::string flags; // "S" = seen
        std::string mime;
    };

    // The servers of the program. Tests take users of their own.
    static MailServers& running()
    {
        // Started by the first call and ended when the program exits. If the start throws, the
        // next call tries again.
        static MailServers servers;
        return servers;
    }

    int port(const std::string& server) const { return static_cast<int>(ports_[server].as_integer()); }

    // dovecot hangs up over a mail that is not as long as its name claims.
    void deliver(const std::string& user, const std::string& mime, const std::string& folder = "INBOX",
                 std::size_t claimed_size = 0)
    {
        auto path = path_of(user, folder);
        // The empty part stands for the mailbox folder itself, which needs the open permissions as
        // much as its three subfolders.
        for (const char* part : {"", "new", "cur", "tmp"}) {
            create_directories(path / part);
            permissions(path / part, std::filesystem::perms::all);
        }
        // The counter keeps names apart across all users: the first mail is 1700000000.test, the
        // second 1700000001.test.
        std::string name = std::to_string(1'700'000'000 + delivered_++) + ".test";
        if (claimed_size)
            name += ",S=" + std::to_string(claimed_size);
        write_file(path / "tmp" / name, mime, FileAccess::everyone, FileSync::later);
        permissions(path / "tmp" / name, std::filesystem::perms(0666));
        // A mail is written in "tmp" and then moved, as Maildir asks, so that a reader of "new"
        // never meets half a file.
        rename(path / "tmp" / name, path / "new" / name);
    }
    std::vector<StoredMail> mails(const std::string& user, const std::string& folder = "INBOX") const
    {
        std::vector<StoredMail> mails;
        for (const char* part : {"new", "cur"})
            if (auto path = path_of(user, folder) / part; exists(path))
                for (const auto& file : std::filesystem::directory_iterator(path)) {
                    std::string name = file.path().filename();
                    // The flags follow ":2,": a name ending in ".test:2,S" gives "S". A name
                    // without that mark gives no flags.
                    auto flags = name.find(":2,");
                    mails.push_back(
                        {flags == name.npos ? "" : name.substr(flags + 3), read_file(file.path())});
                }
        return mails;
    }

    // Each with from, to, user and mime.
    std::vector<Value> take_sent()
    {
        std::vector<std::filesystem::path> files;
        for (const auto& file : std::filesystem::directory_iterator(folder_.path() / "sent"))
            files.push_back(file.path());
        // A directory is listed in no certain order; sorting makes it that of the file names.
        std::ranges::sort(files);
        std::vector<Value> mails;
        for (const auto& file : files) {
            mails.push_back(parse_json(read_file(file)));
            // What was taken is gone, so the next call gives only mails sent since.
            remove(file);
        }
        return mails;
    }

private:
    MailServers()
        : program_({"/usr/bin/python3", {support_folder() / "mail_servers.py", folder_.path()}, "", -1})
    {
        auto ready = folder_.path() / "ready.json";
        // The wait also ends when the program dies, so the file is looked for once more to tell a
        // start from a failure.
        if (!comes_true([&] { return exists(ready) || !program_.is_running(); }) || !exists(ready))
            throw RuntimeError("The mail servers do not start: " + program_.ending());
        ports_ = parse_json(read_file(ready));
        // OpenSSL takes its default authorities from this variable. It holds for the whole process
        // and for children that inherit its environment.
        setenv("SSL_CERT_FILE", (folder_.path() / "authority.pem").c_str(), 1);
    }
    ~MailServers()
    {
        // The program has to end here, before the members go and the folder it works in is
        // removed.
        program_.terminate();
        program_.wait(20);
    }

    std::filesystem::path path_of(const std::string& user, const std::string& folder) const
    {
        // INBOX is the user's folder itself and others are dotted folders in it: "Sent" of user u1
        // is mail/u1/.Sent.
        auto path = folder_.path() / "mail" / user;
        return folder == "INBOX" ? path : path / ("." + folder);
    }

    // Declared before program_, whose arguments include this folder's path.
    const TemporaryFolder folder_;
    ChildProcess program_;
    Value ports_;
    int delivered_ = 0;
};

}
