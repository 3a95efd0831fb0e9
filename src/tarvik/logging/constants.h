/*
 * Holds the fixed texts of logging: keys, the note that the adapter appends to a message with a
 * picture, a time pattern for names, and the columns of three line layouts in Python's % style.
 */
#pragma once

#include <array>

namespace tarvik::logging {

inline constexpr const char* IMAGE_KEY = "image";
inline constexpr const char* DATA_KEY = "data";
inline constexpr const char* MSG_TO_ADD_IF_IMAGE = " -- image in debug folder";
inline constexpr const char* TIMESTAMP_FORMAT =
    "%Y-%m-%d_%H-%M-%S"; // in the names of image logs and error folders

inline constexpr const char* FORMATTER_SEPARATOR = " | ";
inline constexpr std::array INFO_FORMATTER_FORMATS = {"%(asctime)s", "%(robot_id)10s", "%(message)s"};
// WARNING fills the seven places of the level exactly; the eight letters of CRITICAL move the
// message by one.
inline constexpr std::array ERROR_FORMATTER_FORMATS = {"%(asctime)s", "%(robot_id)10s", "%(levelname)7s",
                                                       "%(message)s"};
inline constexpr std::array DEBUG_FORMATTER_FORMATS = {
    "%(asctime)s",    "%(step_run_id)12s", "%(robot_id)10s", "ln %(lineno)3d",
    "%(levelname)7s", "%(name)50s",        "%(message)s",
};

}
