/*
 * Prepares a parsed invoice for display on a web page, as page pictures with the found places
 * drawn in and as a table of its items. Neither function changes the invoice. Fields without a
 * value turn into an empty Value, so a table row keeps its nine cells.
 */
#include "cli/deploy/invoice_pages.h"

#include "tarvik/image/draw_boxes.h"
#include "tarvik/image/pixels.h"

namespace tarvik::cli {

namespace {

template <class T>
Value value_of(const InvoiceField<T>& field)
{
    return field ? Value(*field.value) : Value();
}

// Overload resolution prefers this non-template form for Decimal, so amounts reach the table as
// text.
Value value_of(const InvoiceField<Decimal>& field)
{
    return field ? Value(field.value->text()) : Value();
}

}

std::vector<cv::Mat> render_invoice_images(const InvoiceData& invoice, const std::vector<Screen>& pages)
{
    const auto boxes = invoice.get_page_boxes({"raw_items"});
    std::vector<cv::Mat> pictures;
    for (const Screen& page : pages) {
        // The count of finished pictures is the zero-based page number, so a page must add exactly
        // one picture, even when it has no boxes.
        const auto own = boxes.find(int(pictures.size()));
        const cv::Mat drawn = own == boxes.end() ? page.image() : draw_boxes(page.image(), own->second);
        pictures.push_back(clamp_image_to_max_size(drawn));
    }
    return pictures;
}

void set_items(web::Request& request, const std::string& id, const InvoiceData& invoice)
{
    ValueList rows;
    for (const InvoiceItem& item : invoice.items)
        rows.push_back(ValueList{item.index, value_of(item.description), value_of(item.quantity),
                                 value_of(item.unit_price), value_of(item.unit), value_of(item.product_code),
                                 value_of(item.tax), value_of(item.tax_rate), value_of(item.amount)});
    request.set_table(id,
                      {"item_index", "item_description", "item_quantity", "item_unit_price", "item_unit",
                       "item_product_code", "item_tax", "item_tax_rate", "item_amount"},
                      std::move(rows));
}

}
