#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace services {

// What programs and the relay tell each other. Members of a room are known by their numbers.
struct Frame {
  enum class Kind : std::uint8_t {
    // To the relay
    Hello,   // bytes: a ticket of the directory, then what the host alone can read
    Accept,  // number: of a request
    Refuse,  // number: of a request; bytes: what the other one shall read
    Remove,  // number: of a member, from the host
    // Both ways
    Publish,  // bytes: the room's new token, from its host
    Data,     // number: whom it is for (0: all others), or whom it is from
    // To the programs
    Request,  // number: of the request; bytes: its Hello's
    Refused,  // bytes: from the host
    Welcome,  // number: one's own; bytes: one's place, then two for each other member's number
    Joined,   // number: of another member
    Left,     // the same
    Over      // the room is closed
  };
  Kind kind = Kind::Data;
  std::uint16_t number = 0;
  std::string_view bytes;

  std::string packed() const;
  // Gives a packed one another number, in its place.
  static void renumber(char* packed, std::uint16_t number);
  static std::optional<Frame> unpack(std::string_view received);  // none: it is nonsense
};

constexpr std::size_t longestFrame = 1 << 18;
constexpr std::size_t ticketLength = 32;
constexpr std::uint8_t sureChannel = 0, looseChannel = 1, channels = 2;

}  // namespace services
