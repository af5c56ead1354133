/*
 * Tests accounts from both ends. The Accounts fixture sends the game's own calls to a server and
 * waits for each answer, while the AccountsOfAServer tests call services::Accounts directly on a
 * database. In the fixture, the session is state that successive calls share: registering or
 * signing in starts it, and account::forget() ends it. Tests with a server of their own direct the
 * game to it with net::server::use and let go of it before the server is destroyed. Some also
 * search the database file or the recorded traffic byte by byte.
 */
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <thread>

#include "engine/platform/account.h"
#include "engine/storage/files.h"
#include "services/accounts.h"
#include "services/database.h"
#include "services/identity.h"
#include "services/server.h"
#include "tests/engine_net/support.h"
#include "tests/scratch.h"

namespace account = engine::account;
using account::Code;
using Json = nlohmann::json;

namespace {

const std::string email = "ann@example.org", password = "Pick&Shovel7";

// Gives an empty string if the file can't be opened.
std::string readAll(const std::string& file) {
  std::ifstream in(file, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

}  // namespace

// Sends requests and waits for their single answer.
class Accounts : public Online {
 protected:
  // Makes a call that answers later return its answer, so the callback must be the last parameter
  // of the question. If no answer comes, the test is marked as failed and a default Answer lets
  // the caller go on.
  template <class Question, class... Arguments>
  account::Answer told(Question question, const Arguments&... arguments) {
    std::optional<account::Answer> answer;
    question(arguments..., [&](const account::Answer& a) { answer = a; });
    EXPECT_TRUE(until([&] { return answer.has_value(); }));
    return answer.value_or(account::Answer());
  }
};

TEST_F(Accounts, greetADeviceOnceItIsLinked) {
  EXPECT_EQ(told(account::signInByDevice).code, Code::AccountNotFound);
  EXPECT_EQ(told(account::signIn, email, password).code, Code::AccountNotFound);
  const auto made = told(account::registerUser, email, password, "Ann");
  ASSERT_TRUE(made) << made.message();
  EXPECT_TRUE(account::isSignedIn());
  EXPECT_TRUE(told(account::linkDevice));
  EXPECT_EQ(told(account::rename, "Ann of the Deep").shownName, "Ann of the Deep");

  const auto again = told(account::signInByDevice);  // as at the game's next start
  EXPECT_EQ(again.id, made.id);
  // Renaming changed only the shown name; the registered one stays.
  EXPECT_EQ(again.name, "Ann");
  EXPECT_EQ(again.shownName, "Ann of the Deep");
  EXPECT_TRUE(told(account::unlinkDevice));
  EXPECT_EQ(told(account::signInByDevice).code, Code::AccountNotFound);

  // After signing out, the device is no longer known, even if the server could not be reached.
  EXPECT_TRUE(told(account::signIn, "Ann@Example.org", password));
  EXPECT_TRUE(told(account::linkDevice));
  // Ends the link to the device along with the session, without a call to unlinkDevice.
  account::forget();
  EXPECT_FALSE(account::isSignedIn());
  EXPECT_EQ(told(account::signInByDevice).code, Code::AccountNotFound);
}

TEST_F(Accounts, sayWhyTheyRefuse) {
  ASSERT_TRUE(told(account::registerUser, email, password, "Ann"));
  EXPECT_EQ(told(account::addName, email, password, "Anna").code, Code::AccountHasName);
  // Hangul fillers and blank Braille patterns look empty but aren't white space to Unicode, so
  // trimming spaces alone would let them through.
  for (const char* blank : {"   ", "\u3164\u3164\u3164", "\u2800\u2800\u2800"})
    EXPECT_EQ(told(account::rename, blank).code, Code::InvalidParameters) << blank;
  for (const char* emoji :
       {"Ann ❤️", "👩🏽‍🚀👨‍👩‍👧 Ann", "🕵️‍♂️ 1️⃣"})
    EXPECT_EQ(told(account::rename, emoji).code, Code::Success) << emoji;
  // Joiners and variation selectors are fine within an emoji, as above, but not after a letter,
  // doubled or left dangling. The last three names hold a direction override, a zero-width space
  // and a direction isolate.
  for (const char* unseen : {"Ann\ufe0f", "An\u200dn", "Ann ❤\ufe0f\ufe0f", "Ann ❤\u200d",
                             "Ann\u202e", "Ann\u200b", "Ann\u2066"})
    EXPECT_EQ(told(account::rename, unseen).code, Code::InvalidParameters) << unseen;
  account::forget();
  EXPECT_EQ(told(account::rename, "Anna").code, Code::NotSignedIn);
  EXPECT_EQ(told(account::signIn, email, "Pick&Shovel8").code, Code::InvalidEmailOrPassword);
  // Too short to be any account's password, so the form is refused instead of the match.
  EXPECT_EQ(told(account::signIn, email, "short").code, Code::InvalidParameters);
  const struct {
    const char *email, *name;
    Code code;
  } newcomers[] = {{"bob@example.org", "ANN", Code::NameNotAvailable},
                   {"ANN@example.org", "Bob", Code::EmailNotAvailable},
                   {"bob.example.org", "Bob", Code::InvalidParameters},
                   {"bob@example.org", "Bob' OR 1", Code::InvalidParameters},
                   {"bob@example.org", "Ann\u115f", Code::InvalidParameters},  // invisible
                   {"bob@example.org", "Їжак7", Code::Success}};
  for (const auto& [mail, name, code] : newcomers)
    EXPECT_EQ(told(account::registerUser, mail, password, name).code, code) << mail << " " << name;
  // What the server doesn't support must fail.
  EXPECT_EQ(told(account::signInByPlatform, "code").code, Code::NotOffered);
  // The fingerprint has a valid length, but no server that matches it answers here.
  net::server::use("127.0.0.1:1#" + std::string(64, 'a'));
  EXPECT_EQ(told(account::signInByDevice).code, Code::ServiceUnavailable);
}

TEST_F(Accounts, keepValuesApart) {
  ASSERT_TRUE(told(account::registerUser, email, password, "Ann"));
  const std::string annsId = told(account::profile).id;
  // Longer than any other request may be.
  const std::string save(300000, 'x');
  EXPECT_TRUE(told(account::write, account::Texts{{"Data", save}, {"Other", "1"}}));
  // Writing one key must leave the others alone: "Data" is still expected below.
  EXPECT_TRUE(told(account::write, account::Texts{{"Other", "2"}}));
  EXPECT_TRUE(told(account::adjust, "one", "XM", 250));
  // The repeated operation "two" counts once, as after a resent request: 250 - 253 = -3, not -256.
  // A balance may fall below zero.
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(told(account::adjust, "two", "XM", -253));
  const std::vector<std::string> keys{"Data", "Other", "Missing"};
  EXPECT_EQ(told(account::read, keys).values, (account::Texts{{"Data", save}, {"Other", "2"}}));
  EXPECT_EQ(told(account::balances).balances, (account::Numbers{{"XM", -3}}));
  account::forget();

  // Ids are no secret, so they must not give access.
  for (const std::string& ticket : {annsId, std::string(), std::string("' OR '1'='1")})
    for (const char* route : {"read", "write", "profile", "link", "balances"}) {
      // Holds the fields of all five routes, so that a refusal is due to the ticket and not to a
      // missing field.
      const Json question{{"ticket", ticket},
                          {"id", annsId},
                          {"keys", keys},
                          {"values", Json::object()},
                          {"device", std::string(64, 'd')}};
      EXPECT_EQ(ask(std::string("/account/") + route, question.dump()).status, 403) << route;
    }
  ASSERT_TRUE(told(account::registerUser, "bob@example.org", password, "Bob"));
  // Even while Bob is signed in, Ann's id with a wrong ticket must not bring up her values.
  const std::string bobs =
      ask("/account/read", Json{{"ticket", "x"}, {"id", annsId}, {"keys", keys}}.dump()).body;
  EXPECT_EQ(bobs.find("Data"), bobs.npos);
  EXPECT_TRUE(told(account::read, keys).values.empty());
}

TEST_F(Accounts, surviveNonsense) {
  ASSERT_TRUE(told(account::registerUser, email, password, "Ann"));
  const std::string ticket =
      valueIn(ask("/account/sign-in", Json{{"email", email}, {"password", password}}.dump()).body,
              "ticket");
  // Left open, so that each question below can add its own fields and the closing brace.
  const std::string signedIn = R"({"ticket": ")" + ticket + R"(", )";
  std::string many;
  for (int i = 0; i < 2000; ++i) many += "0,";
  // These cover deep nesting, 2001 needless values, a number in place of a text, and amounts that
  // don't fit into 32 bits. Each must be answered with 400, so the server has to survive the one
  // before it.
  const std::pair<const char*, std::string> questions[] = {
      {"write", std::string(1 << 20, '[')},
      {"balances", signedIn + R"("more": [)" + many + "0]}"},
      {"write", signedIn + R"("values": {"Data": 5}})"},
      {"adjust", signedIn + R"("operation": "1", "currency": "XM", "amount": 1e99})"},
      {"adjust", signedIn + R"("operation": "1", "currency": "XM", "amount": 99999999999})"},
      {"report", signedIn + R"("statistics": {"LocalGold": 1e99}})"}};
  for (const auto& [route, question] : questions)
    EXPECT_EQ(ask(std::string("/account/") + route, question).status, 400)
        << question.substr(0, 200);
  EXPECT_TRUE(told(account::balances).balances.empty());
}

TEST_F(Accounts, letOnlyOneDeviceTakeAThing) {
  ASSERT_TRUE(told(account::registerUser, email, password, "Ann"));
  // The same device may repeat its claim, for example when it missed the first answer.
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(told(account::claim, "Gift", 9));
  account::forget();  // from here on, it is another device
  ASSERT_TRUE(told(account::signIn, email, password));
  EXPECT_EQ(told(account::claim, "Gift", 9).code, Code::ClaimedElsewhere);
  // Another number makes it a separate claim, even for the same name.
  EXPECT_TRUE(told(account::claim, "Gift", 10));
}

namespace {

// Forwards the data between a game and its server, and records it.
class Eavesdropper {
 public:
  // Port 0 lets the system pick a free port, which getsockname reads back. The thread starts last
  // because serve() needs the listening socket.
  explicit Eavesdropper(int serverPort) : serverPort_(serverPort) {
    listener_ = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in place = here(0);
    socklen_t size = sizeof place;
    bind(listener_, reinterpret_cast<sockaddr*>(&place), size);
    getsockname(listener_, reinterpret_cast<sockaddr*>(&place), &size);
    port = ntohs(place.sin_port);
    listen(listener_, 8);
    thread_ = std::thread([this] { serve(); });
  }
  // The shutdown wakes the blocked accept, which ends serve(), and the socket is closed only once
  // the thread no longer uses it. join() also waits for a connection in progress, so both of its
  // ends must have finished.
  ~Eavesdropper() {
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    close(listener_);
  }

  int port = 0;
  std::string heard;  // complete when the connection has closed or is idle

 private:
  static sockaddr_in here(int port) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    place.sin_port = htons(std::uint16_t(port));
    return place;
  }
  // Handles one connection at a time; further ones wait in the listener's queue. A second thread
  // carries the answers while this one carries the requests. Each notes into its own string, so
  // they need no lock, and the answers join `heard` after back.join().
  void serve() {
    for (int game; (game = accept(listener_, nullptr, nullptr)) >= 0;) {
      const int server = socket(AF_INET, SOCK_STREAM, 0);
      const sockaddr_in place = here(serverPort_);
      if (connect(server, reinterpret_cast<const sockaddr*>(&place), sizeof place) == 0) {
        std::thread back([&] { pass(server, game, answers_); });
        pass(game, server, heard);
        back.join();
        heard += answers_;
      }
      close(server);
      close(game);
    }
  }
  // Copies until the sender closes or an error occurs, then passes the end of the stream on. Only
  // the writing side is shut down, so answers can still flow the other way. MSG_NOSIGNAL makes a
  // closed receiver an error instead of a signal that ends the process.
  static void pass(int from, int to, std::string& noted) {
    char bytes[4096];
    for (ssize_t size; (size = recv(from, bytes, sizeof bytes, 0)) > 0;) {
      noted.append(bytes, std::size_t(size));
      if (send(to, bytes, std::size_t(size), MSG_NOSIGNAL) != size) break;
    }
    shutdown(to, SHUT_WR);
  }

  int serverPort_, listener_ = -1;
  std::string answers_;
  std::thread thread_;
};

}  // namespace

TEST_F(Accounts, keepTheirSecrets) {
  const std::string folder = newScratchFolder();
  std::string ticket, traffic;
  {
    const services::Server server(
        {.database = folder + "/server.db", .port = 0, .onlyThisMachine = true});
    // The game gets the eavesdropper's port but the real server's fingerprint, so the data passes
    // through without a change of the expected identity.
    const services::Invitation place(server.invitation());
    {
      Eavesdropper between(place.port);
      net::server::use("127.0.0.1:" + std::to_string(between.port) + "#" + place.fingerprint);
      ASSERT_TRUE(told(account::registerUser, email, password, "Ann"));
      ASSERT_TRUE(told(account::linkDevice));
      ticket = valueIn(
          ask("/account/sign-in", Json{{"email", email}, {"password", password}}.dump()).body,
          "ticket");
      net::server::forget();
      traffic = between.heard;
    }
  }
  const std::string device = engine::files::read("device").value_or("");
  ASSERT_EQ(device.size(), 64u);
  ASSERT_EQ(ticket.size(), 64u);
  std::string log;
  for (const auto& entry : engine::log::recent()) log += entry.text;
  std::string stored;
  // The server is gone by now, and any files that SQLite left beside the database are searched
  // too.
  for (const auto& file : std::filesystem::directory_iterator(folder))
    stored += readAll(file.path());
  // The hash and the amount of traffic show that there was something to search; in empty places,
  // missing secrets would prove nothing.
  EXPECT_NE(stored.find("$argon2id$"), stored.npos);
  EXPECT_GT(traffic.size(), 1000u);
  for (const std::string& secret : {password, device, ticket, email})
    for (const std::string* place : {&log, &stored, &traffic})
      EXPECT_EQ(place->find(secret), place->npos);
  std::filesystem::remove_all(folder);
}

// If the server's file is damaged, players must not be told that their password is wrong.
TEST_F(Accounts, areNotToBlameForTheServersDisk) {
  const std::string folder = newScratchFolder(), file = folder + "/server.db";
  const services::ServerOptions options{.database = file, .port = 0, .onlyThisMachine = true};
  {
    const services::Server server(options);
    net::server::use(server.invitation());
    ASSERT_TRUE(told(account::registerUser, email, password, "Ann"));
    net::server::forget();
  }
  // Finds where the tickets table begins in the file. The block closes the database before the
  // file is changed from outside.
  int page = 0, pageSize = 0;
  {
    services::Database database(file);
    EXPECT_NO_THROW(database.check());
    page =
        std::stoi(database.run("SELECT rootpage FROM sqlite_master WHERE name = 'tickets'")[0][0]);
    pageSize = std::stoi(database.run("PRAGMA page_size")[0][0]);
  }
  // Opening for both reading and writing keeps the rest of the file. SQLite counts pages from 1,
  // so page 5 of 4096 bytes would start at 16384.
  std::fstream(file, std::ios::in | std::ios::out | std::ios::binary)
      .seekp((page - 1) * pageSize)
      .write(std::string(std::size_t(pageSize), 'x').data(), pageSize);
  EXPECT_THROW(services::Database(file).check(), std::runtime_error);
  const services::Server server(options);
  net::server::use(server.invitation());
  // The password is right, and only the page for tickets was overwritten.
  EXPECT_EQ(told(account::signIn, email, password).code, Code::ServiceUnavailable);
  net::server::forget();
  std::filesystem::remove_all(folder);
}

// --- The server without a game ---

namespace {

// Turns a refusal into its number and success into 0, so both can be compared with EXPECT_EQ.
// Other exceptions pass through.
constexpr auto refusalOf = [](const auto& question) {
  try {
    question();
  } catch (services::Accounts::Refusal refusal) {
    return int(refusal);
  }
  return 0;
};

}  // namespace

TEST(AccountsOfAServer, forgetTheOldestDevices) {
  services::Database database("");
  services::Accounts accounts(database);
  const std::string first = accounts.registerUser(email, password, "Ann").ticket;
  std::string ticket, device;
  // The names end in 10 to 29, which makes each 64 characters long. `device` keeps the last one,
  // which must still be known afterwards.
  for (int i = 0; i < 20; ++i) {
    device = std::string(62, 'd') + std::to_string(10 + i);
    accounts.link(first, device);
  }
  // Each sign-in makes a new ticket that must work at once. Together they push out the first
  // ticket, just as the later devices push out the one ending in 10.
  for (int i = 0; i < 20; ++i) {
    ticket = accounts.signInDevice(device).ticket;
    EXPECT_EQ(accounts.profile(ticket).name, "Ann") << i;
  }
  EXPECT_EQ(refusalOf([&] { accounts.profile(first); }),
            int(services::Accounts::Refusal::NoTicket));
  EXPECT_EQ(refusalOf([&] { accounts.signInDevice(std::string(62, 'd') + "10"); }),
            int(services::Accounts::Refusal::Unknown));
}

TEST(AccountsOfAServer, storeNoMoreForCallersWhoAskAtOnce) {
  services::Database database("");
  services::Accounts accounts(database);
  const std::string ticket = accounts.registerUser(email, password, "Ann").ticket;
  // Each thread saves 600,000 bytes under its own key, and the account has room for just one of
  // them. If checking the room and storing were separate steps, several threads could pass the
  // check together.
  std::atomic<int> stored = 0;
  std::vector<std::thread> many;
  for (int i = 0; i < 8; ++i)
    many.emplace_back([&, i] {
      const services::Accounts::Texts save{{std::to_string(i), std::string(600000, 'x')}};
      stored += refusalOf([&] { accounts.write(ticket, save); }) == 0;
    });
  for (std::thread& one : many) one.join();
  EXPECT_EQ(stored, 1);
}

TEST(AccountsOfAServer, letNobodyFillTheDisk) {
  services::Database database("");
  services::Limits limits;
  services::Accounts accounts(database, &limits);
  constexpr services::Caller thief = 1, ann = 2;
  // Uses up most of this caller's allowance in advance. What is left covers one save of 500,000
  // bytes but not a second, even for another account.
  limits.allow(thief, services::storedBytes, services::Limits::now(), 9'200'000);
  const auto save = [&](const std::string& ticket, services::Caller caller) {
    const services::Accounts::Texts saves{{"save", std::string(500'000, 'x')}};
    return refusalOf([&] { accounts.write(ticket, saves, caller); });
  };
  const std::string first = accounts.registerUser(email, password, "Ann").ticket;
  const std::string second = accounts.registerUser("b" + email, password, "Bob").ticket;
  EXPECT_EQ(save(first, thief), 0);
  EXPECT_EQ(save(second, thief), int(services::Accounts::Refusal::Busy));
  // The allowance belongs to the caller, not to the account, so Ann can still fill Bob's.
  EXPECT_EQ(save(second, ann), 0);
  for (const std::string& ticket : {first, second})
    EXPECT_EQ(save(ticket, thief), 0) << "what is there already takes no more room";
}

TEST(AccountsOfAServer, checkAPasswordWhileAnotherCallerTriesMany) {
  services::Database database("");
  services::Accounts accounts(database);
  accounts.registerUser(email, password, "Ann");
  constexpr services::Caller thief = 1, ann = 2;
  std::atomic<bool> isOver = false;
  std::vector<std::thread> guesses;
  // The results of the guesses are ignored; what counts is that they neither lock the account nor
  // use up the tries of another caller.
  for (int i = 0; i < 6; ++i)
    guesses.emplace_back([&] {
      while (!isOver) refusalOf([&] { accounts.signIn(email, "Pick&Shovel8", thief); });
    });
  for (int i = 0; i < 4; ++i)
    EXPECT_EQ(refusalOf([&] { accounts.signIn(email, password, ann); }), 0) << i;
  // Must come before the joins, as the guessing threads run until they see it.
  isOver = true;
  for (std::thread& one : guesses) one.join();
}

TEST(AccountsOfAServer, hideTheAddressesThatAnOlderOneStored) {
  const std::string folder = newScratchFolder(), file = folder + "/server.db";
  {
    services::Database database(file);
    services::Accounts accounts(database);
    for (const char* name : {"Ann", "Bob"})
      accounts.registerUser(std::string(name) + "@example.org", password, name);
    database.run("UPDATE accounts SET email = lower(name) || '@example.org'");
  }
  // The first start meets readable addresses, the second those already hidden, which must not be
  // converted again or signing in would fail.
  for (int start = 0; start < 2; ++start) {
    services::Database database(file);
    services::Accounts accounts(database);
    for (const char* name : {"Ann", "Bob"})
      EXPECT_EQ(accounts.signIn(std::string(name) + "@example.org", password).name, name);
  }
  // Searches the raw file because SQLite can leave old content in unused space, where a query
  // wouldn't show it.
  EXPECT_EQ(readAll(file).find("example.org"), std::string::npos);
  std::filesystem::remove_all(folder);
}
