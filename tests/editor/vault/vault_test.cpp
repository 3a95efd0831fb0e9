#include "editor/core/session/profile_store.h"
#include "editor/core/values/primitive.h"
#include "editor/core/vault/vault_manager.h"
#include "support/temporary_folder.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/base/files.h"
#include "tarvik/base/text.h"

#include <gmock/gmock.h>

using namespace tarvik;
using namespace tarvik::editor;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// The desktop's real store: ctest starts this program beside a keyring of its own.
class Vault : public testing::Test
{
protected:
    std::shared_ptr<CredentialStore> store = desktop_credential_store();
    std::string scenario = uuid4();
    std::shared_ptr<VaultManager> vault = VaultManager::load(store, scenario);
    TemporaryFolder folder;
};

TEST_F(Vault, KeepsEntriesWithTheirTypes)
{
    vault->set_secret("mail", R"({"has_imap": true})", EMAIL_ACCOUNT_ENTRY);
    vault->set_secret("pin", "1234");
    vault->set_secret("later", "");
    EXPECT_THAT(vault->export_keys(), ElementsAre("later", "mail", "pin"));
    EXPECT_FALSE(vault->get_secret("later"));
    EXPECT_THAT(vault->get_keys_by_type(EMAIL_ACCOUNT_ENTRY), ElementsAre("mail"));
    EXPECT_EQ(vault->get_typed("mail").second["has_imap"], Value(true));

    vault->set_secret("mail", "");
    EXPECT_EQ(vault->get_entry_type("mail"), EMAIL_ACCOUNT_ENTRY) << "an empty value changes nothing";
    vault->rename("pin", "door");
    EXPECT_EQ(vault->get_secret("door")->plain_text(), "1234");
    EXPECT_FALSE(vault->exists("pin"));
    for (const char* key : {"", "a,b", "__tarvik_vault_keys__"})
        EXPECT_THROW(vault->set_secret(key, "x"), ValueError) << key;
}

TEST_F(Vault, TravelsInAFileThatOnlyItsPassphraseOpens)
{
    vault->set_secret("pin", "hunter2");
    vault->set_secret("mail", "{}", EMAIL_ACCOUNT_ENTRY);
    auto file = folder.path() / "my.vault";
    vault->export_to_file(scenario, file, "open sesame");
    EXPECT_THAT(read_file(file), Not(HasSubstr("hunter2")));

    auto other = VaultManager::load(store, uuid4());
    EXPECT_THROW(other->import_from_file(file, [] { return "open"; }), ValueError);
    EXPECT_TRUE(other->export_keys().empty());
    EXPECT_THAT(other->import_from_file(file, [] { return "open sesame"; }), ElementsAre("mail", "pin"));
    EXPECT_EQ(other->get_secret("pin")->plain_text(), "hunter2");
    EXPECT_EQ(other->get_entry_type("mail"), EMAIL_ACCOUNT_ENTRY);

    write_file(file, R"({"keys": ["pin", "new"]})");
    EXPECT_THAT(other->import_from_file(file, [] { return ""; }), ElementsAre("new"));
}

TEST_F(Vault, TakesOverWhatOnlyTheGlobalOneHas)
{
    VaultManager(store, GLOBAL_VAULT).set_secret("shared", "old");
    EXPECT_EQ(VaultManager::load(store, scenario, {"shared", "nowhere"})->get_secret("shared")->plain_text(),
              "old");
}

TEST_F(Vault, FindsHiddenTextsOfOtherProjects)
{
    const std::string pin = values::HIDDEN_TEXT_KEY + uuid4(), nothing = values::HIDDEN_TEXT_KEY + uuid4();
    vault->keep(pin, Secret("1234"));
    vault->keep(nothing, Secret(""));
    vault->keep("door", Secret("5678"));
    EXPECT_EQ(vault->secret(nothing), Secret("")) << "which was typed, and is not missing";

    const auto other = VaultManager::load(store, uuid4());
    EXPECT_EQ(other->secret(pin), Secret("1234"));
    EXPECT_EQ(other->secret("door"), std::nullopt) << "another project may call anything so";
    EXPECT_EQ(other->secret(values::HIDDEN_TEXT_KEY + uuid4()), std::nullopt);
    vault->copy_to(*other);
    EXPECT_EQ(other->secret(nothing), Secret(""));
}

TEST_F(Vault, HasThePasswordsOfProfiles)
{
    ProfileStore profiles(folder.path(), store);
    RDPProfile office{
        .name = " office ", .address = "192.0.2.1", .username = "ann", .password = "hunter2", .domain = "."};
    office.name = "office";
    profiles.save(office, true);
    auto file = *profiles.find("office");
    EXPECT_THAT(read_file(file), Not(HasSubstr("hunter2")));
    EXPECT_EQ(std::get<RDPProfile>(profiles.load(file)).password, "hunter2");
    profiles.save(office, false);
    EXPECT_FALSE(std::get<RDPProfile>(profiles.load(file)).password);
}

TEST_F(Vault, TakesOverProfilesOfEarlierVersions)
{
    const TemporaryFolder old;
    ProfileStore profiles(folder.path() / "profiles", store);
    write_file(
        old.path() / "old.yaml",
        "name: Old one\ntype: !RobotType RDP\naddress: host\nusername: u\npassword: secret\ndomain: d\n");
    write_file(old.path() / "damaged.yaml", "name: [");
    profiles.adopt(old.path());
    EXPECT_FALSE(std::filesystem::exists(old.path()));

    const std::vector<StoredProfile> taken = profiles.list();
    ASSERT_EQ(taken.size(), 1);
    EXPECT_EQ(taken[0].file.filename(), "old.json");
    EXPECT_EQ(std::get<RDPProfile>(taken[0].profile).password, "secret");
    EXPECT_THAT(read_file(taken[0].file), Not(HasSubstr("secret")));
    EXPECT_FALSE(profiles.find("old/../old")) << "is no name";
    EXPECT_EQ(profiles.find("damaged")->filename(), "damaged.yaml") << "stays for somebody to mend";
}

// As when the user cancels the question that would unlock the keyring. The last test, for it stays locked.
TEST_F(Vault, TellsALockedStoreFromAnEmptyOne)
{
    const std::string pin = values::HIDDEN_TEXT_KEY + uuid4();
    vault->keep(pin, Secret("1234"));
    vault->set_secret("door", "5678");
    ASSERT_EQ(std::system("gdbus call --session --dest org.freedesktop.secrets --object-path "
                          "/org/freedesktop/secrets --method org.freedesktop.Secret.Service.Lock "
                          "\"['/org/freedesktop/secrets/aliases/default']\" >/dev/null"),
              0);
    const VaultManager other(store, GLOBAL_VAULT + ":" + uuid4());
    EXPECT_THROW(vault->exists("door"), OSError);
    EXPECT_THROW(vault->get_secret("door"), OSError);
    EXPECT_THROW(vault->set_secret("new", "1"), OSError) << "or the list of the others would be lost";
    EXPECT_THROW(vault->delete_secret("door"), OSError);
    EXPECT_THROW(other.secret(pin), OSError) << "of another project";
    EXPECT_FALSE(other.exists("door")) << "which nobody has ever kept there";
}

}
