#pragma once

#include <functional>
#include <string>

// The small server that manages rooms and accounts. It can run elsewhere, identified by the text
// that it prints when it starts. Otherwise, this program runs one just for itself.
namespace engine::net::server {

// Takes "HOST:PORT#fingerprint", or an empty text for the server in this program. Throws
// std::invalid_argument if the text is invalid.
void use(const std::string& invitation);
bool isOwn();  // the server is in this program, and nobody else uses it

struct Answer {
  int status = 0;  // as in HTTP; 0: the server did not answer
  std::string body;
  std::string host;  // address of its relay
};

// Sends a request with JSON. It gets exactly one answer, in a later frame.
void ask(std::string path, std::string json, std::function<void(const Answer&)> done);

// For tests: until the game ends, this function gets all requests, and answers when it likes.
using Clerk = std::function<void(std::string path, std::string json,
                                 std::function<void(const Answer&)> done)>;
void answerLocallyWith(Clerk clerk);

std::string address();  // of the server that last answered; empty: none yet

// Called by the engine
void deliver();  // passes on the answers that have arrived
void forget();   // stops the server and drops unanswered requests

}  // namespace engine::net::server
