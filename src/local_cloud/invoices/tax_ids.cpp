/*
 * Finds tax numbers and company numbers and assigns them to vendor and customer. read_tax_ids
 * tries several readers on each line, in order of preference, and collects what they find;
 * only_one then picks a number for each party, or none if a doubt remains. On recognised pages
 * check digits serve twice: to accept a number in which letters were turned into digits, and to
 * drop a chosen one that can't be right. The check functions read fixed positions, so they need
 * numbers in the form that european_tax_number_in returns.
 */
#include "local_cloud/invoices/tax_ids.h"

#include "local_cloud/invoices/values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <set>

namespace tarvik::local_cloud {
namespace {

constexpr int SIDE_BY_SIDE = 3; // so far apart are a company's numbers at most, in heights of a line

int weighted_sum(std::string_view digits, int first_weight)
{
    // "1234567" from weight 8 gives 8 + 14 + 18 + 20 + 20 + 18 + 14 = 112.
    int sum = 0;
    for (char c : digits)
        sum += (c - '0') * first_weight--;
    return sum;
}

bool is_german(std::string_view digits)
{
    // Needs nine digits, of which the last is the check. For 12345678 the product ends at 3, and
    // 11 - 3 is 8, so 123456788 is right. A sum of 0 counts as 10, which keeps the product from
    // getting stuck at 0.
    int product = 10;
    for (char c : digits.substr(0, 8)) {
        const int sum = (c - '0' + product) % 10;
        product = 2 * (sum == 0 ? 10 : sum) % 11;
    }
    return (11 - product) % 10 == digits[8] - '0';
}

bool is_austrian(std::string_view digits)
{
    // Every second digit is doubled and the digits of the result are added, so 6 becomes 12 and
    // then 3. With the 4 at the start 1234567 comes to 35, and the last digit has to fill that up
    // to 40, so it is 5.
    int sum = 4;
    for (std::size_t i = 0; i < 7; ++i) {
        const int digit = (digits[i] - '0') * (i % 2 == 0 ? 1 : 2);
        sum += digit / 10 + digit % 10;
    }
    return (10 - sum % 10) % 10 == digits[7] - '0';
}

bool is_british(std::string_view digits)
{
    // 1234567 gives 112, so 82 after it makes 194, twice 97. By the other rule, with 55 more, it
    // would be 27. Digits after the ninth aren't looked at.
    const int sum = weighted_sum(digits.substr(0, 7), 8) + 10 * (digits[7] - '0') + digits[8] - '0';
    return sum % 97 == 0 || (sum + 55) % 97 == 0;
}

bool is_irish(std::string_view number)
{
    // A second letter counts by its place in the alphabet; W counts as zero, like none at all.
    // 1234567 gives 112, and 112 % 23 = 20 stands for T. With an A at the end it is 121 % 23 = 6,
    // so F, as in 1234567FA.
    const char second = number.size() > 8 && number[8] != 'W' ? static_cast<char>(number[8] - 'A' + 1) : '\0';
    const int sum = weighted_sum(number.substr(0, 7), 8) + 9 * second;
    return number[7] == "WABCDEFGHIJKLMNOPQRSTUV"[sum % 23];
}

// Those of a company have eight digits, those of a person ten.
bool is_czech(std::string_view digits)
{
    std::int64_t number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // 1234567 gives 112, which leaves 2 when divided by 11, so the last digit is 9. The outer % 10
    // turns 10 into 0 and 11 into 1. Numbers with nine digits pass without a check.
    return digits.size() == 8 ? (11 - weighted_sum(digits.substr(0, 7), 8) % 11) % 10 == digits[7] - '0'
                              : digits.size() != 10 || number % 11 == 0;
}

// Also true where the country's rule isn't known here.
bool has_right_check_digits(const std::string& number)
{
    // is_irish relies on these seven digits and the letter; an Irish number with a letter in
    // second place passes unchecked.
    static const Regex NEW_IRISH(R"(^IE\d{7}[A-Z])");
    const std::string_view text = number, rest = text.substr(std::min<std::size_t>(2, text.size()));
    return text.starts_with("DE")    ? is_german(rest)
           : text.starts_with("ATU") ? is_austrian(text.substr(3))
           : text.starts_with("GB")  ? is_british(rest)
           : text.starts_with("CZ")  ? is_czech(rest)
                                     : !NEW_IRISH.find(number) || is_irish(rest);
}

std::string without_blanks(std::string_view text)
{
    return replace_all(std::string(text), " ", "");
}

// Beside its label: "Finanzamt Lemgo, Steuernummer 313/5088/2417", "Federal Tax ID (EIN): 47-3310928.".
std::optional<std::string> local_tax_number_in(const std::string& text)
{
    // Up to 25 characters other than digits may stand between label and number. What follows must
    // not continue the number, so a longer one isn't cut short, while a full stop at the end of a
    // sentence does no harm.
    static const Regex NUMBER(
        R"((?i)\b(?:st(?:euer)?\W{0,3}(?:nummer|nr|no)|f?ein|tin|fed(?:eral)?\W{0,2}id|tax(?:payer)?\W?id\w*)\b\D{0,25}?)"
        R"((\d{2,5}[/ ]\d{3,5}(?:[/ ]\d{4,5})?|\d\d-\d{7}|\d{10,11}|\d{13})(?![\w/-]|[.,]\d))");
    const auto match = NUMBER.search(text);
    return match ? std::optional(without_blanks(*match->group(1))) : std::nullopt;
}

// With letters that recognition took for digits, if the check digits tell so.
std::optional<std::string> misread_tax_number_in(const std::string& text)
{
    static const Regex NUMBER(R"((?<!\w)(DE|ATU|CZ|GB) ?([\dOoQIlSBZ](?: ?[\dOoQIlSBZ]){7,9})(?!\w))");
    // Both are in the same order: the letter at one position was taken for the digit at the same
    // position.
    static const std::string_view LETTERS = "OoQIlSBZ", DIGITS = "00011582";
    const auto match = NUMBER.search(text);
    if (!match)
        return {};
    std::string digits(*match->group(2));
    for (char& c : digits)
        if (const std::size_t letter = LETTERS.find(c); letter != LETTERS.npos)
            c = DIGITS[letter];
    // "DE12345678B" becomes "DE123456788" and passes. The pattern above allows 8 to 10 digits for
    // each country, so the right length is checked only here.
    const auto number = european_tax_number_in(std::string(*match->group(1)) + digits);
    return number && has_right_check_digits(*number) ? number : std::nullopt;
}

struct PartyNumber
{
    cloud::FieldDataV2<std::string> field;
    // Points into the InvoiceLines that are read, so it is valid only as long as they are.
    const InvoiceLine* line = nullptr;
    bool is_customers = false;

    const std::string& number() const { return *field.value; }
    bool is_european() const // British ones may lack their country
    {
        static const Regex BRITISH(R"(^\d{9}$)");
        return has_letters(number()) || BRITISH.find(number());
    }
};

// Whoever has one for the whole of Europe may tell a local one too. Nothing where several are left.
cloud::TextField only_one(std::vector<const PartyNumber*> ids, const NumberOwners& owners)
{
    if (std::ranges::any_of(ids, &PartyNumber::is_european))
        std::erase_if(ids, [](const PartyNumber* id) { return !id->is_european(); });
    // For an empty list nothing is compared, so ids[0] isn't touched.
    auto are_several = [&] {
        return std::ranges::any_of(ids,
                                   [&](const PartyNumber* id) { return id->number() != ids[0]->number(); });
    };
    // The place on the page is asked only if numbers differ, and at least one is left afterwards.
    if (are_several() &&
        std::ranges::any_of(ids, [&](const PartyNumber* id) { return owners.is_near_vendor(*id->line); }))
        std::erase_if(ids, [&](const PartyNumber* id) { return !owners.is_near_vendor(*id->line); });
    // One company may tell those of several countries side by side.
    const bool are_of_one = std::ranges::all_of(ids, [&](const PartyNumber* id) {
        // A number that differs from the first needs letters, another country in front and a place
        // less than three line heights away. Then the first one stands for all; two different
        // numbers of one country give nothing.
        const Area &area = id->line->area, &first = ids[0]->line->area;
        return id->number() == ids[0]->number() ||
               (has_letters(id->number()) && id->number().substr(0, 2) != ids[0]->number().substr(0, 2) &&
                std::abs(area.y_min - first.y_min) < SIDE_BY_SIDE * first.height());
    });
    return ids.empty() || !are_of_one ? cloud::TextField() : ids[0]->field;
}

}

std::optional<std::string> tax_number_in(const std::string& text)
{
    static const Regex NUMBER(
        R"(^\W*([A-Z]{2,3}[\s-]?[A-Z]?\d[\dA-Z\s.-]{5,}|\d[\d\s/-]{6,}\d)(?:\W*$|[.,;)] |\W+(?:Finanzamt|FA|beim)\b))"),
        EUROPEAN("^(?:AT|BE|CZ|DE|DK|EE|EL|ES|FI|FR|GB|HR|HU|IE|IT|LT|LU|LV|MT|NL|PL|PT|SE|SI|SK)");
    if (const auto number = european_tax_number_in(text))
        return number;
    const auto match = NUMBER.search(text);
    if (!match)
        return {};
    std::string whole = without_blanks(trim(*match->group(1)));
    // Without a European country in front the number keeps its separators, as in 313/5088/2417.
    if (!EUROPEAN.find(whole))
        return whole;
    // "DE-123.456.788" is recognised once these are gone.
    std::erase_if(whole, [](char c) { return c == '-' || c == '.'; });
    return european_tax_number_in(whole); // one that lacks a digit was misread
}

std::optional<std::string> european_tax_number_in(const std::string& text)
{
    // A German IBAN has 20 digits after DE, so the digit after the ninth rules it out.
    static const Regex NUMBER(
        R"((?<![\w/-])(ATU(?: ?\d){8}|DE(?: ?\d){9}|GB(?: ?\d){9}(?:(?!000)\d{3})?|IE ?\d[A-Z\d]\d{5} ?[A-Z]{1,2}|CZ ?\d{8,10}|)"
        R"(SK ?\d{10}|(?:DK|FI|HU|LU|MT|SI)\d{8}|(?:EE|EL|PT)\d{9}|BE[01]\d{9}|PL\d{10}|)"
        R"((?:HR|IT|LV)\d{11}|SE\d{12}|LT\d{9}(?:\d{3})?|NL\d{9}B\d\d|)"
        R"(FR[A-Z\d]{2}\d{9}|ES[A-Z\d]\d{7}[A-Z\d])(?![\w/-]| ?\d))"), // no beginning of an IBAN
        SWISS(R"(\bCHE[- ]?(\d{3})[. ]?(\d{3})[. ]?(\d{3})(?!\d))"),
        BRITISH(R"((?i)\bVAT\W+(?:reg\w*|no|num\w*|id\w*)\b\D{0,25}(\d{3} ?\d{4} ?\d\d)(?! ?\d|[.,]\d))");
    // Blanks and dots end up in one form, so "CHE 123 456 789" can be compared with
    // "CHE-123.456.789".
    if (auto match = SWISS.search(text))
        return fmt::format("CHE-{}.{}.{}", *match->group(1), *match->group(2), *match->group(3));
    // Nine digits after a VAT label come last, as they lack a country; PartyNumber::is_european
    // knows them by their length.
    for (const Regex* pattern : {&NUMBER, &BRITISH})
        if (auto match = pattern->search(text))
            return without_blanks(*match->group(1));
    return {};
}

void read_tax_ids(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines, const NumberOwners& owners,
                  bool is_recognised)
{
    static const Regex EUROPEAN(
        R"(\bust\W{0,3}[il1]d|\buid\b|\bvat\W+(?:reg|no|id)|\bdic\b|\b(?:de|atu|cz)\d{4})"),
        LABEL_AT_END(
            R"((?:\bvat|\bust\W{0,3}id\w*|\bsteuer\W?n[a-z]+|\bst\W{0,3}nr|\btax id\w*)(?:\W+(?:reg[a-z]*|nr|no|num[a-z]*|id[a-z]*))*\W*$)");
    std::vector<PartyNumber> companies, ids;
    bool is_misread = false;
    for (const InvoiceLine& line : lines.all()) {
        const bool is_customers = owners.is_customers(line);
        if (std::ranges::find(COMPANY_NUMBER, line.label) != COMPANY_NUMBER.end())
            if (const auto number = lines.value_of(line, company_number_in))
                companies.push_back({*number, &line, is_customers});
        // A value that belongs to a label goes before whatever else the line holds.
        auto number = std::ranges::find(TAX_NUMBER, line.label) != TAX_NUMBER.end()
                          ? lines.value_of(line, tax_number_in)
                          : std::nullopt;
        // Does nothing once there is a number, so the order of the calls below is their priority.
        // The field gets the place of this line, even if the number is in the next row.
        auto look = [&](auto read) {
            if (const auto found = number ? std::nullopt : read(line.text()))
                number = lines.field(*found, line.area, line.page);
        };
        look(european_tax_number_in);
        // Where the label ends the line, its number may be in the next row, so both are read as
        // one text.
        if (const InvoiceLine* next = LABEL_AT_END.find(plain(line.text())) ? lines.next_row(line) : nullptr)
            look([&](const std::string& text) {
                const std::string both = text + " " + next->text();
                const auto european = european_tax_number_in(both);
                return european ? european : local_tax_number_in(both);
            });
        if (is_recognised)
            look(misread_tax_number_in);
        look(local_tax_number_in);
        if (number)
            ids.push_back({*number, &line, is_customers});
        // ids.back() is the number of this line only if one was just added, so number has to be
        // tested first.
        is_misread |= is_recognised && !is_customers && EUROPEAN.find(plain(line.text())) &&
                      !(number && ids.back().is_european());
    }
    auto of_party = [&](const std::vector<PartyNumber>& numbers, bool is_customer,
                        const cloud::TextField& others) {
        std::vector<const PartyNumber*> own;
        for (const PartyNumber& number : numbers)
            if (number.is_customers == is_customer && !(others && number.number() == *others->value))
                own.push_back(&number);
        return only_one(own, owners);
    };
    // The customer comes first, so that a number found for both isn't given to the vendor as well.
    invoice.customer->ico = of_party(companies, true, {});
    invoice.vendor->ico = of_party(companies, false, invoice.customer->ico);
    invoice.customer->tax_id = of_party(ids, true, {});
    invoice.vendor->tax_id = of_party(ids, false, invoice.customer->tax_id);
    // Dropped only after the choice, so no other number moves up in place of a misread one.
    for (cloud::TextField* id : {&invoice.customer->tax_id, &invoice.vendor->tax_id})
        if (is_recognised && *id && !has_right_check_digits(*(*id)->value))
            id->reset();
    // A line seems to name a European number that couldn't be read. only_one would have preferred
    // it, so a local number isn't given instead.
    if (is_misread && invoice.vendor->tax_id && !PartyNumber{*invoice.vendor->tax_id}.is_european())
        invoice.vendor->tax_id.reset();
}

}
