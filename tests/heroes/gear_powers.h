#pragma once

#include <functional>

#include "game/items/equipment.h"
#include "game/items/item_effect.h"
#include "game/ui/inventory/inventory_manager.h"
#include "tests/input/duel.h"

// Measures in a fight what the powers of worn things promise, in the units of their cards.
class GearPowers : public Duel {
 protected:
  // What the number on the card is, between a measure without the power and one with it.
  enum class Says { Plus, PercentMore, PercentLess, OnlyThatItRises };
  struct Power {
    const char* name;  // of the effect, without the family
    Says says;
    std::function<float()> measure;
    float promised = 0;  // 0: the number on the card
    float scatter = 0;   // how far luck may move it
    const char* wearer = "CharacterWarrior";
  };

  InventoryManager& bag = services->add<InventoryManager>();
  engine::Ref<PlayerController> player;
  engine::Ref<Character> hero;

  GearPowers();
  // Finds things of the game that can have these powers, and wears them with and without.
  void check(const std::string& family, const std::vector<Power>& powers);

  Mob& foe(engine::Vec2 at = {0.9f, 0}, MobClassess kind = MobClassess::OTHER);
  float strike(Mob& victim, const DamageStruct& damage = 100);  // by the main skill; what it costs
  float hit(Creature& victim, const DamageStruct& damage, HitTerms terms);  // and heals it again
  float taken(const DamageStruct& damage = 100, float critical = -100);     // by a blow from ahead
  void slay(Mob& victim);  // with his weapon, at one blow
  float percentOf(int tries, const std::function<bool()>& happens);
  float paceOf(bool fighting);
  float priceOf(const char* skill);

  std::vector<engine::Ref<engine::SceneObject>> others;  // gone before the next measure

  void newHero(const char* name);
  void putOn(const engine::Ref<SO_Item>& item);

 private:
  float measure(const Power& power, const engine::Ref<SO_Item>& worn);
};
