#pragma once

#include <QAbstractButton>
#include <QPropertyAnimation>
#include <QWidgetAction>

class QToolBar;

namespace tarvik::editor {

// A switch that says within itself what it stands on.
class TextToggleSwitch : public QAbstractButton
{
    Q_OBJECT
    Q_PROPERTY(qreal offset READ offset WRITE set_offset)

public:
    explicit TextToggleSwitch(QWidget* parent = nullptr);

    void set_texts(const QString& unchecked, const QString& checked);
    QSize sizeHint() const override;

    qreal offset() const { return offset_; } // of the thumb
    void set_offset(qreal offset);

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    qreal offset_when(bool checked) const;

    QString text_unchecked_, text_checked_;
    int thumb_;
    qreal offset_;
    QPropertyAnimation animation_;
};

// Whether scenarios run as a test or in earnest, in the place of another action of a tool bar.
class EnvironmentToggleAction : public QWidgetAction
{
    Q_OBJECT

public:
    EnvironmentToggleAction(QToolBar* toolbar, QAction* placeholder);

    bool is_prod() const { return toggle_switch_->isChecked(); }

Q_SIGNALS:
    void env_toggled(bool is_test);

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void set_texts();

    TextToggleSwitch* const toggle_switch_;
};

}
