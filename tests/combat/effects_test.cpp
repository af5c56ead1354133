// Buffs and debuffs: how they start, what they change, and that nothing remains afterwards.
#include "arena.h"
#include "creature_state.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/layers.h"
#include "engine/render/renderer.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/monsters/ai/ai_controller.h"

using engine::Ref;

class Effects : public Arena {
 protected:
  // The type of the enum picks Buff or Debuff at compile time. Only a buff takes the passive flag;
  // for a debuff it has no effect, so there a worn one is simply a debuff without an end.
  template <class Kind>
  static auto make(Kind kind, float value = 7, float time = 3, bool passive = false) {
    if constexpr (std::is_same_v<Kind, BuffTypes>) {
      const auto buff = engine::makeAsset<Buff>();
      buff->buffType = kind;
      buff->Passive = passive;
      return fill(buff, value, time);
    } else {
      const auto debuff = engine::makeAsset<Debuff>();
      debuff->debuffType = kind;
      return fill(debuff, value, time);
    }
  }
  // Sets only the full time. The time left, timeReal, is settled when a creature takes the effect,
  // after perks have had their say.
  template <class T>
  static Ref<T> fill(const Ref<T>& effect, float value, float time) {
    effect->value(value);
    effect->time(time);
    return effect;
  }

  static void give(Creature& creature, const Ref<IEffect>& effect) {
    creature.AddEffect(effect, {.pop = false});
  }
  // Takes the oldest first, and ends only if each removal shortens the list.
  static void endAll(Creature& creature) {
    while (!creature.buffsList.empty()) creature.RemoveEffect(creature.buffsList.front());
  }

  // Tries a kind alone, replaced by another effect, and beside one that an item gives.
  template <class Kind>
  void tryKind(Creature& creature, Kind kind) {
    const std::string name = engine::enumName(kind);
    // The values all differ, so undoing one effect with the value of another leaves a difference
    // that the comparison can see.
    const auto first = make(kind), second = make(kind, 20);
    const auto worn = make(kind, 11, 0, true);
    const CreatureState before = stateOf(creature);
    // The order matters: a timed effect may come before or after a worn one, and two worn ones
    // count side by side.
    const std::vector<std::vector<Ref<IEffect>>> sets = {
        {first}, {first, second}, {worn, first}, {first, worn}, {worn, make(kind, 4, 0, true)}};
    for (const auto& set : sets) {
      for (const auto& effect : set) give(creature, effect);
      endAll(creature);
      expectSame(before, stateOf(creature), name);
      // Health lost in one set must not add up over the five, as the creature has to be alive at
      // the end.
      creature.HP = creature.HP_max();
    }
    // Ending by kind takes another path than ending a listed effect, so it is compared with the
    // same first state.
    give(creature, first);
    creature.RemoveEffect(kind);
    expectSame(before, stateOf(creature), name + ", ended by kind,");
  }
};

TEST_F(Effects, leaveNoTrace) {
  // These kinds are left out, since what they give is meant to outlast them.
  const std::set<BuffTypes> stay = {BuffTypes::Lvl_mod, BuffTypes::AddInvSlots,
                                    BuffTypes::XP_valuePersent};
  Mob& mob = monster();
  mob.object().layer = engine::layers::number("Mobs");
  for (Creature* creature : {static_cast<Creature*>(&hero()), static_cast<Creature*>(&mob)}) {
    // Walking the enum tables brings a newly added kind into the test without any change here.
    for (const auto& [name, kind] : engine::enumTable<BuffTypes>().members)
      if (!stay.contains(BuffTypes(kind))) tryKind(*creature, BuffTypes(kind));
    for (const auto& [name, kind] : engine::enumTable<DebuffTypes>().members)
      tryKind(*creature, DebuffTypes(kind));
    EXPECT_TRUE(creature->alive);
  }
}

// The content check makes sure that players can get each kind.
TEST_F(Effects, everyKindOfDebuffIsInTheGame) {
  // Each kind must be either used by some debuff or listed here, but not both. So a listed kind
  // fails once a debuff uses it, and an unlisted one fails while none does.
  const std::set<DebuffTypes> doNothing = {DebuffTypes::ItemBroken, DebuffTypes::Control};
  std::set<DebuffTypes> used;
  for (const auto& debuff : engine::resources::all<Debuff>()) {
    used.insert(debuff->debuffType);
    EXPECT_GT(debuff->time(), 0) << debuff->name << " would never end";
  }
  for (const auto& [name, kind] : engine::enumTable<DebuffTypes>().members)
    EXPECT_NE(used.contains(DebuffTypes(kind)), doNothing.contains(DebuffTypes(kind))) << name;
}

TEST_F(Effects, changeWhatTheirKindSays) {
  Mob& wolf = monster();
  const float pace = wolf.ctrl->speed_modSlowly;
  give(wolf, make(DebuffTypes::Slowly, 30));
  EXPECT_FLOAT_EQ(wolf.ctrl->speed_modSlowly, 0.7f);
  give(wolf, make(DebuffTypes::Frost, 30));
  // Slowing effects add up, 1 - 0.3 - 0.3 = 0.4, rather than multiply to 0.49.
  EXPECT_FLOAT_EQ(wolf.ctrl->speed_modSlowly, 0.4f);
  wolf.RemoveEffect(DebuffTypes::Slowly);
  EXPECT_FLOAT_EQ(wolf.ctrl->speed_modSlowly, 0.7f);
  wolf.RemoveEffect(DebuffTypes::Frost);
  // Compared exactly, since a rounding error left by each effect would pile up over a long fight.
  EXPECT_EQ(wolf.ctrl->speed_modSlowly, pace);

  give(wolf, make(DebuffTypes::Stun));
  wolf.ctrl->Staing(1);  // as at the end of a blow
  // While the stun lasts, the end of a blow must not set the creature free.
  EXPECT_EQ(wolf.ctrl->staing, 0);
  wolf.RemoveEffect(DebuffTypes::Stun);
  EXPECT_EQ(wolf.ctrl->staing, 1);

  const auto tough = make(BuffTypes::ArmorDefence_Mod, 5);
  tough->armorType(c::ArmorTypes::None);
  give(wolf, tough);
  // Armour type None stands for all three kinds, so each of them gets 5.
  EXPECT_EQ(wolf.armorMod_phys + wolf.armorMod_magic + wolf.armorMod_elem, 15);

  give(wolf, make(BuffTypes::Blood, 20));
  EXPECT_EQ(wolf.HP_max(), 90);
  // Health is cut down to the lowered maximum at once.
  EXPECT_EQ(wolf.HP, 90);
  EXPECT_EQ(wolf.ST_max(), 60);

  give(wolf, make(DebuffTypes::NecroRessurection, 10));
  give(wolf, make(DebuffTypes::MonsterRessurection, 8));
  // Both marks write to the same field, so ending one has to bring back the other's 10 and not
  // zero.
  wolf.RemoveEffect(DebuffTypes::MonsterRessurection);
  EXPECT_EQ(wolf.hpDamagePerSecond_temp, 10) << "it still rises, as the other mark says";

  give(wolf, make(DebuffTypes::AntiRegen, 10));
  Character& man = hero();
  give(man, make(DebuffTypes::AntiRegen, 10));
  EXPECT_EQ(wolf.antiRegen, 10);
  // A hero feels only a fifth of what a monster does.
  EXPECT_EQ(man.antiRegen, 2);
}

TEST_F(Effects, giveTheBodyItsColoursBack) {
  Mob& goblin = monster();
  // The second part is not white, so a body that is simply reset to white fails the test.
  std::vector<engine::Colour> own = {{1, 1, 1, 1}, {0.5f, 0.7f, 0.3f, 1}};
  for (const auto& colour : own) {
    auto& part = engine::createObject("part", &goblin.object())->add<engine::Sprite>();
    part.sortingLayer = engine::SortingLayer::Mob;
    part.colour = colour;
    goblin.customBodySprites.push_back(&part);
  }
  // The first part can now be reached in two ways and must still get back its own colour, not a
  // tint.
  goblin._heroSprite = goblin.customBodySprites[0];
  assets.loop_dmg_poison = engine::createTemplate("bubbles");
  give(goblin, make(DebuffTypes::Frost));
  give(goblin, make(DebuffTypes::Poison));
  EXPECT_LT(goblin.customBodySprites[1]->colour.b, 0.1f);
  give(goblin, make(DebuffTypes::Bleeding));
  EXPECT_TRUE(goblin.tempParticleChild) << "the poison bubbles on";
  give(goblin, make(DebuffTypes::Pertification));
  EXPECT_LT(goblin.customBodySprites[0]->colour.r, 0.6f) << "it turns to stone";
  // The effects end in the order they came, so the early ones go while later ones still tint the
  // body. None of them may take such a tint for the body's own colour.
  endAll(goblin);
  for (std::size_t i = 0; i < own.size(); ++i)
    EXPECT_EQ(goblin.customBodySprites[i]->colour, own[i]) << i;
}

TEST_F(Effects, lastTheirTime) {
  Mob& idle = monster();
  Character& man = hero();
  for (Creature* creature : {static_cast<Creature*>(&idle), static_cast<Creature*>(&man)}) {
    give(*creature, make(BuffTypes::Gold_mod, 10));
    give(*creature, make(BuffTypes::XP_mod, 10, 0));
    // Same kind and both timed, so the values do not add up to 30.
    give(*creature, make(BuffTypes::Gold_mod, 20));  // replaces the first
    EXPECT_EQ(creature->buffsList.size(), 2u);
    EXPECT_EQ(creature->getGoldModEffect, 20);
  }
  // Steps both creatures by hand, 0.02 seconds at a time, so they can be compared at the same
  // moment.
  auto pass = [&](int steps) {
    for (int i = 0; i < steps; ++i) idle.UpdateBuffs(), man.UpdateBuffs();
  };
  pass(80);  // 1.6 of 3 seconds, because effects on idle monsters end twice as fast
  EXPECT_EQ(idle.getGoldModEffect, 0);
  EXPECT_EQ(man.getGoldModEffect, 20);
  pass(80);
  EXPECT_EQ(man.getGoldModEffect, 0);
  EXPECT_TRUE(man.BuffsContainsType(BuffTypes::XP_mod)) << "that one has no end";

  idle.alive = false;
  give(idle, make(BuffTypes::Gold_mod));
  give(idle, make(BuffTypes::Gold_mod, 5, 0));
  EXPECT_EQ(idle.getGoldModEffect, 5) << "the dead take only what is for good";
}

TEST_F(Effects, leaveInTheStepThatFindsTheirTimeSpent) {
  Character& man = hero();
  give(man, make(BuffTypes::XP_mod, 10, 1));
  give(man, make(BuffTypes::Gold_mod, 10, 0.01f));
  give(man, make(DebuffTypes::CantRegen, 1, 0.01f));
  give(man, make(BuffTypes::ST_reg, 1, -1, true));  // as another player's game sends item effects
  // The two short effects are spent after this step, 0.01 - 0.02, but they stay listed until the
  // next one finds them so.
  man.UpdateBuffs();
  EXPECT_EQ(man.buffsList.size(), 4u);
  man.UpdateBuffs();
  ASSERT_EQ(man.buffsList.size(), 2u);
  // 1 - 2 × 0.02 for the steps, and 0.02 more for each of the two removals, gives 0.92. The other
  // one left is the item effect, whose time of -1 means no end, as 0 does.
  EXPECT_NEAR(man.buffsList[0]->timeReal(), 0.92f, 1e-4) << "two steps, and one for each end";
}

TEST_F(Effects, endedByKindLeaveOnlyWhatItemsGive) {
  Character& man = hero();
  give(man, make(BuffTypes::HP_reg, 10, 0, true));
  give(man, make(BuffTypes::LifeAura, 3));  // added to the same sum
  give(man, make(BuffTypes::Gold_mod, 4));
  give(man, make(BuffTypes::HP_reg, 5));
  // Resets the sum to what items give: LifeAura's 3 goes along with the timed 5, and only the
  // item's 10 stays. Other sums, such as gold, are not touched.
  man.RemoveEffect(BuffTypes::HP_reg);
  EXPECT_EQ(man.hpReg_mod, 10);
  EXPECT_EQ(man.getGoldModEffect, 4);
  give(man, make(BuffTypes::HP_reg, 5));
  give(man, make(BuffTypes::HP_reg, 2, 0, true));
  EXPECT_EQ(man.hpReg_mod, 12) << "whatever comes takes the place of a timed one";
  man.RemoveEffect(BuffTypes::HP_reg);
  EXPECT_EQ(man.hpReg_mod, 10) << "of two items the last";
}

TEST_F(Effects, endedByKindAreResetEvenWhenNoneIsListed) {
  Character& man = hero();
  // The fields are set by hand and no effect is listed, so the calls below must restore the
  // neutral values themselves: -1 for the counter and 1 for the speed.
  man.maxDefence = true;
  man.canRegen = false;
  man.blockAttacksCounter = 0;
  man.ctrl->speed_modSlowly = 0.5f;
  man.RemoveEffect(BuffTypes::FullDefence);
  man.RemoveEffect(BuffTypes::ShieldGetDamage_CounterAddDmg);
  man.UseAnitdote();
  EXPECT_FALSE(man.maxDefence);
  EXPECT_EQ(man.blockAttacksCounter, -1);
  EXPECT_TRUE(man.canRegen);
  EXPECT_EQ(man.ctrl->speed_modSlowly, 1);

  // The other side of the rule: on a creature already in its neutral state, ending any kind must
  // change nothing.
  const CreatureState before = stateOf(man);
  for (const auto& [name, kind] : engine::enumTable<BuffTypes>().members)
    man.RemoveEffect(BuffTypes(kind));
  for (const auto& [name, kind] : engine::enumTable<DebuffTypes>().members)
    man.RemoveEffect(DebuffTypes(kind));
  expectSame(before, stateOf(man), "ending what never began");
}

TEST_F(Effects, announceTheirEndBeforeItComes) {
  const struct {
    const char* what;
    Creature& creature;
    bool byKind;
    std::vector<float> seen;
  } cases[] = {{"a monster's copy", monster(), false, {15}},
               {"a monster's kind", monster(), true, {}},
               {"a hero's kind: all of them", hero(), true, {15, 15}}};
  for (const auto& [what, creature, byKind, expected] : cases) {
    std::vector<float> seen;
    for (const auto& buff :
         {make(BuffTypes::Gold_mod, 10, 0, true), make(BuffTypes::Gold_mod, 5)}) {
      buff->OnRemove.add(&run,
                         [&](Ref<Creature> owner) { seen.push_back(owner->getGoldModEffect); });
      give(creature, buff);
    }
    // For a monster, ending by kind calls no listener. For a hero it calls those of both buffs,
    // even though the item's 10 still counts afterwards.
    if (byKind)
      creature.RemoveEffect(BuffTypes::Gold_mod);
    else
      creature.RemoveEffect(creature.buffsList.back());
    EXPECT_EQ(seen, expected) << what;
    EXPECT_EQ(creature.getGoldModEffect, 10) << what;
  }
}

TEST_F(Effects, meetAHerosPerks) {
  Character& man = hero();
  auto has = [&](PerkEffectTypes perk, int percent) {
    man.PassiveSkills().AddParams(perk, percent);
  };
  has(PerkEffectTypes::params_debuffs_reduceDebuffTime, 50);
  has(PerkEffectTypes::params_debuffs_reduceDebuffEffect, 20);
  give(man, make(DebuffTypes::HunterSign, 10, 4));
  // Half of the 4 seconds remain, and the value falls by a fifth, 10 to 8.
  EXPECT_FLOAT_EQ(man.buffsList.at(0)->timeReal(), 2);
  EXPECT_FLOAT_EQ(man.debuffGetDamageMod, 8);
  // The percentages add up to 100, which leaves a time of 0. Elsewhere 0 means without end, so the
  // debuff has to be refused instead of kept.
  has(PerkEffectTypes::params_debuffs_reduceDebuffTime, 50);
  give(man, make(DebuffTypes::Slowly));
  EXPECT_FALSE(man.BuffsContainsType(DebuffTypes::Slowly)) << "no time left is not for ever";
  has(PerkEffectTypes::params_debuffs_ignoreDebuff, 100);
  // This debuff has no end to begin with, so it is refused by the perk that ignores debuffs and
  // not for want of time.
  give(man, make(DebuffTypes::CantRegen, 1, 0));
  EXPECT_FALSE(man.BuffsContainsType(DebuffTypes::CantRegen));
}

TEST_F(Effects, growWithBlowsAndKills) {
  Mob& bear = monster();
  const auto rage = make(BuffTypes::Rage, 10, 60);
  // The effect named here is the one that carries the growing damage.
  rage->_customSO = make(BuffTypes::damageModRage);
  give(bear, rage);
  for (int i = 0; i < 20; ++i) bear.OnDamageEvent();
  EXPECT_NEAR(bear.damageMod, 1.6f, 1e-4) << "16 steps of a tenth";
  endAll(bear);
  // With rage gone, a further blow must not start the growth again.
  bear.OnDamageEvent();
  EXPECT_NEAR(bear.damageMod, 0, 1e-4);
}

TEST_F(Effects, ofStatusComeWhenTheirMeterIsFull) {
  Mob& rat = monster();
  assets.eff_d_damagePoison = make(DebuffTypes::Poison, 0, 5);
  assets.eff_d_damageBleeding = make(DebuffTypes::Bleeding, 2, 5);
  run.curDungLvl = 10;

  const auto own = make(DebuffTypes::Poison, 4);
  // A strong enough hit sets the tier by itself. The hit's own poison only raises a lower one: 6
  // alone gives 2, with a poison of 4 it gives 4, while 30 stays at 5.
  const struct {
    float value;
    Ref<Debuff> poison;
    float tier;
  } tiers[] = {{30, {}, 5}, {6, {}, 2}, {1, {}, 1}, {6, own, 4}, {30, own, 5}};
  for (const auto& [value, poison, tier] : tiers)
    EXPECT_FLOAT_EQ(rat.ResolvePoisonStrengthTier(value, 1, poison), tier) << value;

  EXPECT_FALSE(rat.AddPoison(6));
  // Only part of the 6 reaches the meter. The loop after this stops with a failure if the meter
  // fills without a poisoning, so it cannot run for ever.
  EXPECT_FLOAT_EQ(rat.pois, 2.1f);
  while (!rat.AddPoison(6)) ASSERT_LT(rat.pois, rat.PoisonMaxFull());
  EXPECT_FLOAT_EQ(rat.debuffDamagePoison, 22);
  EXPECT_FALSE(rat.AddPoison(100)) << "one poisoning at a time";

  rat.BleedMax = 20;
  EXPECT_TRUE(rat.AddBleed(20));
  // A full meter empties and raises its own limit, from 20 to 29, so the next bleeding takes more.
  EXPECT_FLOAT_EQ(rat.BleedMax, 29);
  EXPECT_FLOAT_EQ(rat.bleed, 0);
  // The first blow takes 15 × 1.35 = 20.25 and leaves 79.75. Another 15 percent of that, 11.96,
  // leaves 67.79.
  EXPECT_NEAR(rat.HP, 67.79f, 0.01f) << "15 % of the maximum by surprise, then 15 % of the rest";
  rat.mobClass = MobClassess::undead;
  endAll(rat);
  EXPECT_FALSE(rat.AddBleed(1000)) << "bones do not bleed";

  Mob& statue = monster({}, 300);
  assets.eff_d_damagePertification = make(DebuffTypes::Pertification);
  EXPECT_FALSE(statue.AddPetrification(7));
  // The 7 before was not enough, and one more fills the meter. Turning to stone then costs 100 of
  // the 300 health and most of the speed.
  EXPECT_TRUE(statue.AddPetrification(1));
  EXPECT_FLOAT_EQ(statue.ctrl->speed_modSlowly, 0.15f);
  EXPECT_NEAR(statue.HP, 200, 0.01f);
}

TEST_F(Effects, ofFireEndInWaterAndWithARoll) {
  assets.eff_d_damageFire = make(DebuffTypes::JustDamage_Fire);
  assets.eff_d_damageFireLongEffect = make(DebuffTypes::FireEffect);
  auto burning = [&] {
    Mob& victim = monster();
    victim.customBodySprites = {&victim.object().add<engine::Sprite>()};
    // A target, here the victim itself, keeps the monster from being idle, as effects on idle ones
    // run out twice as fast.
    victim.object().get<AIController>()->followTarget = &victim.object();
    victim.AddFireEffect(3, 5);
    EXPECT_TRUE(victim.BuffsContainsType(DebuffTypes::FireEffect));
    return Ref<Mob>(&victim);
  };
  const auto burnt = burning(), wet = burning(), rolled = burning();
  // Too short for the first burn, so full health at the end shows that water and the roll came in
  // time.
  frames(10);
  wet->currentFloorType = FloorSurfaceTypes::Water;
  rolled->ReduceFireTimer();
  rolled->ReduceFireTimer();
  // The roll only shortens the time left. The effect goes in the update that finds it spent.
  rolled->UpdateBuffs();
  frames(250);
  // 3 points a second for 5 seconds.
  EXPECT_EQ(burnt->HP, 85);
  EXPECT_EQ(wet->HP, 100);
  EXPECT_EQ(rolled->HP, 100);
  for (const auto& one : {burnt, wet, rolled})
    EXPECT_FALSE(one->BuffsContainsType(DebuffTypes::FireEffect));
}

TEST_F(Effects, ofTheGroundHitOneAfterTheOtherAndRestInAPause) {
  Mob &caster = monster({9, 0}), &first = monster(), &second = monster({0.7f, 0}),
      &spared = monster({0, 0.7f});
  spared.faction = c::Factions::Human;
  caster.ctrl->targets = engine::LayerMask::all();
  // Adds up comparisons, each 0 or 1, so the result is the number of creatures hurt. It never
  // reaches 3, because the zone spares humans.
  const auto hurt = [&] { return (first.HP < 100) + (second.HP < 100) + (spared.HP < 100); };
  frames(1);
  // The wait between two victims runs on game time. With the scale at 0 the first is still hit,
  // but the second has to wait until time goes on.
  engine::time::scale(0);
  caster.start(caster.CoroutineDamageZone({}, 10, 2, 0, c::Factions::Human));
  frames(5);
  EXPECT_EQ(hurt(), 1);
  engine::time::scale(1);
  frames(5);
  EXPECT_EQ(hurt(), 2);
}

TEST_F(Effects, thatActAtOnceAreNotKept) {
  Character& man = hero();
  man.HP = 30;
  man.healthEffectsMod = 25;
  give(man, make(BuffTypes::HP_add, 40));
  // 40 grows by 25 percent to 50, on top of the 30.
  EXPECT_FLOAT_EQ(man.HP, 80);
  give(man, make(DebuffTypes::HunterSign, 10, 3));
  give(man, make(BuffTypes::ReduceDebuffsTime_Instantly, 5));
  // 3 - 5 stops at 0. The debuff is still first in the list, so the instant heal was not kept.
  EXPECT_EQ(man.buffsList.at(0)->timeReal(), 0);
  give(man, make(BuffTypes::Antidot));
  EXPECT_TRUE(man.buffsList.empty());
  man.HP = man.ST = 1;
  give(man, make(BuffTypes::HealMe, 0));
  EXPECT_EQ(man.HP, man.HP_max());
  EXPECT_EQ(man.ST, man.ST_max());
  man.HP = 10.25f;
  give(man, make(BuffTypes::HealMe, 0));
  // 89.75 points are missing, and only the whole 89 are given.
  EXPECT_EQ(man.HP, 99.25f) << "a hero gets whole points";
  man.HP = 1;
  man.canRegen = false;
  give(man, make(BuffTypes::HealMe, 0));
  EXPECT_EQ(man.HP, 1) << "no more than any other heal";
}

TEST_F(Effects, ofFireAtOnceSometimesSetTheVictimAlight) {
  assets.eff_d_damageFireLongEffect = make(DebuffTypes::FireEffect);
  int burning = 0;
  for (int i = 0; i < 200; ++i) {
    Mob& victim = monster();
    victim.customBodySprites = {&victim.object().add<engine::Sprite>()};
    give(victim, make(DebuffTypes::JustDamage_Fire, 4));
    burning += victim.BuffsContainsType(DebuffTypes::FireEffect);
  }
  // About three in ten victims should burn. Over 200 tries chance moves the count by some 6.5, so
  // a margin of 20 rarely fails without cause.
  EXPECT_NEAR(burning, 60, 20);
}

TEST_F(Effects, ofWeaponsDependOnTheVictim) {
  const struct {
    WeaponEffects effect;
    MobClassess kind;
    MobPriority rank;
    float health, factor;
  } cases[] = {
      {WeaponEffects::damageMod_Undead, MobClassess::undead, MobPriority::normal, 50, 1.25},
      {WeaponEffects::damageMod_Undead, MobClassess::animal, MobPriority::normal, 50, 1},
      {WeaponEffects::firstPunch, MobClassess::animal, MobPriority::normal, 100, 1.25},
      {WeaponEffects::firstPunch, MobClassess::animal, MobPriority::normal, 99.9f, 1},
      {WeaponEffects::bossKilling, MobClassess::animal, MobPriority::boss, 50, 1.25},
      {WeaponEffects::hunter, MobClassess::animal, MobPriority::boss, 50, 1}};
  for (const auto& [kind, victimKind, rank, health, factor] : cases) {
    Mob& victim = monster();
    victim.mobClass = victimKind;
    victim.mobPriority = rank;
    victim.HP = health;
    const auto effect = engine::makeAsset<ItemEffectWeapon>();
    effect->effect = kind;
    effect->customLvlValues = {25, 50};
    Hit hit;
    hit.damage = 10;
    hit.effects = {effect};
    // Belongs to the effect at the same position above and picks the first entry, 25, from
    // customLvlValues.
    hit.effectLevels = {0};
    // Changes the damage inside the hit. Only the first 25 percent counts where the condition
    // holds: full health means all of it, as 99.9 no longer does.
    victim.UseWeaponEffects(hit);
    EXPECT_FLOAT_EQ(float(hit.damage), 10 * factor) << engine::enumName(kind);
  }
}

TEST_F(Effects, ofArmourDependOnTheAttacker) {
  const struct {
    ArmorEffect effect;
    int value;  // 0: items have no level
    float left, thrownBack;
  } cases[] = {{ArmorEffect::defence_undead, 0, 18, 0},
               {ArmorEffect::defence_undead, 120, 2, 0},
               {ArmorEffect::defence_demons, 50, 20, 0},
               {ArmorEffect::mirror, 0, 20, 20},
               {ArmorEffect::mirror, 25, 20, 5}};
  for (const auto& [kind, value, left, thrownBack] : cases) {
    Character& man = hero();
    Mob& skeleton = monster({1, 0});
    skeleton.mobClass = MobClassess::undead;
    const auto effect = engine::makeAsset<ItemEffectArmor>();
    effect->effect = kind;
    effect->customLvlValues = {value};
    man.Body = engine::makeAsset<SO_ItemBody>();
    man.Body->effects = {effect};
    // Without this entry the list of values is not used and the effect falls back on its own
    // default: 10 percent less from the undead, or all of the damage for the mirror.
    if (value != 0) man.Body->effectsLvl[effect] = 0;
    // Defence stops at 90 percent, so 120 still lets 2 of 20 through. The mirror does not protect
    // the wearer: he loses the full 20, and with a value of 25 the attacker gets 5.
    EXPECT_NEAR(taken(man, 20, plain(skeleton.ctrl)), left, 0.01f)
        << engine::enumName(kind) << value;
    EXPECT_NEAR(100 - skeleton.HP, thrownBack, 0.01f) << engine::enumName(kind) << value;
  }
}
