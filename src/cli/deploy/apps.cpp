/*
 * Builds small web applications out of ready-made tabs and serves them. Each handler picks a title
 * and its tabs, and serve joins them into one page with one set of actions; the same tab can thus
 * appear in several applications.
 */
#include "cli/deploy/apps.h"

#include "cli/deploy/reader_app.h"
#include "tarvik/base/version.h"

namespace tarvik::cli {

namespace {

// Takes the tabs by value, since it moves their elements and actions out of them.
void serve(const std::string& title, std::vector<Tab> tabs, const Arguments& arguments)
{
    web::Application application{.title = title};
    for (Tab& tab : tabs) {
        application.page.push_back(std::move(tab.element));
        application.actions.merge(tab.actions);
    }
    // The port can be dereferenced because its option has a default.
    web::serve(application, arguments.text("host"), *arguments.integer("port"));
}

std::string with_version(const std::string& title)
{
    return title + " - " + VERSION;
}

}

void serve_text_app(const Arguments& arguments)
{
    serve(with_version("Tarvik LLM Text Processing"), {process_text_tab()}, arguments);
}

void serve_recognition_app(const Arguments& arguments)
{
    serve("Tarvik UI Recognition", {recognition_tab()}, arguments);
}

void serve_reader_app(const Arguments& arguments)
{
    serve(with_version("Tarvik Reader"),
          {reader_example_tab(), many_documents_tab(), convert_csv_tab(), accuracy_tab()}, arguments);
}

void serve_reader_client_app(const Arguments& arguments)
{
    serve(with_version("Tarvik Reader"), {invoice_tab()}, arguments);
}

void serve_toolkit(const Arguments& arguments)
{
    serve(with_version("Tarvik Toolkit"),
          {invoice_tab(), process_text_tab(), recognition_tab(), many_documents_tab()}, arguments);
}

}
