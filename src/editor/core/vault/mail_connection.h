#pragma once

#include "editor/core/values/mail_account.h"
#include "tarvik/record/value.h"

#include <QString>

#include <exception>

namespace tarvik::editor {

// Signs in to the server of one half of a mail account, as the vault keeps it, and sends nothing. Throws
// after ten seconds without an answer.
void test_mail_connection(MailHalf half, ValueMap fields);

// What a user can do about its failure.
QString friendly_connection_error(std::exception_ptr failure);

}
