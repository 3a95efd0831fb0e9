#pragma once

#include "tarvik/device/rdp/connection_problem.h"
#include "tarvik/geometry/area.h"
#include "tarvik/image/screen.h"

#include <atomic>
#include <condition_variable>
#include <freerdp/freerdp.h>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace tarvik {

class RDPClipboard;

// One connection to a server, from the constructor to the destructor. FreeRDP works on a thread of its own;
// the methods belong to the caller's.
class RDPSession
{
public:
    // Returns with the first picture. ConnectionError says why there is no session; an UnreachableError may
    // pass. Servers that were just started show black at first: who comes back after a loss, here or by
    // itself, takes that for the screen only when it stays.
    RDPSession(std::vector<std::string> options, RDPClipboard& clipboard, bool comes_back);
    ~RDPSession();
    RDPSession(const RDPSession&) = delete;
    RDPSession& operator=(const RDPSession&) = delete;

    bool is_running() const { return state_ == State::running || state_ == State::reconnecting; }
    bool is_reconnecting() const { return state_ == State::reconnecting; }
    // ConnectionError when it could not reconnect for a reason that stays, as a refused user. Another sign-in
    // could lock the account.
    void check_refusal();

    // ReconnectingError while the connection is lost, ConnectionError after its end.
    Screen picture(); // the same one until the server paints
    // ConnectionError when it may not have arrived.
    void send(const std::function<bool(rdpInput&)>& input);
    void send_mouse(int flags, const Point& position);
    bool takes_unicode();  // every character of it
    bool has_seen_input(); // the server; also when it has given no sign for long
    // Whether the connection was lost, or stood still, with inputs that may not have arrived; once.
    bool take_lost_input();

private:
    enum class State
    {
        connecting,
        running,
        reconnecting,
        ended,
    };
    struct Context // what FreeRDP hands to the callbacks
    {
        rdpContext base;
        RDPSession* session;
    };
    struct Free
    {
        void operator()(freerdp* instance) const;
    };

    using Instance = std::unique_ptr<freerdp, Free>;

    static RDPSession& session(rdpContext* context) { return *reinterpret_cast<Context*>(context)->session; }
    static BOOL prepare(freerdp* instance);
    static BOOL show(freerdp* instance);
    static BOOL begin_paint(rdpContext* context);
    static BOOL end_paint(rdpContext* context);
    static BOOL resize(rdpContext* context);
    static DWORD refuse_certificate(freerdp* instance, const char* host, UINT16 port, const char* common_name,
                                    const char* subject, const char* issuer, const char* fingerprint,
                                    DWORD flags);
    static DWORD refuse_changed_certificate(freerdp* instance, const char* host, UINT16 port,
                                            const char* common_name, const char* subject, const char* issuer,
                                            const char* fingerprint, const char* old_subject,
                                            const char* old_issuer, const char* old_fingerprint, DWORD flags);
    static void open_channel(void* context, ChannelConnectedEventArgs* channel);
    static void close_channel(void* context, ChannelDisconnectedEventArgs* channel);

    Instance new_instance();
    void run();
    bool connect(); // and serve, until the connection ends; whether there was a session
    bool serve();
    cv::Mat pixels() const;
    bool is_black() const;
    void place_pointer();
    void ask_for_sign();
    void note_loss();
    bool may_reconnect() const;
    void renew_instance();
    void enter(State state);
    void end(std::unique_lock<std::mutex>& lock);
    void hang_up();
    void check_running() const; // with the lock

    const std::vector<std::string> options_;
    RDPClipboard& clipboard_;
    Instance instance_;
    // Held by who uses the instance. While it connects it belongs to its thread alone, without the lock.
    std::mutex mutex_;
    std::condition_variable changed_;
    std::atomic<State> state_ = State::connecting;
    std::atomic<bool> wants_end_ = false, is_connecting_ = false;
    bool comes_back_;
    bool is_painted_ = false; // since the last picture
    // Inputs of this connection: how many were sent, up to which one the server was asked for a sign, and up
    // to which one it has given it.
    int sent_ = 0, asked_ = 0, seen_ = 0;
    double last_input_ = 0;
    bool gives_signs_ = false; // some servers never do
    bool is_input_lost_ = false;
    std::optional<Point> pointer_; // where the robot has put it
    Screen picture_;
    ConnectionProblem problem_; // of the present attempt to connect
    std::thread thread_;
};

}
