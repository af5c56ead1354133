#pragma once

#include <set>
#include <string>

namespace engine::texts {

// The terms for which `translate` has found nothing since the last call.
std::set<std::string> takeMissing();

}  // namespace engine::texts
