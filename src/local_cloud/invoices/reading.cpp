/*
 * Fills one invoice record from recognised lines of text with regular expressions and label lists;
 * read_invoice drives it and the other functions are its steps. Evidence goes from strong to weak:
 * a labelled value first, then a value behind a title, then one in a sentence, and the first step
 * that succeeds ends the search. Where equally good places contradict each other, several steps
 * give an empty field instead of choosing. The order of the steps matters, because later ones read
 * what earlier ones left in the record: the number uses the variable symbol, the account uses the
 * vendor's tax id, and the currency falls back on both account and tax id.
 */
#include "local_cloud/invoices/reading.h"

#include "local_cloud/invoices/names.h"
#include "local_cloud/invoices/paragraphs.h"
#include "local_cloud/invoices/parties.h"
#include "local_cloud/invoices/sums.h"
#include "local_cloud/invoices/terms.h"
#include "local_cloud/invoices/values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <cmath>
#include <map>
#include <set>
#include <tuple>

namespace tarvik::local_cloud {
namespace {

// More digits than this give no symbol at all; they are not cut. The pattern in
// find_variable_symbol has the same limit as \d{1,10}, so both must change together.
constexpr std::size_t LONGEST_SYMBOL = 10; // a Czech variable symbol

bool any_has(const InvoiceLines& lines, const Regex& pattern)
{
    // Each line is tested by itself, so a pattern can't match across two lines.
    return std::ranges::any_of(
        lines.all(), [&](const InvoiceLine& line) { return pattern.find(line.text()).has_value(); });
}

std::string digits_of(std::string text)
{
    // A comparison of characters instead of isdigit, so that the bytes of accented letters do no
    // harm: "FV26/088" becomes "26088".
    std::erase_if(text, [](char c) { return c < '0' || c > '9'; });
    return text;
}

// The line with what stands right of it.
std::string row_text(const InvoiceLines& lines, const InvoiceLine& line)
{
    // Starts at the given line: what stands left of it is not in the text. The parts are joined
    // with one blank, which the patterns of the callers count on.
    std::string text = line.text();
    for (const InvoiceLine* next = lines.right_of(line); next; next = lines.right_of(*next))
        text += " " + next->text();
    return text;
}

// Which "$" means, as other words tell. Empty = nobody knows; who names no other country means his own.
std::string dollar_of(const InvoiceLines& lines)
{
    static const Regex AMERICAN(R"(\bUSD\b|\bUS\$)");
    // Built once, at the first call. Besides codes and signs, tax numbers and company forms tell
    // the country. "CAD" counts only where no word follows, so "CAD drawing" is no currency.
    static const std::vector<std::pair<std::string, Regex>> OTHERS = [] {
        std::vector<std::pair<std::string, Regex>> others;
        for (const auto& [code, words] : std::vector<std::pair<std::string, std::string>>{
                 {"CAD", R"(\bCAD\b(?![ /-]?[A-Za-z])|\bCA\$|\bC\$|\b\d{9} ?RT ?\d{4}\b)"},
                 {"AUD", R"(\bAUD\b|\bAU?\$|\bA\.?B\.?N\.?:? ?\d\d ?\d{3} ?\d{3} ?\d{3}\b|\bPty\b|\bBSB\b)"},
                 {"NZD", R"(\bNZD\b|\bNZ\$|\bNZBN\b)"},
                 {"SGD", R"(\bSGD\b)"},
                 {"HKD", R"(\bHKD\b|\bHK\$)"}})
            others.emplace_back(code, Regex(words));
        return others;
    }();
    static const Regex FOREIGN_TAX(R"(\b(?:GST|HST|QST)\b)");
    // "USD" takes part like any other country: together with an Australian "ABN 12 345 678 901" it
    // makes the dollar ambiguous, and the result is empty.
    std::string dollar = any_has(lines, AMERICAN) ? "USD" : "";
    for (const auto& [code, words] : OTHERS)
        if (any_has(lines, words)) {
            if (!dollar.empty())
                return "";
            dollar = code;
        }
    // Without any country the dollar is American, unless GST, HST or QST is named: that tax tells
    // of another country but not which, so the result stays empty.
    return dollar.empty() && !any_has(lines, FOREIGN_TAX) ? "USD" : dollar;
}

// Of the whole invoice, where all amounts have the same. What is sold may be a "EUR pallet".
cloud::TextField find_currency(const InvoiceLines& lines)
{
    static const Regex OTHER_DOLLAR(R"(\b(?:AUD|NZD|SGD|HKD)\b|\b(?:AU?|NZ|HK)\$)"),
        AMONG_WORDS(R"(\p{L}\s+[A-Z]{3}\s+\p{L})");
    // Found once for the whole invoice, since a line with a bare "$" can't tell by itself which
    // dollar it means.
    const std::string dollar = dollar_of(lines);
    cloud::TextField found;
    std::map<std::string, bool> currencies; // whether it stands anywhere but among words
    for (const InvoiceLine& line : lines.all()) {
        const std::string own = currency_in(line.text());
        const bool is_dollar = own == "USD" || own == "CAD" || OTHER_DOLLAR.find(line.text());
        // One line in an unknown dollar ends the search, even if another currency was found before
        // it.
        if (is_dollar && dollar.empty())
            return {};
        const std::string currency = is_dollar ? dollar : own;
        if (currency.empty())
            continue;
        // The whole line is tested: in "Rental EUR pallet" the code has words on both sides, in
        // "Total EUR 120" it has not.
        const bool is_apart = !AMONG_WORDS.find(line.text());
        // The first place is kept until a better one comes: a currency seen only among words gives
        // way to one that stands apart, and one that stands apart is not replaced any more. The
        // lookup can't add a key, because the found value was entered when it was found.
        if (!found || (is_apart && !currencies[*found->value]))
            found = lines.field(currency, line.area, line.page);
        currencies[currency] |= is_apart;
    }
    // A single currency is good even if it stands only among words. Of several, exactly one must
    // stand apart: EUR among words and CZK apart give CZK, but both apart give nothing. In the
    // first case the found field is already the one apart.
    const auto apart =
        std::ranges::count_if(currencies, [](const auto& currency) { return currency.second; });
    return currencies.size() > 1 && apart != 1 ? cloud::TextField() : found;
}

// Where none is printed, or with a sign that can't be read: what the vendor's tax id and account tell, or
// that all addresses are American.
cloud::TextField currency_of_country(const cloud::InvoiceDataV2& invoice, const InvoiceLines& lines)
{
    static const Regex SIGN(R"([$£]|\b[A-Z]{2,3}\$|\b(?:AUD|NZD|SGD|HKD|USD|CAD|GBP|CHF|PLN|CZK|EUR)\b)");
    static const std::map<std::string, std::string, std::less<>> CURRENCIES{
        {"DE", "EUR"}, {"AT", "EUR"}, {"IE", "EUR"}, {"SK", "EUR"}, {"CZ", "CZK"}, {"GB", "GBP"}};
    // The vendor is used without a test, so it must be set before the call, and the bank accounts
    // must have been read.
    const auto& tax_id = invoice.vendor->tax_id;
    const cloud::TextField iban =
        invoice.bank_accounts.empty() ? cloud::TextField() : invoice.bank_accounts.front().iban;
    const cloud::TextField country = iban ? iban : tax_id;
    // Any printed sign or code ends it here: what find_currency could not settle is not to be
    // overruled by the country.
    if (any_has(lines, SIGN))
        return {};
    // An IBAN goes before the tax id. A value that begins with digits tells no country and leads
    // on to the search for American towns.
    if (country && has_letters(country->value->substr(0, 2))) {
        const auto found = CURRENCIES.find(country->value->substr(0, 2));
        // A tax id that begins with other letters than the IBAN contradicts it, and then there is
        // no currency. One of digits only doesn't count against it.
        const bool is_other = tax_id && has_letters(*tax_id->value) &&
                              tax_id->value->substr(0, 2) != country->value->substr(0, 2);
        return found == CURRENCIES.end() || is_other
                   ? cloud::TextField()
                   : cloud::TextField({found->second, country->bound_box, country->page_index});
    }
    // The whole row is tested, because a town and what follows it may be separate lines side by
    // side.
    for (const InvoiceLine& line : lines.all())
        if (is_american_town(row_text(lines, line)))
            return lines.field(std::string("USD"), line.area, line.page);
    return {};
}

// Dates that can be read only one way tell it, else the address or the currency.
SlashDates slash_dates(const InvoiceLines& lines)
{
    // A number above 12 can't be a month: "25/3/24" has the day first, "3/25/24" the month.
    static const Regex DAY_FIRST(R"(\b(?:1[3-9]|[23]\d)/\d\d?/\d\d)"),
        MONTH_FIRST(R"(\b\d\d?/(?:1[3-9]|[23]\d)/\d\d)");
    // Goes before the other tests, so one such date outweighs an American address.
    if (any_has(lines, DAY_FIRST))
        return SlashDates::day_first;
    if (any_has(lines, MONTH_FIRST) || std::ranges::any_of(lines.all(), [](const InvoiceLine& line) {
            return is_american_town(line.text());
        }))
        return SlashDates::month_first;
    // Only American dollars leave it open. No currency at all means the day is first, as any other
    // currency does.
    const cloud::TextField currency = find_currency(lines);
    return currency && *currency->value == "USD" ? SlashDates::unknown : SlashDates::day_first;
}

// "19-2000145399/0800" has the number of the account between its prefix and the bank. Czech and Slovak banks
// write it so.
cloud::InvoiceBankAccountV2 local_account(const cloud::FieldDataV2<std::string>& number, bool is_slovak)
{
    // All parts get the box and page of the whole number, as there is none for a single part.
    auto part = [&](std::string text) {
        return cloud::FieldDataV2<std::string>{std::move(text), number.bound_box, number.page_index};
    };
    const std::string& text = *number.value;
    // For "19-2000145399/0800" the dash is at 2 and the slash at 13, so the account is the 10
    // characters from 3 on, the bank "0800" and the prefix "19". Without a dash the account starts
    // at 0 and has no prefix. The slash must be there, since the bank's code is what follows it.
    std::size_t dash = text.find('-'), slash = text.find('/');
    std::size_t start = dash == std::string::npos ? 0 : dash + 1;
    cloud::LocalBankAccountV2 account{.bank_code = part(text.substr(slash + 1)),
                                      .account_code = part(text.substr(start, slash - start))};
    if (start > 0)
        account.account_prefix = part(text.substr(0, dash));
    return {.country_code = part(is_slovak ? "SK" : "CZ"), .local_account = account};
}

// From which the customer's money is fetched: "wird von Ihrem Konto DE... abgebucht".
bool tells_debit(const std::string& text)
{
    static const Regex DEBIT(
        R"(\bihre[mns]? (?:bank|giro)?(?:konto|verbindung)|your (?:bank )?account|abgebucht|abbuch|)"
        R"(eingezogen|einzieh|lastschrift|direct debit|inkas|vaseho uctu)");
    static const Regex TRANSFER( // "if that fails, pay to"
        R"(uberweisen sie\b(?! nicht)|(?:uhrad|zapla|pouka)z?te\b|\b(?:pay|transfer)(?: (?:it|this|the amount))? (?:in)?to\b)");
    // The patterns are written for this form, in small letters without accents. A request to
    // transfer outweighs the words of a debit, but "überweisen Sie nicht" is no such request.
    const std::string sentence = plain(text);
    return DEBIT.find(sentence) && !TRANSFER.find(sentence);
}

// "Sort code 40-22-91, account 71830254" and "Routing 021000089, account no. 1234567": British and American
// banks.
std::optional<cloud::InvoiceBankAccountV2> foreign_account(const InvoiceLines& lines,
                                                           const TellsOwner& is_customers)
{
    // A sort code needs its label, or an account number of eight digits within 25 characters
    // behind it. So the code is in the first group or in the second, and the reader of the match
    // has to look at both.
    static const Regex SORT_CODE(
        R"((?i)(?:\b(?:sort(?:ing)? ?(?:code)?|s/c)\W{0,3}(\d\d[- ]?\d\d[- ]?\d\d)|(?<![\d-])(\d\d-\d\d-\d\d)(?=\D{1,25}\d{8}\b))(?![\d-]))"),
        ROUTING(R"((?i)\b(?:routing|aba|rtn)\b\D{0,25}(\d{9})(?!\d))"),
        BRITISH(
            R"((?i)(?:\ba(?:cc?(?:oun)?t?|/c)\b\D{0,12}|\d\d-\d\d-\d\d\W+(?:(?:and )?(?:the )?(?:number|no|num)\W+)?)(\d{8})(?!\d))"),
        AMERICAN(R"((?i)\b(?:acc(?:oun)?t|a/c|checking|savings)\b\D{0,12}(\d{6,17})(?!\d))");
    // All lines are tried for a British bank before any is tried for an American one.
    for (const auto& [bank, account, country] :
         {std::tuple(&SORT_CODE, &BRITISH, "GB"), std::tuple(&ROUTING, &AMERICAN, "US")})
        for (const InvoiceLine& line : lines.all()) {
            const InvoiceLine* below = lines.below(line); // the text goes on there
            const std::string text = row_text(lines, line) + (below ? " " + row_text(lines, *below) : "");
            // The test belongs to the line where the search starts, not to its neighbours. The
            // caller may pass any reason to skip a line, as read_account does with tells_debit.
            const auto code = is_customers(line) ? std::nullopt : bank->search(text);
            if (!code)
                continue;
            // In the same row, or in those around it.
            for (const InvoiceLine* place : {&line, below, lines.above(line)})
                if (const auto number = place
                                            ? account->search(place == &line ? text : row_text(lines, *place))
                                            : std::nullopt) {
                    // The bank's code gets the place of the account number too, even if it was
                    // read in another row.
                    auto part = [&](std::string_view text) {
                        return lines.field(std::string(text), place->area, place->page);
                    };
                    return cloud::InvoiceBankAccountV2{
                        .country_code = part(country),
                        .local_account = cloud::LocalBankAccountV2{
                            .bank_code = part(code->group(1) ? *code->group(1) : *code->group(2)),
                            .account_code = part(*number->group(1))}};
                }
        }
    return {};
}

// A British one has the bank's code and the account's number in it, so that a misread one can be completed.
cloud::TextField iban_of(const cloud::LocalBankAccountV2& account, const InvoiceLines& lines)
{
    static const Regex START(R"(\bGB\d\d ?[A-Z]{4})");
    // "40-22-91" and "71830254" give the 14 digits that end a British IBAN.
    const std::string digits = digits_of(*account.bank_code->value + *account.account_code->value);
    for (const InvoiceLine& line : lines.all()) {
        const std::string text = line.text();
        // Only the country, check digits and the bank's letters are taken from the print, the rest
        // from the account. The result counts only if iban_in accepts the whole.
        if (const auto start = START.find(text))
            if (const auto iban = iban_in(text.substr(start->start, start->size()) + digits))
                return lines.field(*iban, line.area, line.page);
    }
    return {};
}

// Tries an IBAN, then a Czech or Slovak number, then a British or American one, and writes only
// the first kind it finds. If there is none, the accounts stay as they were. The vendor must be
// set before, because his tax id is read here.
void read_account(cloud::InvoiceDataV2& invoice, const InvoiceLines& lines,
                  const std::vector<Paragraph>& paragraphs, const TellsOwner& is_customers)
{
    // Lines are compared by address, so the paragraphs must be made from these same lines. A line
    // in no paragraph counts as not debited.
    auto is_debited = [&](const InvoiceLine& line, const std::string& number) { // in the same sentence
        for (const Paragraph& paragraph : paragraphs)
            for (const Paragraph::Part& part : paragraph.parts)
                if (part.line == &line) {
                    // At the start of a paragraph the sentence may have begun in the line above,
                    // so that is put before it. Its length then shifts every position in the text.
                    const InvoiceLine* above = part.start == 0 ? lines.above(line) : nullptr;
                    const std::string before = above ? above->text() + " " : "";
                    const Paragraph whole{before + paragraph.text, {}};
                    // Only four characters are looked for, because a printed number may have a
                    // blank after them, as "DE12 3456". If they are not found, the last sentence
                    // of the text is judged, which the std::min below ensures.
                    const std::size_t place =
                        whole.text.find(number.substr(0, 4), before.size() + part.start);
                    const auto [start, end] = whole.sentence_at(std::min(place, whole.text.size() - 1));
                    return tells_debit(whole.text.substr(start, end - start));
                }
        return false;
    };
    // Also without a label: its check digits tell that it is one.
    auto first = [&](auto read) {
        // Gives the first number that is neither the customer's nor debited; a refused one doesn't
        // end the search. The reader is a parameter, so that IBANs and local numbers share these
        // rules.
        cloud::TextField found;
        for (const InvoiceLine& line : lines.all()) {
            // Once one is found, the remaining lines are passed over. A neighbour is joined only
            // if its first word has digits and the line alone gave nothing; the field then has the
            // area of the first line only.
            auto number = found ? std::nullopt : read(line.text());
            for (const InvoiceLine* next :
                 {lines.right_of(line), lines.below(line), lines.next_row(line)}) // it was broken
                if (!found && !number && next && has_digits(next->words.front().box.text))
                    number = read(line.text() + " " + next->text());
            if (number && !is_customers(line) && !is_debited(line, *number))
                found = lines.field(*number, line.area, line.page);
        }
        return found;
    };
    cloud::TextField iban = first(iban_in);
    if (!iban) { // the only one may stand below the customer's address
        // A set, so that one IBAN printed twice still counts as one. Two different ones leave it
        // open whose they are, and neither is taken.
        std::set<std::string> numbers;
        for (const InvoiceLine& line : lines.all())
            if (const auto number = iban_in(line.text()); number && !is_debited(line, *number)) {
                iban = lines.field(*number, line.area, line.page);
                numbers.insert(*number);
            }
        if (numbers.size() != 1)
            iban.reset();
    }
    if (iban) {
        invoice.bank_accounts = {{.iban = iban, .swift = lines.find(SWIFT, bic_in)}};
        return;
    }
    auto number = lines.find(LOCAL_ACCOUNT, local_account_in);
    if (!number)
        number = first(checked_local_account_in);
    if (number) {
        // Without a tax id the account counts as Czech.
        const auto& tax_id = invoice.vendor->tax_id;
        invoice.bank_accounts = {local_account(*number, tax_id && tax_id->value->starts_with("SK"))};
        return;
    }
    // The second try admits lines that seem to be the customer's, but passes over those that tell
    // of a debit.
    auto account = foreign_account(lines, is_customers);
    if (!account)
        account = foreign_account(lines, [](const InvoiceLine& line) { return tells_debit(line.text()); });
    if (account) {
        // Replaces the whole account, so that the bank's code and number are no longer given
        // beside the IBAN.
        if (const cloud::TextField whole = iban_of(*account->local_account, lines))
            account = {.iban = whole, .swift = lines.find(SWIFT, bic_in)};
        invoice.bank_accounts = {*account};
    }
}

// "Invoice for heating no. 4711", but no number of what was sold, or to whom. A sign or a year before the
// label tells that it belongs to the title: "Invoice for painting the stairs (contract 12), no. 4711".
std::optional<std::string> number_of_what(const std::string& text, bool is_apart)
{
    // Ends just before the number, which the lookahead only tests: it must have four digits in a
    // row, perhaps behind a short word. So the end of a match is where the number begins.
    static const std::string NUMBER =
        R"((?:nr|no|c|cislo|nummer|number)\b\W*(?=(?:[a-z]{1,4} )?[\da-z/-]*\d{4}))";
    // The first allows one or two words before the label: "for heating no. 4711". The second
    // allows more, if a sign, a year or a bracket closes the title.
    static const Regex NEAR(R"(^\W*(?:[a-z]+\W+){1,2})" + NUMBER),
        APART(
            R"(^(?:[^()]*\)|\W*(?:(?:[a-z]+|20\d\d|\([^)]*\))\W+){0,8}(?:[a-z]+\s?[,–-]|20\d\d|\([^)]*\)))\W*)" +
            NUMBER),
        OTHER(
            R"(auftrag|bestell|kund|order|objednav|vertrag|contract|smlouv|projekt|project|lieferschein|angebot|)"
            R"(quot|konto|account|zakazn|customer|zahler|meter|wohnung|flat|unit|fahrzeug|rechnung|invoice|faktur|)"
            R"(\b(?:zu|zur|k|ke|to)\b)"),
        REMARK(R"((?:\(|^)[^()]*\))"); // the label may have taken its first sign
    const std::string label = plain(text);
    const auto span = (is_apart ? APART : NEAR).find(label);
    if (!span)
        return {};
    std::string what = label.substr(0, span->end);
    // Brackets go before the words are judged: "(contract 12)" would otherwise refuse the number
    // in "for painting the stairs (contract 12), no. 4711". Each round removes at least the
    // closing bracket, so the loop ends.
    while (const auto remark = REMARK.find(what))
        what.erase(remark->start, remark->size());
    if (OTHER.find(what))
        return {};
    // Without accents a text may be shorter: what is behind the label is counted from the end.
    return number_in(text.substr(text.size() - (label.size() - span->end)));
}

// "Faktura za stavební práce č. FV26/088" with the variable symbol 26088, which repeats its digits.
std::optional<std::string> number_of_symbol(const std::string& text, const std::string& symbol)
{
    // The last word, or the whole text if it has no blank, as npos + 1 is 0.
    const std::string number = text.substr(text.rfind(' ') + 1);
    return digits_of(number) == symbol ? number_in(number) : std::nullopt;
}

// "Work on the roof - our invoice number 20917", "Hall hire - invoice 26/118". But "relating to invoice no.
// 4711" is about another one.
std::optional<std::string> number_in_sentence(const std::string& text)
{
    // Three forms: with a word for "number", with at least five digits right behind the title, or
    // after a dash, colon or comma if the number ends the text.
    static const Regex LABEL(
        R"((?i)\b(?:invoice|bill|rechnungs?|faktur[ay]|honorarnote|vyúčtování)[- ]?(?:number|no|nr|nummer|č|číslo)\b[.:]*\s*(?=[A-Z]*[\d(#]|[A-Z]{1,5}[-/ ])|)"
        R"((?i)\b(?:invoice|rechnung|faktura|daňový doklad)\s+(?=[A-Z]{0,3}-?\d{5})|)"
        R"((?i)[-–:,]\s(?:invoice|rechnung|faktura)\s+(?=[A-Z]{0,4}[-/]?\d[\w/-]{2,}$))"),
        OTHER(
            R"(\b(?:auf|zu|zur|gegen|storn\w*|credit\w*|korr\w*|oprav\w*|relat\w+|previous|last|against|original|pa(?:y|id)\w*|received|bezahl\w*|erhalten|uhra\w+|statt|abzugl\w*|minus|less|k|ke|bezug|puvodni|odpocet|zaloh\w*)\W+(?:\w+\W+){0,3}$)");
    // Only what stands before the label is judged, with up to three words between: "relating to"
    // spoils the number, the same words behind it don't.
    const auto label = LABEL.find(text);
    if (!label || OTHER.find(plain(text.substr(0, label->start))))
        return {};
    // Cuts the rest at the first word that begins with two small letters, so number_in gets only
    // "44817".
    static const Regex NEXT_WORD(R"(\s\p{Ll}{2})"); // "44817 when paying" is no town
    const std::string rest = text.substr(label->end);
    const auto next = NEXT_WORD.find(rest);
    return number_in(next ? rest.substr(0, next->start) : rest);
}

// With which authorities ask for their money: "unter Angabe des Kassenzeichens 5.0411.008837.4".
std::optional<std::string> cash_sign_in(const std::string& text)
{
    static const Regex LABEL(R"((?i)\b(?:kassen|buchungs)zeichens?\b[.:]*\s*(?=[A-Z]{0,3}[\d.]+))");
    const auto label = LABEL.find(text);
    return label ? number_in(text.substr(label->end)) : std::nullopt;
}

// A letter has no number but its own reference: "Here is the bill (our ref. FN/0226/11)".
std::optional<std::string> own_reference_in(const std::string& text)
{
    static const Regex LABEL(
        R"((?i)\b(?:our ref(?:erence)?|unser(?:e)? (?:zeichen|referenz)|(?:akten|geschäfts)zeichen|ref(?:erence)? no|zahlungsreferenz|verwendungszweck|payment ref(?:erence)?|bitte (?:bei \w+ )?angeben|bei \w+ bitte angeben)\b[.:]*\s*#?)");
    const auto label = LABEL.find(text);
    const auto number = label ? number_in(text.substr(label->end)) : std::nullopt;
    // Shorter ones are refused, as these labels also stand before initials or the like.
    return number && number->size() > 3 ? number : std::nullopt;
}

// "Rechnung 4711" says more than the number of some document. But "Rechnung 2026" is no number.
cloud::TextField find_number(const InvoiceLines& lines, const cloud::TextField& symbol)
{
    static const Regex YEAR(R"(^20\d\d$)"), MONTH(R"(^(?:0?[1-9]|1[0-2])/20\d\d$)");
    if (auto number = lines.find(INVOICE_NUMBER, number_in))
        return number;
    // Reads the text behind a title in the same line. Numbers of one or two characters, years and
    // months such as "03/2026" are passed over, and the search goes on with the next line.
    auto behind = [&](const Labels& titles, auto read) {
        for (const InvoiceLine& line : lines.all())
            if (std::ranges::find(titles, line.label) != titles.end() && !line.is_label() &&
                lines.is_whole(line))
                if (const std::optional<std::string> number = read(line.value());
                    number && number->size() > 2 && !YEAR.find(*number) && !MONTH.find(*number))
                    return cloud::TextField(
                        lines.field(*number, line.area_from(line.label_length), line.page));
        return cloud::TextField();
    };
    if (auto number = behind(INVOICE_TITLE, number_in))
        return number;
    auto text_with_value = [&](const InvoiceLine& line) { // which may stand below a sentence
        static const Regex LABEL_AT_END(R"((?i)zeichens?\W*$)");
        const InvoiceLine* next = LABEL_AT_END.find(line.text()) ? lines.next_row(line) : nullptr;
        return next ? line.text() + " " + next->text() : line.text();
    };
    // The same number may stand in several lines, but two different ones give nothing. The caller
    // then goes on to its next, weaker kind of evidence.
    auto only = [&](auto read) { // wherever it stands in a line
        cloud::TextField found;
        for (const InvoiceLine& line : lines.all())
            if (const std::optional<std::string> number = read(text_with_value(line))) {
                if (found && *found->value != *number)
                    return cloud::TextField();
                found = lines.field(*number, line.area, line.page);
            }
        return found;
    };
    // What stands near a mere title may be a part of a date.
    auto long_number_in = [](const std::string& text) {
        const auto number = number_in(text);
        return number && number->size() > 2 && !YEAR.find(*number) ? number : std::nullopt;
    };
    if (auto number = lines.find(DOCUMENT_NUMBER, number_in))
        return number;
    if (auto number = behind(DOCUMENT_TITLE, number_in))
        return number;
    for (const InvoiceLine& line : lines.all()) // "Beleg" beside "RG884120", or above it
        if (line.is_label() && std::ranges::count(DOCUMENT_TITLE, line.label))
            for (const InvoiceLine* value : {lines.right_of(line), lines.below(line)})
                if (const auto number = value ? number_in(value->text()) : std::nullopt;
                    number && digits_of(*number).size() > 4)
                    return lines.field(*number, value->area, value->page);
    // The strict form is tried on all lines before the loose one, so that a near number wins over
    // one behind a long title.
    for (const auto& [titles, is_apart] :
         {std::pair(&INVOICE_TITLE, false), std::pair(&INVOICE_TITLE, true), std::pair(&INVOICE_FOR, true)})
        if (auto number =
                behind(*titles, [&](const std::string& text) { return number_of_what(text, is_apart); }))
            return number;
    // The symbol confirms the number here, so neither a label nor four digits in a row are needed.
    if (auto number = behind(INVOICE_TITLE, [&](const std::string& text) {
            return symbol ? number_of_symbol(text, *symbol->value) : std::nullopt;
        }))
        return number;
    if (auto number = lines.find(INVOICE_TITLE, long_number_in))
        return number;
    if (auto number = only(number_in_sentence))
        return number;
    for (const InvoiceLine& line : lines.all()) // but "§ 4 Nr. 12"
        if (std::ranges::find(LONE_NUMBER, line.label) != LONE_NUMBER.end() && !line.is_continued) {
            // With "Invoice" left of "No." even a short number such as "12" is taken. Otherwise it
            // needs three characters and must not be a year.
            const InvoiceLine* left = lines.left_of(line);
            const bool follows_title =
                left && left->is_label() && std::ranges::count(INVOICE_TITLE, left->label);
            if (auto number =
                    follows_title ? lines.value_of(line, number_in) : lines.value_of(line, long_number_in))
                return number;
        }
    if (auto number = only(cash_sign_in))
        return number;
    return only(own_reference_in);
}

// Also in a sentence: "s variabilním symbolem 2026211".
cloud::TextField find_variable_symbol(const InvoiceLines& lines)
{
    // Up to three signs may stand before any number, but words only before four digits. In "VS pro
    // platbu 1180447" these are " pro platbu ". The end refuses sums and dates: "VS 1180,50" gives
    // nothing.
    static const Regex SYMBOL( // "VS pro platbu 1180447"
        R"((?i)\b(?:variabiln\w+ symbol\w*|var\. ?symbol\w*|v\. ?s\.|VS\b(?![-/]))(?:\W{1,3}(?=\d)|[^\d,;]{1,25}(?=\d{4}))(\d{1,10})\b(?![.,/]\d))");
    if (auto found = lines.find(VARIABLE_SYMBOL, number_in))
        return found;
    auto symbol_in = [&](const InvoiceLine& line) {
        // A label at the end of its line has its number in the next row, which is joined only in
        // this case.
        static const Regex BROKEN(R"((?i)\bvariabiln\w+(?: symbol\w*)?\W*$)");
        const InvoiceLine* next = BROKEN.find(line.text()) ? lines.next_row(line) : nullptr;
        return SYMBOL.search(row_text(lines, line) + (next ? " " + next->text() : ""));
    };
    cloud::TextField found;
    for (const InvoiceLine& line : lines.all())
        if (auto match = symbol_in(line)) {
            const std::string symbol(*match->group(1));
            // Two different symbols leave it open which one is meant, so none is given.
            if (found && *found->value != symbol)
                return {};
            found = lines.field(symbol, line.area, line.page);
        }
    return found;
}

// "As variable symbol please state the invoice's number." Or its digits stand beside what is left of the
// label.
cloud::TextField symbol_from_number(const InvoiceLines& lines, const cloud::FieldDataV2<std::string>& number,
                                    const std::string& of_what)
{
    // Made anew at each call, because the digits and the kind of number are part of the pattern.
    // The kind is itself a pattern with "|" between its words, small and without accents; the
    // digits need no escaping.
    static const std::string SYMBOL = R"(\bvar(?:iabiln\w+|\.)? symbol)";
    const std::string digits = digits_of(*number.value),
                      its = R"(\bc(?:islo|\.) (?:teto |vasi )?(?:)" + of_what + ")";
    const Regex symbol(SYMBOL + R"(\w*[^.]{0,30})" + its + "|" + its + "[^.]{0,30}" + SYMBOL + "|" + digits +
                       R"( ?\((?:[a-z]+ )?)" + SYMBOL);
    const bool is_told = std::ranges::any_of(lines.all(), [&](const InvoiceLine& line) {
        const std::string row = row_text(lines, line);
        // What follows the six letters of "symbol" must be exactly the digits: "symbol 26088"
        // confirms the number "FV26/088".
        if (const std::size_t label = row.find("symbol"); label != row.npos)
            if (number_in(row.substr(label + 6)) == digits)
                return true;
        const InvoiceLine* next = lines.below(line);
        return symbol.find(plain(line.text() + (next ? " " + next->text() : ""))).has_value();
    });
    // Empty digits would let the last form of the pattern match without any number, so such a
    // match is thrown away here.
    if (!is_told || digits.empty() || digits.size() > LONGEST_SYMBOL)
        return {};
    return cloud::FieldDataV2<std::string>{digits, number.bound_box, number.page_index};
}

}

// The order of the calls is part of the result, since each step may read fields that were filled
// before it. The spellings are only handed on to read_parties.
cloud::InvoiceDataV2 read_invoice(const InvoiceLines& lines, const Spellings* spellings)
{
    cloud::InvoiceDataV2 invoice;
    // Read before the number, which it can confirm. If it is missing, the number found next may
    // serve as the symbol in turn, and after that the order number.
    invoice.variable_symbol = find_variable_symbol(lines);
    invoice.invoice_id = find_number(lines, invoice.variable_symbol);
    if (!invoice.variable_symbol && invoice.invoice_id)
        invoice.variable_symbol =
            symbol_from_number(lines, *invoice.invoice_id, "faktury|dokladu|vyuctovani");
    const std::vector<Paragraph> paragraphs = paragraphs_of(lines);
    read_dates(invoice, lines, paragraphs, slash_dates(lines));
    if (auto order = lines.find(ORDER_NUMBER, number_in))
        invoice.order_number = {order};
    if (!invoice.variable_symbol && !invoice.order_number.empty())
        invoice.variable_symbol = symbol_from_number(lines, *invoice.order_number[0], "objednavky");
    // read_parties runs first, as its result is an argument, so its changes to the invoice are
    // there when read_account looks at the vendor's tax id.
    read_account(invoice, lines, paragraphs, read_parties(invoice, lines, spellings));
    // Assigns the whole total, so the currency must be set after it.
    invoice.primary_total = read_sums(lines);
    invoice.primary_total->currency = find_currency(lines);
    // Needs the vendor and the accounts from the steps above and therefore comes last.
    if (!invoice.primary_total->currency)
        invoice.primary_total->currency = currency_of_country(invoice, lines);
    return invoice;
}

}
