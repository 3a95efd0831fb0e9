#include "editor/core/settings/editor_runtime.h"

#include "editor/core/settings/storage.h"
#include "tarvik/config/load.h"

namespace tarvik::editor {

TarvikConfig runtime_config(const std::filesystem::path& file)
{
    TarvikConfig config = load_default_config({}, file);
    config.logger.logging_levels["tarvik.core.services.ImageCollectorProxy"] = "INFO";
    config.logger.max_number_of_logs = 4;
    config.logger.generate_images.enabled = false;
    config.logger.log_folder = storage().logs;
    config.streaming.enabled = false;
    config.cache.folder = config.credentials.token_folder = storage().cache;
    config.vision_server.user_agent_env = "editor";
    config.vision_server.user_agent_version = VERSION;
    return config;
}

}
