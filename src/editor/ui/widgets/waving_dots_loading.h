#pragma once

#include <QWidget>

// Dots that wave while something is on its way.
class WavingDotsLoading : public QWidget
{
    Q_OBJECT

public:
    explicit WavingDotsLoading(QWidget* parent = nullptr) : QWidget(parent) {}
};
