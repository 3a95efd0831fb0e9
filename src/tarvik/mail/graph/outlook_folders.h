#pragma once

#include "tarvik/mail/folder_path.h"
#include "tarvik/mail/graph/graph_path.h"
#include "tarvik/mail/graph/graph_session.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

constexpr const char* OUTLOOK_FOLDER_SEPARATOR = "/";

struct OutlookFolder
{
    std::string id;
    std::vector<std::string> names; // from the top-level folder down
    int children_count = 0;

    std::string name() const;
};

// The folders of one mailbox. Callers name them by id, by a name that Outlook knows in every language
// ("inbox"), by the name of a top-level folder, or by a path of names. What was found is remembered; what was
// not is looked for anew.
class OutlookFolders
{
public:
    OutlookFolders(GraphSession& session, GraphPath owner) : session_(session), owner_(std::move(owner)) {}

    const std::string& current() const; // its id; throws RuntimeError while there is none
    void set_current(const FolderPath& folder) { current_ = id_of(folder); }

    std::string id_of(const FolderPath& folder); // throws RuntimeError when there is no such folder
    bool exists(const FolderPath& folder) { return find(folder).has_value(); }
    std::vector<OutlookFolder> list(); // each before those inside it
    void create(const FolderPath& folder);
    void remove(const FolderPath& folder);

private:
    std::optional<OutlookFolder> find(const FolderPath& folder);
    std::optional<OutlookFolder> walk(const std::vector<std::string>& names);
    std::optional<OutlookFolder> find_first(const std::string& name);
    const std::vector<OutlookFolder>& children_of(const OutlookFolder& parent);
    std::optional<OutlookFolder> child_of(const OutlookFolder& parent, const std::string& name);
    void add_all_below(const OutlookFolder& parent, std::vector<OutlookFolder>& all);
    void forget();

    GraphSession& session_;
    const GraphPath owner_;
    std::string current_;
    std::map<std::string, OutlookFolder> by_name_;               // by id, and by the names that Outlook knows
    std::map<std::string, std::vector<OutlookFolder>> children_; // by the parent's id; of the top level by ""
};

}
