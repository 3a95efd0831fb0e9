#include "editor/ui/widgets/loading_widgets.h"

#include "editor/ui/support/guarded.h"
#include "editor/ui/widgets/waving_dots_loading.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QToolButton>

namespace tarvik::editor {

namespace {

QHBoxLayout* row(QWidget* owner)
{
    auto* layout = new QHBoxLayout(owner);
    layout->setContentsMargins(8, 4, 8, 4);
    layout->setSpacing(8);
    return layout;
}

}

LoadingOverlay::LoadingOverlay(const QString& text, QWidget* parent)
    : QFrame(parent), dots_(new WavingDotsLoading(this)), label_(new QLabel(this))
{
    setObjectName("LoadingOverlay");
    setStyleSheet("#LoadingOverlay { background: rgba(255, 255, 255, 230);"
                  " border: 1px solid rgba(0, 0, 0, 40); border-radius: 10px; }"
                  "QLabel { color: #1f2937; font-weight: 500; }");
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(24, 18, 24, 18);
    layout->setSpacing(8);
    layout->addWidget(dots_, 0, Qt::AlignHCenter);
    layout->addWidget(label_, 0, Qt::AlignHCenter);
    set_text(text);
    hide();
}

void LoadingOverlay::set_text(const QString& text)
{
    label_->setText(text);
    adjustSize();
}

void LoadingOverlay::start()
{
    dots_->start();
    adjustSize();
    show();
}

void LoadingOverlay::stop()
{
    dots_->stop();
    hide();
}

LoadingBanner::LoadingBanner(const QString& text, QWidget* parent)
    : QFrame(parent), dots_(new WavingDotsLoading(this)), label_(new QLabel(this))
{
    setObjectName("LoadingBanner");
    setStyleSheet("#LoadingBanner { background: palette(alternate-base); }"
                  "QLabel { color: palette(window-text); font-weight: 500; }");
    QHBoxLayout* layout = row(this);
    layout->addWidget(dots_);
    layout->addWidget(label_);
    layout->addStretch();
    set_text(text);
    hide();
}

void LoadingBanner::set_text(const QString& text)
{
    text_ = text;
    label_->setText(text);
}

void LoadingBanner::set_progress(std::size_t current, std::size_t total)
{
    label_->setText(
        total == 0
            ? text_
            : QString("%1  (%2/%3 · %4%)").arg(text_).arg(current).arg(total).arg(current * 100 / total));
}

void LoadingBanner::start()
{
    label_->setText(text_);
    show();
    dots_->start();
}

void LoadingBanner::stop()
{
    dots_->stop();
    hide();
}

WarningBanner::WarningBanner(QWidget* parent) : QFrame(parent), label_(new QLabel(this))
{
    setObjectName("WarningBanner");
    setStyleSheet("#WarningBanner { background: rgba(204, 132, 0, 40); border: 1px solid #cc8400;"
                  " border-radius: 4px; }"
                  "QLabel { color: palette(window-text); }"
                  "QToolButton { border: none; background: transparent; font-weight: bold; }");
    label_->setWordWrap(true);
    label_->setTextFormat(Qt::PlainText);
    auto* close = new QToolButton(this);
    close->setText("✕");
    close->setCursor(Qt::PointingHandCursor);
    close->setFixedWidth(24);
    on(close, &QToolButton::clicked, this, &WarningBanner::dismiss);
    QHBoxLayout* layout = row(this);
    layout->addWidget(label_, 1);
    layout->addWidget(close);
    hide();
}

void WarningBanner::show_warning(const QString& text)
{
    label_->setText(text);
    show();
}

}

#include "moc_loading_widgets.cpp"
