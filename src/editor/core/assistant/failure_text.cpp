#include "editor/core/assistant/failure_text.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/texts/translation.h"
#include "tarvik/base/errors.h"
#include "tarvik/http/errors.h"

namespace tarvik::editor {

namespace {

QString text_for_users(const std::exception& failure)
{
    if (const auto* refusal = dynamic_cast<const HTTPResponseError*>(&failure)) {
        const int status = refusal->status_code();
        if (status == 404 || status == 501)
            return T("AIFailure",
                     "This recognition server has no AI service. To use AI, enter an account of a "
                     "server that has one under Settings > Edit Configuration > Tarvik.");
        if (status == 401 || status == 403)
            return T("AIFailure",
                     "Your account may not use the AI service. Ask for the right to it, or enter "
                     "another account under Settings > Edit Configuration > Tarvik.");
        if (!refusal->detail().empty())
            return QString::fromStdString(refusal->detail());
    }
    if (dynamic_cast<const HttpConnectionError*>(&failure))
        return T("AIFailure", "The AI service can't be reached. Check the network connection and try again.");
    if (dynamic_cast<const ValueError*>(&failure))
        return T("AIFailure",
                 "The AI service gave an answer that can't be used. Try again, perhaps in other words.");
    if (dynamic_cast<const HttpStatusError*>(&failure))
        return T("AIFailure", "The AI service is too busy or out of order. Try again later.");
    return failure.what();
}

}

QString failure_text(std::exception_ptr failure, bool is_wanted)
{
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        get_editor_logger("llm").log(is_wanted ? log_level::ERROR : log_level::DEBUG,
                                     std::string("AI task failed: ") + error.what());
        return text_for_users(error);
    }
}

}
