/*
 * Reads a received Value into content and turns the first problem found into a TypeError.
 */
#include "tarvik/record/transfer.h"

namespace tarvik {

void receive(const Codec& codec, const Value& value, void* content)
{
    Problems problems;
    problems.whole = true;
    codec.read(value, content, problems);
    if (!problems.empty())
        throw TypeError("An argument or result " + problems.take().front().message);
}

}
