#pragma once

#include "cli/web/application.h"

namespace tarvik::cli {

// One application may hold several of these tabs.
struct Tab
{
    web::Element element;
    std::map<std::string, web::Action> actions;
};

Tab process_text_tab(); // data out of a text or a PDF file, by the AI service
Tab recognition_tab();  // what the recognition service sees on a picture

}
