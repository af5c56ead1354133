/*
 * Moves bytes through a small bit buffer, eight bits at a time on one side and six on the other.
 */
#include "engine/storage/base64.h"

namespace engine {

namespace {

constexpr std::string_view alphabet =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string base64::encode(std::string_view bytes) {
  std::string text;
  unsigned held = 0;
  int bits = 0;
  for (const char byte : bytes) {
    held = (held & 0xFF) << 8 | static_cast<unsigned char>(byte);
    for (bits += 8; bits >= 6; bits -= 6) text += alphabet[held >> (bits - 6) & 63];
  }
  // One byte leaves two bits over and two bytes leave four. They fill the top of a last letter, so
  // "M" gives "TQ==".
  if (bits > 0) text += alphabet[held << (6 - bits) & 63];
  while (text.size() % 4 != 0) text += '=';
  return text;
}

std::optional<std::string> base64::decode(std::string_view text) {
  if (text.size() % 4 != 0) return {};
  // A third "=" would stay, and since it is not in the alphabet, the text is refused.
  for (int i = 0; i < 2 && text.ends_with('='); ++i) text.remove_suffix(1);
  std::string bytes;
  unsigned held = 0;
  int bits = 0;
  for (const char letter : text) {
    const std::size_t value = alphabet.find(letter);
    if (value == std::string_view::npos) return {};
    held = (held & 0xFF) << 6 | unsigned(value);
    if ((bits += 6) >= 8) bytes += char(held >> (bits -= 8) & 0xFF);
  }
  return bytes;
}

}  // namespace engine
