// The attacks of the classes, as plain controllers make them, without the skill system.
#include "arena.h"
#include "game/combat/projectiles/arrow_controller.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

// Sets up a caster whose controller has no player or monster behaviour, so an attack starts only
// when a test calls it. Damage is compared as a share of the caster's own, which keeps the
// expectations free of absolute numbers.
class ClassAttacks : public Arena {
 protected:
  // A hero at the origin, looking right, with a plain controller.
  Ref<SceneObject> body = engine::createObject("caster");
  // The components are added while the members are initialised, so body has to be declared before
  // them.
  Controller& c = body->add<Controller>();
  Character& own = body->add<Character>();

  void SetUp() override {
    body->add<engine::Body>();
    own.coll = &body->add<engine::CircleCollider>();
    own.coll->radius(0.3f);
    c.anim = &body->add<engine::Animator>();
    c.anim->graph = engine::resources::find<engine::AnimatorGraph>("animation/creatures/creature");
    own.ctrl = &c;
    c._creature = &own;
    own.faction = c::Factions::Human;
    own.hpMax = 100;
    own.stMax = 50;
    frames(1);
    own.attackDamage = 100;
    // Filled from the computed maxima after the first frame, so each test starts with full health
    // and stamina.
    own.HP = own.HP_max();
    own.ST = own.ST_max();
    // The held attacks suspend this regeneration, and their test expects exactly 4 to come back.
    own.ST_reg(4);
    c.targets = engine::LayerMask::all();
    c.darkFlame = engine::createObject("flame", body);
    c.necroFire = engine::createObject("breath", body);
    c.BersMoveToTargetTrail = engine::createObject("trail", body);
    // Every missile is the same arrow, so takeMissiles() finds all of them by one component.
    c.arrowGo = c.fireball = c.lightball = c.necroSoul =
        engine::resources::find<SceneObject>("Projectiles/Arrow");
  }

  // Has enough health to outlive the attacks and is kinematic, so that blows don't push it out of
  // its place.
  Mob& enemy(Vec2 at) {
    Mob& mob = monster(at, 10000);
    mob.get<engine::Body>()->kind(engine::Body::Kind::Kinematic);
    return mob;
  }

  // Lost health, relative to the caster's damage.
  float lost(const Mob& mob) const { return (mob.HP_max() - mob.HP) / float(own.Damage()); }

  // Removes the missiles that it reads, so the next call sees only new ones. Shares are rounded to
  // two places and sorted from strong to weak, which allows an exact comparison with a written
  // list in whatever order they were found.
  std::vector<float> takeMissiles() {
    std::vector<float> shares;
    for (const auto& missile : engine::findAll<ArrowController>()) {
      shares.push_back(std::round(100 * float(missile->damageStruct) / float(own.Damage())) / 100);
      destroy(Ref(&missile->object()));
    }
    std::ranges::sort(shares, std::greater{});
    return shares;
  }
};

TEST_F(ClassAttacks, dashThroughARowToTheLastOfIt) {
  c.bersStrAtck2 = 0;
  Mob &passed = enemy({1.5f, 0}), &goal = enemy({3, 0}), &aside = enemy({1.5f, 2});
  goal.object().angle(180);  // so that it isn't a backstab
  const float stamina = own.ST;
  c.start(c.BersMoveToTargetCoroutine(&goal.object()));
  EXPECT_FALSE(own.coll->isEnabled());
  frames(6);
  // Those passed on the way lose half as much as the goal at the end of the dash.
  EXPECT_NEAR(lost(passed) / lost(goal), 0.5f, 0.01f);
  EXPECT_EQ(lost(aside), 0);
  EXPECT_NEAR(stamina - own.ST, own.GetAttackPrice(2.2f), 0.2f);
  EXPECT_TRUE(own.coll->isEnabled());
}

TEST_F(ClassAttacks, giveTheBodyBackWhenTheGoalOfADashVanishes) {
  Mob& goal = enemy({3.5f, 0});
  c.BersMoveToTargetAttack();
  ASSERT_FALSE(own.coll->isEnabled());
  // The dash loses its goal halfway. The collider and the trail have to be reset all the same, or
  // the caster would stay without a collider.
  destroy(Ref(&goal.object()));
  frames(2);
  EXPECT_TRUE(own.coll->isEnabled());
  EXPECT_FALSE(c.BersMoveToTargetTrail->isActive());
}

TEST_F(ClassAttacks, heldAttacksHurtAndUndoTheirChangesHoweverTheyEnd) {
  // The last column tells whether losing control of the body ends the attack. The whirlwind goes
  // on in that case, so it has no such round.
  const struct {
    const char* name;
    void (Controller::*press)(bool);
    const char* movement;
    bool endsWhenHeld;
  } attacks[] = {{"whirlwind", &Controller::BersRotateAttackLoop, "bersRotateLoop", false},
                 {"flame", &Controller::WizSpecial, "WizSpecial", true},
                 {"breath", &Controller::Necr_AttackSpd_Health, "WizSpecial", true}};
  for (const auto& [name, press, movement, endsWhenHeld] : attacks)
    for (const std::string end : {"let go", "tired", "held"}) {
      if (end == "held" && !endsWhenHeld) continue;
      SCOPED_TRACE(name + (", " + end));
      Mob &near = enemy({0.9f, 0}), &far = enemy({5, 0});
      own.ST = own.ST_max();
      // Frees the body again after a round that ended with it held. The button is then pressed
      // twice, which must not change what has to be undone.
      c.Staing(1);
      (c.*press)(true);
      (c.*press)(true);
      frames(15);
      EXPECT_GT(lost(near), 0);
      EXPECT_EQ(lost(far), 0);
      EXPECT_EQ(own.ST_reg(), 0);
      if (end == "let go") (c.*press)(false);
      if (end == "tired") own.ST = 0;
      if (end == "held") c.Staing(0);
      frames(20);
      const float before = lost(near);
      // With full stamina again, an attack that was only waiting for it would go on hurting during
      // the next 40 frames.
      own.ST = own.ST_max();
      frames(40);
      EXPECT_EQ(lost(near), before);
      EXPECT_FALSE(c.anim->getBool(movement) || c.necrBreathActive);
      EXPECT_EQ(own.ST_reg(), 4);
      EXPECT_EQ(c.speed_mod, 1);
      // The next round puts new enemies at the same places, so the old ones have to go.
      destroy(Ref(&near.object()));
      destroy(Ref(&far.object()));
    }
}

TEST_F(ClassAttacks, drainMoreWithEveryPulseAndHealTheWounded) {
  c.necrSpAtck2 = 0;
  enemy({2, 0});
  own.HP = 10;
  own.attackDamage = 1000;
  const float onePercent = (float(own.Damage()) - 0.25f * float(own.Att_Strength())) / 100;
  c.Necr_AttackSpd_Health(true);
  // The first pulse heals at once, by 0.3 of the unit above. The pulses of the next 0.4 s raise
  // the sum to 0.75, so they add more than the first did.
  EXPECT_NEAR(own.HP - 10, 0.3f * onePercent, 0.01f);
  frames(20);
  EXPECT_NEAR(own.HP - 10, 0.75f * onePercent, 0.2f);
}

TEST_F(ClassAttacks, halveEachArrowOfASalvoAndHoldTheShooter) {
  Mob& shooter = enemy({5, 5});
  // Equal damage makes the shares of takeMissiles(), which are relative to the caster, valid for
  // this shooter too.
  shooter.attackDamage = float(own.Damage());
  Controller& bow = *shooter.ctrl;
  bow.arrowGo = c.arrowGo;
  bow.huntStrAtck2 = 0;
  bow.start(bow.HUNTER_MultiArch(2));
  EXPECT_EQ(takeMissiles(), std::vector{2.f}) << "it pierces as much as it cuts";
  frames(12);
  EXPECT_EQ(takeMissiles(), std::vector{1.f});
  // The shooter is held between the arrows and freed only after the salvo.
  EXPECT_EQ(bow.staing, 0);
  frames(12);
  EXPECT_EQ(bow.staing, 1);
  // A salvo that is stopped right after its start has to free the shooter as well.
  bow.stop(bow.start(bow.HUNTER_MultiArch(3)));
  EXPECT_EQ(bow.staing, 1);
}

TEST_F(ClassAttacks, sendMoreSoulsTheMoreSkilledAndWeakerOnesWhenTired) {
  // The first soul gains 3 percent per level: 1 + 0.03 * 11 = 1.33. A second one comes at level
  // 12, and at 25 there are three. With 1.4 mana a soul keeps only 0.4 of its strength.
  const struct {
    float level, mana;
    std::vector<float> souls;
  } cases[] = {{11, 50, {1.33f}},
               {12, 50, {1.36f, 0.88f}},
               {25, 50, {1.75f, 0.7f, 0.7f}},
               {0, 1.4f, {0.4f}}};
  own.charClass = CharacterClasses::NECROM;
  c.NecroSPD = NecromSkillSpeed::necrSpdSoul;
  for (const auto& [level, mana, souls] : cases) {
    c.necrSpAtck3 = level;
    own.ST = mana;
    c.WizEvent(0);
    EXPECT_EQ(takeMissiles(), souls) << level;
  }
}

TEST_F(ClassAttacks, takeOverTheStrongestMonsterAndOfEqualOnesTheNearest) {
  own.charClass = CharacterClasses::WIZARD;
  c.wizardSkill_Strength = WizardSkillsStrength::strengthWizControl;
  c.wizStrAtck1 = 10;
  const float mana = own.ST;
  c.WizEvent(1);
  EXPECT_EQ(own.ST, mana) << "nobody is there";
  // The weak one is near but only level 5. Of the three at level 7 the boss is nearest, yet bosses
  // can't be taken, so the one at distance 2 comes before the one at 3.
  Mob &weak = enemy({1, 0}), &far = enemy({3, 0}), &near = enemy({0, 2}), &boss = enemy({-1, 0});
  weak.lvl = 5;
  far.lvl = near.lvl = boss.lvl = 7;
  boss.mobPriority = MobPriority::boss;
  c.WizEvent(1);
  EXPECT_EQ(c.controlledMob, near.get<AIController>());
  EXPECT_EQ(near.faction, c::Factions::Human);
  // The second call takes the other monster and returns the first to its own faction.
  c.WizEvent(1);
  EXPECT_EQ(far.faction, c::Factions::Human);
  EXPECT_EQ(near.faction, c::Factions::Monster) << "one at a time";
}

TEST_F(ClassAttacks, healOnlyWoundsAndByTheirAmount) {
  own.charClass = CharacterClasses::WIZARD;
  c.wizardSkill_Special = WizardSkillsSpecial::heal;
  c.wizStrAtck3 = c.bersSpec3 = 10;
  const float mana = own.ST;
  // At full health there is nothing to heal, so no mana is spent.
  c.WizEvent(2);
  EXPECT_EQ(own.ST, mana);
  own.HP = 10;
  c.WizEvent(2);
  EXPECT_FLOAT_EQ(own.HP, 20 + own.GetAttackPrice(1.5f));
  own.HP = 10;
  c.BersSpecAddHP(100);
  // Two results are possible, a gain of 15 or of twice as much, and both are accepted.
  EXPECT_TRUE(own.HP == 25 || own.HP == 40) << own.HP;
}
