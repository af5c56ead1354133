#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"

// What lies about in a place whose floor is not saved, as one text.
namespace looseThings {

std::string save(const std::vector<engine::Ref<engine::SceneObject>>& chests);  // these, too
void putBack(const std::string& saved);  // in place of all that lies there

}  // namespace looseThings
