#pragma once

#include <string>
#include <string_view>

namespace engine::input {

// Keys are named by their places on an English keyboard. This is the one that prints the letter.
std::string keyPrinting(std::string_view letter);

namespace fake {
void keyPrinting(std::string_view letter, std::string_view key);  // as on another keyboard
}

}  // namespace engine::input
