#include "editor/core/texts/language_manager.h"
#include "editor/core/values/search_object.h"
#include "editor/ui/dialogs/action_edit_dialog.h"
#include "editor/ui/look/fonts.h"
#include "editor/ui/look/theme.h"
#include "fields_test.h"
#include "support/temporary_folder.h"

#include <QApplication>
#include <QStyleFactory>


using namespace tarvik;
using namespace tarvik::editor;

TEST_F(Fields, Draw)
{
    const QString PICTURES = qEnvironmentVariable("TARVIK_PICTURES");
    register_fonts();
    qApp->setStyle(QStyleFactory::create("Fusion"));
    const TemporaryFolder folder;
    QSettings settings(QString::fromStdString((folder.path() / "settings.ini").string()),
                       QSettings::IniFormat);
    LanguageManager languages(settings);
    for (const BlockType* type : block_types()) {
        if (type->is_abstract || type->parameters.empty() || PICTURES.isEmpty())
            continue;
        for (const char* code : {"en", "de"})
            for (bool is_dark : {false, true}) {
                if (std::string(code) == "en" && is_dark)
                    continue;
                languages.set_language(code);
                apply_color_scheme(is_dark ? StyleTheme::DARK : StyleTheme::LIGHT);
                BlockPtr block = Block::create(*type);
                if (auto* parameter = block->search_object_parameter())
                    block->set(parameter->name, ParameterValue(values::search_object("Below")));
                ActionEditWizard dialog({.action_model = block, .additional_options_visible = true});
                dialog.show();
                QCoreApplication::processEvents();
                dialog.grab().save(QString("%1/%2-%3%4.png")
                                       .arg(PICTURES, type->key.name.c_str(), code, is_dark ? "-dark" : ""));
            }
    }
}
