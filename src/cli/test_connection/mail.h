#pragma once

#include "cli/kit/arguments.h"
#include "tarvik/mail/configs.h"

// Tries every sensible way to sign in to a mail server, and tells of each whether it works.
namespace tarvik::cli {

std::vector<IMAPBasicConfig> imap_cases(std::optional<int> extra_port);
std::vector<SMTPBasicConfig> smtp_cases(std::optional<int> extra_port);

void test_imap(const Arguments& arguments);
void test_smtp(const Arguments& arguments);

// The usual port, then the one given.
std::vector<std::optional<int>> ports_to_test(std::optional<int> extra_port);
std::string port_text(std::optional<int> port);

}
