/*
 * Gives a wait setting its text, its stored form and its effect. A DynamicWaitContext settles the
 * setting once, then prepares the image collector before each input and waits after it. An
 * implicit wait also has its screen flag set, so code that tells the kinds apart must ask for the
 * implicit one first.
 */
#include "tarvik/robot/waiting.h"

#include "tarvik/base/host.h"
#include "tarvik/base/printed.h"
#include "tarvik/base/sleep.h"
#include "tarvik/base/warning_called_once.h"

#include <fmt/format.h>

namespace tarvik {

// 1.5 gives "1.5"; zero seconds read as False, and the implicit wait reads as True because of its
// screen flag.
std::string Wait::text_form() const
{
    return seconds_ > 0 ? fmt::format("{}", seconds_) : printed(for_screen_);
}

void Wait::check_seconds() const
{
    // Written as a negation so that NaN, for which each comparison is false, is refused too. Zero
    // passes.
    if (!(seconds_ >= 0))
        throw ValueError("Argument for waiting must be positive number");
}

void CodecOf<Wait>::read(const Value& input, Wait& member, Problems&) const
{
    // Null means no waiting, not the ordinary wait; that one needs its marker.
    auto* marker = input.get_if<AnyMember>();
    if (marker && marker->type == &enum_type(IMPLICIT_WAIT))
        member = IMPLICIT_WAIT;
    else if (input.is_null())
        member = false;
    else if (input.is(Value::Kind::boolean))
        member = input.as_bool();
    else if (input.is_number())
        member = input.as_number();
    else
        throw ValueError("Invalid value for waiting: " + printed(input));
}

Value CodecOf<Wait>::write(const Wait& member, const WriteStyle&) const
{
    // Has to come first, or the implicit wait would be written as true and read back as a wait for
    // the screen. Zero seconds are written as false, which compares equal.
    if (member.is_implicit())
        return AnyMember{&enum_type(IMPLICIT_WAIT), 0};
    return member.seconds() > 0 ? Value(member.seconds()) : Value(member.for_screen());
}

DynamicWaitContext::DynamicWaitContext(std::shared_ptr<BaseImageCollector> image_collector,
                                       std::optional<bool> skip_waiting, Wait wait, double time_to_appear)
    : image_collector_(std::move(image_collector)), wait_(wait), time_to_appear_(time_to_appear)
{
    // The advice shows the opposite value: skip_waiting=True suggests wait=False.
    if (skip_waiting && !WarningCalledOnce::skip_waiting_argument())
        warn_deprecated(fmt::format("Argument 'skip_waiting' is deprecated and will be removed in future "
                                    "versions. Leave 'skip_waiting' unset and use 'wait' instead: wait={} "
                                    "does the same.",
                                    printed(!*skip_waiting)));
    // An explicit `wait` stays as it is; the old argument only replaces the default.
    if (skip_waiting && wait.is_implicit())
        wait_ = !*skip_waiting;
}

// Has to run before the input, so that the collector is set before the screen can change. A rest
// in seconds needs no preparation.
void DynamicWaitContext::prepare() const
{
    if (wait_.is_implicit())
        image_collector_->begin_input();
    else if (wait_.for_screen())
        image_collector_->reset_scene_stability_transition();
}

void DynamicWaitContext::wait() const
{
    if (wait_.is_implicit()) {
        image_collector_->finish_input(time_to_appear_);
    } else if (wait_.for_screen()) {
        image_collector_->force_wait_for_screen();
        image_collector_->wait_scene_stability_transition();
    } else if (wait_.seconds() > 0) {
        tarvik_sleep(wait_.seconds());
    }
}

std::string DynamicWaitContext::text_form() const
{
    return "DynamicWaitContext(wait=" + wait_.text_form() + ")";
}

}
