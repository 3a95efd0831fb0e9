#pragma once

#include <QComboBox>
#include <QElapsedTimer>

namespace tarvik::editor {

// A drop-down list in which any number of entries can be ticked. Closed, it shows their texts. The list stays
// open while the user ticks.
class MultiComboBox : public QComboBox
{
    Q_OBJECT

public:
    explicit MultiComboBox(QWidget* parent = nullptr);

    void addItem(const QString& text); // not ticked; takes the place of the base's
    bool itemChecked(int index) const;
    void setItemChecked(int index, bool is_checked = true);

protected:
    void hidePopup() override;
    void resizeEvent(QResizeEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void update_text();

    QElapsedTimer closed_; // since when
};

}
