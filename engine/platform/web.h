#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/core/types/enums.h"

// Requests to web servers, which never block a frame.
namespace engine::web {

struct Request {
  std::string address;  // "https://example.org/path"
  std::map<std::string, std::string> headers;
  int seconds = 10;  // timeout
};

ENUM(Outcome, Success, ConnectionError, ProtocolError, DataProcessingError)

struct Answer {
  Outcome outcome = Outcome::Success;
  std::string error;
  std::map<std::string, std::string> headers;  // names in lower case
};

// Requests only the headers. The answer arrives in a later frame.
void head(const Request& request, std::function<void(const Answer&)> done);
bool isReachable();  // whether the machine is connected to any network

// Blocks SIGPIPE for the calling thread. Without this, writing to a server that has closed the
// connection would end the whole program.
void ignoreClosedConnections();

// Answers requests in place of the internet. An empty answer means that there is no connection.
using StandIn = std::function<std::optional<Answer>(const Request&)>;
// Answers with the date of this computer's clock. The default in headless games.
std::optional<Answer> localServer(const Request& request);
void useStandIn(StandIn answers);  // empty: use the internet

}  // namespace engine::web
