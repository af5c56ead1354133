#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "tests/fight.h"

using engine::Ref;

class SkillLevels : public Fight {
 protected:
  Ref<Controller> hero = enter<Controller, Character>({.faction = c::Factions::Human});
  Ref<Character> character = as<Character>(hero->_creature);

  static std::string levels(int from, int count) {
    std::string text;
    for (int i = 0; i < count; ++i) text += std::to_string(from + i) + ":";
    return text;
  }
};

TEST_F(SkillLevels, belongToTheChosenSkill) {
  character->charClass = CharacterClasses::HUNTER;
  hero->hunterSkill_Special = HunterSkillsSpecial::huntSpecSign;
  hero->curSkillLvl_Spec(30);
  EXPECT_EQ(hero->huntSpec3, 25);
  EXPECT_EQ(hero->curSkillLvl_Spec(), 25);
  hero->curSkillLvl_Spd(-3);
  EXPECT_EQ(hero->huntSpAtck1, 0);

  character->charClass = CharacterClasses::WARRIOR;
  hero->warriorSkill_Special = WarriorSkillsSpecial::spec2_getPain;
  hero->curSkillLvl_Spec(7);
  EXPECT_EQ(character->warSpec2, 7);
  character->charClass = CharacterClasses::WIZARD;
  hero->wizardSkill_Special = WizardSkillsSpecial::inferno;
  hero->curSkillLvl_Spec(8);
  EXPECT_EQ(character->wizSpec3, 8);
}

TEST_F(SkillLevels, areReadForHisKindOfWeapon) {
  FileBasedPrefs::SetInt("skill_spdArchMulti", 12);
  FileBasedPrefs::SetInt("skill_strAtckRange", 13);
  character->weaponType = WeaponTypes::bows;
  hero->LoadPrefs();
  EXPECT_EQ(hero->archSpAtck3, 12);
  EXPECT_EQ(hero->archSpec2, 0);
  EXPECT_EQ(hero->warStrAtck3, 0);
  character->weaponType = WeaponTypes::melee;
  hero->LoadPrefs();
  EXPECT_EQ(hero->warStrAtck3, 13);
  EXPECT_EQ(hero->bersStrAtck1, 1);
}

TEST_F(SkillLevels, travelAsTextAndBrokenTextsAreIgnored) {
  EXPECT_EQ(hero->GetSkillPrefsForRPC(),
            "1:0:0:1:0:0:0:1:0:0:1:0:0:1:0:0:1:0:0:1:0:1:0:0:1:0:0:1:0:0:1:0:0:1:0:0:1:0:0:1:0:0:1:"
            "0:0:1:0:0:1:0:0:");
  hero->LoadSkillPrefs_RPC(levels(100, 51));
  EXPECT_EQ(hero->warStrAtck3, 104);
  EXPECT_EQ(hero->necrSpec3, 150);
  for (const std::string& broken :
       {levels(1, 50), "5:x:" + levels(1, 51), "5:1e3:" + levels(1, 51), "::" + levels(1, 51)})
    hero->LoadSkillPrefs_RPC(broken);
  EXPECT_EQ(hero->warSpAtck1, 100);
}
