/*
 * Keeps the answers that tests laid ready and the requests that came in, both behind one mutex.
 * Answers are used up in the order in which they were added: take gives out the first that fits
 * and lowers its count. Requests are handed out as a copy, so threads can go on noting while a
 * reader looks through them.
 */
#include "local_cloud/script.h"

namespace tarvik::local_cloud {

const RecordType& ScriptedAnswer::record_type()
{
    static const RecordType type = RecordBuilder<ScriptedAnswer>("ScriptedAnswer")
                                       .field("path", &ScriptedAnswer::path)
                                       .required()
                                       .field("picture", &ScriptedAnswer::picture)
                                       .field("status", &ScriptedAnswer::status)
                                       .min(100)
                                       .max(599)
                                       .fields(TARVIK_MEMBERS(ScriptedAnswer, headers, body))
                                       .field("times", &ScriptedAnswer::times)
                                       .min(0)
                                       .refuse_unknown();
    return type;
}

const RecordType& ReceivedRequest::record_type()
{
    static const RecordType type =
        RecordBuilder<ReceivedRequest>("ReceivedRequest")
            .fields(TARVIK_MEMBERS(ReceivedRequest, method, path, query, headers, body));
    return type;
}

void Script::add(ScriptedAnswer answer)
{
    std::lock_guard lock(mutex_);
    answers_.push_back(std::move(answer));
}

std::optional<ScriptedAnswer> Script::take(const std::string& path,
                                           const std::function<std::string()>& picture)
{
    std::lock_guard lock(mutex_);
    for (auto answer = answers_.begin(); answer != answers_.end(); ++answer) {
        // The path is compared first, so that the picture is not asked for on behalf of entries
        // for other paths.
        if (answer->path != path || (answer->picture && *answer->picture != picture()))
            continue;
        ScriptedAnswer taken = *answer;
        // With times at 2 the entry serves two calls and is erased at the second, hence the copy
        // before. 0 is not counted down, so the entry stays until clear.
        if (answer->times > 0 && --answer->times == 0)
            answers_.erase(answer);
        return taken;
    }
    return {};
}

void Script::note(ReceivedRequest request)
{
    std::lock_guard lock(mutex_);
    requests_.push_back(std::move(request));
}

std::vector<ReceivedRequest> Script::requests() const
{
    std::lock_guard lock(mutex_);
    return requests_;
}

void Script::clear()
{
    std::lock_guard lock(mutex_);
    answers_.clear();
    requests_.clear();
}

}
