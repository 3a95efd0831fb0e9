#pragma once

// All search objects.
#include "tarvik/search/boundary_area.h"
#include "tarvik/search/combinators.h"
#include "tarvik/search/custom.h"
#include "tarvik/search/elements.h"
#include "tarvik/search/image.h"
#include "tarvik/search/positional.h"
