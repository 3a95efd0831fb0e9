#pragma once

#include <QColor>
#include <QSyntaxHighlighter>

#include <array>
#include <span>

namespace tarvik::editor {

// What stands in a Python script, as far as it has a colour of its own.
enum class CodeToken
{
    TEXT,
    COMMENT,
    KEYWORD,
    BUILTIN,
    PSEUDO, // self
    MAGIC,  // __name__
    FUNCTION,
    DECORATOR,
    NUMBER,
    STRING,
    ESCAPE,
    ERROR,
};

struct CodeStyle
{
    const char* name;
    QColor background, current_line, line_number, current_line_number;
    std::array<QColor, 12> tokens;

    const QColor& operator[](CodeToken token) const { return tokens[static_cast<std::size_t>(token)]; }
};

std::span<const CodeStyle> code_styles();
const CodeStyle& code_style(const QString& name); // the first for a name that there isn't

class PythonCodeSyntaxHighlight : public QSyntaxHighlighter
{
public:
    PythonCodeSyntaxHighlight(QTextDocument* document, const CodeStyle& style);

    void set_style(const CodeStyle& style);

protected:
    void highlightBlock(const QString& line) override;

private:
    // From a place within a text of several lines to its end, or that of the line.
    qsizetype color_long_text(const QString& line, qsizetype start, int state);
    void color(qsizetype start, qsizetype end, CodeToken token);
    void color_escapes(const QString& line, qsizetype start, qsizetype end);

    const CodeStyle* style_;
};

}
