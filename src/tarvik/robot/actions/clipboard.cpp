/*
 * Moves text between the clipboard of the device and the caller, and can first fetch it from the
 * screen. For that, the element is located, its box widened by the paddings, the mouse dragged
 * across it and the copy shortcut pressed. All three actions share the device's one clipboard, so
 * copying replaces what was set before, and a copied text stays there for a later read.
 */
#include "tarvik/robot/actions/clipboard.h"

#include "tarvik/base/printed.h"
#include "tarvik/base/sleep.h"
#include "tarvik/logging/image.h"
#include "tarvik/robot/actions/mouse.h"
#include "tarvik/robot/actions/text_places.h"
#include "tarvik/robot/find_boxes.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double COPY_TIMEOUT = 2; // seconds
constexpr double PAUSE = 0.1;

// So that an old text is never taken for the copied one. Programs that keep a history of the clipboard fill
// an empty one again.
constexpr const char* NOTHING_COPIED = "(nothing copied)";

// Returns an empty string if nothing arrives in time; the caller only logs a warning then.
std::string copy_marked_text(BaseDevice& device)
{
    device.set_clipboard_value(NOTHING_COPIED);
    tarvik_sleep(PAUSE);
    device.hot_key(BaseKey::LEFT_CONTROL + BaseKey::KEY_C);
    for (double end = monotonic_time() + COPY_TIMEOUT; monotonic_time() < end;) {
        tarvik_sleep(PAUSE);
        std::string text = device.get_clipboard_value();
        // An empty clipboard counts as not copied yet, so polling goes on until the timeout.
        if (!text.empty() && text != NOTHING_COPIED)
            return text;
    }
    // Otherwise the marker would stay behind, and a later read would return it as text.
    device.set_clipboard_value("");
    return "";
}

}

std::string HighlightAndCopyText::execute(ServiceFactory& services) const
{
    logger().info("-> Highlight and copy text of " + element.get().text_form());
    FoundTargets found = find_for_click(services, {element});
    const BoundBox box = with_background(found.screen, found.boxes.front(), left_padding, right_padding);
    logger().info("highlight_and_copy_text", {.image = logging::Image(found.screen).draw_boxes({box})});

    auto device = services.device_service();
    // Rounding the left half up makes both offsets span the whole width: 101 gives -51 and 50.
    drag(*device, {box, -((box.width() + 1) / 2)}, {box, box.width() / 2});
    std::string text = copy_marked_text(*device);
    if (text.empty())
        logger().warning("No text was copied. A smaller left_padding and right_padding may mark it better.");
    logger().debug("[result] highlight_and_copy_text: " + printed(text));
    return text;
}

TARVIK_PLAIN_RECORD(HighlightAndCopyText, element, left_padding, right_padding)

std::string GetClipboardText::execute(ServiceFactory& services) const
{
    logger().info("-> Get clipboard text");
    std::string text = services.device_service()->get_clipboard_value();
    // Not the text itself: passwords travel by clipboard.
    logger().debug(fmt::format("[result] get_clipboard_text: {} bytes", text.size()));
    return text;
}

TARVIK_NO_ARGUMENTS(GetClipboardText)

void SetClipboardText::execute(ServiceFactory& services) const
{
    logger().info("-> Set clipboard text: " + value.get().text_form());
    // Only the device gets plain_text(); the log line above uses text_form().
    services.device_service()->set_clipboard_value(value.get().plain_text());
}

TARVIK_PLAIN_RECORD(SetClipboardText, value)

}
