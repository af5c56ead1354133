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
  void send(const services::Frame& frame, bool mayGetLost = false);
  void flush();  // now, not with the next receive()

  void leave();           // once all that was sent has arrived
  bool isClosed() const;  // by whom or why ever

 private:
  struct Wire;
  std::unique_ptr<Wire> wire_;
};

}  // namespace engine::net
