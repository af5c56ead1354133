#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine::net {

// Thrown if a message from another game is invalid.
struct Nonsense : std::runtime_error {
  using runtime_error::runtime_error;
};

// Packs values bit by bit. Received packets may come from anyone: if one ends too early or contains
// an invalid number or text, reading throws Nonsense.
class Packet {
 public:
  Packet() = default;
  explicit Packet(std::string received) : bytes_(std::move(received)) {}

  void writeBits(std::uint32_t value, int count);  // the lowest bits, at most 32
  void write(bool value) { writeBits(value, 1); }
  void write(int value) { writeBits(std::uint32_t(value), 32); }
  void write(float value);
  void write(std::string_view text);  // cut to 65535 bytes, at a character
  void write(const char* text) { write(std::string_view(text)); }
  void writeCount(std::uint32_t value);  // a byte if small; at most 24 bits
  void append(const Packet& other);

  std::uint32_t readBits(int count);
  bool readBool() { return readBits(1); }
  int readInt() { return int(readBits(32)); }
  float readFloat();
  std::string readText();
  std::uint32_t readCount();
  Packet readPart(int bits);

  const std::string& bytes() const { return bytes_; }
  int size() const { return written_; }  // bits written
  // Number of bits not read yet.
  int left() const { return int(bytes_.size()) * 8 - read_; }

 private:
  std::string bytes_;
  int written_ = 0, read_ = 0;
};

}  // namespace engine::net
