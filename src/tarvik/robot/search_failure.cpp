/*
 * Logs a failed search in steps of growing detail: first the failure with its screen, then a hint
 * about windows in the way, then the nearest texts.
 */
#include "tarvik/robot/search_failure.h"

#include "tarvik/constants/beside_editor.h"
#include "tarvik/lookup/search_hints.h"
#include "tarvik/recognition/recognition_service.h"

#include <cstdlib>
#include <fmt/format.h>

namespace tarvik {

void log_search_failure(const TarvikLoggerAdapter& logger, ServiceFactory& services,
                        const std::string& operation, const SearchObjectError& failure)
{
    logger.info(fmt::format("[result] {} failed: {}", operation, failure.message()),
                {.image = failure.screen()});
    const Screen& screen = failure.screen();
    // Without a screen there is nothing to compare with. With too many elements the search did
    // find something, so advice on missing things would mislead.
    if (screen.empty() || dynamic_cast<const TooManyElementsError*>(&failure))
        return;
    // Only the variable's presence counts, so even an empty value turns the hint on.
    if (std::getenv(BESIDE_EDITOR_KEY) &&
        std::holds_alternative<DesktopDeviceSpecs>(services.runner_manager()->specs()))
        logger.info(
            "\t-> The robot doesn't see what is behind the editor's windows. If it is there, move them "
            "away.");
    auto recognition = services.recognition_service();
    if (recognition->get_raw_data(screen, false, false).data->call_ocr) // no hint is worth a request
        log_nearest_texts(logger, failure.elements(),
                          recognition->get_element_predictions(screen, UIElementType::TEXT_ELEMENT), screen);
}

}
