#pragma once

#include "editor/core/project/project_manager.h"
#include "editor/core/vault/vault_manager.h"
#include "editor/ui/support/background.h"

#include <map>

namespace tarvik::editor {

// The secrets of the open project. The desktop's password store may ask the user to unlock it, so they are
// read in the background: for each scenario that comes to be open, and when the vault has been edited.
class ProjectSecrets final : public QObject
{
    Q_OBJECT

public:
    ProjectSecrets(ProjectManager& projects, std::shared_ptr<CredentialStore> store);
    ~ProjectSecrets() override;

    const std::shared_ptr<VaultManager>& vault() const { return vault_; }
    const std::vector<std::string>& keys() const { return keys_; }
    // Entries that blocks need; nothing where the vault can't be read. Hidden texts are the run's business.
    std::vector<std::string> missing() const;

    void read();
    bool is_reading() const { return reading_.is_running(); }
    void when_read(std::function<void()> then); // at once, or when the vault is read, or can't be

    // Into the vault of a copy of the project, which may be saved when `then` is called: with its id. A copy
    // that would lack its secrets isn't for saving.
    void copy(std::function<void(const std::string& new_id)> then, Background::OnFailure failed);
    bool is_copying() const { return copying_.is_running(); }

Q_SIGNALS:
    void changed(); // keys()

private:
    void settle();
    void remember_names();

    ProjectManager& projects_;
    const std::shared_ptr<CredentialStore> store_;
    // By the ids of the scenarios that were open: a run that still ends may ask a former one.
    std::map<std::string, std::shared_ptr<VaultManager>> vaults_;
    std::shared_ptr<VaultManager> vault_; // of the open one
    std::vector<std::string> keys_;
    bool is_read_ = false;
    std::vector<std::function<void()>> waiting_;
    Background reading_{this}, copying_{this};
};

}
