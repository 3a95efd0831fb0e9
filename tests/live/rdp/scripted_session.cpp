#include "scripted_session.h"

#include "support/processes.h"
#include "support/waiting.h"
#include "tarvik/device/rdp/utf16.h"

#include <chrono>
#include <cstring>
#include <fmt/format.h>
#include <freerdp/channels/channels.h>
#include <freerdp/channels/wtsvc.h>
#include <freerdp/listener.h>
#include <freerdp/peer.h>
#include <freerdp/server/cliprdr.h>
#include <memory>
#include <winpr/file.h>
#include <winpr/user.h>
#include <winpr/wtsapi.h>

namespace tarvik {

namespace {

using namespace std::chrono_literals;

constexpr std::uint32_t FILE_LIST = 0xC0F7;
constexpr std::uint32_t PART = 50'000; // bytes of a file at once

ScriptedSession* served = nullptr; // most callbacks get nothing of ours

void check(bool condition, const char* what)
{
    if (!condition)
        throw std::runtime_error(what);
}

}

ScriptedSession::ScriptedSession(bool takes_unicode) : takes_unicode_(takes_unicode)
{
    output_of(
        fmt::format("cd {} && openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=localhost -keyout key -out "
                    "certificate",
                    folder_.path().string()));
    setenv("XDG_CONFIG_HOME", folder_.path().c_str(), 1); // the certificates that clients know
    WTSRegisterWtsApiFunctionTable(FreeRDP_InitWtsApi());
    served = this;
    thread_ = std::thread([this] { run(); });
    comes_true([this] { return is_open_.load(); });
}

ScriptedSession::~ScriptedSession()
{
    wants_end_ = true;
    thread_.join();
    unsetenv("XDG_CONFIG_HOME");
}

void ScriptedSession::run()
{
    std::unique_ptr<freerdp_listener, decltype(&freerdp_listener_free)> listener(freerdp_listener_new(),
                                                                                 freerdp_listener_free);
    listener->PeerAccepted = [](freerdp_listener*, freerdp_peer* client) -> BOOL {
        served->serve(*client);
        return TRUE;
    };
    listener->Open(listener.get(), "127.0.0.1", static_cast<UINT16>(port()));
    is_open_ = true;
    while (!wants_end_) {
        HANDLE handles[8];
        WaitForMultipleObjects(listener->GetEventHandles(listener.get(), handles, 8), handles, FALSE, 20);
        listener->CheckFileDescriptor(listener.get());
    }
    listener->Close(listener.get());
}

void ScriptedSession::serve(freerdp_peer& client)
{
    client.ContextSize = sizeof(rdpContext);
    freerdp_peer_context_new(&client);
    rdpSettings* settings = client.settings;
    freerdp_settings_set_string(settings, FreeRDP_CertificateFile, (folder_.path() / "certificate").c_str());
    freerdp_settings_set_string(settings, FreeRDP_PrivateKeyFile, (folder_.path() / "key").c_str());
    settings->RdpSecurity = settings->NlaSecurity = FALSE;
    settings->TlsSecurity = settings->SurfaceCommandsEnabled = TRUE;
    settings->UnicodeInput = takes_unicode_;
    client.PostConnect = [](freerdp_peer* peer) -> BOOL {
        std::lock_guard lock(served->mutex_);
        served->password_ = peer->settings->Password ? peer->settings->Password : "";
        return TRUE;
    };
    client.Activate = [](freerdp_peer* peer) -> BOOL {
        served->paint(*peer, 0x55);
        return TRUE;
    };
    client.Initialize(&client);
    client.input->UnicodeKeyboardEvent = [](rdpInput*, UINT16 flags, UINT16 unit) -> BOOL {
        std::lock_guard lock(served->mutex_);
        if (!(flags & KBD_FLAGS_RELEASE))
            served->typed_ += static_cast<char16_t>(unit);
        return TRUE;
    };
    client.input->KeyboardEvent = [](rdpInput*, UINT16, UINT16 code) -> BOOL {
        std::lock_guard lock(served->mutex_);
        served->keys_.push_back(code);
        return TRUE;
    };
    client.input->MouseEvent = [](rdpInput*, UINT16, UINT16 x, UINT16 y) -> BOOL {
        std::lock_guard lock(served->mutex_);
        served->pointer_ = Point{x, y};
        return TRUE;
    };

    HANDLE channels = WTSOpenServerA(reinterpret_cast<LPSTR>(client.context));
    while (!wants_end_) {
        HANDLE handles[32];
        DWORD count = client.GetEventHandles(&client, handles, 31);
        handles[count++] = WTSVirtualChannelManagerGetEventHandle(channels);
        WaitForMultipleObjects(count, handles, FALSE, 20);
        if (!client.CheckFileDescriptor(&client) || !WTSVirtualChannelManagerCheckFileDescriptor(channels))
            break;
        if (!clipboard_ && client.activated &&
            WTSVirtualChannelManagerIsChannelJoined(channels, CLIPRDR_SVC_CHANNEL_NAME))
            open_clipboard(channels);
        if (wants_beep_) {
            const PLAY_SOUND_UPDATE beep{.duration = 100, .frequency = 440};
            client.update->PlaySound(client.context, &beep);
            wants_beep_ = false;
        }
        if (wants_picture_) {
            paint(client, 0xAA);
            wants_picture_ = false;
        }
    }
    if (clipboard_) {
        clipboard_->Stop(clipboard_);
        cliprdr_server_context_free(clipboard_);
        clipboard_ = nullptr;
    }
    WTSCloseServer(channels);
    client.Disconnect(&client);
    freerdp_peer_context_free(&client);
    freerdp_peer_free(&client);
}

// A client waits for its first picture.
void ScriptedSession::paint(freerdp_peer& client, std::uint8_t grey) const
{
    std::vector<BYTE> pixels(64 * 64 * 4, grey);
    SURFACE_BITS_COMMAND bits{};
    bits.cmdType = CMDTYPE_SET_SURFACE_BITS;
    bits.destRight = bits.destBottom = bits.bmp.width = bits.bmp.height = 64;
    bits.bmp.bpp = 32;
    bits.bmp.bitmapData = pixels.data();
    bits.bmp.bitmapDataLength = static_cast<UINT32>(pixels.size());
    client.update->SurfaceBits(client.context, &bits);
}

std::string ScriptedSession::typed() const
{
    std::lock_guard lock(mutex_);
    return from_utf16(typed_);
}

std::vector<int> ScriptedSession::keys() const
{
    std::lock_guard lock(mutex_);
    return keys_;
}

std::optional<Point> ScriptedSession::pointer() const
{
    std::lock_guard lock(mutex_);
    return pointer_;
}

std::string ScriptedSession::password() const
{
    std::lock_guard lock(mutex_);
    return password_;
}

void ScriptedSession::beep()
{
    wants_beep_ = true;
    comes_true([this] { return !wants_beep_; });
}

void ScriptedSession::show_something()
{
    wants_picture_ = true;
    comes_true([this] { return !wants_picture_; });
}

void ScriptedSession::open_clipboard(HANDLE channels)
{
    std::lock_guard lock(mutex_);
    clipboard_ = cliprdr_server_context_new(channels);
    clipboard_->autoInitializationSequence = clipboard_->useLongFormatNames = TRUE;
    clipboard_->streamFileClipEnabled = clipboard_->fileClipNoFilePaths = clipboard_->hasHugeFileSupport =
        TRUE;
    clipboard_->ClientFormatList = [](CliprdrServerContext* channel,
                                      const CLIPRDR_FORMAT_LIST* list) -> UINT {
        auto& self = *served;
        std::lock_guard lock(self.mutex_);
        self.client_formats_.clear();
        for (UINT32 i = 0; i < list->numFormats; ++i) {
            const CLIPRDR_FORMAT& format = list->formats[i];
            std::string name = format.formatId == CF_UNICODETEXT ? "text" : "";
            self.client_formats_[format.formatName ? format.formatName : name] = format.formatId;
        }
        self.has_client_list_ = true;
        CLIPRDR_FORMAT_LIST_RESPONSE response{};
        response.msgType = CB_FORMAT_LIST_RESPONSE;
        response.msgFlags = CB_RESPONSE_OK;
        self.changed_.notify_all();
        return channel->ServerFormatListResponse(channel, &response);
    };
    clipboard_->ClientFormatListResponse = [](CliprdrServerContext*,
                                              const CLIPRDR_FORMAT_LIST_RESPONSE*) -> UINT {
        std::lock_guard lock(served->mutex_);
        served->is_list_taken_ = true;
        served->changed_.notify_all();
        return CHANNEL_RC_OK;
    };
    clipboard_->ClientFormatDataRequest = [](CliprdrServerContext* channel,
                                             const CLIPRDR_FORMAT_DATA_REQUEST* request) -> UINT {
        auto& self = *served;
        std::lock_guard lock(self.mutex_);
        Bytes data = self.file_list();
        std::u16string text = to_utf16(self.text_.value_or("")) + u'\0';
        if (request->requestedFormatId == CF_UNICODETEXT && !self.text_)
            return CHANNEL_RC_OK;
        if (request->requestedFormatId == CF_UNICODETEXT)
            data.assign(reinterpret_cast<BYTE*>(text.data()),
                        reinterpret_cast<BYTE*>(text.data() + text.size()));
        CLIPRDR_FORMAT_DATA_RESPONSE response{};
        response.msgType = CB_FORMAT_DATA_RESPONSE;
        response.msgFlags = CB_RESPONSE_OK;
        response.dataLen = static_cast<UINT32>(data.size());
        response.requestedFormatData = data.data();
        return channel->ServerFormatDataResponse(channel, &response);
    };
    clipboard_->ClientFileContentsRequest = [](CliprdrServerContext* channel,
                                               const CLIPRDR_FILE_CONTENTS_REQUEST* request) -> UINT {
        auto& self = *served;
        std::lock_guard lock(self.mutex_);
        std::string part = self.files_.at(request->listIndex)
                               .second.substr(request->nPositionLow, std::min(request->cbRequested, PART));
        CLIPRDR_FILE_CONTENTS_RESPONSE response{};
        response.msgType = CB_FILECONTENTS_RESPONSE;
        response.msgFlags = CB_RESPONSE_OK;
        response.streamId = request->streamId;
        response.cbRequested = static_cast<UINT32>(part.size());
        response.requestedData = reinterpret_cast<const BYTE*>(part.data());
        return channel->ServerFileContentsResponse(channel, &response);
    };
    clipboard_->ClientFormatDataResponse = [](CliprdrServerContext*,
                                              const CLIPRDR_FORMAT_DATA_RESPONSE* response) -> UINT {
        served->answer(response->msgFlags & CB_RESPONSE_OK, response->requestedFormatData, response->dataLen);
        return CHANNEL_RC_OK;
    };
    clipboard_->ClientFileContentsResponse = [](CliprdrServerContext*,
                                                const CLIPRDR_FILE_CONTENTS_RESPONSE* response) -> UINT {
        served->answer(response->msgFlags & CB_RESPONSE_OK, response->requestedData, response->cbRequested);
        return CHANNEL_RC_OK;
    };
    clipboard_->Start(clipboard_);
}

void ScriptedSession::answer(bool is_good, const BYTE* data, std::size_t size)
{
    std::lock_guard lock(mutex_);
    answer_ = is_good ? Bytes(data, data + size) : Bytes();
    changed_.notify_all();
}

void ScriptedSession::copy(const Formats& formats)
{
    std::unique_lock lock(mutex_);
    check(changed_.wait_for(lock, 10s, [this] { return has_client_list_; }),
          "The client sent no list of formats");
    is_list_taken_ = false;
    std::vector<CLIPRDR_FORMAT> entries;
    for (const auto& [number, name] : formats)
        entries.push_back({number, name.empty() ? nullptr : const_cast<char*>(name.c_str())});
    CLIPRDR_FORMAT_LIST list{};
    list.msgType = CB_FORMAT_LIST;
    list.numFormats = static_cast<UINT32>(entries.size());
    list.formats = entries.data();
    clipboard_->ServerFormatList(clipboard_, &list);
    check(changed_.wait_for(lock, 10s, [this] { return is_list_taken_; }),
          "The client did not take the formats");
}

void ScriptedSession::copy_text(const std::string& text)
{
    {
        std::lock_guard lock(mutex_);
        text_ = text;
    }
    copy({{CF_TEXT, ""}, {CF_UNICODETEXT, ""}});
}

void ScriptedSession::copy_nothing()
{
    {
        std::lock_guard lock(mutex_);
        text_.reset();
    }
    copy({{CF_UNICODETEXT, ""}});
}

void ScriptedSession::copy_files(const Files& files)
{
    {
        std::lock_guard lock(mutex_);
        files_.assign(files.begin(), files.end());
    }
    copy({{FILE_LIST, "FileGroupDescriptorW"}, {FILE_LIST + 1, "FileContents"}});
}

ScriptedSession::Bytes ScriptedSession::file_list() const
{
    std::vector<FILEDESCRIPTORW> descriptors;
    for (const auto& [name, content] : files_) {
        FILEDESCRIPTORW descriptor{};
        bool is_folder = name.ends_with('\\');
        std::ranges::copy(to_utf16(is_folder ? name.substr(0, name.size() - 1) : name), descriptor.cFileName);
        descriptor.dwFlags = FD_ATTRIBUTES | FD_FILESIZE;
        descriptor.dwFileAttributes = is_folder ? FILE_ATTRIBUTE_DIRECTORY : FILE_ATTRIBUTE_NORMAL;
        descriptor.nFileSizeLow = static_cast<DWORD>(content.size());
        descriptors.push_back(descriptor);
    }
    BYTE* data = nullptr;
    UINT32 size = 0;
    cliprdr_serialize_file_list_ex(CB_STREAM_FILECLIP_ENABLED, descriptors.data(),
                                   static_cast<UINT32>(descriptors.size()), &data, &size);
    Bytes list(data, data + size);
    free(data);
    return list;
}

ScriptedSession::Bytes ScriptedSession::ask(const std::function<unsigned()>& request)
{
    std::unique_lock lock(mutex_);
    answer_.reset();
    request();
    check(changed_.wait_for(lock, 10s, [this] { return answer_.has_value(); }), "The client does not answer");
    return *answer_;
}

ScriptedSession::Bytes ScriptedSession::ask_for_data(const std::string& format)
{
    return ask([&] {
        CLIPRDR_FORMAT_DATA_REQUEST request{};
        request.msgType = CB_FORMAT_DATA_REQUEST;
        request.dataLen = sizeof request.requestedFormatId;
        request.requestedFormatId = client_formats_.at(format);
        return clipboard_->ServerFormatDataRequest(clipboard_, &request);
    });
}

std::string ScriptedSession::paste_text()
{
    Bytes data = ask_for_data("text");
    std::u16string text(data.size() / 2, 0);
    std::memcpy(text.data(), data.data(), data.size());
    check(text.ends_with(u'\0'), "The text has no end");
    return from_utf16(text.substr(0, text.size() - 1));
}

ScriptedSession::Files ScriptedSession::paste_files()
{
    Bytes list = ask_for_data("FileGroupDescriptorW");
    FILEDESCRIPTORW* descriptors = nullptr;
    UINT32 count = 0;
    cliprdr_parse_file_list(list.data(), static_cast<UINT32>(list.size()), &descriptors, &count);
    Files files;
    for (UINT32 index = 0; index < count; ++index) {
        std::string name = from_utf16(reinterpret_cast<char16_t*>(descriptors[index].cFileName));
        if (descriptors[index].dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY) {
            files[name + "\\"];
            continue;
        }
        std::string& content = files[name];
        while (content.size() < descriptors[index].nFileSizeLow) {
            Bytes part = ask([&] {
                CLIPRDR_FILE_CONTENTS_REQUEST request{};
                request.msgType = CB_FILECONTENTS_REQUEST;
                request.listIndex = index;
                request.dwFlags = FILECONTENTS_RANGE;
                request.nPositionLow = static_cast<UINT32>(content.size());
                request.cbRequested = PART;
                return clipboard_->ServerFileContentsRequest(clipboard_, &request);
            });
            check(!part.empty(), "The client does not give the file");
            content.append(part.begin(), part.end());
        }
    }
    free(descriptors);
    return files;
}

}
