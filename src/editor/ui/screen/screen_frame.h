#pragma once

#include "ui_screen_frame.h"

#include <QWidget>

// The robot's screen below its tool bar.
class ScreenFrame : public QWidget, public Ui_ScreenFrame
{
    Q_OBJECT

public:
    explicit ScreenFrame(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
