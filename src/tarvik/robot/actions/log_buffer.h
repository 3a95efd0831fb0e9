#pragma once

#include "tarvik/robot/action.h"
#include "tarvik/robot/actions/log_snapshot.h"
#include "tarvik/robot/arguments.h"

namespace tarvik {

TARVIK_OPAQUE_CODEC(std::shared_ptr<ZipSnapshot>, "an archive of pictures");
TARVIK_OPAQUE_CODEC(std::shared_ptr<GifSnapshot>, "an animated picture");

// Both put the newest pictures of the log into a file, the newest one first, and empty the buffer of
// pictures. They give nothing when it holds none. With files, a negative number means no picture at all.
struct EmitImageLoggerBuffer : BaseRobotAction<EmitImageLoggerBuffer, "core.logging">
{
    std::optional<int> number_of_images_to_emit; // nothing = all
    bool save_locally = false;                   // in the run's log folder
    bool upload = false;
    std::optional<std::vector<std::filesystem::path>> include_files;

    void check() const;
    std::shared_ptr<ZipSnapshot> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

struct CreateGif : BaseRobotAction<CreateGif, "core.logging">
{
    std::optional<int> number_of_images;
    bool save_locally = false;
    bool upload = false;
    std::optional<std::vector<std::filesystem::path>> include_files; // pictures; no argument of robots

    void check() const;
    std::shared_ptr<GifSnapshot> execute(ServiceFactory& services) const;
    static const RecordType& record_type();
};

}
