#pragma once

#include "engine/core/component.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/monsters/forward.h"

class PlayerController;

// A creature that heroes can hire. It is not on every floor.
class MercenaryController : public engine::Component {
 public:
  int minFloor = 5;  // the depth from which the later chance holds
  float chanceBeforeMinFloor = 0.05f;
  float chanceAfterMinFloor = 0.3f;
  float replaceChance = 0.25f;
  int replaceMinFloor = 20;
  engine::Ref<engine::SceneObject> replaceObject;  // may come in its place

  static constexpr int mostHired = 2;  // by one hero

  static float RoundToFraction(float value, float fraction);  // halves: to the even multiple
  static int GetHiringGemsPrice(engine::Ref<Creature> creature);
  // master: none: whoever stands at his stand, or the first player.
  static void SetAsMercenary(engine::Ref<Creature> creature,
                             engine::Ref<PlayerController> master = {});
  static int hiredBy(const Character& hero);

  void started() override;

 private:
  engine::Routine makeOffer();
  bool isOffered() const;
  void prepare();
  void leave();
};

// Where a creature waits to be hired.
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
