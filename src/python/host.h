#pragma once

namespace tarvik::python {

// Answers the runtime's questions about the process from the interpreter.
void install_host();

}
