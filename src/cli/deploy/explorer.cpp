/*
 * Shows the logs of runs in a web application, served from here or from a container. A page names
 * its buttons, inputs and results; a button calls the action of the same name, which finds the
 * run's folder from the inputs and puts results back under the names the page knows. Videos and
 * archives are written into the log folders themselves, so a later request finds them there
 * instead of making them again.
 */
#include "cli/deploy/explorer.h"

#include "cli/deploy/compose.h"
#include "cli/deploy/run_lookup.h"
#include "cli/log/error_analysis.h"
#include "cli/log/pictures.h"
#include "cli/web/application.h"
#include "tarvik/base/files.h"
#include "tarvik/base/version.h"
#include "tarvik/constants/run_folder.h"
#include "tarvik/logging/zip_archive.h"
#include "tarvik/record/json.h"
#include "tarvik/run/step_run.h"

#include <algorithm>
#include <fmt/format.h>

namespace tarvik::cli {

namespace {

using std::filesystem::path;
using web::Request;

// The actions hold a pointer to this object, so it must live as long as the application is served.
// Its fields never change after construction; what requests share beyond them is on disk.
class Explorer
{
public:
    // canonical throws for a folder that doesn't exist and resolves links, which gives the later
    // is_inside checks a fixed path to start from.
    Explorer(path log_folder, bool has_projects)
        : log_folder_(std::filesystem::canonical(log_folder)),
          projects_(has_projects ? list_projects(log_folder_) : std::vector<std::string>())
    {
    }

    // The names tie the parts together: a button's name is a key in the actions, its list holds
    // the inputs the handler reads, and results are set under the names of the result elements. A
    // name changed in one place must change in the others.
    web::Application application() const
    {
        using namespace web;
        const std::vector<std::string> run{"project", "run"};
        // Puts the inputs that find a run in front of further ones: with({"high_quality"}) gives
        // project, run, high_quality.
        auto with = [&](std::vector<std::string> more) {
            more.insert(more.begin(), run.begin(), run.end());
            return more;
        };
        return {
            .title = "Tarvik Logs Explorer",
            .page = {row({text_box("run", "Scenario Run ID (or Folder Name)",
                                   "feff57b6-3761-4206-be54-c6d9bd45b990"),
                          drop_down("project", "Select project, for which logs should be displayed",
                                    projects_, projects_.size() > 1)}),
                     tab("Logs Folder", {button("list_runs", "Show logs", {"project"}),
                                         result_table("runs", "List of available runs")}),
                     tab("Run Overview", {row({panel(2, {button("load_run", "Load Logs", run),
                                                         result_text("content", "Folder content", 4),
                                                         result_files("files", "Download Files"),
                                                         button("make_videos", "Generate Video(s)",
                                                                with({"high_quality"}), false),
                                                         check_box("high_quality", "High Quality (Full HD)"),
                                                         result_files("videos", "Download Video(s)")}),
                                               column(3, {result_text("steps", "Steps Tree")}),
                                               column(3, {result_json("metrics", "Metrics")})}),
                                          panel(1, {markdown("report")})}),
                     tab("Error Analysis",
                         {panel(1, {button("analyse", "Analyse Logs", with({"force", "video", "metadata"})),
                                    check_box("force", "Force re-analysis"),
                                    check_box("video", "Include low-quality video"),
                                    check_box("metadata", "Include metadata")}),
                          result_files("archives", "Download ZIP files")})},
            .actions = {{"list_runs", [this](Request& request) { list_runs(request); }},
                        {"load_run", [this](Request& request) { load_run(request); }},
                        {"make_videos", [this](Request& request) { make_videos(request); }},
                        {"analyse", [this](Request& request) { analyse(request); }}},
        };
    }

private:
    // Looks up the run for load_run, make_videos and analyse, so they agree on which folder the
    // same inputs mean.
    path run_folder(const Request& request) const
    {
        return find_run_folder(log_folder_, request.text("run"), request.text("project"));
    }

    void list_runs(Request& request) const
    {
        const path folder = base_folder(log_folder_, request.text("project"));
        if (!std::filesystem::is_directory(folder))
            throw web::UserError("Logs folder '" + folder.string() + "' is not available");
        std::vector<path> candidates = list_run_folders(folder, "");
        std::ranges::sort(candidates, std::greater()); // the newest first
        ValueList rows;
        for (const path& candidate : candidates) {
            // Leaves out plain files, and folders that lie outside the logs folder.
            if (!std::filesystem::is_directory(candidate) || !is_inside(candidate, log_folder_))
                continue;
            // Passes one candidate at a time, so that each row can name the folder its run came
            // from.
            for (const LogRunFolder& run : filter_run_folders({}, {}, {}, {candidate}))
                rows.push_back(ValueList{run.run_id, format_time(run.date, "%Y-%m-%d %H:%M:%S %z"),
                                         run.script_name, candidate.filename().string()});
        }
        // The table is set even without rows, which clears what an earlier request showed.
        if (rows.empty())
            request.notice("No logs found");
        request.set_table("runs", {"Run ID", "Date", "Script Name", "Folder Name"}, std::move(rows));
    }

    void load_run(Request& request) const
    {
        const path run = run_folder(request);
        std::vector<path> entries, files;
        for (const auto& entry : std::filesystem::directory_iterator(run))
            entries.push_back(entry.path());
        // A directory is read in no particular order; sorting makes the listing the same each
        // time.
        std::ranges::sort(entries);
        std::string content;
        for (const path& entry : entries) {
            const bool is_folder = std::filesystem::is_directory(entry);
            content += (is_folder ? "📁 " : "📄 ") + entry.filename().string() + (is_folder ? "/\n" : "\n");
            // An entry that leads out of the logs folder is still listed by name, with a notice,
            // but isn't offered for download.
            if (!is_inside(entry, log_folder_))
                request.notice("'" + entry.filename().string() + "' is a link out of the logs folder");
            else if (!is_folder)
                files.push_back(entry);
        }
        // Steps and metrics lie outside the run's folder, in one found through the project's base
        // folder and the name of the run's folder.
        const path stats =
            get_stats_run_folder(base_folder(log_folder_, request.text("project")), run.filename().string());
        const path steps = get_stats_run_steps_file(stats), metrics = get_stats_run_metrics_file(stats);
        request.set_files("files", files);
        request.set("content", content);
        // Asks for existence first, then applies the same rule as for the downloads.
        auto is_there = [this](const path& file) {
            return std::filesystem::exists(file) && is_inside(file, log_folder_);
        };
        // Not every run has steps or metrics, so each has a stand-by text. That for the metrics is
        // wrapped in an object, because its element shows JSON.
        request.set("steps", is_there(steps) ? from_json<StepRun>(read_file(steps)).tree()
                                             : "No steps found in the run.");
        request.set("metrics", is_there(metrics)
                                   ? parse_json(read_file(metrics))
                                   : Value(ValueMap{{"result", "No metrics found in the run."}}));
        request.set("report", "# Markdown Report\nIn future version");
        // Removes the videos of a run loaded before, which would otherwise stand beside this one's
        // logs.
        request.set_files("videos", {});
    }

    // Videos already there are offered again, whatever quality is asked for now; new ones are made
    // when there are none.
    void make_videos(Request& request) const
    {
        const path run = run_folder(request), videos = run / VIDEO_FOLDER;
        // Stands before the first write into the run's folder.
        check_links(run, log_folder_);
        std::filesystem::create_directory(videos.parent_path());
        std::vector<path> files;
        // Passes over the .unfinished folder, whose name has no extension as its dot comes first.
        for (const auto& entry : std::filesystem::directory_iterator(videos))
            if (entry.path().extension() == ".mp4")
                files.push_back(entry.path());
        std::ranges::sort(files);
        if (files.empty())
            files = generate_videos(request, metadata_folder_of(run), videos);
        request.set_files("videos", files);
    }

    // Where nobody takes a half-made one for whole.
    static std::vector<path> generate_videos(Request& request, const path& metadata, const path& videos)
    {
        // Counting beforehand spares the work where there is no metadata and tells the user how
        // much to expect.
        const std::size_t count = std::filesystem::is_directory(metadata) ? metadata_in(metadata).size() : 0;
        if (count == 0) {
            request.notice("No metadata files found to generate video.");
            return {};
        }
        request.notice(fmt::format("Found {} metadata json-files, this may take a while.", count));
        std::vector<path> files;
        try {
            // Lies inside the target folder, so moving a finished video is a rename and not a
            // copy. What a broken-off attempt left is removed first.
            const path unfinished = videos / ".unfinished";
            std::filesystem::remove_all(unfinished);
            std::filesystem::create_directory(unfinished);
            const bool is_low = !request.flag("high_quality");
            for (const path& file : generate_video(metadata, unfinished, {.is_low_quality = is_low})) {
                // The new path is stored first and then serves as the target of the rename; the
                // list thus holds final places, not those in .unfinished.
                files.push_back(videos / file.filename());
                std::filesystem::rename(file, files.back());
            }
            std::filesystem::remove_all(unfinished);
        } catch (const std::exception& error) {
            // Turned into a UserError, the kind this class uses for messages meant for the user.
            throw web::UserError(std::string("Error during video generation: ") + error.what());
        }
        return files;
    }

    // The analyzer gives back a folder for each error, and each is offered as a ZIP file next to
    // it. One archive that already exists is enough for the notice about forcing.
    void analyse(Request& request) const
    {
        const path run = run_folder(request);
        check_links(run, log_folder_);
        const LogAnalyzer analyzer{.save_metadata = request.flag("metadata"),
                                   .save_video = request.flag("video"),
                                   .is_low_quality = true,
                                   .is_forced = request.flag("force")};
        std::vector<path> archives;
        try {
            bool was_done = false;
            for (const path& error : analyzer.process(run)) {
                // The ending is appended rather than replaced, so a dot in a folder's name does no
                // harm: err.1 becomes err.1.zip.
                archives.push_back(error.string() + ".zip");
                // Relies on compress_folder writing to this very path.
                if (std::filesystem::exists(archives.back()))
                    was_done = true;
                else
                    logging::compress_folder(error);
            }
            if (was_done)
                request.notice(
                    "Analysis was already done, if you want to run it again with different settings, please "
                    "check the 'Force re-analysis' checkbox");
        } catch (const std::exception& error) {
            throw web::UserError(std::string("Error during analysis: ") + error.what());
        }
        if (archives.empty())
            request.notice("No errors found");
        std::ranges::sort(archives);
        request.set_files("archives", archives);
    }

    // Must stay declared before projects_, which is initialised from it.
    const path log_folder_;
    // Empty unless the logs are split into sub-folders by project.
    const std::vector<std::string> projects_;
};

}

void start_explorer(const Arguments& arguments)
{
    const path folder = validate_deploy_directory(arguments.path("work-dir"));
    // The logs path is made absolute because Compose runs in the working folder, where a relative
    // one would mean another place. A missing logs folder throws here, before a compose file is
    // copied or a container started.
    const DotEnv settings{{"VERSION", VERSION},
                          {"TARVIK_LOGS_FOLDER", std::filesystem::canonical(arguments.path("logs")).string()},
                          {"TARVIK_EXPLORER_PORT", arguments.text("port")}};
    ComposeProject(setup_compose_file(folder, "explorer"), {}, settings).run(arguments.flag("detach"));
}

void stop_explorer(const Arguments& arguments)
{
    // An empty folder leaves a bare file name, which is looked up in the current folder without a
    // question.
    ComposeProject::stop(arguments.path("work-dir"), "explorer", {},
                         "No Explorer docker-compose file found. Cannot stop it.");
}

void run_explorer_here(const Arguments& arguments)
{
    // A local object is enough, as serving happens within this function while the explorer is
    // still alive.
    const Explorer explorer(arguments.path("logs"), arguments.flag("sub-logs"));
    web::serve(explorer.application(), arguments.text("host"), *arguments.integer("port"));
}

}
