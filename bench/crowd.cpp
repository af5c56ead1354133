/*
 * Builds a fight of steady size for benchmarks. CrowdedFloor starts the game, adds a second
 * player, loads the floor and only then creates the Crowd, which collects the cells where monsters
 * and arrows may appear. Arrows get used up, so callers run refill() before each frame to keep the
 * numbers up.
 */
#include "bench/crowd.h"

#include "engine/assets/resources.h"
#include "engine/core/random.h"
#include "engine/input/devices.h"
#include "engine/physics/path.h"
#include "engine/scene/scene.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/input/key_binding.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

constexpr const char* kinds[] = {"Rat",      "Slime",          "Spider1",
                                 "Skeleton", "SkeletonArcher", "GoblinSwordsman"};
constexpr int crowdRadius = 9;  // cells around a hero

Ref<SceneObject> model(const std::string& path) {
  return engine::resources::find<SceneObject>(path);
}

}  // namespace

Crowd::Crowd() {
  const engine::PathGrid& paths = *engine::PathGrid::Instance;
  const Vec2 centre = GameManager::Instance->playerList.at(0)->object().position();
  // Tries a square of 19 by 19 cells, so at most 361 places. Walls drop out, and so do cells that
  // no path joins to the first hero, since monsters there could not reach him.
  for (int x = -crowdRadius; x <= crowdRadius; ++x)
    for (int y = -crowdRadius; y <= crowdRadius; ++y) {
      const engine::Int2 at = paths.nearestWalkable(centre) + engine::Int2{x, y};
      if (paths.isWalkable(at) && paths.connected(centre, at)) places_.push_back(at);
    }
}

CrowdedFloor::CrowdedFloor(bool pictures)
    : game({.content = "content",
            .baked = "baked",
            .headless = true,
            .pictures = pictures,
            .seed = 7,
            .frameSeconds = pictures ? 1 / 60. : 0.02}) {
  SettingsManager::StaticResetAllSettings();  // with the options of a new game
  engine::scenes::load("Base");
  game.frame();
  engine::input::fake::connectPad();
  game.frame();
  KeyBinding::Instance->AutoAddSecondPlayer();
  FileBasedPrefs::SetInt("curCharAlt", 1);
  FileBasedPrefs::SetInt("bld_veterans", 1);
  engine::scenes::load("floor_catacombs");
  game.run(2);

  const auto& heroes = GameManager::Instance->playerList;
  if (heroes.size() != 2) throw std::logic_error("the second player is missing");
  for (const Ref<Character>& hero : heroes) hero->hpMax = 1e9f;
  // Crowd is optional because its constructor reads the path grid and the heroes' positions, which
  // have to wait until the floor is loaded.
  crowd.emplace();
  // Lets the fight develop before anything is measured: 200 frames are 4 seconds at 0.02 s each,
  // or 3.3 seconds with pictures.
  for (int step = 0; step < 200; ++step) {
    crowd->refill();
    game.frame();
  }
}

Vec2 Crowd::somewhere() { return engine::cosmeticRandom().pick(places_); }

void Crowd::addMonster(int kind) {
  // The remainder turns any count into one of the six kinds: 8 gives Spider1.
  const auto monster =
      engine::spawn(model(kinds[std::size_t(kind) % std::size(kinds)]), {somewhere()});
  monster->get<Mob>()->hpMax = monster->get<Mob>()->HP = 1e9f;
  ClustersManager::Instance->AddObject(monster);
}

void Crowd::addArrow() {
  const auto& heroes = GameManager::Instance->playerList;
  const auto arrow = engine::spawn(model("Projectiles/Arrow"), {somewhere()});
  arrow->get<ArrowController>()->Init(
      1, {.parent = c::Factions::Human,
          .direction = Vec2::fromAngle(engine::cosmeticRandom().range(0.f, 360.f)),
          .source = heroes.at(0)->get<PlayerController>()});
}

void Crowd::refill() {
  for (const Ref<Character>& hero : GameManager::Instance->playerList) hero->HP = hero->HP_max();
  int near = 0;
  // Monsters whose AI is switched off don't count, so others are added in their place. The running
  // count also chooses the kind: if 97 are left, the new ones are a Slime, a Spider1 and a
  // Skeleton.
  for (const auto& mob : engine::findAll<Mob>()) near += mob->get<AIController>()->_enableAI;
  for (; near < monsters; ++near) addMonster(near);
  int flying = 0;
  // An arrow counts only while its inited flag is set.
  for (const auto& arrow : engine::findAll<ArrowController>()) flying += arrow->inited;
  for (; flying < arrows; ++flying) addArrow();
}

int Crowd::hunting() const {
  int count = 0;
  for (const auto& ai : engine::findAll<AIController>()) count += ai->HasTarget();
  return count;
}
