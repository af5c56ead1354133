#pragma once

#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "tests/fight.h"

// A fight with a warrior who has 100 stamina, and whose plain attack costs 10.
class Skills : public Fight {
 protected:
  GameManager& run = engine::createObject("run")->add<GameManager>();
  engine::Ref<PlayerController> player =
      enter<PlayerController, Character>({.faction = c::Factions::Human, .layer = 11});
  engine::Ref<Character> hero = engine::as<Character>(player->_creature);

  Skills() {
    hero->attackSTPrice = 10;
    hero->attackDamage = 10;
    hero->Character::Init();
  }
  void perk(PerkEffectTypes type, int value) { hero->PassiveSkills().AddParams(type, value); }
};

inline SkillDamageInjectContainer injector(SkillDamageInjectContainer::InjectTypes type,
                                           float value) {
  SkillDamageInjectContainer made;
  made.injectType = type;
  made.defaultValue.baseValue = value;
  return made;
}
