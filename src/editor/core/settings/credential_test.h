#pragma once

#include "editor/core/settings/storage.h"

#include <QString>

#include <stop_token>
#include <string>

namespace tarvik::editor {

enum class ConnectionResultState
{
    NONE, // nothing was tried yet
    CONNECTING,
    SUCCESS,
    FAILURE,
    TIMEOUT, // whoever asked did not want to wait longer
};

struct ConnectionResult
{
    ConnectionResultState status = ConnectionResultState::NONE;
    std::string error = {};

    bool is_success() const { return status == ConnectionResultState::SUCCESS; }
    QString format_into(const QString& text) const; // the error takes the place {0} of the text
};

// Whether the cloud API lets this account in. Signs in anew: a token from earlier proves nothing, and must
// not go to an address that was just typed. After a success the new token is kept in the folder. Throws
// nothing, and takes as long as the server does, or until it is stopped: not on the GUI thread.
ConnectionResult verify_credentials_ex(const std::string& address, const std::string& client_id,
                                       const std::string& api_key,
                                       const std::filesystem::path& token_folder = storage().cache,
                                       const std::stop_token& stop = {});

}
