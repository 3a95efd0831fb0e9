#include "tarvik/constants/reader.h"

namespace tarvik {

ColumnType column_type(DataColumnNames column)
{
    using enum DataColumnNames;
    switch (column) {
    case IS_DIGITAL:
        return ColumnType::flag;
    case VENDOR_IS_NOT_TAX_PAYER:
    case AMOUNT_PAID_INVOICES:
    case AMOUNT_VAT_NON_PAYER:
        return ColumnType::optional_flag;
    case PRIMARY_TOTAL_AMOUNT:
    case PRIMARY_TOTAL_AMOUNT_WITHOUT_VAT:
    case PRIMARY_TOTAL_AMOUNT_VAT:
    case PRIMARY_AMOUNT_DUE:
    case SECONDARY_TOTAL_AMOUNT:
    case SECONDARY_TOTAL_AMOUNT_WITHOUT_VAT:
    case SECONDARY_TOTAL_AMOUNT_VAT:
    case SECONDARY_AMOUNT_DUE:
    case EXCHANGE_RATE:
    case VAT_RATE:
        return ColumnType::real;
    default:
        return ColumnType::text;
    }
}

}
