// What skills gain at their later levels, used with a player's input.
#include <gtest/gtest.h>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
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

// Indexed by skill slot, in the same order as the key endings in the constructor: 0 is Attack, 1
// is Power and 2 is Special.
constexpr Deed deeds[] = {Deed::Attack, Deed::Power, Deed::Special};

// A hero among dummies, with one of his skills, given by its place in the catalogue.
struct GrownHero {
  // Declared first, so it is built before the members that refer to its objects and destroyed
  // after them.
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 5}};
  Hands hands;
  Ref<Character> hero;
  Ref<PlayerController> player;
  Ref<Mob> foe, other;  // foe: the nearest one in front of him; other: beside it
  CharacterSkillHolder* holder;

  // Hero and skill are chosen through stored settings, which must be written before the scene
  // loads. For slot 2 the skill's key ends in "_spc". The level is set on the holder afterwards,
  // so it needs no stored progress.
  GrownHero(CharacterClasses who, int slot, int skill, int level = lastSkillLevel) {
    constexpr const char* names[] = {"_spd", "_str", "_spc"};
    FileBasedPrefs::SetInt("curChar", int(who));
    FileBasedPrefs::SetInt("curSkill" + std::to_string(int(who)) + names[slot], skill);
    engine::scenes::load("sandbox_heroes");
    game.run(1.2);
    hero = GameManager::localHero();
    player = hero->get<PlayerController>();
    player->LoadDefault(true);
    const auto foes = engine::findAll<Mob>();
    // The scene must hold at least two monsters, or at throws.
    foe = foes.at(0);
    other = foes.at(1);
    // Close enough to the first for a test to see whether an effect reaches both.
    other->object().position(engine::Vec2(foe->object().position()) + engine::Vec2(0, 0.8f));
    hero->HP = hero->hpMax = 1000;
    hero->ST = hero->stMax = 500;
    hero->st_reg = 0;
    hands.aim(hero->object().position(), foe->object().position());
    holder = player->GetSkill(SkillType(slot));
    holder->lvl = level;
  }
  ~GrownHero() { EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0) << name(); }

  std::string name() const {
    return holder->skill->name + " at level " + std::to_string(holder->lvl);
  }
  // Returns right after the release without running the game, so the caller must run it before the
  // release can show any effect.
  void press(int slot, double seconds = 0.05) {
    hands.hold(deeds[slot], true);
    game.run(seconds);
    hands.hold(deeds[slot], false);
  }
  // Returns the health lost by a blow from the nearest one.
  float loses(float damage) {
    const float before = hero->HP;
    // The damage is dealt at once and no time passes. What the hit sets off later, such as a stun,
    // needs a run of the game.
    hero->SetDamage(damage, {.critical = -100, .source = foe->ctrl});
    return before - hero->HP;
  }
  void kill() {
    const auto rat = engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"),
                                   engine::Place{engine::Vec2(foe->object().position())});
    game.run(0.1);
    // Names the hero's controller as the source, so that the kill is credited to him.
    rat->get<Creature>()->SetDamage(1e6f, {.source = player});
  }
};

}  // namespace

// Each row lists parameters that must be above 0 while the button is held, and exactly 0 seven
// seconds after its release. The second check catches a bonus that is added but not taken away.
// Each row gets a new hero, so no bonus carries over.
TEST(GrownSkills, giveTheirUserWhatTheyPromise) {
  const struct {
    CharacterClasses who;
    int slot, skill;
    std::vector<PerkEffectTypes> gives;
  } cases[] = {
      {WARRIOR, 2, 0, {stats_blockShieldMagicDmg, stats_blockShieldElemDmg}},
      {WARRIOR, 2, 1, {stats_blockShieldMaxPrice, stats_MirrorDamage}},
      {WARRIOR, 2, 2, {stats_blockShieldPriceReducePercent}},
      {ARCHER,
       2,
       1,
       {stats_arrowDuplicateChance, stats_arrowThrowChance, stats_arrowRicochetChance}},
      {WIZARD, 0, 0, {stats_DmgPercent_ElementalALL, items_ReduceMpDmgType_ElementalALL}},
      {WIZARD, 0, 1, {stats_DmgPercent_ElementalALL, items_ReduceMpDmgType_ElementalALL}},
      {WIZARD, 0, 2, {stats_DmgPercent_MagicALL, items_ReduceMpDmgType_MagicALL}},
      {WIZARD, 2, 0, {stats_DefElem_IgnoreDmgPercent, stats_getDamageReduceMP}},
      {BERSERKER, 1, 0, {stats_DefPhys_IgnoreDmgPercent}},
      {NECROM, 0, 1, {stats_DefMagic_IgnoreDmgPercent}},
  };
  for (const auto& [who, slot, skill, gives] : cases) {
    GrownHero one(who, slot, skill);
    SCOPED_TRACE(one.name());
    one.hands.hold(deeds[slot], true);
    one.game.run(1.2);
    for (const PerkEffectTypes type : gives)
      EXPECT_GT(one.hero->GetPassiveParam(type), 0) << engine::enumName(type);
    one.hands.hold(deeds[slot], false);
    one.game.run(7);
    for (const PerkEffectTypes type : gives)
      EXPECT_EQ(one.hero->GetPassiveParam(type), 0) << engine::enumName(type);
  }
}

// A blow 0.2 seconds after the shield goes up must cost nothing and bring an answer. Each check
// holds both ways: guard 0 hurts both foes, guard 1 stuns the attacker, guard 2 puts HunterSign on
// him, and none does the work of another.
TEST(GrownSkills, answerAHitThatTheShieldMeetsInTime) {
  for (const int guard : {0, 1, 2}) {
    GrownHero one(WARRIOR, 2, guard);
    SCOPED_TRACE(one.name());
    const float foes = one.foe->HP, others = one.other->HP;
    one.hands.hold(Deed::Special, true);
    one.game.run(0.2);
    EXPECT_EQ(one.loses(40), 0);
    one.game.run(0.1);
    EXPECT_EQ(one.foe->HP < foes && one.other->HP < others, guard == 0);
    EXPECT_EQ(one.foe->BuffsContainsType(DebuffTypes::Stun), guard == 1);
    EXPECT_EQ(one.foe->BuffsContainsType(DebuffTypes::HunterSign), guard == 2);
    // The shield has now been up for 0.2 + 0.1 + 0.6 = 0.9 seconds, too long for the full
    // protection of a timely block.
    one.game.run(0.6);
    EXPECT_GT(one.loses(400), 0) << "too late: only the shield helps";
  }
}

// Uses the same delay of 0.2 seconds at which the last level lets nothing through. At level 1 some
// of the blow must get past, and the bonus against magic must be missing.
TEST(GrownSkills, areNotGrownYetAtTheirFirstLevel) {
  GrownHero one(WARRIOR, 2, 0, 1);
  one.hands.hold(Deed::Special, true);
  one.game.run(0.2);
  EXPECT_GT(one.loses(400), 0);
  EXPECT_EQ(one.hero->GetPassiveParam(stats_blockShieldMagicDmg), 0);
}

TEST(GrownSkills, payBlockedHitsBackWhenTheShieldSinks) {
  for (const bool bursts : {false, true}) {
    GrownHero one(WARRIOR, 2, bursts ? 1 : 2);
    one.hands.hold(Deed::Special, true);
    one.game.run(0.8);
    // All four blows fall at the same moment, because loses does not advance the game.
    for (int i = 0; i < 4; ++i) one.loses(20);
    const float before = one.foe->HP;
    // Nothing may be paid back while the shield is still up; the buff must come with the release.
    EXPECT_FALSE(one.hero->BuffsGet(BuffTypes::damageMod));
    one.hands.hold(Deed::Special, false);
    one.game.run(0.3);
    const Ref<Buff> anger = one.hero->BuffsGet(BuffTypes::damageMod);
    ASSERT_TRUE(anger);
    // Four blocked blows give 5 + 6 = 11.
    EXPECT_EQ(anger->value(), 5 + 3 * 2);
    // Only skill 1 also hurts the foe on release; with skill 2 his health must stay as it was.
    EXPECT_EQ(one.foe->HP < before, bursts);
  }
}

// Each function reads one number that must rise during fury. It is compared with a reading taken
// one second after the start, so what the skill gives at once does not count as growth.
TEST(GrownSkills, letFuryGrowInMoreWaysThanOne) {
  const struct {
    int skill;
    std::vector<std::function<float(const Character&)>> grow;
  } cases[] = {
      {0, {[](const Character& man) { return float(man.fightSpeedMod); }}},
      {1,
       {[](const Character& man) { return float(man.GetPassiveParam(stats_dodgeChance)); },
        [](const Character& man) { return man.attackDistanceMod; }}},
      {2,
       {[](const Character& man) { return man.hpReg_mod; },
        [](const Character& man) { return man.critChanceMod; }}},
  };
  for (const auto& [skill, grow] : cases) {
    GrownHero one(BERSERKER, 2, skill);
    SCOPED_TRACE(one.name());
    one.press(2);
    one.game.run(1);
    std::vector<float> before;
    for (const auto& number : grow) before.push_back(number(*one.hero));
    // Skill 0 is fed by hits taken and the others by kills. The cast to void gives both branches
    // the same type.
    for (int i = 0; i < 3; ++i) skill == 0 ? void(one.loses(5)) : one.kill();
    for (std::size_t i = 0; i < grow.size(); ++i) EXPECT_GT(grow[i](*one.hero), before[i]) << i;
    // After 20 seconds the fury must be over and each number back at 0, within rounding.
    one.game.run(20);
    for (std::size_t i = 0; i < grow.size(); ++i) EXPECT_NEAR(grow[i](*one.hero), 0, 1e-4f) << i;
  }
}

TEST(GrownSkills, letArrowsFromTheShadowsFollow) {
  GrownHero one(ARCHER, 2, 0);
  const auto arrowFollows = [&one] {
    // Clears arrows of earlier shots, so that the one found below comes from this press.
    for (const auto& old : engine::findAll<ArrowController>()) engine::destroy(&old->object());
    one.press(0);
    Ref<ArrowController> arrow;
    while (!(arrow = engine::findFirst<ArrowController>())) one.game.frame();
    // Read as soon as the arrow appears, since it may hit and be gone after the next second.
    const bool follows = bool(arrow->followTarget);
    one.game.run(1);
    return follows;
  };
  // The same shot is tried before the special skill, 0.5 seconds after it, and again once the
  // effect should have run out.
  EXPECT_FALSE(arrowFollows());
  one.press(2);
  one.game.run(0.5);
  EXPECT_TRUE(arrowFollows());
  one.game.run(4);
  EXPECT_FALSE(arrowFollows());
}

TEST(GrownSkills, leadAHunterBeyondFourCells) {
  GrownHero one(HUNTER, 2, 0);
  const engine::Vec2 start = one.hero->object().position();
  // The faked mouse takes screen positions, so the point 6 to the left of the hero is converted
  // through the camera.
  engine::input::fake::mouseMove(engine::CameraView::main()->toScreen(start + engine::Vec2(-6, 0)));
  one.press(2);
  one.game.run(1);
  // The cursor is 6 away, yet he must land 5 away: the skill's own reach sets the distance.
  EXPECT_NEAR((engine::Vec2(one.hero->object().position()) - start).length(), 5, 0.2f);
}

// The floor is loaded while the shield is in the air, so it cannot fly back. The sprite in his
// left hand, hidden by the throw, must be visible again on the new floor.
TEST(GrownSkills, bringAShieldBackThatFlewAsItsHeroLeft) {
  GrownHero one(WARRIOR, 1, 2);
  one.press(1);
  while (one.player->HasShieldToThrow()) one.game.frame();
  ASSERT_EQ(one.hero->LeftHandSprite->colour.a, 0);
  engine::scenes::load("floor_catacombs");
  one.game.run(0.5);
  EXPECT_EQ(one.hero->LeftHandSprite->colour.a, 1);
}
