/*
 * Finds net, tax, total and amount due by trying combinations and rating them. The constructor of
 * Sums derives three things from the amounts: columns that add up, payments, and possible taxes.
 * Then read lets explanations pair the totals with the taxes, while points_of_total and
 * points_of_tax rate each pair, and returns what the best pair and its close rivals agree on.
 * Comparisons are made in whole cents, but the fields are built from the decimal values. Tax and
 * Explanation point into members of Sums, so these must not change once the constructor is done.
 */
#include "local_cloud/invoices/sums.h"

#include "local_cloud/invoices/amounts.h"
#include "local_cloud/invoices/values.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <map>
#include <ranges>
#include <set>

namespace tarvik::local_cloud {
namespace {

using Cents = std::int64_t;

constexpr Cents ONE_UNIT = 100;          // so much may a total be rounded, such as one in whole crowns
constexpr std::size_t MOST_RATES = 5;    // of tax, on one invoice
// Each further tax can double the number of sums, so this keeps the work bounded.
constexpr std::size_t MOST_TAXES = 1000; // sums of rates that are tried

// Of the points below.
constexpr int ENOUGH = 9; // for an explanation
// One point behind still counts as a rival, two points don't.
constexpr int AHEAD = 2;  // of others, which see a value in another way

// The tax of all rates together; without parts, none that is known.
struct Tax
{
    Cents cents = 0;
    // They point into Sums::rates_, which must not grow once the first sum is made.
    std::vector<const Amount*> parts;
};

// One way to understand what an invoice asks for: net and tax make the total.
struct Explanation
{
    const Amount* total = nullptr;
    const Tax* tax = nullptr;
    // This may differ from total less tax by a rounding, as unrounded finds it.
    Cents net = 0;
    int points = 0;
};

// By which a column is in line: "24 500,00 Kč" may end where "2 100,00" does, or its digits.
std::array<int, 3> edges_of(const InvoiceLine& line)
{
    const auto last = std::find_if(line.words.rbegin(), line.words.rend(),
                                   [](const Phrase::Word& word) { return has_digits(word.box.text); });
    // The third is the left edge. In a line without digits the right edge is used twice.
    return {line.area.x_max, last == line.words.rend() ? line.area.x_max : last->box.x_max, line.area.x_min};
}

// Tries every amount as the total, with every tax that the page may mean, and counts in points what speaks
// for it and against it. The best explanation tells the sums; what another one, nearly as good, sees in
// another way stays open. The points weigh against each other as in hundreds of invoices, so change none for
// the sake of one.
class Sums
{
public:
    explicit Sums(const InvoiceLines& lines) : lines_(lines), amounts_(lines)
    {
        // The steps in this constructor don't need each other, but read needs them all.
        for (const Amount& amount : amounts_.all)
            add_column(amount);
        add_payments();
        add_taxes();
        // A tax of zero that is printed outweighs the hint that the amounts are taxed.
        is_taxed_ = amounts_.are_taxed && !is_called(0, Role::tax);
    }

    cloud::InvoiceTotalsV2 read() const
    {
        cloud::InvoiceTotalsV2 totals;
        // Doesn't depend on the explanations, so the amount due may be found where nothing else
        // is.
        if (const Amount* due = only_due())
            totals.amount_due = field(*due);
        const std::vector<Explanation> all = explanations();
        const auto best = std::ranges::max_element(all, {}, &Explanation::points);
        if (best == all.end() || best->points < ENOUGH)
            return totals;
        // Each value is judged by itself. If the best has 20 points and a total of 121.00, a rival
        // with 19 points and 120.50 changes nothing, but one with 100.00 leaves the total open. If
        // both have the same total and their taxes are a unit or more apart, the total stays and
        // tax and net are left out.
        auto is_sure = [&](auto value) {
            return std::ranges::none_of(all, [&](const Explanation& other) {
                return best->points - other.points < AHEAD &&
                       std::abs(value(other) - value(*best)) >= ONE_UNIT;
            });
        };
        const bool has_tax = best->tax->cents != 0;
        if (is_sure([](const Explanation& e) { return e.total->cents; }))
            totals.total_amount = field(*best->total);
        if (has_tax && is_sure([](const Explanation& e) { return e.tax->cents; }))
            totals.total_tax = tax_of(*best);
        // Without a tax the net would just be the total again, which can't be told where the page
        // speaks of tax or shows something taken off.
        if ((has_tax || !(is_taxed_ || was_deducted_from(best->total->cents))) &&
            is_sure([](const Explanation& e) { return e.net; }))
            totals.total_amount_without_tax = net_of(*best);
        if (const Amount* none = called(0, Role::tax); none && !has_tax)
            totals.total_tax = field(*none);
        // Here the page is taxed but no tax was found, so a net has to be proved by one of the
        // rates.
        if (!has_tax && is_taxed_)
            if (const Amount* net = net_by_rate(best->total->cents))
                totals.total_amount_without_tax = field(*net);
        return totals;
    }

private:
    // What speaks for this total, whatever its tax is.
    int points_of_total(const Amount& total) const
    {
        const Cents cents = total.cents;
        auto is_step = [&](const Amount& other) { // from which payments, discounts and the like lead to it
            return payments_.contains(std::abs(cents - other.cents)) || is_in_column(other.cents, cents);
        };
        // If 400.00 of 1 000.00 is paid, the 600.00 left still counts as the largest, because the
        // bigger amount is just a payment away.
        const bool is_largest = !any([&](const Amount& other) {
            return other.is_money && other.role != Role::order &&
                   std::abs(other.cents) >= std::abs(cents) + ONE_UNIT && !is_step(other);
        });
        // Equal amounts further down don't matter, and those in sentences count only against a
        // total that is in a sentence itself.
        const bool is_last = !any([&](const Amount& other) {
            return other.is_money && (total.is_in_sentence || !other.is_in_sentence) &&
                   other.cents != cents &&
                   std::pair(other.line->page, other.line->area.y_min) >
                       std::pair(total.line->page, total.line->area.y_max);
        });
        const bool is_repeated = std::ranges::count(amounts_.all, cents, &Amount::cents) > 1;
        // Another amount with this role is no contradiction if a payment leads from one to the
        // other.
        auto has_other = [&](Role role) {
            return any([&](const Amount& other) {
                return other.role == role && !other.is_in_sentence && other.cents != cents &&
                       !payments_.contains(std::abs(cents - other.cents));
            });
        };
        // For 1 000.00 with 400.00 paid, the 600.00 has to stand there, called due or without a
        // role.
        const bool is_paid_in_part = std::ranges::any_of(payments_, [&](Cents paid) {
            return is_called(cents - paid, Role::due) || is_called(cents - paid, Role::none);
        });
        const bool is_beside = is_beside_total(cents);
        int points = 0;
        // The largest and last amount gets 9 points, which is just ENOUGH even if no tax confirms
        // it.
        auto count = [&](int worth, bool holds) { points += holds ? worth : 0; };
        count(2, is_called(cents, Role::total));
        count(6, is_largest);
        count(3, is_last);
        count(3, is_repeated);
        count(1, total.has_currency());
        count(5, columns_.contains(cents) && !is_beside);
        count(3, is_paid_in_part);
        count(-4, is_beside);
        count(-3, has_other(Role::due));
        // Where the amounts above add up to this total, another one so called doesn't count
        // against it.
        count(-3, has_other(Role::total) && !columns_.contains(cents));
        count(-8, total.is_in_sentence && !is_last);
        count(-6, total.role == Role::order);
        return points;
    }

    // What speaks for this tax within the total.
    int points_of_tax(const Explanation& e) const
    {
        const bool is_in_total = std::ranges::all_of(
            e.tax->parts, [&](const Amount* tax) { return is_in_column(tax->cents, e.total->cents); });
        const bool is_net_printed = any([&](const Amount& net) { return net.cents == e.net; });
        const Rates rates = rates_of(e);
        int points = 0;
        auto count = [&](int worth, bool holds) { points += holds ? worth : 0; };
        // Without a tax there is nothing to gain here, only points to lose if one is printed after
        // all.
        if (e.tax->cents == 0) {
            const bool is_tax_printed = any([](const Amount& tax) {
                return tax.cents != 0 && tax.role == Role::tax && !tax.is_in_sentence;
            });
            count(-3, is_tax_printed);
            return points;
        }
        count(8, rates == Rates::fit);
        count(4, rates == Rates::fit_part);
        count(2, is_in_total);
        count(2, is_net_printed);
        count(2, is_called(e.net, Role::net) || is_called(e.net, Role::total));
        // The net is a sum itself, to which the amounts above it add up.
        count(4, columns_.contains(e.net));
        // Neither a rate, nor a column, nor a printed net supports this tax.
        count(-6, rates == Rates::unknown && !is_in_total && !is_net_printed);
        return points;
    }

    enum class Rates
    {
        unknown,
        fit,
        fit_part // and what no tax is on stands on the page, too
    };
    Rates rates_of(const Explanation& e) const
    {
        // Takes off the net what each tax was charged on: 21.00 at 21 % stands for 100.00, so a
        // net of 100.00 leaves nothing and fits. A net of 150.00 leaves 50.00, which has to be
        // printed as an untaxed amount for fit_part.
        double rest = static_cast<double>(e.net), rounding = 1;
        for (const Amount* tax : e.tax->parts) {
            // A missing rate and one of zero both end here, before the division.
            if (tax->rate.value_or(0) == 0)
                return Rates::unknown;
            rest -= static_cast<double>(tax->cents) * 100 / *tax->rate;
            // Half a cent of rounding in the tax is 50 / rate cents in what it was charged on:
            // about 2.4 at 21 %, but 10 at 5 %.
            rounding += 100 / *tax->rate / 2;
        }
        auto is_rest = [&](const Amount& untaxed) {
            return untaxed.cents > 0 && untaxed.rate.value_or(0) == 0 &&
                   std::abs(rest - static_cast<double>(untaxed.cents)) <= rounding;
        };
        return std::abs(rest) <= rounding ? Rates::fit : any(is_rest) ? Rates::fit_part : Rates::unknown;
    }

    std::vector<Explanation> explanations() const
    {
        std::vector<Explanation> all;
        std::set<Cents> known;
        for (const Amount& total : amounts_.all) {
            // An amount printed twice is tried once; points_of_total already rewards the
            // repetition.
            if (total.cents == 0 || !known.insert(total.cents).second)
                continue;
            const int points = points_of_total(total);
            for (const Tax& tax : taxes_) {
                Explanation e{&total, &tax, total.cents - tax.cents};
                // Checked with the plain difference, before unrounded may move the net.
                if (e.net == 0 || !is_tax_of(tax.cents, e.net))
                    continue;
                e.net = tax.cents == 0 ? e.net : unrounded(e.net, total.cents);
                e.points = points + points_of_tax(e);
                all.push_back(e);
            }
        }
        return all;
    }

    // "Net 2 130.00, tax 447.30, rounding -0.30, to pay 2 577.00"
    Cents unrounded(Cents net, Cents total) const
    {
        // 2 577.00 less 447.30 is 2 129.70. The 2 130.00 is 0.30 away, has the role net, and the
        // total is in whole units, so it is taken instead. An amount that equals the plain
        // difference ends the search wherever it stands; otherwise the first near one is kept.
        Cents printed = net;
        for (const Amount& amount : amounts_.all) {
            const Cents rest = amount.cents - net;
            if (rest == 0)
                return net;
            if (printed == net && std::abs(rest) < ONE_UNIT &&
                (amount.role == Role::net || amount.role == Role::total) &&
                (total % ONE_UNIT == 0 || is_called(rest, Role::change) || is_called(-rest, Role::change)))
                printed = amount.cents;
        }
        // No net is printed nearby, so the rounding itself is taken off, if there is one in the
        // total's column.
        const Amount* rounding = printed == net ? rounding_in(total) : nullptr;
        return rounding ? net - rounding->cents : printed;
    }
    // "4 480.00, 1 235.50, rounding 0.50, total 5 716.00"
    const Amount* rounding_in(Cents total) const
    {
        // The column ties the rounding to this total: 5 716.00 less 0.50, 1 235.50 and 4 480.00 is
        // zero.
        const auto rounding = std::ranges::find_if(amounts_.all, [&](const Amount& amount) {
            return amount.role == Role::change && amount.cents != 0 && std::abs(amount.cents) < ONE_UNIT &&
                   total % ONE_UNIT == 0 && is_in_column(amount.cents, total);
        });
        return rounding == amounts_.all.end() ? nullptr : &*rounding;
    }

    // Notes which amounts above this one add up to it, without a gap.
    void add_column(const Amount& total)
    {
        if (total.is_in_sentence)
            return;
        const Area& place = total.line->area;
        const auto edges = edges_of(*total.line);
        // Each edge makes a column of its own, since amounts may be aligned by their right end,
        // their digits or their left end.
        for (std::size_t edge = 0; edge < edges.size(); ++edge) {
            // An amount is above if it ends over the middle of the total's line, and in the column
            // if its edge is less than half that line's height aside.
            std::vector<const Amount*> above;
            for (const Amount& amount : amounts_.all)
                if (!amount.is_in_sentence && amount.line->page == total.line->page &&
                    amount.line->area.y_max < place.center_point().y &&
                    std::abs(edges_of(*amount.line)[edge] - edges[edge]) < place.height() / 2)
                    above.push_back(&amount);
            // From the bottom upwards, so neighbours in this list are neighbours in the column.
            std::ranges::stable_sort(above, std::greater(),
                                     [](const Amount* amount) { return amount->line->area.y_min; });
            // A run may start at any amount above, not just at the nearest. With 21.00 and over it
            // 100.00, a total of 121.00 leaves 100.00 and then 0, so both are noted. A run has at
            // least two amounts, since one equal amount is a repetition and no sum.
            for (std::size_t first = 0; first < above.size(); ++first) {
                Cents rest = total.cents - above[first]->cents;
                for (std::size_t last = first + 1; last < above.size(); ++last)
                    if ((rest -= above[last]->cents) == 0)
                        for (std::size_t i = first; i <= last; ++i)
                            columns_[total.cents].insert(above[i]->cents);
            }
        }
    }
    bool is_in_column(Cents part, Cents total) const
    {
        const auto column = columns_.find(total);
        return column != columns_.end() && column->second.contains(part);
    }

    // What was paid before, or asked for by other invoices: one such amount, or several that follow each
    // other.
    void add_payments()
    {
        // Each sum runs from one payment to the latest. After 100, 200 and 50 they are 350, 250
        // and 50, and payments_ has also got 100, 300 and 200 on the way, but not 150, as 100 and
        // 50 don't follow each other.
        std::vector<Cents> sums;
        for (const Amount& amount : amounts_.all) {
            // A negative amount without a role counts as a payment only if there is a bigger
            // amount to take it from.
            const bool is_taken_off = amount.role == Role::none && amount.cents < 0 &&
                                      any([&](const Amount& other) { return other.cents > -amount.cents; });
            if (amount.is_in_sentence || amount.cents == 0 ||
                (amount.role != Role::paid && amount.role != Role::order && !is_taken_off))
                continue;
            sums.push_back(0);
            for (Cents& sum : sums)
                sum += std::abs(amount.cents);
            payments_.insert(sums.begin(), sums.end());
        }
    }

    // Where payments lead from one amount to another, the total is what is called so, or else the first.
    bool is_beside_total(Cents cents) const
    {
        auto rank = [&](Cents amount) {
            return is_called(amount, Role::total)  ? 3
                   : is_called(amount, Role::net)  ? 2
                   : is_called(amount, Role::due)  ? 1
                   : is_called(amount, Role::none) ? 0
                                                   : -1;
        };
        // An amount that isn't on the page ranks -1. Were own allowed to be -1 too, any missing
        // amount would rank as high.
        const int own = std::max(rank(cents), 0);
        // With 1 000.00 as the total, 400.00 paid and 600.00 due, the 600.00 is beside the total,
        // as 1 000.00 ranks higher. For 1 000.00 itself neither 1 400.00 nor 600.00 does. On a tie
        // the larger amount wins, hence >= on one side only.
        return std::ranges::any_of(
            payments_, [&](Cents paid) { return rank(cents + paid) >= own || rank(cents - paid) > own; });
    }

    // Whatever is called a tax, or comes from another amount by a rate that stands on the page.
    void add_taxes()
    {
        auto rate_by_net = [&](const Amount& tax) {
            const auto rate = std::ranges::find_if(amounts_.rates, [&](double percent) {
                return any([&](const Amount& net) { return is_rate(percent, net.cents, tax.cents); });
            });
            return rate == amounts_.rates.end() ? std::nullopt : std::optional(*rate);
        };
        auto add = [&](const Amount& amount) {
            Amount tax = amount;
            // A rate beside something that isn't called a tax proves nothing, so it has to follow
            // from another amount.
            if (!tax.rate || tax.role != Role::tax)
                tax.rate = rate_by_net(tax);
            // With a single rate on the page, a tax that fits no net is taken to be at that one.
            if (!tax.rate && tax.role == Role::tax && amounts_.rates.size() == 1)
                tax.rate = amounts_.rates.front();
            // The same tax may stand in several places. Equal amounts are kept apart only if both
            // have a rate and the rates differ.
            const bool is_known = std::ranges::any_of(rates_, [&](const Amount& known) {
                return known.cents == tax.cents && (!tax.rate || !known.rate || known.rate == tax.rate);
            });
            if (tax.cents != 0 && !is_known && (tax.role == Role::tax || tax.rate))
                rates_.push_back(tax);
        };
        // The passes go from named taxes to amounts that only a rate makes one. The order matters,
        // because add keeps the first of two that are equal.
        for (const Amount& amount : amounts_.all | std::views::reverse) // the sums stand below the items
            if (amount.role == Role::tax && !amount.is_in_sentence)
                add(amount);
        for (const Amount& amount : amounts_.all | std::views::reverse)
            if (amount.role == Role::tax && amount.is_in_sentence && !amounts_.have_excuse)
                add(amount);
        for (const Amount& amount : amounts_.all | std::views::reverse)
            if (!amounts_.have_excuse && (amount.role == Role::none || amount.role == Role::net))
                add(amount); // but what is kept back from an untaxed price isn't one
        // Starts from the empty tax in taxes_: with 21 % and 12 % there are then none, 21, 21 with
        // 12, and 12. Counting down from the old size keeps a tax from being added to sums that it
        // has just made. By now rates_ has to be complete, as the parts point into it.
        for (const Amount& tax : rates_)
            for (std::size_t i = taxes_.size(); i-- > 0 && taxes_.size() < MOST_TAXES;) {
                // This has to be a copy, since push_back may move the elements.
                Tax sum = taxes_[i];
                const bool has_rate = std::ranges::any_of(
                    sum.parts, [&](const Amount* part) { return part->rate && part->rate == tax.rate; });
                if (has_rate || sum.parts.size() == MOST_RATES)
                    continue;
                sum.cents += tax.cents;
                sum.parts.push_back(&tax);
                taxes_.push_back(std::move(sum));
            }
    }

    bool any(const std::function<bool(const Amount&)>& holds) const
    {
        return std::ranges::any_of(amounts_.all, holds);
    }
    const Amount* called(Cents cents, Role role) const
    {
        // Amounts in sentences are passed over, so is_called doesn't see them either.
        const auto found = std::ranges::find_if(amounts_.all, [&](const Amount& amount) {
            return amount.cents == cents && amount.role == role && !amount.is_in_sentence;
        });
        return found == amounts_.all.end() ? nullptr : &*found;
    }
    bool is_called(Cents cents, Role role) const { return called(cents, role) != nullptr; }
    // "Total excluding VAT 4,410.00, tax to be deducted -882.00, payable 3,528.00": neither a discount nor a
    // payment, so nobody knows which of the two is the net.
    bool was_deducted_from(Cents total) const
    {
        // 4 410.00 less 3 528.00 is 882.00, and -882.00 stands there without a role or as a tax.
        return any([&](const Amount& net) {
            const Cents kept = net.cents - total;
            return net.role == Role::net && !net.is_in_sentence && kept > 0 &&
                   (is_called(-kept, Role::none) || is_called(-kept, Role::tax));
        });
    }
    // Where the tax itself doesn't stand there.
    const Amount* net_by_rate(Cents total) const
    {
        // With a rate of 21 %, a net of 100.00 explains a total of 121.00, as the 21.00 between
        // them fits.
        const auto net = std::ranges::find_if(amounts_.all, [&](const Amount& amount) {
            return amount.role == Role::net && std::ranges::any_of(amounts_.rates, [&](double rate) {
                       return is_rate(rate, amount.cents, total - amount.cents);
                   });
        });
        return net == amounts_.all.end() ? nullptr : &*net;
    }
    const Amount* only_due() const
    {
        const Amount* due = nullptr;
        for (const Amount& amount : amounts_.all)
            if (amount.role == Role::due && !amount.is_in_sentence) {
                // Two different amounts leave it open which is due. If one is repeated, its last
                // place is used.
                if (due && due->cents != amount.cents)
                    return nullptr;
                due = &amount;
            }
        return due;
    }

    cloud::DecimalField field(const Amount& amount) const
    {
        return lines_.field(amount.value, amount.line->area_from(amount.word), amount.line->page);
    }
    cloud::DecimalField tax_of(const Explanation& e) const
    {
        // Only for a tax that isn't zero, which read makes sure of; else there might be no first
        // part. The values are added up, but the place on the page is that of the first.
        cloud::DecimalField sum = field(*e.tax->parts.front());
        for (const Amount* tax : e.tax->parts | std::views::drop(1))
            sum->value = *sum->value + tax->value;
        return sum;
    }
    cloud::DecimalField net_of(const Explanation& e) const
    {
        const auto printed = std::ranges::find(amounts_.all, e.net, &Amount::cents);
        if (printed != amounts_.all.end())
            return field(*printed);
        // Calculated from the total, whose place it keeps. The rounding has to come off just as in
        // unrounded, or the value wouldn't be the net that was rated.
        cloud::DecimalField rest = field(*e.total);
        for (const Amount* tax : e.tax->parts)
            rest->value = *rest->value - tax->value;
        if (const Amount* rounding = rounding_in(e.total->cents))
            rest->value = *rest->value - rounding->value;
        return rest;
    }

    const InvoiceLines& lines_;
    const Amounts amounts_;
    std::map<Cents, std::set<Cents>> columns_; // sums, with what adds up to them
    // Without their signs: single payments and the sums of those that follow each other.
    std::set<Cents> payments_;
    std::vector<Amount> rates_;  // the tax of each
    // The empty tax at the start is what add_taxes extends, and what explains a total without tax.
    std::vector<Tax> taxes_{{}}; // any of them together
    bool is_taxed_ = false;
};

}

cloud::InvoiceTotalsV2 read_sums(const InvoiceLines& lines)
{
    return Sums(lines).read();
}

}
