/*
 * Lets a hero talk to an NPC or open the forge next to one. For a talk, Condition admits the hero,
 * OnUse refreshes the lines and hands the NPC to the shared DialogueSystem, and frame ends the
 * talk when a fight begins.
 */
#include "game/dungeon/usables/talk.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/dialogue_system.h"
#include "game/camp/people/npc.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/ui/forge/crafting_forge_ui.h"

COMPONENT(UO_Dialogue)
COMPONENT(UO_CraftingForge)

using engine::Ref;

// --- Talking ---

void UO_Dialogue::Initialize() {
  IUO_NPC::Initialize();
  npc = object().getInParents<NPC>();
}

bool UO_Dialogue::Condition(Ref<Creature> hero) {
  // The index must lie inside the list, so an NPC without lines cannot be used.
  return npc && !npc->atFight && DialogueSystem::isFreeFor(*npc) && npc->dialogueIndex >= 0 &&
         npc->dialogueIndex < std::ssize(npc->NodesList);
}

void UO_Dialogue::OnUse() {
  if (!DialogueSystem::Instance) return;
  const auto hero = engine::as<Character>(target());
  // Refreshing can empty the list although Condition has accepted it, so it is checked again
  // afterwards.
  npc->RefreshDialogueNodes();
  if (npc->NodesList.empty()) return;  // the last line has just been closed
  SetTarget();
  DialogueSystem::Instance->StartDialogue(npc, hero);
}

void UO_Dialogue::frame() {
  if (!ctrl) return;
  if (npc->atFight || engine::as<AIController>(ctrl)->HasTarget()) {
    if (DialogueSystem::isOpen()) DialogueSystem::Instance->CloseDialog();
    return;
  }
  IUO_NPC::frame();
}

void UO_Dialogue::SetTarget() { DialogueSystem::Instance->target = npc; }

void UO_Dialogue::CloseDialogue() {
  if (DialogueSystem::Instance) DialogueSystem::Instance->CloseDialog(npc);
}

// --- The forge ---

void UO_CraftingForge::Initialize() {
  IUO_NPC::Initialize();
  npc = object().getInParents<NPC>();
  if (npc) return;
  // Without an NPC above it, the forge climbs to its topmost parent and searches that whole tree,
  // inactive objects included. If none is found, npc stays null, and Condition then lets everyone
  // use the forge.
  const engine::SceneObject* place = &object();
  while (place->parent()) place = place->parent().get();
  npc = place->getInChildren<NPC>(engine::SceneObject::Inactive::Include);
}

bool UO_CraftingForge::Condition(Ref<Creature> hero) {
  return !npc || npc->faction == c::Factions::Human;
}

void UO_CraftingForge::OnUse() {
  UO->OverlapTarget();
  if (const auto forge = CraftingForgeUI::Instance; forge && target())
    forge->Show(target()->get<PlayerController>()->playerID());
}
