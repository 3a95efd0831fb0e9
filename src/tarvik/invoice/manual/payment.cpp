/*
 * Finds the variable symbol, order numbers, bank account, exchange rate and the note that the
 * vendor pays no VAT. Most of these go the same way: locate a keyword, then look for a matching
 * pattern in an area next to it. Order numbers are collected from all pages, the rest is sought on
 * the first page. Each search runs inside PageSearch::run, so one that fails leaves its result
 * empty and the others can go on.
 */
#include "tarvik/invoice/manual/finders.h"
#include "tarvik/invoice/utils.h"
#include "tarvik/text/amount.h"
#include "tarvik/text/regex.h"

#include <algorithm>

namespace tarvik {

namespace {

// The text that the format describes, or all of it where the format has no group.
std::string order_number_of(const BoundBox& box)
{
    // Formats may come from the config and need not have a group, so the count is checked before
    // group 1 is read.
    bool has_group = box.regex_match && box.regex_match->group_count() > 0;
    return without_spaces(has_group ? group_1(box) : box.text);
}

Boxes order_numbers_beside_keywords(const PageSearch& pages, const std::vector<std::string>& formats)
{
    // Several keywords may hit the same box, and equal boxes are searched around only once.
    Boxes found;
    for (const BoundBox& keyword :
         deduplicate_boxes(pages.all(keyword_objects(pages.keywords().order_number)))) {
        // The area includes the keyword itself, so a number printed in the same text is found too.
        // For a keyword from y 100 to 112 it reaches from 90 to 117. It is undone before the next
        // keyword gets its own.
        SettingScope beside =
            pages.within({keyword.x_min, keyword.y_min - 10, keyword.x_max + 500, keyword.y_max + 5});
        if (auto number = one_box(pages.all({any_pattern(formats, 0)})))
            found.push_back(*number);
    }
    return found;
}

Boxes order_numbers_anywhere(const PageSearch& pages, const std::vector<std::string>& formats)
{
    // A number that fits several formats comes back several times; unique_numbers sorts that out
    // later.
    std::vector<SearchTarget> numbers;
    for (const std::string& format : formats)
        numbers.emplace_back(RegexText(format, {}, FindMethod::GLOBAL));
    return pages.all(numbers);
}

// Each number once, where it was found first. What was seen last comes first.
std::vector<TextField> unique_numbers(const std::vector<TextField>& fields)
{
    // Walks backwards but stores the first field with each value. With A on page 0, B on page 1
    // and A again on page 2, the result is A from page 0, then B.
    std::vector<TextField> unique;
    for (auto field = fields.rbegin(); field != fields.rend(); ++field)
        if (std::ranges::find(unique, field->value, &TextField::value) == unique.end())
            unique.push_back(*std::ranges::find(fields, field->value, &TextField::value));
    return unique;
}

std::optional<BoundBox> symbol_within(const PageSearch& pages, const Area& place)
{
    SettingScope area = pages.within(place);
    std::vector<SearchTarget> symbols;
    for (const std::string& pattern : regex_keywords::VARIABLE_SYMBOL)
        symbols.emplace_back(RegexText(pattern, 0));
    // Results of all patterns are put in reading order, so the place on the page decides which
    // symbol is taken, not the order of the patterns.
    Boxes found = deduplicate_boxes_by_regex_match(pages.all(symbols));
    return found.empty() ? std::nullopt : std::optional(found[0]);
}

std::optional<BoundBox> account_near(const PageSearch& pages, const BoundBox& keyword)
{
    // Right of the keyword comes first, in its own row; the second area starts at its lower edge
    // and is 100 high.
    Area beside(keyword.x_max, keyword.y_min, keyword.x_max + 600, keyword.y_max);
    Area below(keyword.x_min, keyword.y_max, keyword.x_max + 600, keyword.y_max + 100);
    for (const Area& place : {beside, below}) {
        // An area that begins beyond the page would have nothing left after the cut in within.
        if (place.x_min >= pages.page_width() || place.y_min >= pages.page_height())
            continue;
        SettingScope area = pages.within(place);
        if (auto account = one_box(pages.all_if_any({any_pattern(regex_keywords::LOCAL_BANK_ACCOUNT)})))
            return account;
    }
    return {};
}

LocalBankAccount local_account(const PageSearch& pages, const std::string& customer_id)
{
    // A customer id with a slash may be an account number. It is used only if parsing yields a
    // full number; otherwise the page is searched.
    if (customer_id.find('/') != std::string::npos)
        if (auto account = LocalBankAccount::from_acc_number(customer_id);
            !account.full_account_number().empty())
            return account;
    if (pages.keywords().bank_account.empty())
        return {};
    pages.set_page(0);
    // Without an index the search is not limited to the first place of the keyword, so each place
    // found is tried until one has an account near it.
    for (const BoundBox& keyword : pages.all({first_keyword(pages.keywords().bank_account, {})}))
        if (auto box = account_near(pages, keyword); box && box->regex_match)
            return LocalBankAccount::from_acc_number(without_spaces(group_1(*box)));
    return {};
}

}

TextField find_variable_symbol(const PageSearch& pages)
{
    return pages.run("VariableSymbolFinder", [&]() -> TextField {
        if (pages.keywords().variable_symbol.empty())
            return {};
        pages.set_page(0);
        auto keyword = one_box(pages.all({first_keyword(pages.keywords().variable_symbol)}));
        if (!keyword)
            return {};
        // Keeps the right edge from falling left of the keyword's own when its box reaches over
        // the edge of the page.
        int right = std::max(pages.page_width(), keyword->x_max);
        // Its own row first: other numbers may stand around it.
        for (const Area& place : {Area(keyword->x_min, keyword->y_min, right, keyword->y_max),
                                  Area(keyword->x_min, keyword->y_min - 15, right, keyword->y_max + 100)})
            if (auto symbol = symbol_within(pages, place))
                return {group_1(*symbol), *symbol, 0};
        return {};
    });
}

std::vector<TextField> find_order_numbers(const PageSearch& pages, const ReaderConfig& config)
{
    return pages.run("OrderNumberFinder", [&] {
        // Formats from the config replace the built-in ones and are not added to them.
        const auto& formats =
            config.order_number_formats.empty() ? regex_keywords::ORDER_NUMBER : config.order_number_formats;
        std::vector<TextField> fields;
        for (int page = 0; page < pages.robot().number_of_pages(); ++page) {
            pages.set_page(page);
            Boxes found = config.order_number_ignore_keywords ? order_numbers_anywhere(pages, formats)
                                                              : order_numbers_beside_keywords(pages, formats);
            for (const BoundBox& box : found)
                fields.push_back({order_number_of(box), box, page});
        }
        return unique_numbers(fields);
    });
}

InvoiceField<bool> find_vendor_is_not_tax_payer(const PageSearch& pages)
{
    return pages.run("VendorIsNotTaxPayerFinder", [&]() -> InvoiceField<bool> {
        pages.set_page(0);
        Boxes found = pages.all(keyword_objects(pages.keywords().vendor_is_not_tax_payer));
        // The field is either true or empty. A missing note is not reported as false, since it
        // proves nothing about the vendor.
        return found.empty() ? InvoiceField<bool>() : InvoiceField<bool>{true, found[0], 0};
    });
}

std::vector<InvoiceBankAccount> find_bank_accounts(const PageSearch& pages, const InvoiceData& invoice)
{
    return pages.run("InvoiceBankAccountFinder", [&]() -> std::vector<InvoiceBankAccount> {
        LocalBankAccount account = local_account(pages, text_of(invoice.customer.id));
        if (account.full_account_number().empty())
            return {};
        // The country is fixed, whatever the language of the invoice, because the account pattern
        // describes a local number with a four-digit bank code.
        return {{.country_code = {"CZ"}, .local_account = account}};
    });
}

InvoiceField<Decimal> find_exchange_rate(const PageSearch& pages)
{
    return pages.run("ExchangeRateFinder", [&]() -> InvoiceField<Decimal> {
        pages.set_page(0);
        // The currencies in the pattern are in lower case, while invoices mostly print "EUR" or
        // "CZK".
        SearchTarget rate = any_pattern(convert_regex_to_case_insensitive(regex_keywords::EXCHANGE_RATE));
        // Goes on to the next keyword when there is no match or the text does not convert to a
        // number; the first rate that converts is taken.
        for (const BoundBox& keyword : pages.all_if_any(keyword_objects(pages.keywords().exchange_rate)))
            if (auto box = one_box(pages.all_if_any({PageSearch::right_or_below(rate, keyword)}));
                box && box->regex_match)
                if (auto number = convert_to_decimal(group_1(*box)))
                    return {number, *box, 0};
        return {};
    });
}

}
