#include "tarvik/robot/actions/image_text.h"

#include "tarvik/geometry/structured_text.h"
#include "tarvik/image/screen_codec.h"
#include "tarvik/recognition/recognition_service.h"
#include "tarvik/robot/service_factory.h"

namespace tarvik {

std::string ImageExtractStructuredText::execute(ServiceFactory& services) const
{
    RawRecognition found = services.recognition_service()->get_raw_data(image, true, false);
    return structured::extract_text(structured::ocr_boxes_to_chars(found.data->ocr_data), true);
}

TARVIK_PLAIN_RECORD(ImageExtractStructuredText, image)

}
