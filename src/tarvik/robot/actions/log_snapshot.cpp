#include "tarvik/robot/actions/log_snapshot.h"

#include "tarvik/base/date_time.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/base/text.h"
#include "tarvik/base/type_name.h"
#include "tarvik/constants/environment.h"
#include "tarvik/image/animation.h"
#include "tarvik/image/encoding.h"
#include "tarvik/image/image_file.h"
#include "tarvik/logging/console_protocol.h"
#include "tarvik/logging/zip_archive.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>

namespace tarvik {

namespace fs = std::filesystem;

BaseSnapshot::BaseSnapshot(std::string filename, LogUploadClient server)
    : filename_(std::move(filename)), server_(std::move(server))
{
}

BaseSnapshot::~BaseSnapshot()
{
    close();
}

void BaseSnapshot::close()
{
    folder_.close();
}

TarvikLoggerAdapter BaseSnapshot::logger() const
{
    return get_logger_advanced("core.logging." + type_name(typeid(*this)));
}

const fs::path& BaseSnapshot::snapshot_file()
{
    if (output_.empty()) {
        fs::path path = root_path() / filename_;
        write_output(path);
        output_ = path;
    }
    return output_;
}

void BaseSnapshot::upload()
{
    if (is_uploaded_)
        return logger().error("File was already uploaded.");
    logger().info("-> Uploading files...");
    try {
        std::optional<std::string> link = server_.upload(snapshot_file());
        is_uploaded_ = true;
        if (link)
            tell_link(*link);
    } catch (const std::exception& error) {
        logger().exception("Upload failed with exception", error);
    }
}

void BaseSnapshot::save_locally(const fs::path& output_dir)
{
    if (is_saved_)
        return logger().error("File was already saved locally.");
    write_file(output_dir / filename_, read_file(snapshot_file()));
    is_saved_ = true;
}

ZipSnapshot& ZipSnapshot::add_file(const fs::path& file)
{
    if (!fs::is_regular_file(file))
        throw FileNotFoundError("Cannot add '" + file.string() + "' to the archive: there is no such file.");
    entries_.push_back({free_name(file.filename().string()), file});
    return *this;
}

ZipSnapshot& ZipSnapshot::add_image(const cv::Mat& image, const std::string& name)
{
    std::string base = name.substr(name.find_last_of("/\\") + 1);
    if (base.empty())
        base = format_time(DateTime::now_local(), "%Y-%m-%d_%H-%M-%S-%f.png");
    if (!base.ends_with(".png"))
        base += ".png";
    base = free_name(base);

    std::vector<std::uint8_t> png = encode_png(image);
    fs::path file = root_path() / "images" / base;
    create_private_folder(file.parent_path());
    write_file(file, {reinterpret_cast<const char*>(png.data()), png.size()}, FileAccess::owner_only,
               FileSync::later);
    entries_.push_back({base, file});
    return *this;
}

std::string ZipSnapshot::free_name(const std::string& name) const
{
    const fs::path path = name;
    std::string free = name;
    for (int n = 1; std::ranges::count(entries_, free, &Entry::name) > 0; ++n)
        free = fmt::format("{}_{}{}", path.stem().string(), n, path.extension().string());
    return free;
}

void ZipSnapshot::write_output(const fs::path& path)
{
    logging::ZipArchive archive(path);
    for (const Entry& entry : entries_)
        archive.add(entry.file, entry.name, logging::ZipArchive::Method::store);
    archive.finish();
}

void ZipSnapshot::tell_link(const std::string& link)
{
    if (runtime_environment().in_prefect)
        log_prefect_markdown_text(fmt::format("[{}]({})", link, link));
    logger().info("Download images at " + link);
}

GifSnapshot& GifSnapshot::add_file(const fs::path& file)
{
    constexpr std::array PICTURES{".png", ".jpg", ".jpeg", ".tiff", ".bmp", ".dib"};
    if (std::ranges::count(PICTURES, ascii_lower(file.extension().string())) == 0)
        throw ValueError("Cannot add regular file to gif, only images are allowed.");
    cv::Mat image = load_image(file);
    if (image.empty())
        throw ValueError("Cannot read the picture '" + file.string() + "'.");
    return add_image(image);
}

GifSnapshot& GifSnapshot::add_image(const cv::Mat& image, const std::string&)
{
    frames_.push_back(image);
    return *this;
}

void GifSnapshot::write_output(const fs::path& path)
{
    if (frames_.empty())
        throw ValueError("Not enough images to create GIF.");
    create_and_save_gif(path, frames_, 1);
}

void GifSnapshot::tell_link(const std::string& link)
{
    if (runtime_environment().in_prefect)
        log_prefect_markdown_text(fmt::format(
            "![Image not available, please login at {} and reload this page]({})", server(), link));
    logger().info("View image at " + link);
}

}
