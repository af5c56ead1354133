/*
 * Brings up a sandbox hero of a chosen class and compares nothing itself; it hands tests the panel
 * text and the skill to compare. enterAs comes first, because it fills hero, player and panel,
 * which show and use rely on. show puts a skill into the SpeedAttack slot and has it described,
 * then returns it so that use can activate it.
 */
#pragma once

#include "engine/ui/text/label.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/mob.h"
#include "game/skills/character_skill.h"
#include "game/skills/holder.h"
#include "game/ui/companions/hiring_panel.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_panel.h"
#include "tests/ui/rows_support.h"
#include "tests/ui/victim.h"

// A hero of any class without monsters, and the panel that describes his skills.
class ClassPanels : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  engine::Ref<Character> hero;
  engine::Ref<PlayerController> player;
  engine::Ref<CharSkillDetails> panel;

  void enterAs(CharacterClasses kind) {
    // The class is stored before the load, so that the scene starts with it.
    FileBasedPrefs::SetInt("curChar", int(kind));
    engine::scenes::load("sandbox_heroes");
    game.run(0.5);
    for (const engine::Ref<Mob>& monster : engine::findAll<Mob>())
      destroy(engine::Ref(&monster->object()));
    game.run(0.1);
    hero = GameManager::localHero();
    player = hero->get<PlayerController>();
    hero->ringEff_disableMinMaxWeapDamage = true;
    // Critical hits are ruled out and the weapon's damage range is switched off, so one blow can
    // be compared with one number.
    hero->criticalChance = -1000;
    GameManager::Instance->CSM->SetCharacter(hero);
    panel = GameManager::Instance->CSM->charSkill_selected;
  }
  engine::Ref<CharacterSkill> show(const char* name, int lvl) {
    const auto skill = engine::resources::find<CharacterSkill>(name);
    player->SetSkill(SkillType::SpeedAttack, skill, lvl, CharacterStats::_null);
    GameManager::Instance->CSM->ShowDetails(player->GetSkill(SkillType::SpeedAttack));
    return skill;
  }
  void use(const engine::Ref<CharacterSkill>& skill, int lvl) {
    hero->object().angle(0);
    skill->Activate(skill->skillLvls, hero->DamageFull(), player, lvl, true, true);
  }
};
