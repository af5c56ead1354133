#pragma once

#include "game/combat/forward.h"
#include "game/net/protocol/listeners.h"
#include "game/net/protocol/states.h"

// A projectile that all players see. Only its owner's hits anything, but an ArrowForTrap strikes
// each player in his own game.
class ArrowNetController : public EntityEventListener<ArrowState> {
 public:
  bool instantiateOnAwake = false;                // the host replaces the scene's object
  engine::Ref<engine::SceneObject> customObject;  // the part that flies; none: all of it

  void started() override;
  void Attached() override;
  void SimulateOwner() override;
  void ChangeEnableState(bool enabled);
  void stayHere();                       // peers leave it where it is
  void stickIn(const Creature& victim);  // for all players
  void gleam();                          // on their screens, too

 private:
  engine::Ref<engine::SceneObject> flying() const;
  void followGleam();
  void followDamage();
  void followThrower();
  void followVictim();

  bool gleams_ = false;
};
