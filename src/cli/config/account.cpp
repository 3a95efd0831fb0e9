/*
 * Checks, stores and clears the API credentials and the cached token. login writes the credentials
 * to the file first and then signs in with the configuration loaded from it; logout writes over
 * them and deletes the token files.
 */
#include "cli/config/account.h"

#include "cli/config/configuration_file.h"
#include "cli/kit/console.h"
#include "tarvik/base/errors.h"
#include "tarvik/cloud/sign_in.h"
#include "tarvik/config/load.h"

namespace tarvik::cli {

namespace {

void validate_credentials(const TarvikConfig& config, bool is_verbose)
{
    // Stands outside the try, so its own error reaches the caller unwrapped even without verbose.
    config.credentials.validate_credentials();
    cloud::UserProfile profile;
    try {
        profile = sign_in(CloudClientOptions::from_tarvik_config(config));
    } catch (const std::exception& error) {
        if (is_verbose)
            throw;
        throw RuntimeError(std::string("Validation of API credentials failed: ") + error.what());
    }
    print("Welcome " + profile.email + "! Validation of API credentials successful!");
}

// Builds a configuration in which only these two settings are given, so that the merge leaves the
// rest of the file alone.
void store_credentials(const std::string& client_id, const std::string& api_key,
                       const std::filesystem::path& file)
{
    update_configuration(from_value<TarvikConfig>(ValueMap{
                             {"credentials", ValueMap{{"client_id", client_id}, {"api_key", api_key}}}}),
                         file);
}

void remove_token(const std::filesystem::path& folder)
{
    const std::filesystem::path file = CloudClientOptions{.token_folder = folder}.token_file();
    // remove gives false when there was no file, which is only reported; other failures throw.
    print(std::filesystem::remove(file) ? "Removed token file '" + file.string() + "'"
                                        : "Token file '" + file.string() + "' does not exist");
}

}

void login(const Arguments& arguments)
{
    const std::filesystem::path file = get_output_file(arguments.path("output"));
    store_credentials(arguments.text("client-id"), arguments.text("api-key"), file);
    validate_credentials(load_default_config({}, file), false);
}

void logout(const Arguments& arguments)
{
    const std::filesystem::path home = config_paths().home_dir,
                                used = load_default_config().credentials.token_folder;
    store_credentials("", "", get_output_file(arguments.path("output")));
    remove_token(home);
    // The token may lie in the configured folder or in the home folder; when they are the same, a
    // second pass would only report it missing.
    if (used != home)
        remove_token(used);
}

void validate(const Arguments& arguments)
{
    const auto file = arguments.has("config") ? std::optional(arguments.path("config")) : std::nullopt;
    validate_credentials(load_default_config({}, file), arguments.flag("verbose"));
}

void remove(const Arguments& arguments)
{
    remove_token(arguments.has("config") ? arguments.path("config") : config_paths().home_dir);
}

}
