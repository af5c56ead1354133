#pragma once

#include "game/combat/creature/creature.h"
#include "game/monsters/forward.h"

// Shared by the files about effects.
namespace effects {

// Applies effects without duration: heals, antidotes, thrown knives, teleports. Returns false if
// the effect is of another kind.
bool applyInstantEffect(Creature& creature, const engine::Ref<IEffect>& effect,
                        const EffectTerms& terms);

// Whether the effect is sent to other players. Instant effects and those that create objects are
// not: their results are sent anyway.
bool isSentToPeers(BuffTypes kind);
// Whether it restores health or mana at once, or cures. Every player receives it in their own game,
// and all can see it.
bool heals(BuffTypes kind);

// Removes wounds that prevent or invert healing. Needed before healing completely, which would
// otherwise be wasted, or even kill.
void endHealingBlocks(Creature& creature);

// Removes all debuffs. The effects of fallen heroes do not run out, so debuffs would last forever
// or return when the hero is revived.
void endDebuffs(Creature& creature);

float burnTicksIn(float seconds);  // number of damage ticks from burning in that time

// Updates speed, colour and lights, which depend on all effects. Call it after changing the list.
void refresh(Creature& creature, const IEffect& changed);

// Removing effects by kind resets the totals of that kind to what items and perks give. So this
// ends all timed buffs of the kind, and those of other kinds that change the same totals.
void endTimedBuffs(Creature& creature, BuffTypes kind);

// Whether removing this kind clears its flag even if no such effect is listed.
bool clearsFlagUnlisted(BuffTypes kind);

// Summons a creature that fights for the hero as long as the buff lasts.
void summon(Character& hero, const Buff& buff);
void dismiss(Character& hero);
// Returns a point within range where a summoned creature can appear, with nothing in between.
engine::Vec2 freeSpotNear(const Creature& summoner, float range);
void removeRewards(Mob& summoned);  // its death gives no reward

// Returns the damage that a wound or poison deals when it starts, after a hero's perks.
float reducedByIronWill(const Creature& creature, float damage);

void refreshBars(const Creature& creature);  // a hero's bars in the HUD

}  // namespace effects
