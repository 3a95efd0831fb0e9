#include "cli/program/commands.h"

namespace tarvik::cli {

namespace {

Command mail_test(const std::string& name, const std::string& kind)
{
    return {
        .name = name,
        .help = "Test basic_auth " + kind + " email server with all possible configurations.",
        .options = {
            {.names = "--host", .help = "The host of the " + kind + " server", .is_required = true},
            {.names = "--username", .help = "The username of the " + kind + " server", .is_required = true},
            {.names = "--password",
             .takes = Takes::SECRET,
             .help = "The password of the " + kind + " server",
             .is_required = true},
            {.names = "--port",
             .takes = Takes::INTEGER,
             .help = "Additional port of the " + kind + " server to test"}}};
}

Command rdp_test()
{
    return {
        .name = "rdp",
        .help = "Test connectivity to RDP server.",
        .options = {
            {.names = "--host", .help = "The host of the RDP server", .is_required = true},
            {.names = "--username", .help = "The username of the RDP server", .is_required = true},
            {.names = "--password",
             .takes = Takes::SECRET,
             .help = "The password of the RDP server",
             .is_required = true},
            {.names = "--domain", .help = "The domain of the RDP server"},
            {.names = "--port", .takes = Takes::INTEGER, .help = "Additional port of the RDP server to test"},
            {.names = "--shared-folder", .takes = Takes::FOLDER, .help = "Path to the shared folder"},
            {.names = "--gt-host", .help = "The host of the gateway server"},
            {.names = "--gt-username", .help = "The username of the gateway server"},
            {.names = "--gt-password", .takes = Takes::SECRET, .help = "The password of the gateway server"},
            {.names = "--gt-domain", .help = "The domain of the gateway server"},
            {.names = "--gt-port", .takes = Takes::INTEGER, .help = "The port of the gateway server"},
            {.names = "--disable-unicode",
             .takes = Takes::NOTHING,
             .help = "Disable Unicode keyboard inputs"},
            {.names = "--extra",
             .help = "Extra options to pass to the RDP client, compatible with xfreerdp",
             .is_repeatable = true},
        }};
}

}

Command test_connection_commands()
{
    return {.name = "test-connection",
            .help = "Find out which settings of a mail server or a remote desktop work.",
            .commands = {mail_test("imap", "IMAP"), mail_test("smtp", "SMTP"), rdp_test()}};
}

}
