#pragma once

#include <memory>
#include <string>

namespace engine::net {

// The numeric address of a host, asked for while the game waits; empty: there is none.
std::string addressOf(const std::string& host);

// Knocks at a numeric address once. Where programs may not do that, no answer comes.
class Ping {
 public:
  Ping() = default;  // done, without an answer
  explicit Ping(const std::string& address);

  bool isDone() const { return time() >= 0 || !socket_; }
  int time() const;  // milliseconds until the answer; -1: none has come yet

 private:
  std::shared_ptr<int> socket_;
  double sent_ = 0;
  mutable int time_ = -1;
};

}  // namespace engine::net
