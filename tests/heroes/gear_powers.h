#pragma once

#include <functional>
#include <map>

#include "bout.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"

// Tests in fights whether equipment does what its cards promise, in the units of the cards.
class GearPowers : public Bout {
 protected:
  struct Power {
    const char* name;  // of the effect, without its group
    Says says;
    std::function<float()> measure;
    float promised = 0;  // 0: use the number on the card
    float scatter = 0;   // tolerance for random results
    const char* wearer = "CharacterWarrior";
  };

  GearPowers();

  // Tables by the first part of the effects' names. Every new effect needs a row.
  std::map<std::string, std::vector<std::vector<Power>>> families;

  // Tests each effect with the game's items that can have it, both with and without the effect.
  void check(const std::string& family);
  void check(const std::string& family, const Power& power);

  // Returns the damage of a hit, and heals the victim again.
  float hit(Creature& victim, const DamageStruct& damage, HitTerms terms);
  // Returns the damage that the hero takes from a hit from the front.
  float taken(const DamageStruct& damage = 100, float critical = -100);
  void slay(Mob& victim);  // in one blow, with the hero's weapon
  float priceOf(const char* skill);
  float points();
  float reach();
  float gainsFrom(const char* sphere, float Character::*what);
  MobPet& companion();

 private:
  std::vector<Power> ofWeapons(), commonOfWeapons();
  std::vector<Power> ofArmour(), commonOfArmour(), ofQuivers();
  std::vector<Power> ofRings(), commonOfRings();
  std::vector<Power> ofArtifacts(), commonOfArtifacts();
  std::vector<Power> ofCurses();
};
