#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/maths.h"
#include "engine/core/ref.h"

// The other players in the session. Offline there are none, and this game decides everything.
//
// Games never connect to each other, but to the relay of a server (server.h), which adds the true
// sender to each message. Each game in a session has a number, which is never reused; the host has
// 1.
namespace engine::net {

class Packet;

bool connected();  // hosting or in a session
bool isHost();     // of the current session
bool isClient();   // of another game's session
int peerCount();   // number of other games in the session

// Shared objects. These are called for every creature in every physics step.
bool isShared(const SceneObject& object);  // the other games see it, too
bool decides(const SceneObject& object);   // this game controls it
// Create and destroy objects in all games. Offline, like engine::spawn and engine::destroy.
Ref<SceneObject> spawn(const Ref<SceneObject>& model, Vec3 position, float angle = 0);
void destroy(const Ref<SceneObject>& object);

// --- Starting and stopping ---

// Starts the network. A client lists the sessions of others until it joins one. Results are
// reported to the global listeners (listener.h), never inside the call.
enum class Role : int { Host, Client };
void start(Role role);  // ends the current session first
bool isRunning();
// The session continues without this game, but ends if this is the host.
void leave();     // after sending this frame's messages
void leaveNow();  // before the call returns

// The numbers of the other games in the session.
const std::vector<int>& connections();
int ownNumber();  // 0: in no session
// This game's place in the session: the lowest that was free when it joined. The host's is 0.
int ownPlace();

// --- Joining a session ---

// A small record that can be sent. All games must register its class: `registerToken<RoomToken>()`.
class Token {
 public:
  virtual ~Token() = default;
  virtual void Write(Packet& packet) const = 0;
  virtual void Read(Packet& packet) = 0;  // may throw if it is invalid
};
void registerToken(std::string_view name, const std::type_info& type,
                   std::shared_ptr<Token> (*make)());
void writeToken(Packet& packet, const Token* token);
std::shared_ptr<Token> readToken(Packet& packet);  // null: there was none, or its class is unknown

template <class T>
void registerToken() {
  registerToken(className<T>(), typeid(T),
                []() -> std::shared_ptr<Token> { return std::make_shared<T>(); });
}

struct Session {
  std::string id;
  int connections = 0, most = 0;  // number of games, including the host's
  std::shared_ptr<Token> token;   // null: unreadable
};

void createSession(const std::string& id, std::shared_ptr<Token> token, int most);  // for hosts
void updateSession(std::shared_ptr<Token> token);                                   // for hosts
const Session* session();                // hosted or joined, or null
const std::vector<Session>& sessions();  // of other hosts
void join(const Session& session, std::shared_ptr<Token> token = {});

// Why the network last failed to start, or a session to be created or joined.
enum class Trouble : int {
  NoServer,  // the server does not answer
  TooMuch,   // too many requests, by this player or by all
  Crowd,     // too many players from the same internet address
  NoRelay,   // the server answers, but not its relay
  Gone,      // the session has ended
};
Trouble trouble();

// The host's answer to a request to join. Nobody gets in without one.
void accept(int request);
void refuse(int request, std::shared_ptr<Token> token = {});
void remove(int connection);  // for hosts: removes a game from the session

// Where the player prefers to play; empty: anywhere. Sessions are listed regardless.
void region(std::string name);
const std::string& region();

// For hosts: takes everybody to another scene, including those who join later.
void loadScene(std::string_view name);

}  // namespace engine::net
