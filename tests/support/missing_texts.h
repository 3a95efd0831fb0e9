/*
 * Loads a language's translations into the application and reports source texts that have none as
 * test failures. QTranslator's destructor takes it out of the application again.
 */
#pragma once

#include "tarvik/base/ascii.h"

#include <QCoreApplication>
#include <QTranslator>

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>

namespace tarvik::editor {

// While it lives, the editor's texts are those of a language, and a text without a translation fails the
// test.
class MissingTexts : public QTranslator
{
public:
    explicit MissingTexts(const QString& language)
    {
        EXPECT_TRUE(load(":/i18n/app_" + language + ".qm"));
        QCoreApplication::installTranslator(this);
    }

    QString translate(const char* context, const char* source, const char* disambiguation,
                      int count) const override
    {
        QString text = QTranslator::translate(context, source, disambiguation, count);
        // Contexts that begin with Q count as Qt's own. A text without letters, such as "%1",
        // needs no translation.
        const bool is_of_qt = *context == 'Q',
                   has_words = std::ranges::any_of(std::string_view(source), ascii::is_letter);
        // The insertion comes last, so that only real gaps are noted, and each is reported once
        // however often the text is shown.
        if (text.isNull() && has_words && !is_of_qt && named_.insert(std::string(context) + source).second)
            ADD_FAILURE() << "no translation of '" << source << "', context " << context;
        return text;
    }

private:
    mutable std::set<std::string> named_;
};

}
