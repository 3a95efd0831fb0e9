#pragma once

#include "tarvik/base/lazy_sequence.h"
#include "tarvik/mail/folder_path.h"
#include "tarvik/mail/query.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace tarvik {

struct IMAPMessage;

// A folder of an EmailClient, built part by part:
//
//   client->inbox() / "Invoices" / "2024"
//
class IMAPPath
{
public:
    explicit IMAPPath(std::shared_ptr<EmailClient> connector = {}, std::optional<std::string> separator = {},
                      std::vector<std::string> parts = {})
        : connector_(std::move(connector)), separator_(std::move(separator)), parts_(std::move(parts))
    {
    }

    const std::shared_ptr<EmailClient>& connector() const; // throws RuntimeError without one

    std::string delimiter() const { return separator_.value_or("/"); }
    void set_delimiter(std::optional<std::string> separator) { separator_ = std::move(separator); }
    void init_separator(); // takes the server's, unless one is set

    IMAPPath operator/(const std::string& part) const; // a part may hold the delimiter
    IMAPPath operator/(const std::vector<std::string>& parts) const;

    const std::vector<std::string>& parts() const { return parts_; }
    std::string path() const { return FolderPath(*this).text(); }
    operator FolderPath() const { return {parts_, delimiter()}; }

    bool exists() const;
    void create() const;
    void remove() const;
    LazySequence<IMAPMessage> all(std::optional<int> limit = {}, std::optional<bool> seen = {}) const;
    std::shared_ptr<IMAPQuery> query(const MailCriteria& criteria = {}) const;

private:
    std::shared_ptr<EmailClient> connector_;
    std::optional<std::string> separator_;
    std::vector<std::string> parts_;
};

}
