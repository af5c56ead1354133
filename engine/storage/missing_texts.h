#pragma once

#include <set>
#include <string>

namespace engine::texts {

// Returns the terms for which `translate` has found no text since the last call.
std::set<std::string> takeMissing();

}  // namespace engine::texts
