#pragma once

#include <functional>
#include <map>

#include "bout.h"
#include "game/items/equipment.h"
#include "game/items/item_effect.h"

// Measures in a fight what the powers of worn things promise, in the units of their cards.
class GearPowers : public Bout {
 protected:
  struct Power {
    const char* name;  // of the effect, without the family
    Says says;
    std::function<float()> measure;
    float promised = 0;  // 0: the number on the card
    float scatter = 0;   // how far luck may move it
    const char* wearer = "CharacterWarrior";
  };

  GearPowers();

  // Tables by the first half of the effects' names. A new effect gets a row in one of them.
  std::map<std::string, std::vector<std::vector<Power>>> families;

  // Finds things of the game that can have these powers, and wears them with and without.
  void check(const std::string& family);
  void check(const std::string& family, const Power& power);

  float hit(Creature& victim, const DamageStruct& damage, HitTerms terms);  // and heals it again
  float taken(const DamageStruct& damage = 100, float critical = -100);     // by a blow from ahead
  void slay(Mob& victim);  // with his weapon, at one blow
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
