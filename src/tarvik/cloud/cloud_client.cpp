#include "tarvik/cloud/cloud_client.h"

#include "tarvik/cloud/base64_files.h"
#include "tarvik/http/errors.h"
#include "tarvik/record/json_schema.h"

#include <algorithm>

namespace tarvik {

using namespace cloud;

namespace {

constexpr HttpTimeouts PATIENT{.inactivity = 270}; // for what reads whole documents

template <RecordStruct T>
Value json_form(const T& record)
{
    return to_value(record, {.json = true});
}

template <RecordStruct T>
Value json_form(const std::vector<T>& records)
{
    ValueList list;
    std::ranges::transform(records, std::back_inserter(list),
                           [](const T& record) { return json_form(record); });
    return list;
}

Value or_null(const std::optional<std::string>& text)
{
    return text ? Value(*text) : Value();
}

HttpRequest posted(const std::string& path, const Value& body, HttpTimeouts timeouts)
{
    return {.method = "POST",
            .url = path,
            .headers = {{"Content-Type", "application/json"}},
            .body = to_json(body),
            .timeouts = timeouts};
}

}

CloudClient::CloudClient(CloudClientOptions options, std::shared_ptr<MetricsStorage> metrics_storage)
    : http_(std::move(options)),
      metrics_storage_(metrics_storage ? std::move(metrics_storage) : std::make_shared<MetricsStorage>())
{
}

HttpResponse CloudClient::send(HttpRequest request)
{
    HttpResponse response = http_.send(request);
    if (response.status == 403) { // the rights of an account may have changed since the token was made
        http_.clean_token();
        response = http_.send(std::move(request));
    }
    if (!response.ok())
        throw HTTPResponseError(std::move(response));
    return response;
}

Value CloudClient::ask(HttpRequest request)
{
    HttpResponse response = send(std::move(request));
    return response.status == 204 ? Value(ValueMap()) : response.json();
}

Value CloudClient::post(const std::string& path, const Value& body, HttpTimeouts timeouts)
{
    return ask(posted(path, body, timeouts));
}

Value CloudClient::post_once(const std::string& path, const Value& body, HttpTimeouts timeouts)
{
    HttpRequest request = posted(path, body, timeouts);
    request.only_once = true;
    return ask(std::move(request));
}

template <class Response>
Response CloudClient::post_llm(const std::string& path, const Value& body, HttpTimeouts timeouts)
{
    auto response = from_value<Response>(post_once(path, body, timeouts));
    if (response.model_usage)
        metrics_storage_->api_llm_usage += response.model_usage->total_tokens();
    return response;
}

UserProfile CloudClient::get_profile()
{
    return from_value<UserProfile>(ask({.url = "/v1/auth/profile"}));
}

void CloudClient::post_metrics(const MetricsRequest& metrics, const std::optional<std::string>& scenario_name)
{
    if (metrics.is_empty())
        return;
    HttpHeaders headers = {{"Content-Type", "application/json"}};
    if (scenario_name)
        headers[HttpRequestHeaders::TARVIK_SCENARIO_NAME] = *scenario_name;
    send({.method = "POST", .url = "/v1/metrics", .headers = headers, .body = to_json(metrics)});
}

UIRecognition CloudClient::post_ui_recognition(const UIRecognitionRequest& content)
{
    if (!content.call_ocr && !content.call_ouir)
        throw ValueError("At least one of 'call_ocr' or 'call_ouir' must be True");
    ValueMap body{
        {"image_base64", encode_image_for_cloud(content.image.image())},
        {"ocr_language", or_null(content.ocr_language)},
        {"ocr_model", or_null(content.ocr_model)},
        {"ouir_model", or_null(content.ouir_model)},
        {"extra", content.extra ? json_form(*content.extra) : ValueMap()},
    };
    Value answer = ask({.method = "POST",
                        .url = "/v1/detect",
                        .query = {{"ocr", content.call_ocr ? "true" : "false"},
                                  {"ouir", content.call_ouir ? "true" : "false"}},
                        .headers = {{"Content-Type", "application/json"}},
                        .body = to_json(body)});
    metrics_storage_->api_ocr_calls += content.call_ocr;
    metrics_storage_->api_ouir_calls += content.call_ouir;
    return from_value<UIRecognition>(answer);
}

std::vector<BoundBox> CloudClient::post_icon_categories(const Screen& image,
                                                        const std::vector<IconBox>& icon_boxes)
{
    if (icon_boxes.empty())
        return {};
    ValueMap body{{"image_base64", encode_image_for_cloud(image.image())}, {"boxes", json_form(icon_boxes)}};
    return from_value<IconResponse>(post("/v1/icon-categories", body)).predictions;
}

Value CloudClient::post_reader_invoice(const std::filesystem::path& pdf_file)
{
    return post_once("/v1/invoice", ValueMap{{"file_base64", encode_base64_file(pdf_file)}}, PATIENT);
}

DocumentInvoiceV2 CloudClient::post_reader_invoice_v2(const std::filesystem::path& pdf_file,
                                                      const std::string& customer_order_number_format,
                                                      const std::string& vendor_order_number_format)
{
    ValueMap body{{"file_base64", encode_base64_file(pdf_file)},
                  {"customer_order_number_format", customer_order_number_format},
                  {"vendor_order_number_format", vendor_order_number_format}};
    auto document = from_value<DocumentInvoiceV2>(post_once("/v2/invoice", body, PATIENT));
    metrics_storage_->api_reader_documents += 1;
    metrics_storage_->api_reader_pages += static_cast<std::int64_t>(document.page_size.size());
    return document;
}

ActionsResponse CloudClient::post_llm_actions(const std::string& user_prompt, const ActionContext& context,
                                              const ClientIdentity& client)
{
    return post_llm<ActionsResponse>("/v1/llm/actions", ValueMap{{"user_prompt", user_prompt},
                                                                 {"context", json_form(context)},
                                                                 {"return_object_names", true},
                                                                 {"client_type", client.type},
                                                                 {"client_version", client.version}});
}

ActionOperationsResponse CloudClient::post_llm_actions_operations(const std::string& user_prompt,
                                                                  const ActionContext& context,
                                                                  const ClientIdentity& client)
{
    return post_llm<ActionOperationsResponse>("/v1/llm/actions/operations",
                                              ValueMap{{"user_prompt", user_prompt},
                                                       {"context", json_form(context)},
                                                       {"client_type", client.type},
                                                       {"client_version", client.version}});
}

ActionDescriptionsResponse
CloudClient::post_llm_actions_descriptions(const std::vector<std::string>& modified_actions,
                                           const ActionContext& context, const std::string& client_type)
{
    ValueList actions(modified_actions.begin(), modified_actions.end());
    return post_llm<ActionDescriptionsResponse>("/v1/llm/actions/descriptions",
                                                ValueMap{{"modified_actions", actions},
                                                         {"context", json_form(context)},
                                                         {"client_type", client_type}});
}

PromptActionRefineResponse CloudClient::post_llm_prompts_refine(const std::string& user_prompt,
                                                                const std::string& action,
                                                                const std::string& modified_action)
{
    return post_llm<PromptActionRefineResponse>(
        "/v1/llm/prompts/refine",
        ValueMap{{"user_prompt", user_prompt}, {"action", action}, {"modified_action", modified_action}});
}

ExpressionsResponse CloudClient::post_llm_expressions(const std::string& user_prompt,
                                                      const Mapping<Variable>& variables)
{
    return post_llm<ExpressionsResponse>("/v1/llm/expressions",
                                         json_form(ExpressionRequest{user_prompt, variables}));
}

ProcessTextResponse CloudClient::post_llm_process_text(const std::string& instructions,
                                                       const ValueMap& output_schema, const std::string& text,
                                                       const std::vector<TextExample>& examples,
                                                       const std::vector<Screen>& images)
{
    ValueList written_examples, encoded_images;
    for (const auto& [input, output] : examples)
        written_examples.push_back(ValueMap{{"input", input}, {"output", to_json(output)}});
    for (const Screen& image : images)
        encoded_images.push_back(encode_image_for_cloud(image.image()));
    auto context = from_value<ProcessTextContext>(ValueMap{{"instructions", instructions},
                                                           {"examples", written_examples},
                                                           {"output_schema", to_json(output_schema)}});
    return post_llm<ProcessTextResponse>(
        "/v1/llm/process-text",
        ValueMap{{"context", json_form(context)}, {"text", text}, {"document_images_b64", encoded_images}},
        PATIENT);
}

ProcessTextResponse CloudClient::post_llm_process_text(const std::string& instructions,
                                                       const RecordType& output_model,
                                                       const std::string& text,
                                                       const std::vector<TextExample>& examples,
                                                       const std::vector<Screen>& images)
{
    for (const auto& [input, output] : examples) {
        auto* record = output.get_if<AnyRecord>();
        if (!record || record->type != &output_model)
            throw TypeError("Example model '" + output.type_name() +
                            "' is not of the same type as output model '" + output_model.name() + "'");
    }
    return post_llm_process_text(instructions, json_schema(output_model).as_map(), text, examples, images);
}

ReportResponse CloudClient::post_report(const ReportRequest& report, bool send)
{
    const Value body = json_form(report);
    auto response = from_value<ReportResponse>(send ? post_once("/v1/report/send", body)
                                                    : post("/v1/report/generate", body));
    metrics_storage_->api_reports_generated += 1;
    if (send && response.email_dispatched)
        metrics_storage_->api_reports_sent += 1;
    return response;
}

}
