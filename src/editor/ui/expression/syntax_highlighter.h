#pragma once

#include <QSyntaxHighlighter>

namespace tarvik::editor {

// Colours an expression as users type it, each pair of brackets by its depth, and underlines one that is
// wrong.
class SyntaxHighlighter : public QSyntaxHighlighter
{
    Q_OBJECT

public:
    using QSyntaxHighlighter::QSyntaxHighlighter;

    void set_error(bool has_error);

protected:
    void highlightBlock(const QString& text) override;

private:
    bool has_error_ = false;
};

}
