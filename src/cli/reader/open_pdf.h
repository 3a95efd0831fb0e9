#pragma once

#include "tarvik/logging/simple_logger.h"
#include "tarvik/pdf/pdf_robot.h"

namespace tarvik::cli {

// A robot for PDF files that closes however its work ends.
class OpenPdf
{
public:
    explicit OpenPdf(const std::optional<std::filesystem::path>& file = {}) : robot_(create_pdf_robot(file))
    {
    }
    ~OpenPdf()
    {
        try {
            robot_->close();
        } catch (const std::exception& error) {
            get_simple_logger().exception("The PDF robot was not closed properly", error);
        }
    }

    OpenPdf(const OpenPdf&) = delete;
    OpenPdf& operator=(const OpenPdf&) = delete;

    PDFRobot* operator->() const { return robot_.get(); }
    operator const std::shared_ptr<PDFRobot>&() const { return robot_; }

private:
    const std::shared_ptr<PDFRobot> robot_;
};

}
