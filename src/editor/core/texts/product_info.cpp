#include "editor/core/texts/product_info.h"

#include "editor/core/texts/translation.h"

#include <QDate>

namespace tarvik::editor {

QString with_product_info(const QString& text)
{
    return fill(text, {{"web_site", WEB_SITE},
                       {"documentation", DOCUMENTATION},
                       {"current_year", QDate::currentDate().year()}});
}

}
