#include "tarvik/mail/errors.h"

#include "tarvik/base/error_registry.h"

namespace tarvik {

namespace {

const bool REGISTERED =
    register_errors<MailConnectionError, MailTimeoutError, MailServerNotFoundError, MailServerRefusedError,
                    MailDisconnectedError, MailTlsError, MailCertificateError, ImapProtocolError,
                    ImapRefusedError, ImapNoFolderError, SmtpError, SmtpAuthError, SmtpConnectError,
                    SmtpDisconnectedError>();

}

}
