#pragma once

#include <QString>

#include <exception>

namespace tarvik::editor {

// Why a block failed after so many seconds, in the words of those who build scenarios: "no button 'Save' on
// the screen after 3 s". Where there are no better words, it is the text of the error.
QString failure_sentence(const std::exception& failure, double seconds);

// The same for the text of an error alone.
QString error_sentence(const std::string& message);

// Whether something was not found on a desktop of which the editor's windows hide a part.
bool may_be_behind_editor(const std::exception& failure);

}
