#pragma once

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"

class PetUI_container;

// Shared by all ways of summoning.
namespace summons {

// Returns the living summon with the least health below `bound`, or the first one if there is none.
engine::Ref<engine::SceneObject> weakest(const Controller& master, float bound);
// Kills the summon. It stays in its master's list until the next clean-up.
void dismiss(const engine::Ref<engine::SceneObject>& summon);
void dismissBeyond(const Controller& master, int limit);

engine::Ref<Buff> shieldBuff(const Controller& master);  // for summons, from his book or shield

void follow(Controller& master, Mob& summon);  // it fights for him, with the effects for companions

// Steps of a summoning, after the creature was created and has its level.
void bind(Controller& master, Mob& summon);    // makes it follow him, and reports its death
void enlist(Controller& master, Mob& summon);  // adds it to his list and HUD, for all floors
void showArrival(const Mob& summon, engine::Vec2 heardAt);

enum class Way { Skill, Item, Altar };
void recordSummoning(Creature& hero,
                     Way way);  // for the hero's statistics; only in his player's game

engine::Ref<PetUI_container> companionBar();  // part of the HUD; empty outside a run
void showInHud(const engine::Ref<Creature>& companion, const engine::Ref<engine::Picture>& icon);

}  // namespace summons
