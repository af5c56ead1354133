#include "services/frame.h"

namespace services {

std::string Frame::packed() const {
  std::string all{char(kind), char(number & 0xff), char(number >> 8)};
  return all.append(bytes);
}

std::optional<Frame> Frame::unpack(std::string_view received) {
  if (received.size() < 3 || std::uint8_t(received[0]) > std::uint8_t(Kind::Over)) return {};
  const auto number = std::uint8_t(received[1]) | std::uint8_t(received[2]) << 8;
  return Frame{Kind(received[0]), std::uint16_t(number), received.substr(3)};
}

}  // namespace services
