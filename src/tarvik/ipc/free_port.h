#pragma once

namespace tarvik {

// A port of this machine on which nobody listens now.
int free_port();

}
