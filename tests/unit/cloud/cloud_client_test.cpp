/*
 * Runs the cloud client against a scripted HTTP server and checks both sides of each exchange: the
 * request the server received and the record, error or metrics the client made of the answer.
 * Every test scripts answers for a path first, then calls the client, then reads back the
 * requests. The fixture supplies sign-in tokens, a temporary token folder and a sleep that returns
 * at once, so repeated attempts cost no time.
 */
#include "support/http_server.h"
#include "support/temporary_folder.h"
#include "tarvik/base/sleep.h"
#include "tarvik/cloud/base64_files.h"
#include "tarvik/cloud/cloud_client.h"
#include "tarvik/http/errors.h"

#include <fstream>
#include <gmock/gmock.h>

namespace tarvik {
namespace {

using testing::HasSubstr;
using testing_support::ScriptedAnswer;

class CloudClientTest : public testing::Test
{
protected:
    CloudClientTest()
    {
        // Two different tokens make a second sign-in visible in the Authorization header. Both
        // last an hour, long enough not to be renewed for age during a test.
        server.answer("/v1/auth/token",
                      {{.body = to_json(BearerToken{"t1", DateTime::now_utc() + std::chrono::hours(1)})},
                       {.body = to_json(BearerToken{"t2", DateTime::now_utc() + std::chrono::hours(1)})}});
    }

    // Gives the body of the latest request to the path, so at least one must have arrived.
    Value sent_to(const std::string& path) const { return parse_json(server.requests(path).back().body); }

    // The server stands before the client because members are built in order and the client needs
    // its address.
    testing_support::ScriptedServer server;
    TemporaryFolder folder;
    ScopedSleep sleep{[](double) {}};
    CloudClient client{{server.url(), "ann", "key", folder.path()}};
    const Screen screen{cv::Mat(4, 5, CV_8UC3, cv::Scalar(1, 2, 3))};
};

TEST_F(CloudClientTest, AsksForARecognitionAndCountsIt)
{
    // The second answer has a box without coordinates, which can't be read as a record.
    server.answer(
        "/v1/detect",
        {{.body = R"({"ocr_boxes": [{"x_min": 1, "y_min": 2, "x_max": 3, "y_max": 4, "text": "Save"}]})"},
         {.body = R"({"ocr_boxes": [{}]})"}});
    auto found = client.post_ui_recognition({.image = screen, .call_ocr = true, .ocr_language = "eng"});
    EXPECT_EQ(found.ocr_boxes.at(0).text, "Save");

    auto request = server.requests("/v1/detect").at(0);
    // Joining the two parameters checks both at once: "true" for ocr and "false" for ouir.
    EXPECT_EQ(request.get_param_value("ocr") + request.get_param_value("ouir"), "truefalse");
    // Models that were not chosen are sent as nulls and the extra settings as an empty mapping,
    // not left out.
    EXPECT_EQ(sent_to("/v1/detect"), Value(ValueMap{{"image_base64", encode_base64_image(screen.image())},
                                                    {"ocr_language", "eng"},
                                                    {"ocr_model", {}},
                                                    {"ouir_model", {}},
                                                    {"extra", ValueMap()}}));
    EXPECT_THROW(client.post_ui_recognition({.image = screen, .call_ouir = true}), ValidationError);
    // The second call asked for ouir only, so the OCR count stays at 1.
    EXPECT_EQ(client.metrics_storage()->api_ocr_calls, 1);
    EXPECT_EQ(client.metrics_storage()->api_ouir_calls, 1)
        << "an answer that arrived counts, readable or not";
    // A request that asks for neither kind of recognition is refused.
    EXPECT_THROW(client.post_ui_recognition({.image = screen}), ValueError);
}

TEST_F(CloudClientTest, SignsInAnewAfterARefusalAndThenTellsIt)
{
    // The 403 makes the client drop t1, sign in for t2 and ask once more, which is why the last
    // request carries t2.
    server.answer("/v1/auth/profile", {{403}, {.body = R"({"username": "ann", "email": "a@b.cz"})"}});
    EXPECT_EQ(client.get_profile().username, "ann");
    EXPECT_EQ(server.requests("/v1/auth/profile").back().get_header_value("Authorization"), "Bearer t2");

    // The last scripted answer repeats, so the attempt after the new sign-in is refused too and
    // the error reaches the caller.
    server.answer("/v1/auth/profile", {{403, R"({"detail": "no rights"})"}});
    try {
        client.get_profile();
        FAIL();
    } catch (const HTTPResponseError& error) {
        // The message joins status, address and the detail taken from the JSON body.
        EXPECT_EQ(error.message(),
                  "Error '403 Forbidden' for '" + server.url("/v1/auth/profile") + "': no rights");
    }
}

TEST_F(CloudClientTest, SendsNoEmptyMetrics)
{
    server.answer("/v1/metrics", {{200, "thank you"}});
    // Counts without a run time, and then a run time without counts, are both taken as empty, and
    // no request leaves the client.
    client.post_metrics({.cache_save = 1}, "night run");
    client.post_metrics({.run_time = "0d_5s"}, "night run");
    EXPECT_TRUE(server.requests("/v1/metrics").empty());
    client.post_metrics({.cache_save = 1, .run_time = "0d_5s"}, "noční běh");
    // The scenario name travels in a header and must arrive with its accented letters intact.
    EXPECT_EQ(server.requests("/v1/metrics").at(0).get_header_value("Tarvik-Scenario-Name"), "noční běh");
    // Notification counts that were not given are sent as zeros.
    EXPECT_EQ(sent_to("/v1/metrics")["notifications"]["error"], Value(0));
}

TEST_F(CloudClientTest, CountsReportsByWhatBecameOfThem)
{
    // The first report is made but not mailed, the second is mailed.
    server.answer("/v1/report/send",
                  {{.body = R"({"email_dispatched": false})"}, {.body = R"({"email_dispatched": true})"}});
    server.answer("/v1/report/generate", {{204}});
    cloud::ReportRequest report;
    report.start_time = report.end_time = parse_date_time("2026-03-01T10:00:00+01:00");
    report.sections = {
        {.title = "Mail", .log_entries = {std::make_shared<LogEntry>(LogEntry{.message = "**new**"})}}};
    client.post_report(report, true);
    EXPECT_EQ(client.metrics_storage()->api_reports_sent, 0);
    client.post_report(report, true);
    // Without the second argument the report goes to the generate path. A 204 has no body, and the
    // result is then a report with empty HTML.
    EXPECT_EQ(client.post_report(report).html_report, "");
    EXPECT_EQ(client.metrics_storage()->api_reports_sent, 1);
    // Two sends and one generate make 3 generated reports, while only the send answered with true
    // counts as sent.
    EXPECT_EQ(client.metrics_storage()->api_reports_generated, 3);
    Value sent = sent_to("/v1/report/send");
    EXPECT_EQ(sent["start_time"], Value("2026-03-01T10:00:00+01:00"));
    // The Markdown of a log message is turned into HTML before it is sent.
    EXPECT_EQ(sent["sections"].as_list()[0]["log_entries"].as_list()[0]["html_message"],
              Value("<strong>new</strong>"));
}

TEST_F(CloudClientTest, ReadsInvoicesAndCountsTheirPages)
{
    std::ofstream(folder.path() / "invoice.pdf") << "%PDF";
    server.answer(
        "/v2/invoice",
        {{.body = R"({"page_size": [{"x_min": 0, "y_min": 0, "x_max": 8, "y_max": 11, "page": 1}]})"}});
    auto document = client.post_reader_invoice_v2(folder.path() / "invoice.pdf", "AB-0000");
    // The server counts pages from 1, the record from 0.
    EXPECT_EQ(document.page_size.at(0).page_index, 0);
    EXPECT_EQ(sent_to("/v2/invoice"), Value(ValueMap{{"file_base64", "JVBERg=="},
                                                     {"customer_order_number_format", "AB-0000"},
                                                     {"vendor_order_number_format", ""}}));
    // One document and its one page make 1 + 1 = 2.
    EXPECT_EQ(client.metrics_storage()->api_reader_documents + client.metrics_storage()->api_reader_pages, 2);
}

TEST_F(CloudClientTest, SendsTheContextOfGeneratedActionsAndCountsTokens)
{
    server.answer("/v1/llm/actions",
                  {{.body = R"({"actions": [], "model_usage": {"tokens_in": 30, "tokens_out": 4}})"}});
    cloud::ActionContext context{.robot_type = cloud::RobotType::WEB, .history = "1. Click"};
    context.variables["password"] = cloud::Variable(Secret("hunter2"));
    client.post_llm_actions("click Save", context);
    // Tokens in and out are added: 30 + 4 = 34.
    EXPECT_EQ(client.metrics_storage()->api_llm_usage, 34);
    Value sent = sent_to("/v1/llm/actions");
    EXPECT_EQ(sent["context"]["robot_type"], Value("web"));
    // Only a placeholder for the secret goes out, under the variable's own name.
    EXPECT_EQ(sent["context"]["variables"]["password"]["value"], Value("__SECRET_PLACEHOLDER"));
    EXPECT_EQ(sent["return_object_names"], Value(true));
}

// A repeated request could charge or mail twice, so the client repeats one only after an answer
// that says the work was not taken on.
TEST_F(CloudClientTest, AsksNoSecondTimeForWhatCostsOrSendsSomething)
{
    std::ofstream(folder.path() / "invoice.pdf") << "%PDF";
    cloud::ReportRequest report;
    report.start_time = report.end_time = parse_date_time("2026-03-01T10:00:00+01:00");
    const std::pair<std::string, std::function<void()>> REQUESTS[] = {
        {"/v1/llm/prompts/refine", [&] { client.post_llm_prompts_refine("a", "b", "c"); }},
        {"/v1/invoice", [&] { client.post_reader_invoice(folder.path() / "invoice.pdf"); }},
        {"/v2/invoice", [&] { client.post_reader_invoice_v2(folder.path() / "invoice.pdf"); }},
        {"/v1/report/send", [&] { client.post_report(report, true); }},
    };
    // One body serves all the paths, as it holds the fields their different answers need.
    const std::string answer = R"({"generated_prompt": "Sign in", "page_size": []})";
    // After a broken connection or a 504 the server may already have done the work.
    const ScriptedAnswer FAILURES[] = {{.body = answer, .dropped = true}, {504}};
    for (const auto& [path, ask] : REQUESTS) {
        SCOPED_TRACE(path);
        // 503 and 429 are refusals, so the client asks on until the third answer.
        server.answer(path, {{503}, {429}, {.body = answer}});
        EXPECT_NO_THROW(ask());
        for (const ScriptedAnswer& failure : FAILURES) {
            // The server keeps the requests of earlier rounds, so only the growth counts: exactly
            // one more, though a good answer was waiting.
            const std::size_t before = server.requests(path).size();
            server.answer(path, {failure, {.body = answer}});
            EXPECT_THROW(ask(), HttpError);
            EXPECT_EQ(server.requests(path).size(), before + 1);
        }
    }
}

TEST_F(CloudClientTest, DescribesTheRecordThatATextShouldBecome)
{
    // The response is itself a JSON text inside the JSON answer, hence the escaped quotes.
    server.answer("/v1/llm/process-text", {{.body = R"({"response": "{\"name\": \"x\"}"})"}});
    auto box = any_record(std::make_shared<cloud::IconBox>(cloud::IconBox{1, 2, 3, 4}));
    client.post_llm_process_text("find the box", cloud::IconBox::record_type(), "1 2 3 4", {{"4 3 2 1", box}},
                                 {screen});
    Value sent = sent_to("/v1/llm/process-text");
    EXPECT_EQ(sent["context"]["examples"].as_list().at(0)["output"],
              Value(R"({"x_min": 1, "y_min": 2, "x_max": 3, "y_max": 4})"));
    // The schema is sent as text within the JSON body, so it has to be parsed a second time.
    Value schema = parse_json(sent["context"]["output_schema"].as_text());
    EXPECT_EQ(schema["properties"]["x_min"]["type"], Value("integer"));
    EXPECT_EQ(schema["required"], Value(ValueList{"x_min", "y_min", "x_max", "y_max"}));
    EXPECT_EQ(sent["document_images_b64"].as_list().size(), 1u);
    // The example's output is a box while the declared output is a user profile, and the mismatch
    // is refused.
    EXPECT_THROW(client.post_llm_process_text("x", cloud::UserProfile::record_type(), "y", {{"z", box}}),
                 TypeError);
    // A schema given as a plain mapping names no record type, so the same box is accepted as an
    // example.
    client.post_llm_process_text("x", {{"type", "object"}}, "y", {{"z", box}});
}

TEST_F(CloudClientTest, NamesTheAddressWhoseAnswerIsNoJson)
{
    // The status is a success and only the body is wrong, as when a network's sign-in page answers
    // in place of the server. The address in the message tells the user where to look.
    server.answer("/v1/auth/profile", {{.body = "<html>Please sign in to the hotel network</html>"}});
    try {
        client.get_profile();
        FAIL();
    } catch (const ValueError& error) {
        EXPECT_THAT(error.message(), HasSubstr("/v1/auth/profile"));
    }
}

}
}
