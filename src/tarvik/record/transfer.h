#pragma once

#include "tarvik/record/codec.h"

namespace tarvik {

void receive(const Codec& codec, const Value& value, void* content); // throws TypeError

// How arguments and results travel between the processes of one run: whole, also what files leave out.
// Pictures stay pictures in the Value; how their pixels reach the other process is the pipe's affair.
template <class T>
Value sent(const T& content)
{
    return codec<T>().write(static_cast<const void*>(&content), {.whole = true});
}
template <class T>
T received(const Value& value)
{
    T content{};
    receive(codec<T>(), value, &content);
    return content;
}

}
