#pragma once

#include "tarvik/record/enumeration.h"

#include <string_view>

namespace tarvik {

#define TARVIK_DEVICES(X)                                                                                    \
    X(RDP, "rdp")                                                                                            \
    X(DESKTOP, "desktop")                                                                                    \
    X(WEB, "web")                                                                                            \
    X(REMOTE_WEB, "remote-web")                                                                              \
    X(STATIC, "static")                                                                                      \
    X(PDF, "pdf")                                                                                            \
    X(MULTI_PDF, "multi-pdf")                                                                                \
    X(PROXY, "proxy")
// The types of devices, and so of robots.
TARVIK_ENUMERATION(DeviceConstants, TARVIK_DEVICES)

struct HDF5CacheServiceConstants
{
    static constexpr std::string_view CACHE_VERSION_KEY = "__CACHE_VERSION__";
    static constexpr std::string_view CACHE_VERSION_VALUE = "v12"; // also a part of the file's name
    static constexpr std::string_view GROUP_LIFETIME_KEY = "group-lifetime";
    static constexpr int GROUP_LIFETIME_MAX = 1000;
    static constexpr std::string_view REPACK_LIFETIME_KEY = "repack-lifetime";
    static constexpr int REPACK_LIFETIME_MAX = 100;
    static constexpr std::string_view DATASET_BOX_DATA = "box_data";
    static constexpr std::string_view SEPARATOR = ";";
    static constexpr std::string_view IMAGE_BOX_SEPARATOR = "||";
};

struct DesktopDeviceConstants
{
    static constexpr int DEFAULT_MONITOR = 1;
    static constexpr int DEFAULT_WIDTH = 1920;
    static constexpr int DEFAULT_HEIGHT = 1080;
    static constexpr double DEFAULT_MOUSE_SPEED = 0.1;   // seconds for one movement
    static constexpr double DEFAULT_TYPING_SPEED = 0.05; // seconds between two characters
};

struct RDPDeviceConstants
{
    static constexpr int DEFAULT_WIDTH = 1920;
    static constexpr int DEFAULT_HEIGHT = 1080;
    static constexpr int DEFAULT_BITRATE = 24; // colour depth in bits per pixel
    static constexpr double TIME_TO_FOCUS_CHANGE = 0.1;
    static constexpr std::string_view LOGGER = "freerdp"; // its level is that of FreeRDP's own log
};

struct RunnerServiceConstants
{
    static constexpr int TIMEOUT_FOR_SUBPROCESS = 90;       // seconds for the child to stop
    static constexpr int TIMEOUT_FOR_SUBPROCESS_INIT = 180; // seconds for it to start
    static constexpr int MAX_CALL_TRIES = 3;
};

struct MappingServiceConstants
{
    static constexpr double MAPPING_DISTANCE_THRESHOLD = 0.02;
    static constexpr double ALTERNATIVE_INPUT_DIST_THRESHOLD = 0.15;
};

}
