#pragma once

#include "tarvik/record/enumeration.h"

#include <array>
#include <string_view>

namespace tarvik {

// The parts of an amount's column: "primary_total_amount", "secondary_currency"...
inline constexpr std::string_view PRIMARY_KEY = "primary_";
inline constexpr std::string_view SECONDARY_KEY = "secondary_";
inline constexpr std::string_view TOTAL_AMOUNT = "total_amount";
inline constexpr std::string_view TOTAL_AMOUNT_WITHOUT_VAT = "total_amount_without_vat";
inline constexpr std::string_view TOTAL_AMOUNT_VAT = "total_amount_vat";
inline constexpr std::string_view AMOUNT_DUE = "amount_due";
inline constexpr std::string_view CURRENCY = "currency";

// The columns of a table of invoices, in their order.
#define TARVIK_DATA_COLUMNS(X)                                                                               \
    X(FILE_NAME, "file_name")                                                                                \
    X(IS_DIGITAL, "is_digital")                                                                              \
    X(LANGUAGE, "language")                                                                                  \
    X(CUSTOMER_TAX_ID, "customer_tax_id")                                                                    \
    X(CUSTOMER_ID, "customer_id")                                                                            \
    X(CUSTOMER_ICO, "customer_ico")                                                                          \
    X(CUSTOMER_ADDRESS, "customer_address")                                                                  \
    X(CUSTOMER_ADDRESS_RECIPIENT, "customer_address_recipient")                                              \
    X(CUSTOMER_NAME, "customer_name")                                                                        \
    X(VENDOR_TAX_ID, "vendor_tax_id")                                                                        \
    X(VENDOR_ID, "vendor_id")                                                                                \
    X(VENDOR_ICO, "vendor_ico")                                                                              \
    X(VENDOR_ADDRESS, "vendor_address")                                                                      \
    X(VENDOR_ADDRESS_RECIPIENT, "vendor_address_recipient")                                                  \
    X(VENDOR_NAME, "vendor_name")                                                                            \
    X(VENDOR_IS_NOT_TAX_PAYER, "vendor_is_not_tax_payer")                                                    \
    X(SHIPPING_ADDRESS, "shipping_address")                                                                  \
    X(SHIPPING_ADDRESS_RECIPIENT, "shipping_address_recipient")                                              \
    X(INVOICE_NUMBER, "invoice_number")                                                                      \
    X(INVOICE_DATE, "invoice_date")                                                                          \
    X(DUE_DATE, "due_date")                                                                                  \
    X(TAX_DATE, "tax_date")                                                                                  \
    X(ORDER_NUMBER, "order_number")                                                                          \
    X(PRIMARY_TOTAL_AMOUNT, "primary_total_amount")                                                          \
    X(PRIMARY_TOTAL_AMOUNT_WITHOUT_VAT, "primary_total_amount_without_vat")                                  \
    X(PRIMARY_TOTAL_AMOUNT_VAT, "primary_total_amount_vat")                                                  \
    X(PRIMARY_AMOUNT_DUE, "primary_amount_due")                                                              \
    X(PRIMARY_CURRENCY, "primary_currency")                                                                  \
    X(SECONDARY_TOTAL_AMOUNT, "secondary_total_amount")                                                      \
    X(SECONDARY_TOTAL_AMOUNT_WITHOUT_VAT, "secondary_total_amount_without_vat")                              \
    X(SECONDARY_TOTAL_AMOUNT_VAT, "secondary_total_amount_vat")                                              \
    X(SECONDARY_AMOUNT_DUE, "secondary_amount_due")                                                          \
    X(SECONDARY_CURRENCY, "secondary_currency")                                                              \
    X(EXCHANGE_RATE, "exchange_rate")                                                                        \
    X(VARIABLE_SYMBOL, "variable_symbol")                                                                    \
    X(PAYMENT_TERM, "payment_term")                                                                          \
    X(IBAN, "iban")                                                                                          \
    X(SWIFT_CODE, "swift_code")                                                                              \
    X(COUNTRY_CODE, "country_code")                                                                          \
    X(BANK_NAME, "bank_name")                                                                                \
    X(BANK_ACCOUNT_NUMBER, "bank_account_number")                                                            \
    X(ITEM_TEXT, "item_text")                                                                                \
    X(ITEM_INDEX, "item_index")                                                                              \
    X(ITEM_DESCRIPTION, "item_description")                                                                  \
    X(ITEM_QUANTITY, "item_quantity")                                                                        \
    X(ITEM_UNIT_PRICE, "item_unit_price")                                                                    \
    X(ITEM_UNIT, "item_unit")                                                                                \
    X(ITEM_PRODUCT_CODE, "item_product_code")                                                                \
    X(ITEM_TAX, "item_tax")                                                                                  \
    X(ITEM_TAX_RATE, "item_tax_rate")                                                                        \
    X(ITEM_AMOUNT, "item_amount")                                                                            \
    X(ITEM_AMOUNT_WITHOUT_TAX, "item_amount_without_tax")                                                    \
    X(COMPANY_NAME, "company_name")                                                                          \
    X(AMOUNT_PAID_INVOICES, "amount_paid_invoices")                                                          \
    X(AMOUNT_VAT_NON_PAYER, "amount_vat_non_payer")                                                          \
    X(VAT_RATE, "vat_rate")
TARVIK_ENUMERATION(DataColumnNames, TARVIK_DATA_COLUMNS)

enum class ColumnType
{
    text,
    real,
    flag,
    optional_flag, // may be empty
};

ColumnType column_type(DataColumnNames column);

inline constexpr std::array DF_DATES{
    DataColumnNames::INVOICE_DATE,
    DataColumnNames::DUE_DATE,
    DataColumnNames::TAX_DATE,
};
inline constexpr std::string_view DATE_FORMAT = "%Y-%m-%d";

// Names the document that a row is about.
inline constexpr DataColumnNames FILE_NAME_COL = DataColumnNames::FILE_NAME;

}
