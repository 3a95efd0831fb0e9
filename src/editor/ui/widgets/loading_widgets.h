#pragma once

#include <QFrame>

class QLabel;

namespace tarvik::editor {

class WavingDotsLoading;

// A card that floats over a view while something is on its way. Its owner puts it into place.
class LoadingOverlay : public QFrame
{
    Q_OBJECT

public:
    explicit LoadingOverlay(const QString& text, QWidget* parent = nullptr); // hidden

    void set_text(const QString& text);
    void start();
    void stop();

private:
    WavingDotsLoading* const dots_;
    QLabel* const label_;
};

// A row that tells how far something is.
class LoadingBanner : public QFrame
{
    Q_OBJECT

public:
    explicit LoadingBanner(const QString& text, QWidget* parent = nullptr); // hidden

    void set_text(const QString& text);
    void set_progress(std::size_t current, std::size_t total); // "Loading screenshots  (50/200 · 25%)"
    void start();
    void stop();

private:
    QString text_;
    WavingDotsLoading* const dots_;
    QLabel* const label_;
};

// A row with a warning that the user may close.
class WarningBanner : public QFrame
{
    Q_OBJECT

public:
    explicit WarningBanner(QWidget* parent = nullptr); // hidden

    void show_warning(const QString& text);
    void dismiss() { hide(); }

private:
    QLabel* const label_;
};

}
