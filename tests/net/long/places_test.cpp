#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "tests/meeting.h"
#include "tests/party.h"

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};

// All in which players can be together, also those beside the way.
constexpr const char* places[] = {"floor_catacombs",
                                  "floor_prison",
                                  "floor_crypt",
                                  "floor_tomb",
                                  "floor_waterDung",
                                  "floor_ruins",
                                  "floor_dirtDung",
                                  "floor_catacombsBoss",
                                  "floor_prisonBoss",
                                  "floor_waterDungBoss",
                                  "_shop",
                                  "_ambush",
                                  "_ambush2",
                                  "_ambush3",
                                  "_treasury1",
                                  "_treasury3",
                                  "_treasury4",
                                  "_treasury5",
                                  "_treasury6",
                                  "_miniBoss_BUTCHER",
                                  "_miniBoss_DARK_WIZ",
                                  "_miniBoss_JACK",
                                  "_miniBoss_JACK_Hunter"};

// Whoever comes to another spot than his friends plays alone there.
void checkArrival(const std::string& place) {
  const engine::Vec2 here = GameManager::localHero()->object().position();
  for (const auto& hero : GameManager::Instance->playerList)
    if (distance(here, engine::Vec2(hero->object().position())) > 4)
      throw std::runtime_error(place + ": the players stand apart");
}

void visitAll(Partner& partner) {
  meetInRoom(partner, 2);
  partner.pause = 2;
  for (const char* place : places) {
    goDownTogether(partner, place, 50);
    partner.run(1);
    checkArrival(place);
    partner.meet(place, cellsOfFloor());
  }
}

}  // namespace

TEST(SharedPlaces, areTheSameForAll) { EXPECT_EQ(playInStep(options, {visitAll, visitAll}), ""); }
