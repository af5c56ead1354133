/*
 * Defines the part of PlayerInputManager that concerns the display: skill icons, buffs, quick
 * slots, interaction tips and player state. Each body is just UNBUILT(), so the order between
 * these methods is not fixed here.
 */
#include "game/input/player_input_manager.h"

#include "engine/core/unbuilt.h"

void PlayerInputManager::Init() { UNBUILT(); }

void PlayerInputManager::lateFrame() { UNBUILT(); }

void PlayerInputManager::UpdateHud() { UNBUILT(); }

void PlayerInputManager::UpdateSkillsIcons() { UNBUILT(); }

void PlayerInputManager::UpdateBuffsList(int playerIndex) { UNBUILT(); }

// shownIds is a reference that can be changed, so one list can be carried through several calls
// for the same row of icons.
void PlayerInputManager::TryAddEquipmentEffect(engine::Ref<engine::SceneObject> iconRoot,
                                               engine::Ref<ItemEffect> effect,
                                               std::vector<std::string>& shownIds) {
  UNBUILT();
}

// Character::refreshQuickSlots calls this overload with itself, including at the end of
// InitUsableSlots when the selection is settled.
void PlayerInputManager::UpdateSlots(engine::Ref<Character> hero) { UNBUILT(); }

void PlayerInputManager::UpdateSlots(int playerIndex) { UNBUILT(); }

void PlayerInputManager::SetUsableObject(engine::Ref<UsableObject> object, int playerIndex) {
  UNBUILT();
}

std::string PlayerInputManager::GetInteractionTip() const { return UNBUILT(); }

void PlayerInputManager::SetGetItem(engine::Ref<ItemDrop> drop, int playerIndex) { UNBUILT(); }

void PlayerInputManager::DisableUsableObjectButton(engine::Ref<UsableObject> object,
                                                   int playerIndex) {
  UNBUILT();
}

void PlayerInputManager::CharacterStats_ShowHeal(bool show) { UNBUILT(); }

void PlayerInputManager::CharacterStats_ShowPortal(bool show) { UNBUILT(); }

void PlayerInputManager::GetDamageScreen(int playerIndex, bool critical) { UNBUILT(); }

void PlayerInputManager::UpdatePlayersState() { UNBUILT(); }

// Const, so asking for an icon cannot change the manager's ordinary members.
engine::Ref<engine::Picture> PlayerInputManager::GetCharacterIcon(int classIndex) const {
  return UNBUILT();
}
