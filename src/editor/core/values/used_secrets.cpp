/*
 * Collects which vault secrets a set of values uses, each with the label of the field it was found
 * in. used_secrets hands the values of its parameters to add_used, which calls used_secrets again
 * for the fields inside a value. Keys are read from hidden texts, vault entries and mail accounts;
 * expressions are searched for the names of the given entries. A secret used in two fields is
 * listed twice.
 */
#include "editor/core/values/used_secrets.h"

#include "editor/core/values/data.h"
#include "editor/core/values/mail_account.h"
#include "editor/core/values/primitive.h"
#include "tarvik/base/ascii.h"

#include <algorithm>

namespace tarvik::editor {

namespace {

using Kind = UsedSecret::Kind;

// Bytes from 0x80 on belong to signs outside ASCII in UTF-8, so a name with such letters stays in
// one piece.
bool is_part_of_name(char sign)
{
    return ascii::is_letter(sign) || ascii::is_digit(sign) || sign == '_' ||
           static_cast<unsigned char>(sign) >= 0x80;
}

// Whether the code reads something of this name; what stands in quotes is only text.
bool has_name(std::string_view code, std::string_view name)
{
    char quote = 0;
    for (std::size_t at = 0; at < code.size(); ++at) {
        if (quote) {
            // A backslash takes the next sign with it, so an escaped quote doesn't end the text.
            if (code[at] == '\\')
                ++at;
            else if (code[at] == quote)
                quote = 0;
        } else if (code[at] == '\'' || code[at] == '"') {
            quote = code[at];
        } else if (is_part_of_name(code[at])) {
            const auto end =
                std::find_if_not(code.begin() + static_cast<std::ptrdiff_t>(at), code.end(), is_part_of_name);
            const std::size_t size = static_cast<std::size_t>(end - code.begin()) - at;
            // Only whole names count, and not after a dot: for "user", both user_id and mail.user
            // are passed over.
            if (code.substr(at, size) == name && (at == 0 || code[at - 1] != '.'))
                return true;
            // Stops on the last sign of the name, as the loop itself takes one more step.
            at += size - 1;
        }
    }
    return false;
}

// What is calculated in a run, if anything is.
std::string code_in(const Parameter& parameter, const ParameterValue& value)
{
    const Value& content = value.value();
    // Each type is one object, so comparing addresses is enough to tell them apart.
    if (&value.type() == &values::assignment())
        return content["expression"].is_text() ? content["expression"].as_text() : std::string();
    const Value* widget = parameter.hints.find("widget");
    const bool is_code = values::is_variable(value) ||
                         (widget && (*widget == Value("variable") || *widget == Value("variable-select") ||
                                     *widget == Value("condition")));
    return is_code && content.is_text() ? content.as_text() : std::string();
}

void add_used(const Parameter& parameter, const ParameterValue& value,
              const std::vector<std::string>& entries, std::vector<UsedSecret>& used)
{
    // The key lies in a field of the value, so this stands before the test for content below.
    if (&value.type() == &values::hidden_text()) {
        if (const ParameterValue* key = value.fields().find("vault_key"))
            used.push_back({key->value().as_text(), parameter.label, Kind::hidden_text});
        return;
    }
    // An unset or empty value names no secret itself, but its fields are still gone through
    // afterwards.
    if (value.content() && value.value().truth()) {
        const Value& content = value.value();
        if (&value.type() == &values::vault_entry())
            used.push_back({content.as_text(), parameter.label});
        else if (parameter.hints.contains(MAIL_ACCOUNT_HINT) && content.is_text())
            used.push_back({normalize_vault_key(content.as_text()), parameter.label, Kind::mail_account});
        else if (const std::string code = code_in(parameter, value); !code.empty())
            for (const std::string& entry : entries)
                if (has_name(code, entry))
                    used.push_back({entry, parameter.label, Kind::named});
    }
    std::ranges::move(used_secrets(value.type().fields(), value.fields(), entries), std::back_inserter(used));
}

}

std::vector<UsedSecret> used_secrets(const ParameterTable& parameters, const ParameterValues& values,
                                     const std::vector<std::string>& entries)
{
    std::vector<UsedSecret> used;
    for (const Parameter& parameter : parameters)
        if (const ParameterValue* value = values.find(parameter.name))
            add_used(parameter, *value, entries, used);
    return used;
}

}
