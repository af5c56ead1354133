#pragma once

#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

class PoisonTrigger;
class RandomSprite;

// Makes a puddle look the same for all players. Each game places its own.
class BloodNetController : public EntityEventListener<BloodState> {
 public:
  engine::Ref<engine::Sprite> SR();
  engine::Ref<PoisonTrigger> PT();
  engine::Ref<RandomSprite> RS();
  void Attached() override;
  void DisableAfter(float time);
  float timeLeft() const;  // seconds until it disappears; 0: already gone
  void SendRandomIndex(int index);
  void SendChangeBloodEvent(bool) {}  // sent with the state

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
