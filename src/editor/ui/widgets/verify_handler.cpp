#include "editor/ui/widgets/verify_handler.h"

#include "editor/core/texts/product_info.h"
#include "editor/core/texts/translation.h"
#include "editor/ui/look/theme.h"

#include <QDialog>
#include <QEvent>

namespace tarvik::editor {

namespace {

struct Display
{
    QString text;
    QColor color;
};

Display display_of(ConnectionResultState state)
{
    const Theme& theme = current_theme();
    switch (state) {
    case ConnectionResultState::CONNECTING:
        return {T("TarvikVerifyHandler", "Testing connection..."), theme.progress};
    case ConnectionResultState::SUCCESS:
        return {T("TarvikVerifyHandler", "Connection successful"), theme.success};
    case ConnectionResultState::FAILURE:
        return {T("TarvikVerifyHandler", "Connection failed: {0!s}"), theme.failure};
    case ConnectionResultState::TIMEOUT:
        return {with_product_info(T("TarvikVerifyHandler",
                                    "The connection timed out. A firewall may be blocking the access to "
                                    "the cloud API; {documentation} describes what to do.")),
                theme.failure};
    case ConnectionResultState::NONE:
        break;
    }
    return {};
}

}

TarvikVerifyHandler::TarvikVerifyHandler(QWidget* dialog, std::chrono::milliseconds timeout)
    : QObject(dialog), testing_(this)
{
    dialog->installEventFilter(this);
    timer_.setSingleShot(true);
    timer_.setInterval(timeout);
    on(&timer_, &QTimer::timeout, this, &TarvikVerifyHandler::handle_timeout);
}

TarvikVerifyHandler::~TarvikVerifyHandler()
{
    stop();
}

void TarvikVerifyHandler::verify_credentials(const QString& api_url, const QString& client_id,
                                             const QString& api_key, std::function<void()> on_success)
{
    stop();
    if (client_id.isEmpty() || api_key.isEmpty()) {
        last_status_ = {};
        show(T("EditConfigurationDialog", "Please type in your credentials"), current_theme().failure);
        Q_EMIT finished();
        return;
    }
    show_result({ConnectionResultState::CONNECTING});
    timer_.start();
    testing_.run(
        [url = api_url.toStdString(), id = client_id.toStdString(), key = api_key.toStdString(),
         stop = stop_.get_token()] { return verify_credentials_ex(url, id, key, storage().cache, stop); },
        [=, this](const ConnectionResult& result) { handle_result(result, on_success); });
}

void TarvikVerifyHandler::handle_result(const ConnectionResult& result,
                                        const std::function<void()>& on_success)
{
    timer_.stop();
    show_result(result);
    Q_EMIT finished();
    if (result.is_success() && on_success)
        on_success();
}

void TarvikVerifyHandler::handle_timeout()
{
    stop();
    handle_result({ConnectionResultState::TIMEOUT}, {});
}

void TarvikVerifyHandler::show_result(const ConnectionResult& result)
{
    last_status_ = result;
    const auto [text, color] = display_of(result.status);
    show(result.format_into(text), color);
}

void TarvikVerifyHandler::show(const QString& text, const QColor& color)
{
    Q_EMIT update_stylesheet(color.isValid() ? QString("color: %1;").arg(color.name()) : QString());
    Q_EMIT update_status_text(text);
}

void TarvikVerifyHandler::stop()
{
    stop_.request_stop();
    stop_ = {};
    testing_.drop();
    timer_.stop();
}

bool TarvikVerifyHandler::eventFilter(QObject*, QEvent* event)
{
    const bool looks_different =
        event->type() == QEvent::LanguageChange || event->type() == QEvent::PaletteChange;
    if (looks_different && last_status_.status != ConnectionResultState::NONE)
        show_result(last_status_);
    if (event->type() == QEvent::Hide && !event->spontaneous() && testing_.is_running()) { // it was closed
        stop();
        Q_EMIT finished();
    }
    return false;
}

}

#include "moc_verify_handler.cpp"
