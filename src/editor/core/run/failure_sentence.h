#pragma once

#include <QString>

#include <exception>

namespace tarvik::editor {

// Why a block failed after so many seconds, in the words of those who build scenarios: "no button 'Save' on
// the screen after 3 s". Where there are no better words, it is the text of the error.
QString failure_sentence(const std::exception& failure, double seconds);

}
