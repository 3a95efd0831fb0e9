#pragma once

#include "file_update.h"

#include <hdf5.h>
#include <memory>

namespace tarvik {

// How HDF5 opens a file: all that it reads and writes goes through this update.
hid_t access_through(const std::shared_ptr<FileUpdate>& update);

}
