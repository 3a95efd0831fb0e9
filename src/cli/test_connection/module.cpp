#include "cli/kit/module.h"
#include "cli/test_connection/mail.h"
#include "cli/test_connection/rdp.h"

using namespace tarvik::cli;

TARVIK_COMMANDS({"test-connection imap", test_imap}, {"test-connection smtp", test_smtp},
                {"test-connection rdp", test_rdp})
