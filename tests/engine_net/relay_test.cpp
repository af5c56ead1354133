#include <enet/enet.h>
#include <unistd.h>

#include <thread>

#include "engine/assets/resources.h"
#include "engine/net/packet.h"
#include "engine/net/seal.h"
#include "services/identity.h"
#include "services/rooms.h"
#include "services/server.h"
#include "tests/engine_net/support.h"

namespace {

std::string room(const std::string& key) {
  return R"({"id": "room", "region": "", "token": "", "most": 4, "key": ")" + key + "\"}";
}

class Password : public net::Token {
 public:
  std::string word;
  void Write(net::Packet& packet) const override { packet.write(word); }
  void Read(net::Packet& packet) override { word = packet.readText(); }
};

// A host that accepts guests, and records who joins or leaves, and their messages.
class OpenRoom : public Online {
 protected:
  std::unique_ptr<net::Link> host, guest;
  std::string heard;

  void meet() {
    host.reset(new net::Link(linkBy(ask("/rooms/create", room("")))));
    guest = join();
    ASSERT_EQ(heard, "joined ");
  }

  std::unique_ptr<net::Link> join() {
    std::unique_ptr<net::Link> link;
    bool isWelcome = false;
    EXPECT_TRUE(until([&] {
      hear();
      if (link) {
        isWelcome |= !link->receive().empty();
        return isWelcome && heard.ends_with("joined ");
      }
      const net::server::Answer answer = ask("/rooms/join", R"({"id": "room"})");
      if (answer.status == 200) link.reset(new net::Link(linkBy(answer)));
      return false;
    }));
    return link;
  }

  void hear() {
    for (const net::Link::Message& message : host->receive()) {
      if (message.kind == services::Frame::Kind::Data && message.bytes == "hello") heard += "hello";
      if (message.kind == services::Frame::Kind::Request)
        host->send({services::Frame::Kind::Accept, std::uint16_t(message.number)});
      if (message.kind == services::Frame::Kind::Joined) heard += "joined ";
      if (message.kind == services::Frame::Kind::Left) heard += "left";
    }
  }
};

}  // namespace

// Updates its room during the shutdown. One of them is destroyed before the shutdown has ended.
class Restless : public net::GlobalListener {
 public:
  static inline std::string ended;
  std::string name;
  void NetworkShutdownBegin(const WhenDone& whenDone, const std::string&) override {
    net::updateSession(nullptr);
    whenDone([this] { ended += name; });
    if (name == "short") engine::destroy(engine::Ref<engine::SceneObject>(&object()));
  }
};
COMPONENT(Restless)

TEST_F(Online, letsOnlyTheHostReadAPassword) {
  net::registerToken<Password>();
  const net::Seal seal, other;
  const net::server::Answer made = ask("/rooms/create", room(services::toHex(seal.key())));
  net::Link host = linkBy(made);
  const auto password = std::make_shared<Password>();
  password->word = "Sesame";
  net::start(net::Role::Client);
  std::string heard;
  ASSERT_TRUE(until([&] {
    if (!net::sessions().empty()) net::join(net::sessions()[0], password);
    for (const net::Link::Message& message : host.receive())
      if (message.kind == services::Frame::Kind::Request) heard = message.bytes;
    return !heard.empty();
  }));
  net::Packet clear;
  net::writeToken(clear, password.get());
  EXPECT_EQ(heard.find(clear.bytes()), heard.npos);
  const std::string ticket = heard.substr(0, services::ticketLength);
  const std::string hidden = heard.substr(ticket.size());
  EXPECT_EQ(seal.open(hidden, ticket), clear.bytes());
  EXPECT_EQ(other.open(hidden, ticket), "");
  EXPECT_EQ(seal.open(hidden, std::string(ticket.size(), 'a')), "") << "it can be repeated";
  EXPECT_EQ(seal.open(hidden.substr(0, hidden.size() - 1), ticket), "");
  for (const std::string& key : {std::string(), std::string(32, 0)})
    EXPECT_EQ(net::sealed("Sesame", ticket, key), "") << "a host's key may be nonsense";
}

TEST_F(Online, outlivesATicketOfARoomThatIsGone) {
  net::server::Answer answer = ask("/rooms/create", room("")), old;
  {
    net::Link host = linkBy(answer);
    ASSERT_TRUE(until([&] {
      host.receive();
      old = ask("/rooms/join", R"({"id": "room"})");
      return old.status == 200;
    }));
  }
  // The next room of the same name still waits for its host.
  ASSERT_TRUE(until([&] { return ask("/rooms/create", room("")).status == 200; }));
  net::Link late = linkBy(old);
  EXPECT_TRUE(until([&] {
    late.receive();
    return late.isClosed();
  }));
  EXPECT_EQ(ask("/rooms/list", R"({"region": ""})").status, 200);
}

TEST_F(Online, closesSilentLinks) {
  const services::Server server(
      {.database = "", .port = 0, .onlyThisMachine = true, .ticketMilliseconds = 1000});
  net::server::use(server.invitation());
  const net::server::Answer made = ask("/rooms/create", room(""));
  net::Link host = linkBy(made);
  ENetAddress relay{0, std::uint16_t(std::stoi(valueIn(made.body, "port")))};
  enet_address_set_host_ip(&relay, "127.0.0.1");
  const std::shared_ptr<ENetHost> silent(enet_host_create(nullptr, 1, 2, 0, 0), enet_host_destroy);
  ASSERT_TRUE(silent && enet_host_connect(silent.get(), &relay, 2, 0));
  std::string events;
  EXPECT_TRUE(until([&] {
    host.receive();
    ENetEvent event;
    if (enet_host_service(silent.get(), &event, 0) > 0)
      events += event.type == ENET_EVENT_TYPE_CONNECT ? "in " : "out";
    return events == "in out";
  }));
  EXPECT_FALSE(host.isClosed());
}

// Connections from false addresses have asked for no ticket, and must not take all places.
TEST_F(Online, connectsDespiteRequestsFromFalseAddresses) {
  const services::Server server({.database = "", .port = 0});
  const std::string invitation = server.invitation();
  net::server::use("127.0.0.1" + invitation.substr(invitation.find(':')));
  ENetAddress relay{0, std::uint16_t(server.relayPort())};
  enet_address_set_host_ip(&relay, "127.0.0.1");
  for (int i = 1; i <= 100; ++i) {
    ENetAddress from{0, 0};
    enet_address_set_host_ip(&from, ("127.0.77." + std::to_string(i)).c_str());
    const std::shared_ptr<ENetHost> host(enet_host_create(&from, 30, 2, 0, 0), enet_host_destroy);
    ASSERT_TRUE(host);
    for (int links = 0; links < 30; ++links) enet_host_connect(host.get(), &relay, 2, 0);
    enet_host_flush(host.get());  // never reads the answers
    usleep(1000);
  }
  net::Link link = linkBy(ask("/rooms/create", room("")));
  std::vector<net::Link::Message> heard;
  EXPECT_TRUE(until([&] {
    heard = link.receive();
    return !heard.empty() || link.isClosed();
  }));
  EXPECT_FALSE(link.isClosed());
}

TEST_F(Online, hearsThatTooManyPlayFromItsAddress) {
  const services::Server server({.database = "", .port = 0, .ticketMilliseconds = 100000});
  const std::string invitation = server.invitation();
  net::server::use("127.0.0.1" + invitation.substr(invitation.find(':')));
  ASSERT_EQ(ask("/rooms/list", R"({"region": ""})").status, 200);  // makes this address known
  ENetAddress relay{0, std::uint16_t(server.relayPort())};
  enet_address_set_host_ip(&relay, "127.0.0.1");
  constexpr int party = 100;  // party: fewer than the relay allows
  const std::shared_ptr<ENetHost> others(enet_host_create(nullptr, 2 * party, 2, 0, 0),
                                         enet_host_destroy);
  int inside = 0;
  const auto arrive = [&](int count) {
    for (ENetEvent event; enet_host_service(others.get(), &event, 0) > 0;)
      inside += event.type == ENET_EVENT_TYPE_CONNECT;
    return inside >= count;
  };
  const auto bring = [&](int count) {
    for (int i = 0; i < party; ++i) enet_host_connect(others.get(), &relay, 2, 0);
    EXPECT_TRUE(until([&] { return arrive(count); }));
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // until all are counted
  };
  const auto host = [&](const int& answers) {
    return until([&] {
      arrive(0);
      if (!net::isRunning())
        net::start(net::Role::Host);
      else if (!net::session())
        net::createSession("room", {}, 4);
      return answers > 0;
    });
  };
  bring(party);
  EXPECT_TRUE(host(door.rooms));
  net::leaveNow();
  bring(services::Rooms::mostLinksOfCaller + 2);
  EXPECT_TRUE(host(door.refusals));
  EXPECT_EQ(net::trouble(), net::Trouble::Crowd);
}

// Players who never read are disconnected, or their messages would fill the server's memory.
TEST_F(OpenRoom, disconnectsGuestsWhoNeverRead) {
  meet();
  constexpr int most = 3000;  // reached long before the connection would time out
  int messages = 0;
  until([&] {
    host->post(0, std::string(100000, 'x'));
    host->flush();
    hear();
    return heard == "joined left" || ++messages == most;
  });
  EXPECT_LT(messages, most);
  EXPECT_FALSE(host->isClosed());
}

// Players who send too much are disconnected, or they could end the game for all who have slower
// connections.
TEST_F(OpenRoom, disconnectsOnlyTheGuestWhoFloodsIt) {
  const services::Server server({.database = "", .port = 0, .silentMilliseconds = 60000});
  const std::string invitation = server.invitation();
  net::server::use("127.0.0.1" + invitation.substr(invitation.find(':')));
  host.reset(new net::Link(linkBy(ask("/rooms/create", room("")))));
  const std::unique_ptr<net::Link> other = join();
  const auto mayTell = [&](net::Link& from, net::Link& to, int pieces) {
    for (int i = 0; i < pieces; ++i) from.post(0, std::string(100000, 'x'));
    from.post(0, "hello");
    from.flush();
    bool isTold = false;
    return until([&] {
             from.receive();
             for (const net::Link::Message& message : to.receive())
               isTold |= message.bytes == "hello";
             return isTold || from.isClosed();
           }) &&
           isTold;
  };
  ASSERT_TRUE(mayTell(*host, *other, 10));  // such as a large floor
  ASSERT_TRUE(mayTell(*other, *host, 5));   // messages delayed by a bad connection
  std::this_thread::sleep_for(std::chrono::milliseconds(1500));
  ASSERT_TRUE(mayTell(*other, *host, 1));  // old traffic must not count for ever
  const struct {
    const char* name;
    std::size_t length;
    int count;  // for each window that the host can receive
    bool mayGetLost;
  } floods[] = {{"long messages", 100000, 20, false},
                {"short messages", 1, 20000, false},
                {"loose messages", 1000, 2000, true}};
  for (const auto& flood : floods) {
    heard.clear();
    guest = join();
    const int usual = std::exchange(net::Link::longestFrame, 0);  // links only read when asked to
    EXPECT_TRUE(until([&] {
      for (int i = 0; i < flood.count && !guest->isClosed(); ++i) {
        guest->post(0, std::string(flood.length, 'x'), flood.mayGetLost);
        guest->flush();
        guest->receive();
        other->receive();
      }
      hear();
      return guest->isClosed() || host->isClosed();
    })) << flood.name;
    net::Link::longestFrame = usual;
    other->post(0, "hello");
    other->flush();
    EXPECT_TRUE(until([&] {
      hear();
      other->receive();
      return heard == "joined lefthello" || host->isClosed();
    })) << flood.name;
    ASSERT_FALSE(host->isClosed() || other->isClosed()) << flood.name;
  }
  // The host may send more, but not so much that other rooms would have to wait.
  EXPECT_TRUE(until([&] {
    for (int i = 0; i < 2000; ++i) host->post(0, std::string(1000, 'x'), true);
    host->flush();
    host->receive();
    other->receive();
    return host->isClosed();
  }));
}

// Players who want to join can send data to the host before they are accepted.
TEST_F(OpenRoom, refusesLongMessagesOfStrangers) {
  const services::Server server(
      {.database = "", .port = 0, .onlyThisMachine = true, .silentMilliseconds = 60000});
  net::server::use(server.invitation());
  meet();
  const int usual = std::exchange(net::Link::longestFrame, 0);  // the host reads nothing meanwhile
  for (int i = 0; i < 30; ++i) {
    net::Link stranger = linkBy(ask("/rooms/join", R"({"id": "room"})"), std::string(200000, 'x'));
    EXPECT_TRUE(until([&] {
      stranger.receive();
      guest->receive();
      return stranger.isClosed() || (stranger.wasOpen() && stranger.hasReceipt());
    }));
  }
  net::Link::longestFrame = usual;
  guest->post(0, "hello");
  guest->flush();
  EXPECT_TRUE(until([&] {
    hear();
    guest->receive();
    return heard.ends_with("hello") || host->isClosed();
  }));
  EXPECT_FALSE(host->isClosed());
}

// A link answers on its own while its game loads, but not for a game that hangs.
TEST_F(OpenRoom, removesGuestsWhoHangForGood) {
  const services::Server server(
      {.database = "", .port = 0, .onlyThisMachine = true, .silentMilliseconds = 1000});
  net::server::use(server.invitation());
  meet();
  const int usual = std::exchange(net::Link::longestFrame, 100);
  EXPECT_TRUE(until([&] {
    hear();
    return heard == "joined left";
  }));
  net::Link::longestFrame = usual;
}

TEST_F(Online, endsARoomWhoseServerIsGone) {
  auto server = std::make_unique<services::Server>(
      services::ServerOptions{.database = "", .port = 0, .onlyThisMachine = true});
  net::server::use(server->invitation());
  Restless::ended.clear();
  for (const char* name : {"short", "long"}) engine::createObject("")->add<Restless>().name = name;
  net::start(net::Role::Host);
  ASSERT_TRUE(until([] { return net::isHost(); }));
  net::createSession("room", nullptr, 2);
  ASSERT_TRUE(until([&] { return door.rooms == 1; }));
  server.reset();
  EXPECT_TRUE(until([] { return !net::isRunning(); }));
  EXPECT_EQ(Restless::ended, "long");
}

TEST_F(Online, sharesThingsWithoutAStateAndLeavesNoHalfMadeOnes) {
  net::sharedTemplates({"stone", "riddle"});
  net::start(net::Role::Host);
  ASSERT_TRUE(until([] { return net::isHost(); }));
  const auto model = [](const char* name) {
    return engine::resources::find<engine::SceneObject>(name);
  };
  EXPECT_TRUE(net::isShared(*net::spawn(model("stone"), {})));
  EXPECT_THROW(net::spawn(model("riddle"), {}), std::invalid_argument);
  game.frame();
  EXPECT_EQ(engine::findAll<net::Entity>().size(), 1u);
}

TEST_F(Online, letsNoMorePlayersInThanTheRoomHolds) {
  std::string two = room("");
  two.replace(two.find("4"), 1, "2");
  net::Link host = linkBy(ask("/rooms/create", two));
  std::vector<std::unique_ptr<net::Link>> guests;  // both join before the host answers
  ASSERT_TRUE(until([&] {
    host.receive();
    const net::server::Answer answer = ask("/rooms/join", R"({"id": "room"})");
    if (answer.status == 200) guests.emplace_back(new net::Link(linkBy(answer)));
    return guests.size() == 2;
  }));
  int welcome = 0, refused = 0;
  EXPECT_TRUE(until([&] {
    for (const net::Link::Message& message : host.receive())
      if (message.kind == services::Frame::Kind::Request)
        host.send({services::Frame::Kind::Accept, std::uint16_t(message.number)});
    for (const auto& guest : guests)
      for (const net::Link::Message& message : guest->receive()) {
        welcome += message.kind == services::Frame::Kind::Welcome;
        refused += message.kind == services::Frame::Kind::Refused;
      }
    return welcome + refused == 2;
  }));
  EXPECT_EQ(welcome, 1);
  net::start(net::Role::Client);
  EXPECT_TRUE(until([&] {
    if (!net::sessions().empty()) net::join(net::sessions()[0]);
    return door.closedDoors > 0;
  })) << "he is not told that the room is full";
}
