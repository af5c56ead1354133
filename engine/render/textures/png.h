#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/maths.h"

// Pictures as PNG files. Pixels are RGBA, upper row first.
namespace engine::png {

std::string write(Int2 size, const std::vector<std::uint8_t>& pixels);
std::string writeOpaque(Int2 size, const std::vector<std::uint8_t>& rgb);  // without alpha
std::vector<std::uint8_t> read(std::string_view file, Int2& size);         // empty: no such picture

}  // namespace engine::png
