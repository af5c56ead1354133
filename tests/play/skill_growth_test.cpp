// What skills gain at their later levels, used by a player's hands.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/mob.h"
#include "game/skills/holder.h"
#include "game/skills/levels.h"
#include "tests/play/player/hands.h"

namespace {

using engine::Ref;
using Deed = Hands::Deed;
using enum CharacterClasses;
using enum PerkEffectTypes;

constexpr Deed deeds[] = {Deed::Attack, Deed::Power, Deed::Special};

}  // namespace

class GrownSkills : public testing::Test {
 protected:
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 5}};
  Hands hands;
  Ref<Character> hero;
  Ref<PlayerController> player;
  Ref<Mob> foe, other;  // the nearest one before him, and one beside it

  ~GrownSkills() override { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0); }

  // The place of a skill is that in the catalogue.
  CharacterSkillHolder& enter(CharacterClasses who, int slot, int skill, int level = lastSkillLevel) {
    constexpr const char* names[] = {"_spd", "_str", "_spc"};
    FileBasedPrefs::SetInt("curChar", int(who));
    FileBasedPrefs::SetInt("curSkill" + std::to_string(int(who)) + names[slot], skill);
    engine::scenes::load("sandbox_heroes");
    game.run(1.2);
    hero = GameManager::localHero();
    player = hero->get<PlayerController>();
    const auto foes = engine::findAll<Mob>();
    foe = foes.at(0);
    other = foes.at(1);
    other->object().position(engine::Vec2(foe->object().position()) + engine::Vec2(0, 0.8f));
    hero->HP = hero->hpMax = 1000;
    hero->ST = hero->stMax = 500;
    hero->st_reg = 0;
    hands.aim(hero->object().position(), foe->object().position());
    CharacterSkillHolder& holder = *player->GetSkill(SkillType(slot));
    holder.lvl = level;
    return holder;
  }
  void press(int slot, double seconds = 0.05) {
    hands.hold(deeds[slot], true);
    game.run(seconds);
    hands.hold(deeds[slot], false);
  }
  float heroLoses(float damage) {
    const float before = hero->HP;
    hero->SetDamage(damage, {.critical = -100, .source = foe->ctrl});
    return before - hero->HP;
  }
  void kill() {
    const auto rat = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"),
                                   engine::Place{engine::Vec2(foe->object().position())});
    game.run(0.1);
    rat->get<Creature>()->SetDamage(1e6f, {.source = player});
  }
};

TEST_F(GrownSkills, giveTheirUserWhatTheyPromise) {
  const struct {
    CharacterClasses who;
    int slot, skill;
    std::vector<PerkEffectTypes> gives;
    double until = 0.6;  // seconds of holding the button
  } cases[] = {
      {WARRIOR, 2, 0, {stats_blockShieldMagicDmg, stats_blockShieldElemDmg}},
      {WARRIOR, 2, 1, {stats_blockShieldMaxPrice, stats_MirrorDamage}},
      {WARRIOR, 2, 2, {stats_blockShieldPriceReducePercent}},
      {ARCHER, 2, 1, {stats_arrowDuplicateChance, stats_arrowThrowChance, stats_arrowRicochetChance}},
      {WIZARD, 0, 0, {stats_DmgPercent_ElemFire, items_ReduceMpDmgType_ElemFire}},
      {WIZARD, 0, 1, {stats_DmgPercent_ElemElectro, items_ReduceMpDmgType_ElemElectro}},
      {WIZARD, 0, 2, {stats_DmgPercent_MagicLight, items_ReduceMpDmgType_MagicLight}},
      {WIZARD, 2, 0, {stats_DefElem_IgnoreDmgPercent, stats_getDamageReduceMP}},
      {BERSERKER, 1, 0, {stats_DefPhys_IgnoreDmgPercent}},
      {NECROM, 0, 1, {stats_DefMagic_IgnoreDmgPercent}},
  };
  for (const auto& [who, slot, skill, gives, until] : cases)
    for (const int level : {1, lastSkillLevel}) {
      const CharacterSkillHolder& holder = enter(who, slot, skill, level);
      SCOPED_TRACE(holder.skill->name + " at level " + std::to_string(level));
      hands.hold(deeds[slot], true);
      game.run(until);
      for (const PerkEffectTypes type : gives)
        EXPECT_EQ(hero->GetPassiveParam(type) > 0, level > 1) << engine::enumName(type);
      hands.hold(deeds[slot], false);
      game.run(8);
      for (const PerkEffectTypes type : gives)
        EXPECT_EQ(hero->GetPassiveParam(type), 0) << engine::enumName(type);
    }
}

TEST_F(GrownSkills, answerAHitThatTheShieldMeetsInTime) {
  for (const int guard : {0, 1, 2}) {
    const CharacterSkillHolder& holder = enter(WARRIOR, 2, guard);
    SCOPED_TRACE(holder.skill->name);
    const float foes = foe->HP, others = other->HP;
    hands.hold(Deed::Special, true);
    game.run(0.2);
    EXPECT_EQ(heroLoses(40), 0);
    if (guard == 0) {
      EXPECT_LT(foe->HP, foes);
      EXPECT_LT(other->HP, others);
    }
    EXPECT_EQ(foe->BuffsContainsType(DebuffTypes::Stun), guard == 1);
    EXPECT_EQ(foe->BuffsContainsType(DebuffTypes::HunterSign), guard == 2);
    game.run(0.6);
    EXPECT_GT(heroLoses(400), 0) << "too late: only the shield helps";
    hands.hold(Deed::Special, false);
  }
}

TEST_F(GrownSkills, payBlockedHitsBackWhenTheShieldSinks) {
  for (const bool bursts : {false, true}) {
    enter(WARRIOR, 2, bursts ? 1 : 2);
    hands.hold(Deed::Special, true);
    game.run(0.8);
    for (int i = 0; i < 4; ++i) heroLoses(20);
    const float before = foe->HP;
    EXPECT_FALSE(hero->BuffsGet(BuffTypes::damageMod));
    hands.hold(Deed::Special, false);
    game.run(0.2);
    const Ref<Buff> anger = hero->BuffsGet(BuffTypes::damageMod);
    ASSERT_TRUE(anger);
    EXPECT_EQ(anger->value(), 5 + 3 * 2);
    EXPECT_EQ(foe->HP < before, bursts);
  }
}

TEST_F(GrownSkills, letFuryGrowInMoreWaysThanOne) {
  const struct {
    int skill;
    std::vector<std::function<float(const Character&)>> grow;
  } cases[] = {
      {0, {[](const Character& one) { return one.fightSpeedMod; }}},
      {1,
       {[](const Character& one) { return float(one.GetPassiveParam(stats_dodgeChance)); },
        [](const Character& one) { return one.attackDistanceMod; }}},
      {2,
       {[](const Character& one) { return one.hpReg_mod; },
        [](const Character& one) { return one.critChanceMod; }}},
  };
  for (const auto& [skill, grow] : cases)
    for (const int level : {1, lastSkillLevel}) {
      const CharacterSkillHolder& holder = enter(BERSERKER, 2, skill, level);
      SCOPED_TRACE(holder.skill->name + " at level " + std::to_string(level));
      press(2);
      game.run(1);
      std::vector<float> before;
      for (const auto& number : grow) before.push_back(number(*hero));
      for (int i = 0; i < 3; ++i) skill == 0 ? void(heroLoses(5)) : kill();
      for (std::size_t i = 0; i < grow.size(); ++i)
        EXPECT_EQ(grow[i](*hero) > before[i], level > 1) << i;
      game.run(30);
      for (std::size_t i = 0; i < grow.size(); ++i) EXPECT_NEAR(grow[i](*hero), 0, 1e-4f) << i;
    }
}

TEST_F(GrownSkills, letArrowsFromTheShadowsFollow) {
  enter(ARCHER, 2, 0);
  for (const int follow : {1, 0}) {
    press(2);
    game.run(0.5);
    EXPECT_EQ(hero->followTargetProjectilesPower, follow);
  }
}
