/*
 * Keeps several parsed documents in one robot, each under a name that is unique among them, and
 * makes one of them current at a time. A path is first turned into such a name; a known name
 * switches to the document at hand, an unknown one is parsed, and add_file then puts the current
 * document into files_. The functions at the end build a started robot with its runner and
 * services and fill it with the given files, or close it again when that fails.
 */
#include "tarvik/pdf/pdf_robot.h"
#include "tarvik/runner/multiprocess_service.h"
#include "tarvik/runner/static_runner_manager.h"

#include <algorithm>
#include <fmt/format.h>
#include <functional>

namespace tarvik {

void MultiPDFRobot::close()
{
    // The names go together with the documents, so a file that is parsed after closing counts as
    // new.
    PDFRobot::close();
    files_.clear();
}

// The last part of the path, as long as no other file has it.
std::string MultiPDFRobot::name_of(const std::filesystem::path& pdf_file) const
{
    // With a/x.pdf loaded as "x.pdf", b/x.pdf gets its absolute path as name, while a/x.pdf by any
    // other spelling of its path is "x.pdf" again. The error code keeps equivalent from throwing
    // for a file that does not exist; such a file counts as a different one.
    std::string name = pdf_file.filename().string();
    auto known = std::ranges::find(files_, name, &std::pair<std::string, DocumentPtr>::first);
    std::error_code ignored;
    if (known == files_.end() || std::filesystem::equivalent(known->second->file, pdf_file, ignored))
        return name;
    return std::filesystem::absolute(pdf_file).string();
}

void MultiPDFRobot::keep(DocumentPtr document)
{
    // Must be found before the document is in files_: afterwards the search would meet the
    // document itself and give the short name.
    std::string name = name_of(document->file);
    if (name != document->file.filename())
        logger().warning(fmt::format("Another file '{}' was already loaded, this one is called '{}'",
                                     document->file.filename().string(), name));
    files_.emplace_back(std::move(name), std::move(document));
}

void MultiPDFRobot::parse(const std::filesystem::path& pdf_file, const ParseOptions& options)
{
    std::string name = name_of(pdf_file);
    // A known name means the same file, since name_of gives the short name of another file to
    // nobody else. Of the options, only page_id matters then.
    if (!std::ranges::count(files_, name, &std::pair<std::string, DocumentPtr>::first))
        return PDFRobot::parse(pdf_file, options);
    logger().warning("File '" + name + "' was already loaded, it'll be set as current working file");
    set_pdf(name, options.page_id);
}

std::shared_ptr<MultiPDFRobot> MultiPDFRobot::add_file(const std::filesystem::path& pdf_file,
                                                       const ParseOptions& options)
{
    parse(pdf_file, options);
    // Compared by pointer: after a switch to a known file the current document is in the list
    // already and must not get a second entry.
    if (document() && !std::ranges::count(files_, document(), &std::pair<std::string, DocumentPtr>::second))
        keep(document());
    // shared_from_this needs a robot that is owned by a shared_ptr, as make_robot creates it;
    // otherwise it throws.
    return std::static_pointer_cast<MultiPDFRobot>(shared_from_this());
}

void MultiPDFRobot::add_files_to_process(const std::vector<std::filesystem::path>& pdf_files,
                                         const ParseOptions& options)
{
    // An exception from one file ends the loop, and the files before it stay loaded.
    for (std::size_t i = 0; i < pdf_files.size(); ++i) {
        logger().info(fmt::format("[{}/{}] Parsing... '{}'", i + 1, pdf_files.size(),
                                  pdf_files[i].filename().string()));
        add_file(pdf_files[i], options);
    }
    clear();
}

std::vector<std::string> MultiPDFRobot::loaded_files() const
{
    // In the order in which they were added, spelled as set_pdf expects them.
    std::vector<std::string> names;
    for (const auto& [name, document] : files_)
        names.push_back(name);
    return names;
}

void MultiPDFRobot::set_pdf(const std::string& file_name, std::optional<int> page_id)
{
    logger().debug("Set pdf-file '" + file_name + "'");
    auto file = std::ranges::find(files_, file_name, &std::pair<std::string, DocumentPtr>::first);
    // An unknown name is logged but not thrown, and the current document stays as it is.
    if (file == files_.end())
        logger().error("File '" + file_name + "' cannot be set, it has not be been parsed yet");
    else
        make_current(file->second, page_id);
}

namespace {

template <class Robot>
std::shared_ptr<Robot> make_robot(const std::string& kind, DeviceConstants type,
                                  const PDFRobotOptions& options)
{
    Logger& logger = get_logger("module.pdf.robot");
    std::string header = "*** Tarvik/" + kind + " details ***";
    logger.info(header);
    auto context = options.global_context ? options.global_context : GlobalContext::instance();
    auto streaming = MultiProcessService::instance(*context->tarvik_config())->streaming_manager();
    auto runner = std::make_shared<StaticRunnerManager>(generate_unique_robot_id(enum_text(type)), streaming);
    // Closes the block that the header opened, with a line of the same length: 31 stars for "***
    // Tarvik/PDFRobot details ***".
    logger.info(std::string(header.size(), '*'));
    auto robot = std::make_shared<Robot>(std::make_shared<PDFServiceFactory>(runner, context), options.dpi);
    // From here on the robot has to be closed by somebody, which is why the callers pass it
    // through filled at once.
    robot->start();
    return robot;
}

// Nobody could close a robot that is not handed out.
template <class Robot>
std::shared_ptr<Robot> filled(std::shared_ptr<Robot> robot, const std::function<void(Robot&)>& parse)
{
    try {
        parse(*robot);
    } catch (...) {
        robot->close();
        throw;
    }
    return robot;
}

}

std::shared_ptr<PDFRobot> create_pdf_robot(const std::optional<std::filesystem::path>& pdf_path,
                                           const PDFRobotOptions& options)
{
    // The type is spelled out because it cannot be deduced from a lambda where a std::function is
    // expected. Without a path the robot is started but has no document yet.
    return filled<PDFRobot>(make_robot<PDFRobot>("PDFRobot", DeviceConstants::PDF, options),
                            [&](PDFRobot& robot) {
                                if (pdf_path)
                                    robot.parse(*pdf_path, {.only_digital = options.only_digital});
                            });
}

std::shared_ptr<MultiPDFRobot> create_pdf_robot(const std::vector<std::filesystem::path>& pdf_paths,
                                                const PDFRobotOptions& options)
{
    return filled<MultiPDFRobot>(
        make_robot<MultiPDFRobot>("MultiPDFRobot", DeviceConstants::MULTI_PDF, options),
        [&](MultiPDFRobot& robot) {
            robot.add_files_to_process(pdf_paths, {.page_id = {}, .only_digital = options.only_digital});
        });
}

}
