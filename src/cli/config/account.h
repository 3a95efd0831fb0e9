#pragma once

#include "cli/kit/arguments.h"

// The commands of the account at the cloud service.
namespace tarvik::cli {

void login(const Arguments& arguments);
void logout(const Arguments& arguments);
void validate(const Arguments& arguments);
void remove(const Arguments& arguments);

}
