#pragma once

#include "game/heroes/kinds.h"

class Character;
class Event_PerkLook;
class Mob;
struct PassiveVisualEffect;

// Shares the visible effects of perks, since only a hero's own game knows the perks.
namespace perk_looks {

void tell(Character& hero, PassiveSkillTypes perk, const PassiveVisualEffect& look);
void tellEnd(Character& hero, PassiveSkillTypes perk);  // for all effects on the hero
void tell(Mob& companion, PassiveSkillTypes perk, int level);
void hear(const Event_PerkLook& event);

}  // namespace perk_looks
