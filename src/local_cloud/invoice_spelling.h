#pragma once

#include "local_cloud/invoice_mentions.h"

namespace tarvik::local_cloud {

// The names on a scan, as they were read at all places and on several pictures of it. Nothing else would tell
// that a letter is wrong.
class Spellings
{
public:
    void add(const std::vector<Mention>& mentions); // of one picture, but for names that may be misread

    // The one that most of the similar names have; empty if no two agree, or as many on another.
    std::string of(const std::string& name) const;

    // Whether a company is named somewhere, besides those that are called like this.
    bool has_other_company(const std::string& name) const;

    // But for letters that were misread.
    static bool is_like(const std::string& name, const std::string& other);

private:
    std::vector<std::string> names_, companies_; // these may be misread
};

}
