/*
 * Turns folder and mail operations into EWS requests in XML and reads the results out of the
 * answers. A folder path is first resolved to an id, name by name, and that id is put into the
 * actual request. Fetching takes two stages: the ids are listed page by page, then the whole mails
 * are read in small batches and parsed from MIME. Nothing is cached between calls, so paths are
 * resolved afresh, and text from outside is escaped before it enters a request.
 */
#include "tarvik/mail/ews/exchange_mailbox.h"

#include "tarvik/base/text.h"
#include "tarvik/logging/logger.h"
#include "tarvik/mail/mime_read.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <set>

namespace tarvik {

namespace {

// The largest page asked for when listing folders or mail ids. Entries are small here, unlike the
// whole mails below.
constexpr std::size_t FOUND_AT_ONCE = 500;
constexpr std::size_t READ_AT_ONCE = 10; // whole mails in one answer

// Must be in lower case, because folder_id lowers a name before looking it up here.
const std::set<std::string> KNOWN_FOLDERS{
    "calendar",  "contacts", "deleteditems", "drafts",        "inbox",     "journal",
    "junkemail", "notes",    "outbox",       "searchfolders", "sentitems", "tasks",
};

// Escapes the text but not the element name. Content that is already XML must not pass through
// here, or its tags would be escaped too.
std::string element(const char* name, std::string_view text)
{
    return fmt::format("<{0}>{1}</{0}>", name, xml_text(text));
}

std::string item_id(const std::string& id)
{
    return fmt::format("<t:ItemId Id=\"{}\"/>", xml_text(id));
}

// An empty list gives an empty string, so that a mail without copies carries no empty recipient
// element.
std::string mailboxes(const char* name, const std::vector<std::string>& addresses)
{
    std::string all;
    for (const std::string& address : addresses)
        all += "<t:Mailbox>" + element("t:EmailAddress", address) + "</t:Mailbox>";
    return all.empty() ? "" : fmt::format("<{0}>{1}</{0}>", name, all);
}

// Only an explicit "false" asks for another page. A missing RootFolder or attribute counts as the
// end, which keeps the paging loops from running on.
bool is_last(const XmlElement& message)
{
    auto page = message.find("RootFolder");
    return !page || page->attribute("IncludesLastItemInRange") != "false";
}

}

// The mailbox address is part of the id, so the folder belongs to the configured mailbox even if
// another account signs in. The name is inserted unescaped; callers pass fixed names or ones found
// in KNOWN_FOLDERS.
std::string ExchangeMailbox::known_folder(const std::string& name) const
{
    return fmt::format(
        "<t:DistinguishedFolderId Id=\"{}\"><t:Mailbox>{}</t:Mailbox></t:DistinguishedFolderId>", name,
        element("t:EmailAddress", service_.email_address()));
}

// Walks down the path with one search for each name, except a well-known first one.
// "Inbox/2024/Bills" starts at the known inbox and takes two searches, for "2024" and then for
// "Bills"; "Projects/Bills" also takes two, since "Projects" must be found below the root.
std::string ExchangeMailbox::folder_id(const FolderPath& folder)
{
    std::vector<std::string> names = folder.parts(EXCHANGE_FOLDER_SEPARATOR);
    if (names.empty())
        throw ValueError("Empty folder path");
    // Well-known names win over a folder of the same name below the root, and only in first place:
    // "Projects/Inbox" looks for an ordinary folder called "Inbox".
    std::string id = KNOWN_FOLDERS.contains(ascii_lower(names[0]))
                         ? known_folder(ascii_lower(names[0]))
                         : child_id(known_folder("msgfolderroot"), names[0]);
    for (std::size_t i = 1; i < names.size(); ++i)
        id = child_id(id, names[i]);
    return id;
}

// Looks only directly below the parent, whose id is expected as finished XML. If several folders
// match, the first in the answer is taken.
std::string ExchangeMailbox::child_id(const std::string& parent_id, const std::string& name)
{
    auto messages = service_.read(fmt::format(
        R"(<m:FindFolder Traversal="Shallow"><m:FolderShape><t:BaseShape>IdOnly</t:BaseShape></m:FolderShape>)"
        R"(<m:Restriction><t:IsEqualTo><t:FieldURI FieldURI="folder:DisplayName"/><t:FieldURIOrConstant>)"
        R"(<t:Constant Value="{}"/></t:FieldURIOrConstant></t:IsEqualTo></m:Restriction>)"
        R"(<m:ParentFolderIds>{}</m:ParentFolderIds></m:FindFolder>)",
        xml_text(name), parent_id));
    // A search without a match is a success for the server, so the error is raised here. It bears
    // the code that exists() takes to mean "no such folder".
    auto found = ExchangeService::checked(messages).front().find("FolderId");
    if (!found)
        throw ExchangeError("ErrorFolderNotFound", "There is no folder '" + name + "'.");
    return fmt::format("<t:FolderId Id=\"{}\"/>", xml_text(found->attribute("Id")));
}

// Collects all pages first and builds the full names afterwards, because a folder may be listed
// before the one above it.
std::vector<EmailFolder> ExchangeMailbox::folders()
{
    std::vector<EmailFolder> folders;
    std::map<std::string, std::pair<std::string, std::string>>
        names; // by id: the name, and the id of the folder above
    for (bool is_done = false; !is_done;) {
        // The number of folders so far is the offset of the next page, so each entry must add
        // exactly one folder, even if its id is missing.
        auto messages = service_.read(fmt::format(
            R"(<m:FindFolder Traversal="Deep"><m:FolderShape><t:BaseShape>Default</t:BaseShape><t:AdditionalProperties>)"
            R"(<t:FieldURI FieldURI="folder:ParentFolderId"/></t:AdditionalProperties></m:FolderShape>)"
            R"(<m:IndexedPageFolderView MaxEntriesReturned="{}" Offset="{}" BasePoint="Beginning"/>)"
            R"(<m:ParentFolderIds>{}</m:ParentFolderIds></m:FindFolder>)",
            FOUND_AT_ONCE, folders.size(), known_folder("msgfolderroot")));
        const XmlElement& page = ExchangeService::checked(messages).front();
        auto list = page.find("Folders");
        for (const XmlElement& entry : list ? list->children() : std::vector<XmlElement>()) {
            auto id = entry.find("FolderId"), parent = entry.find("ParentFolderId");
            folders.push_back({.id = id ? id->attribute("Id") : "",
                               .delim = EXCHANGE_FOLDER_SEPARATOR,
                               .flags = {"childFolderCount", entry.text_of("ChildFolderCount")}});
            names[folders.back().id] = {entry.text_of("DisplayName"), parent ? parent->attribute("Id") : ""};
        }
        // An empty page ends the loop whatever the server says of further ones: the offset would
        // not move, and the same page would be asked for forever.
        is_done = is_last(page) || !list || list->children().empty();
    }
    for (EmailFolder& folder : folders) {
        std::vector<std::string> path; // from the folder up
        // Climbs from parent to parent until an id is not in the list, as with the root, which the
        // search does not return. For "Bills" in "2024" in "Inbox" it gathers Bills, 2024, Inbox,
        // which reversed gives "Inbox/2024/Bills". The size check ends the climb should the
        // parents form a circle.
        for (auto at = names.find(folder.id); at != names.end() && path.size() < names.size();
             at = names.find(at->second.second))
            path.push_back(at->second.first);
        std::ranges::reverse(path);
        folder.name = join(path, EXCHANGE_FOLDER_SEPARATOR);
    }
    return folders;
}

// Resolving the path can already fail with the not-found code, so folder_id is called inside the
// try as well. Other refusals are passed on, since they do not show that the folder is absent; an
// empty path still throws ValueError.
bool ExchangeMailbox::exists(const FolderPath& folder)
{
    try {
        ExchangeService::checked(service_.read(
            fmt::format("<m:GetFolder><m:FolderShape><t:BaseShape>IdOnly</t:BaseShape></m:FolderShape>"
                        "<m:FolderIds>{}</m:FolderIds></m:GetFolder>",
                        folder_id(folder))));
        return true;
    } catch (const ExchangeError& error) {
        if (error.code() != "ErrorFolderNotFound")
            throw;
        return false;
    }
}

// Creates only the last folder of the path. For "Inbox/2024/Bills" the folder "Inbox/2024" must
// exist, otherwise resolving it throws before anything is created. A single name is created
// directly below the root.
void ExchangeMailbox::create(const FolderPath& folder)
{
    std::vector<std::string> names = folder.parts(EXCHANGE_FOLDER_SEPARATOR);
    if (names.empty())
        throw ValueError("Folder path is empty");
    std::string name = names.back();
    names.pop_back();
    std::string parent =
        names.empty() ? known_folder("msgfolderroot") : folder_id({names, EXCHANGE_FOLDER_SEPARATOR});
    ExchangeService::checked(
        service_.change(fmt::format("<m:CreateFolder><m:ParentFolderId>{}</"
                                    "m:ParentFolderId><m:Folders><t:Folder>{}</t:Folder></m:Folders>"
                                    "</m:CreateFolder>",
                                    parent, element("t:DisplayName", name))));
}

void ExchangeMailbox::remove(const FolderPath& folder)
{
    ExchangeService::checked(service_.change(fmt::format(
        R"(<m:DeleteFolder DeleteType="MoveToDeletedItems"><m:FolderIds>{}</m:FolderIds></m:DeleteFolder>)",
        folder_id(folder))));
}

// Gives the ids only, sorted by the time received with the latest first, so a limit keeps the
// newest mails.
std::vector<std::string> ExchangeMailbox::find_mails(const std::string& folder, std::optional<int> limit,
                                                     std::optional<bool> seen)
{
    // Without a value for seen there is no restriction, and read and unread mails are both found.
    // The bool is formatted as "true" or "false", which is what XML expects.
    std::string restriction =
        seen
            ? fmt::format(
                  R"(<m:Restriction><t:IsEqualTo><t:FieldURI FieldURI="message:IsRead"/><t:FieldURIOrConstant>)"
                  R"(<t:Constant Value="{}"/></t:FieldURIOrConstant></t:IsEqualTo></m:Restriction>)",
                  *seen)
            : "";
    std::size_t most = limit ? static_cast<std::size_t>(*limit) : SIZE_MAX;
    std::vector<std::string> ids;
    // A limit of 0 sends no request at all.
    for (bool is_done = false; !is_done && ids.size() < most;) {
        // The page size shrinks to what is still wanted: a limit of 1200 asks for 500, 500 and 200
        // mails at offsets 0, 500 and 1000. The parts stand in the order that the EWS schema
        // prescribes, with the restriction between the view and the sort order.
        auto messages = service_.read(fmt::format(
            R"(<m:FindItem Traversal="Shallow"><m:ItemShape><t:BaseShape>IdOnly</t:BaseShape></m:ItemShape>)"
            R"(<m:IndexedPageItemView MaxEntriesReturned="{}" Offset="{}" BasePoint="Beginning"/>{})"
            R"(<m:SortOrder><t:FieldOrder Order="Descending"><t:FieldURI FieldURI="item:DateTimeReceived"/></t:FieldOrder>)"
            R"(</m:SortOrder><m:ParentFolderIds>{}</m:ParentFolderIds></m:FindItem>)",
            std::min(most - ids.size(), FOUND_AT_ONCE), ids.size(), restriction, folder));
        const XmlElement& page = ExchangeService::checked(messages).front();
        std::vector<XmlElement> found = page.all("ItemId");
        for (const XmlElement& item : found)
            ids.push_back(item.attribute("Id"));
        is_done = is_last(page) || found.empty();
    }
    return ids;
}

std::vector<EmailMessage> ExchangeMailbox::fetch(const FolderPath& folder, std::optional<int> limit,
                                                 std::optional<bool> seen)
{
    std::vector<std::string> ids = find_mails(folder_id(folder), limit, seen);
    std::vector<EmailMessage> mails;
    // With 23 ids the batches hold 10, 10 and 3. They are read in turn and appended, so the mails
    // keep the order of the ids.
    for (std::size_t start = 0; start < ids.size(); start += READ_AT_ONCE) {
        auto first = ids.begin() + static_cast<std::ptrdiff_t>(start);
        auto end = ids.begin() + static_cast<std::ptrdiff_t>(std::min(start + READ_AT_ONCE, ids.size()));
        read_mails({first, end}, folder.text(), mails);
    }
    return mails;
}

// The service hands out each mail in the form in which it travels, with all its attachments.
void ExchangeMailbox::read_mails(const std::vector<std::string>& ids, const std::string& path,
                                 std::vector<EmailMessage>& mails)
{
    std::string items;
    for (const std::string& id : ids)
        items += item_id(id);
    // This request stands outside the try below: if it fails as a whole, the exception ends the
    // fetch instead of silently dropping a batch.
    auto messages = service_.read(fmt::format(
        R"(<m:GetItem><m:ItemShape><t:BaseShape>IdOnly</t:BaseShape><t:IncludeMimeContent>true</t:IncludeMimeContent>)"
        R"(<t:AdditionalProperties><t:FieldURI FieldURI="message:IsRead"/><t:FieldURI FieldURI="item:DateTimeCreated"/>)"
        R"(</t:AdditionalProperties></m:ItemShape><m:ItemIds>{}</m:ItemIds></m:GetItem>)",
        items));
    // Answers carry no requested id here and are matched by position, one for each id in the same
    // order. The smaller size is the bound, so a short answer cannot lead past its end.
    for (std::size_t i = 0; i < std::min(messages.size(), ids.size()); ++i) {
        try {
            // Checked one at a time, so that a refused mail does not take the rest of its batch
            // with it.
            ExchangeService::checked({messages[i]});
            std::vector<std::uint8_t> mime = from_base64(messages[i].text_of("MimeContent"));
            // Reads from the bytes of mime without a copy, so mime must outlive this call.
            EmailMessage mail = read_mail({reinterpret_cast<const char*>(mime.data()), mime.size()});
            mail.id = ids[i];
            mail.path = path;
            mail.seen = messages[i].text_of("IsRead") == "true";
            // The date in the mail itself has precedence; the creation time on the server only
            // fills a gap.
            if (std::string created = messages[i].text_of("DateTimeCreated");
                !mail.datetime && !created.empty())
                mail.datetime = parse_date_time(created);
            // Added last, so a mail that failed on the way is never in the list half filled.
            mails.push_back(std::move(mail));
        } catch (const Error& error) {
            get_logger("modules.email.ExchangeMailbox")
                .error(fmt::format("A mail of '{}' cannot be read: {}", path, error.what()));
        }
    }
}

// The destination is resolved before the change is sent, so an unknown folder throws with nothing
// copied.
void ExchangeMailbox::copy(const std::string& mail_id, const FolderPath& destination)
{
    ExchangeService::checked(service_.change(
        fmt::format("<m:CopyItem><m:ToFolderId>{}</m:ToFolderId><m:ItemIds>{}</m:ItemIds></m:CopyItem>",
                    folder_id(destination), item_id(mail_id))));
}

void ExchangeMailbox::move(const std::string& mail_id, const FolderPath& destination)
{
    ExchangeService::checked(service_.change(
        fmt::format("<m:MoveItem><m:ToFolderId>{}</m:ToFolderId><m:ItemIds>{}</m:ItemIds></m:MoveItem>",
                    folder_id(destination), item_id(mail_id))));
}

// AlwaysOverwrite lets the update through without a change key, which item_id does not supply.
// SuppressReadReceipts keeps the server from telling senders that their mail was read.
void ExchangeMailbox::set_seen(const std::string& mail_id, bool seen)
{
    ExchangeService::checked(service_.change(fmt::format(
        R"(<m:UpdateItem ConflictResolution="AlwaysOverwrite" MessageDisposition="SaveOnly" SuppressReadReceipts="true">)"
        R"(<m:ItemChanges><t:ItemChange>{}<t:Updates><t:SetItemField><t:FieldURI FieldURI="message:IsRead"/>)"
        R"(<t:Message><t:IsRead>{}</t:IsRead></t:Message></t:SetItemField></t:Updates></t:ItemChange></m:ItemChanges>)"
        R"(</m:UpdateItem>)",
        item_id(mail_id), seen)));
}

void ExchangeMailbox::remove_mail(const std::string& mail_id)
{
    ExchangeService::checked(service_.change(fmt::format(
        R"(<m:DeleteItem DeleteType="MoveToDeletedItems"><m:ItemIds>{}</m:ItemIds></m:DeleteItem>)",
        item_id(mail_id))));
}

// Builds the whole mail as one request, which sends it and stores a copy in the sent items of the
// configured mailbox. The HTML body is escaped like other text, since it travels as the text of an
// XML element and not as part of the request's own structure.
void ExchangeMailbox::send(const OutgoingMail& mail, const EmailRecipients& recipients)
{
    std::string files;
    for (const OutgoingMail::File& file : mail.attachments)
        files += fmt::format("<t:FileAttachment>{}<t:Content>{}</t:Content></t:FileAttachment>",
                             element("t:Name", file.name), to_base64(file.content));
    Address sender = read_address(mail.from);
    // The display name is optional in the sender, and its element is left out when there is none.
    std::string from =
        (sender.name ? element("t:Name", *sender.name) : "") + element("t:EmailAddress", sender.address);
    ExchangeService::checked(service_.change(fmt::format(
        R"(<m:CreateItem MessageDisposition="SendAndSaveCopy"><m:SavedItemFolderId>{}</m:SavedItemFolderId><m:Items>)"
        R"(<t:Message>{}<t:Body BodyType="HTML">{}</t:Body>{}{}{}{}<t:From><t:Mailbox>{}</t:Mailbox></t:From></t:Message>)"
        R"(</m:Items></m:CreateItem>)",
        known_folder("sentitems"), element("t:Subject", mail.subject), xml_text(mail.html),
        files.empty() ? "" : "<t:Attachments>" + files + "</t:Attachments>",
        mailboxes("t:ToRecipients", recipients.recipients), mailboxes("t:CcRecipients", recipients.cc),
        mailboxes("t:BccRecipients", recipients.bcc), from)));
}

}
