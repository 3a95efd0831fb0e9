#pragma once

#include "editor/core/vault/vault_manager.h"
#include "editor/ui/support/background.h"

class QWidget;

// Secrets leave and enter a vault in files that a passphrase protects. Both ask for file and passphrase, and
// then work while the window goes on; `begun` is called when the user has answered.
namespace tarvik::editor {

struct VaultFileTask
{
    QWidget* parent;
    Background& background;
    std::shared_ptr<VaultManager> vault;
    std::function<void()> begun;
    Background::OnFailure failed;
};

void export_vault(const VaultFileTask& task, const std::string& scenario_id, std::function<void()> then);

using NewKeys = std::optional<std::vector<std::string>>; // nothing when the user gave up
void import_vault(const VaultFileTask& task, std::function<void(NewKeys)> then);

}
