#pragma once

#include "local_cloud/invoices/phrases.h"
#include "local_cloud/invoices/words.h"
#include "tarvik/cloud/invoice.h"

#include <cstdlib>
#include <functional>
#include <type_traits>

namespace tarvik::local_cloud {

struct InvoiceLine : Phrase
{
    std::string_view label;       // with which it begins: the longest that fits; empty = none
    std::size_t label_length = 0; // in words, with the signs behind them
    bool is_continued = false;    // what stands before it in its row touches it, but for a sign or a label
    bool is_separated = false;    // by such a sign

    bool is_label() const { return label_length > 0 && label_length == words.size(); }
    bool has_colon() const { return label_length > 0 && words[label_length - 1].box.text.ends_with(':'); }
    std::string value() const { return text(label_length); }
};

// Where an area of a page is on the page that people see.
using PlaceOnPage = std::function<cloud::PageBoundBox(const Area&, int page)>;

// What stands on an invoice, with the ways from a label to its value: behind it, right of it or below it.
class InvoiceLines
{
public:
    InvoiceLines(const std::vector<Phrase>& phrases, PlaceOnPage place);

    const std::vector<InvoiceLine>& all() const { return lines_; }
    const InvoiceLine* right_of(const InvoiceLine& line) const;
    const InvoiceLine* left_of(const InvoiceLine& line) const;
    const InvoiceLine* above(const InvoiceLine& line) const;
    const InvoiceLine* below(const InvoiceLine& line) const;
    const InvoiceLine*
    next_row(const InvoiceLine& line) const;               // that goes on where the row with this one ends
    Phrase row_from(const InvoiceLine& line) const;        // with what signs part it from behind it,
    Phrase whole_row(const InvoiceLine& line) const;       // and before it
    bool is_head_of_column(const InvoiceLine& line) const; // with the other columns of their table
    std::optional<Area> heads_of_table(const InvoiceLine& column) const; // nothing if it heads none
    bool is_whole(const InvoiceLine& value) const; // no part of a number that goes on elsewhere

    // The value of the surest label that has one.
    template <class Parse>
    auto find(const Labels& labels, Parse parse) const
    {
        decltype(value_of(lines_[0], parse)) value;
        for (const std::string& label : labels)
            for (auto look : {&InvoiceLines::beside<Parse>, &InvoiceLines::under<Parse>})
                for (const InvoiceLine& line : lines_)
                    if (!value && line.label == label)
                        value = (this->*look)(line, parse);
        return value;
    }

    template <class Parse>
    auto value_of(const InvoiceLine& line, Parse parse) const
    {
        auto value = beside(line, parse);
        return value ? value : under(line, parse);
    }

    template <class T>
    cloud::FieldDataV2<T> field(const T& value, const Area& area, int page) const
    {
        return {value, place_(area, page), page};
    }

private:
    template <class Parse>
    using Field =
        std::optional<cloud::FieldDataV2<typename std::invoke_result_t<Parse, std::string>::value_type>>;

    template <class Parse>
    Field<Parse> beside(const InvoiceLine& line, Parse parse) const
    {
        if (!line.is_label() && !is_part(line) && !goes_on_below(line, line))
            if (auto value = parse(line.value()))
                return field(*value, line.area_from(line.label_length), line.page);
        return parsed(line, right_of(line), parse);
    }
    template <class Parse>
    Field<Parse> under(const InvoiceLine& line, Parse parse) const
    {
        if (!line.is_label() && goes_on_below(line, line))
            return {};
        const InvoiceLine* value = below(line);
        if (!value)
            return parsed(line, in_column(line), parse);
        // Narrow columns may have run together.
        const int height = line.area.height();
        const bool begins_elsewhere = value->words.front().box.x_max < line.area.x_min - height &&
                                      std::abs(value->area.x_max - line.area.x_max) > height;
        return parsed(line, begins_elsewhere || answers_another(*value) ? nullptr : value, parse);
    }
    template <class Parse>
    Field<Parse> parsed(const InvoiceLine& label, const InvoiceLine* line, Parse parse) const
    {
        if (line && !says_more(label) && !is_part(*line) && !goes_on_below(label, *line))
            if (auto value = parse(line->text()))
                return field(*value, line->area, line->page);
        return {};
    }
    static bool says_more(const InvoiceLine& line); // so that its label may mean something else
    bool is_part(const InvoiceLine& line) const;    // of a number that goes on elsewhere, or of a rate
    bool goes_on_below(const InvoiceLine& label, const InvoiceLine& value) const; // "RE 2026" above "4711"
    const InvoiceLine* in_column(const InvoiceLine& head) const; // that stands left below a centred head
    bool answers_another(const InvoiceLine& line) const; // label, which stands before it: "Phone: 555 0101"

    // Of those that the distance counts; a negative one does not.
    const InvoiceLine* nearest(const InvoiceLine& from,
                               const std::function<int(const Area&)>& distance) const;

    std::vector<InvoiceLine> lines_;
    std::vector<const InvoiceLine*> columns_; // the heads that tell what is sold
    const PlaceOnPage place_;
};

}
