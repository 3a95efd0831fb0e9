#include "editor/core/texts/names.h"

#include <QRegularExpression>

#include <algorithm>

namespace tarvik::editor {

std::string slugify(const std::string& text)
{
    static const QRegularExpression OTHERS("[^\\w\\s-]", QRegularExpression::UseUnicodePropertiesOption),
        GAPS("[\\s_-]+", QRegularExpression::UseUnicodePropertiesOption), ENDS("^-|-$");
    return QString::fromStdString(text)
        .toLower()
        .remove(OTHERS)
        .replace(GAPS, "-")
        .remove(ENDS)
        .toStdString();
}

std::string find_new_usable_name(const std::vector<std::string>& taken, const std::string& name,
                                 const std::string& delimiter)
{
    std::string candidate = name;
    for (int number = 1; std::ranges::find(taken, candidate) != taken.end(); ++number)
        candidate = name + delimiter + std::to_string(number);
    return candidate;
}

}
