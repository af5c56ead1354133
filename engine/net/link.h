#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "services/frame.h"

namespace engine::net {

// The connection to the relay. No call blocks. A thread keeps the connection alive during slow
// frames, so that nobody is disconnected while loading a scene.
class Link {
 public:
  // After a longer frame, the player is considered gone.
  static inline int longestFrame = 2 * 60 * 1000;  // milliseconds

  // The ticket gives access to the room. `forHost` is passed on to its host.
  Link(const std::string& address, int port, const std::string& ticket, std::string_view forHost);
  ~Link();
  Link(const Link&) = delete;  // both would close the same connection
  Link& operator=(const Link&) = delete;

  struct Message {
    services::Frame::Kind kind;
    int number;
    std::string bytes;
  };
  std::vector<Message> receive();
  void send(const services::Frame& frame);  // to the relay itself
  // Sends a message to a member of the room, or to all others (0). It waits for flush(), because a
  // few large packets burden the network, and above all the relay, far less than many small ones.
  void post(int to, std::string_view message, bool mayGetLost = false);
  void flush();

  void leave();           // after everything has been delivered
  bool isClosed() const;  // for any reason
  bool wasOpen() const;   // the relay has answered

  struct Traffic {
    std::size_t sent = 0, received = 0;  // bytes, without IP and UDP headers
  };
  Traffic traffic() const;

  // For tests that run faster than real time: asks the relay to confirm everything sent so far.
  void askForReceipt();
  bool hasReceipt();

 private:
  struct Wire;
  std::unique_ptr<Wire> wire_;
};

}  // namespace engine::net
