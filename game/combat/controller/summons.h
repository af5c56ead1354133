#pragma once

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"

class PetUI_container;

// Shared by all ways of summoning.
namespace summons {

// Returns the living summon with the least health below `bound`, or the first one if there is none.
engine::Ref<engine::SceneObject> weakest(const Controller& master, float bound);
// Removes the summon. It stays in its master's list until the next clean-up.
void dismiss(const engine::Ref<engine::SceneObject>& summon);
void dismissBeyond(const Controller& master, int limit);

engine::Ref<Buff> shieldBuff(const Controller& master);  // for summons, from a book or shield

// Makes the summon follow its master, and adds the master's effects for companions.
void follow(Controller& master, Mob& summon);

// Steps of a summoning, after the creature was created and has its level.
void bind(Controller& master, Mob& summon);    // follow(), and reports its death to the master
void enlist(Controller& master, Mob& summon);  // into the master's list and HUD, for all floors
void showArrival(const Mob& summon, engine::Vec2 heardAt);

enum class Way { Skill, Item, Altar };
// Counts a summoning in the hero's statistics, but only in the game of the hero's player.
void recordSummoning(Creature& hero, Way way);

engine::Ref<PetUI_container> companionBar();  // part of the HUD; empty outside a run
void showInHud(const engine::Ref<Creature>& companion, const engine::Ref<engine::Picture>& icon);

}  // namespace summons
