#include "tarvik/mail/graph/outlook_folders.h"

#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"

#include <algorithm>
#include <set>

namespace tarvik {

namespace {

const std::set<std::string> KNOWN_NAMES{
    "archive",       "clutter",       "conflicts", "conversationhistory",
    "deleteditems",  "drafts",        "inbox",     "junkemail",
    "localfailures", "msgfolderroot", "outbox",    "recoverableitemsdeletions",
    "scheduled",     "searchfolders", "sentitems", "serverfailures",
    "syncissues",
};

const OutlookFolder TOP; // what stands above all others

OutlookFolder folder_from(const Value& answer, const OutlookFolder& parent)
{
    OutlookFolder folder{answer["id"].as_text(), parent.names};
    folder.names.push_back(answer["displayName"].as_text());
    if (answer["childFolderCount"].is_number())
        folder.children_count = static_cast<int>(answer["childFolderCount"].as_number());
    return folder;
}

RuntimeError missing(const FolderPath& folder)
{
    return RuntimeError("Folder with name '" + folder.text() + "' does not exist");
}

}

std::string OutlookFolder::name() const
{
    return join(names, OUTLOOK_FOLDER_SEPARATOR);
}

const std::string& OutlookFolders::current() const
{
    if (current_.empty())
        throw RuntimeError("Folder was not set yet");
    return current_;
}

std::string OutlookFolders::id_of(const FolderPath& folder)
{
    auto found = find(folder);
    if (!found)
        throw missing(folder);
    return found->id;
}

std::optional<OutlookFolder> OutlookFolders::find(const FolderPath& folder)
{
    std::vector<std::string> names = folder.parts(OUTLOOK_FOLDER_SEPARATOR);
    bool knew_something = !by_name_.empty() || !children_.empty();
    auto found = walk(names);
    if (found || !knew_something)
        return found;
    forget(); // it may have been made since
    return walk(names);
}

std::optional<OutlookFolder> OutlookFolders::walk(const std::vector<std::string>& names)
{
    std::optional<OutlookFolder> folder = names.empty() ? std::nullopt : find_first(names.front());
    for (std::size_t i = 1; folder && i < names.size(); ++i)
        folder = child_of(*folder, names[i]);
    return folder;
}

std::optional<OutlookFolder> OutlookFolders::find_first(const std::string& name)
{
    std::string known_name = KNOWN_NAMES.contains(ascii_lower(name)) ? ascii_lower(name) : name;
    if (auto found = by_name_.find(known_name); found != by_name_.end())
        return found->second;
    if (known_name == name)
        if (auto top_level = child_of(TOP, name))
            return top_level;
    auto answer = session_.find((owner_ / "mailFolders" / known_name).url());
    if (!answer)
        return {};
    OutlookFolder folder = folder_from(*answer, TOP);
    by_name_[known_name] = by_name_[folder.id] = folder;
    return folder;
}

const std::vector<OutlookFolder>& OutlookFolders::children_of(const OutlookFolder& parent)
{
    if (auto known = children_.find(parent.id); known != children_.end())
        return known->second;
    GraphPath path =
        parent.id.empty() ? owner_ / "mailFolders" : owner_ / "mailFolders" / parent.id / "childFolders";
    std::vector<OutlookFolder> children;
    for (const Value& entry : session_.chain_get(path.with({{"$top", "100"}}).url()))
        children.push_back(folder_from(entry, parent));
    for (const OutlookFolder& child : children)
        by_name_[child.id] = child;
    return children_[parent.id] = std::move(children);
}

std::optional<OutlookFolder> OutlookFolders::child_of(const OutlookFolder& parent, const std::string& name)
{
    if (parent.children_count == 0 && !parent.id.empty())
        return {};
    const std::vector<OutlookFolder>& children = children_of(parent);
    auto found = std::ranges::find_if(
        children, [&](const OutlookFolder& child) { return child.id == name || child.names.back() == name; });
    return found == children.end() ? std::nullopt : std::optional(*found);
}

std::vector<OutlookFolder> OutlookFolders::list()
{
    forget();
    std::vector<OutlookFolder> all;
    add_all_below(TOP, all);
    return all;
}

void OutlookFolders::add_all_below(const OutlookFolder& parent, std::vector<OutlookFolder>& all)
{
    for (const OutlookFolder& child : std::vector(children_of(parent))) {
        all.push_back(child);
        if (child.children_count > 0)
            add_all_below(child, all);
    }
}

void OutlookFolders::create(const FolderPath& folder)
{
    std::vector<std::string> names = folder.parts(OUTLOOK_FOLDER_SEPARATOR);
    if (names.empty())
        throw RuntimeError("Input imap-path is empty");
    std::string name = names.back();
    names.pop_back();
    GraphPath place = owner_ / "mailFolders";
    if (!names.empty())
        place = place / id_of({names, OUTLOOK_FOLDER_SEPARATOR}) / "childFolders";
    session_.act("POST", place.url(), to_json(ValueMap{{"displayName", name}}));
    forget();
}

void OutlookFolders::remove(const FolderPath& folder)
{
    session_.act("DELETE", (owner_ / "mailFolders" / id_of(folder)).url());
    forget();
}

void OutlookFolders::forget()
{
    by_name_.clear();
    children_.clear();
}

}
