#pragma once

// TARVIK_MEMBERS(Door, width, colour) is: "width", &Door::width, "colour", &Door::colour
#define TARVIK_MEMBERS(Record, ...) TARVIK_RESCAN(TARVIK_MEMBER(Record, __VA_ARGS__))
#define TARVIK_MEMBER(Record, member, ...)                                                                   \
#member, &Record::member __VA_OPT__(, TARVIK_NEXT_MEMBER TARVIK_PARENTHESES(Record, __VA_ARGS__))
#define TARVIK_NEXT_MEMBER() TARVIK_MEMBER
#define TARVIK_PARENTHESES ()

// The preprocessor takes one member per scan; 256 scans are more than any record has fields.
#define TARVIK_RESCAN(...) TARVIK_RESCAN_64(TARVIK_RESCAN_64(TARVIK_RESCAN_64(TARVIK_RESCAN_64(__VA_ARGS__))))
#define TARVIK_RESCAN_64(...)                                                                                \
    TARVIK_RESCAN_16(TARVIK_RESCAN_16(TARVIK_RESCAN_16(TARVIK_RESCAN_16(__VA_ARGS__))))
#define TARVIK_RESCAN_16(...) TARVIK_RESCAN_4(TARVIK_RESCAN_4(TARVIK_RESCAN_4(TARVIK_RESCAN_4(__VA_ARGS__))))
#define TARVIK_RESCAN_4(...) __VA_ARGS__
