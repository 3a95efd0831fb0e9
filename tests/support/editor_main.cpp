/*
 * Runs the GoogleTest tests inside a Qt application, after setting up the editor's style, fonts,
 * event filters and language.
 */
#include "editor/core/texts/language_manager.h"
#include "editor/ui/look/application_style.h"
#include "editor/ui/look/fonts.h"
#include "editor/ui/support/watched_application.h"
#include "editor/ui/widgets/event_filters.h"

#include <QApplication>
#include <QDir>

#include <gmock/gmock.h>

// Widgets need an application, and tests of theirs no screen.
int main(int count, char** arguments)
{
    // Qt reads this while the application is constructed, so it has to be set before; a value from
    // outside wins.
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    tarvik::editor::WatchedApplication application(count, arguments);
    const tarvik::editor::WheelFilter wheel_filter;
    const tarvik::editor::HoverFilter hover_filter;
    application.setStyle(new tarvik::editor::ApplicationStyle);
    tarvik::editor::register_fonts();
    QSettings settings(QDir::temp().filePath("tarvik-tests.ini"), QSettings::IniFormat);
    tarvik::editor::LanguageManager languages(settings);
    if (const QString language = qEnvironmentVariable("TARVIK_LANGUAGE"); !language.isEmpty())
        languages.set_language(language);
    // This also initializes GoogleTest, and takes the flags that both know out of the arguments.
    testing::InitGoogleMock(&count, arguments);
    return RUN_ALL_TESTS();
}
