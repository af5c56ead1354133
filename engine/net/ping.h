#pragma once

#include <memory>
#include <string>

namespace engine::net {

// Returns the numeric address of a host, or an empty text. Blocks until it is known.
std::string addressOf(const std::string& host);

// Pings a numeric address once. If the system does not permit that, there is no answer.
class Ping {
 public:
  Ping() = default;  // finished, without an answer
  explicit Ping(const std::string& address);

  bool isDone() const { return time() >= 0 || !socket_; }
  int time() const;  // milliseconds until the answer; -1: none yet

 private:
  std::shared_ptr<int> socket_;
  double sent_ = 0;
  mutable int time_ = -1;
};

}  // namespace engine::net
