#pragma once

#include <span>
#include <string_view>

// Made by make_bank_tables.py while the runtime is built.
namespace tarvik {

struct IbanLayout
{
    std::string_view country;
    std::string_view parts; // what follows the check digits: "4!n6!n10!n" is 4, 6 and 10 digits
};
extern const std::span<const IbanLayout> IBAN_LAYOUTS;

struct CzechBank
{
    std::string_view code, bic, name; // some have no BIC
};
extern const std::span<const CzechBank> CZECH_BANKS;

}
