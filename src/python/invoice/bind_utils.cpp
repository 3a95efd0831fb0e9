/*
 * Binds the small helpers around invoices: making fields and accounts, normalizing text and
 * patterns, the table of currency symbols and the company lookup. Where a text may be None, the
 * runtime gets an empty one.
 */
#include "bind.h"

#include "tarvik/invoice/business_register.h"
#include "tarvik/invoice/utils.h"

namespace tarvik::python {

void bind_invoice_utils(py::module_& module)
{
    bind_enumerations<ProcessorNames>(module);
    py::dict currencies;
    // Python gets a dict of its own; what a script changes in it does not reach the runtime's
    // table.
    for (const auto& [symbol, code] : CURRENCY_SYMBOL_CODE)
        currencies[py::str(std::string(symbol))] = std::string(code);
    module.attr("CURRENCY_SYMBOL_CODE") = currencies;

    module.def(
        "create_invoice_field",
        [](const Value& value, const std::optional<BoundBox>& box, int page) {
            // An empty text loses its box and page as well, while 0 is a value and keeps them.
            bool empty = value.is_null() || (value.is_text() && value.as_text().empty());
            return empty ? AnyInvoiceField() : AnyInvoiceField{value, box, page};
        },
        py::arg("value"), py::arg("bound_box") = py::none(), py::arg("page_index") = -1,
        "A field; without a value for None and an empty text.");
    module.def(
        "create_local_bank_account",
        [](const std::string& bank, const std::optional<std::string>& prefix, const std::string& account) {
            return create_local_bank_account(bank, prefix.value_or(""), account);
        },
        py::arg("bank_code"), py::arg("account_prefix"), py::arg("account_code"),
        "An account of which the three parts are known.");
    module.def("convert_regex_to_case_insensitive", &convert_regex_to_case_insensitive, py::arg("patterns"),
               "The same patterns, for letters of either case.");
    module.def("normalize_text", &normalize_text, py::arg("text"), py::arg("remove_spaces") = false,
               "Small letters without accents.");
    module.def(
        "get_company_data_from_ares",
        [](const std::optional<std::string>& number) {
            // The lookup runs without the lock, so other Python threads go on; None is looked up
            // as an empty number.
            return without_lock([&] { return get_company_data_from_ares(number.value_or("")); });
        },
        py::arg("ico"), "What the Czech register of companies knows of a company; None for an unknown one.");
}

}
