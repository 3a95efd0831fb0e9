/*
 * Describes the create command with its four subcommands and their options, as data without any
 * action. An option with a text in otherwise can be read without asking whether it was given, as
 * create_prefect_v1_flow does with master-branch. For one that is neither required nor has such a
 * text, the reading code asks first, as it does for project-root and cron.
 */
#include "cli/program/commands.h"

namespace tarvik::cli {

namespace {

// Both options may be left out; --no-pre-commit is a plain switch without a short form.
Command project()
{
    return {.name = "project",
            .help = "Create repository structure for new Tarvik project. Does nothing if the structure "
                    "already exists.",
            .options = {{.names = "-pr, --project-root",
                         .takes = Takes::FOLDER,
                         .help = "Root folder where to initialize the project. If not provided, current "
                                 "location is used."},
                        {.names = "--no-pre-commit",
                         .takes = Takes::NOTHING,
                         .help = "Do not check & install pre-commit hooks."}}};
}

// Here -sp means --story-folder, while in prefect-v1-flow it means --script-path; each subcommand
// has its own set of names.
Command scenario()
{
    return {.name = "scenario",
            .help = "Adds new story into the project.",
            .options = {{.names = "-sp, --story-folder",
                         .takes = Takes::FOLDER,
                         .help = "Path to the story folder, where source code of the story is stored.",
                         .is_required = true}}};
}

// Two branches are asked for because this flow is written twice, once for the master branch and
// once for the develop branch. The error in story_path quotes "-sp, --script-path", so the names
// must stay alike in both places.
Command prefect_v1_flow()
{
    return {
        .name = "prefect-v1-flow",
        .help = "Create Prefect 1.x flow for running Tarvik scenario.",
        .options = {
            {.names = "-sp, --script-path",
             .takes = Takes::FILE,
             .help = "Path to the scenario script (e.g. 'src/story_01/main_story_01.py').",
             .is_required = true},
            {.names = "-pp, --prefect-project",
             .help = "Name of the Prefect project, for which to create flows.",
             .is_required = true},
            {.names = "-pf, --prefect-flow", .help = "Name of the Prefect flow.", .is_required = true},
            {.names = "-pe, --prefect-env",
             .help = "Name of the Prefect-Robot environment, must be same as label in Prefect-Agent",
             .is_required = true},
            {.names = "-pr, --project-root",
             .takes = Takes::FOLDER,
             .help = "Root folder of the Tarvik project containing 'src' and 'flows' folders."},
            {.names = "-mb, --master-branch", .help = "Name of the master branch.", .otherwise = "main"},
            {.names = "-db, --develop-branch", .help = "Name of the develop branch.", .otherwise = "develop"},
        }};
}

// Only one branch here, as one file is written per call. --cron has no default: when it is
// missing, the flow gets an empty value and not some text.
Command prefect_v3_flow()
{
    return {
        .name = "prefect-v3-flow",
        .help = "Create Prefect 3.x flow for running Tarvik scenario.",
        .options = {
            {.names = "-f, --flows-folder",
             .takes = Takes::FOLDER,
             .help = "Path to the flows folder.",
             .is_required = true},
            {.names = "-s, --scenario-script",
             .takes = Takes::FILE,
             .help = "Path to the scenario script.",
             .is_required = true},
            {.names = "-n, --flow-name", .help = "Name of the flow.", .is_required = true},
            {.names = "-b, --git-branch", .help = "Name of the git branch to checkout.", .otherwise = "main"},
            {.names = "-d, --debug", .takes = Takes::NOTHING, .help = "Set tarvik debug flag to 1."},
            {.names = "-wp, --work-pool-name", .help = "Name of the work pool.", .otherwise = "tarvik-local"},
            {.names = "-wq, --work-queue-name", .help = "Name of the work queue.", .otherwise = "default"},
            {.names = "-c, --cron", .help = "Cron expression for the flow."},
        }};
}

}

// A new subcommand needs a function above and a place in this list.
Command create_commands()
{
    return {.name = "create",
            .help = "Begin a project, a scenario or a flow.",
            .commands = {project(), scenario(), prefect_v1_flow(), prefect_v3_flow()}};
}

}
