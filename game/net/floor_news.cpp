#include "game/net/floor_news.h"

#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "game/combat/creature/explosion.h"
#include "game/combat/effects/effect_ends.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/floor/blood.h"
#include "game/dungeon/places/camp_place.h"
#include "game/dungeon/traps/dying_fire.h"
#include "game/heroes/perks/perk_looks.h"
#include "game/monsters/ai/peace.h"
#include "game/skills/effects/injections.h"
#include "game/skills/effects/traces.h"

COMPONENT(FloorNews)

void FloorNews::OnEvent(Event_CorpseExploded& event) { receiveExplosion(event); }

void FloorNews::OnEvent(Event_Fate& event) { harm::hear(event); }

void FloorNews::OnEvent(Event_Harm& event) { harm::hear(event); }

void FloorNews::OnEvent(Event_HarmKilled& event) { harm::hear(event); }

void FloorNews::OnEvent(Event_PerkLook& event) { perk_looks::hear(event); }

void FloorNews::OnEvent(Event_SkillTrace& event) { traces::hear(event); }

void FloorNews::OnEvent(Event_EffectEnds& event) { effect_ends::hear(event); }

void FloorNews::OnEvent(Event_Push& event) { harm::hear(event); }

void FloorNews::OnEvent(Event_ArmourWorn& event) { injections::hear(event); }

void FloorNews::OnEvent(Event_AskedBack& event) { peace::hear(event); }

void FloorNews::OnEvent(Event_BeetleFound& event) { LocationManager_Camp::hear(event); }

void FloorNews::OnEvent(Event_PoisonPuddle& event) { BloodManager::hear(event); }

void FloorNews::OnEvent(Event_BurningGround& event) { DyingFire::hear(event); }

void FloorNews::SceneLoadRemoteDone(int connection) {
  if (!net::isHost()) return;
  BloodManager::sendTo(connection);
  DyingFire::sendTo(connection);
}
