#include "tarvik/device/desktop/clipboard_holder.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/sleep.h"

#include <fmt/format.h>
#include <sys/socket.h>

namespace tarvik {

namespace {

constexpr double TIME_TO_END = 5;     // seconds
constexpr double TIME_TO_ANSWER = 30; // the owner of a long text may hand it out slowly

}

ClipboardHolder::ClipboardHolder()
{
    start();
}

void ClipboardHolder::start()
{
    auto [here, there] = connected_sockets(SOCK_STREAM);
    channel_ = std::make_unique<Channel>(std::move(here), [this] { check_time(); });
    program_ = std::make_unique<ChildProcess>(
        ProgramStart{program_path("tarvik-clipboard"), {}, "tarvik_clipboard", there.number()});
    there.close();        // so that the end of the program ends the connection
    exchange("readings"); // answered once it knows the text
}

ClipboardHolder::~ClipboardHolder()
{
    channel_->end();
    int descriptor = channel_->descriptor();
    if (!wait_readable({&descriptor, 1}, TIME_TO_END)) // for the end of the other side
        program_->kill();
}

Value ClipboardHolder::ask(const Value& question)
{
    if (channel_->is_ended())
        start();
    return exchange(question);
}

void ClipboardHolder::check_time()
{
    if (monotonic_time() < end_of_time_)
        return;
    program_->kill();
    program_->wait(TIME_TO_END); // so that the next question starts another
    throw TimeoutError(fmt::format(
        "The program that holds the clipboard did not react for {} seconds and was killed.", TIME_TO_ANSWER));
}

Value ClipboardHolder::exchange(const Value& question)
{
    end_of_time_ = monotonic_time() + TIME_TO_ANSWER;
    std::optional<Message> answer;
    try {
        channel_->send(question);
        answer = channel_->receive();
    } catch (const ConnectionError&) { // as if no answer came
    }
    if (!answer)
        throw ConnectionError("The program that holds the clipboard has ended, as it does when the desktop "
                              "is gone.");
    const ValueList& parts = answer->content.as_list();
    if (parts.size() == 2)
        raise_error(parts[0].as_text(), parts[1].as_text());
    return parts[0];
}

}
