/*
 * Registers ten actions on PDF files and pictures with the Python module, each through
 * bind_direct_action, which takes the C++ class as its template argument and the help text as its
 * last one. No file is read here; the calls only make the actions known to scripts.
 */
#include "bind.h"

#include "python/border/direct_action.h"
#include "tarvik/pdf/cut.h"
#include "tarvik/pdf/extract.h"
#include "tarvik/pdf/modify.h"
#include "tarvik/pdf/pdf_robot.h"
#include "tarvik/robot/actions/image_text.h"

namespace tarvik::python {

// PDFFindAndCutPages is not among these: bind_pdf_robot.cpp wraps it in the function
// find_and_cut_pages, which takes a robot.
void bind_pdf_actions(py::module_& module)
{
    bind_direct_action<PDFExtractTextBoxes>(module, "The words of each page, with their places.");
    bind_direct_action<PDFExtractComponents>(module, "Words, comments, attachments and pictures of a file.");
    bind_direct_action<PDFConvertToImage>(module, "The pages as pictures.");
    bind_direct_action<PDFExtractStructuredText>(
        module, "The texts of the pages, each word in its column, with a form feed between two pages.");
    bind_direct_action<ImageExtractStructuredText>(module,
                                                   "The texts of a picture, each word in its column.");
    bind_direct_action<PDFAutoRotatePages>(module,
                                           "The pages as pictures, scans that lie askew turned straight.");
    bind_direct_action<PDFSplitPages>(module, "Makes a file of each range of pages, and gives their paths.");
    bind_direct_action<PDFAddText>(module, "Writes a line of text on pages, and gives the path of the copy.");
    bind_direct_action<PDFAddImage>(module, "Puts a picture on pages, and gives the path of the copy.");
    bind_direct_action<PDFMergeFiles>(module,
                                      "Makes one PDF file of several, pictures too, and gives its path.");
}

}
