#pragma once

#include "tarvik/record/record.h"

#include <mutex>
#include <optional>

namespace tarvik::local_cloud {

using tarvik::operator==;

// An answer that a test laid ready in place of the real one.
struct ScriptedAnswer
{
    std::string path;
    std::optional<std::string> picture; // only for this picture: its sha1_hash_img
    int status = 200;
    Mapping<std::string> headers;
    Value body;
    int times = 1; // 0 = from now on

    static const RecordType& record_type();
};

struct ReceivedRequest
{
    std::string method, path;
    Mapping<std::string> query, headers;
    Value body;

    static const RecordType& record_type();
};

// What tests tell the cloud to answer, and what it was asked. Any thread may use it.
class Script
{
public:
    void add(ScriptedAnswer answer);
    // The first answer that fits. `picture` is only called when an answer asks for one.
    std::optional<ScriptedAnswer> take(const std::string& path, const std::function<std::string()>& picture);

    void note(ReceivedRequest request);
    std::vector<ReceivedRequest> requests() const;
    void clear();

private:
    mutable std::mutex mutex_;
    std::vector<ScriptedAnswer> answers_;
    std::vector<ReceivedRequest> requests_;
};

}
