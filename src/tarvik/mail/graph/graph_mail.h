#pragma once

#include "tarvik/mail/graph/graph_path.h"
#include "tarvik/mail/graph/graph_session.h"
#include "tarvik/mail/records.h"

namespace tarvik {

// A mail as Microsoft Graph describes it. Its attachments are fetched from below the messages of its folder.
EmailMessage mail_from_graph(const Value& mail, GraphSession& session, const GraphPath& messages);

}
