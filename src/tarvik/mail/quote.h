#pragma once

#include "tarvik/mail/records.h"

#include <string>

namespace tarvik {

// The earlier mail, as it stands below a reply.
std::string plain_quote(const EmailMessage& mail);
std::string html_quote(const EmailMessage& mail);

}
