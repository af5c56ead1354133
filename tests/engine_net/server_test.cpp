#include <httplib.h>
#include <netinet/in.h>
#include <sys/socket.h>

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
      {"POST", "/rooms/list", "Content-Length: 13", R"({"region": 1})", 400},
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

TEST_F(Online, isAnsweredWhileOthersKeepTheirPeace) {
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

// Asked at 127.0.0.2, such a machine sends its answers from 127.0.0.1.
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
