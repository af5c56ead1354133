#include "game/net/character_net_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(CharacterNetController, directionArrow, cloudTemplate, sleepTemplate)

std::uint64_t CharacterNetController::networkId() const { return UNBUILT(); }

int CharacterNetController::GameState() const { return UNBUILT(); }

bool CharacterNetController::isInMenu() const { return UNBUILT(); }

bool CharacterNetController::Died() const { return UNBUILT(); }

void CharacterNetController::Attached() { UNBUILT(); }

void CharacterNetController::Detached() { UNBUILT(); }

void CharacterNetController::OnOtherPlayerChangeEquip() { UNBUILT(); }

void CharacterNetController::OnOtherPlayerUpdateStats() { UNBUILT(); }

void CharacterNetController::OnUpdateDiedState() { UNBUILT(); }

void CharacterNetController::OnChangeGameState() { UNBUILT(); }

void CharacterNetController::OnUpdatePlayerID() { UNBUILT(); }

void CharacterNetController::ChangeEquip() { UNBUILT(); }

void CharacterNetController::UpdateCharacterStats() { UNBUILT(); }

void CharacterNetController::ChangeDiedState(bool died) { UNBUILT(); }

void CharacterNetController::ChangeGameState(int index) { UNBUILT(); }

void CharacterNetController::SendRollEvent() { UNBUILT(); }

void CharacterNetController::LoadColors() { UNBUILT(); }
