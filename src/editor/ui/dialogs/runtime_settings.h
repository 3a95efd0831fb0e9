#pragma once

#include "editor/ui/widgets/client_line_edit.h"
#include "editor/ui/widgets/path_input_edit.h"
#include "editor/ui/widgets/verify_handler.h"
#include "tarvik/config/tarvik_config.h"

#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QPushButton>
#include <QSpinBox>

namespace tarvik::editor {

// The runtime's settings, which two dialogs show in fields of the same names.
class RuntimeSettings
{
public:
    template <class Dialog>
    explicit RuntimeSettings(Dialog* dialog)
        : client_id_(dialog->client_id_line_edit), api_key_(dialog->api_key_line_edit),
          api_url_(dialog->api_url_line_edit), max_cache_(dialog->max_cache_spin_box),
          cache_(dialog->cache_enable_checkbox), level_(dialog->level_combo_box),
          chromedriver_(dialog->chromedriver_path_widget), test_button_(dialog->test_connection_button),
          test_result_(dialog->test_connection_result_label), tester_(dialog)
    {
        connect_test();
    }

    enum class Credentials
    {
        SHOW,
        KEEP // what the user typed
    };
    void show(const TarvikConfig& config, Credentials credentials = Credentials::SHOW);

    // The given configuration with what is in the fields; what they don't show stays as it was.
    TarvikConfig read(TarvikConfig config) const;

    // Tries the credentials in the fields, and goes on if they work.
    void check_auth_credentials_validity(std::function<void()> on_success = {});

private:
    void connect_test();

    ClientQLineEditWidget *client_id_, *api_key_;
    QLineEdit* api_url_;
    QSpinBox* max_cache_;
    QCheckBox* cache_;
    QComboBox* level_;
    FileInputEdit* chromedriver_;
    QPushButton* test_button_;
    QLabel* test_result_;
    TarvikVerifyHandler tester_;
};

}
