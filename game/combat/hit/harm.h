#pragma once

#include "game/combat/creature/creature.h"

class Event_Harm;
class Event_HarmKilled;
class Event_Push;

// What comes of a blow in the game of one player alone: the poison of his weapon, the lightning
// that leaps on, the thorns of his armour. Whoever owns the victim reckons it.
namespace harm {

enum class Meter { Poison, Bleeding, Petrification };

bool isAnothers(const Creature& creature);  // the game of another player decides for it
void hurt(Creature& victim, const DamageStruct& damage, const HitTerms& terms = {});
bool fill(Creature& victim, Meter meter, float value);  // true: it was full here
void push(Creature& victim, engine::Vec2 from, float strength);
void throwBack(Creature& attacker, float strength);  // from whomever it faces
// Whoever dealt the hit that others of this player now bear. None: another player's game reckons
// his blows, and would let nothing happen here.
engine::Ref<engine::Object> sourceHere(const engine::Ref<engine::Object>& source);
// What the victim's perks, gear and buffs give back; attacker: none, when no creature struck. The
// victim's owner alone does it: only he knows what it wears.
void reflect(const Creature& victim, const engine::Ref<Creature>& attacker, float damage);
// A part of him was struck that breaks. Tells the player whose game decides for him.
void wearPart(const Creature& boss, const DamageStruct& damage);
// Whether a player's program may do it, by his number in the session. Players harm no friends: what
// hurts a hero or his companion is reckoned by the host, or by whoever owns him.
bool isAllowed(const Creature& victim, int player);
bool isForAnother();  // the hit being dealt is that of a friend, who is told if it kills
void hear(const Event_Harm& event);
void hear(const Event_HarmKilled& event);
void hear(const Event_Push& event);

}  // namespace harm
