/*
 * Checks which languages the editor offers, how a switch reaches its own texts, those of Qt and
 * the default locale, and which language is taken at the start. The choice travels through a
 * settings file in a temporary folder, so tests can write it beforehand or read it back
 * afterwards.
 */
#include "editor/core/texts/language_manager.h"

#include "editor/core/texts/translation.h"
#include "support/temporary_folder.h"
#include "tarvik/base/errors.h"

#include <gmock/gmock.h>

#include <cstdlib>

using namespace tarvik::editor;

namespace {

class Languages : public testing::Test
{
protected:
    // Switching the language changes the default locale of the whole process, which later tests
    // would inherit.
    ~Languages() override { QLocale::setDefault(QLocale::system()); }

    tarvik::TemporaryFolder folder;
    // Declared after folder and so destroyed before it, as QSettings may still write its file when
    // it goes.
    QSettings settings{QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat};
};

TEST_F(Languages, AreCalledAsTheirSpeakersDo)
{
    std::vector<std::string> names;
    const LanguageManager manager(settings);
    for (const LangItem& language : manager.translations())
        names.push_back(language.locale_name().toStdString());
    EXPECT_THAT(names, testing::ElementsAre("English", "Čeština", "Deutsch"));
}

TEST_F(Languages, AreSwitchedAndRemembered)
{
    LanguageManager manager(settings);
    // English comes last, so the process is left with the texts that other tests expect.
    for (auto [code, file, yes] :
         {std::tuple("cs", "&Soubor", "&Ano"), {"de", "&Datei", "&Ja"}, {"en", "&File", "&Yes"}}) {
        manager.set_language(code);
        EXPECT_EQ(T("MainWindow", "&File"), file);
        EXPECT_EQ(T("QPlatformTheme", "&Yes"), yes);
        EXPECT_EQ(QLocale(), QLocale(code));
        EXPECT_EQ(settings.value("language"), code);
    }
    // A language that isn't offered throws and leaves the one from the last round in place.
    EXPECT_THROW(manager.set_language("fr"), tarvik::ValueError);
    EXPECT_EQ(manager.current_language(), "en");
}

TEST_F(Languages, FallBackToEnglishWithoutForgettingTheChoice)
{
    settings.setValue("language", "fr");
    LanguageManager manager(settings);
    manager.apply_lang_from_settings();
    EXPECT_EQ(manager.current_language(), "en");
    // Only the language in use falls back; the stored one stays as it was written.
    EXPECT_EQ(settings.value("language"), "fr");

    settings.setValue("language", "de");
    manager.apply_lang_from_settings();
    EXPECT_EQ(manager.current_language(), "de");
}

// Qt asks for the system's language once, so each system needs a process of its own.
TEST_F(Languages, FollowTheSystemAtFirst)
{
    // This style starts the test program anew rather than just forking it, so the child hasn't
    // asked for a locale yet.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    for (auto [system, language] : {std::pair("cs_CZ.UTF-8", "cs"), {"fr_FR.UTF-8", "en"}}) {
        setenv("LC_ALL", system, true);
        auto start = [&] {
            LanguageManager manager(settings);
            manager.apply_lang_from_settings();
            // The exit code carries the result out of the child process.
            std::exit(manager.current_language() == language ? 0 : 1);
        };
        EXPECT_EXIT(start(), testing::ExitedWithCode(0), testing::_) << system;
    }
    unsetenv("LC_ALL");
}

}
