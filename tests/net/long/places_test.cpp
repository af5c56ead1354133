#include <gtest/gtest.h>

#include <fmt/format.h>

#include <map>

#include "engine/scene/scene.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/furnishing/corner_light.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/objects/breakable.h"
#include "game/dungeon/places/crystal_puzzle.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/levers.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/heroes/character.h"
#include "tests/meeting.h"
#include "tests/net/census.h"
#include "tests/party.h"

namespace {

const engine::GameOptions options{.content = "content", .baked = "baked", .headless = true};

// All places where players can be together, including those beside floors.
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
                                  "_miniBoss_GIANT_SPIDER",
                                  "_miniBoss_SUN_MONK",
                                  "_miniBoss_JACK",
                                  "_miniBoss_JACK_Hunter",
                                  "subLocMini_ratLair",
                                  "subLocMini_altarLair",
                                  "subLocMini_goblinKitchen",
                                  "subloc_beastLair",
                                  "subloc_undeadTomb"};

// Heroes far from their friends would play alone. In the same spot, one would hide another.
void checkArrival(const std::string& place) {
  const engine::Vec2 here = GameManager::localHero()->object().position();
  const auto floor = GenerationManager::Instance->GEN->floor;
  if (floor && !floor->TileEquals(engine::toIntNearest(here.x), engine::toIntNearest(here.y),
                                  c::TileTypes::floor))
    throw std::runtime_error(place + ": he stands in a wall");
  for (const auto& hero : GameManager::Instance->playerList) {
    const float away = distance(here, engine::Vec2(hero->object().position()));
    if (hero != GameManager::localHero() && (away > 4 || away < 0.6f))
      throw std::runtime_error(fmt::format("{}: the players stand {} apart", place, away));
  }
}

// Each game creates its own lights.
std::string lights() {
  std::vector<std::string> lines;
  for (const auto& light : engine::findAll<CornerLight>()) {
    const engine::Vec2 at = light->object().position();
    lines.push_back(fmt::format("light {:.1f}/{:.1f}", at.x, at.y));
  }
  return sortedLines(lines);
}

std::string crystals() {
  std::vector<std::string> lines;
  for (const auto& crystal : engine::findAll<UO_ActivatedCrystal>())
    if (const engine::Vec2 at = crystal->object().position(); crystal->IsActivate())
      lines.push_back(fmt::format("crystal {:.1f}/{:.1f}", at.x, at.y));
  return sortedLines(lines);
}

std::string everything() {
  return cellsOfFloor() + "\nwater " + waterOfFloor() + "\n" + lights() + crystals() + census();
}

engine::SceneObject& hero() { return GameManager::localHero()->object(); }

template <class Thing>
engine::Ref<Thing> nearest() {
  const auto all = engine::findAll<Thing>();
  const auto found = std::ranges::min_element(all, {}, [](const engine::Ref<Thing>& one) {
    return distance(engine::Vec2(hero().position()), engine::Vec2(one->object().position()));
  });
  return found == all.end() ? nullptr : *found;
}

// The result of a guest's action must look the same to the others.
void pullLever(Partner& partner) {
  if (partner.number == 0) return;
  const auto lever = nearest<UO_Switch>();
  hero().position(lever->object().position());
  partner.run(0.3);
  lever->get<UsableObject>()->OnUse();
}

// The wall only breaks after the blows of both players.
void dig(Partner& partner) {
  const auto isFloor = [](engine::Vec2 place) {
    return Generation::Instance->floor->TileEquals(
        engine::toIntNearest(place.x), engine::toIntNearest(place.y), c::TileTypes::floor);
  };
  std::map<float, engine::Ref<DestroyableWall>> walls;  // sorted, so that both find the same wall
  for (const auto& wall : engine::findAll<DestroyableWall>())
    if (const engine::Vec2 place = wall->object().position(); isFloor(place - engine::Vec2{0, 1}))
      walls.emplace(place.x * 1000 + place.y, wall);
  const auto wall = std::next(walls.begin(), int(walls.size()) / 2)->second;  // not at the edge
  hero().position(wall->object().position() - engine::Vec3{0, 1, 0});
  for (int blows = partner.number + 1; blows > 0; --blows) wall->strike(hero(), 1.5f, false);
  partner.run(1);
  if (wall) throw std::runtime_error("the wall still stands");
}

// One crystal is open, and the players use another two at the same moment.
void tryCrystals(Partner& partner) {
  const auto riddle = engine::findFirst<LM_Puzzle_CrystalMatching>();
  riddle->share();
  std::map<int, std::vector<LM_Puzzle_CrystalMatching::Crystal>> pairs;
  for (const auto& crystal : riddle->crystalsArray)
    pairs[riddle->puzzleData.at(crystal)].push_back(crystal);
  const auto& pair = std::next(pairs.begin(), partner.number)->second;
  hero().position(pair[0]->object().position());
  partner.run(0.3);
  if (partner.number == 0) pair[0]->UO->OnUse();
  partner.run(0.5);
  partner.meet("one is open");
  pair[partner.number == 0 ? 1 : 0]->UO->OnUse();
}

void visitAll(Partner& partner) {
  const std::map<std::string, void (*)(Partner&)> deeds = {{"_treasury1", pullLever},
                                                           {"_treasury4", tryCrystals},
                                                           {"_treasury6", pullLever},
                                                           {"floor_dirtDung", dig}};
  meetInRoom(partner, 2);
  for (const std::string place : places) {
    partner.pause = 2;
    // A hero who already stood at the start of the next place would not be moved.
    if (GameManager::localHero()) hero().position({});
    goDownTogether(partner, place, 50);
    GameManager::localHero()->Immortal = true;
    partner.run(1);
    checkArrival(place);
    partner.pause = 8;
    agree(partner, place, everything);
    const auto deed = deeds.find(place);
    if (deed == deeds.end()) continue;
    const std::string before = everything();
    deed->second(partner);
    partner.run(1);
    agree(partner, place + " later", everything);
    if (everything() == before) throw std::runtime_error(place + " is as it was");
  }
}

void crowdIntoHall(Partner& partner) {
  const std::string narrow = "floor_waterDungBoss";
  meetInRoom(partner, 4);
  goDownTogether(partner, narrow, 50);
  partner.run(1);
  checkArrival(narrow);
}

}  // namespace

TEST(SharedPlaces, areTheSameForAll) { EXPECT_EQ(playInStep(options, {visitAll, visitAll}), ""); }

TEST(SharedPlaces, letFourArriveApart) {
  EXPECT_EQ(playInStep(options, std::vector(4, std::function(crowdIntoHall))), "");
}
