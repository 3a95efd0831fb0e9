#pragma once

#include "tarvik/record/value.h"

#include <string>
#include <string_view>

namespace tarvik {

// The signature of a message, which the receiver makes with the same key: of the JSON text of the object, in
// URL-safe Base64, as is the key.
std::string generate_hmac(const Value& message, std::string_view secret_key);

// Tells the notification server of the configuration how a run ended. Throws RuntimeError for any answer but
// 200.
void send_run_notification(const std::string& url_path, const std::string& secret_key,
                           const std::string& flow_run_id, bool is_successful);

}
