#pragma once

#include <vector>

#include "game/combat/creature/creature.h"

enum class PetBonusTypes : int;

// How a hit on a monster went, as the attacker's game decides for all.
enum class HitOutcome { Unknown, Plain, Critical, Dodged };

// One hit on its way through the stages. Each changes it in place; later ones read what the ones
// before wrote. Of the terms, critical is the chance so far.
struct Hit : HitTerms {
  DamageStruct damage;
  DamageStruct offered;  // as it came
  engine::Vec2 popupPosition;

  // The victim once more, as what it is; the others are none
  engine::Ref<Character> hero;
  engine::Ref<Mob> monster;  // companions too
  engine::Ref<MobPet> companion;

  // Who struck, when a controller did
  engine::Ref<Controller> attacker;
  engine::Ref<PlayerController> player;  // the same, steered by a player; none: by an AI
  engine::Ref<Creature> attackerCreature;
  engine::Ref<Character> attackerHero;  // none: a monster
  engine::Ref<MobPet> attackerCompanion;
  std::vector<int> effectLevels;  // of each of `effects` on the attacker's weapons; -1: none

  ArmorStruct armor;         // what of the victim's armour counts
  float critDamageMod = 0;   // added to the factor of a critical hit
  bool blocking = false;     // it held its guard, or a perk did, whether or not the shield held
  bool blocked = false;      // the shield took the hit, or the victim ignored it
  bool autoBlocked = false;  // a perk raised the guard
  bool isCritical = false;
  std::vector<engine::Ref<Buff>> addBuffToSourceAfterKill;

  bool isVictims = false;  // his game reckons it, whoever struck: as each shot of a trap
  int teller = 0;          // the player who has told of this harm, since his hero did it; 0: nobody

  HitOutcome outcome = HitOutcome::Unknown;  // known from the start: another game has told it
  DamageStruct struck;                       // what met the armour
};

enum class HitStep {
  Go,       // on to the next stage
  Negated,  // dodged or blocked: a projectile may hit one more target
  Ended,    // the victim takes nothing, yet the hit counts
};
using HitStage = HitStep (*)(Creature& victim, Hit& hit);

// With the untyped channel, unlike comparisons.
inline float totalOf(const DamageStruct& damage) { return static_cast<float>(damage); }

// The sum of what perks or skills give. None has none.
float valueOf(const engine::Ref<Character>& hero, PerkEffectTypes type);
float valueOf(const engine::Ref<MobPet>& companion, PerkEffectTypes type);
float valueOf(const engine::Ref<MobPet>& companion, PetBonusTypes type);

// A monster of that class; heroes and none are of no class.
bool isOfClass(const Creature* creature, MobClassess kind);

// Factors for groups of channels.
struct GroupFactors {
  float physical = 1, magical = 1, elemental = 1;
};
void multiply(DamageStruct& damage, const GroupFactors& factors);

// Where its projectile came from. Of a friend's, only the shooter is known here.
engine::Vec2 wayBack(const Creature& victim, const Hit& hit);

// Gives a copy of a shared effect that lasts so many seconds. No asset, no effect.
void addFor(Creature& creature, const engine::Ref<IEffect>& model, float seconds);
void addFor(Creature& creature, const engine::Ref<IEffect>& model, float seconds, float value);

// Rules by numbers. Angles and distances are those between victim and attacker.
float facingFactor(float degreesOffFront);
float rangeFactor(float squaredDistance, float penaltyRelief);  // of a shot; relief 0 to 1

// What the texts of hits look like. Without a type: as an effective hit.
engine::Colour monsterDamageColour(c::DamageTypes mainType, c::ArmorTypes armour);
engine::Colour heroDamageColour(c::DamageTypes mainType, const ArmorStruct& armour);

// The whole road of a hit.
Hit beginHit(Creature& victim, const DamageStruct& damage, const HitTerms& terms);
void deal(Creature& victim, Hit& hit);  // in the game that reckons it, which tells the others
void takeHit(Creature& victim, Hit& hit);

// Runs all stages until one of them ends the hit.
HitStep passStages(Creature& victim, Hit& hit);

// After the stages, when the victim has no health left: who is paid, and its death.
void killed(Creature& victim, Hit& hit);

// Opening
HitStep afterHitDefence(Creature& victim, Hit& hit);
HitStep damageTakenPercent(Creature& victim, Hit& hit);
HitStep facing(Creature& victim, Hit& hit);
HitStep projectileRange(Creature& victim, Hit& hit);
HitStep weaponEffects(Creature& victim, Hit& hit);
HitStep limitArmourBypass(Creature& victim, Hit& hit);
HitStep firstReaction(Creature& victim, Hit& hit);  // a ring's dodge, or a monster turns around
HitStep towerPoison(Creature& victim, Hit& hit);
HitStep announce(Creature& victim, Hit& hit);

// Avoidance
HitStep boneCloakNotice(Creature& victim, Hit& hit);
HitStep mirrorPassives(Creature& victim, Hit& hit);
HitStep dodgeAndArmour(Creature& victim, Hit& hit);
HitStep defenceIgnored(Creature& victim, Hit& hit);
HitStep companionPiercing(Creature& victim, Hit& hit);
HitStep emptyBowl(Creature& victim, Hit& hit);

// Attacker's powers, defender's percentages
HitStep heroAttackerPowers(Creature& victim, Hit& hit);
HitStep heroPercentages(Creature& victim, Hit& hit);
HitStep darkWizardShield(Creature& victim, Hit& hit);
HitStep monsterResistances(Creature& victim, Hit& hit);

// Block
HitStep shieldBlock(Creature& victim, Hit& hit);

// Riders, criticals, armour
HitStep vampireAttackers(Creature& victim, Hit& hit);
HitStep stunningAttackers(Creature& victim, Hit& hit);
HitStep heroOnHit(Creature& victim, Hit& hit);
HitStep flatFactors(Creature& victim, Hit& hit);
HitStep criticalHit(Creature& victim, Hit& hit);
HitStep armour(Creature& victim, Hit& hit);

// Elements
HitStep elementalEffects(Creature& victim, Hit& hit);

// Late rules
HitStep ghostsAndTraps(Creature& victim, Hit& hit);
HitStep alertAndCounterShot(Creature& victim, Hit& hit);
HitStep fullDefence(Creature& victim, Hit& hit);
HitStep lastChance(Creature& victim, Hit& hit);
HitStep damageSpread(Creature& victim, Hit& hit);
HitStep stagger(Creature& victim, Hit& hit);
HitStep reflections(Creature& victim, Hit& hit);
HitStep heavyHitAchievement(Creature& victim, Hit& hit);
