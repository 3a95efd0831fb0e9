#pragma once

#include "editor/core/values/parameter_value.h"

// Values of several fields that few blocks have.
namespace tarvik::editor {

// From where a block takes the text that it gives to the AI service.
Parameter text_source_parameter(std::string name, std::string label);
// "screen", "file", "clipboard" or "text"
std::string text_source_method(const ParameterValue& source);

// By whom a report is sent.
Parameter report_delivery_parameter(std::string name, std::string label);

namespace values {

const ValueType& screen_source();
const ValueType& file_source();
const ValueType& clipboard_source();
const ValueType& variable_source();

const ValueType& cloud_delivery();
const ValueType& account_delivery(); // an e-mail account of the vault

// How a command is typed into the Run dialog of Windows.
const ValueType& windows_run_options();

}

}
