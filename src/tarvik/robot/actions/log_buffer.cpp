#include "tarvik/robot/actions/log_buffer.h"

#include "tarvik/logging/context.h"
#include "tarvik/logging/handlers.h"
#include "tarvik/logging/image.h"

#include <algorithm>
#include <fmt/format.h>
#include <ranges>

namespace tarvik {

namespace {

using Files = std::optional<std::vector<std::filesystem::path>>;
using ImageBuffer = logging::LogBuffer<logging::NamedImage>;

void check_number(std::optional<int> number, const Files& files)
{
    if (number && *number <= 0 && (!files || files->empty()))
        throw ValueError(
            "Number of images to emit must be None or positive number, or files must be present");
}

// The log's newest pictures; null, with the reason in the log, when there is nothing to emit.
std::shared_ptr<logging::ImageBufferHandler> filled_buffer(ServiceFactory& services,
                                                           const TarvikLoggerAdapter& logger)
{
    if (!services.tarvik_config()->logger.buffer.image_enabled) {
        logger.warning("Logging image buffer is disabled, to use it enable it in a config-file.");
        return {};
    }
    auto context = services.global_context()->logging_context();
    auto handler = context ? context->image_buffer_handler() : nullptr;
    if (!handler) {
        logger.error("No ImageHandler was found. You need to initialize tarvik-logging before using this "
                     "command.");
        return {};
    }
    if (handler->buffer.entries().empty()) {
        logger.info("Buffer is empty, no images to process.");
        return {};
    }
    return handler;
}

// Newest first.
std::vector<logging::NamedImage> newest(const ImageBuffer& buffer, std::optional<int> requested,
                                        const TarvikLoggerAdapter& logger)
{
    const int capacity = static_cast<int>(buffer.capacity());
    if (requested > capacity)
        logger.warning(fmt::format(
            "Emitting only {} images, as image_buffer_size={} is smaller, then number_of_images={} to emit. "
            "You can edit image-buffer size in config-file.",
            capacity, capacity, *requested));
    std::vector<logging::NamedImage> images = buffer.entries();
    std::ranges::reverse(images);
    const int number = requested.value_or(0);
    if (number != 0 && number < static_cast<int>(images.size()))
        images.resize(static_cast<std::size_t>(std::max(number, 0)));
    return images;
}

template <class Snapshot, class Action>
std::shared_ptr<Snapshot> emit(const Action& action, std::optional<int> number, std::string_view extension,
                               const TarvikLoggerAdapter& logger, ServiceFactory& services)
{
    auto handler = filled_buffer(services, logger);
    if (!handler)
        return {};
    std::vector<logging::NamedImage> images = newest(handler->buffer, number, logger);
    auto snapshot = std::make_shared<Snapshot>(
        fmt::format("snapshot_{}.{}", services.upload_counter()->count(), extension),
        LogUploadClient(*services.tarvik_config()));
    for (const auto& [name, image] : images)
        snapshot->add_image(image->processed_image(), name);
    for (const std::filesystem::path& file : action.include_files.value_or(Files::value_type()))
        snapshot->add_file(file);
    handler->buffer.clear();

    if (action.upload)
        snapshot->upload();
    if (action.save_locally)
        snapshot->save_locally(services.global_context()->script_run_log_folder());
    return snapshot;
}

}

void EmitImageLoggerBuffer::check() const
{
    check_number(number_of_images_to_emit, include_files);
}

std::shared_ptr<ZipSnapshot> EmitImageLoggerBuffer::execute(ServiceFactory& services) const
{
    logger().info("-> Emit image logger buffer");
    return emit<ZipSnapshot>(*this, number_of_images_to_emit, "zip", logger(), services);
}

void CreateGif::check() const
{
    check_number(number_of_images, include_files);
}

std::shared_ptr<GifSnapshot> CreateGif::execute(ServiceFactory& services) const
{
    logger().info("-> Create gif from buffer");
    return emit<GifSnapshot>(*this, number_of_images, "gif", logger(), services);
}

TARVIK_PLAIN_RECORD(EmitImageLoggerBuffer, number_of_images_to_emit, save_locally, upload, include_files)
// Without include_files, which only the end of a run gives.
const RecordType& CreateGif::record_type()
{
    static const RecordType type =
        RecordBuilder<CreateGif>("CreateGif")
            .fields(TARVIK_MEMBERS(CreateGif, number_of_images, save_locally, upload));
    return type;
}

}
