/*
 * Checks the special attacks and states of monsters: breath, fire, charges, spells, summoning,
 * sleep, armour and control by a hero. A test places heroes and monsters, waits for an ability or
 * triggers it directly, and then looks at health, buffs, positions or targets. Monsters either act
 * by themselves or are held as puppets whose AI is off. Time is advanced by hand, so the waits are
 * part of what is tested: many checks sit just before and just after a moment when something must
 * end. Loops that build a new scene for each case clear it away first, so that leftovers can't
 * disturb the next one.
 */
#include <filesystem>

#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "game/camp/people/npc.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/heroes/character.h"
#include "game/items/item.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/saveable.h"
#include "game/monsters/wind_up.h"
#include "tests/monsters/den.h"

using engine::Ref;
using engine::Vec2;

namespace {

class Specials : public Den {
 protected:
  // Runs frames of 0.02 s until the condition holds or the time is up, so within(1, ...) takes
  // about 50 frames at most. The condition is asked before each frame and once more for the
  // result. It may therefore have side effects, such as moving a hero, but must bear being called
  // again after it was true.
  bool within(double seconds, const std::function<bool()>& isThere) {
    for (int i = 0; i < seconds / 0.02 && !isThere(); ++i) game.frame();
    return isThere();
  }

  // A monster that has started, and now only does what the test tells it.
  Ref<AIController> puppet(const char* name, Vec2 at) {
    const auto ai = monster(name, at);
    // Switched off before the first frames run, so that the monster starts up without choosing an
    // action of its own.
    ai->_enableAI = false;
    pass(0.06);
    return ai;
  }

  static Ref<Debuff> slowness() {
    return engine::resources::find<Debuff>("eff_d_onAttack_slowdown");
  }
  static Vec2 placeOf(const engine::Component& one) { return one.object().position(); }
};

}  // namespace

TEST_F(Specials, hurtOnlyWithinTheGroundThatTheyShowedBefore) {
  const struct {
    const char* name;
    float warning, latest;  // seconds: shortest time before any harm, longest until it then comes
  } cases[] = {{"DemonDog", 0.45f, 0.3f},
               {"BugFire", 0.5f, 5},
               {"SkeletonBeast", 0.9f, 0.8f},
               {"GolemStone", 0.8f, 0.2f}};
  for (const auto& [name, warning, latest] : cases)
    for (const bool leaves : {false, true}) {
      SCOPED_TRACE(std::string(name) + (leaves ? ", he leaves" : ", he stays"));
      Creature& prey = hero({10, 10});
      const auto ai = monster(name, {5.5f, 10});
      const WindUp& windUp = *ai->get<WindUp>();
      ASSERT_TRUE(within(20, [&] { return windUp.showsArea(); }));
      // Harm is counted from the moment the area shows; whatever happened earlier is wiped out.
      prey.HP = 1000;
      pass(warning);
      EXPECT_EQ(prey.HP, 1000);
      // The condition also moves the hero if he is to leave. He is then watched for a full second,
      // while a hero who stays must be hurt before the latest time.
      within(leaves ? 1 : latest, [&] {
        if (const WindUp::Circle area = windUp.area(); leaves && windUp.showsArea()) {
          // Steps sideways from the monster's direction, to 0.35 outside the nearest circle: with
          // a radius of 1 he stands 1.35 from its centre. It is repeated before each frame, so he
          // stays outside even if the area moves.
          const Vec2 aside = ai->object().forward().turned(90) * (area.radius + 0.35f);
          prey.object().position(area.nearestCentre(placeOf(prey)) + aside);
        }
        return prey.HP < 1000;
      });
      EXPECT_EQ(prey.HP == 1000, leaves);
      destroy(Ref(&ai->object()));
      destroy(Ref(&prey.object()));
      pass(0.1);
    }
}

TEST_F(Specials, dealTheirShareOfTheMonstersDamage) {
  const struct {
    const char* name;
    float first;  // damage of the first hit, if the monster's damage is 400
    void (*strike)(AIController&);
  } cases[] = {{"DemonDog", 80,
                [](AIController& ai) {
                  ai.CA_damagePercent = 20;
                  ai.UseContinusAttack(0, 1);
                }},
               {"BugFire", 50, [](AIController& ai) { ai.start(ai.AreaFireCoroutine()); }},
               {"GolemStone", 200,
                [](AIController& ai) {
                  // A fraction, unlike CA_damagePercent above: 0.5 of 400 gives 200 here, while 20
                  // there means 20 % and gives 80.
                  ai.get<AI_ShakeScene>()->_damagePercent = 0.5f;
                  ai.InvokeAiComponent(BEHAVIORS_INVOKABLE::SHAKE_AND_DUST);
                }},
               {"SkeletonBeast", 120, [](AIController& ai) {
                  // Damage of a charge is an absolute number. The expected 120 isn't scaled by the
                  // attack damage of 400.
                  ai.RA_collisionDamage = 120;
                  ai._enableAI = true;
                  ai.RunAttackEvent();
                }}};
  for (const auto& [name, first, strike] : cases) {
    Creature& prey = hero({11.2f, 10});
    prey.object().angle(180);  // facing the monster, because hits from behind do more damage
    const auto ai = puppet(name, {10, 10});
    // With its AI off, the puppet is given its target by hand.
    ai->_target = &prey.object();
    ai->_creature->attackDamage = 400;
    strike(*ai);
    // Stops at the first loss of health. Breath and fire strike repeatedly, so a later reading
    // would add up several hits.
    within(2, [&] { return prey.HP < 1000; });
    EXPECT_NEAR(1000 - prey.HP, first, 1) << name;
    destroy(Ref(&ai->object()));
    destroy(Ref(&prey.object()));
    pass(0.1);
  }
}

TEST_F(Specials, anAdderPoisonsAlone) {
  assets.eff_d_damagePoison = engine::resources::find<Debuff>("eff_d_damagePoison");
  const auto model = engine::resources::find<engine::SceneObject>("CharacterWarrior");
  const auto warrior = engine::spawn(model, {{10, 10}})->get<Character>();
  run.Player_Add(warrior);
  pass(0.1);
  // Enough health to outlast up to 30 seconds of fighting, since the poison may come late.
  warrior->HP = warrior->hpMax = 5000;
  monster("LairSnake", {11, 10}, 180);
  EXPECT_TRUE(within(30, [&] { return warrior->BuffsContainsType(DebuffTypes::Poison); }));
}

TEST_F(Specials, pushTheirPreyAwayIfTheBestiarySaysSo) {
  int pushers = 0;
  for (const auto& file : std::filesystem::directory_iterator("content/Mobs")) {
    const std::string name = "Mobs/" + file.path().stem().string();
    const auto mind = engine::resources::find<engine::SceneObject>(name)->get<AIController>();
    // Models without a mind or without the push are skipped. The list comes from the content
    // folder, so a new monster with PUSH_ATTACK is tested without a change here.
    if (!mind || std::ranges::count(mind->behaviorsList, BEHAVIORS::PUSH_ATTACK) == 0) continue;
    ++pushers;
    Creature& prey = hero({11, 10});
    prey.ctrl = &prey.object().add<Controller>();
    monster(name.c_str(), {10, 10});
    ASSERT_TRUE(within(20, [&] { return prey.HP < 1000; })) << name;
    // Taken as soon as the first hit lands, so that the distance covers the half second after it
    // and not the approach.
    const Vec2 before = placeOf(prey);
    pass(0.5);
    EXPECT_GT(distance(before, placeOf(prey)), 0.4f) << name;
    sweep();
  }
  // Without this, a folder in which no monster has the behaviour would pass with nothing tested.
  EXPECT_GT(pushers, 0);
}

TEST_F(Specials, aChargeStrikesEachOfThoseBesideItOnce) {
  for (const float gap : {0.f, 0.08f}) {
    const auto beast = puppet("SkeletonBeast", {10, 10});
    // The distance follows from the body's own radius, so the heroes stand beside the beast, 35
    // degrees to either side of its direction, whatever its size. The second round places them
    // 0.08 farther out.
    const float reach = beast->GetStuckBodyRadius() + 0.28f + gap;
    const Creature &first = hero(Vec2{10, 10} + Vec2::fromAngle(35) * reach),
                   &second = hero(Vec2{10, 10} + Vec2::fromAngle(-35) * reach);
    pass(0.1);
    beast->_enableAI = true;
    beast->RA_collisionDamage = 120;
    // Two charges in a row, with the loss added up: 120 after the first and 240 after the second.
    // A double hit in one charge would give 240 too early, and a victim remembered from the first
    // charge would stay at 120.
    for (const float lost : {120.f, 240.f}) {
      beast->RunAttackEvent();
      ASSERT_TRUE(within(10, [&] { return !beast->runAttack; }));
      EXPECT_NEAR(1000 - first.HP, lost, 1) << gap;
      EXPECT_NEAR(1000 - second.HP, lost, 1) << gap;
    }
    sweep();
  }
}

TEST_F(Specials, breathStrikesInStepsUntilItIsCalledOff) {
  Creature& prey = hero({11.5f, 10});
  const auto hound = puppet("DemonDog", {10, 10});
  hound->_target = &prey.object();
  hound->useSkillCD = 10;
  hound->CA_damageType = c::DamageTypes::_none;
  hound->CA_Debuffs = {slowness()};
  int steps = 0;
  prey.OnDamageEvent.add(&prey, std::function([&] { ++steps; }));
  hound->UseContinusAttack(10, 1);
  // A call while the attack runs ends it, whatever its arguments, so this pair leaves nothing
  // running.
  hound->UseContinusAttack(0, 3);
  EXPECT_FALSE(hound->continusAttack);

  hound->UseContinusAttack(0, 2);
  pass(1.2);
  // Four strikes fall within 1.2 seconds, yet the debuff that comes with them is on the list once.
  EXPECT_EQ(steps, 4);
  EXPECT_EQ(prey.buffsList.size(), 1u);
  // Calls the breath off. During the next second no strike may follow, the effect has to be
  // hidden, and turning speed and staing must be at the values that let the hound move on.
  hound->UseContinusAttack(180, 99);
  pass(1);
  EXPECT_EQ(steps, 4);
  EXPECT_FALSE(hound->CA_effectGO->isActive());
  EXPECT_EQ(hound->speed_rotate, 12);
  EXPECT_EQ(hound->staing, 1);

  hound->UseContinusAttack(0, 2);
  // No frame runs in this loop, so the attack can't end by its time, only through a hit. A hit
  // interrupts it by chance, hence up to 40 tries, with the health refilled so that the hound
  // survives them.
  for (int hits = 0; hits < 40 && hound->continusAttack; ++hits) {
    hound->_creature->HP = 1000;
    hound->_creature->SetDamage(1);
  }
  EXPECT_FALSE(hound->continusAttack);  // each hit may interrupt the attack
}

TEST_F(Specials, fireCostsHealthAndSparesDemons) {
  const auto beetle = puppet("BugFire", {10, 10});
  const auto demon = puppet("DemonDog", {11, 10}), troll = puppet("Troll", {9, 10});
  // Lets the fire hurt other monsters too. Otherwise the troll would not burn, and the demon's
  // full health would prove nothing.
  beetle->explorateAll = true;
  Creature& own = *beetle->_creature;
  own.HP = 5.5f;
  int burns = 0;
  troll->_creature->OnDamageEvent.add(&own, std::function([&] { ++burns; }));
  beetle->start(beetle->AreaFireCoroutine());
  pass(1.1);
  EXPECT_FALSE(beetle->fireEffect || beetle->childParticleFire->isActive());
  // The fire has cost the beetle 1.5 of its 5.5 health.
  EXPECT_NEAR(own.HP, 4, 0.01f);
  EXPECT_GE(burns, 2);  // more if it has caught fire
  EXPECT_EQ(demon->_creature->HP, demon->_creature->HP_max());
}

TEST_F(Specials, aBurningBeetleAnswersShots) {
  const auto beetle = puppet("BugFire", {10, 10});
  const auto shots = [] { return engine::findAll<ArrowController>().size(); };
  ArrowController& shot =
      *engine::spawn(engine::resources::find<engine::SceneObject>("Arrow"), {{8, 10}})
           ->get<ArrowController>();
  shot.dir = {1, 0};
  // The same beetle is hit first without and then with its fire burning.
  for (const bool burns : {false, true}) {
    if (burns) beetle->start(beetle->AreaFireCoroutine());
    const auto before = shots();
    // The hit is dealt directly and names the arrow as its source. No frame runs between the two
    // counts, so the answering arrow must exist as soon as SetDamage() returns.
    beetle->_creature->SetDamage(1, {.arrowSource = &shot});
    EXPECT_EQ(shots() - before, burns ? 1u : 0u);
  }
}

TEST_F(Specials, aChargeEndsAtAWallOrWithItsTimeOrItsWindUp) {
  wall({9, 4}, {1, 2});
  const auto crasher = monster("SkeletonBeast", {5, 4}), runner = monster("SkeletonBeast", {5, 10}),
             stunned = monster("SkeletonBeast", {5, 16});
  pass(0.1);
  for (const auto& ai : {crasher, runner, stunned}) {
    // Keeps the three from walking, so that what moves them is the charge. Their lanes are 6
    // apart, and the wall stands in the first one.
    ai->RemoveBehavior(BEHAVIORS::WALKABLE);
    ai->b_walkable = false;
    ai->RunAttack();
  }
  pass(0.5);
  // The centre nearest to a point far to the right is the far end of the announced path. It is
  // read during the wind-up, before the beast has moved.
  const Vec2 end = runner->get<WindUp>()->area().nearestCentre({99, 10});
  // No stun is given here; leaving the wind-up animation cuts the attack short in the same way.
  // The charge may then not begin, and runAttack must still be cleared in time, or the beast would
  // stay stuck in its attack.
  stunned->anim->play("Idle");
  ASSERT_TRUE(within(2, [&] { return !runner->runAttack; }));
  EXPECT_NEAR(placeOf(*runner).x, end.x, 0.4f);
  EXPECT_FALSE(runner->_creature->BuffsContainsType(DebuffTypes::Stun));
  // The wall stuns the one that runs into it, while the one that reached the end of its path is
  // free at once.
  EXPECT_TRUE(crasher->_creature->BuffsContainsType(DebuffTypes::Stun));
  pass(0.4);
  EXPECT_FALSE(stunned->runAttack);
}

TEST_F(Specials, aStunBreaksThemOffAndTheMonsterFightsOn) {
  const struct {
    const char* what;
    const char* name;
    float before;  // seconds until the stun
    void (*begin)(AIController&);
  } cases[] = {{"breath", "DemonDog", 0.7f,
                [](AIController& ai) {
                  // A monster with its AI on may have begun by itself, and a second call would end
                  // the breath instead of starting it.
                  if (!ai.continusAttack) ai.UseContinusAttack(0, 1);
                  ai.curUseSkillTime = 99;  // won't end before the stun
                }},
               {"fire", "BugFire", 0.7f,
                [](AIController& ai) { ai.areaFire = ai.start(ai.AreaFireCoroutine()); }},
               {"wind-up", "SkeletonBeast", 0.2f, [](AIController& ai) { ai.RunAttack(); }},
               {"charge", "SkeletonBeast", 0.1f, [](AIController& ai) { ai.RunAttackEvent(); }}};
  const auto stun = engine::makeAsset<Debuff>();
  stun->debuffType = DebuffTypes::Stun;
  stun->time(5);
  for (const auto& [what, name, before, begin] : cases) {
    SCOPED_TRACE(what);
    Creature& prey = hero({12, 10});
    const auto ai = monster(name, {10.5f, 10});
    pass(0.1);
    ai->_target = &prey.object();
    ai->_creature->HP = ai->_creature->hpMax = 500;
    begin(*ai);
    pass(before);
    // Makes sure that the attack is under way; otherwise the stun would have nothing to break off.
    EXPECT_TRUE(ai->continusAttack || ai->fireEffect || ai->runAttack);
    ai->_creature->AddEffect(stun);
    const Vec2 place = placeOf(*ai);
    // Harm done before the stun doesn't count.
    prey.HP = 1000;
    // 110 steps of 0.02 are 2.2 seconds, well within the stun of 5. A stagger every 0.4 seconds
    // must not give the monster its movement back, so staing is checked after each step.
    for (int step = 0; step < 110; ++step) {
      if (step % 20 == 0) ai->_creature->GetDamageState();  // staggers the monster
      pass(0.02);
      ASSERT_EQ(ai->staing, 0) << ai->anim->state();
    }
    EXPECT_EQ(prey.HP, 1000);
    EXPECT_LT(distance(placeOf(*ai), place), 0.1f);
    EXPECT_FALSE(ai->continusAttack || ai->fireEffect || ai->runAttack);
    // The remaining stun runs out in this time, and the monster must then find its way back into
    // the fight.
    EXPECT_TRUE(within(20, [&] { return prey.HP < 1000; }));
    destroy(Ref(&ai->object()));
    destroy(Ref(&prey.object()));
    pass(0.1);
  }
}

TEST_F(Specials, aLichRaisesHoundsThatBringNothingAndFallWithIt) {
  hero({13, 10});
  const auto lich = monster("SkeletonLich", {9, 10});
  pass(0.02);
  // Set after the first frame, and odd on purpose of the check below: the hounds get level 3,
  // which fits half of 7 rounded down.
  lich->_creature->lvl = 7;
  ASSERT_TRUE(within(8, [&] { return lich->spawnList.size() == 2; }));
  const Ref<Mob> hound = lich->spawnList[0]->get<Mob>();
  EXPECT_EQ(hound->XP_price + hound->mobPrice + hound->maxLoot, 0);
  EXPECT_FALSE(hound->get<SavingObject>()->active);
  EXPECT_EQ(hound->lvl, 3);
  // The two hounds are left out of the run's count and list; the lich is the one entry in both.
  EXPECT_EQ(run.mobsCount, 1);
  EXPECT_EQ(run.mobsAI.size(), 1u);
  // The stun must wear off within the two seconds, and the hound must by then have come near the
  // hero, who is 4 away from the lich.
  hound->AddEffect(hound->stuning);
  pass(2);
  EXPECT_FALSE(hound->BuffsContainsType(DebuffTypes::Stun));
  EXPECT_LT(distance(placeOf(*hound), Vec2{13, 10}), 2.5f);
  lich->_creature->SetDamage(9999);
  // Either outcome will do: the hound is already destroyed, which makes the reference false, or it
  // is still there but dead.
  EXPECT_FALSE(hound && hound->alive);
}

TEST_F(Specials, aShadowThatFollowsAHeroCallsHisFriends) {
  const auto lich = puppet("SkeletonLich", {9, 10});
  Creature& own = *lich->_creature;
  // Sets by hand what marks a shadow on the hero's side. The hounds must take over all three: the
  // flag, the faction and the layer.
  own.isShadow = true;
  own.faction = c::Factions::Human;
  lich->object().layer = 13;
  lich->Necr_SpawnPet();
  ASSERT_TRUE(within(3, [&] { return lich->spawnList.size() == 2; }));
  const Ref<Mob> hound = lich->spawnList[0]->get<Mob>();
  EXPECT_TRUE(hound->isShadow);
  EXPECT_EQ(hound->faction, c::Factions::Human);
  EXPECT_EQ(hound->object().layer, 13);
  EXPECT_EQ(run.mobsAI.size(), 1u);  // without the hound, which its master controls
  own.SetDamage(9999);
  EXPECT_FALSE(hound && hound->alive);
}

TEST_F(Specials, spellsReachOneSideInSight) {
  wall({10, 12}, {3, 0.5f});
  Creature& prey = hero({13, 10});
  const auto near = puppet("Rat", {8, 10}), hidden = puppet("Rat", {10, 13.5f}),
             far = puppet("Rat", {2, 10});
  const auto shaman = monster("GoblinWizard1", {10, 10});
  const auto isBlessed = [](const Ref<AIController>& ai) {
    return !ai->_creature->buffsList.empty();
  };
  // Waits for both effects of the spells, since the blessing and the harm need not come at the
  // same time.
  ASSERT_TRUE(within(20, [&] { return isBlessed(shaman) && prey.HP < 1000; }));
  EXPECT_TRUE(isBlessed(near));
  // The hidden rat is 3.5 away but behind the wall, the far one is in plain view but 8 away. The
  // hero is in reach and must be left out because of his side.
  EXPECT_FALSE(isBlessed(hidden) || isBlessed(far) || prey.BuffsContainsType(BuffTypes::damageMod));

  // Without blessings to give, the shaman has the debuff left. It must now pick the other side:
  // the hero is slowed, the rat next to it isn't.
  shaman->MagicBuffsList.clear();
  shaman->MagicDebuffsList = {slowness()};
  shaman->AddBehavior(BEHAVIORS::USE_MAGIC_DEBUFF);
  shaman->WizEvent(2);
  EXPECT_TRUE(prey.BuffsContainsType(DebuffTypes::Slowly));
  EXPECT_FALSE(near->_creature->BuffsContainsType(DebuffTypes::Slowly));
}

TEST_F(Specials, chantsMakeAlliesPoisonousAndTheirDeathsDangerous) {
  Creature& prey = hero({11, 10});
  const auto chant = [&](const char* shaman, BuffTypes kind) {
    const auto ally = monster("GoblinSwordsman", {10, 10}), caster = monster(shaman, {7, 10});
    caster->_enableAI = false;
    pass(0.1);
    // One chant need not bring the wanted buff, so the caster gets up to 30 tries. Its AI is off,
    // so these calls are what makes it cast.
    for (int i = 0; i < 30 && !ally->_creature->BuffsContainsType(kind); ++i) caster->MagicEvent();
    EXPECT_TRUE(ally->_creature->BuffsContainsType(kind)) << shaman;
    return ally;
  };
  const auto biter = chant("OgrMage", BuffTypes::PoisonDamage);
  EXPECT_TRUE(within(10, [&] { return prey.PoisonCur() > 0; }));
  // Gone before the second half, where further bites would blur the measured loss.
  destroy(Ref(&biter->object()));

  const auto keg = chant("GoblinWizard1", BuffTypes::DieExplosion);
  keg->_enableAI = false;
  // The bites of the first half may have left protection and poison behind. Both are cleared, so
  // that the loss measured below is that of the burst alone.
  prey._defenceAfterDamage = false;
  prey.debuffDamagePoison = 0;
  const float before = prey.HP;
  keg->_creature->SetDamage(9999);
  // The burst takes twice the full damage of the one that died, and does so within SetDamage(), as
  // no frame runs in between.
  EXPECT_NEAR(before - prey.HP, 2 * float(keg->_creature->DamageFull()), 0.01f);
}

TEST_F(Specials, aHowlBringsAlliesFromBehindWalls) {
  // Separates the sleeper from the wolf and the hero, so it can't have seen him. It must still
  // wake and get the hero as its target, while the troll in the far corner sleeps on.
  wall({8, 10}, {0.5f, 8});
  Creature& prey = hero({13, 10});
  const auto sleeper = monster("Troll", {6.5f, 10}), far = monster("Troll", {2, 2});
  const auto wolf = monster("Wolf", {10, 10});
  pass(0.2);
  ASSERT_TRUE(sleeper->_creature->isSleeping);
  ASSERT_TRUE(within(15, [&] { return !sleeper->_creature->isSleeping; }));
  EXPECT_EQ(sleeper->_target, Ref(&prey.object()));
  EXPECT_TRUE(far->_creature->isSleeping);
}

TEST_F(Specials, aSleeperWakesWhenOneComesNearOrHitsIt) {
  for (const bool isHit : {false, true}) {
    Creature& prey = hero({13, 10});
    prey.ctrl = &prey.object().add<Controller>();
    const auto troll = monster("Troll", {10, 10});
    pass(0.02);
    // Drops whatever the trigger picked up in the first frame. The hero at a distance of 3 must
    // then stay unnoticed for two seconds, although that is within the radius of 5 that the troll
    // has once awake.
    troll->trigger->targetsList.clear();
    pass(2);
    ASSERT_TRUE(troll->_creature->isSleeping);
    EXPECT_FALSE(troll->HasTarget());
    isHit ? troll->_creature->SetDamage(1, {.source = prey.ctrl})
          : prey.object().position(Vec2{11.3f, 10});
    pass(1.2);
    EXPECT_FALSE(troll->_creature->isSleeping) << isHit;
    EXPECT_EQ(troll->trigger->radius(), 5);
    EXPECT_EQ(prey.HP, 1000);  // the troll is still getting up
    EXPECT_TRUE(within(5, [&] { return prey.HP < 1000; }));
    destroy(Ref(&troll->object()));
    destroy(Ref(&prey.object()));
    pass(0.1);
  }
}

TEST_F(Specials, aSleeperNeverMovesLyingDown) {
  Creature& prey = hero({19, 10});
  // As when a saved floor is loaded: wounded monsters rest, but don't sleep.
  const auto wounded = monster("Troll", {10, 10}), servant = monster("Troll", {1, 1});
  // Set up by hand before the first frame, so that the wound is already there when the monster
  // starts and settles into rest or sleep.
  wounded->_creature->Init();
  wounded->_creature->HP = 20;
  pass(0.2);
  ASSERT_TRUE(servant->_creature->isSleeping && !wounded->_creature->isSleeping);
  wounded->_target = &prey.object();  // as after being hit by an arrow
  // The second way to get up: the sleeper is taken under control instead of being given a target.
  servant->Control({}, 9, &prey.object());
  pass(0.2);
  EXPECT_TRUE(wounded->firstTarget);
  EXPECT_FALSE(servant->_creature->isSleeping);
}

TEST_F(Specials, platesSoftenHitsUntilTheyBreak) {
  const auto knight = puppet("SkeletonKnight", {10, 10});
  Creature& own = *knight->_creature;
  const Ref<engine::SceneObject> plates = knight->get<AI_DestroyableArmor>()->_reactionPart;
  own.hpMax = 5000;
  const auto hit = [&] {
    own.HP = 5000;
    // Critical hits and defence are taken out of the reckoning, and the health is refilled each
    // time, so that two losses can be compared.
    own.SetDamage(100, {.critical = -100, .ignoreDefencePersent = 100});
    pass(0.1);
    return 5000 - own.HP;
  };
  for (int i = 0; i < 5; ++i) hit();
  pass(1);
  // The plates are back in their place a second after the last hit. They still hold after five
  // hits, and as long as they do, they slow the knight.
  EXPECT_EQ(Vec2(plates->localPosition()), Vec2{});
  EXPECT_TRUE(plates->isActive() && own.BuffsContainsType(DebuffTypes::Slowly));
  // The sixth hit breaks the plates but is itself still softened. It costs about a quarter of what
  // the next one does without them.
  const float softened = hit();
  EXPECT_FALSE(plates->isActive() || own.BuffsContainsType(DebuffTypes::Slowly));
  pass(1);
  EXPECT_NEAR(softened / hit(), 0.25f, 0.06f);
}

TEST_F(Specials, aControlledMonsterFightsForItsMasterAndThenTurnsBack) {
  Creature& master = hero({10, 10});
  const auto servant = monster("Skeleton", {11.5f, 10}), other = puppet("SkeletonAxeman", {13, 10});
  const int layer = servant->object().layer;
  const auto first = engine::createObject("mark"), second = engine::createObject("mark");
  servant->Control(first, 1, &master.object());
  // Replaces the first control before its second is over. The first mark must vanish, and the time
  // counts anew, so control lasts 4 seconds and doesn't end after 1.
  servant->Control(second, 4, &master.object());
  master.HP = 1000;
  // Just before the end of control. The other monster is a puppet, so the fight shows the
  // servant's side alone.
  pass(3.9);
  EXPECT_FALSE(first);
  EXPECT_LT(other->_creature->HP, other->_creature->HP_max());
  EXPECT_EQ(master.HP, 1000);
  // Now 4.1 seconds have passed: the mark is gone, and faction and layer are those from before the
  // control.
  pass(0.2);
  EXPECT_FALSE(second || servant->friendly || servant->followTarget);
  EXPECT_EQ(servant->_creature->faction, c::Factions::Monster);
  EXPECT_EQ(servant->object().layer, layer);
  EXPECT_TRUE(within(6, [&] { return master.HP < 1000; }));
}

TEST_F(Specials, aRavingMonsterUnderControlIsSaneAfterwards) {
  Creature& master = hero({10, 10});
  const auto servant = monster("Skeleton", {11.5f, 10});
  const auto madness = engine::makeAsset<Debuff>();
  madness->debuffType = DebuffTypes::Madness;
  madness->time(1);
  pass(0.1);
  // Madness lasts 1 second and control 3, begun in either order. When madness ends, it must
  // neither end the control nor bring back a faction that no longer holds.
  for (const bool isMadBefore : {true, false}) {
    if (isMadBefore) servant->_creature->AddEffect(madness);
    servant->Control({}, 3, &master.object());
    if (!isMadBefore) servant->_creature->AddEffect(madness);
    // At 2.5 seconds madness is over and control still lasts; at 3.2 both are over. The same
    // servant is used twice, so a wrong faction left by the first round would show in the second.
    pass(2.5);
    EXPECT_EQ(servant->_creature->faction, c::Factions::Human) << isMadBefore;
    pass(0.7);
    EXPECT_EQ(servant->_creature->faction, c::Factions::Monster) << isMadBefore;
  }
}

TEST_F(Specials, aControlledMonsterBurstsAmongItsMastersEnemies) {
  const struct {
    const char* name;
    bool hurtsAll;  // false: only enemies, as with some heroes' weapons
  } cases[] = {{"ExplosionSkull", true},
               {"RatPoisoned", true},
               {"DemonSealedSoul", true},
               {"FatMan", false}};
  for (const auto& [name, hurtsAll] : cases) {
    Creature& master = hero({10.9f, 10});
    // Master and enemy stand equally far from the bomb, 0.9 to either side. If one is spared, it
    // is because of his side and not the distance.
    const auto bomb = puppet(name, {10, 10}), enemy = puppet("Troll", {9.1f, 10});
    bomb->explorateAll = hurtsAll;
    bomb->Control({}, 9, &master.object());
    // Bursts at once, without the monster dying or a frame running before the checks.
    bomb->AddExplosionOnDie();
    EXPECT_EQ(master.HP, 1000) << name;
    EXPECT_LT(enemy->_creature->HP, enemy->_creature->HP_max()) << name;
    sweep();
  }
}

TEST_F(Specials, aMonsterReleasedFarFromItsMasterMakesPeaceWithItsKind) {
  Creature& master = hero({19, 19});
  const auto servant = monster("Skeleton", {3, 3}), other = monster("SkeletonAxeman", {4, 3});
  pass(0.1);
  // Enough health for both to outlast three seconds of fighting each other.
  for (const auto& ai : {servant, other}) ai->_creature->HP = ai->_creature->hpMax = 500;
  servant->Control({}, 3, &master.object());
  // With nobody to follow, the servant stays with the other skeleton instead of leaving for its
  // master in the far corner.
  servant->followTarget = nullptr;
  pass(2.9);
  ASSERT_EQ(other->_target, Ref(&servant->object()));
  ASSERT_EQ(servant->_target, Ref(&other->object()));
  // Control ends after 3 seconds, between the two checks. Both have to drop their target, since a
  // one-sided peace would let the fight go on.
  pass(0.3);
  EXPECT_FALSE(servant->HasTarget() || other->HasTarget());
}

TEST_F(Specials, aWebSpreadsWhereItsFlightEnds) {
  const auto spider = puppet("Spider2", {4, 10});
  const auto webs = [] { return engine::findAll<TilemapTrigger_CustomMoveSpeed>().size(); };
  spider->ArchEvent(1);
  EXPECT_TRUE(within(2, [&] { return webs() == 1; }));
  // The web must be gone about six seconds after it appeared.
  pass(6.1);
  EXPECT_EQ(webs(), 0u);
}

TEST_F(Specials, aBeholderHitsHeroesBehindIt) {
  Creature& prey = hero({7, 10});
  // Unturned, the beholder looks to the right, so the hero 3 to its left is behind its back.
  const auto beholder = puppet("Beholder", {10, 10});
  beholder->_target = &prey.object();
  beholder->anim->trigger("Arch");
  EXPECT_TRUE(within(2, [&] { return prey.HP < 1000; }));
}

TEST_F(Specials, aGolemCracksAsItWeakens) {
  const auto golem = puppet("GolemStone", {10, 10});
  Creature& own = *golem->_creature;
  for (const auto& [share, picture] :
       std::initializer_list<std::pair<float, const char*>>{{0.9f, "art/stone_golem"},
                                                            {0.5f, "art/stone_golem_cracked_1"},
                                                            {0.2f, "art/stone_golem_cracked_2"}}) {
    own.HP = share * own.HP_max();
    // The picture is checked after a hit, so a tiny one follows the change of health. It is too
    // small to move the golem into another stage.
    own.SetDamage(0.1f);
    EXPECT_EQ(own.heroSprite()->picture, engine::resources::find<engine::Picture>(picture));
  }
}

TEST_F(Specials, anOgreForgetsTheFightForFood) {
  hero({13, 10});
  const auto ogre = monster("OgrWarrior", {10, 10});
  ogre->get<AI_DropItemFriend>()->chanceOnActivateEffect = 0;
  pass(0.1);
  // Taken before the meal, because the meat leaves the ogre at nine tenths of its speed.
  const float speed = ogre->speed_move;
  const auto meat = engine::resources::find<SO_Item>("meat")->CreateDrop(Vec2{10, 12}, false);
  EXPECT_TRUE(within(6, [&] { return !meat->isActive(); }));
  EXPECT_FLOAT_EQ(ogre->speed_move, 0.9f * speed);
  EXPECT_EQ(ogre->get<Mob>()->dropedGo.back()->name, "meat_drop");  // it will drop the eaten meat
  EXPECT_EQ(ogre->_creature->faction, c::Factions::Monster);
  const auto rages = [&] { return ogre->_creature->BuffsContainsType(BuffTypes::Rage); };
  pass(0.5);
  // A finished meal must not enrage it; the interrupted one below must.
  EXPECT_FALSE(rages());

  const auto bread = engine::resources::find<SO_Item>("bread")->CreateDrop(Vec2{10, 8}, false);
  EXPECT_TRUE(within(6, [&] { return ogre->get<AI_DropItemFriend>()->eatProgress > 0.1f; }));
  // Takes the bread away while it is being eaten. Waiting for some progress first makes sure that
  // the meal has begun.
  bread->setActive(false);
  EXPECT_TRUE(within(1, rages));
}

TEST_F(Specials, aTraderTakesBackWhatLiesNearHimOrHisChests) {
  NPC& trader = engine::createObject("trader")->add<NPC>();
  trader.itsMyDropOrigins = {{20, 0}};
  const auto drop = [](Vec2 at) {
    const auto thing = engine::createObject("drop");
    thing->position(at);
    thing->layer = 14;
    thing->add<engine::CircleCollider>().radius(0.1f);
    return thing;
  };
  // Two reaches are tested: near is 7 from the trader, atChest 4 from the chest's place at 20, and
  // both are taken. The one between, 11 from him and 9 from the chest, stays. The last is 30 away
  // but on his own list, so distance doesn't matter for it.
  const auto near = drop({7, 0}), atChest = drop({16, 0}), between = drop({11, 0}),
             carried = drop({0, 30});
  trader.itsMyDroppedObjects = {carried};
  EXPECT_TRUE(AIController::ReclaimStolenGroundLoot(trader));
  EXPECT_FALSE(near->isActive() || atChest->isActive() || carried->isActive());
  EXPECT_TRUE(between->isActive());
  // A second call finds nothing left to take and has to say so.
  EXPECT_FALSE(AIController::ReclaimStolenGroundLoot(trader));
}
