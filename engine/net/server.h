#pragma once

#include <functional>
#include <string>

// The small server that knows the rooms and the accounts of all players. One that runs elsewhere
// is named by the text that it prints at its start. Without one the same server runs inside this
// program, for itself alone.
namespace engine::net::server {

// "HOST:PORT#fingerprint"; empty: inside this program. Throws std::invalid_argument at other texts.
void use(const std::string& invitation);
bool isOwn();  // it runs inside this program: nobody else comes there

struct Answer {
  int status = 0;  // as in HTTP; 0: the server did not answer
  std::string body;
  std::string host;  // where its relay is reached
};

// Asks by JSON. The answer comes in a later frame, always exactly one; no frame waits for it.
void ask(std::string path, std::string json, std::function<void(const Answer&)> done);

// Until the game ends all questions go there instead, and it answers when it likes: for tests.
using Clerk = std::function<void(std::string path, std::string json,
                                 std::function<void(const Answer&)> done)>;
void askInstead(Clerk clerk);

std::string address();  // where it has answered; empty: not yet

// For the frame
void deliver();  // the answers that have come
void forget();   // the server, and questions without an answer

}  // namespace engine::net::server
