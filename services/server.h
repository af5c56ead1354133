#pragma once

#include <memory>
#include <string>

// The server for playing with others: rooms and accounts. It runs on its own (./play --serve), or
// inside a game that has no other server.
namespace services {

struct ServerOptions {
  std::string database;  // its only file; empty: nothing is saved
  int port = 0;          // for TCP and UDP; 0: any free ones
  bool onlyThisMachine = false;
  int ticketMilliseconds = 10000;  // after which a link to the relay must have shown its ticket
  int silentMilliseconds = 5000;   // after which a silent link to the relay counts as lost
};

class Server {
 public:
  explicit Server(const ServerOptions& options);  // throws if a port is taken
  ~Server();

  // "HOST:PORT#fingerprint": what games need to reach and recognise the server.
  std::string invitation() const;
  int relayPort() const;  // UDP

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

// A header of answers: the relay's address, if it differs from the web server's.
constexpr const char* relayHeader = "Relay-Address";

// The parts of an invitation. Throws std::invalid_argument if it is invalid.
struct Invitation {
  std::string host;
  int port = 0;
  std::string fingerprint;

  explicit Invitation(const std::string& text);
};

}  // namespace services
