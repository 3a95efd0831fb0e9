#include "tarvik/robot/actions/typing.h"

#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/device/line_break.h"
#include "tarvik/device/text_cursor.h"
#include "tarvik/logging/image.h"
#include "tarvik/logging/shown_secrets.h"
#include "tarvik/lookup/objects.h"
#include "tarvik/lookup/whole_text.h"
#include "tarvik/robot/actions/text_places.h"
#include "tarvik/robot/actions/typed_place.h"
#include "tarvik/robot/find_boxes.h"
#include "tarvik/search/elements.h"
#include "tarvik/text/regex.h"
#include "tarvik/text/typed_value.h"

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

std::string letters_of(std::string text)
{
    std::erase_if(text, [](unsigned char character) { return key_of(character).has_value(); });
    return text;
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

// Behind an Enter the field may be empty again, and a tab leads to the next one: so it is looked at before.
std::size_t first_key(const std::string& text)
{
    return std::min(text.find_first_of("\n\t\b"), text.size());
}

// Whether nothing more goes into the same field behind the first key.
bool leaves_field(const std::string& text)
{
    const std::size_t key = first_key(text);
    return text.substr(key, 1) == "\t" || text.find_first_not_of('\n', key) == text.npos;
}

// What a person would still recognise in a message.
std::string short_form(std::u32string_view text)
{
    constexpr std::size_t LONGEST = 60;
    return printed(to_utf8(text.substr(0, LONGEST)) + (text.size() > LONGEST ? "..." : ""));
}

// Behind a line break that has done something else than to begin a line. Nobody shall read a secret.
[[noreturn]] void leave_rest(const MaybeSecret& text, std::u32string_view typed, std::u32string_view rest,
                             const std::string& fault)
{
    constexpr const char* ADVICE = "Type each text into its own field, in a step of its own.";
    if (text.is_secret())
        throw RuntimeError(
            fmt::format("A line break in the secret {}, so the rest was not typed. {}", fault, ADVICE));
    typed = typed.substr(0, typed.find_last_not_of(U'\n') + 1);
    typed = typed.substr(typed.find_last_of(U"\n\t") + 1);
    throw RuntimeError(fmt::format("The line break behind {} {}, so the rest was not typed: {}. {}",
                                   short_form(typed), fault, short_form(rest), ADVICE));
}

// Pasted lines, as those of an address. Who means the key Enter also ends the last entry with it.
bool has_pasted_lines(const std::string& text)
{
    const std::size_t key = text.find_first_of("\n\t");
    return key != text.npos && text[key] == '\n' && text.back() != '\n';
}

// In a dialog an Enter presses the button that it offers.
void check_lines(ServiceFactory& services, const BoundBox& field, const SearchTarget& target,
                 const std::string& text)
{
    if (device_type(services.runner_manager()->specs()) != DeviceConstants::DESKTOP || !is_one_line(field) ||
        !has_pasted_lines(text))
        return;
    const Standing standing = services.device_service()->get_standing({field}).front();
    if (standing.depth != Standing::REST && !standing.is_in_menu)
        throw RuntimeError(fmt::format(
            "Nothing was typed, because {} takes one line, and the line break in the text would press a "
            "button of the dialog. Type each text into its own field, in a step of its own. Where the key "
            "Enter is meant, end the text with a line break, too.",
            target.text_form()));
}

// The click has opened a list over its field, in which keys only mark an entry. Returns whether there was
// one.
bool choose_typed_entry(ServiceFactory& services, const BoundBox& field, const SearchTarget& target,
                        const std::string& text, DynamicWaitContext& waiting)
{
    const auto device = services.device_service();
    if (!device->get_standing({field}).front().is_in_menu)
        return false;
    const Screen screen = services.image_collector_service()->get_current_screen();
    for (const BoundBox& entry :
         services.search_object_service()->find_elements_by_text(screen, Text(text, FindMethod::EQUAL)))
        if (is_whole(entry) && device->get_standing({entry}).front().is_in_menu) {
            waiting.after([&] { device->click(entry, 0, 0, false); });
            return true;
        }
    device->close_menus(); // it keeps its former entry
    throw RuntimeError(fmt::format("The list {} shows no entry {}.", target.text_form(), printed(text)));
}

// "3.4.2027" as 03.04.2027, and "9:05" as 09:05: fields that take nothing but dates or times may go back to
// their former one later where a digit is missing.
std::string with_two_digits(std::string text)
{
    static const Regex DATE_OR_TIME(R"(^(?:\d\d?([./-])\d\d?\1(?:\d\d){1,2}|\d:\d\d)(?!\d))");
    const auto is_digit = [&](std::size_t place) { return place < text.size() && std::isdigit(text[place]); };
    if (const std::optional<Regex::Span> found = DATE_OR_TIME.find(text))
        for (std::size_t i = found->end; i-- > 0;)
            if (is_digit(i) && !is_digit(i + 1) && (i == 0 || !is_digit(i - 1)))
                text.insert(i, "0");
    return text;
}

// A text of another type never shows in the message: it may have been meant to stay secret.
void check_text_to_type(Value& input, Problems&)
{
    if (!is_text(input))
        throw TypeError("Expected 'text_to_type' to be 'str | Secret', got " + input.type_name());
}

}

void type_text_with_key_press(BaseDevice& device, const MaybeSecret& text, const TypingSpeed& speed,
                              const std::function<void()>& before_first_key)
{
    const std::u32string characters = to_code_points(text.plain_text());
    std::u32string_view rest = characters;
    bool has_pressed_key = false;
    while (!rest.empty()) {
        if (auto key = key_of(rest.front())) {
            if (before_first_key && !std::exchange(has_pressed_key, true))
                before_first_key();
            rest.remove_prefix(1);
            if (*key == BaseKey::ENTER && characters.size() > 1) {
                const bool goes_on = rest.find_first_not_of(U'\n') != rest.npos;
                const std::string fault = device.end_line(goes_on, characters.back() == U'\n');
                if (goes_on && !fault.empty())
                    leave_rest(text,
                               std::u32string_view(characters).substr(0, characters.size() - rest.size()),
                               rest, fault);
            } else {
                device.press_key(*key);
            }
        } else {
            std::u32string_view piece = rest.substr(0, rest.find_first_of(U"\n\t\b"));
            rest.remove_prefix(piece.size());
            if (speed.between_characters > 0 && !device.is_typing_into_list()) {
                for (std::size_t i = 0; i < piece.size(); ++i) {
                    if (i > 0)
                        tarvik_sleep(speed.between_characters);
                    device.type_keys({}, to_utf8(piece.substr(i, 1)), text.is_secret());
                }
            } else if (rest.starts_with(U'\n')) {
                device.type_line(to_utf8(piece), text.is_secret());
            } else {
                device.type_text({}, to_utf8(piece), text.is_secret());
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

    const bool has_pictures_alone = has_only_pictures(services.runner_manager()->specs());
    std::optional<BoundBox> box, place;
    std::optional<logging::TypedSecret> secret;
    std::optional<WithoutLogImages> without_log_images;
    Screen before, former, typed; // before the click, behind it, and before an Enter
    const bool is_number = plain.find_first_not_of("0123456789.,") == plain.npos;
    std::optional<AddedText> added;
    bool is_field = false;
    if (target) {
        FoundTargets found = find_for_click(services, {*target});
        place = box = found.boxes.front();
        before = found.screen;
        is_field = is_text_field(*box);
        check_lines(services, *box, *target, plain);
        if (text.is_secret())
            secret.emplace(before, is_field ? std::optional<Area>(*box) : std::nullopt);
        else if (clear)
            logging::forget_secret(*box);
        if (!target->area() && is_field) {
            const PlaceForText free =
                place_for_text(*services.search_object_service(), before, *box, is_number);
            place = free.place;
            if (!clear)
                added = free.text;
        } else if (!target->area() && !clear && box->label == TarvikCoreElementLabels::TEXT_ELEMENT) {
            place->x_min = std::max(box->x_min, box->x_max - 2); // it may be what the field holds
            if (!has_pictures_alone)
                added.emplace();
        }
        logger().info("clear_and_type", {.image = logging::Image(before).draw_boxes({*place}, false)});
    } else {
        const Screen screen = image_collector->get_stable_screen();
        if (text.is_secret())
            secret.emplace(screen, std::nullopt);
        logger().info("clear_and_type on screen", {.image = screen});
    }
    const bool can_be_seen = is_field && has_pictures_alone;
    const std::size_t begin = can_be_seen && per_char_sleep_time == 0 ? first_key(plain) : 0;
    const std::string first = plain.substr(0, begin);
    const MaybeSecret first_part = text.is_secret() ? MaybeSecret(Secret(first)) : MaybeSecret(first);
    if (secret)
        without_log_images.emplace(); // until its place is known
    const auto type = [&] {
        auto device = services.device_service();
        if (const std::string letters = letters_of(plain); !letters.empty())
            device->check_letters(letters, text.is_secret());
        if (box) // once: a second click might hit what has come up meanwhile
            device->click_into(*place, *box);
        if (added)
            device->go_to_end(*added);
        if (clear && (plain.empty() || !device->replaces_former(plain)))
            device->clear_element({});
        else if (can_be_seen && !text.is_secret()) {
            image_collector->force_wait_for_screen(); // it may still draw what comes with the focus
            former = image_collector->get_current_screen();
            if ((is_filled_by_click(services, before, former, *box) ||
                 has_marked_text(before, former, *box)) &&
                !device->get_standing({*box}).front().is_in_menu) // a list that the click has opened
                device->press_key(BaseKey::END);
        }
        const bool keeps_former = clear && can_be_seen && !text.is_secret() &&
                                  with_two_digits(plain) != plain &&
                                  has_marked_text(before, image_collector->get_current_screen(), *box);
        const TypingSpeed speed{double(sleep_time), per_char_sleep_time};
        type_text_with_key_press(*device, keeps_former ? with_two_digits(plain) : text, speed, [&] {
            if (begin == 0)
                return;
            image_collector->force_wait_for_screen();
            check_typed_place(services, before, *box, *target, first_part, former);
            typed = image_collector->get_current_screen();
        });
        if (!plain.empty())
            device->check_kept_text();
    };
    waiting.after([&] {
        try {
            type();
        } catch (const Error&) {
            if (box && !has_pictures_alone)
                close_opened_menus(services);
            throw;
        }
    });
    if (secret)
        for (const double end = monotonic_time() + ECHO_TIME;
             !secret->is_typed(image_collector->get_current_screen()) && monotonic_time() < end;)
            tarvik_sleep(ECHO_TIME / 10);
    without_log_images.reset();
    if (can_be_seen && begin > 0 && begin == plain.size() && !text.is_secret() && wait != Wait(false) &&
        choose_typed_entry(services, *box, *target, plain, waiting))
        return;
    if (can_be_seen && plain.empty())
        check_cleared_place(services, before, *box, *target);
    else if (begin > 0 && begin == plain.size() && wait != Wait(false)) {
        try {
            check_typed_place(services, before, *box, *target, text, former);
        } catch (const RuntimeError&) {
            const std::optional<std::string> number =
                clear && !text.is_secret() ? plain_number(plain, text_in(services, before, *box))
                                           : std::nullopt;
            if (!number || !has_text_cursor(services, *box))
                throw;
            logger().info(fmt::format("\t-> The field doesn't take {}, so {} is typed", printed(plain),
                                      printed(*number)));
            const auto device = services.device_service();
            auto type_instead = [&](const std::string& other) {
                waiting.after([&] {
                    device->clear_element({});
                    type_text_with_key_press(*device, other, {double(sleep_time), per_char_sleep_time});
                });
            };
            type_instead(*number);
            try {
                check_typed_place(services, before, *box, *target, text, former);
            } catch (const RuntimeError&) {
                type_instead("");
                throw;
            }
        }
    } else if (!typed.empty() && leaves_field(plain) && is_one_line(*box) && !text.is_secret() &&
               wait != Wait(false))
        check_entered_place(services, before, typed, *box, *target, first, former);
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
