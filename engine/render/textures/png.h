#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/maths.h"

// Reads and writes PNG files. Pixels are RGBA, top row first.
namespace engine::png {

std::string write(Int2 size, const std::vector<std::uint8_t>& pixels);
std::string writeOpaque(Int2 size, const std::vector<std::uint8_t>& rgb);  // without alpha
std::vector<std::uint8_t> read(std::string_view file, Int2& size);         // empty if invalid

}  // namespace engine::png
