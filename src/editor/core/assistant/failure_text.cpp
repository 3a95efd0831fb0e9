#include "editor/core/assistant/failure_text.h"

#include "editor/core/texts/translation.h"
#include "tarvik/http/errors.h"

namespace tarvik::editor {

QString failure_text(std::exception_ptr failure)
{
    try {
        std::rethrow_exception(failure);
    } catch (const HTTPResponseError& error) {
        const int status = error.status_code();
        if (status == 404 || status == 501)
            return T("AIFailure",
                     "This recognition server has no AI service. To use AI, enter an account of a "
                     "server that has one under Settings > Edit Configuration > Tarvik.");
        if (status == 401 || status == 403)
            return T("AIFailure",
                     "Your account may not use the AI service. Ask for the right to it, or enter "
                     "another account under Settings > Edit Configuration > Tarvik.");
        return QString::fromStdString(error.detail().empty() ? error.what() : error.detail());
    } catch (const HttpConnectionError&) {
        return T("AIFailure", "The AI service can't be reached. Check the network connection and try again.");
    } catch (const std::exception& error) {
        return error.what();
    }
}

}
