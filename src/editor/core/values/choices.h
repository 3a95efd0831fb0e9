#pragma once

#include "editor/core/values/parameter_value.h"
#include "tarvik/constants/keys.h"
#include "tarvik/record/enumeration.h"

// Values that are one of a few, or several of them together.
namespace tarvik::editor {

#define EDITOR_SCROLL_DIRECTIONS(X) X(UP, "up") X(DOWN, "down")
TARVIK_ENUMERATION(ScrollDirection, EDITOR_SCROLL_DIRECTIONS)

#define EDITOR_GET_RESULTS(X) X(TEXT, "text") X(REGEX, "regex") X(IS_VISIBLE, "is_visible") X(RAW, "raw")
TARVIK_ENUMERATION(GetCommandResult, EDITOR_GET_RESULTS)

#define EDITOR_CSV_RESULTS(X) X(LIST_OF_DICT, "list_of_dict") X(PANDAS_DATAFRAME, "pandas_dataframe")
TARVIK_ENUMERATION(CsvCommandResult, EDITOR_CSV_RESULTS)

#define EDITOR_NOTIFICATION_TYPES(X)                                                                         \
    X(INACTIVE, "inactive") X(INFO, "info") X(SUCCESS, "success") X(WARNING, "warning") X(ERROR, "error")
TARVIK_TEXT_ENUMERATION(NotificationType, EDITOR_NOTIFICATION_TYPES)

#define EDITOR_SEEN_FILTERS(X) X(UNSET, "unset") X(SEEN, "seen") X(UNSEEN, "unseen")
TARVIK_TEXT_ENUMERATION(EmailSeenStatus, EDITOR_SEEN_FILTERS)

#define EDITOR_REPORT_LANGUAGES(X) X(CS, "cs") X(EN, "en") X(DE, "de") X(SK, "sk")
TARVIK_TEXT_ENUMERATION(ReportLanguage, EDITOR_REPORT_LANGUAGES)

// A kind of value that is a member of an enumeration, or several of them.
class MembersType : public ValueType
{
public:
    MembersType(std::string module, std::string name, const EnumType& members)
        : ValueType(std::move(module), std::move(name)), members_(members)
    {
    }

    const EnumType& members() const { return members_; }
    // What stands for the member. Where it is a list, the lists of several members go together.
    virtual Value content(const EnumType::Member& member) const = 0;

private:
    const EnumType& members_;
};

namespace values {

// Members of the runtime's enumerations; files hold their names.
const ValueType& find_method();
const ValueType& keys();
const ValueType& table_anchor();
const ValueType& scroll_option();

// A member of one of the editor's own enumerations above; files hold its value.
const ValueType& choice(const EnumType& members);
template <Enumeration E>
const ValueType& choice()
{
    return choice(enum_type(E{}));
}

}

std::optional<KeyChain> chosen_keys(const ParameterValue& value); // nothing for null

// As the mail actions take it: only what was read, only what was not, or null for all.
Term seen_filter(const ParameterValue& seen_status);

// The member that is chosen.
template <Enumeration E>
E chosen(const ParameterValue& value)
{
    return enum_from<E>(value.value());
}

}
