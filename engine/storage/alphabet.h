#pragma once

#include <string>
#include <string_view>

namespace engine::texts {

// Returns a key for sorting texts alphabetically: "Ägypter" before "Axt", "і" after "и".
std::u32string sortingKey(std::string_view text);

}  // namespace engine::texts
