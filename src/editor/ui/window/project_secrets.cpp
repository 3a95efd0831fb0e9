#include "editor/ui/window/project_secrets.h"

#include "editor/core/log/editor_log.h"
#include "editor/core/values/primitive.h"

namespace tarvik::editor {

namespace {

void keep_missing(VaultManager& vault, const HiddenTexts& secrets)
{
    for (const auto& [key, secret] : secrets)
        if (!vault.exists(key))
            vault.keep(key, secret);
}

}

ProjectSecrets::ProjectSecrets(ProjectManager& projects, std::shared_ptr<CredentialStore> store)
    : projects_(projects), store_(std::move(store))
{
    on(&projects, &ProjectManager::opened, this, [this] {
        keys_.clear(); // they are those of another project
        Q_EMIT changed();
    });
    on(&projects, &ProjectManager::scenario_changed, this, &ProjectSecrets::read);
    read();
}

ProjectSecrets::~ProjectSecrets()
{
    set_current_secrets(nullptr);
}

std::vector<std::string> ProjectSecrets::missing() const
{
    std::vector<std::string> missing;
    if (is_read_)
        for (const std::string& key :
             projects_.project().scenario.root->vault_keys(projects_.project().scenario.vault_entries))
            if (!key.starts_with(values::HIDDEN_TEXT_KEY) && std::ranges::find(keys_, key) == keys_.end())
                missing.push_back(key);
    return missing;
}

void ProjectSecrets::when_read(std::function<void()> then)
{
    if (!is_reading())
        return then();
    waiting_.push_back(std::move(then));
}

void ProjectSecrets::settle()
{
    for (const auto& then : std::exchange(waiting_, {}))
        guarded(then);
}

void ProjectSecrets::read()
{
    struct Read
    {
        std::shared_ptr<VaultManager> vault;
        std::vector<std::string> keys;
    };
    const Scenario& scenario = projects_.project().scenario;
    std::shared_ptr<VaultManager>& vault = vaults_[scenario.id];
    if (!vault)
        vault = std::make_shared<VaultManager>(store_, GLOBAL_VAULT + ":" + scenario.id);
    vault_ = vault;
    set_current_secrets(vault.get());
    is_read_ = false;
    reading_.run(
        [store = store_, id = scenario.id, used = scenario.root->vault_keys(),
         secrets = projects_.project().new_secrets] {
            Read read{.vault = VaultManager::load(store, id, used)};
            keep_missing(*read.vault, secrets);
            read.keys = read.vault->export_keys();
            return read;
        },
        [this](Read read) {
            keys_ = std::move(read.keys);
            is_read_ = true;
            remember_names();
            projects_.forget_new_secrets();
            Q_EMIT changed();
            settle();
        },
        [this](std::exception_ptr failure) {
            settle();
            try {
                std::rethrow_exception(failure);
            } catch (const std::exception& error) {
                if (!projects_.project().new_secrets.empty())
                    return report_failure(std::make_exception_ptr(RuntimeError(
                        std::string("The hidden texts of this project stay in its file, where everybody can "
                                    "read them who may open it: ") +
                        error.what())));
                get_editor_logger("main").warning(std::string("The project's vault can't be read: ") +
                                                  error.what());
            }
        });
}

// The file takes them along to machines that don't have this vault.
void ProjectSecrets::remember_names()
{
    std::vector<std::string>& names = projects_.scenario().vault_entries;
    for (const std::string& key : keys_)
        if (std::ranges::find(names, key) == names.end())
            names.push_back(key);
    projects_.join_changes();
}

void ProjectSecrets::copy(std::function<void(const std::string& new_id)> then, Background::OnFailure failed)
{
    const std::string id = Scenario().id;
    const HiddenTexts& new_secrets = projects_.project().new_secrets;
    const bool has_secrets =
        !keys_.empty() || !new_secrets.empty() || !projects_.project().scenario.root->vault_keys().empty();
    copying_.run(
        [from = vault_, to = std::make_shared<VaultManager>(store_, GLOBAL_VAULT + ":" + id), new_secrets,
         has_secrets] {
            try {
                from->copy_to(*to);
                keep_missing(*to, new_secrets);
            } catch (const std::exception& error) {
                if (has_secrets) // else there may be no password store at all
                    throw RuntimeError(
                        std::string("The copy is not saved, because its secrets can't be copied: ") +
                        error.what());
            }
        },
        [then, id] { then(id); }, std::move(failed));
}

}

#include "moc_project_secrets.cpp"
