#include "bind.h"
#include "python/border/scripts.h"

#include "tarvik/cloud/cloud_client.h"
#include "tarvik/config/tarvik_config.h"

namespace tarvik::python {

using namespace cloud;

namespace {

using Images = std::vector<Screen>;
using Context = std::optional<ActionContext>;
using Version = std::optional<std::string>;

void bind_bodies(py::module_& module)
{
    bind_enumerations<FunctionName, ActionsOperation, RobotType>(module);
    RecordClass<LLMUsage>(module).property("total_tokens", &LLMUsage::total_tokens);
    bind_records<VarReference, Variable, UIRecognitionRequestExtra, UIRecognitionRequest, UIRecognition,
                 IconBox, IconResponse, UserProfile, ReportRequest, ReportResponse, Expression,
                 ExpressionRequest, ExpressionsResponse>(module);
    RecordClass<MetricsRequest>(module).property("is_empty", &MetricsRequest::is_empty);
    bind_records<Ref, Argument, Action, ActionsResponse, ActionOperationItem, ActionOperationsResponse,
                 ActionDescription, ActionDescriptionsResponse, PromptActionRefineResponse, ActionIconInfo,
                 ActionContext>(module);
    RecordClass<ActionBoundBox>(module).def_static("from_bound_box", &ActionBoundBox::from_bound_box,
                                                   py::arg("box"));
    bind_records<ProcessTextExample, ProcessTextContext, ProcessTextResponse>(module);
}

template <class T>
void bind_field(py::module_& module)
{
    RecordClass<FieldDataV2<T>>(module).def("__bool__",
                                            [](FieldDataV2<T>& field) { return static_cast<bool>(field); });
}

void bind_invoice(py::module_& module)
{
    bind_records<PageBoundBox>(module);
    bind_field<std::string>(module);
    bind_field<Decimal>(module);
    bind_field<Date>(module);
    bind_field<bool>(module);
    bind_field<std::int64_t>(module);
    bind_records<InvoiceItemV2, LocalBankAccountV2, InvoiceBankAccountV2, InvoiceTotalsV2, VatSubTotalsV2,
                 AddressDataV2, InvoiceAddressV2, InvoiceEntityV2, InvoiceVendorV2>(module);
    RecordClass<InvoiceDataV2>(module).def(
        "dump_to_values", &InvoiceDataV2::dump_to_values,
        "Plain mappings and lists in which every field stands for its value.");
    bind_records<DocumentInvoiceV2>(module);
}

// What comes out may be described by a class of the script; see tarvik/_output_models.py.
ProcessTextResponse process_text(CloudClient& client, const std::string& instructions,
                                 py::object output_model, const std::string& text, py::object examples,
                                 std::optional<Images> images)
{
    py::module_ models = py::module_::import("tarvik._output_models");
    auto schema = py::cast<ValueMap>(models.attr("schema_of")(output_model));
    auto given = py::cast<std::vector<TextExample>>(models.attr("plain_examples")(examples, output_model));
    auto response = without_lock([&] {
        return client.post_llm_process_text(instructions, schema, text, given, images.value_or(Images()));
    });
    models.attr("check_answer")(output_model, response.response_dict());
    return response;
}

using Client = py::class_<CloudClient, std::shared_ptr<CloudClient>>;

void add_actions(Client& client)
{
    auto actions = [](CloudClient& client, const std::string& prompt, const Context& context,
                      const std::string& type, const Version& version) {
        return client.post_llm_actions(prompt, context.value_or(ActionContext()),
                                       {type, version.value_or(VERSION)});
    };
    auto operations = [](CloudClient& client, const std::string& prompt, const Context& context,
                         const std::string& type, const Version& version) {
        return client.post_llm_actions_operations(prompt, context.value_or(ActionContext()),
                                                  {type, version.value_or(VERSION)});
    };
    auto descriptions = [](CloudClient& client, const std::vector<std::string>& modified_actions,
                           const Context& context, const std::string& type) {
        return client.post_llm_actions_descriptions(modified_actions, context.value_or(ActionContext()),
                                                    type);
    };
    client
        .def("post_llm_actions", actions, py::arg("user_prompt"), py::arg("action_context") = py::none(),
             py::arg("client_type") = "core", py::arg("client_version") = VERSION, unlocked(),
             "Writes scenario actions from a user's words.")
        .def("post_llm_actions_operations", operations, py::arg("user_prompt"),
             py::arg("action_context") = py::none(), py::arg("client_type") = "core",
             py::arg("client_version") = VERSION, unlocked(), "Changes a scenario as a user's words want it.")
        .def("post_llm_actions_descriptions", descriptions, py::arg("modified_actions"),
             py::arg("action_context") = py::none(), py::arg("client_type") = "core", unlocked(),
             "Describes actions for people.")
        .def("post_llm_prompts_refine", &CloudClient::post_llm_prompts_refine, py::arg("user_prompt"),
             py::arg("action"), py::arg("modified_action"), unlocked(),
             "Rewrites a prompt so that it gives the action as the user changed it.");
}

void add_texts(Client& client)
{
    auto expressions = [](CloudClient& client, const std::string& prompt,
                          const std::optional<py::dict>& variables) {
        Mapping<Variable> given;
        for (auto [name, variable] : variables.value_or(py::dict()))
            given[py::cast<std::string>(name)] = py::cast<Variable>(variable);
        return without_lock([&] { return client.post_llm_expressions(prompt, given); });
    };
    client
        .def("post_llm_expressions", expressions, py::arg("user_prompt"), py::arg("variables") = py::none(),
             "Writes an expression over variables from a user's words.")
        .def("post_llm_process_text", &process_text, py::arg("instructions"), py::arg("output_model"),
             py::arg("text"), py::arg("examples") = py::none(), py::arg("images") = py::none(),
             R"(Takes data out of a text.

`output_model` says what to look for: a JSON Schema, or a class of records or of pydantic, which also checks the
answer. `examples` are pairs of a text and the object that should come out of it. The data is in `response_dict`.)");
}

void bind_client(py::module_& module)
{
    RecordClass<CloudClientOptions>(module).def_static(
        "from_tarvik_config", &CloudClientOptions::from_tarvik_config, py::arg("config"));

    Client client(module, "CloudClient", R"(The cloud API, one operation each.

    with CloudClient(CloudClientOptions.from_tarvik_config(load_default_config())) as client:
        print(client.get_profile().username)

An answer that refuses raises HTTPResponseError; no answer, and a server that stays busy, raise HttpError. What
the calls use is counted in `metrics_storage`.)");
    client
        .def(py::init<CloudClientOptions, std::shared_ptr<MetricsStorage>>(), py::arg("options"),
             py::arg("metrics_storage") = py::none())
        .def("__enter__", [](py::object self) { return self; })
        .def("__exit__", [](CloudClient& client, py::args) { client.close(); })
        .def_property_readonly("metrics_storage", &CloudClient::metrics_storage)
        .def("clean_token", &CloudClient::clean_token, unlocked(),
             "The next call signs in anew, which tests the credentials.")
        .def("close", &CloudClient::close, unlocked(), "Lets go of open connections.")
        .def("get_profile", &CloudClient::get_profile, unlocked(),
             "The account that the credentials belong to.")
        .def("post_metrics", &CloudClient::post_metrics, py::arg("metrics"),
             py::arg("scenario_name") = py::none(), unlocked(),
             "Tells what a run used. Nothing is sent when it used nothing.")
        .def("post_ui_recognition", &CloudClient::post_ui_recognition, py::arg("content"), unlocked(),
             "The texts and elements of a picture.")
        .def("post_icon_categories", &CloudClient::post_icon_categories, py::arg("image"),
             py::arg("icon_boxes"), unlocked(), "What the icons of a picture show.")
        .def("post_reader_invoice", &CloudClient::post_reader_invoice, py::arg("pdf_file"), unlocked(),
             "The data of an invoice in the older form.")
        .def("post_reader_invoice_v2", &CloudClient::post_reader_invoice_v2, py::arg("pdf_file"),
             py::arg("customer_order_number_format") = "", py::arg("vendor_order_number_format") = "",
             unlocked(), "The data of an invoice, each with its place on the page.")
        .def("post_report", &CloudClient::post_report, py::arg("report"), py::arg("send") = false, unlocked(),
             "Renders a report; with `send` it goes to its recipients.");
    add_actions(client);
    add_texts(client);
}

}

void bind_cloud(py::module_& parent)
{
    py::module_ module = parent.def_submodule("cloud", "The cloud API.");
    bind_bodies(module);
    bind_invoice(module);
    bind_client(module);
}

}
