#pragma once

#include "local_cloud/invoices/lines.h"

namespace tarvik::local_cloud {

// The names at the head of the first page. Who has no legal form is named there, and nowhere as surely.
class Letterhead
{
public:
    explicit Letterhead(const InvoiceLines& lines);

    // The best one in none of these areas of the first page; nothing if there is none.
    std::optional<Phrase> find(const std::vector<Area>& of_others) const;

    // How much the letters, the words and the place of a name tell that it is the sender's.
    int evidence(const Phrase& name) const;

    bool is_logo(const Phrase& name) const; // by its letters, which no address has

    bool is_greeted(const Phrase& name) const; // "Dear Mrs Roe," speaks to who gets the letter

    // Two rows of one name in large letters.
    bool is_broken(const Phrase& upper, const Phrase& lower) const;

private:
    bool is_again(const Phrase& name) const;
    bool is_near_contact(const Phrase& name) const;

    const InvoiceLines& lines_;
    int end_ = 0; // of the head of the page
    int usual_height_ = 1;
};

}
