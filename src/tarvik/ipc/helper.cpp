/*
 * Starts the helper process, talks to it over a channel, and watches it meanwhile. call() sends a
 * command and waits for its answer, tell() only sends; both pass through send(), which first calls
 * check(). Waits for answers and events go through wait_for() in slices of 0.1 s, which looks at
 * the process's end, its failure message and its signs of life. check() turns what these show into
 * an error. calling_ pairs commands with answers, while watching_ guards what is known of the
 * helper's state.
 */
#include "tarvik/ipc/helper.h"

#include "tarvik/base/error_registry.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/resources.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/text.h"
#include "tarvik/record/record.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>
#include <sys/socket.h>
#include <unistd.h>

namespace tarvik {

namespace {

// Seconds.
constexpr double SLICE = 0.1; // after which a host may interrupt a wait
constexpr double MAX_SILENCE = 30;
constexpr double MAX_SILENCE_AT_END = 5; // nobody needs its work any more
constexpr double LATE = 5; // a look that comes so late says nothing: the whole machine stood still

std::filesystem::path& chosen_program()
{
    static std::filesystem::path program;
    return program;
}

}

void set_helper_program(std::filesystem::path program)
{
    chosen_program() = std::move(program);
}

Helper::Helper(const HelperStart& start) : name_(start.name)
{
    auto [here, there] = connected_sockets(SOCK_STREAM);
    auto [failure_here, failure_there] = connected_sockets(SOCK_SEQPACKET);
    auto [troubles_here, troubles_there] = connected_sockets(SOCK_SEQPACKET);
    // check() needs process_, so nothing may be sent before that exists.
    channel_ = std::make_unique<Channel>(std::move(here), [this] { check(); });
    failure_ = std::move(failure_here);
    troubles_ = std::move(troubles_here);
    std::string program = chosen_program().empty() ? program_path("tarvik-child") : chosen_program();
    process_ = std::make_unique<ChildProcess>(ProgramStart{program, {}, start.title, there.number()});
    there.close(); // so that the end of the process ends the connection

    last_sign_ = last_look_ = monotonic_time();
    std::vector<int> shared{failure_there.number(), troubles_there.number(), sign_of_life_.descriptor()};
    shared.insert(shared.end(), start.shared.begin(), start.shared.end());
    send(ValueMap{{"mode", start.mode},
                  {"process_name", start.process_name},
                  {"parent", getpid()},
                  {"log_folder", start.log_folder ? Value(start.log_folder->string()) : Value()},
                  {"logging", to_value(start.logging, {.json = true})},
                  {"settings", start.settings}},
         shared);
}

Helper::~Helper()
{
    stop(10);
}

Value Helper::call(std::string_view name, const ValueList& arguments, const std::vector<int>& shared,
                   std::optional<double> timeout)
{
    // A call that timed out leaves unanswered_ at 1. The next call first receives and drops that
    // late answer, then sends its own command, so the answer it returns is its own.
    std::lock_guard lock(calling_);
    while (unanswered_ > 0) // otherwise both sides could wait for the other one to read
        take_answer(timeout);
    send(ValueList{true, name, arguments}, shared);
    ++unanswered_;
    Value answer = take_answer(timeout);
    const ValueList& parts = answer.as_list();
    // One part is the result; two are the type and the text of an error.
    if (parts.size() == 1)
        return parts[0];
    raise_error(parts[0].as_text(), parts[1].as_text());
}

void Helper::tell(std::string_view name, const ValueList& arguments)
{
    send(ValueList{false, name, arguments});
}

Value Helper::take_answer(std::optional<double> timeout)
{
    if (!wait_for(channel_->descriptor(), timeout))
        throw TimeoutError(fmt::format("{} process did not answer within {} seconds.", name_, *timeout));
    auto message = channel_->receive();
    if (!message) {
        // The connection may end a moment before the process does. A second's wait lets check()
        // tell the real reason; the general error is for when there is none yet.
        process_->wait(1);
        check();
        throw ChildProcessConnectionError("Connection to worker process has unexpectedly ended.");
    }
    --unanswered_;
    return std::move(message->content);
}

void Helper::send(const Value& message, const std::vector<int>& shared)
{
    check();
    try {
        channel_->send(message, shared);
    } catch (const ConnectionError& error) {
        process_->wait(1);
        check();
        throw ChildProcessConnectionError(error.message());
    }
}

bool Helper::wait(const SharedEvent& event, std::optional<double> timeout) const
{
    check();
    bool came = wait_for(event.descriptor(), timeout);
    // An event from a helper that has failed by now does not count: this throws instead.
    check();
    return came;
}

bool Helper::wait_for(int descriptor, std::optional<double> timeout) const
{
    double end = monotonic_time() + timeout.value_or(0);
    std::array watched{descriptor, failure_.number(), process_->end_descriptor()};
    while (true) {
        double left = timeout ? std::max(end - monotonic_time(), 0.0) : SLICE;
        if (wait_readable(watched, std::min(left, SLICE))) {
            // Looked at before the failure, so an answer that came before the helper died is still
            // returned.
            if (is_readable(descriptor))
                return true;
            check();
        }
        if (left == 0)
            return false;
        check_signs_of_life();
        tarvik_sleep(0); // where a host may throw, to end the wait
    }
}

std::string Helper::failure() const
{
    if (!is_readable(failure_.number()))
        return {};
    std::string text(1 << 16, '\0');
    // MSG_PEEK leaves the message in place, so that later checks find it again; what exceeds 65536
    // bytes is cut.
    ssize_t size = recv(failure_.number(), text.data(), text.size(), MSG_PEEK | MSG_DONTWAIT);
    text.resize(size > 0 ? static_cast<std::size_t>(size) : 0);
    return text;
}

std::string Helper::trouble() const
{
    std::lock_guard lock(watching_);
    char text[1000];
    for (ssize_t size; (size = recv(troubles_.number(), text, sizeof text, MSG_DONTWAIT)) > 0;)
        trouble_.assign(text, static_cast<std::size_t>(size));
    return trim(trouble_);
}

double Helper::silence() const
{
    std::lock_guard lock(watching_);
    const double now = monotonic_time(), last_look = std::exchange(last_look_, now);
    // A sign 2 s before the last look and a gap of 8 s since then give a silence of 2 s, not 10,
    // as the gap is added to last_sign_.
    if (now - last_look > LATE)
        last_sign_ += now - last_look;
    if (sign_of_life_.is_set()) {
        sign_of_life_.clear();
        last_sign_ = now;
    }
    return now - last_sign_;
}

void Helper::check_signs_of_life() const
{
    // silence() locks watching_ itself, so it must be called outside the lock below. The mark is
    // set before the kill so that whoever sees the end also finds the reason.
    if (silence() < MAX_SILENCE)
        return;
    {
        std::lock_guard lock(watching_);
        is_given_up_ = true;
    }
    process_->kill();
    process_->wait(1);
}

void Helper::check() const
{
    check_signs_of_life();
    // The helper's own message comes first, as it says more than an exit status. Without one, any
    // end is an error here, exit status 0 too.
    if (std::string text = failure(); !text.empty())
        throw ChildProcessRunnerError(fmt::format(
            "{} process ended with an error.\n\n{:->80}\nFollowing traceback is from the process: \n\n{}",
            name_, "", text));
    std::string ending = process_->ending();
    if (ending.empty())
        return;
    std::lock_guard lock(watching_);
    if (is_given_up_)
        ending = fmt::format("it did not react for {} seconds and was killed", MAX_SILENCE);
    throw ChildProcessRunnerError(fmt::format("{} process is gone: {}.", name_, ending));
}

bool Helper::stop(double timeout)
{
    channel_->end();
    // The helper gets the time to finish, in slices, but loses it after 5 s of silence. After the
    // kill comes a second wait, so this can take about twice the timeout.
    for (double end = monotonic_time() + timeout; monotonic_time() < end && silence() < MAX_SILENCE_AT_END;)
        if (process_->wait(std::min(SLICE, timeout)))
            return true;
    process_->kill();
    process_->wait(timeout);
    return false;
}

}
