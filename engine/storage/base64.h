#pragma once

#include <optional>
#include <string>
#include <string_view>

// The standard alphabet, padded, without line breaks.
namespace engine::base64 {

std::string encode(std::string_view bytes);
std::optional<std::string> decode(std::string_view text);  // empty if it is not Base64

}  // namespace engine::base64
