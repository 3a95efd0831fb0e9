/*
 * Finds the amounts of money on a page and tells from the words around each, or from the numbers
 * themselves, whether it is net, tax, total, due, already paid and so on. Amounts builds a Reader,
 * whose constructor works in passes that need each other's results: the tax rates of the page,
 * then the split of the lines into label and closing amounts, then the rows, and last the
 * sentences. role_of turns a label into a role by trying patterns in a fixed order. Afterwards the
 * Reader also answers whether the page as a whole charges tax, and whether it gives a reason for
 * charging none.
 */
#include "local_cloud/invoices/amounts.h"

#include "local_cloud/invoices/tax_ids.h"
#include "local_cloud/invoices/values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace tarvik::local_cloud {
namespace {

// Used in three ways: rates above it are ignored, a larger share of the net can't be its tax, and
// a number of at most 30.00 in a row may be a rate printed without its sign.
constexpr double HIGHEST_RATE = 30; // of tax, in percent
constexpr int SAME_LABEL = 2;       // so close are the parts of one, in heights of a line

// "V.A.T." is "vat".
std::string without_points(const std::string& text)
{
    auto is_letter = [&](std::size_t i) { return i < text.size() && has_letters(text.substr(i, 1)); };
    std::string result;
    // A point goes only if a single letter stands before it and a letter behind it. "v.a.t."
    // becomes "vat.", with the last point kept, while the point in "incl.vat" stays because two
    // letters precede it.
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] != '.' || i == 0 || !is_letter(i - 1) || (i > 1 && is_letter(i - 2)) || !is_letter(i + 1))
            result += text[i];
    return result;
}

// Recognition overlooks blanks: "TAX9.25%ON MATERIAL".
std::string with_blanks(std::string text)
{
    // Two letters are needed on the side of the text, so "tax9.25%on" becomes "tax 9.25% on", but
    // "13b" stays in one piece.
    static const Regex BORDER(R"((?<=[a-z]{2})(?=\d)|(?<=[\d%])(?=[a-z]{2}))");
    std::size_t from = 0;
    for (auto border = BORDER.find(text); border; border = BORDER.find(text, from)) {
        text.insert(border->start, " ");
        from = border->start + 1;
    }
    return text;
}

// What no tax is taken on: "Steuerfreie Leistungen", "Exempt training".
bool is_untaxed(const std::string& label)
{
    // These labels often name the tax as well. role_of therefore asks for them before it looks for
    // tax and calls the amount net, and name gives it a rate of 0.
    static const Regex UNTAXED(
        R"(steuerfrei|steuerbefreit|nicht (?:umsatz)?steuerbar|\bo\W{0,2}(?:mwst|ust)\b|\b(?:vat|tax)?\W?exempt\b|zero.rated|non.?taxable|not taxable|)"
        R"(outside (?:the )?scope|osvobozen|oslobod|\bmimo dph\b|\b(?:no|kein\w*) (?:vat|tax|mwst|ust|umsatzsteuer)\b)");
    return UNTAXED.find(label).has_value();
}

// What the text before an amount, in small letters without accents, says about it. An invoice for a part of
// the price calls its own sums as others call what was paid before.
Role role_of(const std::string& text, bool is_for_part)
{
    // The first pattern that fits decides, so the order of the checks below is part of the rules.
    // A pattern added or moved changes the role of labels that fit several of them.
    const std::string label = with_blanks(without_points(text));
    static const Regex NUMBER(
        R"(\b(?:id|uid|ico|dic|idnr|iban|reg|symbol\w*)\b|\bvat (?:id|reg)|steuern(?!\b)|kunden|konto|)"
        R"([a-z][ .-]*\b(?:nr|no|number|cislo)\b(?!\W*\d+ vv\b))"), // but "Umsatzsteuer Nr. 7008 VV RVG"
        WHOLE_ORDER( // of which the invoice asks for a part, or what others asked for
            R"(\b(?:contract|budget|project|estimate) (?:total|amount|sum|value|price)|\bto date\b|^\W*remaining\W*$|(?:remaining|left|still) to (?:bill|invoice)|(?:previously|already) (?:billed|invoiced|certified)|\b(?:dle|podle) smlouvy|laut vertrag|gemass vertrag|per contract|)"
            R"(\b(?:previous|prior|old|opening|past due|overdue) (?:balance|amount|charges)|(?:balance|amount) (?:brought |carried )?forward|altsaldo|saldovortrag|vorsaldo|predchozi\w* (?:zustat|dluh|nedoplat)|)"
            R"((?:drive|dosud|jiz) (?:vy)?fakturovan|fakturovan\w* drive|bereits (?:berechnet|abgerechnet)|auftragssumme|auftragswert|vertragssumme|bisher (?:abgerechnet|berechnet))"),
        CHANGE(
            R"(rabatt|nachlass|\bskonto|discount|\bslev|zlav|versand|shipping|freight|porto|postage|carriage|delivery|)"
            R"(doprav|postovn|rundung|rounding|zaokr|gebuhr|handling|surcharge|zuschlag|\bfees?\b|provision|commission|gratuity|)"
            R"(trinkgeld|service charge|nebenkosten|prirazk|insurance|versicherung)"),
        PAID(
            R"(anzahlung|abschlag|vorauszahlung|teilzahlung|bereits|\bgezahlt|\bbezahlt|erhalten|\bpaid\b|payments?\b|)"
            R"(deposit|prepa|zaloh|zaplaceno|zaplatene|uhrazen|uhraden|received|guthaben)"),
        PART(
            R"(^\W*(?:abschlag|anzahlung|akonto|teilzahlung|deposit|zaloha)\w*\W+(?:netto|brutto|net|gross|total|gesamt|celkem)\b)"),
        DUE(R"(amount due|balance|total due|due now|\brest|\boffen|noch zu|owing|nachzahlung|nedoplat|zbyva|zostava|doplat|verbleib|outstanding|)"
            R"(falliger betrag|gesamt fallig)"),
        TAX(R"(mwst|\bm ?w ?st\b|\bust\b|\bu st\b|steuer(?:n|betrag|summe|satz|anteil)?\b|\bvat\b|\bdph\b|\b[ghpq]st\b|\bdan[ei]?\b|)" // but "tax return"
            R"((?<!income )(?<!property )(?<!corporation )\btax(?:es)?\b(?! (?:return|advi[cs]|prep|vouch|service|consult|plan|filing|report|form|account|computation|season)))"),
        WITHOUT(
            R"(\bohne\b|\bex[ck]?l|\bexc\b|\bex\b|without|before|\bbez\b|\bvor\b|[a-z]\W+zzgl\W*(?:mwst|ust)\W*$|\bnet(?:to)?\b|)"
            R"(\bnetto[a-z]+|zaklad|bemessungs|steuerbasis|steuerpfl|taxable)"),
        TAX_ON(R"((?:mwst|ust|steuer|vat|dph|tax|dan)\b.*(?:\bauf\b|\bvon\b|\bon\b|\bof\b|\bze?\b))"),
        GROSS(
            R"((?:vat|tax) inclusive|inclusive of (?:vat|tax)|brutto|^\W*gross\b|(?:total|amount|sum|value|price)\W+gross\b|\bgross (?:total|amount|sum)|(?:total|gesamt|summe|betrag|celkem|celkom|spolu|amount|sum|price|preis|cena|castka|suma|)"
            R"(^|k uhrade|zahlen)\W*(?:[a-z]+\W+)?(?:inkl|incl?\b|includ|with\b|mit\b|s dph|s dani|vcetne|\bvc\b|vratane))"),
        INCLUDED(
            R"(^\W*(?:darin |davon |which |that |kc |euro? )?(?:inkl|incl?\b|includ|enthalt|mit\b|vcetne|vratane|of which)|)"
            R"(^\W*(?:vat|tax|mwst|ust|dph)\W+(?:included|enthalten|zahrnuto))"),
        NET(R"(sub ?total|zwischensumme|mezisouc|medzisuc|warenwert|nettobetrag|merchandise|goods total|value of goods|summe positionen|)"
            R"(soucet polozek|items total)"),
        TOTAL(
            R"(total|gesamt|summe\b|betrag\b|celkem|celkom|\bspolu\b|uhrade|k zaplaceni|zahlen\b|to pay\b|payable|\bamount\b|)"
            R"(soucet|\bsuma\b|\bcastka\b|k platbe|fakturovan|rechnungswert|zahllast|^\W*(?:this (?:invoice|bill|application)|diese rechnung|touto fakturou)\b|you owe|uberweisen|forderung|uhradte|zaplatte|konecna cena|celkov\w+ c(?:ena|astka)|proplacen|vysledna|(?:current|new) charges|inclusive|pay this|please pay|you pay|pay now|)"
            R"(^\W*(?:zusammen|insgesamt|altogether|dohromady)\W*(?:eur|euro|chf|czk|kc)?\W*$)");
    auto has = [&](const Regex& pattern) { return pattern.find(label).has_value(); };
    // First, since "VAT ID" or "Steuernummer" would otherwise count as tax.
    if (has(NUMBER))
        return Role::none;
    // Before what was paid and what is due: "bereits berechnet" would also fit PAID, and "previous
    // balance" would also fit DUE.
    if (has(WHOLE_ORDER))
        return Role::order;
    if (is_untaxed(label))
        return Role::net;
    const bool names_tax = has(TAX);
    // Before WITHOUT, because "VAT on net amount" contains "net" and is still the tax.
    if (names_tax && has(TAX_ON))
        return Role::tax;
    // "Total incl. shipping" names a change too, but is a sum, so it goes on to the later checks.
    if (has(CHANGE) && !has(TOTAL))
        return Role::change;
    // In an invoice for a part, "Abschlag netto" is its own net sum: it passes here and becomes
    // net at WITHOUT. In other invoices it is money paid before.
    if (has(PAID) && !(is_for_part && has(PART)))
        return Role::paid;
    if (has(DUE))
        return Role::due;
    // "Total incl. VAT" is a total, but "incl. VAT 19 %" fits GROSS and INCLUDED alike and goes on
    // to become tax.
    if (has(GROSS) && !has(INCLUDED) && (names_tax || has(TOTAL))) // but "Cover incl. two drafts"
        return Role::total;
    // Before TOTAL, as "subtotal" contains "total". "Total excl. VAT" ends here too, although it
    // names the tax.
    if (has(WITHOUT) || (has(NET) && !names_tax))
        return Role::net;
    if (names_tax)
        return Role::tax;
    return has(TOTAL) ? Role::total : Role::none;
}

std::optional<double> rate_in(const std::string& text)
{
    // A match can't begin inside a longer number, so "100 %" gives no rate instead of 0. One or
    // two digits may stand before the decimals: "8,25 %" gives 8.25.
    static const Regex RATE(R"((?<!\d|\d[.,])(\d\d?(?:[.,]\d+)?)\s?%)");
    const auto rate = RATE.search(text);
    return rate ? std::optional(std::stod(replace_all(std::string(*rate->group(1)), ",", ".")))
                : std::nullopt;
}

// An amount among whole numbers, such as pieces, years and numbers of pages.
bool is_money(const InvoiceLine& line, std::size_t word)
{
    // Two decimals, or dashes in their place, make money, as in "12,50" and "25,-". "1.500" has
    // three digits behind the point and needs a currency to count.
    static const Regex MONEY(R"([.,]\s?(?:\d\d|-{1,2}|\u2013)(?!\d))");
    const std::string text = line.text(word);
    return MONEY.find(text) || !currency_in(text).empty();
}

Amount amount_at(const Decimal& value, const InvoiceLine& line, std::size_t word)
{
    // Rounding matters here: 19.99 * 100 is slightly less than 1999 as a double, and cutting it
    // off would lose a cent. The amount points at its line, so the lines must live at least as
    // long.
    return {.value = value,
            .cents = std::llround(value.to_double() * 100),
            .line = &line,
            .word = word,
            .is_money = is_money(line, word)};
}

// The amounts with which a text ends.
struct Tail
{
    // The words before it are the label. Without amounts it equals the number of words, so that
    // the whole line is label.
    std::size_t start = 0; // in words
    std::vector<Amount> amounts;
};

// "(VAT included: 50.00)" ends with an amount.
std::string without_bracket(std::string text)
{
    // Only a bracket that was opened outside of this piece is dropped: "50.00)" becomes "50.00",
    // while "(50.00)" stays as it is.
    if (text.ends_with(')') && text.find('(') == std::string::npos)
        text.pop_back();
    return text;
}

Tail tail_of(const InvoiceLine& line)
{
    // Recognition may split one text into several words that touch. An amount may neither begin
    // nor end within such a text, except behind a colon.
    auto begins_text = [&](std::size_t word) {
        return word == line.words.size() || !line.words[word].touches_last;
    };
    auto text = [&](std::size_t from, std::size_t to) {
        std::string joined;
        for (std::size_t i = from; i < to; ++i)
            joined += (i == from || line.words[i].touches_last ? "" : " ") + line.words[i].box.text;
        return joined;
    };
    auto follows_colon = [&](std::size_t word) { // as in "Total:12.50"
        return word > 0 && word < line.words.size() && line.words[word - 1].box.text.ends_with(':');
    };
    // Needs a line with at least one word.
    const bool is_in_brackets = line.words.front().box.text.starts_with('(');
    // Goes from left to right and takes the first start from which everything up to the end of the
    // line can be read as amounts. In "VAT 100.00 7.00" this is word 1, with both amounts in the
    // tail and "VAT" as the label.
    for (std::size_t start = 0; start < line.words.size(); ++start) {
        Tail tail{start, {}};
        std::size_t next = begins_text(start) || follows_colon(start) ? start : line.words.size();
        bool is_whole = next == start;
        while (is_whole && next < line.words.size()) {
            std::size_t end = line.words.size();
            std::optional<Decimal> value;
            // The longest piece is tried first, so that a number written with blanks can be read
            // as a whole before its parts are. A piece with "%" is a rate and no amount, which
            // also ends the attempt from this start if nothing shorter fits.
            for (; end > next; --end)
                if (begins_text(end))
                    if (const std::string part =
                            is_in_brackets ? without_bracket(text(next, end)) : text(next, end);
                        part.find('%') == std::string::npos)
                        if ((value = amount_in(part)))
                            break;
            is_whole = value.has_value();
            if (value)
                tail.amounts.push_back(amount_at(*value, line, next));
            next = end;
        }
        if (is_whole)
            return tail;
    }
    return {line.words.size(), {}};
}

bool ends_with_money(const InvoiceLine& line)
{
    return std::ranges::any_of(tail_of(line).amounts, &Amount::is_money);
}

class Reader
{
public:
    // is_for_part_ has to be known before the body runs, since role() depends on it already when
    // the rates are collected.
    explicit Reader(const InvoiceLines& lines) : lines_(lines), is_for_part_(is_for_part(lines))
    {
        for (const InvoiceLine& line : lines.all()) {
            // A "%" that stands alone gets its number from the text on its left: "19" and "%" give
            // 19.
            const InvoiceLine* left = line.text() == "%" ? lines.left_of(line) : nullptr;
            const std::string text = (left ? left->text() : "") + line.text();
            // The rate of a discount or surcharge, as in "3 % Skonto", is none of tax and would
            // mislead name_by_arithmetic.
            if (const auto rate = rate_in(text);
                rate && *rate > 0 && *rate <= HIGHEST_RATE && role(text) != Role::change)
                rates_.push_back(*rate);
        }
        std::ranges::sort(rates_);
        rates_.erase(std::unique(rates_.begin(), rates_.end()), rates_.end());
        // Lines that aren't whole get an empty tail rather than none, because tails_ is read with
        // the indices of lines_.all().
        for (const InvoiceLine& line : lines.all())
            tails_.push_back(lines.is_whole(line) ? tail_of(line) : Tail{line.words.size(), {}});
        // Only after all tails are there, as a row looks at the labels and amounts of its
        // neighbours.
        for (std::size_t i = 0; i < tails_.size(); ++i)
            if (begins_row(i))
                read_row(i);
        // Last, because read_sentence skips what the rows have already found in the same line.
        for (const InvoiceLine& line : lines.all())
            if (lines.is_whole(line))
                read_sentence(line);
    }

    const std::vector<Amount>& amounts() const { return amounts_; }
    const std::vector<double>& rates() const { return rates_; }

    // In sentences, which may go on in the next line: "Steuerschuldnerschaft des Leistungsempfängers", "I am
    // not registered for VAT".
    bool says_untaxed() const
    {
        // No point or colon may stand between the negation and the tax, at most 50 letters apart,
        // which keeps both in one sentence.
        static const Regex UNTAXED(
            R"(steuerschuld|reverse.charge|\b13b\b|prenes\w* (?:\w+ ){0,2}dan|kleinunternehm|steuerfrei|steuerbefreit|\bneplatc|)"
            R"((?:\bkein\w*|\bnicht|\bno|\bnot|\bbefreit|\bexempt|\bneni|\bnejs\w+|\bneuct\w+|\bosvoboz\w+|\boslobod\w+|\bnepodle\w+)\b)"
            R"((?! (?:inkl|incl|enthalt|zahrn))[^.:]{0,50}(?:steuer|mwst|\bust\b|\bvat\b(?! (?:no|reg|id))|\bgst\b|\btax\b(?! (?:no|id))|\bdph\b|\bdan[ei]\b)|)"
            R"((?:steuer|mwst|\bust\b|\bvat\b|\bgst\b|\btax\b|\bdph\b|\bdane\b)[^.:]{0,40}(?:befreit|\bexempt|\bentfallt|\bneni\b|\bneuct|osvobozen|oslobod|\bnot (?:charged|applicable|due|payable)))");
        return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            const InvoiceLine* next = lines_.below(line);
            return UNTAXED.find(plain(line.text() + (next ? " " + next->text() : ""))).has_value();
        });
    }

    // Whoever charges a tax tells how much, or that it is in the price.
    bool charges_tax() const
    {
        static const Regex TAX(
            R"((?:steuer|mwst|\bust|\bvat|\b[ghpq]st|\btax|\bdph)\b(?!\W{0,2}(?:id|no|nr|reg|number|registration)))"),
            WITH(
                R"(\binkl|\bincl|\benth|\bdarin|\bzzgl|\bzuz|\bplus\b|\bex[ck]?l|\bnetto\b|\bnet\b|\bbrutto\b|\bgross\b|\bmit\b|\bwith\b|\bvcetne|\bs dph|\bbez dph)"),
            ONLY_RATE(R"(^\W*\d\d?(?:[.,]\d+)?\s?%\W*$)");
        // An amount of tax in a row proves it, whatever else the page says. Zero doesn't count,
        // nor does an amount in a sentence, which may be a tax that somebody else owes.
        if (std::ranges::any_of(amounts_, [](const Amount& amount) {
                return amount.role == Role::tax && amount.cents != 0 && !amount.is_in_sentence;
            }))
            return true;
        // The weaker signs count only if the page gives no reason for being without tax.
        return !says_untaxed() && std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            const InvoiceLine* right = lines_.right_of(line);
            const InvoiceLine* sign = right ? lines_.right_of(*right) : nullptr; // "20" beside "%"
            const std::string text = without_points(plain(line.text() + (right ? " " + right->text() : "") +
                                                          (sign && sign->text() == "%" ? "%" : "")));
            // Either a European tax number, or a rate above zero alone in its line, or a word for
            // tax together with a rate above zero or a word such as "incl." or "net". The tax word
            // and the rate may come from neighbours: "VAT", "20" and "%" are read as "vat 20%".
            return european_tax_number_in(line.text()) ||
                   (rate_in(text).value_or(0) > 0 && ONLY_RATE.find(line.text())) ||
                   (TAX.find(text) && (WITH.find(text) || rate_in(text).value_or(0) > 0));
        });
    }

private:
    // As its title tells: "2. Abschlagsrechnung".
    static bool is_for_part(const InvoiceLines& lines)
    {
        static const Regex TITLE(
            R"(^\W*(?:\d+\W+)?(?:(?:abschlags?|anzahlungs?|akonto|aconto|teil)\W?rechnung|(?:deposit|progress|interim) invoice|zalohova faktura))");
        // A title has no price. "1. Abschlagsrechnung 500,00" is an item that a later invoice
        // lists or deducts, so neither the line nor its right neighbour may end with money.
        return std::ranges::any_of(lines.all(), [&](const InvoiceLine& line) {
            const InvoiceLine* right = lines.right_of(line);
            return TITLE.find(plain(line.text())) && !ends_with_money(line) &&
                   !(right && ends_with_money(*right));
        });
    }
    Role role(const std::string& label) const { return role_of(plain(label), is_for_part_); }

    std::size_t index_of(const InvoiceLine* line) const
    {
        // Works only for pointers into lines_.all() itself. The address of a copied line would
        // give a meaningless index.
        return static_cast<std::size_t>(line - lines_.all().data());
    }
    std::string label_of(std::size_t line) const
    {
        std::string label;
        const auto& words = lines_.all()[line].words;
        for (std::size_t i = 0; i < tails_[line].start; ++i)
            label += (i == 0 || words[i].touches_last ? "" : " ") + words[i].box.text;
        return label;
    }
    bool has_label(std::size_t line) const
    {
        static const Regex NOTHING(
            R"(^(?i:frei|free|entfällt|n/a|nil|none|zdarma|inkl\.?|incl\.?)$)"); // "Freight: free"
        const std::string label = label_of(line);
        // A word such as "free" with something on its left stands where an amount would, and
        // belongs to that row. Without a left neighbour it is a label like others, and a currency
        // alone is none.
        return has_letters(label) && !is_currency(label) &&
               !(NOTHING.find(label) && tails_[line].amounts.empty() && lines_.left_of(lines_.all()[line]));
    }
    // "19 %" and "VAT" may be two texts.
    std::string whole_label(const InvoiceLine& line) const
    {
        std::string label = label_of(index_of(&line));
        // Looked up before anything is joined, so that belongs compares the line's own words with
        // those of the neighbour.
        const bool has_role = role(label) != Role::none;
        auto belongs = [&](const InvoiceLine* other,
                           int distance) { // but "VAT" beside "Net 7 %" heads a column
            return other && tails_[index_of(other)].amounts.empty() &&
                   distance < SAME_LABEL * line.area.height() &&
                   !(has_role && role(other->text()) != Role::none &&
                     lines_.below(line) != lines_.below(*other));
        };
        const InvoiceLine *before = lines_.left_of(line), *behind = lines_.right_of(line);
        if (before && belongs(before, line.area.x_min - before->area.x_max))
            label = before->text() + " " + label;
        // Behind a line that ends with amounts, the right neighbour belongs to something else, so
        // only a line that is all label takes it.
        if (behind && tails_[index_of(&line)].amounts.empty() &&
            belongs(behind, behind->area.x_min - line.area.x_max))
            label += " " + behind->text();
        return label;
    }
    // A line without a label but with a left neighbour is left to the row that begins further
    // left.
    bool begins_row(std::size_t line) const { return has_label(line) || !lines_.left_of(lines_.all()[line]); }

    // A label with the amounts that follow it in its row.
    void read_row(std::size_t start)
    {
        const InvoiceLine& first = lines_.all()[start];
        std::vector<Amount> row = tails_[start].amounts;
        // The row ends at the next label, so "Net 100.00" and "VAT 7.00" side by side are two
        // rows.
        for (const InvoiceLine* next = lines_.right_of(first); next && !has_label(index_of(next));
             next = lines_.right_of(*next))
            for (const Amount& amount : tails_[index_of(next)].amounts)
                row.push_back(amount);
        if (row.empty())
            return;
        const std::string label = has_label(start) ? whole_label(first) : "";
        const Role role = this->role(label);
        // Before the arithmetic: net and tax of an earlier payment also fit together, and would
        // otherwise pass for those of this invoice.
        if (role == Role::paid || role == Role::order) {
            for (Amount& amount : row)
                name(amount, label);
        } else if (!name_by_arithmetic(row, rate_in(first.text()), role)) {
            // Without a label, each amount is named by the heading above it, as in a table. Those
            // without a heading keep the role none.
            if (label.empty()) {
                for (Amount& amount : row)
                    if (const InvoiceLine* head = head_of(*amount.line))
                        name(amount, whole_label(*head));
            } else {
                // The first of two numbers is a quantity if only the second has a currency or
                // looks like money. Then only the second gets the name.
                const bool has_quantity = // "Total   61.50   $9,154.90"
                    row.size() == 2 && ((row[1].has_currency() && !row[0].has_currency()) ||
                                        (row[1].is_money && !row[0].is_money));
                if (row.size() == 1 || has_quantity ||
                    (row.size() == 2 && role == Role::tax)) // "7 % VAT on 100.00    7.00"
                    name(row.back(), label);
                else if (role == Role::total)
                    for (Amount& amount : row)
                        name(amount, label);
            }
        }
        for (Amount& amount : row) // "...the customer accounts for the output tax, being 882.00."
            amount.is_in_sentence = amount.role == Role::tax && ends_sentence(first);
        // Money is kept even if its role is still none, so that read_sentence doesn't take it up a
        // second time. Whole numbers pass only as a total or what is due, as in "Total 500".
        for (const Amount& amount : row) // but the days of "Net 30", and the year of "Due by 3 May 2026"
            if (amount.is_money || ((amount.role == Role::total || amount.role == Role::due) &&
                                    !is_of_law(amount) && !has_digits(label_of(index_of(amount.line)))))
                amounts_.push_back(amount);
    }
    static bool is_of_law(const Amount& amount) // "Der Betrag ist nach § 4"
    {
        return amount.line->text(amount.word).starts_with("§");
    }
    static bool ends_sentence(const InvoiceLine& line)
    {
        constexpr std::size_t WORDS_OF_LABEL = 8; // at most
        return line.words.size() > WORDS_OF_LABEL && line.text().ends_with('.');
    }
    void name(Amount& amount, const std::string& label) const
    {
        amount.role = role(label);
        // An untaxed label gives 0 even if a percentage stands in it.
        amount.rate = is_untaxed(plain(label)) ? 0.0 : rate_in(label);
    }

    // Net, tax and gross side by side, as in the tables of the rates: the rate tells which is which, or that
    // two of them add up to the third.
    bool name_by_arithmetic(std::vector<Amount>& row, const std::optional<double>& rate, Role role) const
    {
        const bool is_sum = role == Role::total || role == Role::due;
        // The first rate that fits is taken, and for small sums several do: 0.19 on 1.00 fits 19 %
        // as well as 20 %. So the rate printed in the row comes first, then those of the page,
        // then small numbers in the row.
        std::vector<double> rates = rates_;
        if (rate)
            rates.insert(rates.begin(), *rate);
        for (const Amount& amount : row) // "1.450,07   7,00   101,50"
            if (amount.cents > 0 && amount.cents <= HIGHEST_RATE * 100)
                rates.push_back(static_cast<double>(amount.cents) / 100);
        // From the right, with the net always to the left of its tax. In "1.450,07   7,00
        // 101,50", 101.50 is too much to be the tax on 7.00, but 7 % of 1450.07 is 101.50, so
        // these two are net and tax.
        for (std::size_t i = row.size(); i-- > 1;)
            for (std::size_t j = i; j-- > 0;) {
                Amount &tax = row[i], &net = row[j];
                if (!net.is_money || !tax.is_money || tax.cents == 0 || !is_tax_of(tax.cents, net.cents))
                    continue;
                const auto own =
                    std::ranges::find_if(rates, [&](double r) { return is_rate(r, net.cents, tax.cents); });
                // Proves the pair without any rate: in "100.00   19.00   119.00" the first two
                // make the third.
                const bool adds_up = std::ranges::count(row, net.cents + tax.cents, &Amount::cents) > 0;
                // With no rate that fits and no third amount, a pair is accepted only if it is
                // alone in a row for a sum or a net. 132.19 is about 14 % of 935.75, which is
                // possible for a tax.
                if (own == rates.end() && !adds_up &&
                    !(row.size() == 2 && (is_sum || role == Role::net))) // "Totals   935.75   132.19"
                    continue;
                // In a row for a sum, whatever follows the tax is the total. In other rows it
                // keeps its role.
                for (std::size_t k = i + 1; k < row.size() && is_sum; ++k)
                    row[k].role = Role::total;
                net.role = Role::net;
                tax.role = Role::tax;
                if (own != rates.end())
                    net.rate = tax.rate = *own;
                return true;
            }
        // Nothing in the row has changed by now, so read_row can still name it by its words.
        return false;
    }

    const InvoiceLine* head_of(const InvoiceLine& value) const
    {
        const InvoiceLine* head = lines_.above(value);
        // A line with amounts of its own is just the row above in the table, and names nothing.
        const bool is_head =
            head && tails_[index_of(head)].amounts.empty() && !lines_.is_head_of_column(*head);
        return is_head ? head : nullptr;
    }

    // Whatever else stands in a line: "...a fee of EUR 1,000.00 plus 20 % VAT of EUR 200.00, in all..."
    void read_sentence(const InvoiceLine& line)
    {
        // "03.05.26" ends like an amount with cents, so days are ruled out separately. A number
        // that touches the word before it is read only behind a currency sign, bracket or colon,
        // not in the middle of a code.
        static const Regex CENTS(R"(\d[.,]\d\d[^\w%]*$)"), DAY(R"(^[0-3]?\d\.(?:0\d|1[0-2])\.)"),
            SIGN(R"([$€£(:]$)");
        std::size_t last = 0; // behind the last amount
        // Goes on behind the number just read, or by one word if there was none.
        for (std::size_t start = 0, end = 0; start < line.words.size(); start = std::max(end, start + 1)) {
            if ((start > 0 && line.words[start].touches_last && !SIGN.find(line.words[start - 1].box.text)) ||
                !has_digits(line.words[start].box.text))
                continue;
            std::string text = line.words[start].box.text;
            for (end = start + 1;
                 end < line.words.size() &&
                 (line.words[end].touches_last || continues_number(line.words[end - 1], line.words[end]));
                 ++end)
                text += line.words[end].box.text;
            // Takes off what belongs to the sentence: "1,000.00," becomes "1,000.00". The text has
            // a digit, so something is left.
            text.erase(text.find_last_not_of(").,;:") + 1);
            if (const auto value = CENTS.find(text) && !DAY.find(text) ? amount_in(text) : std::nullopt) {
                std::string label;
                // The label is everything since the last amount. For the 200.00 above, that is
                // "plus 20 % VAT of EUR", which gives tax at 20 %.
                for (std::size_t i = last; i < start; ++i)
                    label += line.words[i].box.text + " ";
                // Set even if the amount turns out to be known, so that its words don't slip into
                // the label of the next one.
                last = end;
                Amount amount = amount_at(*value, line, start);
                if (std::ranges::any_of(amounts_, [&](const Amount& known) {
                        return known.line == &line && known.cents == amount.cents;
                    }))
                    continue;
                name(amount, label);
                amount.is_in_sentence = true;
                amounts_.push_back(amount);
            }
        }
    }

    // Only referred to, so a Reader must not outlive its lines.
    const InvoiceLines& lines_;
    const bool is_for_part_;  // of the price
    std::vector<Tail> tails_; // of each line
    std::vector<Amount> amounts_;
    std::vector<double> rates_;
};

}

// With its own currency.
bool Amount::has_currency() const
{
    // The sign or code may stand before or behind the number: "$9,154.90", "EUR 12", "12,50 €".
    // read_row tells a price from a quantity by it.
    static const Regex PRICE(
        R"(^\W*(?:[$€£]|(?:[A-Z]{3}|Kč) ?\d)|^[\d.,' \u2013-]+ ?(?:[$€£]|[A-Z]{3}\b|Euro\b|Kč))");
    return PRICE.find(line->text(word)).has_value();
}

bool is_tax_of(std::int64_t tax, std::int64_t net)
{
    // Both must have the same sign, as on a credit note with negative sums. On 100.00, up to 30.00
    // passes. Zero fits any net, but no other tax fits a net of zero.
    return tax == 0 || ((tax < 0) == (net < 0) && static_cast<double>(std::abs(tax)) * 100 <=
                                                      static_cast<double>(std::abs(net)) * HIGHEST_RATE);
}

bool is_rate(double percent, std::int64_t net, std::int64_t tax)
{
    // Allows one cent for rounding: 7 % of 145007 cents is 10150.49, and the page says 10150.
    return std::abs(static_cast<double>(net) * percent / 100 - static_cast<double>(tax)) <= 1;
}

Amounts::Amounts(const InvoiceLines& lines)
{
    // The amounts are copied out of the Reader but still point at their lines, so the InvoiceLines
    // must outlive this object too. A page can be taxed and have an excuse at once, if it shows an
    // amount of tax.
    const Reader reader(lines);
    all = reader.amounts();
    rates = reader.rates();
    are_taxed = reader.charges_tax();
    have_excuse = reader.says_untaxed();
}

}
