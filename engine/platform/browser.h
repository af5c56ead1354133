#pragma once

#include <string>

namespace engine::platform {

// Opens a page in the system's browser; headless games only log it. Only http and https are
// allowed, since other addresses could start any program.
void openAddress(const std::string& address);

}  // namespace engine::platform
