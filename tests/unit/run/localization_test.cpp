#include "tarvik/base/errors.h"
#include "tarvik/base/files.h"
#include "tarvik/run/localization.h"

#include <gmock/gmock.h>

namespace tarvik {
namespace {

std::string in_locale(const std::string& locale, const char* message)
{
    return load_catalogue(locale_root(), locale).translation(message);
}

TEST(Localization, FindsTheCatalogueOfTheLocaleOrAnswersWithTheId)
{
    EXPECT_THAT(available_locales(), testing::IsSupersetOf({"cs_CZ", "de_DE"}));
    EXPECT_EQ(in_locale("cs_CZ", "notification.error"), "Chyba");
    EXPECT_EQ(in_locale("de_DE.UTF-8", "metrics.pdf_processed"), "Verarbeitete PDF-Dateien");
    EXPECT_EQ(in_locale("cs_CZ", "no such id"), "no such id");
    EXPECT_EQ(in_locale("xx_XX", "notification.error"), "notification.error");
    EXPECT_EQ(in_locale("", "notification.error"), "notification.error");
}

TEST(Localization, SpeaksAnotherLanguageForAWhile)
{
    const std::string own = gettext("notification.warning"), former = speak("de");
    EXPECT_EQ(gettext("notification.warning"), "Warnung");
    EXPECT_EQ(speak("sk"), "de");
    EXPECT_EQ(gettext("notification.warning"), own);
    speak(former);
}

TEST(Localization, CataloguesHaveTheSameMessages)
{
    for (const std::string& locale : available_locales())
        for (const char* message :
             {"metrics.cache_usage", "metrics.actions_used", "metrics_no_data", "word_days",
              "report.default_section.title", "report.log_status.info", "reader.variable_symbol"})
            EXPECT_NE(in_locale(locale, message), message) << locale;
}

TEST(MessageCatalogue, ReadsBothByteOrdersAndRefusesDamage)
{
    auto number = [](std::uint32_t value, bool big) {
        std::string bytes;
        for (int i = 0; i < 4; ++i)
            bytes += static_cast<char>(value >> (8 * (big ? 3 - i : i)));
        return bytes;
    };
    for (bool big : {false, true}) {
        std::string file;
        for (std::uint32_t value : {0x950412deu, 0u, 1u, 28u, 36u, 0u, 0u, 5u, 44u, 4u, 50u})
            file += number(value, big);
        file += std::string("a\0bcd\0", 6) + "Ahoj";
        EXPECT_EQ(MessageCatalogue(file).translation("a"), "Ahoj") << "the plural form is not part of the id";
        for (std::size_t size = 0; size < file.size(); ++size)
            EXPECT_THROW(MessageCatalogue(file.substr(0, size)), ValueError) << size;
    }
}

}
}
