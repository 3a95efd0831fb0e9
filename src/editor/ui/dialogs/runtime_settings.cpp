#include "editor/ui/dialogs/runtime_settings.h"

namespace tarvik::editor {

namespace {

constexpr const char *LOGGER = "tarvik", *USUAL_LEVEL = "INFO";

QString text_of(const std::string* text, const char* otherwise)
{
    return text ? QString::fromStdString(*text) : otherwise;
}

}

void RuntimeSettings::connect_test()
{
    test_result_->setTextFormat(Qt::PlainText);
    test_result_->setWordWrap(true);
    test_result_->setMinimumHeight(2 * test_result_->fontMetrics().lineSpacing()); // so that nothing jumps
    test_result_->setTextInteractionFlags(Qt::TextSelectableByMouse);
    on(test_button_, &QAbstractButton::clicked, &tester_, [this] { check_auth_credentials_validity(); });
    on(&tester_, &TarvikVerifyHandler::update_status_text, test_result_, &QLabel::setText);
    on(&tester_, &TarvikVerifyHandler::update_stylesheet, test_result_, &QWidget::setStyleSheet);
    on(&tester_, &TarvikVerifyHandler::finished, test_button_, [this] { test_button_->setEnabled(true); });
}

void RuntimeSettings::show(const TarvikConfig& config, Credentials credentials)
{
    if (credentials == Credentials::SHOW) {
        client_id_->setText(QString::fromStdString(config.credentials.client_id));
        api_key_->setText(QString::fromStdString(config.credentials.api_key));
    }
    api_url_->setText(QString::fromStdString(config.vision_server.hostname));
    max_cache_->setValue(config.vision_server.max_cache);
    cache_->setChecked(config.cache.enabled);
    level_->setCurrentText(text_of(config.logger.logging_levels.find(LOGGER), USUAL_LEVEL));
    chromedriver_->set_text(text_of(config.webdriver.find(SYSTEM_NAME), ""));
}

TarvikConfig RuntimeSettings::read(TarvikConfig config) const
{
    config.credentials.client_id = client_id_->text().toStdString();
    config.credentials.api_key = api_key_->text().toStdString();
    config.vision_server.hostname = api_url_->text().toStdString();
    config.vision_server.max_cache = max_cache_->value();
    config.cache.enabled = cache_->isChecked();
    const std::string level = level_->currentText().toStdString();
    if (level != USUAL_LEVEL || config.logger.logging_levels.find(LOGGER))
        config.logger.logging_levels[LOGGER] = level;
    if (const QString path = chromedriver_->get_text(); !path.isEmpty())
        config.webdriver[SYSTEM_NAME] = path.toStdString();
    else
        config.webdriver.erase(SYSTEM_NAME);
    return config;
}

void RuntimeSettings::check_auth_credentials_validity(std::function<void()> on_success)
{
    if (client_id_->check())
        api_key_->check();
    test_button_->setEnabled(false);
    tester_.verify_credentials(api_url_->text(), client_id_->text(), api_key_->text(), std::move(on_success));
}

}
