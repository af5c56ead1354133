#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace services {

// The messages between games and the relay. The members of a room are identified by numbers.
struct Frame {
  enum class Kind : std::uint8_t {
    // To the relay
    Hello,   // bytes: a ticket of the directory, followed by data that only the host can read
    Accept,  // number: of a request
    Refuse,  // number: of a request; bytes: the answer
    Remove,  // number: of a member; only from the host
    // In both directions
    Publish,  // bytes: the room's new token; from its host
    Data,     // number: the receiver (0: all others), or the sender
    // To the games
    Request,  // number: of the request; bytes: from its Hello
    Refused,  // bytes: the host's answer
    Welcome,  // number: the receiver's own; bytes: its place, then two for each other member
    Joined,   // number: of another member
    Left,     // number: of another member
    Over      // the room is closed
  };
  Kind kind = Kind::Data;
  std::uint16_t number = 0;
  std::string_view bytes;

  std::string packed() const;
  // Changes the number in a packed frame.
  static void renumber(char* packed, std::uint16_t number);
  static std::optional<Frame> unpack(std::string_view received);  // empty if invalid
};

constexpr std::size_t longestFrame = 1 << 18;
constexpr std::size_t ticketLength = 32;
constexpr std::uint8_t reliableChannel = 0, unreliableChannel = 1, channels = 2;

}  // namespace services
