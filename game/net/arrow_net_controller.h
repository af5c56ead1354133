#pragma once

#include "game/combat/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// A projectile that all players see. It only hits in its owner's game, except for an ArrowForTrap,
// which hits each hero in his own game.
class ArrowNetController : public EntityEventListener<ArrowState> {
 public:
  bool instantiateOnAwake = false;                // the host replaces the scene's object
  engine::Ref<engine::SceneObject> customObject;  // the part that flies; empty: the whole object

  void started() override;
  void Attached() override;
  void SimulateOwner() override;
  void ChangeEnableState(bool enabled);
  void stopSendingPlace();               // stops copies from following the owner
  void stickIn(const Creature& victim);  // for all players
  void showPowerTrail();                 // shows its trail in all games

 private:
  engine::Ref<engine::SceneObject> flying() const;
  void followPowerTrail();
  void followDamage();
  void followThrower();
  void followVictim();

  bool gleams_ = false;
};
