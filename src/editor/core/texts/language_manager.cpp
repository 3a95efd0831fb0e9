#include "editor/core/texts/language_manager.h"

#include "tarvik/base/errors.h"

#include <QCoreApplication>
#include <QDir>
#include <QLibraryInfo>

#include <algorithm>

namespace tarvik::editor {

namespace {

constexpr const char *ENGLISH = "en", *CATALOGUES = ":/i18n", *SETTING = "language";

}

QString LangItem::locale_name() const
{
    QString name = locale.nativeLanguageName();
    if (name.isEmpty())
        name = QLocale::languageToString(locale.language());
    name = name.left(1).toUpper() + name.mid(1).toLower();
    return name == "American english" ? "English" : name;
}

LanguageManager::LanguageManager(QSettings& settings) : settings_(settings)
{
    translations_.push_back({ENGLISH, QLocale(ENGLISH)});
    for (const QString& file : QDir(CATALOGUES).entryList({"app_*.qm"}, QDir::Files, QDir::Name)) {
        const QString code = QFileInfo(file).baseName().section('_', 1, 1);
        translations_.push_back({code, QLocale(code)});
    }
    current_ = &translations_.front();
}

const LangItem* LanguageManager::find(const QString& code) const
{
    auto found = std::ranges::find(translations_, code, &LangItem::code);
    return found == translations_.end() ? nullptr : &*found;
}

void LanguageManager::set_language(const QString& code)
{
    const LangItem* language = find(code);
    if (!language)
        throw ValueError("Language " + code.toStdString() + " is not supported");
    if (language == current_)
        return;
    installed_.clear(); // the application forgets a translator that ends
    QLocale::setDefault(language->locale);
    current_ = language;
    if (code != ENGLISH) {
        const QString texts_of_qt = QLibraryInfo::path(QLibraryInfo::TranslationsPath);
        install("qt_" + code, texts_of_qt);
        install("qtbase_" + code, texts_of_qt);
        install("app_" + code, CATALOGUES);
    }
    settings_.setValue(SETTING, code);
}

void LanguageManager::install(const QString& catalogue, const QString& folder)
{
    auto translator = std::make_unique<QTranslator>();
    if (!translator->load(catalogue, folder))
        return;
    QCoreApplication::installTranslator(translator.get());
    installed_.push_back(std::move(translator));
}

void LanguageManager::apply_lang_from_settings()
{
    const QString of_system = QLocale::system().name().section('_', 0, 0);
    const QString code = settings_.value(SETTING, of_system).toString();
    set_language(find(code) ? code : ENGLISH);
}

}
