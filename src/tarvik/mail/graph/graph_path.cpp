#include "tarvik/mail/graph/graph_path.h"

#include <utility>

namespace tarvik {

namespace {

std::string& root()
{
    static std::string root = "https://graph.microsoft.com";
    return root;
}

}

const std::string& graph_root()
{
    return root();
}

void set_graph_root(std::string url)
{
    root() = std::move(url);
}

GraphPath::GraphPath(const std::vector<std::string>& parts)
{
    for (const std::string& part : parts)
        path_ += "/" + url_encoded(part);
}

GraphPath GraphPath::operator/(const std::string& part) const
{
    GraphPath path = *this;
    path.path_ += "/" + url_encoded(part);
    return path;
}

GraphPath GraphPath::with(UrlParameters query) const
{
    GraphPath path = *this;
    path.query_ = std::move(query);
    return path;
}

std::string GraphPath::url() const
{
    return with_query(graph_root() + "/v1.0" + path_, query_);
}

}
