#include "editor/core/blocks/recipients.h"

#include "editor/core/values/primitive.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/text/email_address.h"

namespace tarvik::editor {

namespace {

std::string typed_text(const ParameterValue& value)
{
    return value.content() && value.value().is_text() ? value.value().as_text() : std::string();
}

}

std::vector<std::string> validate_recipients(const std::string& text)
{
    std::vector<std::string> addresses, invalid;
    for (const std::string& piece : split(replace_all(text, ",", ";"), ";")) {
        addresses.push_back(trim(piece));
        if (!is_email_address(addresses.back()))
            invalid.push_back(addresses.back());
    }
    if (!invalid.empty())
        throw ValueError("Invalid email addresses: " + join(invalid, ", "));
    return addresses;
}

void check_recipients(const ParameterValue& value)
{
    if (!values::is_variable(value))
        validate_recipients(typed_text(value));
}

Term recipients(const ParameterValue& value)
{
    if (values::is_variable(value))
        return support("normalize_recipients").call({value.term()});
    try {
        std::vector<std::string> addresses = validate_recipients(typed_text(value));
        return Value(ValueList(addresses.begin(), addresses.end()));
    } catch (const ValueError&) {
        return Value(ValueList{"nobody@example.invalid"});
    }
}

}
