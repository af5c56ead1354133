#pragma once

#include <vector>

#include "game/combat/creature/creature.h"

enum class PetBonusTypes : int;

// The result of a hit on a monster. The attacker's game decides it for all players.
enum class HitOutcome { Unknown, Plain, Critical, Dodged };

// A hit that passes through the stages. Each stage changes it for the following ones. `critical` is
// the critical chance so far.
struct Hit : HitTerms {
  DamageStruct damage;
  DamageStruct incoming;  // the original damage
  engine::Vec2 popupPosition;

  // The victim as a more specific class; the others are empty
  engine::Ref<Character> hero;
  engine::Ref<Mob> monster;  // also set for companions
  engine::Ref<MobPet> companion;

  // The attacker, if the source is a controller
  engine::Ref<Controller> attacker;
  engine::Ref<PlayerController> player;  // the same controller; empty: an AI
  engine::Ref<Creature> attackerCreature;
  engine::Ref<Character> attackerHero;  // empty: a monster
  engine::Ref<MobPet> attackerCompanion;
  std::vector<int> effectLevels;  // one per entry in `effects`; -1: not on the attacker's weapons

  ArmorStruct armor;         // the part of the victim's armour that counts
  float critDamageMod = 0;   // added to the critical hit factor
  bool blocking = false;     // was guarding, or a perk did, even if the shield did not hold
  bool blocked = false;      // by the shield, or ignored by the victim
  bool autoBlocked = false;  // a perk raised the shield
  bool isCritical = false;
  std::vector<engine::Ref<Buff>> addBuffToSourceAfterKill;

  bool isDecidedByVictim = false;  // always calculated by the victim's game
  int reporter = 0;                // player whose game sent the hit; 0: none

  HitOutcome outcome = HitOutcome::Unknown;  // known if another game has sent it
  DamageStruct beforeArmour;
};

enum class HitStep {
  Go,       // continue with the next stage
  Negated,  // dodged or blocked; a projectile may then hit one more target
  Ended,    // no damage, but it counts as a hit
};
using HitStage = HitStep (*)(Creature& victim, Hit& hit);

// Includes the untyped channel, which comparisons ignore.
inline float totalOf(const DamageStruct& damage) { return static_cast<float>(damage); }

// Return the sum of all perks or skills of this type; 0 for an empty reference.
float valueOf(const engine::Ref<Character>& hero, PerkEffectTypes type);
float valueOf(const engine::Ref<MobPet>& companion, PerkEffectTypes type);
float valueOf(const engine::Ref<MobPet>& companion, PetBonusTypes type);

// Whether it is a monster of this class. False for heroes and null.
bool isOfClass(const Creature* creature, MobClassess kind);

// Factors for groups of channels.
struct GroupFactors {
  float physical = 1, magical = 1, elemental = 1;
};
void multiply(DamageStruct& damage, const GroupFactors& factors);

// Returns the direction back along the projectile's path. For a friend's projectile, it is the
// direction to the shooter.
engine::Vec2 directionToShooter(const Creature& victim, const Hit& hit);

// Adds a copy of a shared effect with this duration. Does nothing if `model` is empty.
void addTimedEffect(Creature& creature, const engine::Ref<IEffect>& model, float seconds);
void addTimedEffect(Creature& creature, const engine::Ref<IEffect>& model, float seconds,
                    float value);

// Angles and distances are between victim and attacker.
float facingFactor(float degreesOffFront);
float rangeFactor(float squaredDistance, float penaltyRelief);  // for shots; penaltyRelief: 0 to 1

// Colours of damage texts. Without a damage type, the hit is shown as effective.
engine::Colour monsterDamageColour(c::DamageTypes mainType, c::ArmorTypes armour);
engine::Colour heroDamageColour(c::DamageTypes mainType, const ArmorStruct& armour);

// The steps of a hit
Hit beginHit(Creature& victim, const DamageStruct& damage, const HitTerms& terms);
void deal(Creature& victim, Hit& hit);  // shows the hit, and applies it if this game decides
void takeHit(Creature& victim, Hit& hit);

// Runs the stages until one of them ends the hit.
HitStep passStages(Creature& victim, Hit& hit);

// Called if the victim has no health left: rewards the killer and lets the victim die.
void onKilled(Creature& victim, Hit& hit);

// Opening
HitStep afterHitDefence(Creature& victim, Hit& hit);
HitStep damageTakenPercent(Creature& victim, Hit& hit);
HitStep facing(Creature& victim, Hit& hit);
HitStep projectileRange(Creature& victim, Hit& hit);
HitStep weaponEffects(Creature& victim, Hit& hit);
HitStep limitArmourBypass(Creature& victim, Hit& hit);
HitStep firstReaction(Creature& victim, Hit& hit);  // a ring's dodge, or a monster turning around
HitStep towerPoison(Creature& victim, Hit& hit);
HitStep announce(Creature& victim, Hit& hit);

// Avoidance
HitStep boneCloakNotice(Creature& victim, Hit& hit);
HitStep mirrorPassives(Creature& victim, Hit& hit);
HitStep dodgeAndArmour(Creature& victim, Hit& hit);
HitStep defenceIgnored(Creature& victim, Hit& hit);
HitStep companionPiercing(Creature& victim, Hit& hit);
HitStep emptyBowl(Creature& victim, Hit& hit);

// Attacker's powers, victim's percentages
HitStep heroAttackerPowers(Creature& victim, Hit& hit);
HitStep heroPercentages(Creature& victim, Hit& hit);
HitStep darkWizardShield(Creature& victim, Hit& hit);
HitStep monsterResistances(Creature& victim, Hit& hit);

// Block
HitStep shieldBlock(Creature& victim, Hit& hit);

// Additional effects, criticals, armour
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
