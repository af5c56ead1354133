// A small part of what the long tests do as a guest, and effects that a guest must not get twice.
#include "bout.h"
#include "game/combat/effects/effect_asset.h"
#include "game/skills/character_skill.h"
#include "guests.h"

using enum guests::Table;
using friends_game::playAsGuest;
using guests::check;

namespace {

class Stuns : public Bout {
 public:
  // The host's game has already rolled the dice for hits on the hero and for his guard.
  void checkThatNobodyIsStunnedTwice() {
    newHero("CharacterWarrior");
    Character& other = *GameManager::Instance->Players_Other()[0];
    PlayerController& player = *other.get<PlayerController>();
    *player.GetSkill(SkillType::SpecialSkill) = {
        engine::resources::find<CharacterSkill>("skill_blockIron"), 25, CharacterStats::_null};
    player.UseSkill(SkillType::SpecialSkill, true, true);
    Mob& enemy = foe();
    enemy.get<AIController>()->AddAdditionalBehavior(ADDITIONAL_BEHAVIORS::STUN_CHANCE);
    player.anim->set("Block", true);
    for (int i = 0; i < 100; ++i) {
      other.ST = other.ST_max();
      other.SetDamageRPC(10, {.source = enemy.ctrl});
    }
    EXPECT_FALSE(enemy.BuffsContainsType(DebuffTypes::Stun));
    EXPECT_FALSE(other.BuffsContainsType(DebuffTypes::Stun));
  }

 private:
  void TestBody() override {}
};

}  // namespace

TEST(Guest, getsWhatHisPerksPromise) {
  playAsGuest([] {
    check(Perks,
          {"dmg_mType_undead", "special_dmg_lowHP", "def_mType_undead",
           "stats_MirrorDamage_OnlyMelee", "special_demonAndMutantKillHp", "items_onAttackPoison",
           "params_coinsModPercent", "perk_bers_autoRage_reduceDmgLowHp"});
  });
}

TEST(Guest, getsWhatHisThingsPromise) {
  playAsGuest([] {
    check(Usables, {"bread", "manaPotion", "ragePotion", "ironPotion", "fireOil"});
    check(Weapons, {"Humanoids", "Life Thief", "Chisel", "Paralysis", "Gluttony"});
    check(Armour, {"Undead", "Mirror", "Asceticism"});
    check(Rings, {"Flames"});
  });
}

TEST(Guest, getsWhatHisSkillsPromise) {
  playAsGuest([] {
    check(Skills, {"skill_huntAtckBlood 12", "skill_spdAtckDmg 10", "skill_bersAtckBloodMP 8",
                   "skill_huntAtckRange 12", "skill_bersAtckDefence 8", "skill_wizFireball 12",
                   "skill_wizLightball 6"});
    check(Companions, {"sharpClaws 1", "ferocity 0", "thickHide -1"});
  });
}

TEST(Guest, seesNobodyStunnedTwice) {
  playAsGuest([] { Stuns().checkThatNobodyIsStunnedTwice(); });
}
