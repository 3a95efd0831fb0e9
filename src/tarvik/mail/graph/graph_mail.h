#pragma once

#include "tarvik/mail/graph/graph_path.h"
#include "tarvik/mail/graph/graph_session.h"
#include "tarvik/mail/records.h"

#include <optional>

namespace tarvik {

// A mail as Microsoft Graph describes it. Its attachments are fetched from below the messages of its folder;
// one that is itself an attachment stands in no folder, and has only those that came with it.
EmailMessage mail_from_graph(const Value& mail, GraphSession& session,
                             const std::optional<GraphPath>& messages);

}
