#include "editor/ui/widgets/python_code_editor.h"

#include <QTest>
#include <QTextBlock>
#include <QTextLayout>

#include <gmock/gmock.h>

using namespace tarvik::editor;

namespace {

// The colour of the text at its first place in the document.
QString color_of(const QTextDocument& document, const QString& text)
{
    const int place = document.find(text).selectionStart();
    const QTextBlock block = document.findBlock(place);
    QString color;
    for (const QTextLayout::FormatRange& range : block.layout()->formats())
        if (const int at = place - block.position(); range.start <= at && at < range.start + range.length)
            color = range.format.foreground().color().name();
    return color;
}

}

TEST(PythonCode, IsColoured)
{
    using enum CodeToken;
    PythonCodeEditor editor;
    auto* edit = editor.findChild<PythonCodeEditorTextEdit*>();
    const CodeStyle& style = code_style("pycharm-dark");
    edit->set_style(style);
    editor.set_text(R"(@cached
def run(robot, variables):
    """Long text,
    with if and \""" # inside"""
    total = 0x1f + len('a\tb')  # the sum
    if self.x is None: return ?
)");
    QCoreApplication::processEvents();
    const std::pair<const char*, CodeToken> cases[]{
        {"@cached", DECORATOR}, {"def", KEYWORD},  {"run", FUNCTION}, {"robot", TEXT}, {"with if", STRING},
        {"0x1f", NUMBER},       {"len", BUILTIN},  {"'a", STRING},    {"\\t", ESCAPE}, {"# the", COMMENT},
        {"self", PSEUDO},       {"None", KEYWORD}, {"?", ERROR},      {"total", TEXT}, {"inside", STRING},
    };
    for (const auto& [text, token] : cases)
        EXPECT_EQ(color_of(*edit->document(), text), style[token].name()) << text;
}

TEST(PythonCode, FollowsATextThatBeginsOrEndsAbove)
{
    PythonCodeEditor editor("x = '''\nif\n'''");
    auto* edit = editor.findChild<PythonCodeEditorTextEdit*>();
    const CodeStyle& style = code_style("default");
    edit->set_style(style);
    EXPECT_EQ(color_of(*edit->document(), "if"), style[CodeToken::STRING].name());
    edit->moveCursor(QTextCursor::Start);
    QTest::keyClick(edit, '#');
    QCoreApplication::processEvents();
    EXPECT_EQ(color_of(*edit->document(), "if"), style[CodeToken::KEYWORD].name());
}
