#include "services/frame.h"

namespace services {

std::string Frame::packed() const {
  std::string all(3, char(kind));
  renumber(all.data(), number);
  return all.append(bytes);
}

void Frame::renumber(char* packed, std::uint16_t number) {
  packed[1] = char(number & 0xff);
  packed[2] = char(number >> 8);
}

std::optional<Frame> Frame::unpack(std::string_view received) {
  if (received.size() < 3 || std::uint8_t(received[0]) > std::uint8_t(Kind::Over)) return {};
  const auto number = std::uint8_t(received[1]) | std::uint8_t(received[2]) << 8;
  return Frame{Kind(received[0]), std::uint16_t(number), received.substr(3)};
}

}  // namespace services
