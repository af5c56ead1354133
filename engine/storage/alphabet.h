#pragma once

#include <string>
#include <string_view>

namespace engine::texts {

// Puts texts in the order of the alphabet: "Ägypter" before "Axt", "і" after "и".
std::u32string sortingKey(std::string_view text);

}  // namespace engine::texts
