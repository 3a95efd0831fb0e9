#include "editor/ui/fields/member_texts.h"

#include "editor/core/texts/translation.h"
#include "editor/core/values/choices.h"
#include "tarvik/constants/ui.h"

#include <map>

namespace tarvik::editor {

namespace {

// Keys of the translations, in the order of the members.
const std::map<const EnumType*, std::vector<const char*>>& texts()
{
    static const std::map<const EnumType*, std::vector<const char*>> texts{
        {&enum_type(CsvCommandResult{}), {"List of rows", "Table of pandas, for Python code"}},
        {&enum_type(GetCommandResult{}), {"Text", "Regex", "Visibility (bool)", "Raw output"}},
        {&enum_type(EmailSeenStatus{}), {"All emails", "Only seen emails", "Only unseen emails"}},
        {&enum_type(ReportLanguage{}), {"Czech", "English", "German", "Slovak"}},
        {&enum_type(ScrollDirection{}), {"Up", "Down"}},
        {&enum_type(ScrollOption{}), {"Mouse wheel up", "Mouse wheel down", "Page up", "Page down"}},
        {&enum_type(NotificationType{}), {"Inactive", "Info", "Success", "Warning", "Error"}},
    };
    return texts;
}

}

QString member_text(const EnumType& type, const EnumType::Member& member)
{
    auto found = texts().find(&type);
    if (found == texts().end())
        return QString::fromStdString(member.name);
    const auto place = static_cast<std::size_t>(&member - type.members.data());
    return T(type.name.c_str(), found->second.at(place));
}

}
