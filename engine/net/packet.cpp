/*
 * Writes values as a stream of bits, lowest bit first, and reads them back in the same way. The
 * stream holds no types or names, so a reader must ask for the same kinds of values in the same
 * order as the writer. Reading checks the remaining length before it moves on.
 */
#include "engine/net/packet.h"

#include <utf8proc.h>

namespace engine::net {

namespace {

// The largest length that fits into the 16 bits before a text.
constexpr std::size_t longestText = 0xffff;
constexpr int fewBits = 7, manyBits = 24;  // size of a short and a long count

// Returns the length of the valid characters at the start.
std::size_t wholeCharactersLength(std::string_view text) {
  std::size_t good = 0;
  while (good < text.size()) {
    utf8proc_int32_t character;
    const auto bytes = utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(&text[good]),
                                        utf8proc_ssize_t(text.size() - good), &character);
    // Zero or a negative result means that no valid character starts here, for example because it
    // was cut in half.
    if (bytes <= 0) break;
    good += std::size_t(bytes);
  }
  return good;
}

}  // namespace

void Packet::writeBits(std::uint32_t value, int count) {
  for (int i = 0; i < count; ++i, ++written_) {
    // Starts a new byte whenever the last one is full. Writing 5 with 3 bits and then 1 with 1 bit
    // gives a single byte, 5 + 8 = 13.
    if (written_ % 8 == 0) bytes_.push_back(0);
    if (value >> i & 1) bytes_.back() = char(bytes_.back() | 1 << written_ % 8);
  }
}

std::uint32_t Packet::readBits(int count) {
  if (count > left()) throw Nonsense("a message ends too early");
  std::uint32_t value = 0;
  for (int i = 0; i < count; ++i, ++read_)
    value |= std::uint32_t(bytes_[std::size_t(read_ / 8)] >> read_ % 8 & 1) << i;
  return value;
}

void Packet::write(float value) { writeBits(std::bit_cast<std::uint32_t>(value), 32); }

float Packet::readFloat() {
  const float value = std::bit_cast<float>(readBits(32));
  // Infinity and NaN would otherwise spread through every calculation that uses the value.
  if (!std::isfinite(value)) throw Nonsense("a message holds no number where one should be");
  return value;
}

void Packet::write(std::string_view text) {
  // The first cut may split a character of several bytes; the second removes its remains. Text
  // after an invalid byte is dropped too, so readText() accepts whatever is written here.
  text = text.substr(0, wholeCharactersLength(text.substr(0, longestText)));
  writeBits(std::uint32_t(text.size()), 16);
  for (char c : text) writeBits(std::uint8_t(c), 8);
}

std::string Packet::readText() {
  const int length = int(readBits(16));
  // Checked before memory is reserved for the text.
  if (length * 8 > left()) throw Nonsense("a message ends too early");
  std::string text(std::size_t(length), 0);
  for (char& c : text) c = char(readBits(8));
  if (wholeCharactersLength(text) != text.size()) throw Nonsense("a message holds a broken text");
  return text;
}

void Packet::writeCount(std::uint32_t value) {
  // 127 still takes 1 + 7 = 8 bits, while 128 takes 1 + 24 = 25.
  const bool isLarge = value >> fewBits;
  write(isLarge);
  writeBits(value, isLarge ? manyBits : fewBits);
}

std::uint32_t Packet::readCount() { return readBits(readBool() ? manyBits : fewBits); }

void Packet::append(const Packet& other) {
  // Copies just the bits written, without the padding of the last byte: 13 bits are copied as 8
  // and 5.
  for (int at = 0; at < other.size(); at += 8)
    writeBits(std::uint8_t(other.bytes_[std::size_t(at / 8)]), std::min(8, other.size() - at));
}

Packet Packet::readPart(int bits) {
  if (bits > left()) throw Nonsense("a message ends too early");
  Packet part;
  for (; bits > 0; bits -= 8) part.writeBits(readBits(std::min(8, bits)), std::min(8, bits));
  return part;
}

}  // namespace engine::net
