#pragma once

#include "game/dungeon/usables/usable_object.h"

// Belongs to a hero: another player holds the button there to revive him.
class UO_RessurectCreature : public IUOPress {
 public:
  engine::Ref<Creature> parentCreature;

  void Initialize() override;
  bool Condition(engine::Ref<Creature> hero) override;
  bool comesFirst() const override { return true; }
  void physicsStep() override;
  void OnUse() override;

 private:
  engine::Ref<engine::Collider> area_;
};
