#pragma once

#include "cli/kit/arguments.h"

// The commands that show and change settings.
namespace tarvik::cli {

void print_settings(const Arguments& arguments);
void set_setting(const Arguments& arguments);
void get_setting(const Arguments& arguments);
void show_paths(const Arguments& arguments);

}
