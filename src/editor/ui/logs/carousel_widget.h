#pragma once

#include <QWidget>

// The screenshots of a run, one by one or as a film.
class CarouselWidget : public QWidget
{
    Q_OBJECT

public:
    explicit CarouselWidget(QWidget* parent = nullptr) : QWidget(parent) {}
};
