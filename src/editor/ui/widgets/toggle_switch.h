#pragma once

#include <QAbstractButton>

namespace tarvik::editor {

// An on/off switch: a thumb on a track, with an optional text to its right.
class ToggleSwitch : public QAbstractButton
{
    Q_OBJECT

public:
    explicit ToggleSwitch(const QString& text = {}, QWidget* parent = nullptr);

    QSize sizeHint() const override;

protected:
    bool hitButton(const QPoint& place) const override; // not the empty space beside it
    void paintEvent(QPaintEvent* event) override;
};

}
