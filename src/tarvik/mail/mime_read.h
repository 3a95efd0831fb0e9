#pragma once

#include "tarvik/mail/records.h"

#include <string_view>

namespace tarvik {

// Reads a mail in the form in which it travels. Of a damaged one it takes what there is. Mails inside it stay
// attachments. The id is "auto-uid", the path empty.
EmailMessage read_mail(std::string_view mime);

Address read_address(const std::string& header); // of a header with one mailbox

// The mail in an attachment; throws ValueError where there is none.
EmailMessage as_email_message(const EmailAttachment& attachment);

}
