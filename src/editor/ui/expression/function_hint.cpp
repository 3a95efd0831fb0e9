/*
 * Builds the HTML of the hint for a function call: the signature with the current argument marked,
 * then the description and, for a FunctionDoc, a guide to the arguments, an example and further
 * notes. The two overloads differ in where the parameters come from: one splits a written
 * signature, the other gets them as a list. Both pass them to call(). The formatting helpers
 * insert content as it is, so escaping is up to their callers.
 */
#include "editor/ui/expression/function_hint.h"

#include "editor/ui/look/theme.h"

namespace tarvik::editor {

namespace {

struct Colors
{
    const char *name, *current, *text, *needed, *optional;
};

const Colors& colors()
{
    static constexpr Colors light = {"#7b1fa2", "#2979ff", "#616161", "#43a047", "#757575"},
                            dark = {"#ce93d8", "#82b1ff", "#bdbdbd", "#81c784", "#9e9e9e"};
    // Looked up on each call, so a hint built after a change of theme has the new colors.
    return current_theme().name == StyleTheme::DARK ? dark : light;
}

QString html(const std::string& text)
{
    return QString::fromStdString(text).toHtmlEscaped();
}

QString colored(const char* color, const QString& content)
{
    // Both places are filled by one arg() call, so a "%1" or "%2" inside the content is left
    // alone.
    return QString("<span style='color: %1;'>%2</span>").arg(color, content);
}

QString small(const char* color, const QString& content)
{
    return QString("<br/><span style='font-size: 10px; color: %1;'>%2</span>").arg(color, content);
}

QString marked(const QString& argument)
{
    return QString("<b style='color: %1; text-decoration: underline;'>%2</b>")
        .arg(colors().current, argument);
}

QString call(const QString& name, QStringList arguments, int argument)
{
    // An index outside the list, such as -1, marks nothing.
    if (argument >= 0 && argument < arguments.size())
        arguments[argument] = marked(arguments[argument]);
    return "<b>" + colored(colors().name, name) + "(" + arguments.join(", ") + ")</b>";
}

QString description(const std::string& doc)
{
    return doc.empty() ? QString() : "<br/><i>" + colored(colors().text, html(doc)) + "</i>";
}

QString arguments_guide(const std::vector<FunctionArgument>& arguments, int argument)
{
    QString guide = small(colors().needed, "<b>Arguments guide:</b>");
    for (int i = 0; const FunctionArgument& each : arguments) {
        const QString line = QString("&nbsp;&nbsp;• %1: %2%3")
                                 .arg(html(each.name), html(each.type), each.optional ? " (optional)" : "");
        const char* color = each.optional ? colors().optional : colors().needed;
        // The index is compared before it moves on. The color of the current argument takes
        // precedence over needed and optional.
        guide += "<br/>" +
                 (i++ == argument ? colored(colors().current, "<b>" + line + "</b>") : colored(color, line));
    }
    return guide;
}

}

QString function_hint(const FunctionDoc& function, int argument)
{
    const QString signature = QString::fromStdString(function.sig);
    const qsizetype open = signature.indexOf('(');
    // The signature has to contain "(" and end in ")". "f(<a>, <b>)" becomes "<a>, <b>" and then
    // two places. "f()" gives one empty place, so last() below has something to return.
    QStringList places = signature.sliced(open + 1).chopped(1).split(", ");
    // In "f(<a>, ...)" the dots are place 1 and are marked like any other argument. From argument
    // 2 on no place is left to mark, and the note at the end is shown instead.
    const bool takes_more = places.last() == "..." && argument >= places.size();
    // A placeholder must be escaped, or "<a>" would be read as a tag and vanish from the hint.
    for (QString& place : places)
        place = place.startsWith('<') ? colored(colors().current, place.toHtmlEscaped()) : place;

    QString hint = call(signature.left(open), places, argument) + description(function.doc) +
                   arguments_guide(function.args, argument) +
                   small(colors().name, "Example: " + html(function.example));
    if (!function.format_url.empty())
        hint += "<br/><a href='" + html(function.format_url) +
                "' style='font-size: 10px;'>Format codes reference</a>";
    if (takes_more)
        hint += small(colors().name, "This function accepts additional keyword arguments.");
    return hint;
}

QString function_hint(const Signature& function, int argument)
{
    QStringList parameters;
    // Escaped here, because call() and marked() add tags around the names and can no longer do it.
    for (const std::string& parameter : function.parameters)
        parameters << html(parameter);
    return call(html(function.name), parameters, argument) + description(function.doc);
}

}
