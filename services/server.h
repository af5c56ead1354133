#pragma once

#include <memory>
#include <string>

// What players need to find each other: rooms, and accounts. It runs by itself (./play --serve) or
// inside a game that was told of no other.
namespace services {

struct ServerOptions {
  std::string database;  // its one file; empty: it remembers nothing
  int port = 0;          // for both TCP and UDP; 0: any free ones
  bool onlyThisMachine = false;
  int ticketMilliseconds = 10000;  // until a link to the relay must have shown its ticket
  int silentMilliseconds = 5000;   // until whoever does not answer the relay counts as lost
};

class Server {
 public:
  explicit Server(const ServerOptions& options);  // throws when a port is taken
  ~Server();

  // "HOST:PORT#fingerprint": all that a game must know to reach it and to know it again.
  std::string invitation() const;
  int relayPort() const;  // UDP

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

// In answers: the relay's address, where it is not the one that was asked.
constexpr const char* relayHeader = "Relay-Address";

// The parts of an invitation; throws std::invalid_argument when it is none.
struct Invitation {
  std::string host;
  int port = 0;
  std::string fingerprint;

  explicit Invitation(const std::string& text);
};

}  // namespace services
