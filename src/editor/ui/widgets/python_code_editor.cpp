#include "editor/ui/widgets/python_code_editor.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"
#include "editor/ui/support/questions.h"
#include "tarvik/base/exceptions.h"

#include <QComboBox>
#include <QFile>
#include <QHBoxLayout>
#include <QLabel>
#include <QPainter>
#include <QSpinBox>
#include <QStringDecoder>
#include <QTextBlock>
#include <QToolButton>

namespace tarvik::editor {

PythonCodeEditorTextEdit::PythonCodeEditorTextEdit(QWidget* parent)
    : QPlainTextEdit(parent), style_(&code_style(current_theme().code_style_name)),
      highlighter_(new PythonCodeSyntaxHighlight(document(), *style_)), numbers_(new QWidget(this))
{
    setLineWrapMode(NoWrap);
    numbers_->installEventFilter(this);
    on(this, &QPlainTextEdit::blockCountChanged, this, &PythonCodeEditorTextEdit::make_room_for_numbers);
    on(this, &QPlainTextEdit::updateRequest, numbers_, [this] { numbers_->update(); });
    on(this, &QPlainTextEdit::cursorPositionChanged, this, &PythonCodeEditorTextEdit::highlight_current_line);
    set_font_size(10);
    set_style(*style_);
}

void PythonCodeEditorTextEdit::set_font_size(int points)
{
    setFont(QFont("Roboto Mono", points));
    make_room_for_numbers();
}

void PythonCodeEditorTextEdit::set_style(const CodeStyle& style)
{
    style_ = &style;
    QPalette colours = palette();
    colours.setColor(QPalette::Base, style.background);
    colours.setColor(QPalette::Text, style[CodeToken::TEXT]);
    setPalette(colours);
    highlighter_->set_style(style);
    highlight_current_line();
}

void PythonCodeEditorTextEdit::make_room_for_numbers()
{
    const auto digits = QString::number(blockCount());
    const int width = fontMetrics().horizontalAdvance(digits) + 12;
    setViewportMargins(width, 0, 0, 0);
    numbers_->setGeometry({contentsRect().topLeft(), QSize(width, contentsRect().height())});
}

void PythonCodeEditorTextEdit::resizeEvent(QResizeEvent* event)
{
    QPlainTextEdit::resizeEvent(event);
    make_room_for_numbers();
}

bool PythonCodeEditorTextEdit::eventFilter(QObject* watched, QEvent* event)
{
    if (watched != numbers_ || event->type() != QEvent::Paint)
        return QPlainTextEdit::eventFilter(watched, event);
    paint_numbers(static_cast<QPaintEvent*>(event));
    return true;
}

void PythonCodeEditorTextEdit::paint_numbers(QPaintEvent* event)
{
    QPainter painter(numbers_);
    painter.setFont(font());
    painter.fillRect(event->rect(), style_->background);
    const int current = textCursor().blockNumber();
    QRectF line = blockBoundingGeometry(firstVisibleBlock()).translated(contentOffset());
    for (QTextBlock block = firstVisibleBlock(); block.isValid() && line.top() <= event->rect().bottom();
         block = block.next()) {
        const bool is_current = block.blockNumber() == current;
        line.setHeight(blockBoundingRect(block).height());
        const QRectF place(0, line.top(), numbers_->width(), line.height());
        if (is_current)
            painter.fillRect(place, style_->current_line);
        painter.setPen(is_current ? style_->current_line_number : style_->line_number);
        painter.drawText(place.adjusted(0, 0, -6, 0), Qt::AlignRight | Qt::AlignVCenter,
                         QString::number(block.blockNumber() + 1));
        line.moveTop(line.bottom());
    }
}

void PythonCodeEditorTextEdit::highlight_current_line()
{
    QTextEdit::ExtraSelection line;
    line.format.setBackground(style_->current_line);
    line.format.setProperty(QTextFormat::FullWidthSelection, true);
    line.cursor = textCursor();
    line.cursor.clearSelection();
    setExtraSelections({line});
    numbers_->update();
}

void PythonCodeEditorTextEdit::keyPressEvent(QKeyEvent* event)
{
    if (event->key() == Qt::Key_Tab)
        insertPlainText("    ");
    else
        QPlainTextEdit::keyPressEvent(event);
}

PythonCodeEditor::PythonCodeEditor(QString default_script, QWidget* parent)
    : QWidget(parent), default_script_(std::move(default_script)), text_edit_(new PythonCodeEditorTextEdit)
{
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setFocusProxy(text_edit_);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addLayout(create_toolbar());
    layout->addWidget(text_edit_);
    text_edit_->setMinimumHeight(12 * text_edit_->fontMetrics().lineSpacing());
    set_text(default_script_);
}

QLayout* PythonCodeEditor::create_toolbar()
{
    auto* load = new QToolButton;
    auto* reset = new QToolButton;
    auto* size = new QSpinBox;
    auto* style = new QComboBox;
    load->setText(T("PythonCodeEditor", "Load File"));
    load->setIcon(QIcon(Rc_IconsPaths::PYTHON));
    load->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    reset->setText(T("PythonCodeEditor", "Reset to default"));
    size->setRange(6, 27);
    size->setValue(10);
    for (const CodeStyle& one : code_styles())
        style->addItem(one.name);
    style->setCurrentText(current_theme().code_style_name);
    for (QWidget* widget : std::initializer_list<QWidget*>{size, style})
        widget->setFocusPolicy(Qt::ClickFocus);

    auto* layout = new QHBoxLayout;
    layout->addWidget(load);
    layout->addWidget(reset);
    layout->addStretch();
    layout->addWidget(new QLabel(T("_FontSizeWidget", "Font Size:")));
    layout->addWidget(size);
    layout->addWidget(new QLabel(T("_ThemeWidget", "Theme:")));
    layout->addWidget(style);
    on(load, &QToolButton::clicked, this, &PythonCodeEditor::load_file);
    on(reset, &QToolButton::clicked, this, [this] { set_text(default_script_); });
    on(size, &QSpinBox::valueChanged, text_edit_, &PythonCodeEditorTextEdit::set_font_size);
    on(style, &QComboBox::currentTextChanged, text_edit_,
       [this](const QString& name) { text_edit_->set_style(code_style(name)); });
    return layout;
}

void PythonCodeEditor::load_file()
{
    const auto path = questions().file_to_open(
        this, {.title = T("PythonCodeEditor", "Open File"), .filter = "Python files (*.py);;All files (*)"});
    if (!path)
        return;
    QFile file(QString::fromStdString(path->string()));
    QStringDecoder decoder(QStringDecoder::Utf8);
    const QString text = file.open(QFile::ReadOnly | QFile::Text) ? decoder(file.readAll()) : QString();
    if (file.error() != QFile::NoError)
        throw OSError("The file '" + path->string() + "' can't be read: " + file.errorString().toStdString());
    if (decoder.hasError())
        throw ValueError("The file '" + path->string() + "' is no text in UTF-8.");
    set_text(text);
}

}

#include "moc_python_code_editor.cpp"
