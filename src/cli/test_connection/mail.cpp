#include "cli/test_connection/mail.h"

#include "tarvik/base/printed.h"
#include "tarvik/logging/simple_logger.h"
#include "tarvik/mail/basic.h"

#include <fmt/format.h>

namespace tarvik::cli {

namespace {

constexpr int TIMEOUT = 5; // seconds

template <class Config>
std::vector<Config> on_all_ports(const std::vector<Config>& ways, std::optional<int> extra_port)
{
    std::vector<Config> cases;
    for (Config config : ways)
        for (std::optional<int> port : ports_to_test(extra_port)) {
            config.port = port;
            cases.push_back(config);
        }
    return cases;
}

std::string text_of(const IMAPBasicConfig& config)
{
    return fmt::format("[IMAP] tls={} unencrypted={} oauth2={}, no_verify={}, plain_login={}, port={}",
                       printed(config.starttls), printed(config.unencrypted), printed(config.oauth2),
                       printed(config.no_verify), printed(config.plain_login), port_text(config.port));
}

std::string text_of(const SMTPBasicConfig& config)
{
    return fmt::format("[SMTP] tls={} oauth2={}, no_verify={}, unencrypted={} port={}",
                       printed(config.starttls), printed(config.oauth2), printed(config.no_verify),
                       printed(config.unencrypted), port_text(config.port));
}

template <class Client, class Config>
void test(const std::vector<Config>& cases, const Arguments& arguments)
{
    Logger& log = get_simple_logger();
    for (Config config : cases) {
        config.server = arguments.text("host");
        config.username = arguments.text("username");
        config.password = arguments.text("password");
        config.timeout = TIMEOUT;
        log.info(text_of(config));
        try {
            Client client(config);
            client.set_retry_enabled(false);
            client.open();
            client.close();
            log.info("OK");
        } catch (const std::exception& error) {
            log.error(std::string("Failed: ") + error.what());
        }
    }
}

}

std::vector<std::optional<int>> ports_to_test(std::optional<int> extra_port)
{
    return extra_port.value_or(0) ? std::vector<std::optional<int>>{{}, extra_port}
                                  : std::vector<std::optional<int>>{{}};
}

std::string port_text(std::optional<int> port)
{
    return port ? std::to_string(*port) : "default";
}

std::vector<IMAPBasicConfig> imap_cases(std::optional<int> extra_port)
{
    std::vector<IMAPBasicConfig> ways;
    for (bool starttls : {false, true})
        for (bool unencrypted : {false, true})
            for (bool oauth2 : {false, true})
                for (bool no_verify : {false, true})
                    for (bool plain_login : {false, true})
                        if (!(starttls && unencrypted) && !(oauth2 && plain_login)) {
                            IMAPBasicConfig& way = ways.emplace_back();
                            way.starttls = starttls;
                            way.unencrypted = unencrypted;
                            way.oauth2 = oauth2;
                            way.no_verify = no_verify;
                            way.plain_login = plain_login;
                        }
    return on_all_ports(ways, extra_port);
}

std::vector<SMTPBasicConfig> smtp_cases(std::optional<int> extra_port)
{
    std::vector<SMTPBasicConfig> ways;
    for (bool starttls : {false, true})
        for (bool oauth2 : {false, true})
            for (bool no_verify : {false, true})
                for (bool unencrypted : {false, true})
                    if (!(starttls && unencrypted)) {
                        SMTPBasicConfig& way = ways.emplace_back();
                        way.starttls = starttls;
                        way.oauth2 = oauth2;
                        way.no_verify = no_verify;
                        way.unencrypted = unencrypted;
                    }
    return on_all_ports(ways, extra_port);
}

void test_imap(const Arguments& arguments)
{
    test<IMAPBasic>(imap_cases(arguments.integer("port")), arguments);
}

void test_smtp(const Arguments& arguments)
{
    test<SMTPBasic>(smtp_cases(arguments.integer("port")), arguments);
}

}
