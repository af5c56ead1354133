#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/maths.h"
#include "engine/core/ref.h"

// Whom this program plays with. Offline it is nobody, and this program decides everything.
//
// Programs never talk to each other directly, but through the relay of a server (server.h), which
// tells truthfully who has sent what. In a session each has a number; the host's is 1, and none is
// given twice.
namespace engine::net {

class Packet;

bool connected();  // hosts a session or has joined one
bool isHost();     // of a running session
bool isClient();   // of somebody else's
int peers();       // other programs in the session

// Objects that the session shares. Asked for every creature in every step.
bool isShared(const SceneObject& object);  // the other programs see it
bool decides(const SceneObject& object);   // this program's word counts for it
// For all programs in the session; offline the copy is an ordinary one.
Ref<SceneObject> spawn(const Ref<SceneObject>& model, Vec3 position, float angle = 0);
void destroy(const Ref<SceneObject>& object);

// --- Starting and stopping ---

// Started as a client it lists the sessions of others until it joins one. Whatever happens is told
// to the global listeners (listener.h), never inside the call.
enum class Role : int { Host, Client };
void start(Role role);  // ends what runs before
bool isRunning();
// The session goes on without this program; without its host it ends.
void leave();     // what is sent until the end of the frame still goes out
void leaveNow();  // inside the call

// The numbers of all other programs in the session.
const std::vector<int>& connections();
int ownNumber();  // 0: in no session
// Among its members: the lowest that was free when this program came. The host's is 0.
int ownPlace();

// --- Sessions that one can join ---

// A small record that travels, of a class that knows how to write itself. All programs must know
// its class: `registerToken<RoomToken>()`.
class Token {
 public:
  virtual ~Token() = default;
  virtual void Write(Packet& packet) const = 0;
  virtual void Read(Packet& packet) = 0;  // may throw: then there is no token
};
void registerToken(std::string_view name, const std::type_info& type,
                   std::shared_ptr<Token> (*make)());
void writeToken(Packet& packet, const Token* token);
std::shared_ptr<Token> readToken(Packet& packet);  // none: it was none, or is of no known class

template <class T>
void registerToken() {
  registerToken(className<T>(), typeid(T),
                []() -> std::shared_ptr<Token> { return std::make_shared<T>(); });
}

struct Session {
  std::string id;
  int connections = 0, most = 0;  // programs in it, the host included
  std::shared_ptr<Token> token;   // none: it could not be read
};

void createSession(const std::string& id, std::shared_ptr<Token> token, int most);  // the host
void updateSession(std::shared_ptr<Token> token);  // on a client it does nothing
const Session* session();                          // hosted or joined; none: neither
const std::vector<Session>& sessions();            // of others
void join(const Session& session, std::shared_ptr<Token> token = {});

// Why the layer could not start, or no session was opened or joined: the last time.
enum class Trouble : int {
  NoServer,  // it does not answer
  TooMuch,   // was asked of it lately, by this player or by all
  Crowd,     // too many play from his internet address
  NoRelay,   // the server answers, but its relay cannot be reached
  Gone,      // the session has ended meanwhile
};
Trouble trouble();

// The host's answer to a request to join; without one nobody gets in.
void accept(int request);
void refuse(int request, std::shared_ptr<Token> token = {});
void remove(int connection);  // the host, from its session

// Where the player would like to play; empty: anywhere. A server lists its sessions to all.
void region(std::string name);
const std::string& region();

// The host takes everybody to another scene, those who join later too.
void loadScene(std::string_view name);

}  // namespace engine::net
