// What the sheet tells of the skills of wizard, hunter, berserker and necromancer, and what they
// do.
#include "engine/ui/label.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/mob.h"
#include "game/skills/character_skill.h"
#include "game/skills/holder.h"
#include "game/ui/rows/creature_card.h"
#include "game/ui/sheet/sheet.h"
#include "game/ui/sheet/skill_panel.h"
#include "tests/ui/rows_support.h"
#include "tests/ui/victim.h"

using engine::Ref;

class ClassPanels : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 3}};
  Ref<Character> hero;
  Ref<PlayerController> player;
  Ref<CharSkillDetails> panel;

  void enterAs(CharacterClasses kind) {
    FileBasedPrefs::SetInt("curChar", int(kind));
    engine::scenes::load("sandbox_heroes");
    game.run(0.5);
    for (const Ref<Mob>& monster : engine::findAll<Mob>()) destroy(Ref(&monster->object()));
    game.run(0.1);
    hero = GameManager::localHero();
    player = hero->get<PlayerController>();
    hero->ringEff_disableMinMaxWeapDamage = true;
    hero->criticalChance = -1000;
    GameManager::Instance->CSM->SetCharacter(hero);
    panel = GameManager::Instance->CSM->charSkill_selected;
  }
  Ref<CharacterSkill> show(const char* name, int lvl) {
    const auto skill = engine::resources::find<CharacterSkill>(name);
    player->SetSkill(SkillType::SpeedAttack, skill, lvl, CharacterStats::_null);
    GameManager::Instance->CSM->ShowDetails(player->GetSkill(SkillType::SpeedAttack));
    return skill;
  }
  void use(const Ref<CharacterSkill>& skill, int lvl) {
    hero->object().angle(0);
    skill->Activate(skill->skillLvls, hero->DamageFull(), player, lvl, true, true);
  }
};

TEST_F(ClassPanels, tellTheDamageOfAFight) {
  constexpr float pointBlank = 1.15f;  // of anything that flies
  const struct {
    CharacterClasses kind;
    const char* skill;
    float factor;
  } cases[] = {{CharacterClasses::WIZARD, "skill_wizFireball", pointBlank},
               {CharacterClasses::HUNTER, "skill_huntArchMain", pointBlank},
               {CharacterClasses::BERSERKER, "skill_bersStrRangeOnce", 1},
               {CharacterClasses::NECROM, "skill_necrSpd_Flame", 1}};
  for (const auto& [kind, name, factor] : cases) {
    enterAs(kind);
    const auto skill = show(name, 25);
    const auto victim = standBefore(*hero, game);
    use(skill, 25);
    for (int i = 0; i < 30 && victim->HP >= 1000; ++i) game.frame();
    EXPECT_NEAR((1000 - victim->HP) / factor, std::stof(panel->label_skillState_damage->text()),
                0.06)
        << name;
  }
}

TEST_F(ClassPanels, tellTheHealthOfThoseWhoRise) {
  enterAs(CharacterClasses::NECROM);
  for (const char* name : {"skill_necrSpec_Skeletons", "skill_necrStr_Spawner"}) {
    const auto skill = show(name, 1);
    const auto cards = panel->upgradesRoot->getAllInChildren<CreaturePreview_Simple>(
        engine::SceneObject::Inactive::Include);
    ASSERT_FALSE(cards.empty()) << name;
    use(skill, 1);
    for (int i = 0; i < 200 && engine::findAll<Mob>().empty(); ++i) game.frame();
    const auto risen = engine::findAll<Mob>();
    ASSERT_FALSE(risen.empty()) << name;
    EXPECT_NEAR(risen.front()->HP_max(), std::stof(cards.front()->label_stat_HP->text()), 0.06)
        << name;
    for (const Ref<Mob>& one : risen) destroy(Ref(&one->object()));
    game.run(0.1);
  }
}
