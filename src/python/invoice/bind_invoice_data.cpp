/*
 * Gives Python the invoice records: fields, addresses, accounts, items, totals, parties and the
 * invoice itself. Helper templates bind a record as a class that the dataclasses module accepts,
 * and add copying with updates or merging where a type has them. bind_invoice_data calls them in
 * turn, takes the bound class back and hangs further methods on it. The invoice also gets
 * properties under former names, which warn and pass the read on to a party or the primary total.
 */
#include "bind.h"

#include "tarvik/invoice/invoice_data.h"

namespace tarvik::python {

namespace {

// Scripts flatten invoices with `dataclasses.asdict`, which asks a class for its fields.
void make_dataclass(const py::object& type, const RecordType& record)
{
    // A throwaway dataclass with the same field names is made just for its __dataclass_fields__,
    // which move to the bound type. asdict then reads each listed name as an attribute, so the
    // names must match the bound attributes.
    py::list names;
    for (const Field& field : record.fields())
        names.append(field.name);
    type.attr("__dataclass_fields__") = py::module_::import("dataclasses")
                                            .attr("make_dataclass")(record.name(), names)
                                            .attr("__dataclass_fields__");
}

template <class T>
RecordClass<T> bind_dataclass(py::module_& module)
{
    RecordClass<T> bound(module);
    make_dataclass(bound.object(), T::record_type());
    return bound;
}

template <class T>
void add_updates(RecordClass<T>& bound)
{
    bound.def(
        "copy_with_updates",
        [](T& record, const py::kwargs& updates) {
            // The update works on a copy, so the object that the script calls this on keeps its
            // values.
            T copy = record;
            T::record_type().update(&copy, from_python(updates).as_map());
            return copy;
        },
        "A copy with other values in some fields.");
}

template <class T>
void add_merge(RecordClass<T>& bound)
{
    // None on the right is accepted and gives a copy of the left one.
    bound.def(
        "__or__", [](T& left, const std::optional<T>& right) { return right ? left | *right : left; },
        py::arg("other"), "Both together; where both have a value, that of the left one.");
}

template <class T>
RecordClass<T> bind_party(py::module_& module)
{
    auto bound = bind_dataclass<T>(module);
    add_updates(bound);
    add_merge(bound);
    bound.def("to_dict", &T::to_dict, "The party's columns in a table of invoices.");
    return bound;
}

void bind_accounts(py::module_& module)
{
    bind_dataclass<LocalBankAccount>(module)
        .positional({"bank_code", "account_code", "account_prefix"})
        .property("full_account_number", &LocalBankAccount::full_account_number,
                  "\"123456-1234567890/0100\"; empty when a part is missing.")
        .def("__hash__",
             [](LocalBankAccount& account) {
                 // The hash is that of a Python tuple of the bare values, so the other contents of
                 // the fields, such as their places, do not count.
                 return py::hash(py::cast(std::tuple(account.bank_code.value, account.account_code.value,
                                                     account.account_prefix.value)));
             })
        .def_static("from_acc_number", &LocalBankAccount::from_acc_number, py::arg("account_number"),
                    py::arg("bank_code") = "", "Takes an account number apart.");
    bind_dataclass<InvoiceBankAccount>(module)
        .property("is_complete", &InvoiceBankAccount::is_complete)
        .def("__hash__", [](InvoiceBankAccount& account) {
            return py::hash(py::cast(std::tuple(account.iban.value, account.swift.value)));
        });
}

void bind_totals(py::module_& module)
{
    auto totals = bind_dataclass<InvoiceTotals>(module);
    add_updates(totals);
    add_merge(totals);
    totals.def("__bool__", [](InvoiceTotals& self) { return static_cast<bool>(self); })
        .property("contains_totals", &InvoiceTotals::contains_totals)
        .property("is_valid", &InvoiceTotals::is_valid, "Whether the amounts add up.")
        .def("to_dict", &InvoiceTotals::to_dict, py::arg("prefix"),
             "Columns whose names begin with \"primary_\" or \"secondary_\".");
}

// Names that older scripts use, with the warning that tells the new one.
void add_former_names(const py::object& type)
{
    // Adds one read-only property. add("vendor_ico", "vendor", "ico") warns "using vendor_ico is
    // deprecated, use vendor.ico instead" and then returns self.vendor.ico.
    auto add = [&](const std::string& name, const char* part, const char* field, const char* words = " ") {
        std::string warning =
            "using " + name + " is deprecated, use " + part + "." + field + words + "instead";
        // The getter outlives this call, so it copies the warning. For part and field it copies
        // just the pointers, which is enough for string literals.
        py::cpp_function get(
            [=](py::object self) -> py::object {
                // With a filter that makes errors of warnings, the call leaves an exception set,
                // and it must be thrown before more Python runs.
                PyErr_WarnEx(PyExc_UserWarning, warning.c_str(), 1);
                if (PyErr_Occurred())
                    throw py::error_already_set();
                return self.attr(part).attr(field);
            },
            py::name(name.c_str()), py::is_method(type));
        type.attr(name.c_str()) = py::module_::import("builtins").attr("property")(get);
    };
    // Two parties with six fields each make twelve names, from customer_id to vendor_name.
    for (const char* party : {"customer", "vendor"})
        for (const char* field : {"id", "tax_id", "address", "address_recipient", "ico", "name"})
            add(std::string(party) + "_" + field, party, field);
    add("vendor_is_not_tax_payer", "vendor", "is_not_tax_payer");
    for (const char* field : {"total_amount", "total_tax", "amount_due", "currency"})
        add(field, "primary_total", field);
    add("total_amount_without_tax", "primary_total", "total_amount_without_tax", " or ");
}

}

void bind_invoice_data(py::module_& module)
{
    bind_enumerations<Language>(module);
    // A field is true as soon as its value is not null, so one that holds 0 or an empty text
    // counts as filled.
    bind_dataclass<AnyInvoiceField>(module)
        .positional({"value", "bound_box", "page_index"})
        .def("__bool__", [](AnyInvoiceField& field) { return !field.value.is_null(); });
    // Scripts write InvoiceField[str] where they tell types.
    module.attr("InvoiceField").attr("__class_getitem__") =
        py::module_::import("builtins")
            .attr("classmethod")(py::module_::import("types").attr("GenericAlias"));
    // One shared object, made by calling the class without arguments; the class must be bound
    // before.
    module.attr("NullField") = module.attr("InvoiceField")();
    bind_dataclass<InvoiceAddress>(module).def("__str__", &InvoiceAddress::text_form);
    bind_accounts(module);
    auto item = bind_dataclass<InvoiceItem>(module);
    add_updates(item);
    bind_totals(module);
    bind_party<InvoiceCustomer>(module);
    bind_party<InvoiceVendor>(module);

    auto data = bind_dataclass<InvoiceData>(module);
    add_merge(data);
    data.def("to_dict", &InvoiceData::to_dict, "A row of a table of invoices.")
        .def("get_page_boxes", &InvoiceData::get_page_boxes,
             py::arg("exclude_fields") = std::set<std::string>(),
             "The places of the values, page by page; those of parties and totals are left out.")
        .def_static(
            "from_v2",
            [](const std::optional<cloud::InvoiceDataV2>& data, Language language,
               const std::map<int, std::pair<double, double>>& page_ratios) {
                // Python gives a pair for each page number: {0: (200, 100)} becomes ratios[0] =
                // {200, 100}.
                PageRatios ratios;
                for (const auto& [page, ratio] : page_ratios)
                    ratios[page] = {ratio.first, ratio.second};
                return InvoiceData::from_v2(data, language, ratios);
            },
            py::arg("data"), py::arg("language"), py::arg("page_ratios"),
            "From what the cloud read, with the pixels an inch of each page's picture.");
    // The properties are set on the finished class, so this needs the binding of InvoiceData
    // above.
    add_former_names(data.object());
    module.def("convert_extracted_value", &convert_extracted_value, py::arg("value"),
               "A value as a table holds it.");
}

}
