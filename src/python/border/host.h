#pragma once

namespace tarvik::python {

// Makes the runtime ask the interpreter for what only it knows; see tarvik/_host.py.
void install_host();

}
