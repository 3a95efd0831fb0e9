#include "editor/core/blocks/families.h"
#include "editor/core/export/generation_context.h"
#include "editor/core/values/primitive.h"
#include "editor/core/vault/vault_manager.h"
#include "support/desktop_window.h"
#include "support/processes.h"
#include "support/python.h"
#include "support/virtual_desktop.h"

#include <gmock/gmock.h>

namespace tarvik::editor {
namespace {

using testing::HasSubstr;

BlockPtr types(const ParameterValue& text)
{
    const BlockPtr typing =
        Block::create(*find_block_type({"tarvik_editor.actions.keyboard_actions", "TypeText"}));
    typing->set("text", text);
    typing->set("wait", wrap_value(false));
    return typing;
}

TEST(ScriptSecrets, ComeFromThePasswordStoreOrEndTheScriptBeforeItBegins)
{
    need_python();
    const std::string id = uuid4();
    const auto vault = VaultManager::load(desktop_credential_store(), id);
    set_current_secrets(vault.get());
    vault->set_secret("door", "cd");
    vault->set_secret("portal", "ef");
    const BlockPtr root = Block::create(action_block(), {},
                                        {types(values::hidden_text(Secret("ab"))),
                                         types(ParameterValue(values::vault_entry(), "door")),
                                         types(values::variable("portal"))});
    const TemporaryFolder folder;
    write_file(folder.path() / "script.py", generate_code(*root, {}, {id, vault->export_keys()}));
    set_current_secrets(nullptr);

    const VirtualDesktop desktop;
    DesktopWindow window;
    const auto run = [&] {
        return output_of("(cd " + folder.path().string() + "; TARVIK__HOME_DIR=. PYTHONPATH=" +
                         TARVIK_BUILT_PACKAGE + " timeout 60 /usr/bin/python3 script.py 2>&1)");
    };
    const std::string output = run();
    EXPECT_TRUE(window.gets("text abcdef")) << output;

    const std::string script = read_file(folder.path() / "script.py");
    const std::string copied = generate_expressions(root->children(), {id, vault->export_keys()});
    write_file(folder.path() / "script.py",
               "import tarvik\nvariables, secrets = {}, 'its own'\nformat_to_locale = lambda text: text\n"
               "robot = tarvik.create_desktop_robot()\n" +
                   copied + "\nassert secrets == 'its own'\nprint('done')\n");
    window.forget();
    const std::string output_of_copy = run();
    EXPECT_TRUE(window.gets("text abcdefabcdef")) << output_of_copy;
    EXPECT_THAT(output_of_copy, HasSubstr("done"));
    write_file(folder.path() / "script.py", script);

    window.forget();
    vault->delete_secret("portal");
    EXPECT_THAT(run(), HasSubstr("secrets that the script needs: 'portal'."));
    EXPECT_THAT(window.events(), testing::IsEmpty());
}

}
}
