#include "game/camp/people/npc.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/camp/people/npc_conditions.h"

RECORD(HardCondition, conditionVariables, conditionsMustBePerformed, mustHavePet, havePetInverse,
       mustHaveItem)
RECORD(NpcCondition, merhantHasNoItems)
RECORD(ContextDialogueNode, nodes, condition, selfCondition, showAlert)
COMPONENT(NPC, Type, atFight, dialogueIndex, Dialogue, UO, DialoguesList, NodesList, RandomNodes,
          ContextNodes, RangeObj, UO_Dialogue, UO_Other, alertCloudTemplate, alertCloud, alertIcons,
          WeaponRightHandSprite, WeaponLeftHandSprite, npcRelaxChangeStateTime_min,
          npcRelaxChangeStateTime_max, npcRelaxTimer, maxNpcRelaxState, currentRelaxIndex,
          nextEndFightTimer, PC, itsMyItemsList, itsMyCoins, itsMyDroppedObjects, itsMyDropOrigins,
          stolenLootReclaimHandled, itemReward_onDialogueEvent, Event_ActivateCustomUO,
          Event_FightStart, Event_FightEnd, Event_GiveItem, Staing)

bool HardCondition::Check(engine::Ref<Character> character) const { return UNBUILT(true); }

bool NpcCondition::Check(const NPC& npc) const { return UNBUILT(true); }

bool ContextDialogueNode::CheckCondition(const NPC& npc, engine::Ref<Character> character) const {
  return UNBUILT();
}

NPC::NPC() = default;

NPC::~NPC() = default;

void NPC::created() {
  Mob::created();
  UNBUILT();
}

void NPC::RefreshDialogueNodes() { UNBUILT(); }

void NPC::CheckRandomNodes() { UNBUILT(); }

void NPC::CheckContextNodes() { UNBUILT(); }

void NPC::ShowAlert() { UNBUILT(); }

void NPC::DisableAlert() { UNBUILT(); }

void NPC::Event_ActivateCustomUO() { UNBUILT(); }

void NPC::Event_FightStart() { UNBUILT(); }

void NPC::Event_FightEnd() { UNBUILT(); }

void NPC::Event_GiveItem() { UNBUILT(); }

void NPC::frame() {
  Mob::frame();
  UNBUILT();
}

void NPC::physicsStep() {
  Mob::physicsStep();
  UNBUILT();
}

void NPC::UpdateAtFightState(bool newState) { UNBUILT(); }

void NPC::Trader_AngryPrices(bool increase) { UNBUILT(); }

void NPC::RegisterStolenLoot(const std::vector<engine::Ref<engine::SceneObject>>& drops,
                             engine::Vec2 origin) {
  UNBUILT();
}

bool NPC::HasUnresolvedStolenLoot() const { return UNBUILT(); }

bool NPC::TryBeginStolenLootReclaim() { return UNBUILT(); }

void NPC::ClearStolenLootState() { UNBUILT(); }

void NPC::Death() {
  Mob::Death();
  UNBUILT();
}
