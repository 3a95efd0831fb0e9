/*
 * Drives the settings window, the format widgets and the wait time combo as a user would, and
 * compares what they show with what ends up in the configuration. The fixture writes a
 * configuration file into a temporary folder and points its vision server at a scripted local one,
 * so Apply and Ok get prepared answers. Tests of the window change widgets, click through press(),
 * which waits until the window is idle, and then read status() and the configuration. The last two
 * tests use the smaller widgets without the window.
 */
#include "editor/ui/dialogs/settings_window.h"

#include "support/http_server.h"
#include "support/python.h"
#include "support/temporary_folder.h"
#include "support/widgets.h"
#include "tarvik/base/files.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

class SettingsTest : public testing::Test
{
protected:
    SettingsTest()
    {
        need_python();
        server.answer("/v1/auth/token",
                      {{.body = R"({"access_token": "t", "expiration": "2999-01-01T00:00:00Z"})"}});
        server.answer("/v1/auth/profile", {{.body = R"({"username": "ann", "email": "ann@example.com"})"}});
        // Must be written before AppConfig is made on the folder below. The webdriver map names
        // two platforms, so a test can see that changing one entry leaves the other alone.
        write_file(folder.path() / "tarvik-config.yaml",
                   "credentials: {client_id: ann, api_key: k}\nvision_server: {hostname: '" + server.url() +
                       "'}\nwebdriver: {plan9: /driver, linux: /usr/bin/chromedriver}\n");
        config = std::make_unique<AppConfig>(folder.path());
    }

    // A click may start work that goes on after it returns. The connection button being enabled
    // again is taken as the end of that work, so expectations after press() see the result.
    void press(SettingsWindow& window, QDialogButtonBox::StandardButton button)
    {
        window.buttonBox->button(button)->click();
        EXPECT_TRUE(shows([&] { return window.test_connection_button->isEnabled(); }));
    }

    // The order matters: settings takes its path from folder and languages takes settings, and
    // destruction in reverse keeps the folder until its users are gone.
    TemporaryFolder folder;
    testing_support::ScriptedServer server;
    QSettings settings{QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat};
    LanguageManager languages{settings};
    std::unique_ptr<AppConfig> config;
    Answers answers;
};

TEST_F(SettingsTest, StoreWhatWasChanged)
{
    SettingsWindow window(*config, languages);
    window.show();
    take_picture(window, "settings-general");
    window.category_widget->setCurrentItem(window.category_widget->topLevelItem(1));
    take_picture(window, "settings-tarvik");
    // A copy, because Apply may write to the configuration it is compared with.
    const GeneralConfig before = config->data().general;
    press(window, QDialogButtonBox::Apply);
    EXPECT_EQ(window.status(), changes::NONE);
    EXPECT_TRUE(config->data().general == before) << "what a widget shows is what it was given";

    window.theme_combo_box->setCurrentText("Dark");
    window.defaultFindTimeoutComboBox->setCurrentText("45");
    // Typed with a decimal comma, yet expected as 0.5 in the stored configuration.
    window.default_wait_after_combo_box->setCurrentText("0,5");
    window.default_date_format_widget->formats_combo->setEditText("yyyy/MM");
    window.default_decimal_format_widget->thousands_separator_checkbox->setChecked(true);
    press(window, QDialogButtonBox::Apply);
    EXPECT_EQ(window.status(), changes::THEME | changes::FORMATTING | changes::OTHER);
    // Clearing the path has to drop the linux entry from the map, not store an empty one; plan9
    // stays.
    window.chromedriver_path_widget->clear();
    press(window, QDialogButtonBox::Ok);
    EXPECT_FALSE(window.isVisible());
    EXPECT_TRUE(window.status() & changes::RESTART_REQUIRED);

    // A second AppConfig on the same folder reads what was written, so these checks don't depend
    // on the object the window worked with.
    const ConfigModel stored = AppConfig(folder.path()).data();
    EXPECT_EQ(stored.general.style_theme, StyleTheme::DARK);
    EXPECT_EQ(stored.general.find_timeout, 45);
    EXPECT_EQ(stored.general.wait_after_timeout, 0.5);
    EXPECT_EQ(stored.general.default_scenario_formats.date.format, "yyyy/MM");
    EXPECT_TRUE(stored.general.default_scenario_formats.decimal.group_separator);
    EXPECT_EQ(stored.tarvik.webdriver, (Mapping<std::string>{{"plan9", "/driver"}}));
}

TEST_F(SettingsTest, KeepFormatsInAnotherLanguage)
{
    ConfigModel data = config->data();
    // Set before the window is made, so that the window loads this format and has to carry it
    // through the change of language.
    data.general.default_scenario_formats.datetime.format = "yyyy HH";
    config->update(data);
    SettingsWindow window(*config, languages);
    window.show();
    window.language_combo_box->setCurrentIndex(window.language_combo_box->findData("de"));
    press(window, QDialogButtonBox::Apply);
    // The translated item proves that the change of language has reached the widgets before Ok is
    // pressed. Otherwise the comparison below could pass without testing anything.
    EXPECT_TRUE(shows([&] { return window.theme_combo_box->itemText(1) == "Hell"; }));
    press(window, QDialogButtonBox::Ok);
    EXPECT_EQ(window.status(), changes::NONE);
    EXPECT_TRUE(config->data().general == data.general);
}

TEST_F(SettingsTest, KeepWhatWasWhileSomethingIsWrong)
{
    SettingsWindow window(*config, languages);
    window.show();
    window.theme_combo_box->setCurrentText("Dark");
    // The empty timeout stops the first Ok with one message. The second Ok has a valid timeout but
    // no key, and is stopped by the label instead.
    window.defaultFindTimeoutComboBox->setEditText("");
    press(window, QDialogButtonBox::Ok);
    EXPECT_EQ(answers.asked.size(), 1);
    window.defaultFindTimeoutComboBox->setEditText("7");
    window.api_key_line_edit->clear();
    press(window, QDialogButtonBox::Ok);
    EXPECT_EQ(window.test_connection_result_label->text(), "Please type in your credentials");
    EXPECT_TRUE(window.isVisible());
    // Dark was chosen before both attempts, so a partial save would show here.
    EXPECT_EQ(config->data().general.style_theme, StyleTheme::SYSTEM);
}

TEST_F(SettingsTest, ShowExamplesOfFormats)
{
    struct Case
    {
        const char *locale, *format, *shown;
    };
    const Case CASES[] = {
        {"de", "full", "Freitag, 5. Dezember 2025"},
        {"en", "medium", "Dec 5, 2025"},
        {"cs", "d.M.y", "5.12.2025"},
    };
    DateFormatWidget date;
    for (const Case& c : CASES) {
        date.set_locale_name(c.locale);
        date.set_format(c.format);
        EXPECT_TRUE(shows([&] { return date.preview_result->text() == c.shown; }))
            << date.preview_result->text().toStdString();
        // The name or pattern comes back as it was set, for example "full", not the pattern it
        // stands for in that locale.
        EXPECT_EQ(date.get_format(), c.format);
    }
    DatetimeFormatWidget time;
    time.set_locale_name("en");
    time.set_format("HH:mm");
    EXPECT_TRUE(shows([&] { return time.preview_result->text() == "12:30"; }))
        << time.preview_result->text().toStdString();
    DecimalFormatWidget number;
    number.set_locale_name("de");
    number.set_format({.group_separator = true});
    EXPECT_TRUE(shows([&] { return number.preview_result->text() == "1.234,5678"; }))
        << number.preview_result->text().toStdString();
    // The comma in the pattern doesn't group by itself: without group_separator the sample appears
    // as 1234,57, rounded to two places.
    number.set_format({.format = "#,##0.00"});
    EXPECT_TRUE(shows([&] { return number.preview_result->text() == "1234,57"; }))
        << number.preview_result->text().toStdString();
    number.set_locale_name("nowhere");
    EXPECT_TRUE(shows([&] {
        return number.preview_result->text() == "Format error: unknown locale 'nowhere'";
    })) << number.preview_result->text().toStdString();
    // A locale that can't be used spoils the preview but not the format.
    EXPECT_EQ(number.get_format().format, "#,##0.00");
}

TEST_F(SettingsTest, MayLeaveATimeOutToTheEditor)
{
    WaitTimeCombo combo;
    combo.set_default_allowed(true);
    EXPECT_FALSE(combo.get_value());
    languages.set_language("de");
    QCoreApplication::processEvents();
    // Sent to the combo directly, so its text is renewed before the next line. The default has to
    // stay an empty value although its caption is now another word.
    QEvent change(QEvent::LanguageChange);
    QCoreApplication::sendEvent(&combo, &change);
    EXPECT_EQ(combo.currentText(), "Standard");
    EXPECT_FALSE(combo.get_value());
    languages.set_language("en");
    combo.set_value(45);
    EXPECT_EQ(combo.get_value(), 45);
    combo.set_value({});
    // With no value set and the default no longer allowed, the combo falls back to 30.
    combo.set_default_allowed(false);
    EXPECT_EQ(combo.get_value(), 30);
}

}
}
