#include "tarvik/mail/imap_path.h"

#include "tarvik/base/errors.h"
#include "tarvik/mail/email_client.h"

namespace tarvik {

const std::shared_ptr<EmailClient>& IMAPPath::connector() const
{
    if (!connector_)
        throw RuntimeError("Email connector was not set");
    return connector_;
}

void IMAPPath::init_separator()
{
    if (separator_)
        return;
    std::vector<EmailFolder> folders = connector()->list_folders_raw();
    if (folders.empty())
        throw IndexError("The mailbox lists no folder, so nobody knows what stands between their names.");
    separator_ = folders.front().delim;
}

IMAPPath IMAPPath::operator/(const std::string& part) const
{
    return *this / std::vector{part};
}

IMAPPath IMAPPath::operator/(const std::vector<std::string>& parts) const
{
    IMAPPath path = *this;
    path.parts_.insert(path.parts_.end(), parts.begin(), parts.end());
    return path;
}

bool IMAPPath::exists() const
{
    return connector()->folder_exists(*this);
}

void IMAPPath::create() const
{
    connector()->create_folder(*this);
}

void IMAPPath::remove() const
{
    connector()->delete_folder(*this);
}

LazySequence<IMAPMessage> IMAPPath::all(std::optional<int> limit, std::optional<bool> seen) const
{
    return connector()->all(FolderPath(*this), limit, seen);
}

std::shared_ptr<IMAPQuery> IMAPPath::query(const MailCriteria& criteria) const
{
    return connector()->query(criteria, *this);
}

}
