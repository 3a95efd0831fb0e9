#pragma once

#include "tarvik/record/record.h"

// The bodies of the cloud API live in a namespace of their own: an Action or a Variable of the API is not the
// editor's.
namespace tarvik::cloud {

using tarvik::operator==; // where argument-dependent look-up finds it

}
