#include "engine/assets/resources.h"
#include "engine/net/packet.h"
#include "tests/engine_net/support.h"
#include "tests/expect.h"
#include "tests/players.h"

using engine::Ref;
using engine::SceneObject;

namespace {

class RoomToken : public net::Token {
 public:
  std::string title;
  void Write(net::Packet& packet) const override { packet.write(title); }
  void Read(net::Packet& packet) override { title = packet.readText(); }
};

std::shared_ptr<RoomToken> titled(std::string title) {
  const auto token = std::make_shared<RoomToken>();
  token->title = std::move(title);
  return token;
}
std::string titleOf(const std::shared_ptr<net::Token>& token) {
  const auto known = std::dynamic_pointer_cast<RoomToken>(token);
  return known ? known->title : "none";
}

}  // namespace

// Accepts players who know the password, and records what happens to the session.
class Doorman : public net::GlobalListener, public net::Hears<Knock> {
 public:
  std::string heard;
  int knocks = 0;

  void NetworkStartBegin() override { net::registerToken<RoomToken>(); }
  void NetworkStartDone() override { heard += "started "; }
  void NetworkStartFailed(const std::string&) override { heard += "failed "; }
  void NetworkShutdownBegin(const WhenDone& whenDone, const std::string&) override {
    heard += net::connected() ? "ends " : "gone ";
    whenDone([this] { heard += "ended "; });
  }
  void SessionCreatedOrUpdated(const net::Session&) override { heard += "hosts "; }
  void SessionConnected(const net::Session& session) override {
    heard += "joined:" + titleOf(session.token) + " ";
  }
  void ConnectRequest(int request, const std::shared_ptr<net::Token>& token) override {
    titleOf(token) == "Sesame" ? net::accept(request) : net::refuse(request, titled("Wrong word"));
  }
  void ConnectRefused(const std::shared_ptr<net::Token>& token) override {
    heard += "refused:" + titleOf(token) + " ";
  }
  void Connected(int) override { heard += "meets "; }
  void Disconnected(int) override { heard += "misses "; }
  void SceneLoadLocalDone(const std::string& scene) override { heard += "in:" + scene + " "; }
  void SceneLoadRemoteDone(int) override { heard += "follows "; }
  void OnEvent(Knock& event) override { knocks += event.FromSelf() ? 100 : event.times(); }

  bool hasHeard(const std::string& word) const { return heard.find(word) != heard.npos; }
};
COMPONENT(Doorman)

// Waits for two players, then accepts both at once.
class HastyDoorman : public Doorman {
 public:
  std::vector<int> waiting;

  void ConnectRequest(int request, const std::shared_ptr<net::Token>&) override {
    waiting.push_back(request);
    if (waiting.size() == 2) std::ranges::for_each(waiting, net::accept);
  }
};
COMPONENT(HastyDoorman)

namespace {

template <class T = Doorman>
Ref<Doorman> newDoorman() {
  const Ref<SceneObject> object = engine::createObject("doorman");
  engine::scenes::keep(object);
  return Ref<Doorman>(&object->add<T>());
}

Ref<SceneObject> newCrate(engine::Vec3 at) {
  return net::spawn(engine::resources::find<SceneObject>("crate"), at);
}

// Returns the first crate of another player.
Ref<SceneObject> strangeCrate() {
  for (const Ref<net::Entity>& entity : net::entities())
    if (!entity->isOwner()) return Ref<SceneObject>(&entity->object());
  return {};
}

bool liesAt(const Ref<SceneObject>& object, engine::Vec2 place) {
  return object && distance(engine::Vec2(object->position()), place) < 0.06f;
}

const net::Session* roomTitled(const std::string& title) {
  for (const net::Session& session : net::sessions())
    if (titleOf(session.token) == title) return &session;
  return nullptr;
}

void host(Player& player) {
  net::sharedTemplates({"crate"});
  const Ref<Doorman> doorman = newDoorman();
  net::start(net::Role::Host);
  player.until("the host starts", [&] { return doorman->hasHeard("started"); });
  net::createSession("room-1", titled("Come in"), 3);
  player.until("the room opens", [&] { return doorman->hasHeard("hosts"); });
  const Ref<SceneObject> crate = newCrate({1, 2});
  CrateState& state = crate->get<Crate>()->state();
  state.label("gold");
  player.until("a guest comes", [&] { return doorman->hasHeard("meets"); });

  // Changes while the guest is present. The contents need many packets, but must arrive together.
  player.until("the guest has seen the crate", [&] { return doorman->knocks == 1; });
  crate->position({-7.5f, 3, 0});
  state.label("empty");
  for (net::Text& thing : state.contents) thing(std::string(100, 'x'));
  crate->get<Crate>()->animator->set("wobble", 1.5f);
  crate->get<Crate>()->animator->trigger("hop");
  state.opened();
  player.until("the guest knocks at it", [&] { return Crate::knocks == 3; });
  expect(Crate::told == "gold;empty;", "the owner hears of his own changes");

  net::loadScene("cave");
  player.until("the guest has followed", [&] { return doorman->hasHeard("follows"); });
  player.until("his crate stands there", [&] { return liesAt(strangeCrate(), {4, 4}); });
  newCrate({9, 9});
  net::updateSession(titled("In the cave"));
  player.until("his crate moves", [&] { return liesAt(strangeCrate(), {5, -5}); });
  player.until("a latecomer knocks", [&] { return doorman->knocks == 6; });
  net::leave();
  player.until("the session ends", [&] { return doorman->hasHeard("ended"); });
  expect(!strangeCrate() && !net::connected(), "nothing stays behind");
}

void guest(Player& player) {
  net::sharedTemplates({"crate"});
  const Ref<Doorman> doorman = newDoorman();
  net::start(net::Role::Client);
  player.until("he finds the room", [] { return roomTitled("Come in"); });
  const net::Session room = *roomTitled("Come in");
  expect(!net::connected() && room.connections == 1 && room.most == 3, "he only looks");
  net::join(room, titled("Please"));
  player.until("he is refused", [&] { return doorman->hasHeard("refused:Wrong word"); });
  net::join(room, titled("Sesame"));
  player.until("he is let in", [&] { return doorman->hasHeard("joined:Come in meets"); });

  player.until("he sees the crate", [] { return liesAt(strangeCrate(), {1, 2}); });
  expect(Crate::told == "gold;", "the label is there from the beginning");
  const Ref<SceneObject> crate = strangeCrate();
  crate->get<Crate>()->state().label("mine");  // ignored, because it belongs to another player
  Knock hello;
  hello.times(1);
  hello.Send();
  player.until("the crate moves", [&] { return liesAt(crate, {-7.5f, 3}); });
  crate->position({-7, 3, 0});
  player.until("a push in one game moves nothing", [&] { return liesAt(crate, {-7.5f, 3}); });
  player.until("it is opened", [] { return Crate::opened == 1; });
  expect(Crate::found == 4000 && Crate::told == "gold;empty;", "all changes arrive together");
  const Ref<Crate> copy = crate->get<Crate>();
  expect(copy->hops == 1 && copy->animator->getFloat("wobble") == 1.5f, "it moves as its owner's");
  player.until("he hears himself", [&] { return doorman->knocks == 100; });
  Knock there(crate->get<net::Entity>());
  there.times(3);
  there.with(crate->get<net::Entity>());
  there.Send();

  player.until("he follows into the cave", [&] { return doorman->hasHeard("in:cave"); });
  expect(!strangeCrate(), "the old scene's crate is gone");
  const Ref<SceneObject> own = newCrate({4, 4});
  player.until("the host has another crate", [] { return liesAt(strangeCrate(), {9, 9}); });
  own->position({5, -5, 0});

  // When the host leaves, only the host's objects are removed. A new session can start.
  player.until("the session ends", [&] { return doorman->hasHeard("ends ended"); });
  expect(!net::connected() && !strangeCrate() && own && net::decides(*own), "he is alone");
  own->position({6, 6, 0});
  net::start(net::Role::Host);
  player.until("he is the host now", [] { return net::isHost(); });
}

// Joins later, in another scene, and must get the current state of everything.
void latecomer(Player& player) {
  net::sharedTemplates({"crate"});
  const Ref<Doorman> doorman = newDoorman();
  net::start(net::Role::Client);
  player.until("he finds the room", [] { return roomTitled("In the cave"); });
  net::join(*roomTitled("In the cave"), titled("Sesame"));
  player.until("he is led into the cave", [&] { return doorman->hasHeard("in:cave"); });
  player.until("he sees both crates", [] { return net::entities().size() == 2; });
  expect(net::peerCount() == 2 && net::isClient(), "he knows both players");
  Knock hello(net::GlobalTargets::OnlyServer);
  hello.times(5);
  hello.Send();
  player.until("the session ends", [&] { return doorman->hasHeard("ends ended"); });
  expect(net::entities().empty() && doorman->knocks == 0, "nothing is left");
}

void hastyHost(Player& player) {
  const Ref<Doorman> doorman = newDoorman<HastyDoorman>();
  net::start(net::Role::Host);
  player.until("the host starts", [&] { return doorman->hasHeard("started"); });
  net::createSession("room-2", titled("For two"), 2);
  player.until("one comes and goes", [&] { return doorman->hasHeard("misses"); });
}

void rival(Player& player) {
  const Ref<Doorman> doorman = newDoorman();
  net::start(net::Role::Client);
  player.until("he finds the room", [] { return roomTitled("For two"); });
  net::join(*roomTitled("For two"), {});
  player.until("he has the last place, or learns of which room it was", [&] {
    return doorman->hasHeard("joined:For two") || doorman->hasHeard("refused:For two");
  });
}

}  // namespace

TEST(PlayTogether, findsARoomAndSharesItsThingsUntilTheHostLeaves) {
  const Content content;
  Crate::told.clear();  // may contain calls from other tests
  Crate::opened = Crate::knocks = 0;
  Crate::found = 0;
  EXPECT_EQ(playTogether({.content = content.path, .headless = true}, {host, guest, latecomer}),
            "");
}

TEST(PlayTogether, tellsLateGuestsThatTheRoomIsFull) {
  const Content content;
  EXPECT_EQ(playTogether({.content = content.path, .headless = true}, {hastyHost, rival, rival}),
            "");
}
