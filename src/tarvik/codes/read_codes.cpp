/*
 * Hands a picture to a helper process and turns its answer into CodeData records. The wanted types
 * travel as numbers, and the call has a time limit. A timeout or a failure of the process is
 * logged and gives an empty list, so callers cannot tell it from a picture without codes.
 */
#include "tarvik/codes/read_codes.h"

#include "tarvik/base/exceptions.h"
#include "tarvik/image/screen_codec.h"
#include "tarvik/ipc/helper.h"
#include "tarvik/logging/logger.h"

namespace tarvik {

namespace {

constexpr double PATIENCE = 60; // seconds for a picture

}

TARVIK_PLAIN_RECORD(CodeData, text, type, box, page_index)

std::vector<CodeData> read_codes(const Screen& picture, const std::vector<ZBarSymbol>& types)
{
    ValueList numbers;
    for (ZBarSymbol type : types)
        numbers.push_back(enum_value(type));
    std::vector<CodeData> codes;
    try {
        // Started for each call and gone at the end of the try block, so no state passes from one
        // picture to the next.
        Helper helper(
            {.mode = "codes", .name = "Code reader", .title = "tarvik_codes", .process_name = "Codes"});
        Value found = helper.call("read", {value_of(picture), numbers}, {}, PATIENCE);
        for (const Value& code : found.as_list())
            codes.push_back(from_value<CodeData>(code));
    } catch (const TimeoutError& error) {
        get_logger("modules.codes").warning("Reading codes took too long: " + error.message());
    } catch (const ChildProcessError& error) {
        get_logger("modules.codes").warning("No codes were read: " + error.message());
    }
    return codes;
}

}
