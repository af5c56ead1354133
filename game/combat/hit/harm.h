#pragma once

#include <functional>

#include "game/combat/creature/creature.h"

class Event_Fate;
class Event_Harm;
class Event_HarmKilled;
class Event_Push;

// What cards, skills and blows do besides a blow's damage. In a shared raid every player's game
// sees each blow pass, but one alone decides for each creature. Whoever goes these three ways need
// not ask which, and works alone as for a host and a guest:
//   if (harm::happens(bearer, 30)) ...  throws the dice once for all
//   co_await harm::fate(victim);        now it is known whether it lives
//   harm::hurt(victim, damage);         and so on: whoever owns the victim reckons it
namespace harm {

bool isAnothers(const Creature& creature);  // the game of another player decides for it

// --- Once ---

// False in all games but that of the card's bearer, who tells the others what comes of it.
bool happens(const Creature& bearer, float percent);
// The bearer of what a blow does to its victim. Heroes and companions defend themselves, as only
// their own player's game knows. Attacker: none, when no creature struck.
const Creature& judge(const Creature& victim, const engine::Ref<Creature>& attacker);

// --- When its owner has answered ---

// Until all that was done to it here counts there. Takes no time when it is this player's.
engine::Routine fate(engine::Ref<Creature> victim);

// --- To its owner ---

void hurt(Creature& victim, const DamageStruct& damage, const HitTerms& terms = {});
enum class Meter { Poison, Bleeding, Petrification };
void fill(Creature& victim, Meter meter, float value, std::function<void()> whenFull = {});
void push(Creature& victim, engine::Vec2 from, float strength);
void throwBack(Creature& attacker, float strength);  // from whomever it faces
// A part of him was struck that breaks.
void wearPart(const Creature& boss, const DamageStruct& damage);
// What the victim's perks, gear and buffs give back; attacker: none, when no creature struck. The
// victim's owner alone does it: only he knows what it wears.
void reflect(const Creature& victim, const engine::Ref<Creature>& attacker, float damage);
// Whoever dealt the hit that others of this player now bear. None: another player's game reckons
// his blows, and would let nothing happen here.
engine::Ref<engine::Object> sourceHere(const engine::Ref<engine::Object>& source);

// --- What other players tell ---

// Whether a player's program may do it, by his number in the session. Players harm no friends: what
// hurts a hero or his companion is reckoned by the host, or by whoever owns him.
bool isAllowed(const Creature& victim, int player);
void creditKill(const Creature& victim, int player);  // to whoever has told of the harm
void hear(const Event_Fate& event);
void hear(const Event_Harm& event);
void hear(const Event_HarmKilled& event);
void hear(const Event_Push& event);

}  // namespace harm
