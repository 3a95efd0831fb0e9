/*
 * Describes the reader commands as data: names, help texts and options. Nothing here runs them;
 * reader/module.cpp ties a function to each full name, such as "reader extract", so a command
 * renamed here must be renamed there too. The same holds for options, whose values those functions
 * ask for by the long name without its dashes.
 */
#include "cli/program/commands.h"

namespace tarvik::cli {

// Builds the whole tree anew on each call. Designated initialisers must follow the order in which
// the members are declared, and members left out keep their defaults.
Command reader_commands()
{
    // Copied into both extract and stats. It is not marked as required, since load_config takes an
    // empty path as no configuration. The read command lacks it and so shows every column.
    const Option config{.names = "-c, --config", .takes = Takes::FILE, .help = "Configuration file"};
    return {
        .name = "reader",
        .help = "Tarvik Reader commands for extracting data and calculating accuracy",
        .commands = {
            {.name = "extract",
             .help = "Extracts data from provided PDFs, using Invoice Reader.",
             .options = {{.names = "-i, --input",
                          .takes = Takes::FOLDER,
                          .help = "Folder with PDF files to process",
                          .is_required = true,
                          .is_repeatable = true},
                         {.names = "-o, --output",
                          .takes = Takes::FOLDER,
                          .help = "Output folder to store exported data",
                          .is_required = true},
                         config}},
            {.name = "read",
             .help = "Extracts data from one PDF file, using Invoice Reader.",
             .options = {{.names = "-i, --input",
                          .takes = Takes::FILE,
                          .help = "Path to PDF file",
                          .is_required = true}}},
            {.name = "stats",
             .help = "Calculates Reader's accuracy.",
             .options = {{.names = "-i, --input",
                          .takes = Takes::FILE_OR_FOLDER,
                          .help = "Folder with PDF files to parse them or CSV file with already parsed data",
                          .is_required = true,
                          .is_repeatable = true},
                         {.names = "-gt, --ground-truth",
                          .takes = Takes::FILE,
                          .help = "CSV file with ground-truth values",
                          .is_required = true},
                         {.names = "-o, --output",
                          .takes = Takes::FOLDER,
                          .help = "Output folder where final reports are saved",
                          .is_required = true},
                         config}},
        }};
}

}
