/*
 * Builds the small widget below a card that shows what words cannot: the colour pictures among the
 * values of a block, and its script if it is a Python block. The values are searched first, so a
 * block with neither costs no widget. Pictures become thumbnails in a row, and the code a
 * read-only view below them.
 */
#include "editor/ui/assistant/block_contents.h"

#include "editor/core/block/block.h"
#include "editor/core/values/image.h"
#include "editor/ui/look/pictures.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/widgets/python_highlighter.h"

#include <QPainter>
#include <QPlainTextEdit>
#include <QVBoxLayout>

#include <algorithm>

namespace tarvik::editor {

namespace {

constexpr QSize LARGEST_PICTURE(96, 56);
constexpr int BELOW_THE_WORDS = 46;

// Pictures with colours in the values, also in those of search objects and their parts.
void add_pictures(const ParameterTable& parameters, const ParameterValues& values,
                  std::vector<Value>& pictures)
{
    for (const Parameter& parameter : parameters) {
        const ParameterValue& value = values[parameter.name];
        if (!value.type().fields().empty())
            add_pictures(value.type().fields(), value.fields(), pictures);
        else if (const PixelArray* pixels = value.content() ? picture_in(*value.content()) : nullptr;
                 pixels && pixels->shape.size() == 3 && pixels->shape[2] == 3 && !pixels->bytes.empty())
            pictures.push_back(*value.content());
    }
}

// Scales its picture when it is first seen, so that many of them cost nothing until somebody looks.
class Thumbnail final : public QWidget
{
public:
    explicit Thumbnail(Value picture) : picture_(std::move(picture))
    {
        const std::vector<std::size_t>& shape = picture_in(picture_)->shape;
        const QSize size(static_cast<int>(shape[1]), static_cast<int>(shape[0]));
        const bool is_large =
            size.width() > LARGEST_PICTURE.width() || size.height() > LARGEST_PICTURE.height();
        // 1920 × 1080 becomes 96 × 54, and 40 × 20 stays as it is. A strip of 2000 × 5 would get
        // the height 0, so each side is at least 1. The tooltip keeps the real size.
        setFixedSize(
            (is_large ? size.scaled(LARGEST_PICTURE, Qt::KeepAspectRatio) : size).expandedTo({1, 1}));
        setToolTip(QString("%1 × %2 px").arg(size.width()).arg(size.height()));
    }

private:
    void paintEvent(QPaintEvent*) override
    {
        // Scaled again when the ratio changes, as on a move to another screen. At a ratio of 2, a
        // thumbnail of 96 × 54 gets 192 × 108 pixels and stays sharp.
        if (const qreal ratio = devicePixelRatioF(); drawn_.devicePixelRatio() != ratio || drawn_.isNull()) {
            drawn_ = QPixmap::fromImage(
                to_qimage(*picture_in(picture_))
                    .scaled(size() * ratio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
            drawn_.setDevicePixelRatio(ratio);
        }
        QPainter(this).drawPixmap(0, 0, drawn_);
    }

    const Value picture_;
    QPixmap drawn_;
};

QWidget* code_view(const QString& code)
{
    auto* view = new QPlainTextEdit(code);
    view->setReadOnly(true);
    view->setStyleSheet(STYLE_CODE_BLOCK);
    // 5 line breaks give 110 pixels. One would give 46 and is raised to 60; 20 would give 350 and
    // are cut to 200, and the rest is scrolled.
    view->setFixedHeight(std::clamp(16 * static_cast<int>(code.count('\n')) + 30, 60, 200));
    new PythonCodeSyntaxHighlight(view->document(), code_style("pycharm-dark")); // its background is dark
    return view;
}

}

QWidget* block_contents(const Block& block)
{
    std::vector<Value> pictures;
    add_pictures(block.type().parameters, block.values(), pictures);
    // The value is looked up only for this type, as other blocks need not have a parameter of that
    // name.
    const ParameterValue* code = block.type().key.name == "PythonCodeBlock" ? &block["code"] : nullptr;
    const bool has_code = code && code->content() && code->content()->is_text() && code->content()->truth();
    if (pictures.empty() && !has_code)
        return nullptr;

    // It has no parent yet; the caller has to put it into a layout or delete it.
    auto* contents = new QWidget;
    contents->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    auto* column = new QVBoxLayout(contents);
    column->setContentsMargins(0, 2, 0, 4);
    if (!pictures.empty()) {
        auto* row = new QHBoxLayout;
        row->setContentsMargins(BELOW_THE_WORDS, 0, 0, 0);
        row->setSpacing(4);
        for (Value& picture : pictures)
            row->addWidget(new Thumbnail(std::move(picture)));
        row->addStretch();
        column->addLayout(row);
    }
    if (has_code)
        column->addWidget(code_view(QString::fromStdString(code->content()->as_text())));
    return contents;
}

}
