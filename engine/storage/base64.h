#pragma once

#include <optional>
#include <string>
#include <string_view>

// Bytes as text: the standard alphabet, padded, without line breaks.
namespace engine::base64 {

std::string encode(std::string_view bytes);
std::optional<std::string> decode(std::string_view text);  // none: it is something else

}  // namespace engine::base64
