/*
 * Keeps one FreeRDP client going on a thread of its own while another thread fetches pictures and
 * sends input. The constructor starts that thread and waits for `state_` to leave `connecting`;
 * `run` connects, `serve` handles events in short rounds under `mutex_`, and after a loss that
 * allows it `run` builds a fresh instance and connects again. The paint callbacks note what has
 * changed, which `picture` uses to decide whether its stored copy is still good. Three counters of
 * inputs sent, asked about and seen tell whether an input may have been lost. The destructor stops
 * the thread and joins it.
 */
#include "tarvik/device/rdp/rdp_session.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/sleep.h"
#include "tarvik/device/rdp/connection_settings.h"
#include "tarvik/device/rdp/rdp_clipboard.h"
#include "tarvik/device/unreachable.h"
#include "tarvik/ipc/frame_store.h"
#include "tarvik/logging/logger.h"

#include <algorithm>
#include <chrono>
#include <fmt/format.h>
#include <freerdp/channels/channels.h>
#include <freerdp/client/channels.h>
#include <freerdp/client/cmdline.h>
#include <freerdp/gdi/gdi.h>
#include <freerdp/gdi/gfx.h>
#include <opencv2/imgproc.hpp>
#include <span>
#include <sys/socket.h>

namespace tarvik {

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto PATIENCE_WITH_SERVER = 30s; // with the logon and the first picture
constexpr auto PATIENCE_WITH_PICTURE = 10s;
constexpr int POINTER_PIXELS = 32 * 32;
constexpr auto PATIENCE_WITH_END = 1s;
constexpr double PATIENCE_WITH_SIGN = 15;    // seconds; a dead connection is noticed earlier
constexpr UINT32 LONGEST_PAUSE = 5;          // seconds between two attempts to reconnect
constexpr DWORD LOOK_AROUND = 100;           // milliseconds until the thread sees that it shall end
constexpr std::size_t VIRTUAL_CHANNELS = 20; // the number of a capability

bool move_mouse(rdpInput& input, int flags, const Point& position)
{
    // The protocol has unsigned 16-bit coordinates. Without the clamp, -5 would wrap to 65531 and
    // land at the far edge instead of at 0.
    auto coordinate = [](int pixels) { return static_cast<UINT16>(std::clamp(pixels, 0, 0xFFFF)); };
    return freerdp_input_send_mouse_event(&input, static_cast<UINT16>(flags), coordinate(position.x),
                                          coordinate(position.y));
}

}

void RDPSession::Free::operator()(freerdp* instance) const
{
    // The context goes first, because it is reached through the instance, which `freerdp_free`
    // releases.
    freerdp_context_free(instance);
    freerdp_free(instance);
}

// `thread_` is the last member, so everything that `run` uses exists before the thread starts.
// `options_` likewise comes before `instance_`, whose settings are made from it.
RDPSession::RDPSession(std::vector<std::string> options, RDPClipboard& clipboard, bool comes_back)
    : options_(std::move(options)), clipboard_(clipboard), instance_(new_instance()), comes_back_(comes_back),
      thread_([this] { run(); })
{
    std::unique_lock lock(mutex_);
    // A session that comes back may be held at a black picture for 10 s in `serve`, so it gets 40
    // s here instead of 30 s.
    const auto patience = PATIENCE_WITH_SERVER + (comes_back ? PATIENCE_WITH_PICTURE : 0s);
    bool has_answer = changed_.wait_for(lock, patience, [this] { return state_ != State::connecting; });
    if (has_answer && problem_.text.empty())
        return;
    // A constructor that throws gets no destructor call, and destroying a joinable thread
    // terminates the program. After the join, `problem_` can be read without the lock.
    end(lock);
    if (!has_answer)
        throw TimeoutError("The connection timed out: the server does not answer as a remote desktop");
    if (problem_.may_pass)
        throw UnreachableError(problem_.text);
    throw ConnectionError(problem_.text);
}

void RDPSession::check_refusal()
{
    std::lock_guard lock(mutex_);
    if (!problem_.text.empty() && !problem_.may_pass)
        throw ConnectionError(problem_.text);
}

RDPSession::~RDPSession()
{
    std::unique_lock lock(mutex_);
    end(lock);
}

// Must be called with the lock held. The waits release it, so that the thread can finish its round
// and enter `ended`.
void RDPSession::end(std::unique_lock<std::mutex>& lock)
{
    wants_end_ = true;
    changed_.notify_all();
    // A new attempt to connect forgets that it was told to stop, so it is told again.
    for (auto start = Clock::now();
         !changed_.wait_for(lock, 50ms, [this] { return state_ == State::ended; });) {
        freerdp_abort_connect(instance_.get());
        if (is_connecting_ && Clock::now() > start + PATIENCE_WITH_END)
            hang_up();
    }
    // `serve` may already have set `ended` while `run` still has to take the mutex in `enter`.
    // Joining with the lock held would then deadlock.
    lock.unlock();
    thread_.join();
}

// While it connects, FreeRDP waits without limit for the answers of a server that is silent.
void RDPSession::hang_up()
{
    HANDLE handles[MAXIMUM_WAIT_OBJECTS];
    DWORD count = freerdp_get_event_handles(instance_->context, handles, MAXIMUM_WAIT_OBJECTS);
    // Shutting the sockets down makes a blocked read return, so `freerdp_connect` fails and the
    // thread goes on. The descriptors stay open, for FreeRDP to close.
    for (HANDLE handle : std::span(handles, count))
        shutdown(GetEventFileDescriptor(handle), SHUT_RDWR); // does nothing to those that are no sockets
}

RDPSession::Instance RDPSession::new_instance()
{
    Instance instance(freerdp_new());
    // Must be set before `freerdp_context_new`, which allocates this many bytes. `Context` begins
    // with FreeRDP's own context, so the callbacks can cast the pointer back and find the session.
    instance->ContextSize = sizeof(Context);
    instance->PreConnect = prepare;
    instance->PostConnect = show;
    instance->PostDisconnect = gdi_free;
    instance->VerifyCertificateEx = refuse_certificate;
    instance->VerifyChangedCertificateEx = refuse_changed_certificate;
    if (!freerdp_context_new(instance.get()))
        throw RuntimeError("FreeRDP cannot build a client");
    reinterpret_cast<Context*>(instance->context)->session = this;
    // The settings exist only once the context has been built.
    apply_options(*instance->settings, options_);
    return instance;
}

// Takes the mutex itself, so a caller that holds it would deadlock.
void RDPSession::enter(State state)
{
    std::lock_guard lock(mutex_);
    state_ = state;
    changed_.notify_all();
}

void RDPSession::run()
{
    try {
        // A first connection that fails leaves the state at `connecting`, so the loop is skipped
        // and nothing is retried. After a session, failures in a row are counted: with a limit of
        // 3 the third one ends the loop, and 0 means no limit.
        UINT32 failures = connect() ? 0 : 1, limit = instance_->settings->AutoReconnectMaxRetries;
        while (state_ == State::reconnecting && !wants_end_ && (failures < limit || limit == 0)) {
            renew_instance();
            problem_ = {};
            failures = connect() ? 0 : failures + 1;
            std::unique_lock lock(mutex_);
            // `problem_` is kept when the loop ends here, for `check_refusal` to report.
            if (failures > 0 && !problem_.may_pass)
                break;
            // Pauses grow 1, 2, 3, 4, 5 seconds and then stay at 5. `end` sets `wants_end_` and
            // notifies, which cuts a pause short.
            if (failures > 0)
                changed_.wait_for(lock, std::chrono::seconds(std::min(failures, LONGEST_PAUSE)),
                                  [this] { return wants_end_.load(); });
        }
    } catch (const std::exception& error) {
        get_logger("core.device.RDPDevice").exception("The remote desktop cannot be connected again", error);
    }
    // Reached after an exception too; without it the waits in the constructor and in `end` would
    // miss the end of the thread.
    enter(State::ended);
}

bool RDPSession::connect()
{
    is_connecting_ = true;
    bool is_connected = freerdp_connect(instance_.get());
    is_connecting_ = false;
    bool has_run = is_connected && serve();
    // A certificate callback may have written a more exact text during the connecting, which is
    // kept. A failure caused by `end` is no problem to report.
    if (!has_run && !wants_end_ && problem_.text.empty())
        problem_ = connection_problem(*instance_);
    freerdp_disconnect(instance_.get());
    return has_run;
}

bool RDPSession::serve()
{
    auto patience_ends = Clock::now() + PATIENCE_WITH_PICTURE;
    for (bool has_run = false;;) {
        HANDLE handles[MAXIMUM_WAIT_OBJECTS];
        DWORD count = freerdp_get_event_handles(instance_->context, handles, MAXIMUM_WAIT_OBJECTS);
        // Waits without the lock, which gives the caller's methods their turn. The result is
        // ignored, since a timeout also has to lead to the look at `wants_end_`.
        WaitForMultipleObjects(count, handles, FALSE, LOOK_AROUND);
        std::lock_guard lock(mutex_);
        if (wants_end_ || count == 0 || !freerdp_check_event_handles(instance_->context) ||
            freerdp_shall_disconnect(instance_.get())) {
            // Comes before the state changes, while the counters and the error still belong to the
            // lost connection. If `has_run` is false, the state stays as it was and `connect`
            // supplies the problem.
            note_loss();
            if (has_run && may_reconnect())
                state_ = State::reconnecting;
            else if (has_run && state_ == State::connecting)
                problem_ = {"The session on the remote desktop ended before it showed anything", true};
            else if (has_run)
                state_ = State::ended;
            return has_run;
        }
        const bool is_patient = Clock::now() < patience_ends;
        // The first painting counts as a session, and so do 10 s without one: an unchanging server
        // may have nothing to paint. The pointer is placed once per connection.
        if (!has_run && (is_painted_ || !is_patient)) {
            has_run = true;
            place_pointer();
        }
        // After a loss, a black picture delays `running` until something shows or the 10 s are
        // over; then black is taken for the real screen.
        if (has_run && state_ != State::running && !(comes_back_ && is_patient && is_black())) {
            state_ = State::running;
            changed_.notify_all();
        }
        ask_for_sign();
    }
}

cv::Mat RDPSession::pixels() const
{
    const rdpGdi& gdi = *instance_->context->gdi;
    // A view without a copy: it is valid only under the lock and until the buffer is resized or
    // freed.
    return cv::Mat(gdi.height, gdi.width, CV_8UC4, gdi.primary_buffer, gdi.stride);
}

// Also with a pointer in it.
bool RDPSession::is_black() const
{
    cv::Mat grey;
    cv::cvtColor(pixels(), grey, cv::COLOR_BGRA2GRAY);
    // Up to 1024 pixels that are not black still count as black, enough for a 32 by 32 pointer.
    return cv::countNonZero(grey) <= POINTER_PIXELS;
}

// Some servers draw the pointer into the picture for as long as a client has not moved it. There it hides
// what it stands on.
void RDPSession::place_pointer()
{
    const rdpGdi& gdi = *instance_->context->gdi;
    const Point place = pointer_.value_or(Point(gdi.width / 2, gdi.height / 2)); // where a new session has it
    // Bypasses `send`, which would lock the mutex that `serve` already holds and count this move
    // as an input.
    move_mouse(*instance_->input, PTR_FLAGS_MOVE, place);
}

// A server doesn't say what it has received. But it deals with everything in order: when it paints what it
// was asked for after an input, it has got that input.
void RDPSession::ask_for_sign()
{
    constexpr RECTANGLE_16 CORNER{0, 0, 15, 15};
    // Inputs sent between two rounds share one request: if `sent_` went from 3 to 5, a single one
    // asks for all up to 5.
    if (asked_ == sent_)
        return;
    asked_ = sent_;
    instance_->update->RefreshRect(instance_->context, 1, &CORNER);
}

void RDPSession::note_loss()
{
    const bool is_ended_by_server = freerdp_error_info(instance_.get()) != ERRINFO_SUCCESS; // as by a logoff
    // With 5 sent and 3 seen, two inputs are in doubt. An earlier mark stays until
    // `take_lost_input` fetches it.
    is_input_lost_ = is_input_lost_ || (seen_ != sent_ && !is_ended_by_server);
    sent_ = asked_ = seen_ = 0;
}

// Not when the server ended the session, as after a logoff.
bool RDPSession::may_reconnect() const
{
    UINT32 reason = freerdp_error_info(instance_.get());
    // `ERRINFO_SUCCESS` means that the server named no reason, as when the network breaks. Of the
    // reasons it can name, only the graphics failure leads to another attempt.
    return instance_->settings->AutoReconnectionEnabled && !wants_end_ &&
           (reason == ERRINFO_SUCCESS || reason == ERRINFO_GRAPHICS_SUBSYSTEM_FAILED);
}

// FreeRDP's own way to connect again leaves its sound channel broken, which ends the new connection at once.
void RDPSession::renew_instance()
{
    // Built before the lock is taken, and the old instance, swapped into `next`, is freed after
    // the lock is released. The cookie lets the server recognise the session it is to resume.
    Instance next = new_instance();
    *next->settings->ServerAutoReconnectCookie = *instance_->settings->ServerAutoReconnectCookie;
    std::lock_guard lock(mutex_);
    std::swap(instance_, next);
    // Otherwise a painting of the old connection would pass for the first picture of the new one.
    is_painted_ = false;
    comes_back_ = true;
}

BOOL RDPSession::prepare(freerdp* instance)
{
    rdpSettings* settings = instance->settings;
    settings->OsMajorType = OSMAJORTYPE_UNIX;
    settings->OsMinorType = OSMINORTYPE_NATIVE_XSERVER;
    // The handlers and the provider are registered before the add-ins load, so that no channel
    // opens unnoticed and the built-in ones are found.
    PubSub_SubscribeChannelConnected(instance->context->pubSub, open_channel);
    PubSub_SubscribeChannelDisconnected(instance->context->pubSub, close_channel);
    freerdp_register_addin_provider(freerdp_channels_load_static_addin_entry, 0);
    return freerdp_client_load_addins(instance->context->channels, settings);
}

BOOL RDPSession::show(freerdp* instance)
{
    // `pixels` relies on this format: four bytes each, blue first. Another one would swap the
    // colours in `picture`.
    if (!gdi_init(instance, PIXEL_FORMAT_BGRX32))
        return FALSE;
    instance->update->BeginPaint = begin_paint;
    instance->update->EndPaint = end_paint;
    instance->update->DesktopResize = resize;
    // FreeRDP ends the session at the first beep that nobody takes.
    instance->update->PlaySound = [](rdpContext*, const PLAY_SOUND_UPDATE*) -> BOOL { return TRUE; };
    return TRUE;
}

BOOL RDPSession::begin_paint(rdpContext* context)
{
    HGDI_WND window = context->gdi->primary->hdc->hwnd;
    // Marks the changed area as empty; drawing fills it, so `end_paint` can skip a paint that
    // changed nothing.
    window->invalid->null = TRUE;
    window->ninvalid = 0;
    return TRUE;
}

BOOL RDPSession::end_paint(rdpContext* context)
{
    if (context->gdi->primary->hdc->hwnd->invalid->null)
        return TRUE;
    RDPSession& own = session(context);
    own.is_painted_ = true;
    own.gives_signs_ = own.gives_signs_ || (own.seen_ != own.asked_ && context->settings->RefreshRect);
    // Set to `asked_`, not `sent_`: with 5 sent and 4 asked about, a painting says nothing of the
    // fifth.
    own.seen_ = own.asked_;
    return TRUE;
}

BOOL RDPSession::resize(rdpContext* context)
{
    return gdi_resize(context->gdi, context->settings->DesktopWidth, context->settings->DesktopHeight);
}

DWORD RDPSession::refuse_certificate(freerdp* instance, const char* host, UINT16, const char*,
                                     const char* subject, const char* issuer, const char* fingerprint, DWORD)
{
    // `connect` fills in a problem only where the text is empty, so this explanation reaches the
    // caller.
    session(instance->context).problem_.text = fmt::format(
        "The certificate of {} is unknown: subject {}, issuer {}, fingerprint {}. If it is the right one, "
        "give "
        "the robot the extra option /cert:fingerprint:sha256:{}, or /cert:tofu to trust the first one seen.",
        host, subject, issuer, fingerprint, fingerprint);
    // 0 refuses the certificate; 1 would accept and store it, 2 accept it for this session.
    return 0;
}

DWORD RDPSession::refuse_changed_certificate(freerdp* instance, const char* host, UINT16, const char*,
                                             const char* subject, const char* issuer, const char* fingerprint,
                                             const char*, const char*, const char* old_fingerprint, DWORD)
{
    session(instance->context).problem_.text =
        fmt::format("The certificate of {} is another one than before: subject {}, issuer {}, fingerprint "
                    "{}, formerly {}. "
                    "If it was renewed, give the robot the extra option /cert:fingerprint:sha256:{}.",
                    host, subject, issuer, fingerprint, old_fingerprint, fingerprint);
    return 0;
}

void RDPSession::open_channel(void* context, ChannelConnectedEventArgs* channel)
{
    auto* base = static_cast<rdpContext*>(context);
    if (std::string_view(channel->name) == CLIPRDR_SVC_CHANNEL_NAME)
        session(base).clipboard_.open(static_cast<CliprdrClientContext*>(channel->pInterface));
    else if (std::string_view(channel->name) == RDPGFX_DVC_CHANNEL_NAME)
        gdi_graphics_pipeline_init(base->gdi, static_cast<RdpgfxClientContext*>(channel->pInterface));
}

void RDPSession::close_channel(void* context, ChannelDisconnectedEventArgs* channel)
{
    auto* base = static_cast<rdpContext*>(context);
    if (std::string_view(channel->name) == CLIPRDR_SVC_CHANNEL_NAME)
        session(base).clipboard_.close();
    else if (std::string_view(channel->name) == RDPGFX_DVC_CHANNEL_NAME)
        gdi_graphics_pipeline_uninit(base->gdi, static_cast<RdpgfxClientContext*>(channel->pInterface));
}

void RDPSession::check_running() const
{
    if (state_ == State::reconnecting)
        throw ReconnectingError("RDP is reconnecting");
    if (state_ != State::running)
        throw ConnectionError("The remote desktop is not connected");
}

Screen RDPSession::picture()
{
    std::lock_guard lock(mutex_);
    check_running();
    if (picture_.empty() || is_painted_) {
        // Copied under the lock, so that `serve` cannot handle a new painting halfway through.
        const cv::Mat shown = pixels();
        cv::Mat frame = new_frame(shown.rows, shown.cols);
        cv::cvtColor(shown, frame, cv::COLOR_BGRA2BGR);
        picture_ = Screen(frame);
        is_painted_ = false;
    }
    return picture_;
}

// `input` runs with the mutex held and must not call a method that locks it. However many events
// it sends, it counts as one input.
void RDPSession::send(const std::function<bool(rdpInput&)>& input)
{
    std::lock_guard lock(mutex_);
    if (state_ != State::running || !input(*instance_->input)) {
        is_input_lost_ = false; // told now
        throw ConnectionError(
            "The connection to the remote desktop is lost. What was typed or clicked in that "
            "moment may have arrived in part.");
    }
    ++sent_;
    last_input_ = monotonic_time();
}

void RDPSession::send_mouse(int flags, const Point& position)
{
    send([&](rdpInput& input) {
        // Stored under the lock, as `place_pointer` reads it on the other thread to put the
        // pointer back after a reconnection.
        pointer_ = position;
        return move_mouse(input, flags, position);
    });
}

bool RDPSession::has_seen_input()
{
    std::lock_guard lock(mutex_);
    if (seen_ != sent_ && monotonic_time() < last_input_ + PATIENCE_WITH_SIGN)
        return false;
    // With an input sent at second 100 and no sign, the answer is false until 115. Then it counts
    // as lost only if this server has given signs before; silence from others proves nothing.
    is_input_lost_ = is_input_lost_ || (seen_ != sent_ && gives_signs_);
    seen_ = sent_;
    return true;
}

bool RDPSession::take_lost_input()
{
    std::lock_guard lock(mutex_);
    return std::exchange(is_input_lost_, false);
}

// xrdp says that it takes Unicode, but silently drops what the keyboard lacks that was announced to it.
// Unlike Windows and servers made with FreeRDP, it tells nothing of virtual channels.
bool RDPSession::takes_unicode()
{
    std::lock_guard lock(mutex_);
    // The capabilities come from the server's answer, so they are read only while connected.
    check_running();
    const rdpSettings& settings = *instance_->settings;
    return settings.UnicodeInput && settings.ReceivedCapabilities[VIRTUAL_CHANNELS];
}

}
