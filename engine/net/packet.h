#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine::net {

// What another program has sent makes no sense.
struct Nonsense : std::runtime_error {
  using runtime_error::runtime_error;
};

// Values in a row, bit by bit. What is read may come from anybody: a packet that ends too early, a
// number that is none and a text in no known letters throw Nonsense.
class Packet {
 public:
  Packet() = default;
  explicit Packet(std::string received) : bytes_(std::move(received)) {}

  void writeBits(std::uint32_t value, int count);  // the lowest ones, at most 32
  void write(bool value) { writeBits(value, 1); }
  void write(int value) { writeBits(std::uint32_t(value), 32); }
  void write(float value);
  void write(std::string_view text);  // as many whole characters as fit into 65535 bytes
  void write(const char* text) { write(std::string_view(text)); }
  void writeCount(std::uint32_t value);  // a small one takes a byte; at most 24 bits
  void append(const Packet& other);

  std::uint32_t readBits(int count);
  bool readBool() { return readBits(1); }
  int readInt() { return int(readBits(32)); }
  float readFloat();
  std::string readText();
  std::uint32_t readCount();
  Packet readPart(int bits);

  const std::string& bytes() const { return bytes_; }
  int size() const { return written_; }  // bits that were written
  int left() const { return int(bytes_.size()) * 8 - read_; }

 private:
  std::string bytes_;
  int written_ = 0, read_ = 0;
};

}  // namespace engine::net
