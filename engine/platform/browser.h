#pragma once

#include <string>

namespace engine::platform {

// Shows a page in the system's browser; a headless game only logs it. Addresses that are neither
// http nor https are refused: they could start any program.
void openAddress(const std::string& address);

}  // namespace engine::platform
