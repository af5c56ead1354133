#pragma once

#include <string>
#include <vector>

namespace engine::platform {

// What the player's system speaks, such as "pt-BR" or "de", the favourite first.
std::vector<std::string> languages();

}  // namespace engine::platform
