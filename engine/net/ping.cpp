/*
 * Resolves a host name to a numeric IPv4 address and measures one ICMP echo round trip to such an
 * address. The constructor sends the request, and later calls of time() poll the non-blocking
 * socket until a reply fixes time_.
 */
#include "engine/net/ping.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

namespace engine::net {

namespace {

double milliseconds() {
  return std::chrono::duration<double, std::milli>(
             std::chrono::steady_clock::now().time_since_epoch())
      .count();
}

}  // namespace

std::string addressOf(const std::string& host) {
  addrinfo hints{}, *found = nullptr;
  hints.ai_family = AF_INET;  // the relay only supports IPv4
  if (getaddrinfo(host.c_str(), nullptr, &hints, &found) != 0 || !found) return {};
  char text[NI_MAXHOST] = "";
  getnameinfo(found->ai_addr, found->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  freeaddrinfo(found);
  return text;
}

Ping::Ping(const std::string& address) : sent_(milliseconds()) {
  sockaddr_in to{};
  to.sin_family = AF_INET;
  if (inet_pton(AF_INET, address.c_str(), &to.sin_addr) != 1) return;
  const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, IPPROTO_ICMP);
  if (socket < 0) return;
  socket_ = {new int(socket), [](int* s) {
               close(*s);
               delete s;
             }};
  icmphdr echo{};  // the system sets the other fields
  echo.type = ICMP_ECHO;
  // Without a socket isDone() is true at once, so a failed send does not leave callers waiting.
  if (sendto(socket, &echo, sizeof echo, 0, reinterpret_cast<sockaddr*>(&to), sizeof to) < 0)
    socket_.reset();
}

int Ping::time() const {
  icmphdr answer{};
  // The clock is read when the reply is picked up, not when it arrives, so the time includes any
  // wait before the next poll.
  if (time_ < 0 && socket_ && recv(*socket_, &answer, sizeof answer, 0) >= int(sizeof answer) &&
      answer.type == ICMP_ECHOREPLY)
    time_ = int(milliseconds() - sent_);
  return time_;
}

}  // namespace engine::net
