/*
 * Builds the label of a field from an optional folding button, the wrapped text and an optional
 * info button with the tool tip. The deeper the level, the narrower the label, which makes up for
 * the place where it begins. All parts are aligned at the top and take their height from
 * field_height(), so they stay level with the first line of the field.
 */
#include "editor/ui/fields/field_label.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QTextDocument>
#include <QToolButton>

namespace tarvik::editor {

namespace {

constexpr int COLUMN = 230, NARROWEST = 110;

QToolButton* explaining_button(const QString& tool_tip)
{
    auto* button = new QToolButton;
    button->setIcon(get_themed_icon(Rc_IconsPaths::INFO_CIRCLE));
    button->setIconSize({14, 14});
    button->setAutoRaise(true);
    button->setFocusPolicy(Qt::NoFocus);
    button->setToolTip(tool_tip);
    return button;
}

}

int field_height()
{
    // Measured once on a temporary line edit, so the application object has to exist at the first
    // call.
    static const int height = QLineEdit().sizeHint().height();
    return height;
}

QString tool_tip_text(const std::string& text)
{
    const QString given = text.empty() ? QString() : T("field_help", text.c_str());
    // Qt breaks lines only in tool tips with rich text, so plain text is converted, which also
    // escapes its special characters.
    return Qt::mightBeRichText(given) || given.isEmpty()
               ? given
               : Qt::convertFromPlainText(given, Qt::WhiteSpaceNormal);
}

FieldLabel::FieldLabel(const QString& text, const QString& tool_tip, int level, QToolButton* folding_button)
{
    // Level 2 gives 230 - 2 * 20 = 190; from level 6 on the width stays at 110.
    setFixedWidth(std::max(COLUMN - level * INDENTATION, NARROWEST));
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    auto* layout = new QHBoxLayout(this);
    // The folding button is as wide as the margin it replaces, so the text begins at the same
    // place with and without it.
    layout->setContentsMargins(folding_button ? 0 : INDENTATION, 0, 8, 0);
    layout->setSpacing(0);
    if (folding_button) {
        folding_button->setFixedSize(INDENTATION, field_height());
        layout->addWidget(folding_button, 0, Qt::AlignTop);
    }
    auto* label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setWordWrap(true);
    label->setMinimumHeight(field_height());
    layout->addWidget(label, 1, Qt::AlignTop);
    if (!tool_tip.isEmpty()) {
        auto* explains = explaining_button(tool_tip);
        explains->setFixedHeight(field_height());
        layout->addWidget(explains, 0, Qt::AlignTop);
    }
}

FieldLabel::FieldLabel(const Parameter& parameter, int level, QToolButton* folding_button)
    : FieldLabel(parameter.label.empty() ? QString() : T("field_name", parameter.label.c_str()),
                 tool_tip_text(parameter.tooltip), level, folding_button)
{
}

}
