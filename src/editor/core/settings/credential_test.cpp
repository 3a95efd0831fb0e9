/*
 * Tests cloud credentials by really signing in with them, and turns the outcome into a
 * ConnectionResult: success, or failure with the text of the exception. A token won this way is
 * moved to the given folder.
 */
#include "editor/core/settings/credential_test.h"

#include "editor/core/texts/translation.h"
#include "tarvik/base/private_folder.h"
#include "tarvik/cloud/sign_in.h"

#include <QTemporaryDir>

namespace tarvik::editor {

namespace {

void sign_in(const std::string& address, const std::string& client_id, const std::string& api_key,
             const std::filesystem::path& token_folder, const std::stop_token& stop)
{
    create_private_folder(token_folder);
    // The sign-in works in a folder of its own, which is deleted on return, so a failed attempt
    // leaves the tokens in token_folder untouched. It lies inside token_folder, so the rename
    // below needn't cross file systems.
    const QTemporaryDir own_folder(QString::fromStdString((token_folder / "sign-in-XXXXXX").string()));
    if (!own_folder.isValid())
        throw OSError(own_folder.errorString().toStdString());
    const auto options = from_value<CloudClientOptions>(ValueMap{
        {"host", address},
        {"client_id", client_id},
        {"api_key", api_key},
        {"token_folder", own_folder.path().toStdString()},
        {"user_agent_env", "editor"},
    });
    tarvik::sign_in(options, stop);
    std::error_code ignored; // the account is good, even if its token can't be kept
    // Has to happen before own_folder goes out of scope and takes its files along.
    std::filesystem::rename(options.token_file(), token_folder / options.token_file().filename(), ignored);
}

}

QString ConnectionResult::format_into(const QString& text) const
{
    return fill(text, {error});
}

ConnectionResult verify_credentials_ex(const std::string& address, const std::string& client_id,
                                       const std::string& api_key, const std::filesystem::path& token_folder,
                                       const std::stop_token& stop)
{
    try {
        sign_in(address, client_id, api_key, token_folder, stop);
        return {ConnectionResultState::SUCCESS};
    } catch (const std::exception& error) {
        return {ConnectionResultState::FAILURE, error.what()};
    }
}

}
