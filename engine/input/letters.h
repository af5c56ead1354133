#pragma once

#include <string>
#include <string_view>

namespace engine::input {

// Keys are named as on an English keyboard. Returns the key that has this letter on the player's.
std::string keyPrinting(std::string_view letter);

namespace fake {
void keyPrinting(std::string_view letter, std::string_view key);  // as if on another keyboard
}

}  // namespace engine::input
