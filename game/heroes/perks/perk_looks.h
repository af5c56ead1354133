#pragma once

#include "game/heroes/kinds.h"

class Character;
class Event_PerkLook;
class Mob;
struct PassiveVisualEffect;

// Only a hero's own game knows his perks. So it tells the others what these show.
namespace perk_looks {

void tell(Character& hero, PassiveSkillTypes perk, const PassiveVisualEffect& look);
void tellEnd(Character& hero, PassiveSkillTypes perk);  // of all that it shows on him
void tell(Mob& companion, PassiveSkillTypes perk, int level);
void hear(const Event_PerkLook& event);

}  // namespace perk_looks
