#pragma once

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"

class PetUI_container;

// What all ways of summoning share.
namespace summons {

// The living one with the least health below the bound; the first when there is none.
engine::Ref<engine::SceneObject> weakest(const Controller& master, float bound);
// It stays in its master's list until the next clean-up.
void dismiss(const engine::Ref<engine::SceneObject>& summon);
void dismissBeyond(const Controller& master, int limit);

engine::Ref<Buff> shieldBuff(const Controller& master);  // what his book or shield gives summons

void follow(Controller& master, Mob& summon);  // it fights for him, with his gifts to companions

// The steps of a summoning, after the creature is made and has its level.
void bind(Controller& master, Mob& summon);    // it follows him, and he learns of its death
void enlist(Controller& master, Mob& summon);  // in his list and the HUD, from floor to floor
void showArrival(const Mob& summon, engine::Vec2 heardAt);

enum class Way { Skill, Item, Altar };
void count(Creature& hero, Way way);  // among his deeds, where he is played

engine::Ref<PetUI_container> companionBar();  // of the HUD; none outside a run
void showInHud(const engine::Ref<Creature>& companion, const engine::Ref<engine::Picture>& icon);

}  // namespace summons
