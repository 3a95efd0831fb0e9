#include "tarvik/robot/actions/typing.h"

#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/shown_secrets.h"
#include "tarvik/robot/actions/text_places.h"
#include "tarvik/robot/actions/typed_place.h"
#include "tarvik/robot/find_boxes.h"

#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double ECHO_TIME = 0.5; // seconds for a secret to show up, where nobody knows its place

std::optional<BaseKey> key_of(char32_t character)
{
    switch (character) {
    case U'\n':
        return BaseKey::ENTER;
    case U'\t':
        return BaseKey::TAB;
    case U'\b':
        return BaseKey::BACKSPACE;
    default:
        return {};
    }
}

bool is_text(const Value& value)
{
    return value.is_text() || value.is(Value::Kind::secret);
}

// A browser's driver asks the page what its field has made of a text.
bool has_only_pictures(const DeviceSpecs& specs)
{
    const DeviceConstants type = device_type(specs);
    return type == DeviceConstants::DESKTOP || type == DeviceConstants::RDP;
}

// After an Enter the field may be empty again; a tab goes elsewhere on purpose.
bool stays_in_field(const std::string& text)
{
    return !text.empty() && text.front() != '\t' && text.back() != '\n';
}

// A text of another type never shows in the message: it may have been meant to stay secret.
void check_text_to_type(Value& input, Problems&)
{
    if (!is_text(input))
        throw TypeError("Expected 'text_to_type' to be 'str | Secret', got " + input.type_name());
}

}

void type_text_with_key_press(BaseDevice& device, std::optional<BoundBox> element, const MaybeSecret& text,
                              const TypingSpeed& speed)
{
    // Only the first call names the element, so that the device does not click it again and again.
    const std::u32string characters = to_code_points(text.plain_text());
    std::u32string_view rest = characters;
    while (!rest.empty()) {
        if (auto key = key_of(rest.front())) {
            if (element) // whatever else has the focus must not get the text
                device.click(*std::exchange(element, {}), 0, 0, false);
            device.press_key(*key);
            rest.remove_prefix(1);
        } else {
            std::u32string_view piece = rest.substr(0, rest.find_first_of(U"\n\t\b"));
            rest.remove_prefix(piece.size());
            if (speed.between_characters > 0) {
                for (std::size_t i = 0; i < piece.size(); ++i) {
                    if (i > 0)
                        tarvik_sleep(speed.between_characters);
                    device.type_keys(std::exchange(element, {}), to_utf8(piece.substr(i, 1)),
                                     text.is_secret());
                }
            } else {
                device.type_text(std::exchange(element, {}), to_utf8(piece), text.is_secret());
            }
        }
        if (speed.after_piece > 0)
            tarvik_sleep(speed.after_piece);
    }
}

void ClearAndType::execute(ServiceFactory& services) const
{
    const std::string& plain = text_to_type.get().plain_text();
    if (plain.empty() && !clear) {
        logger().warning("Cannot perform clear_and_type_text empty 'text_to_type' and 'clear' set to False");
        return;
    }
    const MaybeSecret text = sensitive_data ? MaybeSecret(Secret(plain)) : text_to_type.get();
    const std::optional<SearchTarget>& target = element;
    auto image_collector = services.image_collector_service();
    DynamicWaitContext waiting(image_collector, skip_waiting, wait);
    logger().info(fmt::format("-> {} {} on {} {}", clear ? "Clear and type" : "Type", text.text_form(),
                              target ? target->text_form() : "the focused element", waiting.text_form()));

    std::optional<BoundBox> box, field;
    std::optional<logging::TypedSecret> secret;
    std::optional<WithoutLogImages> without_log_images;
    Screen before;
    if (target) {
        FoundTargets found = find_for_pointer(services, {*target});
        box = found.boxes.front();
        const bool is_field = box->label == TarvikCoreElementLabels::INPUT_ELEMENT ||
                              box->label == TarvikCoreElementLabels::TEXT_AREA_ELEMENT;
        if (text.is_secret())
            secret.emplace(found.screen, is_field ? std::optional<Area>(*box) : std::nullopt);
        else if (clear)
            logging::forget_secret(*box);
        if (is_field && stays_in_field(plain) && per_char_sleep_time == 0 && wait != Wait(false) &&
            has_only_pictures(services.runner_manager()->specs())) {
            field = box;
            before = found.screen;
        }
        if (!target->area() && is_field)
            box = place_for_cursor(*services.search_object_service(), found.screen, *box);
        logger().info("clear_and_type", {.image = logging::Image(found.screen).draw_boxes({*box}, false)});
    } else {
        const Screen screen = image_collector->get_stable_screen();
        if (text.is_secret())
            secret.emplace(screen, std::nullopt);
        logger().info("clear_and_type on screen", {.image = screen});
    }
    if (secret)
        without_log_images.emplace(); // until its place is known
    waiting.after([&] {
        auto device = services.device_service();
        if (clear)
            device->clear_element(
                std::exchange(box, {})); // a second click might hit what has come up meanwhile
        type_text_with_key_press(*device, box, text, {double(sleep_time), per_char_sleep_time});
    });
    if (secret)
        for (const double end = monotonic_time() + ECHO_TIME;
             !secret->is_typed(image_collector->get_current_screen()) && monotonic_time() < end;)
            tarvik_sleep(ECHO_TIME / 10);
    without_log_images.reset();
    if (field)
        check_typed_place(services, before, *field, *target, text);
    if (!text.is_secret()) // what was typed may be readable on the screen
        logger().debug("[result] clear_and_type_text, after-image",
                       {.image = image_collector->get_current_screen()});
}

const RecordType& ClearAndType::record_type()
{
    static const RecordType type =
        RecordBuilder<ClearAndType>("ClearAndType")
            .field("element", &ClearAndType::element)
            .field("text_to_type", &ClearAndType::text_to_type)
            .convert(check_text_to_type)
            .fields(TARVIK_MEMBERS(ClearAndType, skip_waiting, wait, sensitive_data, sleep_time,
                                   per_char_sleep_time));
    return type;
}

void TypeText::execute(ServiceFactory& services) const
{
    ClearAndType{.element = element,
                 .text_to_type = text_to_type,
                 .skip_waiting = skip_waiting,
                 .wait = wait,
                 .sensitive_data = sensitive_data,
                 .sleep_time = sleep_time,
                 .per_char_sleep_time = per_char_sleep_time,
                 .clear = false}(services);
}

void TypeText::complete(ValueList& positional, const ValueMap& named)
{
    const Value* element = named.find("element");
    // Of two texts the first one was meant as the element.
    bool has_text = named.contains("text_to_type") || (positional.size() > 1 && is_text(positional[1]));
    if (!element && !positional.empty() && (has_text || !is_text(positional.front())))
        element = &positional.front();
    if (!element)
        positional.insert(positional.begin(), Value());
    else if (!target_in(*element))
        throw TypeError(
            fmt::format("Parameter `element` has type {} which isn't supported. Please follow the "
                        "method signature",
                        element->type_name()));
}

const RecordType& TypeText::record_type()
{
    static const RecordType type = RecordBuilder<TypeText>("TypeText")
                                       .field("element", &TypeText::element)
                                       .required()
                                       .field("text_to_type", &TypeText::text_to_type)
                                       .convert(check_text_to_type)
                                       .fields(TARVIK_MEMBERS(TypeText, skip_waiting, wait, sensitive_data,
                                                              sleep_time, per_char_sleep_time));
    return type;
}

void ClearText::execute(ServiceFactory& services) const
{
    ClearAndType{.element = element, .text_to_type = "", .skip_waiting = skip_waiting, .wait = wait}(
        services);
}

TARVIK_PLAIN_RECORD(ClearText, element, skip_waiting, wait)

}
