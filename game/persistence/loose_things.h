#pragma once

#include <string>
#include <vector>

#include "engine/core/ref.h"

// Items lying around in a place whose floor is not saved, as a text.
namespace loose_things {

std::string save(const std::vector<engine::Ref<engine::SceneObject>>& chests);  // and the chests
void putBack(const std::string& saved);  // replaces all items there

}  // namespace loose_things
