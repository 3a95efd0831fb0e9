#pragma once

#include "tarvik/base/errors.h"

namespace tarvik {

// What can go wrong between here and a mail server, so that users can be told what to look at.
TARVIK_ERROR(MailConnectionError, public virtual ConnectionError);
TARVIK_ERROR(MailTimeoutError, public virtual MailConnectionError, public virtual TimeoutError);
TARVIK_ERROR(MailServerNotFoundError, public virtual MailConnectionError); // nobody knows its name
TARVIK_ERROR(MailServerRefusedError, public virtual MailConnectionError);  // nobody listens at the port
TARVIK_ERROR(MailDisconnectedError, public virtual MailConnectionError);   // the server hung up
TARVIK_ERROR(MailTlsError, public virtual MailConnectionError);
TARVIK_ERROR(MailCertificateError,
             public virtual MailTlsError); // nobody whom the machine trusts vouches for it

TARVIK_ERROR(ImapProtocolError, public virtual TarvikException);  // what came is no IMAP
TARVIK_ERROR(ImapRefusedError, public virtual ImapProtocolError); // the server said no
TARVIK_ERROR(ImapNoFolderError, public virtual ImapRefusedError); // because it has no such folder

TARVIK_ERROR(SmtpError, public virtual TarvikException, public virtual OSError);
TARVIK_ERROR(SmtpAuthError, public virtual SmtpError);    // wrong name, password or token
TARVIK_ERROR(SmtpConnectError, public virtual SmtpError); // the server does not want to talk
TARVIK_ERROR(SmtpDisconnectedError, public virtual SmtpError);

}
