#pragma once

#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class PoisonTrigger;
class RandomSprite;

// A puddle looks the same to all players. Where it lies, each game decides for itself.
class BloodNetController : public EntityEventListener<BloodState> {
 public:
  engine::Ref<engine::Sprite> SR();
  engine::Ref<PoisonTrigger> PT();
  engine::Ref<RandomSprite> RS();
  void Attached() override;
  void DisableAfter(float time);
  float timeLeft() const;  // until then; 0: it is off
  void SendRandomIndex(int index);
  void SendChangeBloodEvent(bool) {}  // the state tells it

 private:
  void ApplyBloodState_RandomSprite();
  void ApplyBloodState_Poison();

  // Caches
  engine::Ref<engine::Sprite> _sr;
  engine::Ref<PoisonTrigger> _pt;
  engine::Ref<RandomSprite> _rs;
  engine::RoutineHandle switchOff;
  double driesAt_ = 0;
};
