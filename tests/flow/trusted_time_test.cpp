#include "game/flow/trusted_time.h"

#include <gtest/gtest.h>

#include "engine/core/date.h"
#include "engine/platform/web.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/flow/rest.h"
#include "game/foundation/prefs.h"

namespace web = engine::web;
using engine::Date;

namespace {

const Date serverTime = Date::of(2026, 1, 2, 3), deviceTime = Date::of(2030, 1, 1);

// The answer depends on the server's name.
std::optional<web::Answer> answerOf(const web::Request& request) {
  if (request.address == "https://good")
    return web::Answer{{}, "", {{"date", serverTime.toHttp()}}};
  if (request.address == "https://dateless") return web::Answer{};
  return web::Answer{web::Outcome::ProtocolError, "HTTP 500", {}};
}

struct Clock {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  TimeService* service = nullptr;

  explicit Clock(std::vector<std::string> servers) {
    Date::pretend(deviceTime);
    web::useStandIn(answerOf);
    engine::scenes::setActive(engine::scenes::create("clock"));
    service = &engine::createObject("clock")->add<TimeService>();
    service->timeServerUrls = std::move(servers);
    game.run(0.2);
  }
  ~Clock() { Date::pretend({}); }
};

}  // namespace

TEST(TrustedTime, comesFromTheFirstServerThatTellsIt) {
  const struct {
    std::vector<std::string> servers;
    bool trusted;
  } cases[] = {{{"https://good"}, true},
               {{"https://dateless", "https://broken", "https://good"}, true},
               {{"http://good"}, false},
               {{"https://broken", "http://good", "https://broken", "https://good"}, false},
               {{}, false}};
  for (const auto& c : cases) {
    Clock clock(c.servers);
    EXPECT_TRUE(clock.service->IsInitialized);
    EXPECT_EQ(clock.service->IsTimeTrusted(), c.trusted);
    const double off =
        Date{clock.service->UtcNow()}.secondsSince(c.trusted ? serverTime : deviceTime);
    EXPECT_NEAR(off, 0, 1);
  }
}

TEST(TrustedTime, standsStillWhileNobodyCanBeAsked) {
  Clock clock({"https://good"});
  clock.game.run(100);
  EXPECT_NEAR(Date{clock.service->UtcNow()}.secondsSince(serverTime), 100, 1);
  web::useStandIn([](const web::Request&) { return std::optional<web::Answer>(); });
  clock.game.run(1800);
  EXPECT_FALSE(clock.service->IsTimeTrusted());
  EXPECT_EQ(clock.service->UtcNow(), serverTime.ticks);
  TimePrefs::SaveRestBuffRemaining(0, 5);
  EXPECT_FALSE(RestService::CharacterHasRest(0));

  web::useStandIn(answerOf);
  clock.service->RefreshServerTime();
  clock.game.run(0.1);
  EXPECT_TRUE(RestService::CharacterHasRest(0));
}

TEST(Rest, growsWithTheTavern) {
  engine::Game game{{.headless = true}};
  const struct {
    int tavern, hours;
    double minutes;
  } cases[] = {{0, 12, 10}, {2, 12, 10}, {3, 10, 10}, {4, 10, 15},
               {6, 10, 15}, {7, 8, 15},  {8, 8, 20},  {99, 8, 20}};
  for (const auto& c : cases) {
    FileBasedPrefs::SetInt("bld_tavern", c.tavern);
    EXPECT_EQ(TimePrefs::RestDelayHours(), c.hours) << c.tavern;
    EXPECT_EQ(TimePrefs::RestBuffMinutes(), c.minutes) << c.tavern;
  }
  TimePrefs::SaveLastPlayedTime(3, serverTime.ticks + 1234567);
  EXPECT_EQ(TimePrefs::LoadLastPlayedTime(3), serverTime.ticks + 1234567);
  FileBasedPrefs::SetString("LastPlayedUtc_3", "yesterday");
  EXPECT_EQ(TimePrefs::LoadLastPlayedTime(3), 0);
}
