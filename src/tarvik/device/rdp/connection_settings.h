#pragma once

#include <freerdp/settings.h>
#include <string>
#include <vector>

namespace tarvik {

// Reads options of FreeRDP's command line into its settings. ValueError names an option that it does not
// know, without the value; FileNotFoundError a connection file or shared folder that is not there.
void apply_options(rdpSettings& settings, const std::vector<std::string>& options);

// Whether texts may be typed as Unicode, where the server takes it.
bool wants_unicode(const std::vector<std::string>& options);

}
