#include "editor/ui/widgets/secret_field.h"

#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/tinted_icons.h"
#include "editor/ui/support/guarded.h"

#include <QHBoxLayout>
#include <QToolButton>

namespace tarvik::editor {

SecretField::SecretField(const QString& secret, QWidget* parent)
    : QWidget(parent), line_(new QLineEdit(secret))
{
    auto* eye = new QToolButton;
    eye->setAutoRaise(true);
    eye->setCheckable(true);
    eye->setIcon(get_themed_icon(Rc_IconsPaths::EYE_ALT, Rc_IconsPaths::EYE_HIDE));
    auto show = [this, eye](bool is_shown) {
        line_->setEchoMode(is_shown ? QLineEdit::Normal : QLineEdit::Password);
        eye->setToolTip(is_shown ? T("VaultDialog", "Hide secret value")
                                 : T("VaultDialog", "Show secret value"));
    };
    on(eye, &QAbstractButton::toggled, this, show);
    show(false);

    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(line_, 1);
    layout->addWidget(eye);
    setFocusProxy(line_);
}

}

#include "moc_secret_field.cpp"
