#include "game/monsters/wind_up.h"

#include "engine/audio/sound.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/camera.h"
#include "engine/render/figure.h"
#include "game/foundation/sfx.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/bosses/boss_ai.h"
#include "tests/monsters/den.h"

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;

namespace {

// Returns the templates of all monsters, including those added later.
std::vector<Ref<SceneObject>> allMonsters() {
  std::vector<Ref<SceneObject>> all;
  for (const Ref<Mob>& monster : engine::resources::all<Mob>())
    if (!monster->creatureID.empty() && monster->faction != c::Factions::Human &&
        !monster->get<BossAI>()) {
      monster->normalLvl = 1;  // higher levels may give special powers, which can change the speed
      all.push_back(&monster->object());
    }
  return all;
}

// Whether it is a variant of one of these sounds.
bool isOneOf(const std::vector<Ref<engine::Sound>>& sounds, const engine::Sound& heard) {
  const auto family = [](const engine::Sound& sound) {
    return sound.name.substr(0, sound.name.find_last_not_of("0123456789") + 1);
  };
  return std::ranges::any_of(sounds,
                             [&](const auto& sound) { return family(*sound) == family(heard); });
}

// Counts the animation events that do damage.
class Blows : public engine::Component {
 public:
  int count = 0;
  void AttackEvent(float) { ++count; }
  void ArchEvent(float) { ++count; }
  void ArchToAnyDirectionEvent() { ++count; }
  void WizEvent(int) { ++count; }
  void ExplosionEvent(int) { ++count; }
  void HunterAttack() { ++count; }
  void ThrowKnives() { ++count; }
  void ThrowShield() { ++count; }
  void AddExplosionOnDie() { ++count; }
  void AnimatorEvent() { ++count; }
};

}  // namespace

COMPONENT(Blows, AttackEvent, ArchEvent, ArchToAnyDirectionEvent, WizEvent, ExplosionEvent,
          HunterAttack, ThrowKnives, ThrowShield, AddExplosionOnDie, AnimatorEvent)

TEST_F(Den, everyAttackOfEveryMonsterIsAnnounced) {
  const struct {
    const char* trigger;
    float longest;  // seconds
    bool strikesArea;
    float movement = 0;  // selects one of several animations
  } attacks[] = {{"Attack", 0.5f, false},        {"Attack", 0.5f, false, 1},
                 {"Attack", 0.5f, false, 2},     {"AttackSlow", 0.5f, false},
                 {"AttackStr", 0.9f, true},      {"Attack360", 0.9f, true},
                 {"attackForward", 0.5f, false}, {"4leg_jump", 0.9f, true},
                 {"Arch", 0.5f, false},          {"ArchStr", 0.9f, false},
                 {"t_crossbowLH", 0.5f, false},  {"t_crossbowVolley", 0.9f, false},
                 {"t_throwShield", 0.5f, false}, {"knives360", 0.5f, false},
                 {"WizAtckSpd", 0.5f, false},    {"WizStr", 0.9f, false},
                 {"ArchExpl", 0.9f, true},       {"tryExpl", 0.9f, true}};
  services->position(Vec2{10, 10});
  services->add<engine::CameraView>();
  services->add<SFXController>();
  const auto monsters = allMonsters();
  ASSERT_FALSE(monsters.empty());
  for (const Ref<SceneObject>& model : monsters)
    for (const auto& [trigger, longest, strikesArea, movement] : attacks) {
      SCOPED_TRACE(model->name + ", " + trigger);
      const auto monster = engine::spawn(model, {Vec2{10, 10}});
      const Ref<Blows> blows = &monster->add<Blows>();
      const auto windUp = monster->get<WindUp>();
      const auto figure = monster->get<engine::Figure>();
      ASSERT_TRUE(windUp && figure);
      game.frame();
      engine::Animator& animator = *monster->get<engine::Animator>();
      animator.set("randomAttack", movement);
      std::string_view(trigger) == "tryExpl" ? animator.set(trigger, true)
                                             : animator.trigger(trigger);
      float glowing = 0, widest = 0;
      bool showedArea = false, wasHeard = false;
      for (int i = 0; i < 60 && blows->count == 0; ++i) {
        game.frame();
        if (figure->glow.a > 0.3f) glowing += 0.02f;
        widest = std::max(widest, figure->width);
        showedArea |= windUp->showsArea();
        wasHeard |= std::ranges::any_of(engine::audio::startedSounds(), [&](const auto& sound) {
          return isOneOf(strikesArea ? windUp->areaSounds : windUp->sounds, *sound);
        });
      }
      EXPECT_EQ(blows->count, 1);
      EXPECT_GE(glowing, 0.3f);
      EXPECT_LE(glowing, monster->get<Mob>()->isBigMonster ? 0.91f : longest + 0.01f);
      EXPECT_GT(widest, 1.1f);
      EXPECT_EQ(showedArea, strikesArea);
      EXPECT_TRUE(wasHeard);
      sweep();
    }
}

// Monsters grow with their level, and larger ones stop farther away.
TEST_F(Den, monstersOfEverySizeStrikeFromBesideTheirPrey) {
  for (const Ref<SceneObject>& model : allMonsters())
    for (const float growth : {1.2f, 2.f}) {
      const auto kind = model->get<AIController>();
      if (std::ranges::count(kind->behaviorsList, BEHAVIORS::COMBAT_MELEE) == 0) continue;
      SCOPED_TRACE(model->name + " times " + std::to_string(growth));
      engine::random().seed(1);  // makes the result independent of earlier monsters
      Creature& prey = hero({10, 10});
      const auto monster = engine::spawn(model, {Vec2{7, 10}});
      game.frame();
      if (monster->get<Mob>()->autoSetScale) monster->localScale(model->localScale() * growth);
      monster->get<AIController>()->FitAgent();
      if (monster->get<AI_Sleeping>()) monster->get<AIController>()->_target = &prey.object();
      pass(5);
      EXPECT_LT(prey.HP, 1000);
      const bool jumps = std::ranges::any_of(kind->behaviorsList, [](BEHAVIORS behaviour) {
        return behaviour == BEHAVIORS::TELEPORTER || behaviour == BEHAVIORS::COMBAT_4LEG_JUMP;
      });
      if (monster->isActive() && !jumps)
        EXPECT_GT(distance(Vec2(monster->position()), Vec2(prey.object().position())),
                  0.7f * std::min(monster->localScale().x, 1.2f));
      sweep();
    }
}
