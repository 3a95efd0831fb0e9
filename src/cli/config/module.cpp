/*
 * Ties each config command, named by its full path such as "config login", to its function.
 */
#include "cli/kit/module.h"
#include "cli/config/account.h"
#include "cli/config/settings.h"

using namespace tarvik::cli;

TARVIK_COMMANDS({"config login", login}, {"config logout", logout}, {"config validate", validate},
                {"config remove", remove}, {"config print", print_settings}, {"config set", set_setting},
                {"config get", get_setting}, {"config paths", show_paths})
