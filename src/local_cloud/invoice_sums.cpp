/*
 * Finds net, tax, total and amount due on an invoice by looking for printed amounts that add up.
 * The constructor of Sums splits lines into a label and the amounts at their end, sorts these by
 * what the label says and pairs nets with taxes by their rate. read() then tries one kind of proof
 * after the other, from labelled sums to looser hints, and read_rest() decides about what is left.
 * Amounts are compared in whole cents. A Sum points to its parts in the lists of Sums, so these
 * must not change while it is in use.
 */
#include "local_cloud/invoice_sums.h"

#include "local_cloud/invoice_tax_ids.h"
#include "local_cloud/invoice_values.h"
#include "tarvik/base/text.h"
#include "tarvik/text/regex.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <map>
#include <optional>
#include <ranges>
#include <tuple>
#include <utility>

namespace tarvik::local_cloud {
namespace {

// It also tells net from tax in is_tax_of(): of 1,000.00 and 200.00 only the second can be the tax
// of the other.
constexpr double HIGHEST_RATE = 0.3;   // of tax
constexpr std::int64_t ONE_UNIT = 100; // cents; so much may a total be rounded, such as one in whole crowns
// Together with the limit of 1000 sums it keeps taxes() and sums_of_rates() from trying all
// subsets of a long list.
constexpr std::size_t MOST_RATES = 5;  // of tax, on one invoice
// They stand in where the invoice prints no rate, and confirm a tax that is named in a sentence.
constexpr std::array USUAL_RATES{5.0, 7.0, 9.0, 10.0, 12.0, 13.0, 13.5, 19.0, 20.0, 21.0, 23.0};
constexpr int SAME_LABEL = 2; // so close are the parts of one, in heights of a line

// An amount with the role none isn't lost: it goes into unnamed_, where a total with an unknown
// label or an earlier payment can still be found.
enum class Role
{
    none,
    net,
    tax,
    total,
    due,   // what is left to pay
    order, // all that was agreed, of which this is a part
    change // between net and total: discounts, postage, rounding
};

// "V.A.T." is "vat".
std::string without_points(const std::string& text)
{
    // A point goes if it stands between single letters, judged by the text as it came in. "v.a.t."
    // becomes "vat.", with the last point kept, while "no.of" stays because two letters stand
    // before the point.
    auto is_letter = [&](std::size_t i) { return i < text.size() && has_letters(text.substr(i, 1)); };
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i)
        if (text[i] != '.' || i == 0 || !is_letter(i - 1) || (i > 1 && is_letter(i - 2)) || !is_letter(i + 1))
            result += text[i];
    return result;
}

// Recognition overlooks blanks: "TAX9.25%ON MATERIAL".
std::string with_blanks(std::string text)
{
    // Two letters are asked for beside the digit or percent sign, so "m2" and "13b" stay whole.
    // The search goes on behind the new blank, where the same border no longer fits.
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
    static const Regex UNTAXED(
        R"(steuerfrei|steuerbefreit|nicht (?:umsatz)?steuerbar|\bo\W{0,2}(?:mwst|ust)\b|\b(?:vat|tax)?\W?exempt\b|zero.rated|non.?taxable|not taxable|)"
        R"(outside (?:the )?scope|osvobozen|oslobod|\bmimo dph\b|\b(?:no|kein\w*) (?:vat|tax|mwst|ust|umsatzsteuer)\b)");
    return UNTAXED.find(label).has_value();
}

// What the text before an amount, in small letters without accents, says about it. An invoice for a part of
// the price calls its own sums as others call what was paid before.
Role role_of(const std::string& text, bool is_for_part)
{
    // The order of the tests below is part of the result, since many labels fit several patterns:
    // "total excl. vat" names a total, a tax and a net at once. A test may rely on those before it
    // having failed.
    const std::string label = with_blanks(without_points(text));
    static const Regex NUMBER(
        R"(\b(?:id|uid|ico|dic|idnr|iban|reg|symbol\w*)\b|\bvat (?:id|reg)|steuern(?!\b)|kunden|konto|)"
        R"([a-z][ .-]*\b(?:nr|no|number|cislo)\b(?!\W*\d+ vv\b))"), // but "Umsatzsteuer Nr. 7008 VV RVG"
        WHOLE_ORDER(                                                // of which the invoice asks for a part
            R"(\b(?:contract|budget|project|estimate) (?:total|amount|sum|value|price)|\bto date\b|(?:previously|already) (?:billed|invoiced|certified)|\b(?:dle|podle) smlouvy|laut vertrag|gemass vertrag|per contract|)"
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
    // Numbers go first, or "VAT reg no" would be a tax.
    if (has(NUMBER))
        return Role::none;
    // Before the totals, as "contract total" fits their pattern too.
    if (has(WHOLE_ORDER))
        return Role::order;
    // Before the taxes, since "VAT exempt" names one.
    if (is_untaxed(label))
        return Role::net;
    const bool names_tax = has(TAX);
    // "19 % VAT on net" is a tax, even though "net" stands in it.
    if (names_tax && has(TAX_ON))
        return Role::tax;
    // A label that names a total as well, such as "Total incl. shipping", is more than a change
    // and goes on.
    if (has(CHANGE) && !has(TOTAL))
        return Role::change;
    // What was paid before is no sum of this invoice. On an invoice for a part, though, "Anzahlung
    // netto" is its own net.
    if (has(PAID) && !(is_for_part && has(PART)))
        return Role::none;
    // "Total due" fits the pattern of totals as well, so this has to come before it.
    if (has(DUE))
        return Role::due;
    // "Total incl. 19 % VAT" is a total. "incl. 19 % VAT" fits GROSS too, but INCLUDED stops it
    // here and it ends as a tax.
    if (has(GROSS) && !has(INCLUDED) && (names_tax || has(TOTAL))) // but "Cover incl. two drafts"
        return Role::total;
    // Before the plain test for a tax, or "Total excl. VAT" would end as one. "Subtotal VAT" is no
    // net because it names the tax.
    if (has(WITHOUT) || (has(NET) && !names_tax))
        return Role::net;
    if (names_tax)
        return Role::tax;
    return has(TOTAL) ? Role::total : Role::none;
}

// value goes into the result, cents is for comparing. cents is rounded with llround, since 1.15 *
// 100 is a little less than 115 in a double. line points into the InvoiceLines, which must outlive
// the amount.
struct Amount
{
    Decimal value;
    std::int64_t cents = 0;
    const InvoiceLine* line = nullptr;
    std::size_t word = 0;       // with which it begins
    std::optional<double> rate; // of tax, in percent, that its label tells
};

std::optional<double> rate_in(const std::string& text)
{
    // Takes the first rate in the text, but not the end of a longer number: "9,25 %" gives 9.25
    // and "100 %" gives nothing.
    static const Regex RATE(R"((?<![\d.,])(\d\d?(?:[.,]\d+)?)\s?%)");
    const auto rate = RATE.search(text);
    return rate ? std::optional(std::stod(replace_all(std::string(*rate->group(1)), ",", ".")))
                : std::nullopt;
}

std::optional<double> rate_of(const std::string& label)
{
    // 0.0 means that the label says untaxed, no value means that the rate is unknown; pair_rates()
    // treats the two differently.
    return is_untaxed(plain(label)) ? 0.0 : rate_in(label);
}

// What adds up to one value: the tax of several rates, say.
struct Sum
{
    std::int64_t cents = 0;
    std::vector<const Amount*> parts;

    // Leaves the sum on the left as it was, so that one sum can be extended in several ways. It
    // keeps the address of the amount, which therefore must not be a temporary.
    Sum operator+(const Amount& amount) const
    {
        Sum sum{cents + amount.cents, parts};
        sum.parts.push_back(&amount);
        return sum;
    }
};

// The amounts with which a text ends.
struct Tail
{
    std::size_t start = 0; // in words
    std::vector<Amount> amounts;
};

// "(VAT included: 50.00)" ends with an amount.
std::string without_bracket(std::string text)
{
    // "50.00)" loses its bracket, while "(50.00)" keeps both.
    if (text.ends_with(')') && text.find('(') == std::string::npos)
        text.pop_back();
    return text;
}

// Tries each start from the left until the rest of the line splits into amounts without a gap, so
// the tail is as long as possible. In "VAT 7 % 7.00" it is just "7.00", as no amount may hold a
// percent sign. Without amounts it starts behind the last word, and the whole line is label.
Tail tail_of(const InvoiceLine& line)
{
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
    const bool is_in_brackets = line.words.front().box.text.starts_with('(');
    for (std::size_t start = 0; start < line.words.size(); ++start) {
        Tail tail{start, {}};
        // A word that touches the one before it can't begin an amount, except behind a colon. next
        // is then put at the end, which skips the loop and leaves is_whole false.
        std::size_t next = begins_text(start) || follows_colon(start) ? start : line.words.size();
        bool is_whole = next == start;
        while (is_whole && next < line.words.size()) {
            std::size_t end = line.words.size();
            std::optional<Decimal> value;
            // The longest reading is tried first, so "1 234,50" isn't split into 1 and 234,50 if
            // amount_in() takes it as a whole.
            for (; end > next; --end)
                if (begins_text(end))
                    if (const std::string part =
                            is_in_brackets ? without_bracket(text(next, end)) : text(next, end);
                        part.find('%') == std::string::npos)
                        if ((value = amount_in(part)))
                            break;
            is_whole = value.has_value();
            if (value)
                tail.amounts.push_back({*value, std::llround(value->to_double() * 100), &line, next});
            next = end;
        }
        if (is_whole)
            return tail;
    }
    return {line.words.size(), {}};
}

// An amount among whole numbers, such as pieces, years and numbers of pages.
bool is_money(const Amount& amount)
{
    // "38,55" and "38,-" fit; "3,855" doesn't, because a third digit follows. The text runs from
    // the amount to the end of its line, so what stands behind it counts too.
    static const Regex MONEY(R"([.,]\s?(?:\d\d|-{1,2}|\u2013)(?!\d))");
    const std::string text = amount.line->text(amount.word);
    return MONEY.find(text) || !currency_in(text).empty();
}

bool ends_with_money(const InvoiceLine& line)
{
    // Works from the line alone, so is_for_part() can use it before tails_ is filled.
    return std::ranges::any_of(tail_of(line).amounts, is_money);
}

// With its own currency.
bool is_price(const Amount& amount)
{
    // The currency may stand before or behind: "€ 105,00", "CHF 105.00", "105,00 Euro".
    static const Regex PRICE(
        R"(^\W*(?:[$€£]|(?:[A-Z]{3}|Kč) ?\d)|^[\d.,' \u2013-]+ ?(?:[$€£]|[A-Z]{3}\b|Euro\b|Kč))");
    return PRICE.find(amount.line->text(amount.word)).has_value();
}

bool is_tax_of(std::int64_t tax, std::int64_t net)
{
    // Both need the same sign, as -100.00 and -19.00 have, and a tax of 0 fits any net. For 100.00
    // a tax of 19.00 passes and 35.00 doesn't.
    return tax == 0 || ((tax < 0) == (net < 0) && std::abs(tax) <= std::abs(net) * HIGHEST_RATE);
}

bool is_rate(double percent, std::int64_t net, std::int64_t tax)
{
    // One cent of difference is let through for rounding: 13 % of 1,231.86 is 160.1418, and 160.14
    // fits.
    return std::abs(static_cast<double>(net) * percent / 100 - static_cast<double>(tax)) <= 1;
}

// By which a column is in line: "24 500,00 Kč" may end where "2 100,00" does, or its digits.
std::array<int, 3> edges_of(const InvoiceLine& line)
{
    // Gives the right edge of the line, that of its last word with a digit, and the left edge.
    // proof_by_column() picks them by index, so a comparison is between edges of the same kind.
    const auto last = std::find_if(line.words.rbegin(), line.words.rend(),
                                   [](const Phrase::Word& word) { return has_digits(word.box.text); });
    return {line.area.x_max, last == line.words.rend() ? line.area.x_max : last->box.x_max, line.area.x_min};
}

// All amounts of an invoice, by what stands beside or above them.
class Sums
{
public:
    explicit Sums(const InvoiceLines& lines) : lines_(lines)
    {
        // Comes first because role(), called in the next loop, reads it.
        is_for_part_ = is_for_part(lines);
        for (const InvoiceLine& line : lines.all()) {
            // A "%" alone in its cell takes the number from its left neighbour. Rates of discounts
            // and the like are left out, as they would pass for a rate of tax.
            const InvoiceLine* left = line.text() == "%" ? lines.left_of(line) : nullptr;
            const std::string text = (left ? left->text() : "") + line.text();
            if (const auto rate = rate_in(text); rate && role(text) != Role::change)
                rates_.push_back(*rate);
        }
        // Lines that aren't whole get an empty tail, since tails_ shares its index with
        // lines.all(). It must be complete before read_row() looks at neighbours.
        for (const InvoiceLine& line : lines.all())
            tails_.push_back(lines.is_whole(line) ? tail_of(line) : Tail{line.words.size(), {}});
        for (std::size_t i = 0; i < tails_.size(); ++i)
            if (begins_row(i))
                read_row(i);
        // Needs the lists that read_row() has filled; charges_tax() further down in turn needs the
        // pairs made here.
        pair_rates();
        for (const InvoiceLine& line : lines.all())
            if (lines.is_whole(line))
                read_sentence(line);
        // Needs sentences_, and comes after pair_rates() so that it can leave out pairs that are
        // known.
        pair_sentences();
        // Compares with the amounts in sentences as well, so these have to be read before.
        drop_other_totals();
        is_taxed_ = charges_tax();
        // If no tax is charged, a sum that is labelled as net is all that is asked for and takes
        // the place of the missing total. An amount due stands in the way, unless the net less
        // earlier payments gives it.
        if (total_.empty() && (due_.empty() || is_partly_paid()) && !is_taxed_) // "Total without VAT"
            total_ = std::exchange(net_, {});
    }

    cloud::InvoiceTotalsV2 read() const
    {
        cloud::InvoiceTotalsV2 totals;
        // A later proof is tried only if those before it found nothing. The first rest on labels,
        // the next on columns and rates, the last on sentences and places.
        std::optional<Proof> proof = best_proof();
        if (!proof)
            proof = proof_by_amounts(printed_amounts());
        if (!proof)
            proof = proof_by_column();
        if (!proof)
            proof = proof_by_share();
        // Here and below, sentences and single prices are asked only where no total or due amount
        // was labelled, as a label says more.
        if (!proof && total_.empty() && due_.empty())
            proof = is_taxed_ ? proof_by_sentences() : proof_by_product();
        if (!proof && total_.empty() && due_.empty() && !is_taxed_)
            proof = proof_by_place();
        // An empty net means that the proof is about the total alone, perhaps with a tax in it.
        // The net is then worked out as the total less the tax.
        if (proof && proof->net.parts.empty()) {
            totals.total_amount = field(proof->total);
            if (!proof->tax.parts.empty())
                set_tax_within(totals, proof->tax);
        } else if (proof) {
            totals.total_amount = field(proof->total);
            totals.total_amount_without_tax = field(proof->net);
            totals.total_tax = field(proof->tax);
        } else {
            read_rest(totals);
        }
        // Without tax the net equals the total, unless the invoice prints another net from which
        // the total can't be reached.
        if (totals.total_amount && !totals.total_tax && !is_taxed_ &&
            !has_other_net(*totals.total_amount->value))
            totals.total_amount_without_tax = totals.total_amount;
        if (std::optional<Sum> due = only(due_))
            totals.amount_due = field(*due);
        return totals;
    }

private:
    struct Proof
    {
        Sum net, tax, total;
        bool is_exact = false;

        // The larger total wins, then one with a tax, then an exact sum, then the one with fewer
        // parts, whose count is negated for that. Of 119.00 = 100.00 + 19.00 and 119.00 = 60.00 +
        // 40.00 + 19.00 the first is kept.
        auto rank() const
        {
            return std::tuple(std::abs(total.cents), tax.cents != 0, is_exact,
                              -static_cast<int>(net.parts.size() + tax.parts.size()));
        }
    };

    // In sentences, which may go on in the next line: "Steuerschuldnerschaft des Leistungsempfängers", "I am
    // not registered for VAT".
    bool says_untaxed() const
    {
        // At most 50 characters may lie between the "not" and the tax, or 40 between the tax and
        // the "exempt", and none of them a point or colon, so that both belong to one statement.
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

    // As where something was kept back from the total: "Subtotal 250.00, deduction -40.00, payable 210.00".
    bool has_other_net(const Decimal& total) const
    {
        // nets() starts from totals as well, and there the total would match itself. So only sums
        // that begin with an element of net_, known by its address, count. With a net of 250.00
        // and a discount of 40.00 the total of 210.00 is reached, and the answer is false.
        const std::int64_t cents = std::llround(total.to_double() * 100);
        auto is_net = [&](const Amount* amount) {
            return std::ranges::any_of(net_, [&](const Amount& net) { return &net == amount; });
        };
        return !is_for_part_ && !net_.empty() && std::ranges::none_of(nets(), [&](const Sum& net) {
            return net.cents == cents && is_net(net.parts.front());
        });
    }

    // "Net 640.00", "paid before -500.00", "left to pay 140.00"
    bool is_partly_paid() const
    {
        // Payments are found by their minus sign among the amounts without a role: 640.00 - 500.00
        // = 140.00. Without one the answer is false, even if net and due are equal.
        const std::optional<Sum> net = only(net_), due = only(due_);
        std::int64_t paid = 0;
        for (const Amount& amount : unnamed_)
            paid += std::min<std::int64_t>(amount.cents, 0);
        return net && due && paid != 0 && net->cents + paid == due->cents;
    }

    // Whoever charges a tax tells how much, or that it is in the price.
    bool charges_tax() const
    {
        static const Regex TAX(
            R"((?:steuer|mwst|\bust|\bvat|\b[ghpq]st|\btax|\bdph)\b(?!\W{0,2}(?:id|no|nr|reg|number|registration)))"),
            WITH(
                R"(\binkl|\bincl|\benth|\bdarin|\bzzgl|\bzuz|\bplus\b|\bex[ck]?l|\bnetto\b|\bnet\b|\bbrutto\b|\bgross\b|\bmit\b|\bwith\b|\bvcetne|\bs dph|\bbez dph)"),
            ONLY_RATE(R"(^\W*\d\d?(?:[.,]\d+)?\s?%\W*$)");
        auto is_charged = [](const Amount& tax) { return tax.cents != 0; };
        // A tax printed as an amount settles it. Sentences about exemption are weighed only
        // against the weaker hints below.
        if (std::ranges::any_of(tax_, is_charged) ||
            std::ranges::any_of(breakdowns_, is_charged, &Breakdown::tax))
            return true;
        // Enough is a European tax number, a cell with nothing but a rate above 0, or a word for
        // tax together with such a rate or with "incl.", "plus", "net" and the like.
        return !says_untaxed() && std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            const InvoiceLine* right = lines_.right_of(line);
            const std::string text = without_points(plain(line.text() + (right ? " " + right->text() : "")));
            return european_tax_number_in(line.text()) ||
                   (rate_in(text).value_or(0) > 0 && ONLY_RATE.find(line.text())) ||
                   (TAX.find(text) && (WITH.find(text) || rate_in(text).value_or(0) > 0));
        });
    }

    // As its title tells: "2. Abschlagsrechnung".
    static bool is_for_part(const InvoiceLines& lines)
    {
        static const Regex TITLE(
            R"(^\W*(?:\d+\W+)?(?:(?:abschlags?|anzahlungs?|akonto|aconto|teil)\W?rechnung|(?:deposit|progress|interim) invoice|zalohova faktura))");
        // With money in the line or right of it, it lists an amount and isn't the title. This runs
        // before tails_ exists, hence ends_with_money() and not the stored tails.
        return std::ranges::any_of(lines.all(), [&](const InvoiceLine& line) {
            const InvoiceLine* right = lines.right_of(line);
            return TITLE.find(plain(line.text())) && !ends_with_money(line) &&
                   !(right && ends_with_money(*right));
        });
    }
    // The labels go through plain() here, as the patterns of role_of() are in small letters
    // without accents.
    Role role(const std::string& label) const { return role_of(plain(label), is_for_part_); }

    std::size_t index_of(const InvoiceLine* line) const
    {
        // Works for elements of lines_.all() alone; the address of a copy would give a wrong
        // index.
        return static_cast<std::size_t>(line - lines_.all().data());
    }
    std::string label_of(std::size_t line) const
    {
        // The words before the tail, with blanks where they were printed. A line without amounts
        // gives its whole text.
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
        // A currency by itself is no label. Neither is "free" or "n/a" with a neighbour on its
        // left: it is the value there, so no new row begins.
        const std::string label = label_of(line);
        return has_letters(label) && !is_currency(label) &&
               !(NOTHING.find(label) && tails_[line].amounts.empty() && lines_.left_of(lines_.all()[line]));
    }
    // "19 %" and "VAT" may be two texts.
    std::string whole_label(const InvoiceLine& line) const
    {
        std::string label = label_of(index_of(&line));
        // A neighbour without amounts is joined if the gap is under two line heights. If both have
        // a role already and different lines below them, they head two columns and stay apart.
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
        // If the line has amounts of its own, its label ends before them, and a text behind them
        // doesn't belong to it.
        if (behind && tails_[index_of(&line)].amounts.empty() &&
            belongs(behind, behind->area.x_min - line.area.x_max))
            label += " " + behind->text();
        return label;
    }
    // A line without a label begins a row only if nothing stands on its left, as with the numbers
    // under the heads of a table.
    bool begins_row(std::size_t line) const { return has_label(line) || !lines_.left_of(lines_.all()[line]); }

    // A label with the amounts that follow it in its row.
    void read_row(std::size_t start)
    {
        // Goes to the right until a cell with a label of its own, which begins another row, and
        // gathers the amounts on the way.
        const InvoiceLine& first = lines_.all()[start];
        std::vector<Amount> row = tails_[start].amounts;
        for (const InvoiceLine* next = lines_.right_of(first); next && !has_label(index_of(next));
             next = lines_.right_of(*next))
            for (const Amount& amount : tails_[index_of(next)].amounts)
                row.push_back(amount);
        if (row.empty())
            return;
        // Tried before the roles are given, since the several amounts of a breakdown must not make
        // a total unclear below.
        const bool is_breakdown =
            add_breakdown(row, rate_in(first.text()), has_label(start) ? whole_label(first) : "");
        // Without a label on the left the head above tells the role, for one amount at a time. An
        // amount without a head is left out.
        if (!has_label(start)) {
            for (Amount& amount : row)
                if (const InvoiceLine* head = head_of(*amount.line)) {
                    const std::string label = whole_label(*head);
                    amount.rate = rate_of(label);
                    add(role(label), amount);
                }
            return;
        }
        const std::string label = whole_label(first);
        const Role role = this->role(label);
        for (Amount& amount : row)
            amount.rate = rate_of(label);
        // The first of two amounts is a quantity if just the second looks like a price or like
        // money, as with "3" in a cell of its own before "150.00".
        const bool has_quantity =
            row.size() == 2 && !is_breakdown &&
            ((is_price(row[1]) && !is_price(row[0])) || (is_money(row[1]) && !is_money(row[0])));
        // The last amount is the one that the label means. Several amounts beside a total that fit
        // neither case make it unclear, and read_rest() then gives no total.
        if (row.size() == 1 || has_quantity ||      // "Total   61.50   $9,154.90"
            (row.size() == 2 && role == Role::tax)) // "7 % VAT on 100.00    7.00"
            add(role, row.back());
        else if (!is_breakdown && role == Role::total)
            is_unclear_ = true;
    }

    void add(Role role, const Amount& amount)
    {
        // Such as the days of "Net 30" and the year of "Amount due by 3 May 2026".
        if (!is_money(amount) &&
            ((role != Role::total && role != Role::due) || has_digits(label_of(index_of(amount.line)))))
            return;
        switch (role) {
        case Role::net:
            net_.push_back(amount);
            break;
        case Role::tax:
            tax_.push_back(amount);
            break;
        case Role::total:
            total_.push_back(amount);
            break;
        case Role::due:
            due_.push_back(amount);
            break;
        // The two entries must stay side by side, at an even index and the odd one behind it:
        // nets() counts on that to pass over the counterpart of an amount.
        case Role::change: // "Discount 10.00" takes away without a sign
            change_.push_back(amount);
            change_.push_back({-amount.value, -amount.cents, amount.line, amount.word});
            break;
        case Role::none:
            unnamed_.push_back(amount);
            break;
        // is_largest() passes over these, so a contract sum above the total doesn't hide it.
        case Role::order:
            orders_.push_back(amount.cents);
            break;
        }
    }

    // "Total weight 3,855" beside "Total $1,014.73", "Balance due for 5 hours: $250.00"
    void drop_other_totals()
    {
        // A total without decimals or currency stays only if no total or due amount has them and
        // no larger money amount is printed. has_money is settled before the first erase, so both
        // lists are judged alike.
        std::int64_t largest = 0;
        for (const Amount* amount : printed_amounts())
            largest = std::max(largest, amount->cents);
        for (const Amount& amount : sentences_)
            largest = std::max(largest, amount.cents);
        const bool has_money = std::ranges::any_of(total_, is_money) || std::ranges::any_of(due_, is_money);
        for (auto* totals : {&total_, &due_})
            std::erase_if(*totals, [&](const Amount& total) {
                return !is_money(total) && (has_money || total.cents < largest);
            });
    }

    // Net, tax and gross side by side, as in the tables of the rates of tax. Some have no gross.
    bool add_breakdown(const std::vector<Amount>& row, const std::optional<double>& rate,
                       const std::string& label)
    {
        // With "7 % VAT on" before 100.00 and 7.00 the rate in the label fits the two, so they are
        // net and tax.
        if (row.size() == 2 && rate && is_rate(*rate, row[0].cents, row[1].cents)) {
            breakdowns_.push_back({row[0], row[1], {}});
            return true;
        }
        // Without a rate the second amount just has to be small enough for a tax on the first:
        // 132.19 is about 14 % of 935.75.
        if (const Role role = this->role(label); row.size() == 2 &&
                                                 (role == Role::total || role == Role::net) &&
                                                 row[1].cents != 0 && is_tax_of(row[1].cents, row[0].cents)) {
            breakdowns_.push_back({row[0], row[1], {}}); // "Totals   935.75   132.19"
            return true;
        }
        if (row.size() < 3)
            return false;
        // "1.450,07   7,00   101,50" has the rate between the two.
        const Amount &taxed = row[row.size() - 3], &own_rate = row[row.size() - 2];
        // The rate was turned into cents like an amount, so 7,00 is 700 and is divided by 100
        // again; the limit of 0.3 * 10000 is 3000, that is 30 %. 7 % of 1,450.07 is 101.50 after
        // rounding, so the row fits.
        if (own_rate.cents > 0 && own_rate.cents <= HIGHEST_RATE * 10000 && taxed.cents > 0 &&
            row.back().cents > 0 &&
            is_rate(static_cast<double>(own_rate.cents) / 100, taxed.cents, row.back().cents)) {
            breakdowns_.push_back({taxed, row.back(), {}});
            return true;
        }
        // The decrement in the condition makes the first i size - 3, so the last three amounts
        // come first and the search moves left. All three have to look like money, or numbers of
        // pieces could add up by chance.
        for (std::size_t i = row.size() - 2; i-- > 0;) { // the total may stand there twice
            const Amount &net = row[i], &tax = row[i + 1], &total = row[i + 2];
            if (net.cents == 0 || net.cents + tax.cents != total.cents || !is_tax_of(tax.cents, net.cents) ||
                !is_money(net) || !is_money(tax) || !is_money(total))
                continue;
            breakdowns_.push_back({net, tax, total});
            return true;
        }
        return false;
    }

    // "Net 7 %", "VAT 7 %", "Net 19 %", "VAT 19 %": one below the other.
    void pair_rates()
    {
        // Untaxed amounts become pairs with a tax of 0, so that they can be added to taxed ones:
        // 100.00 + 19.00 and 25.00 + 0.00 give 144.00. The zero borrows line and word from its
        // net, as field() needs a place.
        for (const auto* amounts : {&net_, &unnamed_}) // "Disbursements (0 %)"
            for (const Amount& untaxed : *amounts)
                if (untaxed.rate == 0.0)
                    breakdowns_.push_back({untaxed, {{}, 0, untaxed.line, untaxed.word, 0.0}, {}});
        // At least one of the two has to tell a rate, and if both do, it must be the same. An
        // amount without a role needs a rate of its own; that of the tax alone isn't enough for
        // it.
        for (const Amount& tax : tax_)
            for (const auto* amounts : {&net_, &unnamed_})
                for (const Amount& net : *amounts)
                    if ((net.rate || (tax.rate && amounts == &net_)) &&
                        (!net.rate || !tax.rate || tax.rate == net.rate) && tax.cents != 0 &&
                        is_rate(net.rate ? *net.rate : *tax.rate, net.cents, tax.cents))
                        breakdowns_.push_back({net, tax, {}});
    }

    // "Includes 13 % VAT: 160.14 (net 1,231.86)": whatever the words are, the rate tells which is which.
    void pair_sentences()
    {
        for (const InvoiceLine& line : lines_.all()) {
            const std::optional<double> rate = rate_in(line.text());
            if (rate.value_or(0) == 0)
                continue;
            std::vector<const InvoiceLine*> row{&line};
            for (const InvoiceLine* left = lines_.left_of(line); left; left = lines_.left_of(*left))
                row.push_back(left);
            for (const InvoiceLine* right = lines_.right_of(line); right; right = lines_.right_of(*right))
                row.push_back(right);
            auto is_in_row = [&](const Amount& amount) { return std::ranges::count(row, amount.line) > 0; };
            // The amounts are tried both ways round. 160.14 is 13 % of 1,231.86 but not the
            // reverse, so one way is left.
            for (const Amount& net : sentences_ | std::views::filter(is_in_row))
                for (const Amount& tax : sentences_ | std::views::filter(is_in_row))
                    if (tax.cents != 0 && is_rate(*rate, net.cents, tax.cents) &&
                        std::ranges::none_of(breakdowns_, [&](const Breakdown& known) {
                            return known.net.cents == net.cents && known.tax.cents == tax.cents;
                        }))
                        breakdowns_.push_back({net, tax, {}});
        }
    }

    const InvoiceLine* head_of(const InvoiceLine& value) const
    {
        // A line above with amounts of its own is a value and gives no label.
        const InvoiceLine* head = lines_.above(value);
        const bool is_head =
            head && tails_[index_of(head)].amounts.empty() && !lines_.is_head_of_column(*head);
        return is_head ? head : nullptr;
    }

    static std::optional<Sum> only(const std::vector<Amount>& amounts)
    {
        // One amount may be printed several times, and the first then stands for them all. Two
        // different ones, or none, give nothing.
        if (amounts.empty() ||
            std::ranges::any_of(amounts, [&](const Amount& a) { return a.cents != amounts[0].cents; }))
            return {};
        return Sum{} + amounts[0];
    }

    std::vector<Sum> taxes() const
    {
        std::vector<Sum> sums;
        for (const Amount& amount : tax_) {
            // Taken before the push, so that an amount isn't added to itself. 7.00 and 19.00 give
            // the sums 7.00, 19.00 and 26.00.
            const std::size_t known = sums.size();
            sums.push_back(Sum{} + amount);
            for (std::size_t i = 0; i < known; ++i)
                if (sums[i].parts.size() < MOST_RATES && sums.size() < 1000)
                    sums.push_back(sums[i] + amount);
        }
        return sums;
    }

    // Also with what was added or taken away before the tax.
    std::vector<Sum> nets() const
    {
        std::vector<Sum> sums;
        // Totals are starting points as well, since one may be printed before a discount or
        // postage.
        for (const auto* amounts : {&net_, &total_})
            for (const Amount& amount : *amounts)
                sums.push_back(Sum{} + amount);
        const std::size_t printed = sums.size();
        for (std::size_t i = 0; i < printed; ++i)
            for (std::size_t first = 0; first < change_.size(); ++first) {
                if (std::abs(change_[first].cents) < ONE_UNIT) // rounding comes after the tax
                    continue;
                sums.push_back(sums[i] + change_[first]);
                const std::size_t with_one = sums.size() - 1;
                // A second change may follow the first. first / 2 * 2 + 2 is where the next pair
                // of signs begins, 2 for the indexes 0 and 1, so a discount isn't added and taken
                // away at once.
                for (std::size_t second = first / 2 * 2 + 2; second < change_.size(); ++second)
                    sums.push_back(sums[with_one] + change_[second]);
            }
        return sums;
    }

    // Net and tax of any rates together.
    std::vector<std::pair<Sum, Sum>> sums_of_rates() const
    {
        // Begins with one empty combination from which the others grow; best_proof() refuses it
        // for its net of 0. Counting down from the old size keeps a pair from being added twice to
        // the same combination, and the pairs read last come first, before the limit is reached.
        std::vector<std::pair<Sum, Sum>> rates{{}};
        for (const Breakdown& breakdown : breakdowns_ | std::views::reverse) // below those of single items
            for (std::size_t i = rates.size(); i-- > 0;)
                if (rates[i].first.parts.size() < MOST_RATES && rates.size() < 1000)
                    rates.emplace_back(rates[i].first + breakdown.net, rates[i].second + breakdown.tax);
        return rates;
    }

    std::optional<Proof> best_proof() const
    {
        std::optional<Proof> best;
        auto consider = [&](const Sum& net, const Sum& tax, const Amount& total) {
            // Less than one unit may be missing if the total is in whole units or the rest is
            // printed as a change. 100.40 + 21.08 is 121.48, and a total of 121.00 is accepted
            // with a rest of -0.48.
            const std::int64_t rest = total.cents - net.cents - tax.cents;
            const bool is_rounded =
                std::abs(rest) < ONE_UNIT && (total.cents % ONE_UNIT == 0 || is_change(rest));
            if ((rest != 0 && !is_rounded) || !is_tax_of(tax.cents, net.cents) || net.cents == 0)
                return;
            Proof proof{net, tax, Sum{} + total, rest == 0};
            if (!best || proof.rank() > best->rank())
                best = std::move(proof);
        };
        const std::vector<Sum> taxes = this->taxes(), nets = this->nets();
        const std::vector<std::pair<Sum, Sum>> rates = sums_of_rates();
        // A labelled total is tested against the nets and taxes found by label and against the
        // pairs found by rate. Of those that hold, rank() picks one, and on a tie the first stays.
        for (const auto* totals : {&total_, &due_})
            for (const Amount& total : *totals) {
                for (const Sum& net : nets)
                    for (const Sum& tax : taxes)
                        consider(net, tax, total);
                for (const auto& [net, tax] : rates)
                    consider(net, tax, total);
            }
        // Settled before the unlabelled amounts are tried, so that the first proof among them
        // doesn't stop the search for a better one.
        const bool is_named = best.has_value();
        for (const Amount& total : unnamed_) // "Total paid"
            if (!is_named && is_largest(total))
                for (const auto& [net, tax] : rates)
                    if (tax.parts.size() > 1 && net.cents + tax.cents == total.cents)
                        consider(net, tax, total);
        // A labelled net or total together with a labelled tax is enough here, if they lead to the
        // amount and no larger one comes behind it.
        for (const Amount& total : unnamed_) // whatever it is called
            for (const auto* nets : {&net_, &total_})
                for (const Amount& net : *nets)
                    for (const Sum& tax : taxes)
                        if (const std::int64_t rest = total.cents - net.cents - tax.cents;
                            !is_named && tax.cents != 0 && is_last(total) && (rest == 0 || is_change(rest)))
                            consider(Sum{} + net, tax, total);
        // The gross in a table can differ from the total by rounding, and rank() would prefer it
        // if it is larger. So it is considered only if it is at least one unit away from the best
        // so far.
        for (const Breakdown& breakdown : breakdowns_)
            if (breakdown.total.line && is_largest(breakdown.total) &&
                (!best ||
                 std::abs(best->total.cents - breakdown.total.cents) >= ONE_UNIT)) // but for rounding
                consider(Sum{} + breakdown.net, Sum{} + breakdown.tax, breakdown.total);
        return best;
    }

    std::vector<const Amount*> printed_amounts() const
    {
        // Zeros are left out, as a tax of 0 would fit any amount in proof_by_amounts().
        std::vector<const Amount*> amounts;
        for (const Tail& tail : tails_)
            for (const Amount& amount : tail.amounts)
                if (amount.cents != 0 && is_money(amount))
                    amounts.push_back(&amount);
        return amounts;
    }

    void read_sentence(const InvoiceLine& line)
    {
        static const Regex CENTS(R"(\d[.,]\d\d[^\w%]*$)"), DAY(R"(^[0-3]?\d\.(?:0\d|1[0-2])\.)"),
            SIGN(R"([$€£(:]$)");
        std::size_t last = 0; // behind the last amount
        for (std::size_t start = 0, end = 0; start < line.words.size(); start = std::max(end, start + 1)) {
            // An amount begins at a word with a digit that doesn't touch the one before, unless
            // that ends with a sign such as "€" or "(".
            if ((start > 0 && line.words[start].touches_last && !SIGN.find(line.words[start - 1].box.text)) ||
                !has_digits(line.words[start].box.text))
                continue;
            std::string text = line.words[start].box.text;
            // Takes in words that touch the number or that continues_number() joins to it. The
            // marks behind it, such as the point of the sentence, are cut off afterwards.
            for (end = start + 1;
                 end < line.words.size() &&
                 (line.words[end].touches_last || continues_number(line.words[end - 1], line.words[end]));
                 ++end)
                text += line.words[end].box.text;
            text.erase(text.find_last_not_of(").,;:") + 1);
            // Two decimals are needed, so "4" or "2026" is no amount. "12.05.26" ends like one but
            // begins as a date.
            if (const auto value = CENTS.find(text) && !DAY.find(text) ? amount_in(text) : std::nullopt) {
                sentences_.push_back({*value, std::llround(value->to_double() * 100), &line, start});
                // The words since the last amount are the label of this one: in "£300.00,
                // including VAT of £50.00" the second amount is a tax.
                std::string label;
                for (std::size_t i = last; i < start; ++i)
                    label += line.words[i].box.text + " ";
                sentences_.back().rate = rate_in(label);
                if (role(label) == Role::tax)
                    taxes_in_sentences_.push_back(sentences_.back());
                last = end;
            }
        }
    }

    // Where labels tell too little: the largest amount is the total if two others add up to it, and either
    // the labels of two of the three agree or a rate of tax that stands there.
    std::optional<Proof> proof_by_amounts(const std::vector<const Amount*>& amounts) const
    {
        auto find = [&](std::int64_t cents) {
            auto found = std::ranges::find(amounts, cents, &Amount::cents);
            return found == amounts.end() ? nullptr : *found;
        };
        auto is_among = [](const std::vector<Amount>& named, const Amount& amount) {
            return std::ranges::find(named, amount.cents, &Amount::cents) != named.end();
        };
        std::optional<Proof> proof;
        for (const Amount* total : amounts)
            for (const Amount* tax : amounts) {
                // The net is looked up as the difference: 1,200.00 less 200.00 is 1,000.00, which
                // must be printed too. With net and tax swapped is_tax_of() refuses, as 1,000.00
                // is far above 30 % of 200.00.
                const Amount* net = find(total->cents - tax->cents);
                if (!net || !is_tax_of(tax->cents, net->cents))
                    continue;
                const bool is_total = is_among(total_, *total) || is_among(due_, *total);
                // Adds up truth values: how many of the three amounts are found under the fitting
                // label.
                const int named = is_total + is_among(tax_, *tax) + is_among(net_, *net);
                // Whatever else was agreed or paid: there is no other tax.
                const std::optional<Sum> only_tax = only(tax_);
                // The total has to be labelled, or be the largest, or go with the one tax that is
                // labelled. A discount or postage isn't taken for a tax, even where the sum works
                // out.
                const bool is_sure = is_largest(*total) || (only_tax && only_tax->cents == tax->cents);
                if ((!is_total && !is_sure) || is_among(change_, *tax))
                    continue;
                const bool has_rate = is_sure && std::ranges::any_of(rates_, [&](double rate) {
                                          return rate > 0 && is_rate(rate, net->cents, tax->cents);
                                      });
                // The usual rates are a weaker sign than a printed one, so they count only for the
                // largest amount and a tax that a sentence names.
                const bool is_usual = is_largest(*total) && is_among(taxes_in_sentences_, *tax) &&
                                      std::ranges::any_of(USUAL_RATES, [&](double rate) {
                                          return is_rate(rate, net->cents, tax->cents);
                                      });
                if (named < 2 && !has_rate && !is_usual)
                    continue;
                // Two different taxes contradict each other, and then there is no proof at all.
                if (proof && proof->tax.cents != tax->cents)
                    return {};
                proof = Proof{Sum{} + *net, Sum{} + *tax, Sum{} + *total, true};
            }
        return proof;
    }

    // "...a fee of EUR 1,000.00 plus 20 % VAT of EUR 200.00, in all EUR 1,200.00, for the translation." What
    // follows the sum may be all that is asked for.
    std::optional<Proof> proof_by_sentences() const
    {
        std::vector<const Amount*> amounts;
        for (const Amount& amount : sentences_)
            amounts.push_back(&amount);
        const std::optional<Proof> proof = proof_by_amounts(amounts);
        if (!proof)
            return proof_by_usual_rate();
        // If another amount comes behind the proved sum, that one may be what is asked for. So the
        // total or the tax has to be the last. sentences_ can't be empty here, as the proof came
        // from it.
        const std::int64_t last = sentences_.back().cents;
        return proof->total.cents == last || proof->tax.cents == last ? proof : std::nullopt;
    }
    // "It comes to £300.00, including VAT of £50.00."
    std::optional<Proof> proof_by_usual_rate() const
    {
        const auto total = std::ranges::max_element(sentences_, {}, &Amount::cents);
        // Has to come before total is dereferenced: without sentences it points behind the end,
        // and then there is no tax in them either.
        if (taxes_in_sentences_.size() != 1)
            return {};
        const Amount& tax = taxes_in_sentences_.front();
        // 300.00 less 50.00 is 250.00, and 20 % of that is 50.00. The net stays empty in the
        // proof, so read() works it out.
        const bool is_usual = std::ranges::any_of(
            USUAL_RATES, [&](double rate) { return is_rate(rate, total->cents - tax.cents, tax.cents); });
        return is_usual ? std::optional(Proof{{}, Sum{} + tax, Sum{} + *total}) : std::nullopt;
    }

    // "4 x 105,00 Euro, zusammen 420,00 Euro", "a fee of £250.00 and fares of £50.00, £300.00 in all": where
    // nothing else is asked for, and no tax, it's the total.
    std::optional<Proof> proof_by_product() const
    {
        // Sorted by value, with equal amounts as one, so the last is the candidate for the total.
        // If the smallest is 0 or less there is no proof, which also keeps a 0 out of the division
        // below.
        std::map<std::int64_t, const Amount*> amounts; // by their cents
        for (const Amount* amount : printed_amounts())
            if (is_price(*amount))
                amounts[amount->cents] = amount;
        for (const Amount& amount : sentences_)
            amounts[amount.cents] = &amount;
        if (amounts.empty() || amounts.begin()->first <= 0)
            return {};
        static const Regex IN_ALL(
            R"(\b(?:zusammen|insgesamt|in summe|in all|in total|altogether|all told|dohromady|celkem|spolu)\b)");
        const auto [total, place] = *amounts.rbegin();
        const InvoiceLine* above = lines_.above(*place->line); // in which the sentence began
        if (IN_ALL.find(plain((above ? above->text() + " " : "") + place->line->text())))
            return Proof{.total = Sum{} + *place};
        // The smaller amounts are explained in one of two ways: each goes into the total as often
        // as a printed number says, as 420.00 / 105.00 = 4 with a "4" on the invoice, or together
        // they make it up, as 250.00 + 50.00. A single amount passes, as there is nothing to
        // explain.
        std::int64_t rest = total;
        bool is_product = true;
        for (const auto& [cents, amount] : amounts)
            if (cents != total) {
                rest -= cents;
                is_product &= total % cents == 0 && has_word(std::to_string(total / cents));
            }
        return is_product || rest == 0 ? std::optional(Proof{.total = Sum{} + *place}) : std::nullopt;
    }

    // A letter shows what it asks for in a line of its own.
    std::optional<Proof> proof_by_place() const
    {
        std::optional<Proof> proof;
        for (const Tail& tail : tails_) {
            // The line must hold one amount and no label, and further down it must be a price
            // without neighbours.
            if (tail.start != 0 || tail.amounts.size() != 1)
                continue;
            const Amount& amount = tail.amounts.front();
            if (!is_price(amount) || lines_.left_of(*amount.line) || lines_.right_of(*amount.line))
                continue;
            const bool is_less = std::ranges::any_of(
                sentences_, [&](const Amount& other) { return other.cents > amount.cents; });
            // A second such line, a larger amount elsewhere or a value of 0 or less ends the
            // search without a result, since the choice would be a guess.
            if (proof || is_less || amount.cents <= 0 || !is_largest(amount))
                return {};
            proof = Proof{.total = Sum{} + amount};
        }
        return proof;
    }

    // Compares whole words, so "4" isn't found in "42".
    bool has_word(const std::string& text) const
    {
        return std::ranges::any_of(lines_.all(), [&](const InvoiceLine& line) {
            return std::ranges::any_of(line.words, [&](const Phrase::Word& w) { return w.plain == text; });
        });
    }

    // The amounts above the largest one add up to it. Those of them that are taxes tell the rest.
    std::optional<Proof> proof_by_column() const
    {
        std::vector<const Amount*> amounts;
        for (const Tail& tail : tails_)
            if (!tail.amounts.empty())
                amounts.push_back(&tail.amounts.back());
        // A column may be lined up by its right edge, by its last digits or by its left edge, so
        // the three are tried in turn.
        for (const Amount* total : amounts)
            for (std::size_t edge = 0; edge < edges_of(*total->line).size(); ++edge)
                if (const auto proof = proof_by_column(*total, amounts, edge))
                    return proof;
        return {};
    }
    std::optional<Proof> proof_by_column(const Amount& total, const std::vector<const Amount*>& amounts,
                                         std::size_t edge) const
    {
        const Area& place = total.line->area;
        std::vector<const Amount*> above;
        // In the column is what stands on the same page, ends above the middle of the total and is
        // less than half a line height off at the chosen edge.
        for (const Amount* amount : amounts)
            if (amount->line->page == total.line->page && amount->line->area.y_max < place.center_point().y &&
                std::abs(edges_of(*amount->line)[edge] - edges_of(*total.line)[edge]) < place.height() / 2)
                above.push_back(amount);
        auto is_named = [&](const std::vector<Amount>& named) {
            return std::ranges::find(named, total.cents, &Amount::cents) != named.end();
        };
        // Larger ones tell what was paid before, or what else was agreed.
        const std::optional<Sum> named = only(total_);
        // Keeps chance sums out: at least two amounts must stand above, a labelled net is no
        // total, and if totals are labelled this must be one of them.
        if ((!is_largest(total) && !(named && named->cents == total.cents)) || !is_money(total) ||
            above.size() < 2 || is_named(net_) || (!total_.empty() && !is_named(total_)))
            return {};
        // The nearest comes first. With 60.00, 40.00, 100.00 and 19.00 above 119.00 the sum is
        // complete after 19.00 and 100.00, so the items aren't counted again.
        std::ranges::sort(above, std::greater(), [](const Amount* a) { return a->line->area.y_min; });
        Proof proof{.total = Sum{} + total};
        std::int64_t rest = total.cents;
        for (std::size_t i = 0; i < above.size() && (i < 2 || rest != 0); ++i) {
            rest -= above[i]->cents;
            // tax_ holds copies, so an amount is known again by its line and word, not by its
            // address.
            const bool is_tax = std::ranges::any_of(tax_, [&](const Amount& tax) {
                return tax.line == above[i]->line && tax.word == above[i]->word;
            });
            (is_tax ? proof.tax : proof.net) = (is_tax ? proof.tax : proof.net) + *above[i];
        }
        // A sum without a tax in it is refused if the invoice charges one. Where it holds, the net
        // is emptied below, so that read() takes the proof as one of the total alone.
        if (rest != 0 || (proof.tax.parts.empty() ? is_taxed_ : !is_tax_of(proof.tax.cents, proof.net.cents)))
            return {};
        if (proof.tax.parts.empty())
            proof.net = {};
        return proof;
    }

    // The total holds the tax that the rates tell. Without one of this name it's the largest amount.
    std::optional<Proof> proof_by_share() const
    {
        std::vector<const Amount*> totals;
        for (const auto* named : {&total_, &due_})
            for (const Amount& total : *named)
                totals.push_back(&total);
        if (totals.empty())
            std::ranges::copy_if(printed_amounts(), std::back_inserter(totals),
                                 [&](const Amount* amount) { return is_largest(*amount); });
        for (const Amount* total : totals)
            if (const std::optional<Sum> tax = tax_within(Sum{} + *total))
                return Proof{{}, *tax, Sum{} + *total};
        return {};
    }

    bool is_change(std::int64_t cents) const
    {
        // change_ has both signs, so a rest of -0.48 is found for a rounding that is printed as
        // 0.48.
        return std::ranges::any_of(change_, [&](const Amount& amount) { return amount.cents == cents; });
    }
    bool is_largest(const Amount& total) const
    {
        // Compares without the sign, so it works for negative totals too.
        return std::ranges::none_of(tails_, [&](const Tail& tail) {
            return std::ranges::any_of(tail.amounts, [&](const Amount& amount) {
                return is_money(amount) && std::abs(amount.cents) > std::abs(total.cents) &&
                       !std::ranges::count(orders_, amount.cents);
            });
        });
    }

    // Larger ones before it are those from which it was reached.
    bool is_last(const Amount& total) const
    {
        // The page is compared first, then the height, so an amount comes behind if it begins
        // below the total or on a later page.
        return std::ranges::none_of(tails_, [&](const Tail& tail) {
            return std::ranges::any_of(tail.amounts, [&](const Amount& amount) {
                return is_money(amount) && std::abs(amount.cents) > std::abs(total.cents) &&
                       std::pair(amount.line->page, amount.line->area.y_min) >
                           std::pair(total.line->page, total.line->area.y_max);
            });
        });
    }

    // From another sum, with discounts and the like.
    bool is_reached(const Sum& total) const
    {
        // The sum needs more than one part and none that is 0, or a total would count as reached
        // from itself.
        return std::ranges::any_of(nets(), [&](const Sum& sum) {
            return sum.parts.size() > 1 && sum.cents == total.cents &&
                   std::ranges::none_of(sum.parts, [](const Amount* part) { return part->cents == 0; });
        });
    }
    std::optional<Sum> last_total() const
    {
        // If the totals differ, the last one counts, provided that changes lead to it: 100.00 less
        // a discount of 10.00 gives the later 90.00. Otherwise there is none.
        std::optional<Sum> last = only(total_);
        for (const Amount& total : total_)
            if (!last && is_reached(Sum{} + total) && total.cents == total_.back().cents)
                last = Sum{} + total;
        return last;
    }

    double only_rate() const // 0 = there are several, or none
    {
        const bool is_one = std::ranges::count(rates_, rates_.empty() ? 0 : rates_[0]) == std::ssize(rates_);
        return is_one && !rates_.empty() ? rates_[0] : 0;
    }

    // That of several rates, where the total holds it: each tells of which part it is.
    std::optional<Sum> tax_within(const Sum& total) const
    {
        Sum sum;
        double taxed = 0, rounding = 1;
        for (const Amount& tax : tax_) {
            // A tax without a rate in its label borrows the one rate of the invoice, but only if
            // it is the only tax. Without a rate its part of the total can't be worked out, and
            // there is no result.
            const double rate = tax.rate ? *tax.rate : tax_.size() == 1 ? only_rate() : 0;
            if (rate == 0)
                return {};
            // Goes from the tax to the gross it belongs to: 19.00 at 19 % is part of 119.00. Half
            // a cent of rounding in the tax shifts that by (100 + rate) / rate / 2 cents, about 3
            // at 19 %, and rounding gathers this for all taxes.
            sum = sum + tax;
            taxed += static_cast<double>(tax.cents) * (100 + rate) / rate;
            rounding += (100 + rate) / rate / 2;
        }
        // The rest may be something without tax, which is printed, too: "Tourist tax   6.00".
        const double rest = static_cast<double>(total.cents) - taxed;
        // A rate whose own tax isn't listed could explain the rest as well, so the rest isn't
        // taken for something untaxed then.
        const bool has_other_rate = std::ranges::any_of(rates_, [&](double rate) {
            return rate > 0 && std::ranges::none_of(sum.parts, [&](const Amount* tax) {
                       return tax->rate.value_or(rate) == rate;
                   });
        });
        // With a total of 125.00, of which 119.00 are taxed, an amount of 6.00 has to be printed
        // somewhere. A total below the taxed part fails, but for rounding.
        const bool is_whole =
            std::abs(rest) <= rounding ||
            (rest > 0 && !has_other_rate && std::ranges::any_of(printed_amounts(), [&](const Amount* amount) {
                 return std::abs(rest - static_cast<double>(amount->cents)) <= rounding;
             }));
        return !tax_.empty() && is_whole ? std::optional(sum) : std::nullopt;
    }

    // Net and tax prove each other, too, by the rate.
    void read_parts(cloud::InvoiceTotalsV2& totals) const
    {
        // For invoices whose total can't be told: one net, one tax and a rate in the label of the
        // tax that fits both. The total stays empty.
        const std::optional<Sum> net = only(net_), tax = only(tax_);
        const std::optional<double> rate = tax ? tax->parts.front()->rate : std::nullopt;
        if (!net || !rate || tax->cents == 0 || !is_rate(*rate, net->cents, tax->cents))
            return;
        totals.total_amount_without_tax = field(*net);
        totals.total_tax = field(*tax);
    }

    // Where the three don't stand there, or one of them was misread: what nothing contradicts.
    void read_rest(cloud::InvoiceTotalsV2& totals) const
    {
        // The amount due stands in only where no total is labelled.
        std::optional<Sum> total = total_.empty() ? only(due_) : last_total();
        if (!total || is_unclear_)
            return read_parts(totals);
        // A single tax is taken as it is; several are added up only if tax_within() finds them in
        // the total.
        const std::optional<Sum> net = only(net_), tax = only(tax_) ? only(tax_) : tax_within(*total);
        const std::vector<double> usual(USUAL_RATES.begin(), USUAL_RATES.end());
        auto has_rate = [&](std::int64_t net_cents) {
            // Tests whether the net with the tax on it gives the total to within a cent, 100.00 at
            // 19 % being 119.00. The printed rates are used, or the usual ones if there are none.
            return std::ranges::any_of(rates_.empty() ? usual : rates_, [&](double rate) {
                return std::abs(static_cast<double>(net_cents) * (1 + rate / 100) -
                                static_cast<double>(total->cents)) <= 1;
            });
        };
        const std::int64_t untaxed = total->cents - (tax ? tax->cents : 0);
        // A printed net that led to no proof speaks against the tax, so net_ has to be empty. Then
        // the tax needs a rate that fits, or several parts, which tax_within() has checked, or no
        // printed rate at all and the largest total.
        const bool has_tax = tax && tax->cents != 0 && is_tax_of(tax->cents, untaxed) && net_.empty() &&
                             ((rates_.empty() && is_largest(*total->parts.front())) || has_rate(untaxed) ||
                              tax->parts.size() > 1);
        // A net equal to the total is right as well, if no tax amount is printed.
        const bool has_net = net && (has_rate(net->cents) || (tax_.empty() && net->cents == total->cents));
        // The same value under two labels for totals or due amounts confirms itself.
        const bool is_confirmed = std::ranges::count(total_, total->cents, &Amount::cents) +
                                      std::ranges::count(due_, total->cents, &Amount::cents) >
                                  1;
        const bool is_less = total_.empty() && std::ranges::any_of(sentences_, [&](const Amount& amount) {
                                 return amount.cents > total->cents;
                             });
        // Where no tax amount is printed, it is enough that nothing larger speaks against the
        // total or that changes lead to it.
        const bool is_explained =
            tax_.empty() && ((!is_less && is_largest(*total->parts.front())) || is_reached(*total));
        if (!has_tax && !has_net && !is_confirmed && !is_explained)
            return read_parts(totals);
        totals.total_amount = field(*total);
        if (has_net)
            totals.total_amount_without_tax = field(*net);
        if (has_tax)
            set_tax_within(totals, *tax);
    }

    void set_tax_within(cloud::InvoiceTotalsV2& totals, const Sum& tax) const
    {
        // total_amount has to be set before. The net copies that field, and with it the place on
        // the page, and then gets its own value: 119.00 - 19.00 = 100.00.
        totals.total_tax = field(tax);
        totals.total_amount_without_tax = totals.total_amount;
        totals.total_amount_without_tax->value = *totals.total_amount->value - *totals.total_tax->value;
    }

    cloud::DecimalField field(const Sum& sum) const
    {
        // The sum needs at least one part. The field shows the place of the first, even if the
        // value is added up from several; that is done in Decimal, not from the rounded cents.
        const Amount& first = *sum.parts.front();
        Decimal value;
        for (const Amount* part : sum.parts)
            value = value + part->value;
        return lines_.field(sum.parts.size() == 1 ? first.value : value, first.line->area_from(first.word),
                            first.line->page);
    }

    // Holds copies, since the zero taxes of pair_rates() are in no other list. Where a row prints
    // no gross, total.line is null, and best_proof() tests that.
    struct Breakdown
    {
        Amount net, tax, total;
    };

    // Only a reference, and the amounts point into it: the lines must live as long as this object.
    const InvoiceLines& lines_;
    std::vector<Tail> tails_; // of each line
    // change_ holds its amounts in pairs of both signs. After the constructor these lists stay as
    // they are, as the sums and proofs of read() point into them.
    std::vector<Amount> net_, tax_, total_, due_, change_, unnamed_;
    std::vector<Amount> sentences_; // what stands in them, and all other amounts
    std::vector<Amount> taxes_in_sentences_;
    std::vector<std::int64_t> orders_; // cents
    std::vector<Breakdown> breakdowns_;
    std::vector<double> rates_; // of tax, in percent, wherever they stand
    bool is_for_part_ = false;  // of the price
    bool is_taxed_ = false;
    bool is_unclear_ = false; // several amounts beside one label
};

}

// What can't be shown by a proof or by read_rest() stays empty in the result.
cloud::InvoiceTotalsV2 read_sums(const InvoiceLines& lines)
{
    return Sums(lines).read();
}

}
