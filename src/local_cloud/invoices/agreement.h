#pragma once

#include "tarvik/cloud/invoice.h"

namespace tarvik::local_cloud {

// What two readings of a scan tell together. Letters that are hard to read are rarely misread twice in the
// same way, so a value on which they don't agree is left out.
cloud::InvoiceDataV2 agreed(cloud::InvoiceDataV2 one, const cloud::InvoiceDataV2& other);

}
