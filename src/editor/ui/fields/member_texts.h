#pragma once

#include "tarvik/record/enumeration.h"

#include <QString>

namespace tarvik::editor {

// What users read in a list for the member of an enumeration: its name, or a text in their language.
QString member_text(const EnumType& type, const EnumType::Member& member);

}
