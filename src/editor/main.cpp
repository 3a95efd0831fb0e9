// Starts the editor. Exit code 1: it could not start. Exit code 2: it was called in a way that it does not
// know.
#include "editor/core/log/editor_log.h"
#include "editor/core/log/log_file.h"
#include "editor/core/python/background_threads.h"
#include "editor/core/python/interpreter.h"
#include "editor/core/python/reference.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/settings/editor_runtime.h"
#include "editor/core/settings/storage.h"
#include "editor/ui/dialogs/edit_configuration_dialog.h"
#include "editor/ui/look/application_style.h"
#include "editor/ui/look/fonts.h"
#include "editor/ui/look/theme.h"
#include "editor/ui/support/robots_view.h"
#include "editor/ui/support/watched_application.h"
#include "editor/ui/widgets/event_filters.h"
#include "editor/ui/window/main_window.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/run/global_context.h"
#include "tarvik/run/init_logging.h"

#include <QElapsedTimer>
#include <QSysInfo>

#include <cstdlib>
#include <fmt/format.h>
#include <future>
#include <iostream>
#include <malloc.h>
#include <span>
#include <thread>

using namespace tarvik;
using namespace tarvik::editor;

namespace {

constexpr const char* USAGE = "Usage: tarvik_editor [--log-to-console]\n\n"
                              "  -l, --log-to-console  Log to console [env: TARVIK__LOG_TO_CONSOLE]\n"
                              "  --help                Show this text\n";
constexpr int LONGEST_END = 10'000; // ms for what still works when the window has closed

struct Leave // with this exit code
{
    int code;
};

bool wants_console(std::span<char*> arguments)
{
    const QByteArray asked = qgetenv("TARVIK__LOG_TO_CONSOLE").toLower();
    bool wanted = asked == "1" || asked == "true" || asked == "yes" || asked == "on";
    for (std::string_view argument : arguments.subspan(1)) {
        if (argument == "--help") {
            std::cout << USAGE;
            throw Leave{0};
        }
        if (argument != "-l" && argument != "--log-to-console") {
            std::cerr << "tarvik_editor does not know '" << argument << "'.\n\n" << USAGE;
            throw Leave{2};
        }
        wanted = true;
    }
    return wanted;
}

// Without one, Qt would end the program with a list of its plug-ins.
bool has_desktop()
{
    return !qEnvironmentVariableIsEmpty("DISPLAY") || !qEnvironmentVariableIsEmpty("WAYLAND_DISPLAY") ||
           !qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM");
}

// One step of the start. What fails in it is logged and shown, and ends the program.
template <class Work>
auto step(const char* failure, Work work)
{
    try {
        return work();
    } catch (const std::exception& error) {
        get_editor_logger().exception(failure, error);
        tell(nullptr, failure, error.what(), QMessageBox::Critical);
        throw Leave{1};
    }
}

void log_system()
{
    get_editor_logger().info(std::string("Editor version: ") + VERSION);
    get_editor_logger().info(fmt::format(
        "System: {} | arch: {} | python: 3.11 | cpus: {}", QSysInfo::prettyProductName().toStdString(),
        QSysInfo::currentCpuArchitecture().toStdString(), std::thread::hardware_concurrency()));
}

// Without an account no robot can see anything, so the first start asks for it.
TarvikConfig configuration()
{
    const std::filesystem::path& file = storage().tarvik_config;
    TarvikConfig config = runtime_config(file);
    if (!config.credentials.client_id.empty() && !config.credentials.api_key.empty())
        return config;
    get_editor_logger().info("Configuration is not set up, showing configuration dialog");
    if (EditConfigurationDialog().exec() == QDialog::Accepted)
        return runtime_config(file);
    get_editor_logger().error("Configuration dialog was aborted, exiting");
    throw Leave{1};
}

// Takes a good part of the start, so it happens beside the rest.
std::unique_ptr<Interpreter> start_python()
{
    auto python = std::make_unique<Interpreter>();
    PyRef::imported("tarvik_editor.variables"); // with which the window begins
    return python;
}

std::shared_ptr<GlobalContext> start_runtime(const TarvikConfig& config)
{
    auto context = GlobalContext::instance(std::make_shared<const TarvikConfig>(config));
    init_logging({}, context);
    return context;
}

int run(int count, char** arguments)
{
    // Otherwise each thread that ever held pictures keeps the room of some.
    mallopt(M_MMAP_THRESHOLD, 1'000'000);
    const bool log_to_console = wants_console({arguments, static_cast<std::size_t>(count)});
    QElapsedTimer since_start;
    since_start.start();
    for (const std::filesystem::path& folder : {storage().cache, storage().logs})
        create_private_folder(folder);

    if (!has_desktop()) {
        std::cerr
            << "The editor needs a desktop: DISPLAY names none. Start it from a terminal on one, or over "
               "`ssh -X`.\n";
        return 1;
    }
    WatchedApplication application(count, arguments);
    hide_windows_from_robots(application);
    std::future<std::unique_ptr<Interpreter>> starting_python = std::async(std::launch::async, start_python);
    const WheelFilter wheel_filter;
    const HoverFilter hover_filter;
    application.setStyle(new ApplicationStyle);
    apply_color_scheme(StyleTheme::SYSTEM); // until the settings are known
    register_fonts();
    application.setWindowIcon(QIcon(Rc_LogosPaths::TARVIK_SYMBOL_OUTLINE_RGB));
    application.setQuitOnLastWindowClosed(false); // but when everything behind the window has ended
    QSettings settings("tarvik", "editor_settings");
    LanguageManager languages(settings);
    languages.apply_lang_from_settings();
    step("Failed to setup logging",
         [&] { setup_logging(storage().logs / "editor.log", {.log_to_console = log_to_console}); });
    log_system();

    const TarvikConfig config = step("Failed to initialize tarvik", configuration);
    const auto python = step("Failed to initialize tarvik", [&] { return starting_python.get(); });
    const auto context = step("Failed to initialize tarvik", [&] { return start_runtime(config); });
    auto window = step("Failed to initialize main application", [&] {
        return std::make_unique<MainWindow>(languages, settings, desktop_credential_store());
    });
    QObject::connect(window.get(), &MainWindow::services_stopped, &application, &QApplication::quit);
    get_editor_logger().info(fmt::format("Load time {:.2f}s", since_start.elapsed() / 1000.0));

    window->show_main_window();
    const int code = application.exec();
    get_editor_logger().info(fmt::format("Exiting Editor with code {}", code));
    if (!window->has_ended() || !background_threads().waitForDone(LONGEST_END)) {
        get_editor_logger().warning("Something still works in the background; it ends with the editor");
        std::_Exit(code);
    }
    window.reset();
    context->close();
    return code;
}

}

int main(int count, char** arguments)
{
    try {
        return run(count, arguments);
    } catch (const Leave& leave) {
        return leave.code;
    } catch (const std::exception& error) {
        std::cerr << "The editor can't start: " << error.what() << '\n';
        return 1;
    }
}
