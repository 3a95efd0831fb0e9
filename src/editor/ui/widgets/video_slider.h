#pragma once

#include <QSlider>

// The time line under a film of screenshots.
class VideoSlider : public QSlider
{
    Q_OBJECT

public:
    explicit VideoSlider(QWidget* parent = nullptr) : QSlider(parent) {}
};
