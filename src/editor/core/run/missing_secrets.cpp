/*
 * Finds which secrets of a list of blocks this machine lacks and words them for the user.
 * missing_secrets goes through the blocks once and gathers the lacking secrets by key, along with
 * the blocks that use them. From such an entry, name gives a title and problem a message, while
 * described turns the whole list into plain values for a request.
 */
#include "editor/core/run/missing_secrets.h"

#include "editor/core/texts/translation.h"
#include "editor/core/values/secret_store.h"

#include <algorithm>

namespace tarvik::editor {

std::string MissingSecret::name() const
{
    if (secret.kind != UsedSecret::Kind::hidden_text)
        return secret.key;
    // Relies on at least one block being there; missing_secrets creates an entry together with its
    // first block.
    return (blocks.front()->caption() + ": " + T("field_name", secret.field.c_str())).toStdString();
}

std::string MissingSecret::problem() const
{
    if (secret.kind == UsedSecret::Kind::hidden_text)
        return fill(T("MissingSecrets", "The hidden text in \"{}\" is not on this machine. Type it again, or "
                                        "import the vault of the machine that has it."),
                    {T("field_name", secret.field.c_str())})
            .toStdString();
    return fill(T("MissingSecrets", "The secret \"{}\" is not on this machine. Add it to the vault."),
                {secret.key})
        .toStdString();
}

std::vector<MissingSecret> missing_secrets(const std::vector<Block*>& blocks,
                                           const std::vector<std::string>& entries,
                                           const std::function<bool(const std::string&)>& is_set)
{
    std::vector<MissingSecret> missing;
    // Keys found already, so that a secret shared by many blocks is looked up once.
    std::set<std::string> there;
    for (Block* block : blocks)
        for (const UsedSecret& secret : block->secrets(entries)) {
            // Matched by key alone, so kind and field stay those of the first use.
            const auto known = std::ranges::find(missing, secret.key,
                                                 [](const MissingSecret& one) { return one.secret.key; });
            if (known != missing.end()) {
                // A block may use the same secret twice, but is listed once.
                if (std::ranges::find(known->blocks, block) == known->blocks.end())
                    known->blocks.push_back(block);
            } else if (!there.contains(secret.key)) {
                // A variable can stand in for a named secret alone; for the other kinds is_set is
                // not asked.
                const bool is_variable = secret.kind == UsedSecret::Kind::named && is_set(secret.key);
                if (is_variable || find_secret(secret.key))
                    there.insert(secret.key);
                else
                    missing.push_back({secret, {block}});
            }
        }
    return missing;
}

Value described(const std::vector<MissingSecret>& missing)
{
    ValueList list;
    for (const MissingSecret& one : missing)
        list.push_back(ValueMap{{"key", one.secret.key},
                                {"name", one.name()},
                                {"is_account", one.secret.kind == UsedSecret::Kind::mail_account}});
    return list;
}

}
