/*
 * Describes the log commands as plain data and does none of their work. Each function returns a
 * Command by value, and log_commands() joins them into one tree for the parser to walk. The names
 * along the way, joined by blanks, are what run() looks a handler up by, so renaming a command
 * here means renaming its key there as well.
 */
#include "cli/program/commands.h"

namespace tarvik::cli {

namespace {

// Only --input is required, and it must be a folder that exists. The others have no default here,
// so their lists stay empty when they are not typed, and the code behind the command has to cope
// with that; this goes for --jobs too, whose default is only told in its help. The parser knows no
// kind for dates, so --since and --before reach the command without being checked as such.
Command generate()
{
    return {
        .name = "generate",
        .help = "Generates image-logs from metadata.",
        .options = {
            {.names = "-s, --since", .help = "Generates only images since this date and/or time"},
            {.names = "-b, --before", .help = "Generates only images before this date and/or time"},
            {.names = "-n, --number", .takes = Takes::INTEGER, .help = "Number of last images to generate"},
            {.names = "-i, --input",
             .takes = Takes::FOLDER,
             .help = "Input folder with metadata",
             .is_required = true},
            {.names = "-o, --output",
             .takes = Takes::NEW_FOLDER,
             .help = "Output folder for generated image-logs"},
            {.names = "-j, --jobs",
             .takes = Takes::INTEGER,
             .help = "Number of jobs to used to generate images. Default uses half of available cores"},
            {.names = "-a, --auto",
             .takes = Takes::NOTHING,
             .help =
                 "Automatically detects images-metadata folders and generate images into parents folders"},
        }};
}

// The window's default is handed on as text, just as if it had been typed. LogAnalyzer has a
// default of its own, also 15 minutes, which does not follow a change made here. A switch such as
// --force arrives as the text "true" when it is typed, and as an empty list when it is not.
Command analyze()
{
    return {
        .name = "analyze",
        .help = "Analyze logs and detect errors.",
        .options = {
            {.names = "-r, --run",
             .takes = Takes::FOLDER,
             .help = "Directory path to the run folder",
             .is_required = true},
            {.names = "-w, --window",
             .help = "Time window of logs to process before the error occurred",
             .otherwise = "00:15:00"},
            {.names = "--images",
             .takes = Takes::NOTHING,
             .help = "Generate and save images from the metadata"},
            {.names = "--video", .takes = Takes::NOTHING, .help = "Generate and save video from the images"},
            {.names = "--force", .takes = Takes::NOTHING, .help = "Force to re-run log analyzes"},
        }};
}

// Unlike that of generate, the output folder must exist beforehand, since Takes::FOLDER refuses a
// missing one where Takes::NEW_FOLDER lets it pass. "-lq" is one name of two letters: the reader
// looks up the whole word before it tries single letters, and "-l" alone is unknown. Without --fps
// the command gets no rate at all, while --batch-size falls back to the text "2000".
Command video()
{
    return {.name = "video",
            .help = "Create a video from logged metadata images.",
            .options = {
                {.names = "-i, --input",
                 .takes = Takes::FOLDER,
                 .help = "Path to the directory containing the metadata files",
                 .is_required = true},
                {.names = "-o, --output",
                 .takes = Takes::FOLDER,
                 .help = "Path to the directory where the video files will be saved",
                 .is_required = true},
                {.names = "--batch-size",
                 .takes = Takes::INTEGER,
                 .help = "Number of images to process in each batch (one batch is one video)",
                 .otherwise = "2000"},
                {.names = "--fps", .takes = Takes::INTEGER, .help = "Frames per second for the video"},
                {.names = "-lq, --low-quality",
                 .takes = Takes::NOTHING,
                 .help = "Generate low-quality videos (720p) normally 1080p"},
            }};
}

// A group: "stats" without a further word shows help, and runs nothing. The short names differ
// between its commands: -e is the end date for local but the endpoint for the two that ask
// Prefect, which is why the dates of prefect are -sd and -ed. There "-ed" is found as a whole name
// and so is not read as -e with the value "d"; for local, which lacks that name, it is read just
// so.
Command stats()
{
    // Copied into both commands that need it, so a change here reaches both.
    const Option endpoint{.names = "-e, --endpoint",
                          .help = "The Prefect GraphQL API, such as http://localhost:4200/graphql",
                          .is_required = true};
    return {
        .name = "stats",
        .help = "Commands for calculating various statistics about scenarios",
        .commands = {
            {.name = "local",
             .help = "Calculates statistics from local logs.",
             .options = {{.names = "-s, --start-date",
                          .help = "Calculates statistics from this date, 31-01-2026"},
                         {.names = "-e, --end-date", .help = "Calculates statistics until this date"},
                         {.names = "-i, --input",
                          .takes = Takes::FOLDER,
                          .help = "Input folder with stats-logs",
                          .is_required = true},
                         {.names = "-o, --output",
                          .takes = Takes::NEW_FOLDER,
                          .help = "Output folder for saving .txt file containing created stats",
                          .is_required = true},
                         {.names = "-n, --name",
                          .help = "Name of the py-script to calculate statistics for, if not provided, "
                                  "calculates for all scripts"},
                         {.names = "-m, --monthly",
                          .takes = Takes::NOTHING,
                          .help = "Shows statistics for each month"}}},
            {.name = "prefect",
             .help = "Calculates statistics from Prefect logs.",
             .options = {endpoint,
                         {.names = "-sd, --start-date",
                          .help = "Calculates statistics from this date, 31-01-2026",
                          .is_required = true},
                         {.names = "-ed, --end-date",
                          .help = "Calculates statistics until this date (inclusive)",
                          .is_required = true},
                         {.names = "-m, --monthly",
                          .takes = Takes::NOTHING,
                          .help =
                              "Shows statistics for each month, if not provided, shows all data together"},
                         {.names = "-o, --output",
                          .takes = Takes::NEW_FOLDER,
                          .help = "Output folder for saving Excel file containing raw data",
                          .is_required = true}}},
            {.name = "prefect-ping",
             .help = "Hello world request to test Prefect GraphQL API.",
             .options = {endpoint}},
        }};
}

}

// The one function here that other files can call. A new log command has to be added to this list,
// or the parser will not find it.
Command log_commands()
{
    return {.name = "log",
            .help = "Log commands for generating and analyzing Tarvik logs",
            .commands = {generate(), analyze(), video(), stats()}};
}

}
