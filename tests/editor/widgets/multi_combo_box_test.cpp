#include "editor/ui/widgets/multi_combo_box.h"

#include <QAbstractItemView>
#include <QLineEdit>
#include <QTest>

#include <gmock/gmock.h>

using namespace tarvik::editor;

TEST(MultiComboBox, StaysOpenWhileTheUserTicks)
{
    MultiComboBox box;
    for (const char* text : {"Alpha", "Beta", "Gamma"})
        box.addItem(text);
    box.resize(300, 28);
    box.show();
    QTest::mouseClick(box.lineEdit(), Qt::LeftButton);
    ASSERT_TRUE(box.view()->isVisible());
    const auto click = [&](int row) {
        const QRect place = box.view()->visualRect(box.model()->index(row, 0));
        QTest::mouseClick(box.view()->viewport(), Qt::LeftButton, {}, place.center());
    };
    click(2);
    click(0);
    EXPECT_TRUE(box.view()->isVisible());
    EXPECT_EQ(box.lineEdit()->text(), "Alpha, Gamma");
    click(2);
    EXPECT_EQ(box.lineEdit()->text(), "Alpha");

    static_cast<QComboBox&>(box).hidePopup();
    QTest::mouseClick(box.lineEdit(), Qt::LeftButton);
    EXPECT_FALSE(box.view()->isVisible()) << "the click that closed it";
    box.setItemChecked(1);
    box.resize(80, 28);
    EXPECT_TRUE(box.lineEdit()->text().endsWith(QChar(0x2026)));
    EXPECT_EQ(box.toolTip(), "Alpha, Beta");
}
