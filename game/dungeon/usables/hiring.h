#pragma once

#include "engine/core/component.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/monsters/forward.h"

class PlayerController;

// A creature that can be hired. It is only there by chance.
class MercenaryController : public engine::Component {
 public:
  int minFloor = 5;  // from this depth on, the second chance is used
  float chanceBeforeMinFloor = 0.05f;
  float chanceAfterMinFloor = 0.3f;
  float replaceChance = 0.25f;
  int replaceMinFloor = 20;
  engine::Ref<engine::SceneObject> replaceObject;  // may appear instead

  static constexpr int mostHired = 2;  // per hero

  static float RoundToFraction(float value, float fraction);  // halves: to the even multiple
  static int GetHiringGemsPrice(engine::Ref<Creature> creature);
  // If `master` is empty, it is the hero at the creature, else that of the player who acted last.
  static void SetAsMercenary(engine::Ref<Creature> creature,
                             engine::Ref<PlayerController> master = {});
  static int countHiredBy(const Character& hero);

  void started() override;

 private:
  engine::Routine makeOffer();
  bool isOffered() const;
  void prepare();
  void leave();
};

// The object that heroes use to hire a creature.
class UO_Hiring : public IUO_NPC {
 public:
  // Caches
  engine::Ref<AIController> ai;
  engine::Ref<Creature> npc;

  void created() override;
  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  void OnStay() override;
  void OnUse() override;
  void frame() override;
  void lateFrame() override;
  bool IsOutOfCombat() const;
};
