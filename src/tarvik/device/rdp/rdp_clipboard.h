#pragma once

#include "tarvik/device/rdp/clipboard_files.h"

#include <chrono>
#include <condition_variable>
#include <freerdp/client/cliprdr.h>
#include <functional>
#include <mutex>
#include <optional>

namespace tarvik {

// The clipboard of the session. What is put there stays here until a program of the session asks for it.
// Everything throws a ClipboardException when the session has no clipboard or does not answer.
class RDPClipboard
{
public:
    void wait();                   // until the session offers it, some time after the logon
    std::string load_text();       // empty when there is none
    std::string text_to_restore(); // empty, too, where the session does not tell it soon
    void save_text(const std::string& text);
    int readings() const;                                 // how often the session has taken a text
    void load_files(const std::filesystem::path& folder); // stores the session's files there
    void save_files(const std::filesystem::path& path);
    bool is_file_transfer_finished() const; // the session has read all files that it was given

    // The connection's side: FreeRDP opens the channel, also after each reconnection.
    void open(CliprdrClientContext* channel);
    void close();

private:
    using Bytes = std::vector<std::uint8_t>;
    using Lock = std::unique_lock<std::mutex>;
    struct Answer
    {
        bool is_good;
        Bytes content;
    };
    struct OfferedFile
    {
        ClipboardFile file;
        std::uint64_t read = 0; // so many bytes by the session
    };

    template <auto HANDLER, class Message>
    static UINT receive(CliprdrClientContext* channel, const Message* message);
    void on_ready(const CLIPRDR_MONITOR_READY&);
    void on_formats(const CLIPRDR_FORMAT_LIST& list);
    void on_formats_taken(const CLIPRDR_FORMAT_LIST_RESPONSE& response);
    void on_data_wanted(const CLIPRDR_FORMAT_DATA_REQUEST& request);
    void on_data(const CLIPRDR_FORMAT_DATA_RESPONSE& response);
    void on_file_wanted(const CLIPRDR_FILE_CONTENTS_REQUEST& request);
    void on_file(const CLIPRDR_FILE_CONTENTS_RESPONSE& response);

    Lock lock_when_ready();
    void announce(); // what there is to have here
    void offer(Lock& lock);
    Bytes ask(Lock& lock, const std::function<UINT()>& request, std::chrono::seconds patience);
    Bytes ask_for_data(Lock& lock, std::uint32_t format, std::chrono::seconds patience);
    std::string text_within(std::chrono::seconds patience);
    Bytes ask_for_file(Lock& lock, std::uint32_t index, std::uint64_t position, std::uint32_t size);
    void store(Lock& lock, std::uint32_t index, const ClipboardFile& file,
               const std::filesystem::path& target);
    Bytes data_for(std::uint32_t format);
    Bytes part_of_file(const CLIPRDR_FILE_CONTENTS_REQUEST& request);

    mutable std::mutex mutex_;
    std::condition_variable changed_;
    CliprdrClientContext* channel_ = nullptr;
    bool is_ready_ = false;
    int lists_on_the_way_ = 0;
    bool is_list_taken_ = false;
    std::optional<Answer> answer_;
    std::uint32_t stream_ = 0; // numbers the requests for parts of files

    bool is_own_ = false; // what was put there last came from here
    bool has_guest_text_ = false;
    std::optional<std::uint32_t> guest_file_list_; // its format's number
    std::optional<std::string> text_;
    int readings_ = 0;
    std::vector<OfferedFile> files_;
    bool is_list_read_ = false; // of the files
};

}
