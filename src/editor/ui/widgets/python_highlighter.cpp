#include "editor/ui/widgets/python_highlighter.h"

#include <QRegularExpression>

#include <algorithm>

namespace tarvik::editor {

namespace {

struct Rule
{
    CodeToken token;
    QRegularExpression pattern;
};

// At each place, the first that fits counts.
const std::vector<Rule>& rules()
{
    using enum CodeToken;
    // clang-format off
    static const std::pair<CodeToken, const char*> PATTERNS[]{
        {DECORATOR, R"(^\s*@[\w.]+)"},
        {TEXT, R"(\s+)"},
        {COMMENT, R"(#.*)"},
        {STRING, R"((?i:[rbfu]{0,2})(?:'(?:[^'\\]|\\.)*'?|"(?:[^"\\]|\\.)*"?))"},
        {FUNCTION, R"((?<=\bdef )\w+)"},
        {MAGIC, R"(__\w+__\b)"},
        {KEYWORD, R"((?:False|None|True|and|as|assert|async|await|break|class|continue|def|del|elif|else|except|finally|for|from|global|if|import|in|is|lambda|nonlocal|not|or|pass|raise|return|try|while|with|yield)\b)"},
        {PSEUDO, R"((?:self|cls)\b)"},
        {BUILTIN, R"((?<!\.)(?:abs|all|any|bool|bytes|callable|chr|dict|dir|divmod|enumerate|filter|float|format|frozenset|getattr|hasattr|hash|id|input|int|isinstance|issubclass|iter|len|list|map|max|min|next|object|open|ord|pow|print|property|range|repr|reversed|round|set|setattr|slice|sorted|str|sum|super|tuple|type|vars|zip|\w*(?:Error|Exception|Warning))\b)"},
        {TEXT, R"([^\W\d]\w*)"},
        {NUMBER, R"((?i:0x[\da-f_]+|0b[01_]+|0o[0-7_]+|(?:\d[\d_]*\.?[\d_]*|\.\d[\d_]*)(?:e[+-]?\d+)?j?))"},
        {ERROR, R"([$?`])"},
    };
    // clang-format on
    static const std::vector<Rule> rules = [] {
        std::vector<Rule> rules;
        for (const auto& [token, pattern] : PATTERNS)
            rules.push_back(
                {token, QRegularExpression(pattern, QRegularExpression::UseUnicodePropertiesOption)});
        return rules;
    }();
    return rules;
}

QRegularExpressionMatch match_at(const QRegularExpression& pattern, const QString& line, qsizetype place)
{
    return pattern.match(line, place, QRegularExpression::NormalMatch,
                         QRegularExpression::AnchorAtOffsetMatchOption);
}

// The state of a line that ends within a text of several lines is the place of its quotes here, plus one.
constexpr const char* LONG_QUOTES[]{"'''", "\"\"\""};

// Where such a text ends, or -1. A quote behind a backslash belongs to the text.
qsizetype end_of_long_text(QStringView line, qsizetype start, QLatin1StringView quotes)
{
    for (qsizetype i = start; i < line.size(); ++i)
        if (line[i] == '\\')
            ++i;
        else if (line.sliced(i).startsWith(quotes))
            return i + quotes.size();
    return -1;
}

}

std::span<const CodeStyle> code_styles()
{
    // clang-format off
    static const CodeStyle STYLES[]{
        {"default", "#ffffff", "#f3f4f8", "#9a9ca5", "#3c3e46",
         {"#1f2328", "#6e7781", "#8a3fc0", "#3949ab", "#8a3fc0", "#a0359b", "#0b62b8", "#8a6100", "#0a7a86", "#1b7a36", "#b35900", "#c4001d"}},
        {"pycharm-dark", "#1e1f22", "#26282e", "#4b5059", "#a1a3ab",
         {"#bcbec4", "#7a7e85", "#cf8e6d", "#8888c6", "#94558d", "#b200b2", "#56a8f5", "#b3ae60", "#2aacb8", "#6aab73", "#cf8e6d", "#ed007e"}},
    };
    // clang-format on
    return STYLES;
}

const CodeStyle& code_style(const QString& name)
{
    const auto found =
        std::ranges::find_if(code_styles(), [&](const CodeStyle& style) { return name == style.name; });
    return found == code_styles().end() ? code_styles().front() : *found;
}

PythonCodeSyntaxHighlight::PythonCodeSyntaxHighlight(QTextDocument* document, const CodeStyle& style)
    : QSyntaxHighlighter(document), style_(&style)
{
}

void PythonCodeSyntaxHighlight::set_style(const CodeStyle& style)
{
    style_ = &style;
    rehighlight();
}

void PythonCodeSyntaxHighlight::color(qsizetype start, qsizetype end, CodeToken token)
{
    setFormat(static_cast<int>(start), static_cast<int>(end - start), (*style_)[token]);
}

void PythonCodeSyntaxHighlight::color_escapes(const QString& line, qsizetype start, qsizetype end)
{
    static const QRegularExpression ESCAPE(
        R"(\\(?:[\\'"abfnrtv]|[0-7]{1,3}|x[\da-fA-F]{2}|u[\da-fA-F]{4}|N\{[^}]*\}))");
    for (auto all = ESCAPE.globalMatch(line.left(end), start); all.hasNext();) {
        const QRegularExpressionMatch escape = all.next();
        color(escape.capturedStart(), escape.capturedEnd(), CodeToken::ESCAPE);
    }
}

qsizetype PythonCodeSyntaxHighlight::color_long_text(const QString& line, qsizetype start, int state)
{
    const qsizetype closed = end_of_long_text(line, start, QLatin1StringView(LONG_QUOTES[state - 1]));
    const qsizetype end = closed < 0 ? line.size() : closed;
    color(start, end, CodeToken::STRING);
    color_escapes(line, start, end);
    setCurrentBlockState(closed < 0 ? state : 0);
    return end;
}

void PythonCodeSyntaxHighlight::highlightBlock(const QString& line)
{
    static const QRegularExpression LONG_TEXT(R"((?i:[rbfu]{0,2})('''|"""))");
    setCurrentBlockState(0);
    color(0, line.size(), CodeToken::TEXT);
    const int state = previousBlockState();
    qsizetype place = state > 0 ? color_long_text(line, 0, state) : 0;
    while (place < line.size()) {
        if (const auto begin = match_at(LONG_TEXT, line, place); begin.hasMatch()) {
            color(place, begin.capturedEnd(), CodeToken::STRING);
            place = color_long_text(line, begin.capturedEnd(), begin.captured(1) == LONG_QUOTES[0] ? 1 : 2);
            continue;
        }
        qsizetype end = place + 1; // signs between words
        for (const Rule& rule : rules())
            if (const auto match = match_at(rule.pattern, line, place);
                match.hasMatch() && match.capturedLength()) {
                end = match.capturedEnd();
                color(place, end, rule.token);
                if (rule.token == CodeToken::STRING)
                    color_escapes(line, place, end);
                break;
            }
        place = end;
    }
}

}
