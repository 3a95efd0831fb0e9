#pragma once

#include "tarvik/http/url.h"

#include <string>
#include <vector>

namespace tarvik {

// Where Microsoft Graph answers. Tests set a server of their own.
const std::string& graph_root();
void set_graph_root(std::string url);

// The address of a resource: GraphPath() / "me" / "mailFolders" / id
class GraphPath
{
public:
    explicit GraphPath(const std::vector<std::string>& parts = {});

    GraphPath operator/(const std::string& part) const; // may hold any sign
    GraphPath with(UrlParameters query) const;

    std::string url() const;

private:
    std::string path_; // encoded
    UrlParameters query_;
};

}
