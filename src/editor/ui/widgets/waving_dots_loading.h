#pragma once

#include <QPropertyAnimation>
#include <QWidget>

namespace tarvik::editor {

// Dots that wave while something is on its way.
class WavingDotsLoading : public QWidget
{
    Q_OBJECT
    Q_PROPERTY(double animation_step READ animation_step WRITE set_animation_step)

public:
    explicit WavingDotsLoading(QWidget* parent = nullptr);

    void start(); // shows them
    void stop();  // hides them

    double animation_step() const { return step_; } // degrees
    void set_animation_step(double step);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    QPropertyAnimation animation_;
    double step_ = 0;
};

}
