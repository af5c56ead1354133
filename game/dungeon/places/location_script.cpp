#include "game/dungeon/places/location_script.h"

#include "engine/core/type.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/monsters/ai/ai_controller.h"

COMPONENT(ScriptManager, allNPCs)

engine::Ref<ScriptManager> ScriptManager::Instance;

void ScriptManager::NpcsFactionUpdate(c::Factions newFaction) {
  for (const engine::Ref<NPC>& npc : allNPCs)
    if (npc) npc->faction = newFaction;
}

void ScriptManager::NpcsFactionUpdate(c::Factions newFaction, bool newFightState) {
  for (const engine::Ref<NPC>& npc : allNPCs) {
    if (!npc || !npc->object().isActiveInHierarchy()) continue;
    const bool owed = npc->atFight || npc->HasUnresolvedStolenLoot();
    npc->faction = newFaction;
    npc->UpdateAtFightState(newFightState);
    if (newFightState) {
      npc->DisableAlert();
      continue;
    }
    const auto ai = npc->get<AIController>();
    if (owed && ai) ai->NpcStopFight();
    npc->RefreshDialogueNodes();
  }
}
