/*
 * Builds the block types that work on PDF files: processing an invoice, reading, extracting values
 * and adding an image. Each is a function-local static put together by a builder chain that gives
 * its menu place, parameters, required fields, info rows and a `steps` function. `steps` turns a
 * filled-in block into call terms on a support function. Three of the types pass that call to
 * `kept`, which assigns the result to the variable named in the block; the image block yields the
 * bare call.
 */
#include "editor/core/block/base_blocks.h"
#include "editor/core/block/block.h"
#include "editor/core/blocks/families.h"
#include "editor/core/run/action_context.h"
#include "editor/core/values/primitive.h"
#include "editor/core/values/tables.h"
#include "tarvik/base/text.h"

namespace tarvik::editor {

namespace {

// "A; B" as a list; nothing for an empty text.
Term listed(const Block& block, const char* parameter)
{
    const std::string text = text_in(block, parameter);
    if (text.empty())
        return nullptr;
    // A semicolon always separates, so it cannot be part of a piece. ".*ODR.*; .*OD_24_.*" gives
    // the two pieces ".*ODR.*" and ".*OD_24_.*", the space after the semicolon being trimmed away.
    ValueList pieces;
    for (const std::string& piece : split(text, ";"))
        pieces.push_back(trim(piece));
    return Value(std::move(pieces));
}

// Makes a single step that assigns the result of the support function to a variable. The name is
// read from "variable_name", so a block that uses this must have that parameter; the table `into`
// below supplies it.
Steps kept(const Block& block, const char* function, std::vector<Term::Argument> arguments)
{
    return {assign(text_in(block, "variable_name"), support(function).call(std::move(arguments)))};
}

// clang-format off
ParameterTable pdf_path(const char* name, const char* label)
{
    return ParameterTable().add(name, label, values::text()).variable().file({"pdf"}).placeholder("Example: /path/to/file.pdf");
}

// Common start of the blocks below. A block that differs calls `icon` or `offered_at` again
// further down its chain.
BlockTypeBuilder document_block(const char* class_name, const char* name, ActionMenuPath menu)
{
    return BlockTypeBuilder(base_block(), "pdf", class_name, name)
        .menu(menu).offered_at(ActionMenuTarget::SIDEBAR).icon(ActionIcons::PDF);
}

}

std::vector<const BlockType*> document_blocks()
{
    // Declared before the types because their parameter tables are built from these.
    // `ParameterTable(from)` makes a copy to add to, so the shared tables stay as they are.
    static const ParameterTable from = pdf_path("file_path", "PDF File Path"),
        into = ParameterTable().add("variable_name", "Save to variable", values::text()).widget("variable-name");

    static const BlockType invoice = document_block("ProcessInvoiceAction", "Process Invoice", ActionMenuPath::AI)
        .parameters(ParameterTable(from).add(into))
        .needs({{"file_path", "PDF file path is required"}, {"variable_name", "Variable name is required"}})
        .info({{"File", "file_path", 64}})
        .steps([](const Block& block) {
            // The arguments have no names here, so their order is what the support function goes
            // by: first the file, then the robot.
            return kept(block, "pdf_process_invoice", {block["file_path"].term(), the_robot()});
        });

    // Calls `offered_at` again with DISABLED after the SIDEBAR of `document_block`. The type still
    // stands in the returned list, so a lookup by class key covers it.
    static const BlockType reader = document_block("TarvikReaderAction", "Tarvik PDF Reader", ActionMenuPath::AI)
        .offered_at(ActionMenuTarget::DISABLED)
        .parameters(ParameterTable(from)
            .add("order_number_formats", "Order Number Formats", values::text()).by_default(nullptr).optional()
                .placeholder("Example (regex): .*ODR.*; .*OD_24_.*")
            .add("item_identifiers", "Item Identifiers", values::text()).by_default(nullptr).optional()
                .placeholder("Example: ITEM1234; FANCY_ITEM; 732169")
            .add("order_number_ignore_keywords", "Order Number Ignore Keywords", values::boolean()).by_default(false)
            .add(into))
        .needs({{"file_path", "PDF file path is required"}, {"variable_name", "Variable name is required"}})
        .info({{"File", "file_path", 64}})
        .steps([](const Block& block) {
            // The two texts with semicolons go through `listed`, so an empty one is passed as
            // nullptr and not as an empty list. The path and the flag are passed as they are held.
            return kept(block, "pdf_parse_reader", {block["file_path"].term(), listed(block, "order_number_formats"),
                listed(block, "item_identifiers"), block["order_number_ignore_keywords"].term()});
        });

    static const BlockType extract = document_block("ExtractPDFAction", "Extract PDF custom", ActionMenuPath::FILES_PDF)
        .parameters(ParameterTable(from).add(into).add("elements_lookup", "Search Elements", values::search_table()).advanced())
        .needs({{"file_path", "Input file must be provided!"}, {"variable_name", "Variable name is required!"},
                {"elements_lookup", "Search elements are required!"}})
        .info({{"File", "file_path", 64}})
        .steps([](const Block& block) {
            return kept(block, "pdf_extract_values", {block["file_path"].term(), block["elements_lookup"].term()});
        });

    // Has no "variable_name", since its result is not kept. The "save_as" hint is set on the inner
    // table before that is merged, so it belongs to the output path alone.
    static const BlockType add_image = document_block("AddImageToPDFAction", "Add Image", ActionMenuPath::FILES_PDF)
        .icon(ActionIcons::IMAGE)
        .parameters(pdf_path("input_file_path", "PDF File Path (input)")
            .add(pdf_path("output_file_path", "PDF File Path (output)").hint("save_as", true))
            .add("image_path", "Image File Path", values::text()).file({"png", "jpg", "jpeg"})
                .placeholder("Example: /path/to/image.png")
            .add("x", "X", values::integer()).by_default(0)
            .add("y", "Y", values::integer()).by_default(0)
            .add("width", "Width", values::integer()).by_default(nullptr).optional()
            .add("height", "Height", values::integer()).by_default(nullptr).optional()
            .add("preserve_ratio", "Preserve Ratio", values::boolean()).by_default(true))
        .needs({{"input_file_path", "Input PDF file path is required"}, {"output_file_path", "Output PDF file path is required"},
                {"image_path", "Image file path is required"}})
        .info({{"Image", "image_path", 64}})
        .steps([](const Block& block) -> Steps {
            std::vector<Term::Argument> arguments;
            // The names stand in the order of the positional arguments. Width and height are
            // passed even when they hold nullptr, so that "preserve_ratio" stays the eighth
            // argument.
            for (const char* name : {"input_file_path", "output_file_path", "image_path", "x", "y", "width", "height", "preserve_ratio"})
                arguments.emplace_back(block[name].term());
            return {support("pdf_add_image").call(std::move(arguments))};
        });

    // The pointers stay valid until the program ends, as they lead to statics; a caller must not
    // delete them.
    return {&invoice, &reader, &extract, &add_image};
}
// clang-format on

}
