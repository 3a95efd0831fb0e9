/*
 * Makes sure that the resources built into the editor can be used: each listed icon paints at
 * least one pixel that is not fully transparent, and both font families are found in their four
 * styles.
 */
#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/fonts.h"

#include <QFontDatabase>
#include <QFontInfo>
#include <QIcon>

#include <gmock/gmock.h>

using namespace tarvik::editor;

TEST(Icons, AreAllDrawn)
{
    for (QLatin1StringView path : Rc_IconsPaths::ALL) {
        const QImage picture = QIcon(path).pixmap(16, 16).toImage();
        ASSERT_FALSE(picture.isNull()) << path.data();
        bool drawn = false;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                drawn |= picture.pixelColor(x, y).alpha() > 0;
        EXPECT_TRUE(drawn) << path.data();
    }
}

TEST(Fonts, AnswerToTheirFamilies)
{
    register_fonts();
    for (const char* family : {"Roboto", "Roboto Mono"})
        for (bool bold : {false, true})
            for (bool italic : {false, true}) {
                // QFontInfo tells which font was really matched, so a family that was not
                // registered shows up as the name of its substitute.
                const QFontInfo found(QFont(family, 10, bold ? QFont::Bold : QFont::Normal, italic));
                EXPECT_EQ(found.family(), family);
                EXPECT_EQ(found.bold(), bold);
                EXPECT_EQ(found.italic(), italic);
            }
}
