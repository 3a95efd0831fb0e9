/*
 * Paints an expression block by block in colours that suit the current theme. The formats go on in
 * layers, and where two overlap the later one wins: the general rules first, then the names of
 * called functions, then the brackets. While the error flag is set, one wavy underline over the
 * whole text takes the place of every layer.
 */
#include "editor/ui/expression/syntax_highlighter.h"

#include "editor/core/expression/brackets.h"
#include "editor/core/expression/conversion.h"
#include "editor/ui/look/theme.h"

namespace tarvik::editor {

namespace {

// The colours are made for a dark background; on a light one they must be deeper to be read.
QTextCharFormat colored(HighlightColors color)
{
    const QColor chosen(enum_text(color).c_str());
    QTextCharFormat format;
    // darker(150) divides the brightness by 1.5, so a value of 255 becomes 170.
    format.setForeground(current_theme().name == StyleTheme::DARK ? chosen : chosen.darker(150));
    return format;
}

QTextCharFormat function_format()
{
    QTextCharFormat format;
    format.setForeground(QColor(current_theme().name == StyleTheme::DARK ? "#ba68c8" : "#7b1fa2"));
    return format;
}

QTextCharFormat error_format()
{
    QTextCharFormat format;
    format.setUnderlineStyle(QTextCharFormat::SpellCheckUnderline);
    format.setUnderlineColor("red");
    return format;
}

const QRegularExpression& called_functions()
{
    static const QRegularExpression pattern = [] {
        QStringList names;
        for (const FunctionDoc& function : FUNCTION_DOCS())
            names << QString::fromStdString(function.name);
        // The lookahead wants an opening bracket after the name but leaves it out of the match, so
        // a name that isn't called keeps its other colours and the bracket keeps its own.
        return QRegularExpression("\\b(?:" + names.join('|') + ")\\b(?=\\s*\\()");
    }();
    return pattern;
}

}

void SyntaxHighlighter::set_error(bool has_error)
{
    // A repaint goes through the whole document, so it is done only when the flag flips.
    if (std::exchange(has_error_, has_error) != has_error)
        rehighlight();
}

void SyntaxHighlighter::highlightBlock(const QString& text)
{
    if (has_error_) {
        setFormat(0, static_cast<int>(text.size()), error_format());
        return;
    }
    auto color_matches = [&](const QRegularExpression& pattern, const QTextCharFormat& format) {
        for (const QRegularExpressionMatch& match : pattern.globalMatch(text))
            setFormat(static_cast<int>(match.capturedStart()), static_cast<int>(match.capturedLength()),
                      format);
    };
    for (const HighlightRule& rule : get_highlight_rules())
        color_matches(rule.pattern, colored(rule.color));
    color_matches(called_functions(), function_format());

    // Deeper brackets start again at the first colour: with n colours, depth n looks like depth 0.
    const auto rainbow = static_cast<int>(enum_type(HighlightColors{}).members.size());
    for (const BracketPair& pair : match_brackets(text).pairs)
        for (qsizetype place : {pair.open, pair.close})
            setFormat(static_cast<int>(place), 1,
                      colored(static_cast<HighlightColors>(pair.depth % rainbow)));
}

}

#include "moc_syntax_highlighter.cpp"
