#pragma once

#include "tarvik/cloud/actions.h"
#include "tarvik/cloud/expressions.h"
#include "tarvik/cloud/invoice.h"
#include "tarvik/cloud/process_text.h"
#include "tarvik/cloud/recognition.h"
#include "tarvik/cloud/report.h"
#include "tarvik/cloud/tarvik_http_client.h"
#include "tarvik/cloud/usage.h"
#include "tarvik/run/metrics.h"

namespace tarvik {

// Who asks for generated actions: "core" or "editor".
struct ClientIdentity
{
    std::string type = "core";
    std::string version = VERSION;
};

// A text with the record that should come out of it.
using TextExample = std::pair<std::string, Value>;

// The cloud API, one operation each. Counts the calls in the given storage. An answer that refuses is an
// HTTPResponseError; no answer, and a server that stays busy, is an HttpError.
class CloudClient
{
public:
    explicit CloudClient(CloudClientOptions options, std::shared_ptr<MetricsStorage> metrics_storage = {});

    cloud::UserProfile get_profile();
    void post_metrics(const cloud::MetricsRequest& metrics,
                      const std::optional<std::string>& scenario_name = {});

    // Boxes are in the coordinates of the picture that was sent: a very large one is shrunk first.
    cloud::UIRecognition post_ui_recognition(const cloud::UIRecognitionRequest& content);
    std::vector<BoundBox> post_icon_categories(const Screen& image,
                                               const std::vector<cloud::IconBox>& icon_boxes);

    Value post_reader_invoice(const std::filesystem::path& pdf_file);
    cloud::DocumentInvoiceV2 post_reader_invoice_v2(const std::filesystem::path& pdf_file,
                                                    const std::string& customer_order_number_format = {},
                                                    const std::string& vendor_order_number_format = {});

    cloud::ActionsResponse post_llm_actions(const std::string& user_prompt,
                                            const cloud::ActionContext& context = {},
                                            const ClientIdentity& client = {});
    cloud::ActionOperationsResponse post_llm_actions_operations(const std::string& user_prompt,
                                                                const cloud::ActionContext& context = {},
                                                                const ClientIdentity& client = {});
    cloud::ActionDescriptionsResponse
    post_llm_actions_descriptions(const std::vector<std::string>& modified_actions,
                                  const cloud::ActionContext& context = {},
                                  const std::string& client_type = "core");
    cloud::PromptActionRefineResponse post_llm_prompts_refine(const std::string& user_prompt,
                                                              const std::string& action,
                                                              const std::string& modified_action);
    cloud::ExpressionsResponse post_llm_expressions(const std::string& user_prompt,
                                                    const Mapping<cloud::Variable>& variables = {});

    // Data taken out of a text in the form of a JSON Schema, or of a record type, whose examples must be such
    // records.
    cloud::ProcessTextResponse post_llm_process_text(const std::string& instructions,
                                                     const ValueMap& output_schema, const std::string& text,
                                                     const std::vector<TextExample>& examples = {},
                                                     const std::vector<Screen>& images = {});
    cloud::ProcessTextResponse post_llm_process_text(const std::string& instructions,
                                                     const RecordType& output_model, const std::string& text,
                                                     const std::vector<TextExample>& examples = {},
                                                     const std::vector<Screen>& images = {});

    cloud::ReportResponse post_report(const cloud::ReportRequest& report, bool send = false);

    void clean_token() { http_.clean_token(); } // the next call signs in anew, which tests the credentials
    void close() { http_.close(); }

    const std::shared_ptr<MetricsStorage>& metrics_storage() const { return metrics_storage_; }

private:
    HttpResponse send(HttpRequest request);
    Value ask(HttpRequest request); // the same; gives the JSON of the answer
    Value post(const std::string& path, const Value& body, HttpTimeouts timeouts = {});
    // For what costs money or sends something: it isn't sent again when the service may have begun with it.
    Value post_once(const std::string& path, const Value& body, HttpTimeouts timeouts = {});
    template <class Response>
    Response post_llm(const std::string& path, const Value& body, HttpTimeouts timeouts = {});

    TarvikHttpClient http_;
    const std::shared_ptr<MetricsStorage> metrics_storage_;
};

}
