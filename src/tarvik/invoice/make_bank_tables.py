"""Prints the C++ tables of bank accounts: how the IBANs of each country are built, and the Czech banks. They come from
Debian's python3-stdnum, which has them from the IBAN registry and the Czech National Bank."""

import json

import stdnum.numdb


def print_table(type, name, database, *fields):
    print(f"static constexpr {type} {name}_ENTRIES[] = {{")
    for _, key, _, properties, _ in stdnum.numdb.get(database).prefixes:
        values = [key] + [properties.get(field, "") for field in fields]
        print("    {" + ", ".join(json.dumps(value, ensure_ascii=False) for value in values) + "},")
    print(f"}};\nconst std::span<const {type}> {name} = {name}_ENTRIES;\n")


print('#include "tarvik/invoice/bank_tables.h"\n\nnamespace tarvik {\n')
print_table("IbanLayout", "IBAN_LAYOUTS", "iban", "bban")
print_table("CzechBank", "CZECH_BANKS", "cz/banks", "bic", "bank")
print("}")
