/*
 * Runs the encrypted web server and the relay side by side, and reads and writes the invitations
 * that lead to them. The constructor builds all parts, sets up the handlers and routes, binds the
 * port and only then starts the web server's thread. A request first has to pass the limits, if
 * there are any, then the check of its method and length, before it reaches a route. The relay's
 * address is added to the answer afterwards.
 */
#include "services/server.h"

#include <arpa/inet.h>
#include <httplib.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "services/account_routes.h"
#include "services/accounts.h"
#include "services/callers.h"
#include "services/database.h"
#include "services/directory.h"
#include "services/identity.h"
#include "services/limits.h"
#include "services/relay.h"

namespace services {

namespace {

// A request may contain two whole saves.
constexpr std::size_t longestBody = 1 << 16, longestSaves = 1 << 20;
constexpr const char* takesSaves = "/account/write";

// Refuses compressed requests and those of unknown length: the library would read them without
// limit.
httplib::Server::HandlerResponse refuseHiddenLengths(const httplib::Request& request,
                                                     httplib::Response& response) {
  // Methods other than POST end here. The length is compared last, when it is certain that the
  // header exists and that the body is neither compressed nor in several parts.
  if (request.method != "POST")
    response.status = 405;
  else if (request.has_header("Transfer-Encoding") || !request.has_header("Content-Length"))
    response.status = 411;
  else if (request.has_header("Content-Encoding") || request.is_multipart_form_data())
    response.status = 415;
  else if (request.get_header_value<std::uint64_t>("Content-Length") >
           (request.path == takesSaves ? longestSaves : longestBody))
    response.status = 413;
  else
    return httplib::Server::HandlerResponse::Unhandled;
  // The library then answers with the status set above, without calling a route.
  return httplib::Server::HandlerResponse::Handled;
}

// Returns this computer's address in the local network.
std::string ownAddress() {
  std::string found = "127.0.0.1";
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return found;
  for (const ifaddrs* one = all; one; one = one->ifa_next) {
    // Takes the first IPv4 address that is not a loopback one. Interfaces without an address have
    // a null pointer here. If none fits, the loopback address from above remains.
    if (!one->ifa_addr || one->ifa_addr->sa_family != AF_INET || one->ifa_flags & IFF_LOOPBACK)
      continue;
    char text[NI_MAXHOST];
    if (getnameinfo(one->ifa_addr, sizeof(sockaddr_in), text, sizeof text, nullptr, 0,
                    NI_NUMERICHOST) != 0)
      continue;
    found = text;
    // Leaves the loop instead of returning, so that the list is still freed.
    break;
  }
  freeifaddrs(all);
  return found;
}

// Adds the relay's address to an answer. If this computer has several addresses, it sends UDP from
// the one that suits the receiver, while games only accept answers from the address that they
// contacted.
void sendRelayAddress(const httplib::Request& request, httplib::Response& response) {
  sockaddr_in caller{}, own{};
  socklen_t length = sizeof own;
  caller.sin_family = AF_INET;
  caller.sin_port = htons(1);  // any port: nothing is sent
  char text[INET_ADDRSTRLEN] = "";
  // Connecting a UDP socket sends nothing, but makes the system choose a route and thus a local
  // address, which getsockname() then reads. If any step fails, the text stays empty and no header
  // is added.
  const int way = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  if (way >= 0 && inet_pton(AF_INET, request.remote_addr.c_str(), &caller.sin_addr) == 1 &&
      connect(way, reinterpret_cast<sockaddr*>(&caller), sizeof caller) == 0 &&
      getsockname(way, reinterpret_cast<sockaddr*>(&own), &length) == 0)
    inet_ntop(AF_INET, &own.sin_addr, text, sizeof text);
  if (way >= 0) close(way);
  // Only sent if it differs from the address that the request has reached. Callers may know that
  // one by a public address, which this computer does not know.
  if (*text && text != request.local_addr) response.set_header(relayHeader, text);
}

}  // namespace

// The order of the members matters, as they are constructed from top to bottom: limits() reads
// onlyThisMachine, the identity and accounts need the database, and the relay needs the rooms.
// They are destroyed in reverse, so the relay goes before the rooms it refers to.
struct Server::Parts {
  explicit Parts(const ServerOptions& options)
      : onlyThisMachine(options.onlyThisMachine),
        database(options.database),
        identity(database),
        accounts(database, limits()),
        relay(rooms, options.port, limits(), options.ticketMilliseconds,
              Watch(std::uint32_t(options.silentMilliseconds))),
        web(identity.certificate(), identity.key()) {}

  // Null means that nothing is limited.
  Limits* limits() { return onlyThisMachine ? nullptr : &asked; }

  bool onlyThisMachine;
  Limits asked;
  Database database;
  Identity identity;
  Accounts accounts;
  Rooms rooms;
  Relay relay;
  httplib::SSLServer web;
  int port = 0;
  std::thread thread;
};

Server::Server(const ServerOptions& options) : parts_(std::make_unique<Parts>(options)) {
  Parts& p = *parts_;
  p.web.set_pre_routing_handler([limits = p.limits()](const auto& request, auto& response) {
    if (!limits || limits->allow(currentCaller(), request.path))
      return refuseHiddenLengths(request, response);
    response.status = tooManyStatus;
    return httplib::Server::HandlerResponse::Handled;
  });
  p.web.set_post_routing_handler(sendRelayAddress);
  // The library knows just one maximum, so it gets the larger one. The smaller one for other paths
  // is checked in refuseHiddenLengths().
  p.web.set_payload_max_length(longestSaves);
  // Each connection serves one request, so idle ones do not occupy a thread while waiting for
  // another.
  p.web.set_keep_alive_max_count(1);
  const int patience = options.onlyThisMachine ? 120 : 5;  // seconds; a local game may just be slow
  p.web.set_read_timeout(patience);
  p.web.set_write_timeout(patience);
  answerWithThreads(options.onlyThisMachine ? 8 : 100, p.web, p.limits());
  addDirectoryRoutes(p.web, p.rooms, p.relay.port());
  addAccountRoutes(p.web, p.accounts);

  const char* address = options.onlyThisMachine ? "127.0.0.1" : "0.0.0.0";
  // The relay already has its UDP port by now. TCP ports are counted separately, so both can use
  // the same number; with 0, each gets a free one of its own.
  if (!options.port)
    p.port = p.web.bind_to_any_port(address);
  else if (p.web.bind_to_port(address, options.port))
    p.port = options.port;
  // Thrown before the thread starts, so there is nothing to stop or join yet.
  if (p.port <= 0) throw std::runtime_error("port " + std::to_string(options.port) + " is taken");
  // The constructor waits until the web server is running, because stop() has no effect before
  // that, and the destructor would then wait for the thread forever.
  p.thread = std::thread([&p] { p.web.listen_after_bind(); });
  while (!p.web.is_running()) std::this_thread::yield();
}

Server::~Server() {
  // Stopping makes listen_after_bind() return, which ends the thread. It must be joined before the
  // parts are destroyed.
  parts_->web.stop();
  parts_->thread.join();
}

std::string Server::invitation() const {
  return (parts_->onlyThisMachine ? "127.0.0.1" : ownAddress()) + ":" +
         std::to_string(parts_->port) + "#" + parts_->identity.fingerprint();
}

int Server::relayPort() const { return parts_->relay.port(); }

Invitation::Invitation(const std::string& text) {
  // In "box:4000#ab" the colon is at 3 and the mark at 8, so the digits are the 4 characters from
  // 4 on. Without a colon before the mark, they stay empty and are refused.
  const std::size_t colon = text.find(':'), mark = text.find('#');
  const std::string digits = colon < mark ? text.substr(colon + 1, mark - colon - 1) : "";
  // Five digits at most, so that stoi() cannot overflow. Numbers from 65536 to 99999 get past this
  // and are refused below.
  if (mark == text.npos || colon == 0 || digits.empty() || digits.size() > 5 ||
      digits.find_first_not_of("0123456789") != digits.npos)
    throw std::invalid_argument("a server is named as HOST:PORT#FINGERPRINT");
  host = text.substr(0, colon);
  port = std::stoi(digits);
  fingerprint = text.substr(mark + 1);
  if (fromHex(fingerprint).size() != 32 || fingerprint.size() != 64 || port > 65535)
    throw std::invalid_argument("a server's fingerprint has 64 digits from 0 to f");
}

}  // namespace services
