#pragma once

#include "cli/kit/arguments.h"

// Web applications to try what the runtime can do.
namespace tarvik::cli {

void serve_text_app(const Arguments& arguments);
void serve_recognition_app(const Arguments& arguments);
void serve_reader_app(const Arguments& arguments);
void serve_reader_client_app(const Arguments& arguments);
void serve_toolkit(const Arguments& arguments);

}
