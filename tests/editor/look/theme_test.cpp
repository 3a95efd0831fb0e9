/*
 * Checks the colours of the editor: widgets on the screen follow a change of scheme, icons are
 * tinted by rewriting the paint in their SVG text, and the picture made for a project depends on
 * its path. The colours are read from pixels of grabbed widgets and rendered icons. The scheme is
 * shared by the whole application, so the fixture sets it back after each of its tests.
 */
#include "editor/core/resources/resource_paths.h"
#include "editor/ui/look/initial_picture.h"
#include "editor/ui/look/styles.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/look/tinted_icons.h"

#include <QApplication>
#include <QPlainTextEdit>
#include <QToolButton>

#include <gmock/gmock.h>

#include <set>

using namespace tarvik::editor;

namespace {

class Themes : public testing::Test
{
protected:
    // In the destructor, so the scheme is also set back after a failed test.
    ~Themes() override { apply_color_scheme(StyleTheme::SYSTEM); }
};

QColor middle_of(QWidget& widget)
{
    // Pending style and paint events must be handled first, or the grab could show the old
    // colours.
    QCoreApplication::processEvents();
    const QImage picture = widget.grab().toImage();
    return picture.pixelColor(picture.rect().center());
}

TEST_F(Themes, ChangeWhatIsOnTheScreen)
{
    QPlainTextEdit styled;
    styled.setStyleSheet(STYLE_INSPECTOR_HIGH_EDIT);
    QToolButton button;
    apply_themed_icons({{&button, Rc_IconsPaths::STOP_FILL}});
    // Without a raised frame around it, the middle pixel of the button is that of the icon.
    button.setAutoRaise(true);
    for (QWidget* widget : {static_cast<QWidget*>(&styled), static_cast<QWidget*>(&button)}) {
        widget->resize(40, 40);
        widget->show();
    }
    const QColor before = middle_of(styled);
    for (StyleTheme name : {StyleTheme::LIGHT, StyleTheme::DARK}) {
        apply_color_scheme(name);
        EXPECT_EQ(current_theme().name, name);
        EXPECT_EQ(middle_of(styled), current_theme().bg);
        EXPECT_EQ(middle_of(button), current_theme().icon_default);
    }
    apply_color_scheme(StyleTheme::SYSTEM);
    EXPECT_EQ(middle_of(styled), before);
}

TEST_F(Themes, KeepTheColoursOfIconsInTheLight)
{
    const auto colors = [] {
        const QImage picture = get_themed_icon(Rc_IconsPaths::ROBOT_STOP).pixmap(48, 48).toImage();
        std::set<QString> colors;
        for (int y = 0; y < 48; ++y)
            for (int x = 0; x < 48; ++x)
                if (picture.pixelColor(x, y).alpha() == 255)
                    colors.insert(picture.pixelColor(x, y).name());
        return colors;
    };
    apply_color_scheme(StyleTheme::LIGHT);
    // In the light the red part keeps its colour; in the dark one colour is left for the whole
    // icon.
    EXPECT_THAT(colors(), testing::IsSupersetOf({"#000000", "#ff4444"}));
    apply_color_scheme(StyleTheme::DARK);
    EXPECT_THAT(colors(), testing::ElementsAre("#f0f0f0"));
}

}

TEST(TintedIcons, ChangeOnlyWhatShallChange)
{
    struct Case
    {
        Tint tint;
        const char *paint, *tinted;
    };
    // BLACK changes "black" and "#000" in a single attribute, but not "Black", and nothing when
    // fill and stroke are both black. ALL_PAINT changes both attributes whatever their colour, but
    // leaves "none" and an empty value as they are.
    const Case CASES[] = {
        {Tint::BLACK, R"(fill="black")", R"(fill="#0000ff")"},
        {Tint::BLACK, R"(fill="none" stroke="#000")", R"(fill="none" stroke="#0000ff")"},
        {Tint::BLACK, R"(fill="Black")", R"(fill="Black")"},
        {Tint::BLACK, R"(fill="black" stroke="black")", R"(fill="black" stroke="black")"},
        {Tint::ALL_PAINT, R"(fill="red" stroke="black")", R"(fill="#0000ff" stroke="#0000ff")"},
        {Tint::ALL_PAINT, R"(fill="none" stroke="")", R"(fill="none" stroke="")"},
    };
    // The namespace, the prefixed attribute and the escaped ampersand have to come out unchanged
    // around the new colour.
    auto svg = [](const char* paint) {
        return QByteArray(
                   R"(<svg xmlns="http://www.w3.org/2000/svg" xmlns:x="urn:x"><path x:id="a&amp;b" )") +
               paint + "></path></svg>";
    };
    for (const Case& c : CASES)
        EXPECT_THAT(modify_svg_color(svg(c.paint), Qt::blue, c.tint).toStdString(),
                    testing::HasSubstr(std::string(R"(xmlns:x="urn:x"><path x:id="a&amp;b" )") + c.tinted));
    EXPECT_THROW(modify_svg_color("<svg><path", Qt::blue, Tint::ALL_PAINT), tarvik::ValueError);
}

TEST(TintedIcons, AreDrawnLikeTheirFiles)
{
    for (QLatin1StringView path : Rc_IconsPaths::ALL) {
        if (!path.endsWith(QLatin1StringView(".svg")))
            continue;
        // Only the opacity is compared, since the colour differs on purpose. A difference of up to
        // 64 of 255 is accepted for a pixel, which leaves room for smoothed edges.
        const QImage as_stored = QIcon(path).pixmap(32, 32).toImage();
        const QImage tinted = get_colorized_icon(path, Qt::red, Tint::ALL_PAINT).pixmap(32, 32).toImage();
        int differing = 0;
        for (int y = 0; y < 32; ++y)
            for (int x = 0; x < 32; ++x)
                differing +=
                    std::abs(as_stored.pixelColor(x, y).alpha() - tinted.pixelColor(x, y).alpha()) > 64;
        EXPECT_EQ(differing, 0) << path.data();
    }
}

TEST(InitialPicture, HasTheColourOfItsPath)
{
    // The corner pixel stands for the background colour.
    auto corner = [](const char* file) {
        return generate_image_with_initial_core(file).toImage().pixelColor(0, 0);
    };
    EXPECT_EQ(corner("/projects/Invoices.json"), corner("/projects/Invoices.json"));
    // The paths differ only in the case of one letter, and that must be enough for another colour.
    EXPECT_NE(corner("/projects/Invoices.json"), corner("/projects/invoices.json"));
}
