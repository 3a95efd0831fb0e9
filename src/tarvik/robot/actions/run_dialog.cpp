#include "tarvik/robot/actions/run_dialog.h"

#include "tarvik/base/text.h"
#include "tarvik/robot/actions/keyboard.h"
#include "tarvik/robot/actions/mouse.h"
#include "tarvik/robot/actions/typing.h"
#include "tarvik/robot/actions/waits.h"
#include "tarvik/robot/actions/working_area.h"
#include "tarvik/search/combinators.h"
#include "tarvik/search/elements.h"
#include "tarvik/search/errors.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>

namespace tarvik {

namespace {

constexpr double RUN_PROMPT_WORKING_AREA_SCALE = 0.3; // of the screen, at its lower left corner

struct DialogTexts
{
    const char *run_title, *run_label;
    const char *admin_title, *admin_yes;
};
constexpr std::array<DialogTexts, 3> DIALOG_TEXTS{{
    // in the order of WindowsLanguage
    {"Run", "Open", "User Account Control", "Yes"},
    {"Spustit", "Otevrit", "Řízení uživatelských účtů", "Ano"},
    {"Ausführen", "Öffnen", "Benutzerkontensteuerung", "Ja"},
}};

template <class Make>
SearchTarget in_language(std::optional<WindowsLanguage> language, const Make& make)
{
    if (language)
        return make(DIALOG_TEXTS.at(static_cast<std::size_t>(*language)));
    std::vector<SearchTarget> any;
    for (const DialogTexts& texts : DIALOG_TEXTS)
        any.emplace_back(make(texts));
    return Or(any);
}

std::vector<SearchTarget> run_dialog(std::optional<WindowsLanguage> language, bool strict_button)
{
    return {in_language(language,
                        [](const DialogTexts& texts) { return Text(texts.run_title, FindMethod::EQUAL); }),
            in_language(language,
                        [](const DialogTexts& texts) { return Text(texts.run_label, FindMethod::EQUAL); }),
            Button("OK", FindMethod::EQUAL, strict_button)};
}

SearchTarget admin_prompt(std::optional<WindowsLanguage> language)
{
    return in_language(language, [](const DialogTexts& texts) {
        return And({Text(texts.admin_title), Text(texts.admin_yes)});
    });
}

Area likely_area(const Area& display)
{
    return {display.x_min, display.y_max - static_cast<int>(display.height() * RUN_PROMPT_WORKING_AREA_SCALE),
            display.x_min + static_cast<int>(display.width() * RUN_PROMPT_WORKING_AREA_SCALE), display.y_max};
}

bool is_control_character(char c)
{
    return (c >= 0 && c < ' ') || c == '\x7f';
}

}

MaybeSecret StartProcessUsingWindowsRun::command_line() const
{
    bool is_secret = sensitive_data || name.get().is_secret();
    std::vector<std::string> words{name.get().plain_text()};
    for (const MaybeSecret& argument : args.value_or(std::vector<MaybeSecret>())) {
        is_secret = is_secret || argument.is_secret();
        words.push_back(argument.plain_text());
    }
    std::string command = join(words, " ");
    return is_secret ? MaybeSecret(Secret(command)) : MaybeSecret(command);
}

void StartProcessUsingWindowsRun::check() const
{
    // Windows offers the last command again: without a name, that one would run.
    if (trim(name.get().plain_text()).empty())
        throw ValueError("The name of the program to start is empty.");
    if (std::ranges::any_of(command_line().plain_text(), is_control_character))
        throw ValueError("The command has a line break or another control character, which would press a key "
                         "in the Run dialog. Remove it from the name and the arguments.");
}

void StartProcessUsingWindowsRun::execute(ServiceFactory& services) const
{
    logger().info("-> Start process using windows run");
    if (!command_line().is_secret())
        return run(services);
    WithoutLogImages readable_on_the_screen;
    try {
        run(services);
    } catch (SearchObjectError& error) {
        error.forget_screen();
        throw;
    }
}

void StartProcessUsingWindowsRun::run(ServiceFactory& services) const
{
    std::optional<SearchTarget> area;
    if (use_likely_area)
        area = likely_area(GetDisplayInfo{}(services));
    const MaybeSecret command = command_line();
    logger().info(fmt::format("-> Command {}, as_admin={}, use_likely_area={}", command.text_form(),
                              printed(as_admin), printed(use_likely_area)));

    SettingScope at_dialog(SetWorkingArea{.area = area}(services));
    KeyboardKeyShortcut{.keys = {BaseKey::LEFT_WINDOW + BaseKey::KEY_R}, .wait = sleep_time}(services);
    WaitForElements{.elements = run_dialog(windows_language, false), .timeout = timeout}(services);
    ClearAndType{.element = std::nullopt,
                 .text_to_type = command,
                 .wait = true,
                 .sleep_time = sleep_time,
                 .clear = false}(services);
    if (!as_admin) {
        KeyboardKeyPress{.key = BaseKey::ENTER, .wait = sleep_time}(services);
        WaitUntilDisappear{.elements = run_dialog(windows_language, true), .timeout = timeout}(services);
        return;
    }
    KeyboardKeyShortcut{.keys = {BaseKey::LEFT_CONTROL + BaseKey::LEFT_SHIFT + BaseKey::ENTER},
                        .wait = sleep_time}(services);
    SettingScope whole_screen(SetWorkingArea{.area = std::nullopt}(services));
    const SearchTarget prompt = admin_prompt(windows_language);
    WaitForElements{.elements = {prompt}, .timeout = timeout}(services);
    KeyboardKeyPress{.key = BaseKey::LEFT_ARROW, .wait = sleep_time}(services);
    KeyboardKeyPress{.key = BaseKey::ENTER, .wait = sleep_time}(services);
    WaitUntilDisappear{.elements = {prompt}, .timeout = timeout}(services);
}

TARVIK_PLAIN_RECORD(StartProcessUsingWindowsRun, name, args, timeout, as_admin, use_likely_area, sleep_time,
                    sensitive_data, windows_language)

}
