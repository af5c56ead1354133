#pragma once

#include "game/combat/creature/creature.h"
#include "game/monsters/forward.h"

// What the files of the effects share.
namespace effects {

// Kinds that act and are over: heals, antidotes, thrown knives, teleports. False: it is none.
bool actAtOnce(Creature& creature, const engine::Ref<IEffect>& effect, const EffectTerms& terms);

// Whether other players are told of it. Of what acts at once, or makes something, they see the
// rest.
bool travels(BuffTypes kind);
// Health or mana at once, or a cure. Each gets it in his own game, and all see it.
bool heals(BuffTypes kind);

// Ends the wounds that forbid healing or turn it round. For whatever heals completely, which would
// be used up for nothing, or kill.
void closeWounds(Creature& creature);

// Ends all that weakens it. Time stands still for the fallen, so it would be there for ever, or
// again when they get up.
void endDebuffs(Creature& creature);

float flamesIn(float seconds);  // how often burning hurts in that time

// Brings up to date what all listed effects make together: pace, colour, lights. After a change of
// the list.
void refresh(Creature& creature, const IEffect& changed);

// A removal by kind puts the kind's sums back to what items and perks give: the timed buffs of the
// kind end, and those of other kinds that count in the same sums.
void endTimed(Creature& creature, BuffTypes kind);

// Whether a removal by kind switches off what the kind switches on, even when none is listed.
bool endsUnlisted(BuffTypes kind);

// A creature that fights for a hero as long as the buff lasts.
void summon(Character& hero, const Buff& buff);
void dismiss(Character& hero);
// Where a summoned creature can appear: within the range, and not behind something.
engine::Vec2 freeSpotNear(const Creature& summoner, float range);
void carryNothing(Mob& summoned);  // its death pays nothing

// What a hero's perks let through of the damage that a wound or poison does at its beginning.
float throughIronWill(const Creature& creature, float damage);

void refreshBars(const Creature& creature);  // of a hero, in the HUD

}  // namespace effects
