#pragma once

#include <functional>

#include "game/combat/creature/creature.h"

class Event_Fate;
class Event_Harm;
class Event_HarmKilled;
class Event_Push;

// Side effects of cards, skills and attacks. In a shared raid, every player's game sees each
// attack, but only one decides about each creature. Code that uses these functions need not care
// which one, and also works offline:
//   if (harm::rollChance(bearer, 30)) ...  rolls the dice in only one game
//   co_await harm::awaitOutcome(victim);   waits until it is known whether the victim lives
//   harm::hurt(victim, damage);            is calculated by the victim's owner
namespace harm {

// Whether another player's game decides for the creature, so that its attacks, for example, are
// only shown here. Always false offline. Until a creature is shared, both this and its NetConfirm()
// are false online.
bool isRemote(const Creature& creature);

// --- Chances ---

// Rolls the dice, but always returns false if another player's game owns the bearer of the card.
// That game sends the results.
bool rollChance(const Creature& bearer, float percent);
// Returns the creature whose game rolls for the side effects of a hit. Heroes and companions do
// this themselves, as only their own player's game knows their defence. The attacker may be empty.
const Creature& decidingCreature(const Creature& victim, const engine::Ref<Creature>& attacker);

// --- Waiting for the owner ---

// Waits until the owner has applied everything that was done to the victim. Returns at once if this
// game is the owner.
engine::Routine awaitOutcome(engine::Ref<Creature> victim);

// --- Effects calculated by the owner ---

void hurt(Creature& victim, const DamageStruct& damage, const HitTerms& terms = {});
enum class Meter { Poison, Bleeding, Petrification };
void fill(Creature& victim, Meter meter, float value, std::function<void()> whenFull = {});
void push(Creature& victim, engine::Vec2 from, float strength);
void throwBack(Creature& attacker, float strength);  // away from where it looks
// Damages a breakable part of a boss.
void sendPartDamage(const Creature& boss, const DamageStruct& damage);
// Returns damage to the attacker because of the victim's perks, equipment and buffs. Only the
// victim's owner does this, as no other game knows the equipment. The attacker may be empty.
void reflect(const Creature& victim, const engine::Ref<Creature>& attacker, float damage);
// Returns the source to use for further damage to this player's creatures. It is empty for another
// player's attacker: the hit would be left to that game, and nothing would happen here.
engine::Ref<engine::Object> localSource(const engine::Ref<engine::Object>& source);

// --- Messages from other players ---

// Whether this player, given by number in the session, may hurt the victim. Players do not hurt
// friends, so only the host and a creature's owner may damage heroes or companions.
bool isAllowed(const Creature& victim, int player);
void creditKill(const Creature& victim, int player);  // to the player who sent the damage
void hear(const Event_Fate& event);
void hear(const Event_Harm& event);
void hear(const Event_HarmKilled& event);
void hear(const Event_Push& event);

}  // namespace harm
