#pragma once

namespace tarvik::logging {

constexpr const char* IMAGE_KEY = "image";
constexpr const char* DATA_KEY = "data";
constexpr const char* MSG_TO_ADD_IF_IMAGE = " -- image in debug folder";
constexpr const char* TIMESTAMP_FORMAT = "%Y-%m-%d_%H-%M-%S"; // in the names of image logs and error folders
constexpr const char* FORMATTER_SEPARATOR = " | ";

}
