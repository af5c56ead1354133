#include "game/unused/regions.h"

#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/server.h"
#include "game/net/lobby/network_connect_manager.h"

COMPONENT(NetworkManagerRegions)
COMPONENT(CustomNetworkManager)

namespace {

constexpr int pingsOfRegion = 5, pingsOfSession = 3;
constexpr double between = 0.5;  // seconds between checks
// A region's server is called "app-", its code, and this domain. There are no such servers yet.
constexpr const char *hostPrefix = "app-", *hostDomain = ".quarrydeep.invalid";

struct Region {
  std::string_view code, shortName, longName;
};
// The first four also have numbers.
constexpr Region known[] = {{"asia", "Asia", "Singapore, Asia"},
                            {"usw", "USA West", "San Jose, USA"},
                            {"eu", "Europe", "Amsterdam, Europe"},
                            {"au", "Australia", "Melbourne, Australia"},
                            {"us", "USA", "Washington, USA"},
                            {"cae", "Canada", "Montreal, Canada"},
                            {"sa", "South America", "Sao Paulo, South America"},
                            {"in", "India", "Chennai, India"},
                            {"kr", "South Korea", "Seoul, South Korea"},
                            {"jp", "Japan", "Tokyo, Japan"},
                            {"cn", "China", "Guangdong, China"}};
constexpr int numbered = 4, usual = 1;

Region regionOf(std::string_view code) {
  const auto* found = std::ranges::find(known, code, &Region::code);
  return found == std::end(known) ? Region{} : *found;
}

// Pings the server, because all connections go through it.
std::vector<net::Ping> pingHost() {
  std::vector<net::Ping> pings;
  for (int i = 0; i < pingsOfSession; ++i) pings.emplace_back(net::server::address());
  return pings;
}

}  // namespace

void DLog::Log(const std::string& text) { engine::log::info("DLOG: " + text); }

// --- Names ---

std::string RegionPings::ConvertFromRegionInt(int region) {
  return std::string(known[region >= 0 && region < numbered ? region : usual].code);
}

int RegionPings::ConvertToRegionInt(const std::string& region) {
  for (int i = 0; i < numbered; ++i)
    if (known[i].code == region) return i;
  return usual;
}

std::string RegionPings::ConvertFromRegionCodeShort(const std::string& regionCode) {
  return std::string(regionOf(regionCode).shortName);
}

std::string RegionPings::ConvertFromRegionCode(const std::string& regionCode) {
  return std::string(regionOf(regionCode).longName);
}

std::string RegionPings::ConvertFromRegionIntLong(int region) {
  return ConvertFromRegionCode(ConvertFromRegionInt(region));
}

// --- The best region ---

int RegionPings::GetPingAverage(const std::vector<int>& times) {
  constexpr int quickest = 20;
  int sum = 0, count = 0;
  for (const int time : times)
    if (time > quickest) sum += time, ++count;
  return count ? sum / count : -1;
}

int RegionPings::GetPingAverage(const std::vector<net::Ping>& pings) {
  std::vector<int> times;
  for (const net::Ping& ping : pings) times.push_back(ping.time());
  return GetPingAverage(times);
}

void RegionPings::PopulateRegionList2() {
  log("PopulateRegionList2");
  pingedRegions.clear();
  for (const std::string& code : regions()) {
    NetRegion region{code, hostPrefix + code + hostDomain, {}};
    const std::string address = net::addressOf(region.regionHostname);
    if (address.empty()) {
      log("NetworkManager::SocketException caught: " + region.regionHostname + " is unknown");
      continue;
    }
    for (int i = 0; i < pingsOfRegion; ++i) region.ping.emplace_back(address);
    pingedRegions.push_back(std::move(region));
  }
}

engine::Routine RegionPings::FindingBestRegion() {
  log("FindingBestRegion");
  searchingForBestRegion = true;
  PopulateRegionList2();
  const double begun = engine::time::now();
  bool stopWaiting = false;
  for (const NetRegion& region : std::vector(pingedRegions))
    for (const net::Ping& ping : region.ping) {
      if (ping.isDone() || stopWaiting) continue;
      stopWaiting = engine::time::now() - begun > REGION_PING_TIMEOUT;
      co_await engine::seconds(between);
    }
  co_await engine::seconds(between);
  SortRegionsByPing();
  log("waitForRegionPing done");
  searchingForBestRegion = false;
  if (bestRegionCompleteCallback) bestRegionCompleteCallback();
  searchFinished();
}

void RegionPings::SortRegionsByPing() {
  log("SortRegionsByPing");
  std::ranges::stable_sort(pingedRegions, {}, [](const NetRegion& region) {
    const int average = GetPingAverage(region.ping);
    return std::pair(average <= 0, average);
  });
  for (const NetRegion& region : pingedRegions)
    log(region.regionHostname + "ping is " + std::to_string(GetPingAverage(region.ping)));
  if (pingedRegions.empty()) {
    bestRegion = "eu";
    return log("Couldn't ping ANY regions, so setting default region to eu");
  }
  const std::string& host = pingedRegions[0].regionHostname;
  constexpr std::size_t begin = 4;
  bestRegion = host.substr(begin, host.find('.') - begin);
  log("Best Region is " + host);
}

// --- Rooms ---

void RegionPings::pingAll(const std::vector<net::Session>& list) {
  log("SessionCount = " + std::to_string(list.size()));
  pingedSessions.clear();
  for (const net::Session& session : list) pingedSessions.push_back({session, pingHost()});
}

engine::Routine RegionPings::waitForSessionsPing() {
  const double begun = engine::time::now();
  log("startTime: " + std::to_string(begun));
  bool stopWaiting = false;
  for (const PingedSession& one : std::vector(pingedSessions)) {
    if (stopWaiting) {
      log("stopWaitingForPings");
      break;
    }
    for (const net::Ping& ping : one.ping) {
      log(ping.isDone() ? "isDone: True" : "isDone: False");
      if (!ping.isDone()) co_await engine::seconds(between);
      if (engine::time::now() - begun <= SESSION_PING_WAIT) continue;
      stopWaiting = true;
      log("StopWaiting for pings");
    }
  }
  log("waitForSessionsPing done");
}

void RegionPings::PingServers() {
  log("Pinging servers");
  for (const net::Session& session : net::sessions())
    if (!pinged.contains(session.id)) pinged[session.id] = {session, pingHost()};
}

void RegionPings::LogPingedServers() {
  log("Pinged servers : " + std::to_string(pinged.size()));
  for (const auto& [id, one] : pinged) {
    std::string line;
    for (const net::Ping& ping : one.ping)
      line += (line.empty() ? "" : ":") + std::to_string(ping.time());
    log(line);
  }
}

void NetworkManagerRegions::log(const std::string& text) const { engine::log::info(text); }

engine::Routine NetworkManagerRegions::GetAndPingSessions() {
  log("GetAndPingSessions");
  waitingForSessionListReturn = true;
  const double begun = engine::time::now();
  while (waitingForSessionListReturn) {
    co_await engine::seconds(between);
    // The list is always up to date, but only reported when it changes.
    if (engine::time::now() - begun > SESSION_PING_WAIT) SessionListUpdated(net::sessions());
  }
  pingAll(net::sessions());
  co_await waitForSessionsPing();
  SortPingedResults();
  if (getAndPingSessionsCallback) getAndPingSessionsCallback();
}

void NetworkManagerRegions::SortPingedResults() {
  std::ranges::stable_sort(pingedSessions, {},
                           [](const PingedSession& one) { return GetPingAverage(one.ping); });
}

void NetworkManagerRegions::SessionListUpdated(const std::vector<net::Session>& sessionList) {
  GlobalEventListener::SessionListUpdated(sessionList);
  if (Instance) Instance->waitingForSessionListReturn = false;
}

engine::Routine CustomNetworkManager::GetAndPingSessions(std::vector<net::Session> sessionList) {
  waitingForSessionListReturn = true;
  pingAll(sessionList);
  co_await waitForSessionsPing();
  if (getAndPingSessionsCallback) getAndPingSessionsCallback();
  waitingForSessionListReturn = false;
}

void CustomNetworkManager::searchFinished() {
  if (const auto lobby = get<NetworkConnectManager>()) lobby->UpdateGameVersionString();
}
