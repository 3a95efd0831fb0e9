#pragma once

#include "tarvik/ipc/channel.h"
#include "tarvik/ipc/child_process.h"

namespace tarvik {

// The program tarvik-clipboard, which holds this robot's texts on the clipboard. At the robot's end the
// clipboard has its former text again.
class ClipboardHolder
{
public:
    ClipboardHolder(); // notes the text of now
    ~ClipboardHolder();

    // See DesktopPlatform.
    std::string text() { return ask("text").as_text(); }
    void set_text(const std::string& text, bool secret) { ask(ValueMap{{"text", text}, {"secret", secret}}); }
    void withhold_text() { ask("withhold"); }
    int readings() { return static_cast<int>(ask("readings").as_integer()); }

private:
    void start();
    Value ask(const Value& question); // also when somebody has ended the program
    Value exchange(const Value& question);
    void check_time();

    std::unique_ptr<ChildProcess> program_;
    std::unique_ptr<Channel> channel_;
    double end_of_time_ = 0; // for the answer
};

}
