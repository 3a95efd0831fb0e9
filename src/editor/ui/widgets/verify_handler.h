#pragma once

#include "editor/core/settings/credential_test.h"
#include "editor/ui/support/background.h"

#include <QColor>
#include <QTimer>

namespace tarvik::editor {

// Tries in the background whether the cloud API lets an account in, and tells a label of its dialog how it
// goes.
class TarvikVerifyHandler : public QObject
{
    Q_OBJECT

public:
    explicit TarvikVerifyHandler(QWidget* dialog,
                                 std::chrono::milliseconds timeout = std::chrono::seconds(10));
    ~TarvikVerifyHandler() override;

    // What shall follow on success belongs to this test alone: it is forgotten when the test fails, when
    // another one begins, and when the dialog closes.
    void verify_credentials(const QString& api_url, const QString& client_id, const QString& api_key,
                            std::function<void()> on_success = {});

Q_SIGNALS:
    void update_status_text(const QString& text);
    void update_stylesheet(const QString& style_sheet);
    void finished(); // once for each test that was not given up for another

private:
    bool eventFilter(QObject* watched, QEvent* event) override;
    void handle_result(const ConnectionResult& result, const std::function<void()>& on_success);
    void handle_timeout();
    void show_result(const ConnectionResult& result);
    void show(const QString& text, const QColor& color);
    void stop();

    Background testing_;
    std::stop_source stop_; // of the test that runs
    QTimer timer_;
    ConnectionResult last_status_;
};

}
