#pragma once

#include "local_cloud/invoices/mentions.h"

#include <map>

namespace tarvik::local_cloud {

// The names on a scan, as they were read at all places and on several pictures of it. Nothing else would tell
// that a letter is wrong.
class Spellings
{
public:
    void add(const InvoiceLines& lines); // of one picture

    // The one that most of the similar names have; empty if no two agree, or as many on another.
    std::string of(const std::string& name) const;

    // Whether a company is named somewhere, besides those that are called like this.
    bool has_other_company(const std::string& name) const;

    // Whether the name holds the other one, but for letters that were misread.
    static bool has_part(const std::string& name, const std::string& part);

private:
    static bool is_like(const std::string& name, const std::string& other);
    std::string word_of(const std::vector<std::string>& spellings) const;
    std::string
    sure_part(const std::string& part) const; // of a word; empty if nothing tells how it is spelled

    std::vector<std::string> names_, companies_; // these may be misread
    std::map<std::string, int> sure_words_;      // in small letters, with the number of pictures
};

}
