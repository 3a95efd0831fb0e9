#pragma once

#include "ui_carousel.h"

#include <QWidget>

// The screenshots of a run, one by one or as a film.
class CarouselWidget : public QWidget, public Ui_CarouselWidget
{
    Q_OBJECT

public:
    explicit CarouselWidget(QWidget* parent = nullptr) : QWidget(parent) { setupUi(this); }
};
