#include "tarvik/device/rdp/rdp_clipboard.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/base/text.h"
#include "tarvik/device/rdp/utf16.h"
#include "tarvik/ipc/file_descriptor.h"
#include "tarvik/logging/logger.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>
#include <winpr/user.h>

namespace tarvik {

namespace {

using namespace std::chrono_literals;

constexpr auto PATIENCE_WITH_CHANNEL = 10s; // the session opens it some time after the logon
constexpr auto PATIENCE_WITH_ANSWER = 30s;
constexpr auto PATIENCE_WITH_FORMER_TEXT = 5s;
constexpr std::uint32_t FILE_LIST = 0xC001, FILE_CONTENTS = 0xC002; // our numbers for named formats
constexpr std::uint32_t PART_OF_FILE = 1 << 20;                     // bytes
constexpr UINT32 CAPABILITIES = CB_USE_LONG_FORMAT_NAMES | CB_STREAM_FILECLIP_ENABLED |
                                CB_FILECLIP_NO_FILE_PATHS | CB_HUGE_FILE_SUPPORT_ENABLED;

std::vector<std::uint8_t> to_windows_text(const std::string& text)
{
    std::u16string units = to_utf16(replace_all(replace_all(text, "\r\n", "\n"), "\n", "\r\n"));
    std::vector<std::uint8_t> bytes((units.size() + 1) * sizeof(char16_t));
    std::memcpy(bytes.data(), units.c_str(), bytes.size());
    return bytes;
}

std::string from_windows_text(const std::vector<std::uint8_t>& bytes)
{
    std::u16string units(bytes.size() / sizeof(char16_t), 0);
    std::memcpy(units.data(), bytes.data(), units.size() * sizeof(char16_t));
    return replace_all(from_utf16(units.substr(0, units.find(u'\0'))), "\r\n", "\n");
}

// Also where a link in the folder leads elsewhere.
bool is_below(const std::filesystem::path& path, const std::filesystem::path& folder)
{
    std::filesystem::path way = std::filesystem::weakly_canonical(path).lexically_relative(folder);
    return !way.empty() && *way.begin() != "..";
}

}

// FreeRDP calls from C, where no exception may pass, and ends the session when it is told of an error.
template <auto HANDLER, class Message>
UINT RDPClipboard::receive(CliprdrClientContext* channel, const Message* message)
{
    auto& clipboard = *static_cast<RDPClipboard*>(channel->custom);
    std::lock_guard lock(clipboard.mutex_);
    try {
        (clipboard.*HANDLER)(*message);
    } catch (const std::exception& error) {
        get_logger("core.device.RDPDevice").exception("A message about the clipboard failed", error);
    }
    clipboard.changed_.notify_all();
    return CHANNEL_RC_OK;
}

void RDPClipboard::open(CliprdrClientContext* channel)
{
    std::lock_guard lock(mutex_);
    channel_ = channel;
    channel->custom = this;
    channel->MonitorReady = receive<&RDPClipboard::on_ready>;
    channel->ServerFormatList = receive<&RDPClipboard::on_formats>;
    channel->ServerFormatListResponse = receive<&RDPClipboard::on_formats_taken>;
    channel->ServerFormatDataRequest = receive<&RDPClipboard::on_data_wanted>;
    channel->ServerFormatDataResponse = receive<&RDPClipboard::on_data>;
    channel->ServerFileContentsRequest = receive<&RDPClipboard::on_file_wanted>;
    channel->ServerFileContentsResponse = receive<&RDPClipboard::on_file>;
}

void RDPClipboard::close()
{
    std::lock_guard lock(mutex_);
    channel_ = nullptr;
    is_ready_ = false;
    lists_on_the_way_ = 0;
    changed_.notify_all();
}

void RDPClipboard::on_ready(const CLIPRDR_MONITOR_READY&)
{
    CLIPRDR_GENERAL_CAPABILITY_SET general{CB_CAPSTYPE_GENERAL, CB_CAPSTYPE_GENERAL_LEN, CB_CAPS_VERSION_2,
                                           CAPABILITIES};
    CLIPRDR_CAPABILITIES capabilities{};
    capabilities.cCapabilitiesSets = 1;
    capabilities.capabilitySets = reinterpret_cast<CLIPRDR_CAPABILITY_SET*>(&general);
    channel_->ClientCapabilities(channel_, &capabilities);
    announce();
    is_ready_ = true;
}

void RDPClipboard::announce()
{
    std::string list_name(FILE_LIST_FORMAT), contents_name = "FileContents";
    std::vector<CLIPRDR_FORMAT> formats;
    if (is_own_ && text_)
        formats = {{CF_UNICODETEXT, nullptr}};
    else if (is_own_)
        formats = {{FILE_LIST, list_name.data()}, {FILE_CONTENTS, contents_name.data()}};
    CLIPRDR_FORMAT_LIST list{};
    list.msgType = CB_FORMAT_LIST;
    list.numFormats = static_cast<UINT32>(formats.size());
    list.formats = formats.data();
    if (channel_->ClientFormatList(channel_, &list) == CHANNEL_RC_OK)
        ++lists_on_the_way_;
}

void RDPClipboard::on_formats_taken(const CLIPRDR_FORMAT_LIST_RESPONSE& response)
{
    --lists_on_the_way_;
    is_list_taken_ = (response.msgFlags & CB_RESPONSE_OK) != 0;
}

void RDPClipboard::on_formats(const CLIPRDR_FORMAT_LIST& list)
{
    is_own_ = false;
    has_guest_text_ = false;
    guest_file_list_.reset();
    for (UINT32 i = 0; i < list.numFormats; ++i) {
        const CLIPRDR_FORMAT& format = list.formats[i];
        has_guest_text_ = has_guest_text_ || format.formatId == CF_UNICODETEXT;
        if (format.formatName && format.formatName == FILE_LIST_FORMAT)
            guest_file_list_ = format.formatId;
    }
    CLIPRDR_FORMAT_LIST_RESPONSE response{};
    response.msgType = CB_FORMAT_LIST_RESPONSE;
    response.msgFlags = CB_RESPONSE_OK;
    channel_->ClientFormatListResponse(channel_, &response);
}

void RDPClipboard::on_data_wanted(const CLIPRDR_FORMAT_DATA_REQUEST& request)
{
    Bytes data = data_for(request.requestedFormatId);
    CLIPRDR_FORMAT_DATA_RESPONSE response{};
    response.msgType = CB_FORMAT_DATA_RESPONSE;
    response.msgFlags = data.empty() ? CB_RESPONSE_FAIL : CB_RESPONSE_OK;
    response.dataLen = static_cast<UINT32>(data.size());
    response.requestedFormatData = data.data();
    channel_->ClientFormatDataResponse(channel_, &response);
    if (request.requestedFormatId == CF_UNICODETEXT)
        ++readings_;
}

RDPClipboard::Bytes RDPClipboard::data_for(std::uint32_t format)
{
    if (format == CF_UNICODETEXT && text_)
        return to_windows_text(*text_);
    if (format != FILE_LIST || files_.empty())
        return {};
    std::vector<ClipboardFile> files;
    std::ranges::transform(files_, std::back_inserter(files), &OfferedFile::file);
    is_list_read_ = true;
    return write_file_list(files);
}

void RDPClipboard::on_data(const CLIPRDR_FORMAT_DATA_RESPONSE& response)
{
    answer_ = {(response.msgFlags & CB_RESPONSE_OK) != 0, {}};
    if (answer_->is_good)
        answer_->content.assign(response.requestedFormatData,
                                response.requestedFormatData + response.dataLen);
}

void RDPClipboard::on_file_wanted(const CLIPRDR_FILE_CONTENTS_REQUEST& request)
{
    CLIPRDR_FILE_CONTENTS_RESPONSE response{};
    response.msgType = CB_FILECONTENTS_RESPONSE;
    response.msgFlags = CB_RESPONSE_OK;
    response.streamId = request.streamId;
    Bytes part;
    try {
        part = part_of_file(request);
    } catch (const std::exception&) { // a file that is gone
        response.msgFlags = CB_RESPONSE_FAIL;
    }
    response.cbRequested = static_cast<UINT32>(part.size());
    response.requestedData = part.data();
    channel_->ClientFileContentsResponse(channel_, &response);
}

RDPClipboard::Bytes RDPClipboard::part_of_file(const CLIPRDR_FILE_CONTENTS_REQUEST& request)
{
    OfferedFile& offered = files_.at(request.listIndex);
    if (request.dwFlags & FILECONTENTS_SIZE) {
        Bytes size(sizeof offered.file.size);
        std::memcpy(size.data(), &offered.file.size, size.size());
        return size;
    }
    std::uint64_t position = std::uint64_t{request.nPositionHigh} << 32 | request.nPositionLow;
    Bytes part(std::min<std::uint64_t>(request.cbRequested,
                                       offered.file.size - std::min(position, offered.file.size)));
    FileDescriptor file(checked(::open(offered.file.path.c_str(), O_RDONLY | O_CLOEXEC), "Opening a file"));
    auto size = checked(
        static_cast<int>(pread(file.number(), part.data(), part.size(), static_cast<off_t>(position))),
        "Reading a file");
    part.resize(static_cast<std::size_t>(size));
    offered.read = std::max(offered.read, position + part.size());
    return part;
}

void RDPClipboard::on_file(const CLIPRDR_FILE_CONTENTS_RESPONSE& response)
{
    if (response.streamId != stream_)
        return; // too late
    answer_ = {(response.msgFlags & CB_RESPONSE_OK) != 0, {}};
    if (answer_->is_good)
        answer_->content.assign(response.requestedData, response.requestedData + response.cbRequested);
}

RDPClipboard::Lock RDPClipboard::lock_when_ready()
{
    Lock lock(mutex_);
    if (!changed_.wait_for(lock, PATIENCE_WITH_CHANNEL, [this] { return is_ready_; }))
        throw ClipboardException("The remote desktop offers no clipboard");
    return lock;
}

void RDPClipboard::offer(Lock& lock)
{
    is_own_ = true;
    announce();
    if (!changed_.wait_for(lock, PATIENCE_WITH_ANSWER, [this] { return lists_on_the_way_ <= 0; }) ||
        !is_ready_ || !is_list_taken_)
        throw ClipboardException("The remote desktop did not take the new content of the clipboard");
}

void RDPClipboard::wait()
{
    lock_when_ready();
}

void RDPClipboard::save_text(const std::string& text)
{
    Lock lock = lock_when_ready();
    text_ = text;
    files_.clear();
    offer(lock);
}

int RDPClipboard::readings() const
{
    std::lock_guard lock(mutex_);
    return readings_;
}

void RDPClipboard::save_files(const std::filesystem::path& path)
{
    std::vector<ClipboardFile> files = files_to_offer(path);
    write_file_list(files); // refuses what does not fit while the caller can hear it
    Lock lock = lock_when_ready();
    text_.reset();
    files_.clear();
    std::ranges::transform(files, std::back_inserter(files_),
                           [](const ClipboardFile& file) { return OfferedFile{file}; });
    is_list_read_ = false;
    offer(lock);
}

bool RDPClipboard::is_file_transfer_finished() const
{
    std::lock_guard lock(mutex_);
    return is_list_read_ && std::ranges::all_of(files_, [](const OfferedFile& offered) {
               return offered.file.is_folder || offered.read >= offered.file.size;
           });
}

RDPClipboard::Bytes RDPClipboard::ask(Lock& lock, const std::function<UINT()>& request,
                                      std::chrono::seconds patience)
{
    answer_.reset();
    bool is_sent = channel_ && request() == CHANNEL_RC_OK;
    if (!is_sent || !changed_.wait_for(lock, patience, [this] { return answer_ || !channel_; }))
        throw ClipboardException("The remote desktop does not answer about its clipboard");
    if (!answer_ || !answer_->is_good)
        throw ClipboardException("The remote desktop could not give the content of its clipboard");
    return std::move(answer_->content);
}

RDPClipboard::Bytes RDPClipboard::ask_for_data(Lock& lock, std::uint32_t format,
                                               std::chrono::seconds patience)
{
    const auto request = [this, format] {
        CLIPRDR_FORMAT_DATA_REQUEST request{};
        request.msgType = CB_FORMAT_DATA_REQUEST;
        request.requestedFormatId = format;
        return channel_->ClientFormatDataRequest(channel_, &request);
    };
    return ask(lock, request, patience);
}

std::string RDPClipboard::text_within(std::chrono::seconds patience)
{
    Lock lock = lock_when_ready();
    if (is_own_)
        return text_.value_or("");
    return has_guest_text_ ? from_windows_text(ask_for_data(lock, CF_UNICODETEXT, patience)) : "";
}

std::string RDPClipboard::load_text()
{
    return text_within(PATIENCE_WITH_ANSWER);
}

// xrdp never answers where the text is empty.
std::string RDPClipboard::text_to_restore()
{
    wait();
    try {
        return text_within(PATIENCE_WITH_FORMER_TEXT);
    } catch (const ClipboardException& error) {
        get_logger("core.device.RDPDevice").debug(fmt::format("The former text gets lost: {}", error.what()));
        return "";
    }
}

void RDPClipboard::load_files(const std::filesystem::path& folder)
{
    Lock lock = lock_when_ready();
    if (is_own_ || !guest_file_list_)
        return;
    std::filesystem::create_directories(folder);
    std::filesystem::path root = std::filesystem::canonical(folder);
    std::vector<ClipboardFile> files =
        read_file_list(ask_for_data(lock, *guest_file_list_, PATIENCE_WITH_ANSWER));
    for (std::uint32_t index = 0; index < files.size(); ++index) {
        std::filesystem::path target = root / files[index].path;
        if (!is_below(target.parent_path() / "file", root))
            throw ClipboardException(fmt::format("'{}' would be stored outside of {}: a link leads there",
                                                 files[index].guest_name, root.string()));
        std::filesystem::create_directories(files[index].is_folder ? target : target.parent_path());
        if (!files[index].is_folder)
            store(lock, index, files[index], target);
    }
}

// Under another name until it is complete.
void RDPClipboard::store(Lock& lock, std::uint32_t index, const ClipboardFile& file,
                         const std::filesystem::path& target)
{
    std::filesystem::path unfinished = target.parent_path() / (".tarvik-" + uuid4());
    try {
        FileDescriptor output(checked(
            ::open(unfinished.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666), "Creating a file"));
        for (std::uint64_t position = 0; position < file.size;) {
            auto wanted =
                static_cast<std::uint32_t>(std::min<std::uint64_t>(PART_OF_FILE, file.size - position));
            Bytes part = ask_for_file(lock, index, position, wanted);
            if (part.empty())
                throw ClipboardException(
                    fmt::format("The remote desktop sent only a part of '{}'", file.guest_name));
            position += part.size();
            checked(write(output.number(), part.data(), part.size()) == static_cast<ssize_t>(part.size())
                        ? 0
                        : -1,
                    "Writing a file");
        }
        std::filesystem::rename(unfinished, target);
    } catch (const std::exception&) {
        std::error_code ignored;
        std::filesystem::remove(unfinished, ignored);
        throw;
    }
}

RDPClipboard::Bytes RDPClipboard::ask_for_file(Lock& lock, std::uint32_t index, std::uint64_t position,
                                               std::uint32_t size)
{
    const auto request = [&] {
        CLIPRDR_FILE_CONTENTS_REQUEST request{};
        request.msgType = CB_FILECONTENTS_REQUEST;
        request.streamId = ++stream_;
        request.listIndex = index;
        request.dwFlags = FILECONTENTS_RANGE;
        request.nPositionLow = static_cast<UINT32>(position);
        request.nPositionHigh = static_cast<UINT32>(position >> 32);
        request.cbRequested = size;
        return channel_->ClientFileContentsRequest(channel_, &request);
    };
    return ask(lock, request, PATIENCE_WITH_ANSWER);
}

}
