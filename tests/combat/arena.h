#pragma once

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/assets/resources.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/hit.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/ui/settings/settings_manager.h"

// An open area where creatures fight. Each frame is one physics step.
class Arena : public testing::Test {
 protected:
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .seed = 7, .frameSeconds = 0.02}};
  engine::Ref<engine::SceneObject> services = engine::createObject("services");
  GameManager& run = services->add<GameManager>();
  AssetsContainerManager& assets = services->add<AssetsContainerManager>();
  SettingsManager& settings = services->add<SettingsManager>();

  void frames(int n) {
    for (int i = 0; i < n; ++i) game.frame();
  }

  // Without critical hits, or the bonus for surprise attacks by players.
  static HitTerms plain(engine::Ref<engine::Object> source = {}) {
    return {.critical = 0, .notPlayerDamage = true, .source = source};
  }

  // The health that a hit costs the victim, without the protection that the last hit gave.
  static float taken(Creature& victim, const DamageStruct& damage,
                     const HitTerms& terms = plain()) {
    victim._defenceAfterDamage = false;
    const float before = victim.HP;
    victim.SetDamage(damage, terms);
    return before - victim.HP;
  }

  // A monster that stands still, without class, armour or special behaviour.
  Mob& monster(engine::Vec2 at = {}, float health = 100) {
    const auto object = engine::createObject("monster");
    object->position(at);
    object->add<engine::Body>();
    object->add<engine::CircleCollider>().radius(0.3f);
    AIController& ai = object->add<AIController>();
    Mob& mob = object->add<Mob>();
    ai._creature = &mob;
    ai.myTransform = object;
    mob.faction = c::Factions::Monster;
    mob.mobClass = MobClassess::OTHER;
    mob.ArmorType = c::ArmorTypes::None;
    mob.hpMax = health;
    mob.stMax = 50;
    mob.Creature::Init();
    return mob;
  }

  // The hero can fight, but nobody controls it: its object is inactive.
  Character& hero(engine::Vec2 at = {}, float health = 100) {
    const auto object = engine::createObject("hero");
    object->setActive(false);
    object->position(at);
    PlayerController& player = object->add<PlayerController>();
    Character& hero = object->add<Character>();
    hero.ctrl = &player;
    player._creature = &hero;
    player.myTransform = object;
    hero.hpMax = hero.HP = health;
    hero.stMax = hero.ST = 50;
    return hero;
  }
};
