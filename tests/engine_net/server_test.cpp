#include <httplib.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <csignal>

#include "services/limits.h"
#include "services/rooms.h"
#include "services/server.h"
#include "tests/engine_net/support.h"

TEST(Server, refusesWhatIsTooLongOrHidesItsLength) {
  const services::Server server({.database = "", .port = 0, .onlyThisMachine = true});
  const services::Invitation place(server.invitation());
  const std::string list = R"({"region": ""})";
  const struct {
    std::string method, path, headers, body;
    int status;
  } cases[] = {
      {"POST", "/rooms/list", "Content-Length: " + std::to_string(list.size()), list, 200},
      {"POST", "/rooms/list", "Content-Length: 5", "{\"reg", 400},
      {"POST", "/rooms/join", "Content-Length: 9", R"({"id": 1})", 400},
      {"POST", "/rooms/join", "Content-Length: 13", R"({"id": "gone")", 400},
      {"POST", "/rooms/join", "Content-Length: 14", R"({"id": "gone"})", 404},
      {"POST", "/nowhere", "Content-Length: 2", "{}", 404},
      {"POST", "/rooms/list", "Content-Length: 99999999999999999999", "", 413},
      {"POST", "/rooms/list", "Transfer-Encoding: chunked", "", 411},
      {"POST", "/rooms/list", "Content-Encoding: gzip\r\nContent-Length: 2", "{}", 415},
      {"GET", "/rooms/list", "Accept: */*", "", 405},
  };
  for (const auto& c : cases) {
    httplib::SSLClient client(place.host, place.port);
    client.enable_server_certificate_verification(false);
    httplib::Request request;
    request.method = c.method;
    request.path = c.path;
    std::istringstream lines(c.headers);
    for (std::string line; std::getline(lines, line);) {
      if (line.ends_with('\r')) line.pop_back();
      const std::size_t colon = line.find(": ");
      request.headers.emplace(line.substr(0, colon), line.substr(colon + 2));
    }
    request.body = c.body;
    const httplib::Result result = client.send(request);
    ASSERT_TRUE(result) << c.headers << ": " << httplib::to_string(result.error());
    EXPECT_EQ(result->status, c.status) << c.method << " " << c.path << " " << c.headers;
  }
}

TEST_F(Online, isAnsweredWhileOtherCallersStaySilent) {
  const services::Server server({.database = "", .port = 0, .onlyThisMachine = true});
  const services::Invitation place(server.invitation());
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(std::uint16_t(place.port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  std::vector<int> silent;
  for (int i = 0; i < 50; ++i) {
    silent.push_back(socket(AF_INET, SOCK_STREAM, 0));
    ASSERT_EQ(connect(silent.back(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  net::server::use(server.invitation());
  EXPECT_EQ(ask("/rooms/list", R"({"region": ""})").status, 200);
  for (const int one : silent) close(one);
}

TEST(Limits, holdOneCallerBackAndNoOther) {
  services::Limits limits;
  const char* passwords = "/account/sign-in";
  const auto asks = [&](const char* address, const char* question, int times, double now) {
    int allowed = 0;
    while (times-- > 0) allowed += limits.allow(services::callerAt(address), question, now);
    return allowed;
  };
  const struct {
    const char *address, *question;
    int times;
    double now;
    int allowed;
  } cases[] = {{"10.0.0.1", passwords, 100, 1000, 32},
               {"10.0.0.1", passwords, 100, 1006, 3},
               {"10.0.0.1", passwords, 100, 1066, 32},
               {"::ffff:10.0.0.1", passwords, 1, 1066, 0},
               {"10.0.0.1", "/rooms/join", 32, 1066, 32},  // like many players in one café
               {"10.0.0.2", passwords, 8, 1066, 8},
               {"2001:db8:1:2::1", passwords, 32, 1066, 32},
               {"2001:db8:1:2:ffff::2", passwords, 1, 1066, 0},  // from the same home network
               {"2001:db8:1:3::1", passwords, 1, 1066, 1},
               {"10.0.0.1", "/nowhere", 9999, 1066, 9999}};
  for (const auto& c : cases)
    EXPECT_EQ(asks(c.address, c.question, c.times, c.now), c.allowed)
        << c.address << " " << c.question << " at " << c.now;

  EXPECT_TRUE(limits.hasCalledLately(services::callerAt("10.0.0.2"), 1070));
  EXPECT_FALSE(limits.hasCalledLately(services::callerAt("10.0.0.2"), 2000));
  EXPECT_FALSE(limits.hasCalledLately(services::callerAt("10.0.0.3"), 1070));
  // Many new callers must not make the server forget one that it blocks.
  EXPECT_EQ(asks("10.0.0.4", "/account/register", 999, 2000), 100);
  for (std::uint64_t i = 0; i < 3 * services::Limits::mostCallers; ++i)
    limits.allow(1 + i, "", 2000 + double(i) / 100);
  EXPECT_EQ(asks("10.0.0.4", "/account/register", 1, 2600), 0);
}

TEST(Rooms, openOnlyWhileTheRelayHasLinksForThem) {
  services::Rooms rooms;
  rooms.linksLeft(3);
  EXPECT_EQ(rooms.create({.id = "four", .most = 4}).refusal, services::Rooms::Refusal::TooMany);
  EXPECT_EQ(rooms.create({.id = "three", .most = 3}).refusal, services::Rooms::Refusal::None);
}

TEST_F(Online, isServedWhileAnotherCallerNeverStopsAsking) {
  const services::Server server({.database = "", .port = 0});
  const services::Invitation place(server.invitation());
  const auto statusOf = [&](const char* from, const char* path, const std::string& question) {
    httplib::SSLClient client("127.0.0.1", place.port);
    client.enable_server_certificate_verification(false);
    client.set_interface(from);
    while (true)  // on a busy machine, requests can fail
      if (const auto result = client.Post(path, question, "application/json"))
        return result->status;
  };
  const struct {
    const char *path, *question;
    int status;  // of an ordinary request
  } cases[] = {
      {"/account/sign-in", R"({"email": "ann@example.org", "password": "Pick&Shovel7"})", 403},
      {"/rooms/create", "{}", 400}};
  for (const auto& [path, question, status] : cases) {
    int asked = 0, last = status;
    for (; last == status && asked < 1000; ++asked) last = statusOf("127.0.0.7", path, question);
    EXPECT_GT(asked, 15) << path;
    EXPECT_EQ(last, services::tooManyStatus) << path;
    EXPECT_EQ(statusOf("127.0.0.8", path, question), status) << path;
  }
}

// The server refuses a question that is too long before it has read all of it.
TEST_F(Online, survivesAServerThatClosesTheConnection) {
  const services::Server server({.database = "", .port = 0, .onlyThisMachine = true});
  std::signal(SIGPIPE, SIG_DFL);  // the default, which a server in the same program changes
  net::server::use(server.invitation());
  for (int i = 0; i < 3; ++i) EXPECT_NE(ask("/rooms/list", std::string(100000, ' ')).status, 200);
  EXPECT_EQ(ask("/rooms/list", R"({"region": ""})").status, 200);
}

TEST_F(Online, talksOnlyToTheServerThatItWasToldOf) {
  const services::Server server({.database = "", .port = 0, .onlyThisMachine = true});
  std::string invitation = server.invitation();
  net::server::use(invitation);
  EXPECT_EQ(ask("/rooms/list", R"({"region": ""})").status, 200);
  invitation.back() = invitation.back() == '0' ? '1' : '0';
  net::server::use(invitation);
  EXPECT_EQ(ask("/rooms/list", R"({"region": ""})").status, 0);
  for (const char* nonsense : {"somewhere", "host:1", "host:99999#12", ":1#ab", "host:x#ab"})
    EXPECT_THROW(net::server::use(nonsense), std::invalid_argument) << nonsense;
}

TEST_F(Online, playsOnWithoutAServer) {
  net::server::use("127.0.0.1:1#" + std::string(64, 'a'));
  net::start(net::Role::Client);
  EXPECT_TRUE(until([&] { return door.failures == 1; }));
  EXPECT_FALSE(net::isRunning() || net::connected());
}

TEST_F(Online, noticesThatItsServerIsGoneWhileItLooksForRooms) {
  auto server = std::make_unique<services::Server>(services::ServerOptions{"", 0, true});
  net::server::use(server->invitation());
  net::start(net::Role::Client);
  ASSERT_TRUE(until([&] { return door.lists == 1; }));
  server.reset();
  EXPECT_TRUE(until([&] { return door.failures == 1; }));
  EXPECT_FALSE(net::isRunning());
}

// Requests sent to 127.0.0.2 are answered from 127.0.0.1 on such a machine.
TEST_F(Online, meetsARelayWithSeveralAddresses) {
  const services::Server server({.database = "", .port = 0});
  const std::string invitation = server.invitation();
  net::server::use("127.0.0.2" + invitation.substr(invitation.find(':')));
  net::start(net::Role::Host);
  ASSERT_TRUE(until([] { return net::isHost(); }));
  net::createSession("room", nullptr, 2);
  EXPECT_TRUE(until([&] { return door.rooms == 1 || !net::isRunning() || door.refusals == 1; }));
  EXPECT_EQ(door.rooms, 1);
}
