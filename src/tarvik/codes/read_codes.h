/*
 * Names the kinds of codes that can be looked for and the record that describes one found code.
 * The caller passes a list of ZBarSymbol values to read_codes, which sends their numbers to
 * another process and gets the codes back as records. The numbers are therefore part of the
 * exchange between the two processes, not just labels within this one.
 */
#pragma once

#include "tarvik/geometry/bound_box.h"
#include "tarvik/image/screen.h"

#include <string>
#include <vector>

namespace tarvik {

// The values are those of ZBar.
#define TARVIK_CODE_TYPES(X)                                                                                 \
    X(NONE, 0)                                                                                               \
    X(PARTIAL, 1)                                                                                            \
    X(EAN2, 2)                                                                                               \
    X(EAN5, 5)                                                                                               \
    X(EAN8, 8)                                                                                               \
    X(UPCE, 9)                                                                                               \
    X(ISBN10, 10)                                                                                            \
    X(UPCA, 12)                                                                                              \
    X(EAN13, 13)                                                                                             \
    X(ISBN13, 14)                                                                                            \
    X(COMPOSITE, 15)                                                                                         \
    X(I25, 25)                                                                                               \
    X(DATABAR, 34)                                                                                           \
    X(DATABAR_EXP, 35)                                                                                       \
    X(CODABAR, 38)                                                                                           \
    X(CODE39, 39)                                                                                            \
    X(PDF417, 57)                                                                                            \
    X(QRCODE, 64)                                                                                            \
    X(SQCODE, 80)                                                                                            \
    X(CODE93, 93)                                                                                            \
    X(CODE128, 128)
// Makes the enumeration from the list above, where each X gives a name and its number. The numbers
// have gaps and don't always match the name: EAN13 is 13, but ISBN13 is 14. A new entry needs its
// explicit number, since a running count would ask for the wrong type.
TARVIK_ENUMERATION(ZBarSymbol, TARVIK_CODE_TYPES)

struct CodeData
{
    std::string text;
    // Text here, while the request names its types by ZBarSymbol.
    std::string type; // "QRCODE"
    BoundBox box;     // in pixels of the picture
    // Stays -1 unless the reader's answer or the caller sets it, as read_codes gets one picture
    // and knows of no pages.
    int page_index = -1;

    // Needed by from_value to build a CodeData from the answer of the helper. The field names are
    // listed in read_codes.cpp, so a new field must be added there too.
    static const RecordType& record_type();
};

// The codes on a picture, of these types only. They are read in a process of their own, because pictures come
// from strangers: when it fails, a warning tells so, and there are no codes.
std::vector<CodeData> read_codes(const Screen& picture, const std::vector<ZBarSymbol>& types);

}
