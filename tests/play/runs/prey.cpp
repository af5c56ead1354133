/*
 * Measures how long a monster leaves a hero alone who stands, walks away or pushes towards it. The
 * constructor empties the hall and keeps the hero; each longestPeace() then brings in one monster,
 * provokes it with a small hit and clears the hall again, so that the next call starts without
 * foes.
 */
#include "tests/play/runs/prey.h"

#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::Vec2;

static void removeMonsters() {
  for (const Ref<Mob>& one : engine::findAll<Mob>()) destroy(Ref(&one->object()));
}

PreyHall::PreyHall() {
  FileBasedPrefs::SetInt(keys::curChar, int(CharacterClasses::WARRIOR));
  engine::scenes::load("sandbox_heroes");
  game_.run(1.2);
  removeMonsters();
  hero_ = GameManager::localHero();
  hero_->hpMax = 1e5f;
}

double PreyHall::longestPeace(const std::string& monster, Prey prey, double seconds) {
  Character& hero = *hero_;
  hero.object().position(Vec2{prey == Prey::WalksAway ? 10.f : 5.f, -5});
  const auto model = engine::resources::find<engine::SceneObject>(monster);
  const auto foe = engine::spawn(model, {{14, -5}, 180})->get<Mob>();
  game_.frame();
  foe->SetDamage(0.1f, {.source = hero.ctrl});

  constexpr double frame = 1. / 60;
  double longest = 0, peace = 0;
  for (double time = 0; time < seconds && foe && foe->alive; time += frame) {
    const Vec2 way = foe->object().position() - hero.object().position();
    if (prey != Prey::Stands) hands_.walk(prey == Prey::WalksAway ? -way : way);
    hero.HP = hero.HP_max();
    game_.frame();
    // HP is filled up before each frame, so anything less afterwards was lost in that frame and
    // ends the peace. Hits at 2 s and 5 s in a test of 9 s give 4 s.
    peace = hero.HP < hero.HP_max() ? 0 : peace + frame;
    longest = std::max(longest, peace);
  }
  hands_.letGo();
  removeMonsters();
  game_.run(0.5);
  return longest;
}
