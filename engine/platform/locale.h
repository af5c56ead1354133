#pragma once

#include <string>
#include <vector>

namespace engine::platform {

// Returns the languages of the player's system, such as "pt-BR" or "de", preferred ones first.
std::vector<std::string> languages();

}  // namespace engine::platform
