#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/core/types/enums.h"

// Questions to web servers. They never hold up a frame.
namespace engine::web {

struct Request {
  std::string address;  // "https://example.org/path"
  std::map<std::string, std::string> headers;
  int seconds = 10;  // then it fails
};

ENUM(Outcome, Success, ConnectionError, ProtocolError, DataProcessingError)

struct Answer {
  Outcome outcome = Outcome::Success;
  std::string error;
  std::map<std::string, std::string> headers;  // names in small letters
};

// Asks for the headers alone. The answer comes in a later frame.
void head(const Request& request, std::function<void(const Answer&)> done);
bool isReachable();  // the machine has some connection

// Blocks SIGPIPE for the calling thread. Without this, writing to a server that has closed the
// connection would end the whole program.
void ignoreClosedConnections();

// Answers in place of the internet; none: the machine has no connection.
using StandIn = std::function<std::optional<Answer>(const Request&)>;
// Servers that know the date by this computer's clock. Headless games begin with them.
std::optional<Answer> localServer(const Request& request);
void standIn(StandIn answers);  // an empty one: the internet itself

}  // namespace engine::web
