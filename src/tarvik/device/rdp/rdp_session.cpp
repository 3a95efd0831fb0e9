#include "tarvik/device/rdp/rdp_session.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/device/rdp/connection_problem.h"
#include "tarvik/device/rdp/connection_settings.h"
#include "tarvik/device/rdp/rdp_clipboard.h"
#include "tarvik/ipc/frame_store.h"

#include <chrono>
#include <fmt/format.h>
#include <freerdp/channels/channels.h>
#include <freerdp/client.h>
#include <freerdp/client/channels.h>
#include <freerdp/client/cmdline.h>
#include <freerdp/gdi/gdi.h>
#include <freerdp/gdi/gfx.h>
#include <opencv2/imgproc.hpp>

namespace tarvik {

namespace {

using namespace std::chrono_literals;

constexpr auto PATIENCE_WITH_PICTURE = 10s;
constexpr DWORD LOOK_AROUND = 100; // milliseconds until the thread sees that it shall end

}

void RDPSession::Free::operator()(freerdp* instance) const
{
    freerdp_context_free(instance);
    freerdp_free(instance);
}

RDPSession::RDPSession(const std::vector<std::string>& options, RDPClipboard& clipboard)
    : clipboard_(clipboard), instance_(freerdp_new())
{
    instance_->ContextSize = sizeof(Context);
    instance_->PreConnect = prepare;
    instance_->PostConnect = show;
    instance_->PostDisconnect = gdi_free;
    instance_->VerifyCertificateEx = refuse_certificate;
    instance_->VerifyChangedCertificateEx = refuse_changed_certificate;
    if (!freerdp_context_new(instance_.get()))
        throw RuntimeError("FreeRDP cannot build a client");
    reinterpret_cast<Context*>(instance_->context)->session = this;
    apply_options(*instance_->settings, options);

    thread_ = std::thread([this] { run(); });
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [this] { return state_ != State::connecting; });
    changed_.wait_for(lock, PATIENCE_WITH_PICTURE, [this] { return is_painted_ || state_ == State::ended; });
    if (problem_.empty())
        return;
    lock.unlock();
    thread_.join();
    throw ConnectionError(problem_);
}

RDPSession::~RDPSession()
{
    wants_end_ = true;
    std::unique_lock lock(mutex_);
    // A new attempt to connect forgets that it was told to stop, so it is told again.
    while (!changed_.wait_for(lock, 50ms, [this] { return state_ == State::ended; }))
        freerdp_abort_connect(instance_.get());
    lock.unlock();
    thread_.join();
}

void RDPSession::enter(State state)
{
    std::lock_guard lock(mutex_);
    state_ = state;
    changed_.notify_all();
}

void RDPSession::run()
{
    if (freerdp_connect(instance_.get())) {
        enter(State::running);
        do
            serve();
        while (reconnect());
    }
    if (problem_.empty() && !is_painted_ && picture_.empty())
        problem_ = connection_problem(*instance_);
    freerdp_disconnect(instance_.get());
    enter(State::ended);
}

void RDPSession::serve()
{
    for (bool is_connected = true; is_connected && !wants_end_;) {
        HANDLE handles[MAXIMUM_WAIT_OBJECTS];
        DWORD count = freerdp_get_event_handles(instance_->context, handles, MAXIMUM_WAIT_OBJECTS);
        if (count == 0)
            return;
        WaitForMultipleObjects(count, handles, FALSE, LOOK_AROUND);
        std::lock_guard lock(mutex_);
        is_connected =
            freerdp_check_event_handles(instance_->context) && !freerdp_shall_disconnect(instance_.get());
        if (!is_connected)
            state_ = instance_->settings->AutoReconnectionEnabled && !wants_end_ ? State::reconnecting
                                                                                 : state_.load();
    }
}

bool RDPSession::reconnect()
{
    if (wants_end_ || state_ != State::reconnecting)
        return false;
    auto goes_on = [](freerdp* instance) -> BOOL { return !session(instance->context).wants_end_; };
    if (!client_auto_reconnect_ex(instance_.get(), goes_on))
        return false;
    enter(State::running);
    return true;
}

BOOL RDPSession::prepare(freerdp* instance)
{
    rdpSettings* settings = instance->settings;
    settings->OsMajorType = OSMAJORTYPE_UNIX;
    settings->OsMinorType = OSMINORTYPE_NATIVE_XSERVER;
    PubSub_SubscribeChannelConnected(instance->context->pubSub, open_channel);
    PubSub_SubscribeChannelDisconnected(instance->context->pubSub, close_channel);
    freerdp_register_addin_provider(freerdp_channels_load_static_addin_entry, 0);
    return freerdp_client_load_addins(instance->context->channels, settings);
}

BOOL RDPSession::show(freerdp* instance)
{
    if (!gdi_init(instance, PIXEL_FORMAT_BGRX32))
        return FALSE;
    instance->update->BeginPaint = begin_paint;
    instance->update->EndPaint = end_paint;
    instance->update->DesktopResize = resize;
    return TRUE;
}

BOOL RDPSession::begin_paint(rdpContext* context)
{
    HGDI_WND window = context->gdi->primary->hdc->hwnd;
    window->invalid->null = TRUE;
    window->ninvalid = 0;
    return TRUE;
}

BOOL RDPSession::end_paint(rdpContext* context)
{
    if (!context->gdi->primary->hdc->hwnd->invalid->null) {
        session(context).is_painted_ = true;
        session(context).changed_.notify_all();
    }
    return TRUE;
}

BOOL RDPSession::resize(rdpContext* context)
{
    return gdi_resize(context->gdi, context->settings->DesktopWidth, context->settings->DesktopHeight);
}

DWORD RDPSession::refuse_certificate(freerdp* instance, const char* host, UINT16, const char*,
                                     const char* subject, const char* issuer, const char* fingerprint, DWORD)
{
    session(instance->context).problem_ = fmt::format(
        "The certificate of {} is unknown: subject {}, issuer {}, fingerprint {}. If it is the right "
        "one, give the robot the extra option /cert:fingerprint:sha256:{}, or /cert:tofu to trust "
        "the first one seen.",
        host, subject, issuer, fingerprint, fingerprint);
    return 0;
}

DWORD RDPSession::refuse_changed_certificate(freerdp* instance, const char* host, UINT16, const char*,
                                             const char* subject, const char* issuer, const char* fingerprint,
                                             const char*, const char*, const char* old_fingerprint, DWORD)
{
    session(instance->context).problem_ =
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
        const rdpGdi& gdi = *instance_->context->gdi;
        cv::Mat pixels(gdi.height, gdi.width, CV_8UC4, gdi.primary_buffer, gdi.stride);
        cv::Mat frame = new_frame(gdi.height, gdi.width);
        cv::cvtColor(pixels, frame, cv::COLOR_BGRA2BGR);
        picture_ = Screen(frame);
        is_painted_ = false;
    }
    return picture_;
}

void RDPSession::send(const std::function<bool(rdpInput&)>& input)
{
    std::lock_guard lock(mutex_);
    check_running();
    if (!input(*instance_->input))
        throw ConnectionError("The remote desktop took no input. Its connection is likely lost.");
}

bool RDPSession::takes_unicode() const
{
    return instance_->settings->UnicodeInput;
}

}
