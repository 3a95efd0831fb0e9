#pragma once

#include "support/tcp_relay.h"
#include "support/temporary_folder.h"
#include "tarvik/geometry/area.h"
#include "tarvik/ipc/free_port.h"

#include <atomic>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

struct rdp_freerdp_peer; // FreeRDP's headers define macros with the names of keys
struct _cliprdr_server_context;

namespace tarvik {

// A remote session with a keyboard and a clipboard that a test looks at and works.
class ScriptedSession
{
public:
    using Files =
        std::map<std::string, std::string>; // contents by names; a name that ends in "\" is a folder

    explicit ScriptedSession(bool takes_unicode = true);
    ~ScriptedSession();

    int port() const { return port_.number(); }
    std::string typed() const;     // as Unicode characters
    std::vector<int> keys() const; // the scan codes, of each press and release
    std::optional<Point> pointer() const;
    std::string password() const; // that the client sent for the logon

    void beep();
    void show_something(); // another picture than before

    void copy_text(const std::string& text);
    void copy_nothing(); // as a text that is never given
    std::string paste_text();
    void copy_files(const Files& files);
    Files paste_files();

private:
    using Bytes = std::vector<std::uint8_t>;

    using Formats = std::vector<std::pair<std::uint32_t, std::string>>;

    void run();
    void serve(rdp_freerdp_peer& client);
    void open_clipboard(void* channels);
    void paint(rdp_freerdp_peer& client, std::uint8_t grey) const;
    void copy(const Formats& formats);
    Bytes ask(const std::function<unsigned()>& request);
    Bytes ask_for_data(const std::string& format);
    void answer(bool is_good, const std::uint8_t* data, std::size_t size);
    Bytes file_list() const;

    const bool takes_unicode_;
    const TemporaryFolder folder_; // of the certificate
    const FreePort port_;
    mutable std::mutex mutex_;
    std::condition_variable changed_;
    std::u16string typed_;
    std::vector<int> keys_;
    std::optional<Point> pointer_;
    std::string password_;
    _cliprdr_server_context* clipboard_ = nullptr;
    std::map<std::string, std::uint32_t> client_formats_; // that of a text has the name "text"
    bool has_client_list_ = false, is_list_taken_ = false;
    std::optional<Bytes> answer_;
    std::optional<std::string> text_; // without one no answer
    std::vector<std::pair<std::string, std::string>> files_;
    std::atomic<bool> is_open_ = false, wants_end_ = false, wants_beep_ = false, wants_picture_ = false;
    std::thread thread_;
};

}
