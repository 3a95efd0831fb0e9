from tarvik._invoice import (
    CURRENCY_SYMBOL_CODE, ProcessorNames, convert_regex_to_case_insensitive, create_invoice_field,
    create_local_bank_account, get_company_data_from_ares, normalize_text,
)

__all__ = [
    "CURRENCY_SYMBOL_CODE", "ProcessorNames", "convert_regex_to_case_insensitive", "create_invoice_field",
    "create_local_bank_account", "get_company_data_from_ares", "normalize_text",
]
