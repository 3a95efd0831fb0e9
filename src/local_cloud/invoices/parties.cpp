#include "local_cloud/invoices/parties.h"

#include "local_cloud/invoices/mentions.h"
#include "local_cloud/invoices/names.h"
#include "local_cloud/invoices/tax_ids.h"
#include "local_cloud/invoices/values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/normalize.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>
#include <tuple>

namespace tarvik::local_cloud {
namespace {

constexpr double SAME_BOX =
    2.2; // so far apart are a party's numbers from its address at most, in heights of a line
constexpr int LONGEST_BOX = 8;  // so far below the address at all
constexpr int SIDE_BY_SIDE = 6; // so far apart may addresses begin that stand beside each other
constexpr int NEAR = 4;         // so far above or below the vendor's address are his own numbers
constexpr int ENOUGH_EVIDENCE = 2;
constexpr double LARGER_LETTERS = 1.3; // of a logo
constexpr double LOST_SIGN = 2;        // so wide is the gap that it leaves at most, in heights of a line

std::string spelling_of(const Mention& mention)
{
    return mention.spelling.empty() ? mention.name.text() : mention.spelling;
}

// Recognition overlooks the sign in "Muster & Sons", which leaves half a name, and misreads legal forms:
// "Muster, v.o.".
bool may_go_on(const Mention& mention, const InvoiceLines& lines)
{
    constexpr std::size_t LONGEST_FORM = 4;
    const Area& name = mention.name.area;
    const std::string own = mention.name.text();
    // Letters of a logo may stand far apart: "HANNAH   WHITLOCK".
    auto is_like_logo = [&](const InvoiceLine& line) {
        return mention.is_letterhead && !has_legal_form(own) && !has_digits(line.text()) &&
               std::abs(line.area.height() - name.height()) <= 1 + name.height() / 10;
    };
    return (mention.is_stacked || mention.is_letterhead) &&
           std::ranges::any_of(lines.all(), [&](const InvoiceLine& line) {
               const std::string text = line.text();
               if (!has_legal_form(own) && text.starts_with(own + ",") &&
                   name_key(text.substr(own.size())).size() <= LONGEST_FORM)
                   return true;
               const int gap = line.area.x_min - name.x_max, y = line.area.center_point().y;
               return line.page == mention.name.page && y > name.y_min && y < name.y_max && gap > 0 &&
                      gap < LOST_SIGN * name.height() && line.label.empty() && has_letters(line.text()) &&
                      (mention.is_stacked || is_like_logo(line));
           });
}

// "Orb s, z.s." was "Orbis, z.s.": no name has a word of one letter before its legal form, and "Orbis s" lost
// the rest of it.
bool lacks_letter(const std::string& name)
{
    static const Regex LONE_LETTER(R"( [[:lower:]],| [^\W\d]$|(?! (?:[aiouvksz]|e [KVU]\b)) [[:lower:]] )"),
        WITHOUT_I( // "Yıldırım", "Aydın", whose letter without a dot is overlooked
            R"(\bYl(?!v)[[:lower:]]|[[:lower:]][dt]n\b|\b[[:upper:]][b-df-hj-np-tv-xz]{4,}\b)");
    return LONE_LETTER.find(name) || WITHOUT_I.find(name);
}

// "Muster Energievers. GmbH", as payment slips have it, for "Muster Energieversorgung GmbH".
bool is_short_for(const std::string& name, const std::string& whole)
{
    const std::vector<std::string> words = split(name, " "), whole_words = split(whole, " ");
    bool is_short = false;
    for (std::size_t i = 0; i < words.size(); ++i) {
        if (i >= whole_words.size())
            return false;
        const std::string word = name_key(words[i]), whole_word = name_key(whole_words[i]);
        const bool is_cut = words[i].ends_with('.') && word.size() > 1 && word.size() < whole_word.size();
        if (word != whole_word && !(is_cut && whole_word.starts_with(word)))
            return false;
        is_short |= is_cut;
    }
    return is_short;
}

// All mentions of one party.
struct Party
{
    std::vector<const Mention*> mentions;
    int evidence = 0;
};

// "Acme" and "Acme Ltd" are the same, and so are two at one address.
bool are_same(const Mention& a, const Mention& b)
{
    const std::string one = name_key(spelling_of(a)), other = name_key(spelling_of(b));
    const bool same_name =
        one == other || // "Muster Ltd" and "Muster Limited"
        name_key(without_legal_form(spelling_of(a))) == name_key(without_legal_form(spelling_of(b))) ||
        (std::min(one.size(), other.size()) >= 4 &&
         (one.find(other) != one.npos || other.find(one) != other.npos));
    return same_name || is_short_for(spelling_of(a), spelling_of(b)) ||
           is_short_for(spelling_of(b), spelling_of(a)) ||
           (has_letters(a.postal_code) && a.postal_code == b.postal_code) || // of one street
           (!a.street.empty() && name_key(a.street + a.postal_code) == name_key(b.street + b.postal_code));
}

std::vector<Party> parties_of(const std::vector<Mention>& mentions)
{
    std::vector<Party> parties;
    for (const Mention& mention : mentions) {
        if (mention.role == Role::other || mention.is_letterhead)
            continue;
        auto party = std::ranges::find_if(parties, [&](const Party& known) {
            return std::ranges::any_of(known.mentions,
                                       [&](const Mention* m) { return are_same(*m, mention); });
        });
        if (party == parties.end())
            party = parties.insert(party, Party());
        const bool is_repeated = std::ranges::any_of(party->mentions, [&](const Mention* m) { // on each page
            return m->name.page != mention.name.page && m->name.text() == mention.name.text() &&
                   std::abs(m->area.y_min - mention.area.y_min) < mention.name.area.height();
        });
        party->mentions.push_back(&mention);
        if (!is_repeated)
            party->evidence += mention.evidence;
    }
    return parties;
}

// The names in the web and mail addresses, without their ends.
std::set<std::string> domains(const InvoiceLines& lines)
{
    static const Regex DOMAIN_NAME(R"((?:@|www\.)([\w-]{4,})\.\w)"),
        PERSON(
            R"(\b(?!(?i:info|mail|post|office|kontakt|contact|service|sales|accounts?|billing|rechnung|buchhaltung|faktur|fakturace)\b)([\w-]{4,})@)");
    std::set<std::string> result;
    for (const InvoiceLine& line : lines.all())
        for (const Regex* address : {&DOMAIN_NAME, &PERSON})
            if (auto match = address->search(line.text()))
                result.insert(name_key(std::string(*match->group(1))));
    return result;
}

bool names_company(const Party& party)
{
    return std::ranges::any_of(party.mentions,
                               [](const Mention* mention) { return has_legal_form(spelling_of(*mention)); });
}

const Party* with_role(const std::vector<Party>& parties, Role role)
{
    const Party* best = nullptr;
    std::pair least(true, std::numeric_limits<std::size_t>::max());
    for (const Party& party : parties) {
        // "Fakturuje: Jana Nováková" is a clerk, if a company stands below "Dodavatel".
        const bool is_mere_name =
            !names_company(party) && std::ranges::none_of(party.mentions, [](const Mention* m) {
                return m->is_stacked || m->is_in_row;
            });
        for (const Mention* mention : party.mentions)
            if (const std::pair rank(is_mere_name, mention->rank); mention->role == role && rank < least) {
                least = rank;
                best = &party;
            }
    }
    return best;
}

const Mention* window(const Party& party)
{
    auto found = std::ranges::find_if(party.mentions,
                                      [](const Mention* m) { return m->is_stacked && m->name.page == 0; });
    return found == party.mentions.end() ? nullptr : *found;
}

// As the letterhead stands above the window of the envelope.
bool stands_above(const Party& party, const Party& other)
{
    const Mention* address = window(other);
    return address && std::ranges::any_of(party.mentions, [&](const Mention* head) {
               return head->name.page == 0 && head->area.y_max < address->area.y_min;
           });
}

const Party* find_vendor(const std::vector<Party>& parties, const Party* customer)
{
    if (const Party* named = with_role(parties, Role::vendor))
        return named;
    std::vector<const Party*> others;
    for (const Party& party : parties)
        if (&party != customer)
            others.push_back(&party);
    if (others.empty())
        return nullptr;
    std::ranges::stable_sort(others, std::greater(), &Party::evidence);
    if (others.size() == 1)
        return customer || others[0]->evidence >= ENOUGH_EVIDENCE ? others[0] : nullptr;
    // "Muster GmbH" at the foot of the page says more than a brand above the address.
    if (!names_company(*others[0]) && names_company(*others[1]) && !window(*others[1]) &&
        others[1]->evidence + 1 >= others[0]->evidence && others[1]->evidence > ENOUGH_EVIDENCE)
        return others[1];
    if (others[0]->evidence > others[1]->evidence)
        return others[0];
    if (others.size() > 2 && others[1]->evidence == others[2]->evidence)
        return nullptr;
    return stands_above(*others[0], *others[1])   ? others[0]
           : stands_above(*others[1], *others[0]) ? others[1]
                                                  : nullptr;
}

bool is_one_of(const Party& party, const Mention& mention)
{
    return std::ranges::any_of(party.mentions, [&](const Mention* own) { return are_same(*own, mention); });
}

// Who stands in the window of the envelope, below the vendor's own line.
const Party* find_customer(const std::vector<Party>& parties, const Party* vendor, const Mention* logo)
{
    std::vector<const Party*> found;
    for (const Party& party : parties)
        if (&party != vendor && window(party) && !(logo && is_one_of(party, *logo)))
            found.push_back(&party);
    if (found.size() > 1 || !vendor) // the vendor's name may have been misread somewhere
        std::erase_if(found, [](const Party* party) { return party->evidence > 0; });
    return found.size() == 1 ? found[0] : nullptr;
}

// "GLB Great Lakes Bearing Co." has its sign before its name.
bool begins_with_initials(const std::string& name)
{
    const std::vector<std::string> words = split(name, " ");
    std::string initials;
    for (std::size_t i = 1; i < words.size() && initials.size() < words[0].size(); ++i)
        initials += words[i].substr(0, 1);
    return words[0].size() > 1 && words[0] == initials;
}

// Payment slips have none, and logos few: "GAERTNEREI HASLAUER".
std::ptrdiff_t small_letters(const std::string& name)
{
    return std::ranges::count_if(name, [](char c) { return c >= 'a' && c <= 'z'; });
}

// "Muster GmbH" of "Hans Muster GmbH", but not of "Leistungen der Muster GmbH".
bool is_end_of(const std::string& name, const std::string& longer)
{
    static const Regex OPEN(R"(\b(?:der|die|das|des|dem|den|von|für|of|the|by|for|from|to|od|pro|firmy)$)");
    const std::string key = name_key(name), longer_key = name_key(longer);
    const std::size_t start = longer.size() - std::min(longer.size(), name.size());
    return longer_key.size() > key.size() && longer_key.ends_with(key) &&
           !OPEN.find(trim(longer.substr(0, start)));
}

const Mention& best_name(const Party& party)
{
    auto completed = [&](const Mention& logo) -> const Mention& { // "Schreinerei" by "Schreinerei Muster"
        for (const Mention* whole : party.mentions)
            if (logo.name.words.size() == 1 && spelling_of(*whole).starts_with(spelling_of(logo) + " "))
                return *whole;
        return logo;
    };
    if (party.mentions.front()->is_letterhead)
        return completed(*party.mentions.front());
    auto worth = [](const Mention* mention) {
        const bool has_form = has_legal_form(spelling_of(*mention));
        return std::tuple(has_form,
                          (has_form ? 0 : mention->prominence) + 2 * (mention->role != Role::unknown) +
                              (mention->is_in_row || mention->is_stacked),
                          small_letters(spelling_of(*mention)));
    };
    const Mention* best = *std::ranges::max_element(party.mentions, {}, worth);
    for (const Mention* whole : party.mentions)
        if (is_short_for(spelling_of(*best), spelling_of(*whole)))
            best = whole;
    for (const Mention* longer : party.mentions) // a logo may break the name
        if (const std::string text = spelling_of(*longer), name = spelling_of(*best);
            !begins_with_initials(text) && is_end_of(name, text) &&
            has_legal_form(text) == has_legal_form(name))
            best = longer;
    return completed(*best);
}

// Who has a legal form is named with it.
bool is_better(const Mention& letterhead, const Mention& name)
{
    static const Regex INITIALS(R"(^[[:upper:]]{2,4}$)"); // "EMD" says less than "Eva Muster"
    const Area &head = letterhead.name.area, &own = name.name.area;
    const bool is_trade = name.is_stacked && head.y_min > own.center_point().y && // below the name
                          head.y_max <= name.area.y_max &&
                          letter_height(letterhead.name) <= letter_height(name.name);
    return !INITIALS.find(letterhead.name.text()) && !is_trade &&
           (name.role != Role::vendor || name.street.empty()) && !has_legal_form(spelling_of(name)) &&
           letterhead.prominence > name.prominence &&
           !Spellings::has_part(spelling_of(name), letterhead.name.text());
}

// "muster design" says less than "Eva Muster", but more than "ATELIER".
bool says_less(const Mention& letterhead, const Mention& name)
{
    static const Regex CAPITAL("[[:upper:]]");
    return !CAPITAL.find(letterhead.name.text()) && name.name.words.size() > 1;
}

// "Solicitors LLP" below "DOE & ROE" in larger letters.
bool is_half_of_logo(const Phrase& name, const InvoiceLines& lines)
{
    const Area& area = name.area;
    return names_trade_alone(name.text()) && std::ranges::any_of(lines.all(), [&](const InvoiceLine& line) {
               const int gap = area.y_min - line.area.y_max;
               return line.page == name.page && line.area.height() > LARGER_LETTERS * area.height() &&
                      std::abs(gap) < area.height() && line.area.center_point().y < area.y_min &&
                      line.area.x_min < area.x_max && line.area.x_max > area.x_min;
           });
}

void set_party(cloud::InvoiceEntityV2& entity, const Party& party, const InvoiceLines& lines)
{
    const Mention& best = best_name(party);
    // As a payment slip shortens it: "WV UPPER VALLEY".
    const bool is_short =
        best.role == Role::vendor && best.street.empty() && !has_legal_form(best.name.text()) &&
        small_letters(best.name.text()) == 0 &&
        std::ranges::count_if(lines.all(), [&](const InvoiceLine& line) {
            return name_key(line.text()).find(name_key(best.name.text())) != std::string::npos;
        }) < 2;
    const bool is_word =
        best.role == Role::unknown && best.prominence < 0 && !has_legal_form(best.name.text());
    if (!best.spelling.empty() && !is_short && !is_word && !is_half_of_logo(best.name, lines))
        entity.name = lines.field(best.spelling, best.name.area, best.name.page);
    auto address =
        std::ranges::find_if(party.mentions, [](const Mention* m) { return !m->postal_code.empty(); });
    if (address != party.mentions.end()) {
        entity.address = cloud::InvoiceAddressV2();
        entity.address->street_address = (*address)->street;
        entity.address->postal_code = (*address)->postal_code;
        entity.address->city = (*address)->town;
    }
}

// Tells whose number stands in a line: the customer's beside and below his address, all others are the
// vendor's.
class Owners
{
public:
    Owners(const InvoiceLines& lines, const Party* vendor, const Party* customer) : lines_(lines)
    {
        if (vendor)
            for (const Mention* mention : vendor->mentions)
                vendors_.push_back({mention->name.page, mention->area});
        if (customer)
            for (const Mention* mention : customer->mentions)
                add_areas(*mention, vendor);
    }

    bool is_customers(const InvoiceLine& line) const
    {
        static const Regex CUSTOMER_WORD(
            R"(\b(?:kunden?|ihre|your|(?:customer|client|buyer)\w*|recipient|(?:leistungs)?empfangers?|)"
            R"((?:odberatel|kupujici|zakazni[kc])\w*)\b)");
        auto tells_customer = [&](const InvoiceLine* label) {
            return label && CUSTOMER_WORD.find(plain(label->text()));
        };
        const InvoiceLine *left = lines_.left_of(line), *above = lines_.above(line);
        const bool is_headed =
            above && std::ranges::count(TAX_NUMBER, above->label) && !has_digits(above->text());
        return tells_customer(&line) ||
               (line.label.empty() && (tells_customer(left) || (is_headed && tells_customer(above)))) ||
               is_with_customer(line);
    }

    // In a row with his name or address, or close to them.
    bool is_near_vendor(const InvoiceLine& line) const
    {
        return std::ranges::any_of(vendors_, [&](const std::pair<int, Area>& vendor) {
            const Area& area = vendor.second;
            const int y = line.area.center_point().y, distance = NEAR * line.area.height();
            const bool is_in_row = y > area.y_min && y < area.y_max;
            const bool is_in_column = line.area.x_min < area.x_max && line.area.x_max > area.x_min &&
                                      y > area.y_min - distance && y < area.y_max + distance;
            return vendor.first == line.page && (is_in_row || is_in_column);
        });
    }

    bool is_with_customer(const InvoiceLine& line) const
    {
        const InvoiceLine* start = &line;
        while (start->is_continued)
            --start;
        const Point place(start->area.x_min, line.area.center_point().y);
        return std::ranges::any_of(areas_, [&](const std::pair<int, Area>& own) {
            const Area& area = own.second;
            return own.first == line.page && place.x >= area.x_min && place.x < area.x_max &&
                   place.y >= area.y_min && place.y < area.y_max;
        });
    }

private:
    // Of the invoice, below the address.
    static bool begins_details(const InvoiceLine& line)
    {
        static const std::vector<const Labels*> DETAILS{&INVOICE_NUMBER, &INVOICE_DATE, &DUE_DATE,
                                                        &TAX_DATE,       &ORDER_NUMBER, &VARIABLE_SYMBOL,
                                                        &TOTAL,          &ITEM_COLUMN,  &VENDOR};
        return std::ranges::any_of(DETAILS, [&](const Labels* labels) {
            return std::ranges::find(*labels, line.label) != labels->end();
        });
    }

    void add_areas(const Mention& mention, const Party* vendor)
    {
        const int page = mention.name.page, height = mention.name.area.height();
        Area area(mention.area.x_min - height, mention.area.y_min, mention.area.x_max + 2 * height,
                  mention.area.y_max);
        if (mention.heading &&
            mention.heading->y_max > mention.name.area.center_point().y) // "Customer: Acme Ltd"
            area.x_min = std::min(area.x_min, mention.heading->x_min);
        auto is_below = [&](const InvoiceLine& line) {
            return line.page == page && line.area.x_min >= area.x_min && line.area.x_min < area.x_max &&
                   line.area.y_max > area.y_max;
        };
        int end = mention.area.y_max + LONGEST_BOX * height;
        for (const InvoiceLine& line : lines_.all())
            if (is_below(line) && begins_details(line))
                end = std::min(end, line.area.y_min);
        for (const InvoiceLine& line : lines_.all()) // in reading order
            if (is_below(line) && line.area.y_min < end && line.area.y_min - area.y_max < SAME_BOX * height)
                area.y_max = line.area.y_max;
        areas_.emplace_back(page, area);
        if (!mention.heading)
            return;
        // Up to the other party, or to the edge of the page.
        Area row = *mention.heading;
        row.x_max = std::numeric_limits<int>::max();
        for (const Mention* other : vendor ? vendor->mentions : std::vector<const Mention*>())
            if (other->name.page == page && other->area.x_min > mention.area.x_max &&
                std::abs(other->area.y_min - mention.area.y_min) < SIDE_BY_SIDE * height)
                row.x_max = other->area.x_min;
        areas_.emplace_back(page, row);
    }

    const InvoiceLines& lines_;
    std::vector<std::pair<int, Area>> areas_, vendors_; // with their pages
};

}

TellsOwner read_parties(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines, const Spellings* spellings)
{
    invoice.vendor.emplace();
    invoice.customer.emplace();
    std::vector<Mention> mentions = find_mentions(lines);
    for (Mention& mention : mentions)
        if (spellings) {
            mention.spelling = may_go_on(mention, lines) ? std::string() : spellings->of(mention.spelling);
            if (lacks_letter(mention.spelling))
                mention.spelling.clear();
        }
    std::vector<Party> parties = parties_of(mentions);
    for (const std::string& domain : domains(lines))
        for (Party& party : parties)
            if (std::ranges::any_of(party.mentions, [&](const Mention* m) {
                    return name_key(spelling_of(*m)).find(domain) != std::string::npos;
                }))
                party.evidence += 4;
    const Party* customer = with_role(parties, Role::customer);
    const Party* vendor = find_vendor(parties, customer);
    const auto found = std::ranges::find_if(mentions, &Mention::is_letterhead);
    const Mention* head = found == mentions.end() ? nullptr : &*found;
    if (vendor && head && !is_better(*head, best_name(*vendor)))
        head = nullptr;
    if (!customer && vendor && head && vendor->evidence == 0 && !is_one_of(*vendor, *head))
        vendor = nullptr; // only its place has told that the address is the sender's
    if (!customer)
        customer =
            find_customer(parties, vendor, found != mentions.end() && found->is_logo ? &*found : nullptr);
    if (vendor && customer && head && says_less(*head, best_name(*vendor)))
        head = nullptr;
    // On a scan, the small print that names the company may be hard to read.
    if (head && spellings && !has_legal_form(head->name.text()) &&
        spellings->has_other_company(customer ? spelling_of(best_name(*customer)) : std::string()))
        head = nullptr;
    Party named;
    if (head && !(customer && is_one_of(*customer, *head))) {
        if (vendor)
            named = *vendor;
        named.mentions.insert(named.mentions.begin(), head);
        vendor = &named;
    }
    if (vendor)
        set_party(*invoice.vendor, *vendor, lines);
    if (customer)
        set_party(*invoice.customer, *customer, lines);

    const Owners owners(lines, vendor, customer);
    read_tax_ids(invoice, lines,
                 {.is_customers = [&](const InvoiceLine& line) { return owners.is_customers(line); },
                  .is_near_vendor = [&](const InvoiceLine& line) { return owners.is_near_vendor(line); }},
                 spellings != nullptr);
    return [owners](const InvoiceLine& line) { return owners.is_with_customer(line); };
}

}
