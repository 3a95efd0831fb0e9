/*
 * Brings the log calls of a robot into one private log(), which completes the record and hands it
 * to the Logger. The methods for the levels only choose the level; they pass on the caller's
 * source location, so that the record names the line that logged and not one in here. Pictures can
 * be held back for one thread with WithoutLogImages, which that last step looks at.
 */
#include "tarvik/logging/adapter.h"

#include "tarvik/geometry/hidden_texts.h"
#include "tarvik/logging/constants.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/shown_secrets.h"

namespace tarvik {

namespace {

// A count and not a flag, so that guards can be nested: with two alive it is 2, and when the inner
// one ends it is 1 and pictures stay out.
thread_local int without_images = 0;

}

// An empty screen leaves the pointer null, so the record gets neither a picture nor the note about
// one.
LogImage::LogImage(const Screen& screen)
    : image_(screen.empty() ? nullptr : std::make_shared<const logging::Image>(screen))
{
}

LogImage::LogImage(const logging::Image& image) : image_(std::make_shared<const logging::Image>(image)) {}

TarvikLoggerAdapter& TarvikLoggerAdapter::attach_robot_id(std::string robot_id)
{
    robot_id_ = std::move(robot_id);
    return *this;
}

void TarvikLoggerAdapter::log(int level, std::string message, const LogExtras& with, Where where) const
{
    if (is_enabled_for(level))
        log({.level = level, .message = std::move(message), .where = where}, with);
}

void TarvikLoggerAdapter::debug(std::string message, const LogExtras& with, Where where) const
{
    log(log_level::DEBUG, std::move(message), with, where);
}

void TarvikLoggerAdapter::info(std::string message, const LogExtras& with, Where where) const
{
    log(log_level::INFO, std::move(message), with, where);
}

void TarvikLoggerAdapter::warning(std::string message, const LogExtras& with, Where where) const
{
    log(log_level::WARNING, std::move(message), with, where);
}

void TarvikLoggerAdapter::error(std::string message, const LogExtras& with, Where where) const
{
    log(log_level::ERROR, std::move(message), with, where);
}

void TarvikLoggerAdapter::critical(std::string message, const LogExtras& with, Where where) const
{
    log(log_level::CRITICAL, std::move(message), with, where);
}

void TarvikLoggerAdapter::exception(std::string message, const std::exception& thrown, const LogExtras& with,
                                    Where where) const
{
    // Asked before the text of the exception is made, which is wasted work for a record that
    // nobody takes.
    if (is_enabled_for(log_level::ERROR))
        log({.level = log_level::ERROR,
             .message = std::move(message),
             .where = where,
             .exception_text = exception_text(thrown)},
            with);
}

void TarvikLoggerAdapter::log(LogRecord record, const LogExtras& with) const
{
    record.robot_id = robot_id_;
    if (with.image.shared() && without_images == 0) {
        record.image = with.image.shared();
        record.message += logging::MSG_TO_ADD_IF_IMAGE;
    }
    if (!with.data.empty()) {
        // Does not depend on without_images: the data is written even while the picture is held
        // back.
        const Screen shown = with.image.shared() ? with.image.shared()->screen() : Screen();
        const HiddenTexts secrets(logging::secret_places(shown));
        record.message += "\n" + with.data.text();
    }
    logger_->log(std::move(record));
}

WithoutLogImages::WithoutLogImages()
{
    ++without_images;
}
WithoutLogImages::~WithoutLogImages()
{
    --without_images;
}

TarvikLoggerAdapter get_logger_advanced(std::string_view name, std::string robot_id)
{
    return {get_logger(name), std::move(robot_id)};
}

}
