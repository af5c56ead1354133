#pragma once

#include "game/dungeon/usables/usable_object.h"

// Attached to a hero. Another player can hold the use button here to revive the dead hero.
class UO_RessurectCreature : public IUOPress {
 public:
  engine::Ref<Creature> parentCreature;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  bool hasPriority() const override { return true; }
  void physicsStep() override;
  void OnUse() override;

 private:
  engine::Ref<engine::Collider> area_;
};
