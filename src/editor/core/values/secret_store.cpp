#include "editor/core/values/secret_store.h"

#include <atomic>

namespace tarvik::editor {

namespace {

std::atomic<SecretStore*> secrets_of_project = nullptr;

}

SecretStore* current_secrets()
{
    return secrets_of_project;
}

void set_current_secrets(SecretStore* secrets)
{
    secrets_of_project = secrets;
}

}
