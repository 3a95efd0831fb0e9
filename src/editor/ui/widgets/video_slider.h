#pragma once

#include <QSlider>
#include <QStyle>

#include <vector>

namespace tarvik::editor {

// The time line under a film of screenshots. Dots mark those that show an error or a warning; a click beside
// the handle goes straight there.
class VideoSlider : public QSlider
{
    Q_OBJECT

public:
    using QSlider::QSlider;

    void set_error_positions(std::vector<int> positions);
    void set_warning_positions(std::vector<int> positions);

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    QRect part(QStyle::SubControl part) const;

    std::vector<int> error_positions_, warning_positions_;
};

}
