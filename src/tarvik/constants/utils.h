#pragma once

#include <string_view>

namespace tarvik {

struct SemanticDistanceJaroWinklerConstants
{
    static constexpr double ACCEPT_THRESHOLD = 0.925; // where the user sets no other
    static constexpr double SCALING_FACTOR = 0.1;
};

// The messages that a run writes to the console for the program that started it.
struct LoggingConstants
{
    static constexpr std::string_view MSG_PREFIX = "[TRV-MSG]";
    static constexpr std::string_view MSG_SUFFIX = "[/TRV-MSG]";
    static constexpr std::string_view LOG_KEY = "log";
    static constexpr std::string_view MARKDOWN_KEY = "artifact"; // Markdown for the run's page
};

struct SerializationConstants
{
    // The keys of boxes in old files.
    struct BBox
    {
        static constexpr std::string_view identifier = "##BoundBox##";
        static constexpr std::string_view group = "box";
        static constexpr std::string_view xmin = "xmin";
        static constexpr std::string_view xmax = "xmax";
        static constexpr std::string_view ymin = "ymin";
        static constexpr std::string_view ymax = "ymax";
        static constexpr std::string_view label = "label";
        static constexpr std::string_view score = "score";
        static constexpr std::string_view extra = "extra";
    };
};

// Stands before a pattern whose search must keep Unicode letters.
inline constexpr std::string_view REGEX_FORCE_UNICODE_FLAG = "(??UNICODE)";

}
