#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"

// Items lying around in a place whose floor is not saved, as a text.
namespace loose_things {

// Includes the contents of these chests.
std::string save(const std::vector<engine::Ref<engine::SceneObject>>& chests);
void putBack(const std::string& saved);  // replaces all items in the place

}  // namespace loose_things
