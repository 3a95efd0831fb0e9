#pragma once

#include <QLocale>
#include <QSettings>
#include <QTranslator>

#include <memory>
#include <vector>

namespace tarvik::editor {

struct LangItem
{
    QString code; // "cs"
    QLocale locale;

    QString locale_name() const; // as its speakers call it: "Čeština"
};

// The languages of the editor, and the one that it speaks. English is that of the source; the others are
// catalogues among the resources. The choice is kept under "language" in the given settings.
class LanguageManager
{
public:
    explicit LanguageManager(QSettings& settings);

    const std::vector<LangItem>& translations() const { return translations_; } // English first
    const QString& current_language() const { return current_->code; }
    const QLocale& current_locale() const { return current_->locale; }

    // The texts on the screen follow by themselves. Throws ValueError for a language without a catalogue.
    void set_language(const QString& code);

    // The stored language, else that of the system; English when there is no catalogue for it.
    void apply_lang_from_settings();

private:
    const LangItem* find(const QString& code) const;
    void install(const QString& catalogue, const QString& folder);

    QSettings& settings_;
    std::vector<LangItem> translations_;
    const LangItem* current_;
    std::vector<std::unique_ptr<QTranslator>> installed_;
};

}
