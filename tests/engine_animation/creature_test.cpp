/*
 * Runs the creature graphs from the content folder and checks that each trigger leads to the right
 * call and back to Idle. The animator plays the clips, their events call the operations of Deeds,
 * and these write name and argument to the shared diary. Because the graphs and clips are data, a
 * failure here can come from an edited asset as well as from code. Times are game seconds, run in
 * frames of 0.02 s.
 */
#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/render/figure.h"
#include "support.h"

using namespace engine;

// Records the operations that creatures' clips call.
class Deeds : public Component {
 public:
  // An argument of 0 is left out, so WizEvent(0) is recorded as plain "WizEvent"; other numbers
  // lose their fraction.
  void note(const char* deed, float argument = 0) {
    diary.push_back(deed + (argument != 0 ? " " + std::to_string(int(argument)) : ""));
  }
  void AttackEvent(float power) { note("AttackEvent", power); }
  void ArchEvent(float power) { note("ArchEvent", power); }
  void WizEvent(int branch) { note("WizEvent", float(branch)); }
  void ExplosionEvent(int index) { note("ExplosionEvent", float(index)); }
  void BackRollEvent(float speed) { note("BackRollEvent", speed); }
  void HunterAttack() { note("HunterAttack"); }
  void HunterSign() { note("HunterSign"); }
  void ThrowShield() { note("ThrowShield"); }
  void ThrowKnives() { note("ThrowKnives"); }
  void ChangeAlpha() { note("ChangeAlpha"); }
  void Evnt_BerserkerAura() { note("Evnt_BerserkerAura"); }
  void Necr_SpawnPet() { note("Necr_SpawnPet"); }
  void AddExplosionOnDie() { note("AddExplosionOnDie"); }
};
COMPONENT(Deeds, AttackEvent, ArchEvent, WizEvent, ExplosionEvent, BackRollEvent, HunterAttack,
          HunterSign, ThrowShield, ThrowKnives, ChangeAlpha, Evnt_BerserkerAura, Necr_SpawnPet,
          AddExplosionOnDie)

class CreatureTest : public testing::Test {
 protected:
  // Declared before creature, so that the game exists when createObject runs and outlives the
  // reference.
  Game game{{.content = "content", .headless = true, .frameSeconds = 0.02}};
  Ref<SceneObject> creature = createObject("creature");

  CreatureTest() { diary.clear(); }
  Animator& animate(const char* graph) {
    creature->add<Figure>().lively = false;
    creature->add<Deeds>();
    // Starts switched off, because the test of all triggers expects to find it so again after
    // every one of them.
    createObject("AttackTrail", creature)->setActive(false);
    Animator& a = creature->add<Animator>();
    a.graph = resources::find<AnimatorGraph>(graph);
    a.rebind();
    return a;
  }
};

TEST_F(CreatureTest, doesWhatItsTriggersAskFor) {
  Animator& a = animate("animation/creatures/creature");
  // One animator plays all cases in turn, so whatever a case leaves behind would spoil the next. A
  // null deed means that the trigger must call nothing.
  const struct {
    const char *trigger, *deed;
  } cases[] = {{"Attack", "AttackEvent 1"},
               {"AttackSlow", "AttackEvent 1"},
               {"AttackStr", "AttackEvent 2"},
               {"Attack360", "AttackEvent 2"},
               {"attackForward", "HunterAttack"},
               {"4leg_jump", "AttackEvent 1"},
               {"Arch", "ArchEvent 1"},
               {"ArchStr", "ArchEvent 2"},
               {"t_crossbowLH", "ArchEvent 1"},
               {"t_crossbowVolley", "ArchEvent 2"},
               {"ArchExpl", "ExplosionEvent"},
               {"hunterSpec", "HunterSign"},
               {"t_throwShield", "ThrowShield"},
               {"knives360", "ThrowKnives"},
               {"DarkOn", "ChangeAlpha"},
               {"bersJump", "ChangeAlpha"},
               {"t_berserkSpec", "Evnt_BerserkerAura"},
               {"t_spawnCreature", "Necr_SpawnPet"},
               {"WizAtckSpd", "WizEvent"},
               {"WizStr", "WizEvent 1"},
               {"WizHeal", "WizEvent 2"},
               {"BackRoll", "BackRollEvent 2"},
               {"GetDamage", nullptr},
               {"t_getDamageLight", nullptr},
               {"roll", nullptr}};
  for (auto [trigger, deed] : cases) {
    SCOPED_TRACE(trigger);
    // The animator ignores unknown triggers, so without this check a misspelt or removed one would
    // pass wherever no deed is expected.
    ASSERT_TRUE(a.has(trigger));
    a.trigger(trigger);
    game.run(0.1);
    a.set("Move", true);  // must not prevent the blow
    game.run(1.2);
    a.set("Move", false);
    game.run(0.1);
    EXPECT_EQ(a.state(), "Idle");
    EXPECT_EQ(readDiary(), deed ? Lines{deed} : Lines{});
    const Figure& f = *creature->get<Figure>();
    EXPECT_TRUE(f.swing == 0 && f.wrist == 0 && f.lunge == 0 && f.spin == 0 && f.width == 1);
    EXPECT_FALSE(creature->child("AttackTrail")->isActive());
  }
  EXPECT_EQ(resources::mistakes().size(), 0u);
}

TEST_F(CreatureTest, strikesBeforeTheNextBlowButNotWhenItIsHit) {
  Animator& a = animate("animation/creatures/creature");
  a.set("speedAttack", 2.f);
  // Ten requests within 0.4 s give only three blows in that time. What still waits is played out
  // in the second after it and dropped from the diary.
  for (int i = 0; i < 10; ++i) {  // more often than possible
    a.trigger("Attack");
    game.run(0.04);
  }
  EXPECT_EQ(readDiary().size(), 3u);
  game.run(1);
  readDiary();
  // The hit comes 0.04 s into the attack, before its blow, which must then not land at all.
  a.trigger("Attack");
  game.run(0.04);
  a.trigger("GetDamage");
  game.run(1);
  EXPECT_EQ(readDiary(), Lines{});
  a.set("stun", true);
  a.trigger("Attack");
  game.run(1);
  EXPECT_EQ(a.state(), "Stunned");
  a.trigger("Reset");
  // Attack has been waiting since the stun began and would start as soon as it ends, so it is
  // withdrawn first.
  a.resetTrigger("Attack");
  a.set("stun", false);
  game.run(0.1);
  EXPECT_EQ(a.state(), "Idle");
}

TEST_F(CreatureTest, breathesFireRepeatedlyAndThenAttacks) {
  Animator& a = animate("animation/monsters/creature_breath");
  a.trigger("WizSpecial");
  game.run(1.2);
  a.trigger("Attack");
  game.run(0.6);
  // The breath calls WizEvent with 0, hence no number. All three calls must come before the
  // attack, which is asked for after 1.2 s.
  EXPECT_EQ(readDiary(), (Lines{"WizEvent", "WizEvent", "WizEvent", "AttackEvent 1"}));
}
