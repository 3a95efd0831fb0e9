#pragma once

#include "tarvik/mail/records.h"

#include <string>

namespace tarvik {

std::string html_of(const std::string& plain_text);

// The earlier mail, as it stands below a reply.
std::string plain_quote(const EmailMessage& mail);
std::string html_quote(const EmailMessage& mail);

}
