#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "services/frame.h"

namespace engine::net {

// This program's way to the relay. Nothing in it waits. The relay also gets its answers while a
// slow frame lasts: nobody loses his friends by loading a scene.
class Link {
 public:
  // Whoever hangs for longer is no company.
  static inline int longestFrame = 2 * 60 * 1000;  // milliseconds

  // The ticket lets it in; the rest is for the host of the room.
  Link(const std::string& address, int port, const std::string& ticket, std::string_view forHost);
  ~Link();
  Link(const Link&) = delete;  // it would close the other one's
  Link& operator=(const Link&) = delete;

  struct Message {
    services::Frame::Kind kind;
    int number;
    std::string bytes;
  };
  std::vector<Message> receive();
  void send(const services::Frame& frame);  // to the relay itself
  // To a member of the room, or to all others (0). Waits for flush(): a few large packets cost the
  // network, and above all the relay, far less than many small ones.
  void post(int to, std::string_view message, bool mayGetLost = false);
  void flush();

  void leave();           // once all that was sent has arrived
  bool isClosed() const;  // by whom or why ever
  bool wasOpen() const;   // the relay has answered once

  struct Traffic {
    std::size_t sent = 0, received = 0;  // bytes, without the heads that IP and UDP add
  };
  Traffic traffic() const;

  // For those whose time runs faster than the wall's, as in tests: the relay is to confirm all that
  // was sent so far.
  void askForReceipt();
  bool hasReceipt();

 private:
  struct Wire;
  std::unique_ptr<Wire> wire_;
};

}  // namespace engine::net
