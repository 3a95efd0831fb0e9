#include "cli/deploy/text_app.h"

#include "cli/reader/open_pdf.h"
#include "tarvik/base/text.h"
#include "tarvik/cloud/cloud_client.h"
#include "tarvik/config/load.h"
#include "tarvik/geometry/results.h"
#include "tarvik/image/draw_boxes.h"
#include "tarvik/image/image_file.h"
#include "tarvik/record/json.h"
#include "tarvik/search/elements.h"

#include <fmt/format.h>

namespace tarvik::cli {

namespace {

using web::Request;
using web::UserError;

constexpr const char *SCHEMA = R"({
  "type": "object",
  "properties": {
    "name": {
      "type": "string"
    },
    "age": {
      "type": "integer"
    }
  },
  "required": [
    "name",
    "age"
  ]
})",
                     *PROMPT_FOR_SCHEMA = R"(**Role:**
You are a senior data architect. You turn a description of wanted data into a JSON Schema that version 2 of a data validation library accepts.
**Objective:**
Write the JSON Schema for the data described below. It will be used to take this data out of documents.
**Critical Rules for Schema Generation:**
1. Nested definitions stand under "$defs", not under "definitions".
2. Every property has a "description" that says how to find its value in the document.
3. Values have specific types: string, integer, number, boolean. Dates are strings whose description asks for "ISO 8601 format YYYY-MM-DD".
4. A list of items becomes a definition in "$defs", referenced through "$ref".
5. Answer with the raw JSON text only, minified or standard: no Markdown code fence, and no words before or after it.
**My Data Request:**
[PASTE YOUR DESCRIPTION OF WHAT YOU WANT TO EXTRACT HERE])";

CloudClient cloud_client()
{
    return CloudClient(CloudClientOptions::from_tarvik_config(load_default_config()));
}

// Page by page. Empty where no page has any text.
std::string text_of_pdf(const std::filesystem::path& file)
{
    const OpenPdf robot(file);
    std::vector<std::string> pages;
    bool has_text = false;
    for (int page = 0; page < robot->number_of_pages(); ++page) {
        robot->set_page(page);
        std::vector<std::string> texts;
        for (const BoundBox& box : convert_get_result_to_list(robot->get({.elements = {Text("")}})))
            texts.push_back(box.text);
        const std::string text = join(texts, " ");
        has_text |= !trim(text).empty();
        pages.push_back(fmt::format("Page {}:\n{}\n", page, text));
    }
    return has_text ? join(pages, "\n") : "";
}

std::string input_text(const Request& request)
{
    if (const auto file = request.file("pdf")) {
        const std::string text = text_of_pdf(*file);
        if (text.empty())
            throw UserError("Could not extract text from PDF");
        return text;
    }
    if (trim(request.text("pasted")).empty())
        throw UserError("Please provide either a PDF file or text input");
    return request.text("pasted");
}

ValueMap schema_from(const std::string& text)
{
    Value schema;
    try {
        schema = parse_json(text);
    } catch (const ValueError& error) {
        throw UserError(std::string("Invalid JSON schema: ") + error.what());
    }
    if (!schema.is_map())
        throw UserError("Invalid JSON schema: it must be an object");
    return schema.as_map();
}

void process_text(Request& request)
{
    if (trim(request.text("instructions")).empty())
        throw UserError("Instructions cannot be empty");
    if (trim(request.text("schema")).empty())
        throw UserError("Output schema cannot be empty");
    const std::string text = input_text(request);
    const ValueMap schema = schema_from(request.text("schema"));
    const cloud::ProcessTextResponse answer =
        cloud_client().post_llm_process_text(request.text("instructions"), schema, text);
    request.set("data", to_json(answer.response_dict(), {.indent = 2, .ascii = true}));
    request.set("usage",
                answer.model_usage
                    ? fmt::format("Tokens In: {}\nTokens Out: {}\nTotal: {}", answer.model_usage->tokens_in,
                                  answer.model_usage->tokens_out, answer.model_usage->total_tokens())
                    : "No usage information available");
}

void recognise(Request& request)
{
    const auto file = request.file("picture");
    if (!file)
        throw UserError("No image provided");
    const cv::Mat picture = load_image(*file);
    if (picture.empty())
        throw UserError("This file is no picture that can be read");
    cloud::UIRecognitionRequest question;
    question.image = Screen(picture);
    question.call_ocr = request.flag("texts");
    question.call_ouir = request.flag("kinds");
    const cloud::UIRecognition found = cloud_client().post_ui_recognition(question);
    std::vector<BoundBox> boxes = found.ocr_boxes;
    boxes.insert(boxes.end(), found.ouir_boxes.begin(), found.ouir_boxes.end());
    request.set_pictures("seen", {draw_boxes(picture, boxes)});
}

}

Tab process_text_tab()
{
    using namespace web;
    return {
        tab("LLM Text Processing",
            {row({panel(1, {markdown("", "### Input"), upload("pdf", "Upload PDF (optional)", ".pdf,.PDF"),
                            text_box("pasted", "Or paste text here", "Enter your text here...", 5),
                            markdown("", "### Configuration"),
                            text_box("instructions", "Instructions / Prompt",
                                     "Extract name and age from the text.", 2),
                            markdown("", PROMPT_FOR_SCHEMA, true),
                            code_editor("schema", "Output Schema (JSON Schema)", SCHEMA, 5),
                            button("process_text", "Process", {"pdf", "pasted", "instructions", "schema"})}),
                  panel(1, {markdown("", "### Results"), result_text("usage", "Token Usage", 3),
                            code_editor("data", "Extracted Data (JSON)", "", 15)})})}),
        {{"process_text", process_text}}};
}

Tab recognition_tab()
{
    using namespace web;
    return {
        tab("Image Recognition",
            {row({panel(1, {upload("picture", "Image", "image/*"),
                            check_box("texts", "Text", true,
                                      "Recognize text using OCR (optical character recognition)"),
                            check_box("kinds", "Elements", true,
                                      "Recognize UI elements (Button, Input, ...) using object detection"),
                            button("recognise", "Detect", {"picture", "texts", "kinds"})}),
                  panel(2, {result_pictures("seen")})})}),
        {{"recognise", recognise}}};
}

}
