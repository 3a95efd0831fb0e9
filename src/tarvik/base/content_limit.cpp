/*
 * Holds one limit for each thread; nested objects must end in reverse order, since each puts back
 * the value it replaced.
 */
#include "tarvik/base/content_limit.h"

#include <utility>

namespace tarvik {

namespace {

thread_local std::uint64_t most = ContentLimit::USUAL;

}

bool ContentLimit::allows(std::uint64_t bytes, std::uint64_t size_of_file)
{
    return bytes <= most + size_of_file;
}

ContentLimit::ContentLimit(std::uint64_t bytes) : former_(std::exchange(most, bytes)) {}

ContentLimit::~ContentLimit()
{
    most = former_;
}

}
