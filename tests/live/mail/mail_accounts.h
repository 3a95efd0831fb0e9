#pragma once

#include "support/mail_servers.h"
#include "tarvik/mail/basic.h"
#include "tarvik/mail/mime_read.h"

namespace tarvik {

inline MailServers& servers()
{
    return MailServers::running();
}

inline IMAPBasicConfig reading(const std::string& user, const std::string& server = "imap")
{
    IMAPBasicConfig config;
    config.server = "localhost";
    config.username = user;
    config.password = "secret";
    config.port = servers().port(server);
    config.unencrypted = true;
    config.timeout = 20;
    return config;
}

inline SMTPBasicConfig sending(const std::string& server = "smtp")
{
    SMTPBasicConfig config;
    config.server = "localhost";
    config.username = "ann";
    config.password = "secret";
    config.port = servers().port(server);
    config.starttls = server == "smtp_starttls";
    config.unencrypted = server == "smtp";
    config.timeout = 20;
    return config;
}

}
