// The helper program with one device more: a web device that plays its target. Its page is a plain blue,
// which gets 20 brighter with every click. Scripts make it misbehave.
#include "support/fake_device.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/sleep.h"
#include "tarvik/device/factory.h"
#include "tarvik/ipc/child_process.h"
#include "tarvik/ipc/frame_store.h"
#include "tarvik/runner/runner_process.h"

#include <csignal>
#include <fstream>
#include <opencv2/core.hpp>
#include <sstream>
#include <thread>
#include <unistd.h>

namespace tarvik {

// Calls of the device arrive in play(), which repaints the page or hands a script to run(). A
// script mostly just sets counters and flags, and these make later calls or captures behave
// differently.
class ScriptedDevice : public FakeDevice
{
public:
    ScriptedDevice(const std::string& robot_id, const WebDeviceSpecs& specs)
        : FakeDevice({}, robot_id), specs_(specs.desired_capabilities)
    {
        on_call = [this](const DeviceCall& call) { play(call); };
        // Paints the first page, blue 20, so that a capture before any click has a picture.
        paint();
    }

    Screen get_screen() override
    {
        // The count is tested before it goes down: after "alert 2" two captures throw and the
        // third succeeds.
        if (failing_captures_ > 0 && failing_captures_--)
            throw RuntimeError("unexpected alert open");
        if (is_animated_)
            paint();
        return page_;
    }

private:
    void play(const DeviceCall& call)
    {
        // The decrement stands last, so the two status queries neither throw nor use up the count.
        // After "reconnect 3" the next three other calls fail.
        if (reconnects_ > 0 && call.name != "is_reconnecting" && call.name != "is_running" && reconnects_--)
            throw ReconnectingError("RDP is reconnecting");
        if (call.name == "click")
            paint();
        // Without a "start" text an empty script runs, which still sets the result of
        // execute_script.
        if (call.name == "start")
            run(specs_["start"].is_text() ? specs_["start"].as_text() : "");
        if (call.name == "execute_script")
            run(call.argument<std::string>(0));
        // The file is a sign that can be seen from outside this process.
        if (call.name == "close" && specs_["closed"].is_text())
            std::ofstream(specs_["closed"].as_text()) << "closed";
    }

    void run(const std::string& script)
    {
        std::istringstream words(script);
        std::string what;
        double number = 0;
        // A script is a word and a number, as in "alert 2". Without a number it stays 0, and
        // nothing after it can be read.
        words >> what >> number;
        if (what == "fail")
            throw ValueError("The script fails");
        if (what == "crash")
            raise(SIGSEGV);
        if (what == "sleep") {
            // The temporary stream closes at the end of the statement, so the file is complete
            // before the sleep begins.
            if (std::string begun; words >> begun)
                std::ofstream(begun) << "begun";
            std::this_thread::sleep_for(std::chrono::duration<double>(number));
        }
        if (what == "close")
            results["is_running"] = false;
        if (what == "program") // as a browser's driver
            program_ = std::make_unique<ChildProcess>(ProgramStart{"sleep", {"600"}});
        if (what == "reconnect")
            reconnects_ = static_cast<int>(number);
        if (what == "alert")
            failing_captures_ = static_cast<int>(number);
        if (what == "animate")
            is_animated_ = number != 0;
        // Gives the id of the started program if there is one, otherwise of this process. A script
        // that threw above leaves the earlier result.
        results["execute_script"] = program_ ? program_->id() : getpid();
    }

    void paint()
    {
        cv::Mat pixels = new_frame(1080, 1920);
        // The remainder is taken before the multiplication: step 11 gives 220, step 12 gives 0
        // again. Twelve clicks therefore lead back to the same colour.
        pixels.setTo(cv::Scalar(++steps_ % 12 * 20, 0, 0));
        page_ = Screen(pixels);
    }

    const Value specs_;
    Screen page_;
    std::unique_ptr<ChildProcess> program_;
    int steps_ = 0, reconnects_ = 0, failing_captures_ = 0;
    bool is_animated_ = false;
};

// Initialised before main() begins, so the web device is registered when the helper starts to run.
const bool REGISTERED = register_device(
    DeviceConstants::WEB, [](const std::string& robot_id, const DeviceSpecs& specs, const RunFolder&) {
        return std::make_unique<ScriptedDevice>(robot_id, std::get<WebDeviceSpecs>(specs));
    });

}

int main()
{
    return tarvik::run_helper({{"runner", tarvik::run_runner}});
}
