#pragma once

#include <map>

#include "engine/net/ping.h"
#include "game/net/protocol/listeners.h"

// Writes to the log.
struct DLog {
  static void Log(const std::string& text);
};

struct NetRegion {
  std::string regionCode, regionHostname;
  std::vector<net::Ping> ping;
};

struct PingedSession {
  net::Session session;
  std::vector<net::Ping> ping;
};

// Measures the connection to each region's server and to the hosts of rooms.
class RegionPings : public GlobalEventListener {
 public:
  static constexpr float REGION_PING_TIMEOUT = 10, SESSION_PING_WAIT = 8;  // seconds

  std::vector<NetRegion> pingedRegions;
  std::string bestRegion;  // empty: not known yet
  bool searchingForBestRegion = false, waitingForSessionListReturn = false;
  std::function<void()> bestRegionCompleteCallback, getAndPingSessionsCallback;
  std::vector<PingedSession> pingedSessions;
  std::map<std::string, PingedSession> pinged;  // by session id

  static std::string ConvertFromRegionInt(int region);
  static int ConvertToRegionInt(const std::string& region);
  static std::string ConvertFromRegionCodeShort(const std::string& regionCode);
  static std::string ConvertFromRegionCode(const std::string& regionCode);
  static std::string ConvertFromRegionIntLong(int region);
  // Returns the average in milliseconds, ignoring impossibly short times. -1 if there are none.
  static int GetPingAverage(const std::vector<int>& times);
  static int GetPingAverage(const std::vector<net::Ping>& pings);

  engine::Routine FindingBestRegion();
  void PopulateRegionList2();
  void SortRegionsByPing();
  void PingServers();
  void LogPingedServers();

 protected:
  virtual std::vector<std::string> regions() const = 0;
  virtual void log(const std::string& text) const = 0;
  virtual void searchFinished() {}
  void pingAll(const std::vector<net::Session>& list);
  engine::Routine waitForSessionsPing();
};

// Pings regions and sessions for a list of rooms. Not needed, as all players use one server.
class NetworkManagerRegions : public RegionPings {
 public:
  static inline engine::Ref<NetworkManagerRegions> Instance;

  void created() override { Instance = this; }
  engine::Routine GetAndPingSessions();
  void SortPingedResults();  // those without an answer come first
  void SessionListUpdated(const std::vector<net::Session>& sessionList) override;

 protected:
  std::vector<std::string> regions() const override { return {"asia", "au", "eu", "usw"}; }
  void log(const std::string& text) const override;
};

// An older version of NetworkManagerRegions.
class CustomNetworkManager : public RegionPings {
 public:
  engine::Routine GetAndPingSessions(std::vector<net::Session> sessionList);
  void SortPingedResults() {}

 protected:
  std::vector<std::string> regions() const override {
    return {"asia", "au", "cae", "eu", "ru", "rue", "sa", "us"};
  }
  void log(const std::string& text) const override { DLog::Log(text); }
  void searchFinished() override;
};
