/*
 * Opens the edit dialog of each concrete block type that has parameters, in English, German and
 * Czech, and checks that its texts are seen, that the tab key follows the reading order and that
 * labels wrap between words. Language and scheme are set before the dialog is built. With a
 * picture folder given, the loop also runs in the dark scheme and saves what it painted.
 */
#include "editor/core/texts/language_manager.h"
#include "editor/core/values/search_object.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/look/fonts.h"
#include "editor/ui/look/theme.h"
#include "fields_test.h"
#include "support/missing_texts.h"
#include "support/temporary_folder.h"
#include "support/window_checks.h"

#include <QApplication>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

// Set TARVIK_PICTURES to a folder, and the dialog of each block is painted there, light and dark.
const QString PICTURES = qEnvironmentVariable("TARVIK_PICTURES");

// With fields inside of fields.
BlockPtr block_of(const BlockType& type)
{
    BlockPtr block = Block::create(type);
    // A block with a parameter for a search object gets one here, so that its dialog has a nested
    // value to show; other blocks stay as they were created.
    if (auto* parameter = block->search_object_parameter())
        block->set(parameter->name, ParameterValue(values::search_object("Below")));
    return block;
}

// Also of words that are longer than their column.
void expect_labels_wrapped_between_words(const QWidget& window)
{
    for (const QLabel* label : window.findChildren<QLabel*>())
        if (label->isVisibleTo(&window) && label->wordWrap()) {
            // The minimum size hint of a wrapping label leaves room for its longest word, so a
            // narrower label would have to break inside of that word.
            EXPECT_GE(label->width(), label->minimumSizeHint().width()) << label->text().toStdString();
        }
}

}

TEST_F(Fields, ShowTheirTextsInEachLanguage)
{
    register_fonts();
    const TemporaryFolder folder;
    QSettings settings(QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat);
    LanguageManager languages(settings);
    for (const char* language : {"en", "de", "cs"})
        for (bool is_dark : {false, true}) {
            if (is_dark && PICTURES.isEmpty())
                continue;
            languages.set_language(language);
            // Lives for one language and one scheme, and stays empty for English.
            std::optional<MissingTexts> missing;
            if (language != std::string_view("en"))
                missing.emplace(language);
            apply_color_scheme(is_dark ? StyleTheme::DARK : StyleTheme::LIGHT);
            for (const BlockType* type : block_types()) {
                if (type->is_abstract || type->parameters.empty())
                    continue;
                SCOPED_TRACE(type->key.name + ", " + language);
                ActionEditWizard dialog(
                    {.action_model = block_of(*type), .additional_options_visible = true});
                dialog.show();
                // Lets the layout settle before places and sizes are checked.
                QCoreApplication::processEvents();
                expect_all_texts_seen(dialog);
                expect_tab_key_in_reading_order(dialog);
                expect_labels_wrapped_between_words(dialog);
                if (!PICTURES.isEmpty())
                    dialog.grab().save(
                        QString("%1/%2-%3%4.png")
                            .arg(PICTURES, type->key.name.c_str(), language, is_dark ? "-dark" : ""));
            }
        }
}
