#pragma once

#include "editor/ui/fields/choice_box.h"

namespace tarvik::editor {

// A choice among the types that a variable can have. Its contents are what projects call them.
class VarTypeWidget : public ChoiceBox
{
public:
    explicit VarTypeWidget(bool include_lists = false, bool include_path = false, QWidget* parent = nullptr);

    static QString type_text(const std::string& type); // as users read it; one that there isn't, as it is
};

}
