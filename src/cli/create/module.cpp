/*
 * Ties the words typed after the program's name to the functions that do the work.
 */
#include "cli/kit/module.h"
#include "cli/create/flows.h"
#include "cli/create/project.h"

using namespace tarvik::cli;

TARVIK_COMMANDS({"create project", create_project}, {"create scenario", create_scenario},
                {"create prefect-v1-flow", create_prefect_v1_flow},
                {"create prefect-v3-flow", create_prefect_v3_flow})
